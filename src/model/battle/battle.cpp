/*
 * Sets the global physics gravity from the battle's component when it appears and returns to the
 * component's default when it goes.
 */
#include "model/battle/battle.h"

#include "framework/system.h"
#include "platform/physics/physics.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(BattleComponent);
REGISTER(GravityComponent);

namespace {

/// Applies the gravity of the current battle.
class GravitySystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<GravityComponent> Gravity;
  };
  GravitySystem() {
    On<&GravitySystem::SetGravity>();
    On<&GravitySystem::RestoreGravity>();
  }
  void SetGravity(ComponentAddedEvent&, BattleNode& battle) {
    // Runs before the physics call, which reads the same field. A negative magnitude within the
    // bounds pulls upward.
    MendNumber("the gravity", battle.Gravity->Magnitude, -100, 100, 9.81f);
    Physics::SetGravity(Vector3::Down * battle.Gravity->Magnitude);
  }
  void RestoreGravity(ComponentRemovedEvent&, BattleNode&) {
    // A fresh component supplies the default of 9.81.
    Physics::SetGravity(Vector3::Down * GravityComponent().Magnitude);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, GravitySystem);

}  // namespace game
