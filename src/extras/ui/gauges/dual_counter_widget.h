#pragma once

#include "framework/framework.h"

namespace platform {
class Animator;
class Text;
}  // namespace platform

namespace game {

class FillBar;

/// Shows two numbers and a bar.
class DualCounterWidget : public Behaviour {
 public:
  static constexpr std::string_view FirstFlag = "Active", SecondFlag = "Lit", ThirdFlag = "Full", Trigger = "Pulse";

  Ref<FillBar> Bar;
  Ref<Text> TextA, TextB;  // TextB's object also has the animator with FirstFlag, SecondFlag and ThirdFlag
  Ref<Animator> TriggerAnimator;
  bool FlagA = false, FlagB = false;
  FIELDS(Behaviour, Bar, TextA, TextB, TriggerAnimator, FlagA, FlagB)
  std::int32_t CountA = 0, CountB = 0;
  bool State = false;

  void SetCountA(std::int32_t count);
  void SetCountB(std::int32_t count);
  void Reset();
  float Fill() const;
  void SetFill(float value);
  void SetState(bool flag);
  void ApplyFlags();
  void SetBool(std::string_view name, bool flag);
  void PlayTrigger();
};

}  // namespace game
