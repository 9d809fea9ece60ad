/*
 * Keeps time texts up to date from Update, each on its own clock. TimeLeftLabel and
 * ElapsedTimeLabel compare the local wall clock with a stored start, GameClockCountdown compares
 * game time with its end, and CountdownText subtracts the length of each frame.
 */
#include "ui/numbers/clock_labels.h"

#include "platform/ui/layout_element.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_ext.h"

namespace game {
namespace {

// Called every frame, while the text changes about once a second, so equal text is not set again.
void WriteIfChanged(Text& label, const std::string& text) {
  if (label.Content() != text) label.SetContent(text);
}

double WallSeconds() { return static_cast<double>(WallClock::Local()) / 1e7; }

}  // namespace

void TimeLeftLabel::Begin(std::int64_t duration) {
  Button->SetInteractable(false);
  startTime = WallClock::Local();
  Duration = duration;
  Display->SetPreferredHeight(80);
  UiExt::SetActive(*Label, true);
}

void TimeLeftLabel::Hide() {
  Button->SetInteractable(true);
  Display->SetPreferredHeight(50);
  UiExt::SetActive(*Label, false);
}

void TimeLeftLabel::Refresh() {
  constexpr std::int64_t ticksPerSecond = 10'000'000;
  // The division drops part seconds: with a Duration of 60, 1.9 s after the start counts as 1 and
  // leaves 59.
  const std::int64_t left = Duration - (WallClock::Local() - startTime) / ticksPerSecond;
  if (left > 0) {
    SetRemaining(left);
  } else if (Label->GetGameObject()->ActiveSelf()) {
    // Runs once at the end, because Hide deactivates the label. Later frames then leave the
    // button's state alone.
    Hide();
  }
}

void TimeLeftLabel::SetRemaining(std::int64_t seconds) {
  remaining = seconds;
  const std::string text = ReplaceAll(Localization::Get(TemplateKey), Placeholder, platform::ToText(seconds));
  if (Label->Content() != text) Label->SetContent(text);
}

void CountdownText::Tick() {
  if (Remaining <= 0) return;
  // Written before the subtraction, so the first frame shows the full time.
  if (Label && !Format.Key.empty()) Label->SetContent(FormatText(Format.Text(), Remaining));
  Remaining -= Time::DeltaTime();
  if (Remaining > 0) return;
  Remaining = 0;
  OnFinished.Invoke();
}

// Both parts are truncated: 3725.5 s gives 62 minutes and 5.5 s, shown as "62:05".
std::string MinutesSecondsText(double seconds) {
  const std::int32_t minutes = TruncToInt32(seconds / 60);
  return FormatText("{0}:{1:00}", minutes, TruncToInt32(seconds - minutes * 60.0));
}

void GameClockCountdown::Start(GameTime endTime, bool compactMode) {
  // Must be set before SetRemaining, which uses it to decide on the prefix.
  CompactMode = compactMode;
  CaptionText->SetContent((compactMode ? CompactCaptionKey : CaptionKey).Text());
  EndTime = endTime;
  SetRemaining(GameTime::Difference(endTime, GameTime::Now()));
  Running = true;
}

void GameClockCountdown::SetRemaining(float seconds) {
  Remaining = seconds;
  WriteIfChanged(*TimerText, (CompactMode ? "" : PrefixKey.Text() + " ") + MinutesSecondsText(seconds));
}

void GameClockCountdown::Update() {
  if (!Running || !TimerText) return;
  SetRemaining(GameTime::Difference(EndTime, GameTime::Now()));
  if (Remaining > 0) return;
  // Replaces a time below zero, so that the text ends at "0:00".
  SetRemaining(0);
  // Cleared before the callback, so that a handler can call Start again without its new countdown
  // being stopped here.
  Running = false;
  OnFinished.Invoke();
}

void ElapsedTimeLabel::Restart() {
  StartSeconds = WallSeconds();
  Running = true;
}

void ElapsedTimeLabel::ShowSeconds(double seconds) { WriteIfChanged(*Label, MinutesSecondsText(seconds)); }

void ElapsedTimeLabel::Update() {
  if (Running && Label) ShowSeconds(WallSeconds() - StartSeconds);
}

}  // namespace game
