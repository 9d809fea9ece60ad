/*
 * Writes durations as clock text. FormatDuration delegates to AppendDuration, which extends the
 * caller's string and returns it for chaining.
 */
#include "services/loop/time_format.h"

namespace game {

std::string TimeFormat::FormatDuration(float seconds) {
  std::string text;
  return AppendDuration(text, seconds);
}

std::string& TimeFormat::AppendDuration(std::string& text, float seconds) {
  const float s = seconds < 0 ? 0 : seconds;
  // The hours are taken out of the total minutes: 3725 s gives 1 hour, 62 - 60 = 2 minutes and 5
  // seconds, so "1:02:05".
  const int hours = TruncToInt32(std::floor(s / 60 / 60));
  const int minutes = WrapAdd(TruncToInt32(std::floor(s / 60)), WrapMul(hours, -60));
  const int rest = TruncToInt32(std::floor(std::fmod(s, 60.0f)));
  if (hours > 0) (text += std::to_string(hours)) += ':';
  return ((text += TwoDigits(minutes)) += ':') += TwoDigits(rest);
}

std::string TimeFormat::FormatWhole(double seconds) { return std::to_string(TruncToInt32(seconds)); }

std::string TimeFormat::TwoDigits(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }

// Minutes are neither padded nor split into hours: 3725 gives "62:05".
std::string TimeText::MinutesSeconds(int seconds) { return FormatText("{0}:{1:00}", seconds / 60, seconds % 60); }

}  // namespace game
