/*
 * Turns the turrets by their input and decides when other clients must hear about it. Rotate picks
 * an axis, lets Pass compute a step from speed, mouse offset and hull compensation, and applies
 * the step to the gun's transform. AnnounceAxis then compares the result with an estimate of what
 * other clients show. The player's own turret is turned in the early frame, with events around the
 * step; the others are turned in the frame event, without mouse settings. When control is lost,
 * three handlers stop the turret and clear its remaining input.
 */
#include "battle/vehicle/turret/turret_rotation.h"

#include <algorithm>

#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/math_util.h"

namespace game {

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TurretRotationSystem);

TurretRotationSystem::TurretRotationSystem() {
  OnLate<&TurretRotationSystem::RotateOwn>();  // after the input, and before weapons and cameras use the angle
  On<&TurretRotationSystem::RotateOthers>();
  On<&TurretRotationSystem::StopTurret>();
  On<&TurretRotationSystem::ClearPendingAim>();
  On<&TurretRotationSystem::ClearInputAxis>();
}

void TurretRotationSystem::RotateOwn(EarlyFrameEvent& event, TurretNode& weapon,
                                     Joined<VehicleGroupComponent, OwnVehicleNode>, All<SettingsNode> settings) {
  TurretStepEvent before;
  before.DeltaTime = event.DeltaTime;
  ScheduleEventOnNode(before, weapon);
  Rotate(weapon, &*settings->Mouse, event.DeltaTime);
  TurretSteppedEvent after;
  after.DeltaTime = event.DeltaTime;
  ScheduleEventOnNode(after, weapon);
  TurretMovedEvent moved;
  moved.DeltaTime = event.DeltaTime;
  ScheduleEventOnNode(moved, weapon);
}

void TurretRotationSystem::RotateOthers(FrameEvent& event, TurretNode& weapon,
                                        Joined<VehicleGroupComponent, OtherVehicleNode>) {
  // Without mouse settings, only InputAxis and AutoCentre drive the turret.
  Rotate(weapon, nullptr, event.DeltaTime);
}

namespace {

struct TurretStep {
  float Turn;  // degrees
  float EffectiveAxis;
  float PendingOffset;  // degrees left to turn after mouse movements
};

/// Accelerates the turret, and calculates how far it turns in this step.
TurretStep Pass(TurretState& turret, const TurretStabiliserComponent& stabiliser, bool followsMouse, float maxSpeed,
                float faster, float axis, float lastPass, float seconds) {
  // Pass changes nothing in the turret but this speed. The new offset is only returned, so Rotate
  // can discard a first pass and repeat it.
  turret.AngularSpeed = Mathf::Clamp(turret.AngularSpeed + faster, 0, maxSpeed);
  const float most = turret.AngularSpeed * seconds, compensation = stabiliser.Compensation;
  TurretStep step{axis * most, axis, turret.PendingAimOffset};
  // The share of the longest possible step: 0.45 of 0.6 degrees gives 0.75. A turret that can
  // hardly move gets 0, which also avoids a division by 0.
  auto shareOfMost = [&](float turn) { return std::fabs(most) <= 0.001f ? 0 : turn / most; };

  if (!followsMouse) {
    if (turret.Locked) step.Turn -= compensation;
  } else if (turret.Locked) {
    float wanted = lastPass;
    if (!turret.HoldAim) {
      wanted = turret.AutoCentre ? -TurretMath::Wrap180(compensation + turret.Angle) : step.PendingOffset;
      wanted = Mathf::Clamp(wanted, -most, most);
      // An offset of 5 with at most 2 degrees per step leaves 3 for later steps.
      if (!turret.AutoCentre) step.PendingOffset -= wanted;
    }
    step.EffectiveAxis = turret.HoldAim ? 0 : shareOfMost(wanted);
    step.Turn = wanted - compensation;
  } else if (turret.HoldAim) {
    // Rotate passes 0 first, and in a repeated pass the turn of the first, which is then 0 as
    // well. The turret rests while it waits.
    step.Turn = lastPass;
    step.EffectiveAxis = 0;
  } else {
    float toCentre = TurretMath::Wrap180(turret.Angle);
    // Centring keeps its full step until that would pass the centre. At 1.5 degrees, a step of -2
    // is replaced by -1.5.
    bool staysOnAxis = turret.AutoCentre && std::fabs(step.Turn) <= std::fabs(toCentre);
    if (!staysOnAxis) {
      step.Turn = turret.AutoCentre ? -toCentre : Mathf::Clamp(step.PendingOffset - compensation, -most, most);
      step.EffectiveAxis = shareOfMost(step.Turn);
    }
    // A turn back to the centre does not follow the mouse.
    if (!turret.AutoCentre) step.PendingOffset -= step.Turn + compensation;
  }
  return step;
}

/// Returns the same angle in the range from -180 to 180 degrees.
float WrapOffset(float degrees) {
  float turn = std::fmod(degrees * 0.017453292f, 6.2831855f);
  if (turn < -3.1415927f) turn += 6.2831855f;
  if (turn > 3.1415927f) turn -= 6.2831855f;
  return turn * 57.29578f;
}

}  // namespace

