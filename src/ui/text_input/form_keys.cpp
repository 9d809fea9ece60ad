#include "ui/text_input/form_keys.h"

#include "platform/core/containers.h"
#include "platform/core/game_object.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"

namespace game {
namespace {

Ref<GameObject> SelectedObject() {
  auto system = EventSystem::Current();
  return system ? system->CurrentSelectedGameObject() : nullptr;
}

Ref<Selectable> FindUsable(Ref<Selectable> control, Ref<Selectable> (Selectable::*neighbour)() const) {
  for (OrderedSet<Ref<Selectable>> visited; visited.Add(control);) {
    control = (*control.*neighbour)();
    if (!control || (control->Interactable() && control->GetGameObject()->ActiveSelf())) return control;
  }
  return nullptr;
}

bool IsReturnDown() { return Input::GetKeyDown(KeyCode::Return) || Input::GetKeyDown(KeyCode::KeypadEnter); }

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
  if (!IsReturnDown() || !IsFieldSelected()) return;
  PointerEventData click(EventSystem::Current());
  ExecuteEvents::Execute<IPointerClickHandler>(SubmitTarget->GetGameObject(), &click);
  if (IsActiveAndEnabled()) FocusField();
}

void TmpHotkeyButton::Awake() {
  HotkeyButton::Awake();
  TmpField = GetComponent<MeshInputField>();
}

bool TmpHotkeyButton::IsFieldSelected() const { return SelectedObject() == TmpField->GetGameObject(); }

void TmpHotkeyButton::FocusField() {
  if (!dynamic_cast<MeshInputField*>(SubmitTarget.Pointer())) TmpField->Select();
}

void TabNavigation::SetOrder(const std::vector<Ref<Selectable>>& controls) {
  for (std::size_t i = 0; i + 1 < controls.size(); ++i) {
    const Ref<Selectable>& next = controls[i + 1];
    controls[i]->SetNavigation(
        {.Mode = NavigationMode::Explicit, .Up = i > 0 ? controls[i - 1] : nullptr, .Down = next, .Right = next});
  }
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
  if (!current || !current->GetTransform()->IsChildOf(GetTransform())) return;
  if (Input::GetKeyDown(KeyCode::Tab)) {
    bool backwards = Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift);
    target = backwards ? FindPrevious(current) : FindNext(current);
  } else if (IsReturnDown() && ReturnLeaves(*current)) {
    target = FindNext(current);
  }
}

void TabNavigation::LateUpdate() {
  const auto next = std::exchange(target, nullptr);
  if (!next) return;
  EventSystem::Current()->ShowsSelection = true;
  next->Select();
}

}  // namespace game
