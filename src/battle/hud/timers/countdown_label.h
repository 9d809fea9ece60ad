#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Shows seconds, or minutes and seconds on two texts. Writes only when the whole second changes.
class CountdownLabel : public Behaviour {
 public:
  Ref<platform::Text> MinutesText;  // may be none
  Ref<platform::Text> SecondsText;
  float Seconds = 0;
  FIELDS(Behaviour, MinutesText, SecondsText, Seconds)
  int LastShown = -1;  // -1: nothing yet

  void SetSeconds(float seconds);
  void Refresh();
  void Reset();
  bool ChangeShown(int value);  // false when it is shown already
};

}  // namespace game
