/*
 * Shows the time left until EndTime, in seconds of game time, as a short list of units. An
 * infinite end hides the object, and after a finite end ShowWhenExpired decides whether it stays
 * active with an empty text.
 */
#include "ui/numbers/countdown_badge.h"

#include "platform/ui/text.h"
#include "services/loop/game_time.h"

namespace game {

void ValueBadge::SetValue(float endTime) {
  EndTime = endTime;
  if (std::isfinite(endTime)) GetGameObject()->SetActive(true);
}

void ValueBadge::UpdateCountdown() {
  if (std::isinf(EndTime)) return GetGameObject()->SetActive(false);
  float remaining = EndTime - GameTime::Now().Seconds;
  if (remaining <= 0) {
    Text->SetContent("");
    return GetGameObject()->SetActive(ShowWhenExpired);
  }
  // Rounds to milliseconds before Write truncates, so 59.9996 s counts as 60 and not as 59.
  Text->SetContent(ReplaceAll(Template, TimePlaceholder, Write(std::round(remaining * 1000.0) / 1000)));
}

std::string ValueBadge::Write(double seconds) const {
  const std::int64_t whole = TruncToInt64(seconds);
  std::string text;
  int written = 0;
  auto append = [&](std::int64_t number, const LocalizedKey& unit, bool always = false) {
    // Zero units are left out and take no place: 3605 s gives 1 hour and 5 seconds. With MaxParts
    // at 2, 90061 s stops after 1 day and 1 hour.
    if (written >= MaxParts || (number < 1 && !always)) return;
    if (!text.empty()) text += ' ';
    text += FormatNumber(number) + unit.Text();
    ++written;
  };
  append(whole / 86400, DaysUnit);
  append(whole / 3600 % 24, HoursUnit);
  append(whole / 60 % 60, MinutesUnit);
  // Written even when 0, so that less than a second does not give an empty text.
  append(whole % 60, SecondsUnit, true);
  return text;
}

}  // namespace game
