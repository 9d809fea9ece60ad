#pragma once

#include "framework/framework.h"

namespace platform {
class Slider;
}

namespace game {

/// Shows a bar that empties during `Duration`. Afterwards `StoppedObject` is visible instead.
class CountdownBar : public Behaviour {
 public:
  Ref<platform::Slider> Slider;
  Ref<GameObject> RunningObject, StoppedObject, FinishedObject;
  static constexpr float Usual = 10;  // seconds
  float Duration = Usual;
  FIELDS(Behaviour, Slider, RunningObject, StoppedObject, FinishedObject, Duration)

  float Elapsed() const { return elapsed; }
  void StartFrom(std::int64_t startTime);  // local time in units of 100 ns; may be in the past
  void SetRunning(bool value);
  void SetElapsed(float seconds);
  void Finish(bool finished);
  void HideAll();
  void Update() override;

 private:
  void ShowState();
  float elapsed = 0;
  bool isRunning = false;
};

}  // namespace game
