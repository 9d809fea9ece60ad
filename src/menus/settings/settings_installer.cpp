/*
 * Creates the entity that holds the player's options and passes their values to the components
 * read by the battle. Adding the option components lets their own systems load the stored values,
 * after which `BattleOptionsSystem` copies them over. It copies everything again whenever one of
 * the option components reports a change. The entity carries both the options and the battle's
 * settings, so a copy stays within one entity.
 */
#include "battle/camera/modes/spectator_camera.h"
#include "battle/camera/shake/shake_triggers.h"
#include "battle/hud/markers/hit_indicator.h"
#include "battle/input/cursor_rules.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/mouse_settings.h"
#include "battle/vehicle/turret/turret.h"
#include "framework/system.h"
#include "fx/screen/damage_screen.h"
#include "menus/settings/option_preferences.h"
#include "model/options/graphics_flags.h"
#include "model/options/option_events.h"
#include "render/scenery/map_graphics.h"
#include "services/boot/engine_access.h"

namespace game {
namespace {

/// Copies the player's options to the components that the battle reads.
class BattleOptionsSystem : public EntityLookup {
 public:
  // Lists both sides of the copy, sources first and targets from `Hud` on. `CreateSettingsEntity`
  // must add each of these components, or the node does not match and nothing is copied.
  struct OptionsNode : Node {
    Has<HitMarksOption> HitMarks;
    Has<FloatingNumbersOption> FloatingNumbers;
    Has<CameraShakeOption> CameraShake;
    Has<ToggleAvailabilityComponent> Available;
    Has<ToggleGroupComponent> Group;
    Has<ToggleSliderComponent> Mouse;
    Has<HudDisplaySettings> Hud;
    Has<CameraShakeSetting> Shake;
    Has<SteeringOptionComponent> Steering;
    Has<CursorLockSetting> Cursor;
    Has<CameraControlSettings> Camera;
  };

  BattleOptionsSystem() {
    OnLate<&BattleOptionsSystem::HandOverLoaded>();  // late, after all options are loaded
    On<&BattleOptionsSystem::HandOver>();
  }

  void HandOverLoaded(ComponentAddedEvent&, OptionsNode& options) { Copy(options); }
  // A new option component needs its change event in this list; otherwise changes made in the
  // settings would not reach the battle while the game runs.
  void HandOver(AnyOf<OptionComponentChangedEvent<HitMarksOption>, OptionComponentChangedEvent<FloatingNumbersOption>,
                      OptionComponentChangedEvent<CameraShakeOption>, OptionComponentChangedEvent<ToggleGroupComponent>,
                      OptionComponentChangedEvent<ToggleSliderComponent>>,
                OptionsNode& options) {
    Copy(options);
  }

 private:
  static void Copy(OptionsNode& options) {
    options.Hud->HitMarks = options.HitMarks->IsOn;
    options.Hud->FloatingNumbers = options.FloatingNumbers->IsOn;
    options.Shake->Enabled = options.CameraShake->IsOn;
    options.Steering->InvertTurnInReverse = options.Group->OptionA;
    options.Cursor->LockCursor = options.Group->OptionB;
    options.Camera->InvertWheel = options.Available->AllowC && options.Group->OptionC;
    // Removed first, so that a repeated copy starts from a known state whichever way the option
    // changed.
    options.Entity->RemoveComponentIfPresent<MouseAimByKeyComponent>();
    // `AllowD` has to be checked as well, because loading turns a forbidden `OptionD` off. With
    // `AllowD` true and `OptionD` false the component is added; with `AllowD` false it stays
    // absent, whatever `OptionD` says.
    if (options.Available->AllowD && !options.Group->OptionD) options.Entity->AddComponentOf<MouseAimByKeyComponent>();
    // Added again, because aiming only reads new components.
    options.Entity->RemoveComponentIfPresent<MouseControlSettings>();
    options.Entity->AddComponentOf<MouseControlSettings>([&](MouseControlSettings& mouse) {
      mouse.UseMouse = options.Mouse->ToggleA;
      mouse.Invert = options.Mouse->ToggleB;
      mouse.Sensitivity = options.Mouse->Level;
    });
  }
};
INSTALL("SettingsInstaller.Install", 500, BattleOptionsSystem);

// Adds the components one by one in the order in which they are listed, each with its default
// values.
template <class... Components>
void AddAll(IEntity& entity) {
  (entity.AddComponentOf<Components>(), ...);
}

/// Creates the entity with the player's options. It exists until the game ends.
void CreateSettingsEntity() {
  IEntity& options = EngineAccess::CreateEntity("options");
  AddAll<SteeringOptionComponent, MouseAimSettingsComponent, CursorLockSetting>(options);
  AddAll<CameraShakeSetting, CameraControlSettings, HudDisplaySettings, ScreenEffectOptions>(options);
  AddAll<GraphicsFlags, MapRenderMarkerSettings, HitMarksOption, FloatingNumbersOption, CameraShakeOption>(options);
  // Must come before `ToggleGroupComponent`, whose loading looks up the availability. Both
  // permissions are set here because they default to false, which would load `OptionC` and
  // `OptionD` as off.
  options.AddComponentOf<ToggleAvailabilityComponent>(
      [](auto& available) { available.AllowC = available.AllowD = true; });
  // Added last: these complete the `OptionsNode`, so the first copy cannot happen before the other
  // components are present.
  AddAll<ToggleGroupComponent, ToggleSliderComponent>(options);
}
INSTALL("SettingsInstaller.CreateEntities", 500, CreateSettingsEntity);

}  // namespace
}  // namespace game
