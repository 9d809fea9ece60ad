#pragma once

#include <utility>
#include <vector>

#include "platform/core/per_run.h"

namespace platform {

/// All static state of one game: the values of every RunPointer, PerRun and PerRunState. The program starts with one
/// RunState. Several games in one process need one each, and enter it before they do anything.
class RunState {
 public:
  RunState() = default;
  ~RunState();  // destroys its values, and enters the RunState that the program started with
  RunState(const RunState&) = delete;
  RunState& operator=(const RunState&) = delete;

  static RunState& Current();
  void Enter();  // makes it the current one

 private:
  friend class RunPointer;
  friend void ResetPerRun();
  struct Owned {
    RunPointer* Pointer;
    RunPointer::Destroyer Destroy;
  };
  static void DestroyLast(std::vector<Owned>& values);

  std::vector<void*> pointers;        // values of all RunPointers, while another RunState is current
  std::vector<Owned> ofRun, lasting;  // the oldest first
};

}  // namespace platform
