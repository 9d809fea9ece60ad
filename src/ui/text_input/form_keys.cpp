#include "ui/text_input/form_keys.h"

#include "platform/core/containers.h"
#include "platform/core/game_object.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"
#include "platform/machine/input.h"
#include "platform/ui/pointer_reach.h"
#include "platform/ui/ui.h"

namespace game {
namespace {

PerRun<int> frameOfAnswer(-1);  // frame in which a TabNavigation has last handled a key

/// The input that `TabNavigation::Advance` has selected last.
struct ReachedInput {
  Ref<InputField> Input;
  float At = 0;  // unscaled seconds
};
PerRun<ReachedInput> reached;

/// Whether the player presses Tab by habit, although the next input is already selected.
bool IsHabit() {
  constexpr float habit = 1;                             // seconds
  const auto [input, at] = std::exchange(*reached, {});  // forgotten, so that only the first Tab is ignored
  return input && input->Text().empty() && Time::UnscaledTime() < at + habit &&
         EventSystem::Current()->CurrentSelectedGameObject() == input->GetGameObject() &&
         !Input::GetKey(KeyCode::LeftShift) && !Input::GetKey(KeyCode::RightShift);
}

/// Returns the object that was selected at the start of the frame. So the key that opens a form does not affect its
/// fields.
Ref<GameObject> KeyTarget() {
  auto system = EventSystem::Current();
  return system ? system->KeyTarget() : nullptr;
}

Ref<Selectable> FindUsable(Ref<Selectable> control, Ref<Selectable> (Selectable::*neighbour)() const) {
  for (OrderedSet<Ref<Selectable>> visited; visited.Add(control);) {
    control = (*control.*neighbour)();
    if (!control || (control->Interactable() && control->GetGameObject()->ActiveSelf())) return control;
  }
  return nullptr;
}

bool IsReturnDown() { return Input::GetKeyDown(KeyCode::Return) || Input::GetKeyDown(KeyCode::KeypadEnter); }

/// Whether Return moves to the next control. A field stays selected if Return clicks its HotkeyButton. A field with
/// several lines also stays selected: in the chat, Return sends the message, and the player types the next one.
bool ReturnLeaves(const Selectable& control) {
  const auto* field = dynamic_cast<const InputField*>(&control);
  if (!field || field->LineType != InputLineType::SingleLine) return false;
  const Ref<HotkeyButton> hotkey = field->GetComponent<HotkeyButton>();
  return !hotkey || !hotkey->TargetFlag();
}

}  // namespace

bool HotkeyButton::TargetFlag() const { return SubmitTarget->Interactable(); }
bool HotkeyButton::IsFieldSelected() const { return KeyTarget() == InputField->GetGameObject(); }
void HotkeyButton::FocusField() { InputField->Select(); }

void HotkeyButton::Awake() {
  if (DisabledOnWake) DisabledOnWake->SetEnabled(false);
}

void HotkeyButton::Update() {
  if (!IsReturnDown() || !IsFieldSelected()) return;
  if (!PointerReach::Includes(*KeyTarget())) return;  // a window covers the form
  PointerEventData click(EventSystem::Current());
  ExecuteEvents::Execute<IPointerClickHandler>(SubmitTarget->GetGameObject(), &click);
  if (IsActiveAndEnabled()) FocusField();
}

void TmpHotkeyButton::Awake() {
  HotkeyButton::Awake();
  TmpField = GetComponent<MeshInputField>();
}

bool TmpHotkeyButton::IsFieldSelected() const { return KeyTarget() == TmpField->GetGameObject(); }

void TmpHotkeyButton::FocusField() {
  if (!dynamic_cast<MeshInputField*>(SubmitTarget.Pointer())) TmpField->Select();
}

void TabNavigation::Advance(const Ref<InputField>& next) {
  next->Select();
  *reached = {next, Time::UnscaledTime()};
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
  auto object = KeyTarget();
  auto current = object ? object->GetComponent<Selectable>() : nullptr;
  if (!current || *frameOfAnswer == Time::FrameCount()) return;
  if (Input::GetKeyDown(KeyCode::Tab)) {
    if (IsHabit()) return void(frameOfAnswer = Time::FrameCount());
    bool backwards = Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift);
    target = backwards ? FindPrevious(current) : FindNext(current);
  } else if (IsReturnDown() && ReturnLeaves(*current)) {
    target = FindNext(current);
  }
  if (target) frameOfAnswer = Time::FrameCount();
}

void TabNavigation::LateUpdate() {
  const auto next = std::exchange(target, nullptr);
  if (!next) return;
  EventSystem::Current()->ShowsSelection = true;
  next->Select();
}

}  // namespace game
