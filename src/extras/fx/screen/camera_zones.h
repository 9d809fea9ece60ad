#pragma once

#include "framework/entity.h"
#include "platform/physics/collider.h"

namespace game {

// On the entity of a zone: whether the camera is outside or inside.
struct AreaOutside : PlainComponent {};
struct AreaInside : PlainComponent {};

/// On the object of a zone. The zone is the space that `Collider` covers.
class AreaZone : public Behaviour, public IComponent {
 public:
  Ref<platform::Collider> Collider;
  FIELDS(Behaviour, Collider)
};
/// Next to a zone: a second zone, which is informed together with the first.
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
  /// Returns true if no part of the collider is between the point and the middle of its box.
  static bool IsInside(const Vector3& point, const Collider& collider);
  static void SetInside(IEntity& zone, bool isInside);  // does nothing if the zone has neither state
};

}  // namespace game
