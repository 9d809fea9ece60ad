/*
 * Writes times as minutes and seconds and keeps two running labels current. Each Update computes
 * the time anew from a stored end or start, so frame errors do not add up. The countdown stops
 * itself and notifies its listeners; the elapsed label runs until it is stopped.
 */
#include "ui/text/clock_labels.h"

#include "platform/ui/text.h"

namespace game {

namespace {

void WriteIfChanged(Text& label, const std::string& text) {
  // Update runs far more often than the shown second changes, so equal texts are not set again.
  if (label.Content() != text) label.SetContent(text);
}

double WallSeconds() { return static_cast<double>(WallClock::Local()) / 1e7; }

}  // namespace

std::string MinutesSecondsText(double seconds) {
  // Both parts are cut, not rounded: 125.9 gives 2 minutes and 5.9 seconds, shown as "2:05".
  const std::int32_t minutes = TruncToInt32(seconds / 60);
  return FormatText("{0}:{1:00}", minutes, TruncToInt32(seconds - minutes * 60.0));
}

void GameClockCountdown::Start(GameTime endTime, bool compactMode) {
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
  // The last difference may lie below zero; this leaves Remaining at exactly 0.
  SetRemaining(0);
  // Cleared before the callback, so a listener can start the countdown again without having it
  // stopped here.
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
