/*
 * Turns objects, once by a random angle or continuously in a sine rhythm.
 */
#include "fx/motion/turn_and_wobble.h"

namespace game {

void RandomTurn::Start() {
  Turn();
  Started = true;
}
void RandomTurn::OnEnable() {
  // On the first activation OnEnable runs before Start; the flag prevents a second turn then.
  if (Started) Turn();
}
void RandomTurn::Turn() { GetTransform()->Rotate(Axis * static_cast<float>(Random::Range(0, 360))); }

void SineWobble::Start() {
  auto phase = [] { return static_cast<float>(Random::Range(0, 10)); };
  Phase.X = phase();
  Phase.Y = phase();
  Phase.Z = phase();
}
Routine SineWobble::Wobble() {
  const float tick = 1 / static_cast<float>(TicksPerSecond);
  for (;;) {
    if (WobbleOn) {
      auto turn = [now = Time::Now(), tick](float phase, int amplitude) {
        // The amplitude is a speed, so it is multiplied by the tick: 100 degrees/s at 30 ticks
        // gives at most 3.3 degrees per step.
        return std::sin(now + phase) * tick * static_cast<float>(amplitude);
      };
      GetTransform()->Rotate({turn(Phase.X, AmplitudeX), turn(Phase.Y, AmplitudeY), turn(Phase.Z, AmplitudeZ)});
    }
    co_await Seconds(tick);
  }
}

}  // namespace game
