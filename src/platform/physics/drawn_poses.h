#pragma once

#include <cstdint>
#include <vector>

#include "platform/physics/rigidbody.h"

namespace platform {

/// Bodies move in fixed steps, but pictures are drawn at other times. A body with `Interpolation` 1 is therefore drawn
/// between the poses before and after its last step, one step late. While frames are updated and drawn, its transform
/// has this pose, also for rays. Writing a pose in a frame moves the body itself.
class DrawnPoses {
 public:
  struct Move {
    Ref<Rigidbody> Body;
    Vector3 PositionBefore, PositionAfter;
    Quaternion RotationBefore, RotationAfter;
    std::uint32_t Version = 0;  // version of the transform after the last write by this class
  };

  static DrawnPoses& Current();

  void BeginStep() { moves.clear(); }
  void Add(Move move) { moves.push_back(std::move(move)); }  // parents before their children
  void EndStep() { NoteVersions(); }

  void Show();  // moves the bodies to their interpolated poses
  void Hide();  // moves the bodies back to the poses of the last step
  bool AreShown() const { return areShown; }

 private:
  static bool WasWritten(const Move& move);
  static void TakeAsStep(Move& move);
  void NoteVersions();

  std::vector<Move> moves;
  bool areShown = false;
};

/// During its lifetime, bodies have the poses of the last step. For code that reads or corrects the real movement in a
/// frame. Poses written meanwhile count as the result of that step, so the drawn movement stays smooth.
class StepPoses {
 public:
  StepPoses() : wereDrawn(DrawnPoses::Current().AreShown()) { DrawnPoses::Current().Hide(); }
  ~StepPoses() {
    if (wereDrawn) DrawnPoses::Current().Show();
  }
  StepPoses(const StepPoses&) = delete;
  StepPoses& operator=(const StepPoses&) = delete;

 private:
  bool wereDrawn;
};

}  // namespace platform
