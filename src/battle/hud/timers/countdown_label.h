#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Shows seconds in one text, or minutes and seconds in two. Updates the texts only when the whole second changes.
class CountdownLabel : public Behaviour {
 public:
  Ref<platform::Text> MinutesText;  // optional
  Ref<platform::Text> SecondsText;
  float Seconds = 0;
  FIELDS(Behaviour, MinutesText, SecondsText, Seconds)
  int LastShown = -1;  // -1 if nothing was shown yet

  void SetSeconds(float seconds);
  void Refresh();
  void Reset();
  bool ChangeShown(int value);  // returns false if the value is already visible
};

}  // namespace game
