#pragma once

#include "framework/framework.h"

namespace game {

/// Keeps its object at a position, and can slide it sideways.
class CursorVisibility : public Behaviour {
 public:
  float X = 0, Y = 0;
  float Duration = 0.2f;  // seconds
  FIELDS(Behaviour, X, Y, Duration)

  static void ShowCursor();
  void StartTimer(float target);  // slides from the current position to `target`
  float RestingX() const { return sliding.IsDone() ? X : destination; }

  void LateUpdate() override;

 private:
  Routine Slide(float target);

  Coroutine sliding;
  float destination = 0;
};

}  // namespace game
