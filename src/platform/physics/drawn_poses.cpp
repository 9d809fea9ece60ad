/*
 * Switches the transforms of bodies between the poses of the last step and interpolated ones.
 * `Show` and `Hide` end by noting the transform versions, so a different version later reveals a
 * write from elsewhere. Such a write ends the interpolation if it happened while the poses were
 * shown, and otherwise becomes the result of the step.
 */
#include "platform/physics/drawn_poses.h"

#include "platform/core/per_run.h"
#include "platform/core/time.h"
#include "platform/core/transform.h"

namespace platform {

DrawnPoses& DrawnPoses::Current() {
  static PerRun<DrawnPoses> poses;
  return poses;
}

bool DrawnPoses::WasWritten(const Move& move) { return move.Body->GetTransform()->Version() != move.Version; }

void DrawnPoses::NoteVersions() {  // called after all bodies were moved, because a body moves with its parent
  for (Move& move : moves) move.Version = move.Body->GetTransform()->Version();
}

/// Changes the poses as if the last step had moved the body to its new pose with its current velocity.
void DrawnPoses::TakeAsStep(Move& move) {
  const Rigidbody& body = *move.Body;
  const float seconds = static_cast<float>(Clocks().FixedDelta);
  const Vector3 turning = body.AngularVelocity();
  move.PositionAfter = body.Position();
  move.RotationAfter = body.Rotation();
  // With steps of 0.02 seconds, a body at 5 that moves at 10 per second gets 4.8 as its earlier
  // position.
  move.PositionBefore = move.PositionAfter - body.GetPointVelocity(move.PositionAfter) * seconds;
  move.RotationBefore =
      Quaternion::AngleAxis(-turning.Magnitude() * seconds * Mathf::Rad2Deg, turning) * move.RotationAfter;
}

void DrawnPoses::Show() {
  std::erase_if(moves, [&](const Move& move) { return !move.Body || (areShown && WasWritten(move)); });
  for (Move& move : moves) {
    if (WasWritten(move)) TakeAsStep(move);
  }
  // Being 0.005 seconds behind with steps of 0.02 gives 0.25, a quarter of the way to the later
  // pose.
  const float share = Mathf::Clamp01(static_cast<float>(Clocks().Behind / Clocks().FixedDelta));
  for (const Move& move : moves) {
    move.Body->GetTransform()->SetPose(Vector3::Lerp(move.PositionBefore, move.PositionAfter, share),
                                       Quaternion::Slerp(move.RotationBefore, move.RotationAfter, share));
  }
  NoteVersions();
  areShown = true;
}

void DrawnPoses::Hide() {
  if (!std::exchange(areShown, false)) return;
  // Dropping a written move here keeps the next line from overwriting the new pose.
  std::erase_if(moves, [](const Move& move) { return !move.Body || WasWritten(move); });
  for (const Move& move : moves) move.Body->GetTransform()->SetPose(move.PositionAfter, move.RotationAfter);
  NoteVersions();
}

}  // namespace platform
