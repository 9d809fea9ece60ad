/*
 * Keeps the amounts in a ring of time slots, each a hundredth of the window. `Add` moves `current`
 * forward as time passes, and `Expire` clears old slots from the oldest on.
 */
#include "extras/net/connection/traffic_meter.h"

namespace game {

// Must equal the size of `samples`, because indexes wrap at this number.
static constexpr int Slots = 100;

void TrafficMeter::Expire(float now) {
  for (int i = 0, index = (current + 1) % Slots; i < Slots; ++i, index = (index + 1) % Slots) {
    if (!(samples[index].Time < now - window)) return;
    samples[index] = {};
  }
}

float TrafficMeter::Add(std::uint32_t amount, float now) {
  Expire(now);
  const float begin = now - window;
  Sample& latest = samples[current];
  if (begin > latest.Time) {
    latest = {now, amount};
    return begin;
  }
  // With a window of 10 seconds, a slot lasts 0.1 seconds: after 0.35 seconds `current` moves 3
  // slots, and after 0.05 seconds the amount joins the latest slot.
  for (int slots = TruncToInt32((now - latest.Time) / window * Slots); slots > 0; --slots) {
    current = (current + 1) % Slots;
    samples[current] = {now, 0};  // skipped slots get a new time, too, because the sum ends at the first old slot
  }
  samples[current].Amount += amount;
  return begin;
}

std::uint32_t TrafficMeter::SumInWindow(float now) {
  Expire(now);
  std::uint32_t sum = 0;
  for (int i = 0; i < Slots; ++i) {
    // Adding `Slots` keeps the index from being negative: 2 - 5 + 100 gives slot 97.
    const Sample& sample = samples[(current - i + Slots) % Slots];
    if (sample.Time < now - window) break;
    sum += sample.Amount;
  }
  return sum;
}

}  // namespace game
