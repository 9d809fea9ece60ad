#include "battle/camera_input/cursor_rules.h"
#include "battle/camera_input/shake_triggers.h"
#include "battle/vehicle/chassis.h"
#include "battle/vehicle/turret.h"
#include "framework/engine/iengine.h"
#include "framework/install.h"
#include "services/boot/engine_access.h"

namespace game {
namespace {

/// The options of the person at this machine: one entity for the whole run.
void CreateSettingsEntity() {
  IEntity& options = EngineAccess::CreateEntity("options");
  options.AddComponentOf<SteeringOptionComponent>();
  options.AddComponentOf<MouseAimSettingsComponent>();
  options.AddComponentOf<CursorLockSetting>();
  options.AddComponentOf<CameraShakeSetting>();
}
INSTALL("SettingsInstaller.CreateEntities", 500, CreateSettingsEntity);

}  // namespace
}  // namespace game
