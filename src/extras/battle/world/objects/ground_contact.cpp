/*
 * Casts a short ray down from each watched body after every physics step and schedules an event on
 * the body if the ray hits. The event repeats in each step while the contact lasts.
 */
#include "extras/battle/world/objects/ground_contact.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "framework/system.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(GroundContactWatch);

namespace {

/// Notifies bodies that touch the ground.
class GroundContactSystem : public EntityLookup {
 public:
  struct BodyNode : Node {
    Has<RigidbodyComponent> Body;
    Has<GroundContactWatch> Watches;
  };
  GroundContactSystem() { On<&GroundContactSystem::CheckContact>(); }
  void CheckContact(AfterFixedStepEvent&, BodyNode& node) {
    // The ray starts at the body's position, so that point must lie within 2 cm of the ground.
    constexpr float length = 0.02f;
    if (Physics::Raycast(node.Body->Rigidbody->Position(), Vector3::Down, length, LayerMasks::GroundAndSurfaces)) {
      ScheduleEventOfTypeOnNode<GroundContactEvent>(node);
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, GroundContactSystem);

}  // namespace game
