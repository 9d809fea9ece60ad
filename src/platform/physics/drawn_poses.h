#pragma once

#include <cstdint>
#include <vector>

#include "platform/physics/rigidbody.h"

namespace platform {

/// Bodies move in fixed steps, and pictures come at other moments. So a body with `Interpolation` 1 goes evenly from
/// the pose before its last step to the one after it while frames are updated and drawn: one step late. Whoever asks
/// its transform finds it there, rays as well. Whoever writes a pose in a frame puts the body there for good.
class DrawnPoses {
 public:
  struct Move {
    Ref<Rigidbody> Body;
    Vector3 PositionBefore, PositionAfter;
    Quaternion RotationBefore, RotationAfter;
    std::uint32_t Version = 0;  // of its transform, after the last write from here
  };

  static DrawnPoses& Current();

  void BeginStep() { moves.clear(); }
  void Add(Move move) { moves.push_back(std::move(move)); }  // outer bodies before those below them
  void EndStep() { NoteVersions(); }

  void Show();  // between the steps, as the clock says
  void Hide();  // back to where the last step has put them
  bool AreShown() const { return areShown; }

 private:
  static bool WasWritten(const Move& move);
  static void TakeAsStep(Move& move);
  void NoteVersions();

  std::vector<Move> moves;
  bool areShown = false;
};

/// While it lives, bodies stand where the last step has put them: for whatever reads or corrects their real movement in
/// a frame. What is written meanwhile counts as the result of that step, so they go on evenly.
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
