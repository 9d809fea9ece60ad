/*
 * Fills the aiming settings from the player's mouse choices when a component is added, and does
 * not follow later changes of these choices.
 */
#include "battle/vehicle/turret/mouse_settings.h"

#include "battle/vehicle/turret/turret.h"
#include "framework/system.h"

namespace game {

namespace {

/// Copies the player's choices to the settings for aiming.
class DerivedSettingsSystem : public EntityLookup {
 public:
  struct AimNode : Node {
    Has<MouseAimSettingsComponent> Aim;
    Has<MouseControlSettings> Chosen;
  };
  DerivedSettingsSystem() { On<&DerivedSettingsSystem::CopyBoosted>(); }
  void CopyBoosted(ComponentAddedEvent&, AimNode& options) {
    MouseAimSettingsComponent& aim = *options.Aim;
    // Aiming starts active, without waiting for a first mouse movement.
    aim.MouseAimEnabled = aim.MouseAimActive = options.Chosen->UseMouse;
    aim.Invert = options.Chosen->Invert;
    // The default choice of 1 becomes 1.5.
    aim.Sensitivity = options.Chosen->Sensitivity * 1.5f;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, DerivedSettingsSystem);

}  // namespace game
