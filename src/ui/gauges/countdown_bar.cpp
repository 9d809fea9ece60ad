/*
 * Counts elapsed seconds per frame and shows the remaining share on a slider. Starting, stopping
 * and finishing all pass through ShowState, which picks the visible objects from `isRunning`.
 */
#include "ui/gauges/countdown_bar.h"

#include "platform/ui/slider.h"

namespace game {

void CountdownBar::StartFrom(std::int64_t startTime) {
  constexpr double TicksPerSecond = 1e7;
  // A start 35,000,000 ticks ago gives 3.5 seconds, which is truncated to 3 below.
  double seconds = static_cast<double>(WallClock::Local() - startTime) / TicksPerSecond;
  if (seconds > Duration) return SetRunning(false);
  SetElapsed(static_cast<float>(std::trunc(seconds)));
  isRunning = true;
  ShowState();
}

void CountdownBar::SetRunning(bool value) {
  isRunning = value;
  // Stopping also refills the slider, since an elapsed time of 0 gives 1.
  if (!value) SetElapsed(0);
  ShowState();
}

void CountdownBar::ShowState() {
  Slider->GetGameObject()->SetActive(isRunning);
  RunningObject->SetActive(isRunning);
  StoppedObject->SetActive(!isRunning);
  FinishedObject->SetActive(false);
}

void CountdownBar::SetElapsed(float seconds) {
  elapsed = seconds;
  Slider->SetValue(1 - elapsed / Duration);
}

void CountdownBar::Finish(bool finished) {
  SetRunning(false);
  // Must follow SetRunning, which has just shown StoppedObject and hidden FinishedObject.
  if (finished) StoppedObject->SetActive(false);
  FinishedObject->SetActive(finished);
}

void CountdownBar::HideAll() {
  for (auto& object : {Slider->GetGameObject(), RunningObject, StoppedObject}) object->SetActive(false);
}

void CountdownBar::Update() {
  if (!isRunning) return;
  SetElapsed(elapsed + Time::DeltaTime());
  if (elapsed > Duration) SetRunning(false);
}

}  // namespace game
