#include <thread>

#include "framework/system.h"
#include "model/battle/battle.h"

namespace game {

namespace {

/// Delays about one frame in 33 by up to half a second, to test the game with hitches.
class FrameHitchSimulator : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  FrameHitchSimulator() { On<&FrameHitchSimulator::Tick>(); }

  void Tick(FrameEvent&, BattleNode&) {
    if (Random::Range(0.0f, 1.0f) >= 0.03f) return;
    std::this_thread::sleep_for(std::chrono::milliseconds(Random::Range(0, 500)));
  }
};

}  // namespace

INSTALL("FrameHitches", 500, FrameHitchSimulator);  // no scene runs this list, so the simulator is off

}  // namespace game
