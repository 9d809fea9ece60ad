#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/physics/contacts.h"

namespace game {

enum class ImpactKind : std::int32_t {
  Vehicle = 1,
  Level = 2,        // within 30 degrees
  SlopeLanded = 3,  // up to 70 degrees, with the tracks
  SlopeHit = 4,     // the same with the hull
  Wall = 5,
};
NAMES(ImpactKind, Vehicle, Level, SlopeLanded, SlopeHit, Wall)

/// A vehicle has landed, or its hull has hit something in the air.
struct ImpactReportEvent : EcsEvent {
  float NormalSpeedSquared = 0;
  ImpactKind Kind = ImpactKind::Level;
  Ref<Transform> OtherTransform;  // of the body that was hit on a slope
  Vector3 Velocity;               // before the contact
  FIELDS(EcsEvent, NormalSpeedSquared, Kind, OtherTransform, Velocity)
};

/// On the body's prefab: keeps its present collision.
class CollisionHolderComponent : public Behaviour, public IComponent, public ContactListener {
 public:
  FIELDS(Behaviour)
  std::optional<platform::Collision> Collision;

  void OnCollisionEnter(const platform::Collision& collision) override { Collision = collision; }
  void OnCollisionStay(const platform::Collision& collision) override { Collision = collision; }
  void OnCollisionExit(const platform::Collision& ended) override;
  int ContactCount() const { return Collision ? Collision->ContactCount() : 0; }
};

}  // namespace game
