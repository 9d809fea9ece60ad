/*
 * Registers the components of the battle and sets the gravity of the physics world when a battle
 * gets its GravityComponent.
 */
#include "battle/world/battle.h"

#include "framework/system.h"
#include "platform/physics/physics.h"

namespace game {

REGISTER(BattleComponent);
REGISTER(GravityComponent);

namespace {

class GravitySystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<GravityComponent> Gravity;
  };
  GravitySystem() { On<&GravitySystem::SetGravity>(); }
  void SetGravity(ComponentAddedEvent&, BattleNode& battle) {
    // Magnitude is positive for a downward pull: 9.81 gives the vector (0, -9.81, 0).
    Physics::SetGravity(Vector3::Down * battle.Gravity->Magnitude);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, GravitySystem);

}  // namespace game
