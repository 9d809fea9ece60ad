#pragma once

#include "framework/entity.h"
#include "platform/physics/collider.h"

namespace game {

// On an entity that is a zone: where the camera is.
struct AreaOutside : PlainComponent {};
struct AreaInside : PlainComponent {};

/// On a zone's object.
class AreaZone : public Behaviour, public IComponent {
 public:
  Ref<platform::Collider> Collider;
  FIELDS(Behaviour, Collider)
};
/// Beside it: this zone has a second one, and tells both where the camera is.
struct SecondAreaZone : Behaviour, IComponent {
  Ref<AreaZone> Zone;
  FIELDS(Behaviour, Zone)
};

struct AreaZoneEntry {
  Ref<platform::Collider> Collider;
  std::shared_ptr<IEntity> Entity;
};
struct AreaZoneList : PlainComponent {
  std::vector<AreaZoneEntry> Entries;
};

struct AreaZones {
  /// Inside when nothing of the collider stands between the point and the middle of its box.
  static bool IsInside(const Vector3& point, const Collider& collider);
  static void SetInside(IEntity& zone, bool isInside);  // one that is in neither state stays so
};

}  // namespace game
