/*
 * Tells whether keys belong to text input, and selects input fields at the start, on request,
 * after a double click or through a button. The classes work on the selection of the EventSystem.
 * The double-click class measures times in Update and judges them in OnPointerClick.
 */
#include "ui/text_input/text_focus.h"

#include "platform/ui/event_system.h"
#include "platform/ui/input_field.h"
#include "platform/ui/ui.h"

namespace game {

bool& TextFocus::IsTakenByConsole() {
  static PerRun<bool> taken;
  return taken;
}

bool TextFocus::IsEditingText() {
  if (IsTakenByConsole()) return true;
  if (InputField::WasLeftByKey()) return true;
  auto system = EventSystem::Current();
  auto selected = system ? system->CurrentSelectedGameObject() : Ref<GameObject>();
  auto field = selected ? selected->GetComponent<InputField>() : Ref<InputField>();
  return field && field->IsFocused();
}

Routine InputFocusKeeper::Select() {
  // Waits, so that a field which other code selects during this frame keeps the selection.
  co_await EndOfFrame();
  auto system = EventSystem::Current();
  auto selected = system ? system->CurrentSelectedGameObject() : Ref<GameObject>();
  if (selected && selected->GetComponent<InputField>()) co_return;
  GetComponent<Selectable>()->Select();
}

void InputFocusKeeper::SelectIfFlagged(const Ref<GameObject>& field) {
  auto keeper = field->GetComponent<InputFocusKeeper>();
  if (keeper && keeper->TakesFocusBack) field->GetComponent<Selectable>()->Select();
}

void InputRefocusOnDoubleClick::Update() {
  bool isSelected = EventSystem::Current()->CurrentSelectedGameObject() == Adapter->FieldObject();
  selectedFor = isSelected ? selectedFor + Time::DeltaTime() : 0;
  if (firstClickPending) sinceFirstClick += Time::DeltaTime();
  if (sinceFirstClick >= MaxGap) {
    sinceFirstClick = 0;
    firstClickPending = false;
  }
}

void InputRefocusOnDoubleClick::OnPointerClick(PointerEventData*) {
  // The click that selects the field does not count. After 0.3 s of selection, one click starts
  // the timer, and another one 0.15 s later lies between MinGap and MaxGap and selects the field
  // anew.
  if (selectedFor < MaxGap) return;
  firstClickPending = !firstClickPending;
  if (sinceFirstClick < MinGap || sinceFirstClick > MaxGap) return;
  // Cleared first, because selecting the object that is already selected has no effect.
  EventSystem::Current()->SetSelectedGameObject(nullptr);
  EventSystem::Current()->SetSelectedGameObject(Adapter->FieldObject());
  firstClickPending = false;
  sinceFirstClick = 0;
}

void FocusChildOnClick::Awake() {
  auto button = GetComponent<Button>();
  auto field = GetComponentInChildren<InputField>();
  if (button && field) button->OnClick.AddListener(field, &InputField::Select);
}

}  // namespace game
