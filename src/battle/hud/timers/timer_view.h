#pragma once

#include "framework/component.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"

namespace game {

/// Shows the remaining minutes and seconds.
class HudTimerView : public Behaviour {
 public:
  using Requires = Needs<Text, Animator>;
  static constexpr std::string_view UnderTenParameter = "UnderTen", UnderMinuteFlag = "UnderMinute";
  static constexpr std::string_view Format = "{0}:{1:00}";

  bool Dirty = true;  // if true, the next `SetSeconds` updates the text, even if the time is the same
  FIELDS(Behaviour, Dirty)
  float Remaining = 0, ShownSeconds = 0;
  bool Running = false;  // counts down by itself

  void SetSeconds(float seconds);  // negative values count as 0
  void SetTime(float seconds, bool isRunning);
  void DrawSeconds(int seconds);
  static std::string FormatMinutesSeconds(int seconds);
  void Update() override;
};

/// The two clocks of a battle.
struct HudBattleTimers : Behaviour, IComponent {
  Ref<HudTimerView> Left, ToStart;
  FIELDS(Behaviour, Left, ToStart)
};

}  // namespace game
