/*
 * Turns keys and mouse movements into the input fields of TurretState, which the rotation code
 * uses later in the frame. Without the MouseAimByKeyComponent, keys take over from the mouse as
 * soon as they are used, and a mouse movement takes over again. With it, the mouse aims only while
 * its key is held, and the turret keys work only while it is not.
 */
#include "battle/vehicle/turret/turret_input.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/camera.h"
#include "platform/machine/screen.h"

namespace game {

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TurretInputSystem);

TurretInputSystem::TurretInputSystem() {
  On<&TurretInputSystem::ReadTurretInput>();
  On<&TurretInputSystem::UpdateMouseAimActive>();
}

void TurretInputSystem::ReadTurretInput(EarlyFrameEvent& event, TurretNode& weapon,
                                        Joined<VehicleGroupComponent, OwnNode>, All<SettingsNode> settings,
                                        All<Optional<MouseByKeyNode>> byKey) {
  TurretState& turret = *weapon.Turret;
  MouseAimSettingsComponent& mouse = *settings->Mouse;
  const Transform& object = *weapon.Object->GameObject->GetTransform();
  Ref<Camera> camera = Camera::Main();
  float scale = 0;  // 0 without a camera or in a frame of 0 seconds: the mouse then has no effect
  if (camera && event.DeltaTime > 0) {
    // Degrees per pixel before the last division: a view of 60 degrees on 1080 pixels gives 0.056
    // at a sensitivity of 1. A narrower view makes the mouse finer.
    scale = camera->FieldOfView * mouse.Sensitivity / static_cast<float>(Screen::Height()) / PointerAxes::Seconds;
  }
  // Holding both keys gives 0.
  turret.KeyAxis =
      InputService->IsActionHeld(TurretActions::GunUp) - InputService->IsActionHeld(TurretActions::GunDown);
  if (byKey && mouse.MouseAimActive) {
    float pitch = InputService->AxisValue(TurretActions::ElevationPointer, false) * scale;
    turret.SecondaryAimInput += mouse.Invert ? -pitch : pitch;
    // Wrapping makes the turret take the shorter way: 170 plus 20 becomes -170.
    turret.PendingAimOffset = TurretMath::Wrap180(MouseYawDelta(object, scale) + turret.PendingAimOffset);
    turret.AutoCentre = false;
    turret.CentreRequest = false;
    turret.HoldAim = InputService->IsActionHeld(TurretActions::Hold);
  } else if (byKey) {
    // Drops the rest of the mouse turn, so that it does not resume when the key is held again.
    turret.PendingAimOffset = 0;
    ReadKeys(turret);
  } else {
    ReadKeys(turret);
    if (turret.InputAxis != 0 || turret.CentreRequest || !mouse.MouseAimEnabled) {
      mouse.MouseAimActive = false;
      turret.PendingAimOffset = 0;
    } else {
      ReadMouse(turret, mouse, object, scale);
    }
  }
  // Centring goes on after the key is released, until the axis is used or the angle is 0. The
  // exact comparison works because Rotate sets the angle to exactly 0 at the end.
  turret.AutoCentre = (turret.AutoCentre || turret.CentreRequest) && turret.InputAxis == 0 && turret.Angle != 0;
}

void TurretInputSystem::ReadKeys(TurretState& turret) {
  float axis =
      InputService->AxisValue(TurretActions::Right, false) - InputService->AxisValue(TurretActions::Left, false);
  turret.InputAxis = Mathf::Clamp(axis, -1, 1);
  turret.CentreRequest = InputService->IsActionHeld(TurretActions::Centre);
}

void TurretInputSystem::ReadMouse(TurretState& turret, MouseAimSettingsComponent& mouse, const Transform& object,
                                  float scale) {
  float pitch = InputService->AxisValue(TurretActions::PitchPointer, false) * scale;
  float yaw = MouseYawDelta(object, scale);
  // With a scale of 0 both values are 0, so such a frame does not switch to the mouse.
  if (yaw != 0 || pitch != 0) mouse.MouseAimActive = true;
  turret.PendingAimOffset = TurretMath::Wrap180(yaw + turret.PendingAimOffset);
  turret.PitchInput += mouse.Invert ? -pitch : pitch;
  turret.HoldAim = InputService->IsActionHeld(TurretActions::Hold);
  // Replaces the value from ReadKeys, which is false whenever this method is called.
  turret.CentreRequest = InputService->IsActionHeld(TurretActions::AlternateCentre);
}

float TurretInputSystem::MouseYawDelta(const Transform& object, float scale) {
  float yaw = InputService->AxisValue(TurretActions::Pointer, false) * scale;
  // On an overturned vehicle, a turn about the weapon's own axis looks reversed, so the sign
  // changes.
  return Vector3::Angle(object.Up(), Vector3::Up) > 90 ? -yaw : yaw;
}

void TurretInputSystem::UpdateMouseAimActive(EarlyFrameEvent&, MouseByKeyNode& settings) {
  settings.Mouse->MouseAimActive = settings.Mouse->MouseAimEnabled && InputService->IsKeyHeld(MouseAimKey);
}

}  // namespace game
