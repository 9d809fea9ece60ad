/*
 * Holds the end time and the text settings of a countdown, which Update hands on to
 * UpdateCountdown.
 */
#pragma once

#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

/// Counts down to a GameTime, in days, hours, minutes and seconds.
class ValueBadge : public LabelBehaviourBase {
 public:
  static constexpr std::string_view TimePlaceholder = "{time}";
  // No finite end time can equal this value, and unlike NaN it equals itself, so a plain == can
  // test for it.
  static constexpr float Unset = -std::numeric_limits<float>::infinity();

  float EndTime = Unset;  // in seconds of `GameTime`
  Ref<platform::Text> Text;
  int MaxParts = 2;
  std::string Template = "{time}";
  LocalizedKey DaysUnit{"countdown.days"}, HoursUnit{"countdown.hours"}, MinutesUnit{"countdown.minutes"},
      SecondsUnit{"countdown.seconds"};
  bool ShowWhenExpired = false;
  FIELDS(LabelBehaviourBase, EndTime, Text, MaxParts, Template, DaysUnit, HoursUnit, MinutesUnit, SecondsUnit,
         ShowWhenExpired)

  void SetValue(float endTime);
  // Only marks the time as unset; the label's text is not touched here.
  void Clear() { EndTime = Unset; }
  void UpdateCountdown();
  void Update() override { UpdateCountdown(); }

 private:
  std::string Write(double seconds) const;
};

}  // namespace game
