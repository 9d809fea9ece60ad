/*
 * Begin resets and enables the sweep, Update moves the value and turns it round after each period,
 * and End stops at Max.
 */
#include "extras/ui/gauges/ping_pong_driver.h"

namespace game {

void PingPongDriver::Reset() {
  delayLeft = StartDelay;
  period = StartPeriod;
  range = Max - Min;
  value = Max;
  elapsed = 0;
  speed = RateFor(-1);
}

void PingPongDriver::Begin() {
  Reset();
  OnValue.Invoke(Max);
  SetEnabled(true);
}
void PingPongDriver::End() {
  SetEnabled(false);
  OnValue.Invoke(Max);
}

void PingPongDriver::Update() {
  delayLeft -= Time::DeltaTime();
  if (delayLeft > 0) return;
  elapsed += Time::DeltaTime();
  value = Mathf::Clamp(value + Time::DeltaTime() * speed, Min, Max);
  if (elapsed >= period) {
    if (period > MinPeriod) period = std::fmax(period - PeriodStep, MinPeriod);
    elapsed = 0;
    // Uses the period just shortened: with range 1 and Amplitude 1, going from 2 to 1.5 seconds
    // raises the speed from 0.5 to 0.67.
    speed = RateFor(speed < 0 ? 1 : -1);
  }
  OnValue.Invoke(value);
}

}  // namespace game
