/*
 * Holds an object at X and Y by writing its local position in LateUpdate, while a coroutine moves
 * X towards a target.
 */
#include "ui/layout/sideways_slide.h"

#include "platform/machine/cursor.h"

namespace game {

void CursorVisibility::ShowCursor() { Cursor::Visible = true; }

void CursorVisibility::StartTimer(float target) {
  // Two running slides would both write X.
  StopCoroutine(sliding);
  destination = target;
  if (GetGameObject()->ActiveInHierarchy()) {
    sliding = StartCoroutine(Slide(target));
  } else {
    // An inactive object cannot run coroutines, so X jumps.
    X = target;
  }
}

Routine CursorVisibility::Slide(float target) {
  const float start = X;
  for (float elapsed = 0; elapsed < Duration; elapsed += Time::DeltaTime()) {
    X = Mathf::Lerp(start, target, elapsed / Duration);
    co_await NextFrame();
  }
  // The loop ends before the share reaches 1.
  X = target;
}

void CursorVisibility::LateUpdate() {
  GetTransform()->SetLocalPosition({X, Y, 0});
  GetTransform()->SetLocalRotation(Quaternion::Identity);
}

}  // namespace game
