#pragma once

#include "framework/framework.h"
#include "platform/core/engine_event.h"

namespace game {

/// Moves a value from its maximum to its minimum and back, faster with each sweep.
class PingPongDriver : public Behaviour {
 public:
  float Max = 1, Min = 0;
  float Amplitude = 1;  // above 1, the value reaches its limit before the sweep ends
  float StartPeriod = 1, MinPeriod = 1, PeriodStep = 0, StartDelay = 0;  // seconds
  EngineEvent<float> OnValue;
  FIELDS(Behaviour, Max, Min, Amplitude, StartPeriod, MinPeriod, PeriodStep, StartDelay, OnValue)

  float Value() const { return value; }
  void Reset();
  void Begin();
  void End();
  float RateFor(float x) const { return x * Amplitude * range / period; }
  void Update() override;

 private:
  float speed = 0, range = 0, period = 1, value = 0, delayLeft = 0, elapsed = 0;
};

}  // namespace game
