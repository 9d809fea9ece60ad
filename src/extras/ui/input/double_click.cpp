/*
 * Turns left clicks into either an event to `Target` or the `OnSingleClick` callback.
 * `lastClickTime` is set only while a first click waits for a second one.
 */
#include "extras/ui/input/double_click.h"

#include "services/boot/engine_access.h"

namespace game {

void ClickOrDoubleClick::OnPointerClick(PointerEventData* data) {
  if (data->Button != PointerButton::Left) return;
  float now = Time::RealtimeSinceStartup();
  if (lastClickTime && DoubleClickWindow > now - *lastClickTime) {
    // Clearing the time makes a third quick click start a new pair.
    lastClickTime.reset();
    EngineAccess::SendEventToBoundEntity<DoubleClickEvent>(Target);
  } else {
    lastClickTime = now;
  }
}

void ClickOrDoubleClick::Update() {
  if (!lastClickTime || DoubleClickWindow >= Time::RealtimeSinceStartup() - *lastClickTime) return;
  lastClickTime.reset();
  OnSingleClick.Invoke();
}

}  // namespace game
