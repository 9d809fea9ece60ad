/*
 * Reads keys and mouse clicks and turns them into button clicks, selection moves, events, sounds
 * and switched objects. The Return handling of HotkeyButton and TabNavigation depends on which
 * object the EventSystem has selected. TabNavigation therefore picks its target in Update but
 * selects it only in LateUpdate, so hotkeys updated in the same frame still see the old selection.
 */
#include "ui/input/hotkeys.h"

#include "platform/ui/ui.h"

namespace game {
namespace {

Ref<GameObject> SelectedObject() {
  auto system = EventSystem::Current();
  return system ? system->CurrentSelectedGameObject() : nullptr;
}

// Follows neighbours until one is interactable and active, or the chain ends. The visited set
// stops a ring of unusable controls from looping forever. In a ring A, B, A with B disabled, the
// walk comes back to A and returns it if it is usable, else null. The starting control must not be
// null.
Ref<Selectable> FindUsable(Ref<Selectable> control, Ref<Selectable> (Selectable::*neighbour)() const) {
  for (OrderedSet<Ref<Selectable>> visited; visited.Add(control);) {
    control = (*control.*neighbour)();
    if (!control || (control->Interactable() && control->GetGameObject()->ActiveSelf())) return control;
  }
  return nullptr;
}

// Return moves on from an InputField unless a HotkeyButton on the same object has an interactable
// target; in that case the key is left to the submit.
bool ReturnLeaves(const Selectable& control) {
  auto hotkey = control.GetComponent<HotkeyButton>();
  return dynamic_cast<const InputField*>(&control) && !(hotkey && hotkey->TargetFlag());
}

}  // namespace

bool HotkeyButton::TargetFlag() const { return SubmitTarget->Interactable(); }
bool HotkeyButton::IsFieldSelected() const { return SelectedObject() == InputField->GetGameObject(); }
void HotkeyButton::FocusField() { InputField->Select(); }

void HotkeyButton::Awake() {
  if (DisabledOnWake) DisabledOnWake->SetEnabled(false);
}

void HotkeyButton::Update() {
  if (!Input::GetKeyDown(KeyCode::Return) || !IsFieldSelected()) return;
  PointerEventData click(EventSystem::Current());
  ExecuteEvents::Execute<IPointerClickHandler>(SubmitTarget->GetGameObject(), &click);
  // Handlers run inside Execute and can disable this behaviour, for example by closing the form;
  // the field then must not take the focus back.
  if (IsActiveAndEnabled()) FocusField();
}

void TmpHotkeyButton::Awake() {
  HotkeyButton::Awake();
  TmpField = GetComponent<MeshInputField>();
}

bool TmpHotkeyButton::IsFieldSelected() const { return SelectedObject() == TmpField->GetGameObject(); }

void TmpHotkeyButton::FocusField() {
  // When the submit target is itself a mesh field, the selection is not pulled back to this one.
  if (!dynamic_cast<MeshInputField*>(SubmitTarget.Pointer())) TmpField->Select();
}

void ClickOrDoubleClick::OnPointerClick(PointerEventData* data) {
  if (data->Button != PointerButton::Left) return;
  float now = Time::RealtimeSinceStartup();
  // With a window of 0.2, clicks at 1.0 and 1.15 make a double click. Clearing the time makes a
  // third click start a new pair.
  if (lastClickTime && DoubleClickWindow > now - *lastClickTime) {
    lastClickTime.reset();
    EngineAccess::SendEventToBoundEntity<DoubleClickEvent>(Target);
  } else {
    lastClickTime = now;
  }
}

void ClickOrDoubleClick::Update() {
  // A lone click is reported only once the window has passed, so it comes late by at least that
  // long.
  if (!lastClickTime || DoubleClickWindow >= Time::RealtimeSinceStartup() - *lastClickTime) return;
  lastClickTime.reset();
  OnSingleClick.Invoke();
}

void ClickAnywhereTrigger::Fire() {
  EngineAccess::SendEventToBoundEntity<ClickedAnywhereEvent>(Entity);
  SetEnabled(false);
}

void ClickAnywhereTrigger::Poll() {
  if (Armed && Input::GetMouseButton(0)) Fire();
}

void EnterKeySound::OnGUI() {
  // OnGUI can run several times in a frame while GetKeyDown stays true, so without the event type
  // check the sound would restart.
  if (!PlayOnEnter || GuiEvent::Current()->Type != EventType::KeyDown) return;
  if (Input::GetKeyDown(KeyCode::Return) || Input::GetKeyDown(KeyCode::KeypadEnter)) Replay();
}

void KeyToggle::Update() {
  if (Input::GetKeyDown(Key)) Target->SetActive(!Target->ActiveInHierarchy());
}

Ref<Selectable> TabNavigation::FindNext(const Ref<Selectable>& start) {
  return FindUsable(start, &Selectable::FindSelectableOnDown);
}

Ref<Selectable> TabNavigation::FindPrevious(const Ref<Selectable>& start) {
  return FindUsable(start, &Selectable::FindSelectableOnUp);
}

void TabNavigation::Update() {
  auto object = SelectedObject();
  auto current = object ? object->GetComponent<Selectable>() : nullptr;
  if (!current) return;
  if (Input::GetKeyDown(KeyCode::Tab)) {
    bool backwards = Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift);
    target = backwards ? FindPrevious(current) : FindNext(current);
  } else if (Input::GetKeyDown(KeyCode::Return) && ReturnLeaves(*current)) {
    target = FindNext(current);
  }
}

void TabNavigation::LateUpdate() {
  // Clearing the target while reading it applies each move once; null at the end of a chain leaves
  // the selection as it is.
  if (auto next = std::exchange(target, nullptr)) next->Select();
}

}  // namespace game
