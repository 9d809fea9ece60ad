#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/physics/contacts.h"

namespace game {

enum class ImpactKind : std::int32_t {
  Vehicle = 1,
  Level = 2,        // ground with a slope of up to 30 degrees
  SlopeLanded = 3,  // the tracks have landed on a slope of up to 70 degrees
  SlopeHit = 4,     // the hull has hit a slope of up to 70 degrees
  Wall = 5,
};
NAMES(ImpactKind, Vehicle, Level, SlopeLanded, SlopeHit, Wall)

/// To a vehicle whose tracks have landed, or whose hull has hit something in the air.
struct ImpactReportEvent : EcsEvent {
  float NormalSpeedSquared = 0;
  ImpactKind Kind = ImpactKind::Level;
  Ref<Transform> OtherTransform;  // the body that was hit; only for `SlopeHit`
  Vector3 Velocity;               // before the contact
  FIELDS(EcsEvent, NormalSpeedSquared, Kind, OtherTransform, Velocity)
};

/// On the body's prefab: keeps the current collision of the body.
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
