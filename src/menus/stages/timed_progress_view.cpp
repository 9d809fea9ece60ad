/*
 * Drives a progress display from an end time and a length: Start stores both, and Update then
 * reads the clock on each frame and refreshes the percentage, the bar and the labels.
 */
#include "menus/stages/timed_progress_view.h"

#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/loop/time_format.h"
#include "ui/building/ui_ext.h"

namespace game {

void TimedProgressView::Start(GameTime endTime, float duration, bool showOther) {
  RunningPart->SetActive(!showOther);
  OtherPart->SetActive(showOther);
  Duration = duration;
  EndTime = endTime;
  UiExt::SetActive(*Fill, true);
}

std::string TimedProgressView::PercentText(float progress) { return FormatText("{0}%", TruncToInt32(progress * 100)); }

std::string TimedProgressView::RemainingText() const {
  std::string text = CaptionKey.Text();
  return TimeFormat::AppendDuration(text, GameTime::Difference(EndTime, GameTime::Now()));
}

void TimedProgressView::Update() {
  constexpr float sinkSeconds = 0.2f;
  const float progress = GameTime::Now().ProgressOver(EndTime - Duration, Duration);
  if (RunningPart->ActiveSelf()) RunningPart->GetComponent<Text>()->SetContent(PercentText(progress));
  const float shown = Fill->FillAmount();
  // A rise shows at once, but a bar that is too high sinks by a part of the gap per frame. From
  // 0.9 towards 0.4 in a frame of 0.02 s it moves to 0.9 - 0.5 * 0.02 / 0.2 = 0.85.
  Fill->SetFillAmount(shown > progress ? shown - (shown - progress) * Time::DeltaTime() / sinkSeconds : progress);
  RemainingLabel->SetContent(RemainingText());
  RemainingMirror->SetContent(RemainingLabel->Content());
}

}  // namespace game
