/*
 * Cuts the seconds to a whole number and rewrites the texts only if that number differs from the
 * last one shown.
 */
#include "battle/hud/timers/countdown_label.h"

#include "platform/ui/text.h"
#include "services/loop/time_format.h"

namespace game {

void CountdownLabel::SetSeconds(float seconds) {
  Seconds = seconds;
  Refresh();
}

// With 75.9 seconds, two texts show 1 and 15, a single one shows 75.
void CountdownLabel::Refresh() {
  const int whole = TruncToInt32(Seconds);
  if (!ChangeShown(whole)) return;
  if (MinutesText) {
    SecondsText->SetContent(TimeFormat::TwoDigits(whole % 60));
    MinutesText->SetContent(std::to_string(whole / 60));
  } else {
    SecondsText->SetContent(std::to_string(whole));
  }
}

void CountdownLabel::Reset() {
  Seconds = 0;
  LastShown = -1;
}

bool CountdownLabel::ChangeShown(int value) {
  if (value == LastShown) return false;
  LastShown = value;
  return true;
}

}  // namespace game
