/*
 * Passes right clicks and slider changes to entities, and handles BringToFrontEvent by reordering
 * siblings. SliderEventBinder needs Bind before Value or SetValue, since Bind looks up the slider.
 */
#include "ui/input/input_senders.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "platform/ui/slider.h"
#include "services/boot/engine_access.h"

namespace game {

void RightClickEventSender::OnPointerClick(PointerEventData* data) {
  if (!data || data->Button != PointerButton::Right) return;
  EngineAccess::SendEventToBoundEntity<EntryMenuEvent>(GetComponent<EntityBehaviour>()->Entity);
}

void SliderEventBinder::Bind(IEntity& entity) {
  // Drops the listener of an earlier Bind, which would otherwise send every change twice. Unbind
  // removes all listeners of the slider, including those added elsewhere.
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
  // The maximum sends only the end event: with a maximum of 10, 9 sends a SliderValueEvent and 10
  // a SliderEndEvent.
  if (value == slider->MaxValue()) return EngineAccess::SendEvent(SliderEndEvent(), *target);
  SliderValueEvent event;
  event.Value = value;
  EngineAccess::SendEvent(event, *target);
}

namespace {

class FrontViewSystem : public EntityLookup {
 public:
  struct ViewNode : Node {
    Has<FrontView> View;
  };
  FrontViewSystem() { On<&FrontViewSystem::BringParentToFront>(); }
  void BringParentToFront(BringToFrontEvent&, ViewNode& view) {
    // Siblings are drawn in order, so the last one lies on top.
    view.View->GetTransform()->Parent()->SetAsLastSibling();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, FrontViewSystem);

}  // namespace
}  // namespace game
