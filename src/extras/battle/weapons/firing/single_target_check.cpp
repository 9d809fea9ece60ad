/*
 * Checks a request as soon as it is sent to a weapon: the handler either returns without changing
 * anything or throws, which tells the sender about a wrong target list.
 */
#include "extras/battle/weapons/firing/single_target_check.h"

#include "framework/system.h"

namespace game {
namespace {

/// Throws if a SingleTargetCheck names a target other than the weapon itself.
class SingleTargetCheckSystem : public EntityLookup {
 public:
  SingleTargetCheckSystem() { On<&SingleTargetCheckSystem::CheckSingleTarget>(); }

  void CheckSingleTarget(SingleTargetCheck& check, Node& weapon) {
    // No named target is valid; this test also protects the call of `front` below.
    if (check.Targets.empty()) return;
    if (check.Targets.size() > 1) {
      throw InvalidOperationError(
          FormatText("a SingleTargetCheck can have only one target, not {0}", check.Targets.size()));
    }
    const IEntity& target = *check.Targets.front();
    // Compares the entities, not the pointers. The pointer itself must not be null, because it was
    // dereferenced above.
    if (!(target == *weapon.Entity)) {
      throw InvalidOperationError(
          FormatText("the target is entity {0}, but must be the weapon, {1}", target.Id(), weapon.Entity->Id()));
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, SingleTargetCheckSystem);

}  // namespace game
