/*
 * Lets the player replace the key of a row, and marks rows whose keys clash. A listening row
 * switches off menu navigation, asks the input service for a pressed key in each update, writes an
 * accepted key to all its entries and has its panel compare the rows again. It then goes on
 * updating until no key is captured, and only then returns navigation to the menu. A reset
 * restores the bindings in the service first, because labels and conflict marks are read from
 * there.
 */
#include "battle/input/key_binding_screen.h"

#include <algorithm>

#include "battle/input/input_service.h"
#include "battle/input/key_text.h"
#include "framework/system.h"
#include "platform/ui/button.h"
#include "platform/ui/event_system.h"

namespace game {

REGISTER(KeyBindingRow);
REGISTER(KeyBindingPanel);

// Only the first entry is looked up. A slot beyond the binding's keys gives None, just like a
// missing binding.
KeyCode KeyBindingRow::KeyCode() const {
  const KeyBindingEntry& shown = At(Entries, 0);
  InputBindingPointer binding = InputService->FindBinding(shown.Action, shown.Query);
  return binding && Slot < std::ssize(binding->Keys) ? At(binding->Keys, Slot) : KeyCode::None;
}

void KeyBindingRow::Start() {
  Label = GetComponent<Text>();
  RefreshLabel();
  Label->SetRichText(false);  // key names such as < can look like markup
}
void KeyBindingRow::SetLabel(platform::KeyCode key) { Label->SetContent(KeyText::ForKeyCode(key)); }

void KeyBindingRow::Update() {
  using enum platform::KeyCode;
  // A row that has stopped listening still has to run until it has given the keys back to the
  // menu.
  if (!listening && !hasMenuKeys) return;
  std::optional<CapturedKey> captured = InputService->CapturePressedKey();
  // An update without a captured key means that the key that chose the row is up, so the next one
  // counts as input.
  if (!captured) waitsForRelease = false;
  if (!captured && !listening) GiveKeysBack();
  if (!captured || !listening || waitsForRelease) return;
  platform::KeyCode key = captured->Key;
  if (key == Backspace || key == Delete) {
    // The row goes on listening after it is cleared, so the player can press a new key right away.
    ClearSlot();
    RefreshLabel();
  } else if (key == Escape || key == Mouse0 || key == Mouse1) {
    // These keys cancel: the binding stays as it was, and they can't be assigned here.
    StopListening();
  } else if (!IsBindable(key)) {
    GetAnimator()->SetTrigger(RejectTrigger);
    RefreshLabel();
  } else {
    SetLabel(key);
    Rebind(key);
    StopListening();
  }
}

void KeyBindingRow::StartListening() {
  listening = true;
  // If the key or button that chose the row is still captured, it must not become the new binding.
  waitsForRelease = InputService->CapturePressedKey().has_value();
  TakeKeysFromMenu();
  GetAnimator()->SetBool(ListeningFlag, true);
  ShowIndicator();
}
// Navigation stays off here, since the key that ended the listening may still be down; Update
// returns it later.
void KeyBindingRow::StopListening() {
  listening = false;
  GetAnimator()->SetBool(ListeningFlag, false);
  ShowIndicator();
}

void KeyBindingRow::TakeKeysFromMenu() {
  hasMenuKeys = true;
  if (const Ref<EventSystem> system = EventSystem::Current()) system->SendNavigationEvents = false;
}

/// Called after the player has released the new key. Otherwise, an arrow key would also move the selection.
void KeyBindingRow::GiveKeysBack() {
  // The navigation switch is shared by all rows, so it stays off while another row listens. The
  // flag is kept in that case, and Update tries again.
  if (!hasMenuKeys || IsAnyListening()) return;
  hasMenuKeys = false;
  if (const Ref<EventSystem> system = EventSystem::Current()) system->SendNavigationEvents = true;
}

void KeyBindingRow::SetConflict(bool value) {
  StoreConflict(value);
  ShowIndicator();
}
void KeyBindingRow::StoreConflict(bool value) {
  conflict = value;
  GetAnimator()->SetBool(ConflictFlag, value);
}
void KeyBindingRow::ShowIndicator() const {
  if (Indicator) Indicator->SetActive(listening || conflict);
}

void KeyBindingRow::Rebind(platform::KeyCode key) {
  for (const KeyBindingEntry& entry : Entries) InputService->RebindKey(entry.Action, entry.Query, Slot, key);
  RefreshPanel();
}
void KeyBindingRow::RefreshPanel() {
  if (Ref<KeyBindingPanel> panel = GetComponentInParent<KeyBindingPanel>()) panel->Refresh();
}
void KeyBindingRow::Select() {
  EventSystem::Current()->SetSelectedGameObject(GetTransform()->Parent()->GetGameObject());
}

bool KeyBindingRow::IsBindable(platform::KeyCode key) {
  using enum platform::KeyCode;  // these keys have a fixed function in the game
  static constexpr std::array reserved{KeypadEnter, Backslash, BackQuote, F1, F2,  F3,  F4,  F5,
                                       F6,          F7,        F8,        F9, F10, F11, F12, F13};
  return std::find(reserved.begin(), reserved.end(), key) == reserved.end();
}

bool KeyBindingRow::IsAnyListening() {
  const auto rows = FindObjectsOfType<KeyBindingRow>();
  return std::any_of(rows.begin(), rows.end(), [](const Ref<KeyBindingRow>& row) { return row->Listening(); });
}

// Works in two passes, because a clash is known only at the second row with a key. With W, S, W
// the third insertion fails and W becomes shared, then the second pass marks rows one and three.
// None is left out, so rows without a key don't clash.
void KeyBindingPanel::Refresh() {
  std::set<KeyCode> seen, shared;
  auto rows = GetComponentsInChildren<KeyBindingRow>(true);
  for (const Ref<KeyBindingRow>& row : rows) {
    row->SetConflict(false);
    KeyCode key = row->KeyCode();
    if (key != KeyCode::None && !seen.insert(key).second) shared.insert(key);
  }
  for (const Ref<KeyBindingRow>& row : rows) {
    if (shared.contains(row->KeyCode())) row->SetConflict(true);
  }
  if (ConflictNotice) ConflictNotice->SetActive(!shared.empty());
  // Resetting is possible as soon as one row differs from its default key.
  if (ResetButton)
    ResetButton->SetInteractable(std::ranges::any_of(rows, [](auto& row) { return row->KeyCode() != row->Default; }));
}

namespace {

class KeyBindingResetSystem : public EntityLookup {
 public:
  struct ScreenNode : Node {
    Has<KeyBindingPanel> Panel;
  };
  KeyBindingResetSystem() { On<&KeyBindingResetSystem::ResetKeys>(); }

  void ResetKeys(KeyBindingResetEvent&, ScreenNode& screen) {
    InputService->ResetBindings();
    ScheduleEventOfTypeOnNode<KeyBindingsChangedEvent>(screen);
    for (const Ref<KeyBindingRow>& row : Object::FindObjectsOfType<KeyBindingRow>()) row->RefreshLabel();
    screen.Panel->Refresh();
  }

  static inline Injected<IInputService> InputService;
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, KeyBindingResetSystem);

}  // namespace game