void TurretRotationSystem::Rotate(TurretNode& weapon, const MouseAimSettingsComponent* mouse, float seconds) {
  // Written this way, the test also rejects NaN.
  if (!(seconds > 0)) return;
  weapon.Config->Mend();
  TurretState& turret = *weapon.Turret;
  TurretStabiliserComponent& stabiliser = *weapon.Stabiliser;
  // Takes the shorter way to 0: from 90 degrees downwards, from 270 upwards to 360.
  const float axis = turret.AutoCentre ? (turret.Angle < 180 ? -1.0f : 1.0f) : turret.InputAxis;
  turret.EffectiveAxis = axis;
  bool followsMouse = mouse && mouse->MouseAimActive;
  if (followsMouse && turret.HoldAim && !turret.Locked) {
    // A waiting turret moves along with its hull, so the hull's turn goes into the offset: 10 with
    // a compensation of 4 becomes 6. The compensation is then set to 0, so that it is not applied
    // twice.
    turret.PendingAimOffset = WrapOffset(turret.PendingAimOffset - stabiliser.Compensation);
    stabiliser.Compensation = 0;
  }
  const float maxSpeed = weapon.Config->MaxSpeed * stabiliser.SpeedFactor;
  const float faster = weapon.Config->Acceleration * stabiliser.SpeedFactor * seconds;
  TurretStep step = Pass(turret, stabiliser, followsMouse, maxSpeed, faster, axis, 0, seconds);
  // The direction changes, so the turret accelerates from 0.
  if (MathUtil::Sign(step.Turn) != MathUtil::Sign(turret.LastStep)) {
    turret.AngularSpeed = 0;
    step = Pass(turret, stabiliser, followsMouse, maxSpeed, faster, axis, step.Turn, seconds);
  }
  turret.PendingAimOffset = step.PendingOffset;
  turret.EffectiveAxis = step.EffectiveAxis;
  turret.LastStep = step.Turn;

  float angle = TurretMath::Wrap360(turret.Angle + step.Turn);
  constexpr float rounding = 1e-3f;  // degrees; without this tolerance, the turret might never reach 0 exactly
  // Ends the centring when the step reaches or passes 0 from either side: at 2 degrees with a step
  // of -2.5, or at 358 with a step of 2.5. Setting exactly 0 also lets ReadTurretInput see that
  // the centre is reached.
  if (turret.AutoCentre && (-step.Turn > turret.Angle - rounding || step.Turn > 360 - turret.Angle - rounding)) {
    turret.AutoCentre = false;
    angle = 0;
  }
  Transform& transform = *weapon.Object->GameObject->GetTransform();
  PhysicsUtil::SetLocalRotationSafe(transform, Quaternion::AngleAxis(angle, Vector3::Up));
  transform.SetLocalPosition(Vector3::Zero);
  // Stored before AnnounceAxis, which compares this angle with the estimate for other clients.
  turret.Angle = angle;
  AnnounceAxis(weapon, seconds);
}

/// Sends the turret's axis and angle when the axis changes, but at most every 0.1 seconds. Also sends them when the
/// angle on other clients has become too wrong: a slow mouse turns the turret while its rounded axis is still 0.
void TurretRotationSystem::AnnounceAxis(TurretNode& weapon, float seconds) {
  TurretState& turret = *weapon.Turret;
  // Degrees; less at rest, because a wrong angle is then visible for longer.
  const float mostDrift = turret.LastStep == 0 ? 0.5f : 3;
  // A mouse step can use a fraction of the speed. A share of 0.75 is announced as 1, and 0.3 as 0.
  turret.EffectiveAxis = std::nearbyint(turret.EffectiveAxis);
  // Repeats the acceleration on other clients, starting from 0 after each new axis and capped at
  // the real speed.
  turret.SpeedElsewhere = std::min(turret.SpeedElsewhere + weapon.Config->Acceleration * seconds, turret.AngularSpeed);
  // Uses the axis that was sent, not the present one, because other clients know only the former.
  turret.AngleElsewhere += turret.LastSentAxis * turret.SpeedElsewhere * seconds;
  // Wrapping keeps 359.9 and 0.1 degrees only 0.2 apart.
  const bool hasDrifted = std::fabs(TurretMath::Wrap180(turret.Angle - turret.AngleElsewhere)) > mostDrift;
  if (Mathf::Approximately(turret.EffectiveAxis, turret.LastSentAxis) && !hasDrifted) return;
  double now = Time::TimeSinceLevelLoad();
  // A change that comes too early is not lost: LastSentAxis and the estimate stay as they are, so
  // a later step finds the difference again.
  if (!(std::fabs(now - turret.LastSendTime) > 0.1)) return;  // `fabs`, because a new map restarts the clock
  turret.LastSendTime = now;
  turret.NoteTold(true);
  ScheduleEventOfTypeOnNode<TurretControlChangedEvent>(weapon);
}

void TurretRotationSystem::StopTurret(ComponentRemovedEvent&, ControlNode&,
                                      Each<Joined<VehicleGroupComponent, StateNode>> weapon) {
  TurretState& turret = *weapon->Turret;
  if (turret.EffectiveAxis == 0) return;
  // Sent without the limit of 0.1 seconds, so that other clients do not go on turning the turret
  // after control has ended.
  turret.LastSentAxis = 0;
  turret.EffectiveAxis = 0;
  ScheduleEventOfTypeOnNode<TurretControlChangedEvent>(*weapon);
}
void TurretRotationSystem::ClearPendingAim(ComponentRemovedEvent&, ControlNode&,
                                           Each<Joined<VehicleGroupComponent, StateNode>> weapon) {
  // An offset left here would be turned later, in the next step that follows the mouse.
  weapon->Turret->PendingAimOffset = 0;
}
void TurretRotationSystem::ClearInputAxis(ComponentRemovedEvent&, ControlNode&,
                                          Each<Joined<VehicleGroupComponent, StateNode>> weapon) {
  // Rotate would otherwise go on using the last input as its axis.
  weapon->Turret->InputAxis = 0;
}

}  // namespace game
