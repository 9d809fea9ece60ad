/*
 * Forwards value changes of the slider on the same object to the bound entity as events.
 */
#include "ui/buttons/slider_events.h"

#include "platform/ui/slider.h"
#include "services/boot/engine_access.h"

namespace game {

void SliderEventBinder::Bind(IEntity& entity) {
  // Without this, a second Bind would add a second listener and send each event twice.
  Unbind();
  target = entity.Share();
  slider = GetComponent<Slider>();
  slider->OnValueChanged.AddListener(this, &SliderEventBinder::Send);
}
void SliderEventBinder::Unbind() {
  if (slider) slider->OnValueChanged.RemoveAllListeners();
}
float SliderEventBinder::Value() const { return slider->Value(); }
void SliderEventBinder::SetValue(float value) { slider->SetValue(value); }

void SliderEventBinder::Send(float value) {
  // At the maximum, SliderEndEvent replaces the value event; the entity does not get both.
  if (value == slider->MaxValue()) return EngineAccess::SendEvent(SliderEndEvent(), *target);
  SliderValueEvent event;
  event.Value = value;
  EngineAccess::SendEvent(event, *target);
}

}  // namespace game
