/*
 * Waits for a pause in typing: each change of the text restarts the timer, and once more than
 * Delay has passed without another change, the bound entity gets one TextSettledEvent.
 */
#include "ui/text_input/delayed_text_event.h"

#include "framework/entity.h"
#include "platform/ui/input_field.h"
#include "services/boot/engine_access.h"
#include "services/loop/game_time.h"

namespace game {

void DelayedTextEvent::Bind(IEntity& entity) {
  startTime.reset();
  target = entity.Share();
  auto field = GetComponent<InputField>();
  if (!field) return;
  // Removed first, so that a second Bind does not register the same listener twice.
  field->OnValueChanged.RemoveListener(this, &DelayedTextEvent::StartTimer);
  field->OnValueChanged.AddListener(this, &DelayedTextEvent::StartTimer);
  if (!GetComponent<MeshInputField>()) return;
  field->OnSubmit.RemoveListener(this, &DelayedTextEvent::StartTimer);
  field->OnSubmit.AddListener(this, &DelayedTextEvent::StartTimer);
}

void DelayedTextEvent::StartTimer() { startTime = Clock->Time(); }

void DelayedTextEvent::Update() {
  if (!startTime || !(Clock->Time() - *startTime > Delay)) return;
  startTime.reset();
  EngineAccess::SendEventToBoundEntity<TextSettledEvent>(target);
}

}  // namespace game
