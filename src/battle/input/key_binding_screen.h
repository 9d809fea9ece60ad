#pragma once

#include "battle/input/input_binding.h"
#include "framework/component.h"
#include "framework/event.h"
#include "framework/injected.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

class IInputService;

/// Identifies the binding that a row changes.
struct KeyBindingEntry {
  InputBindingQuery Query;
  InputActionRef Action;
  RECORD(Query, Action)
};

/// Shows the key of an action, and lets the player choose another key.
class KeyBindingRow : public Behaviour {
 public:
  using Requires = Needs<Text, Animator>;

  // Parameters of the row's animator.
  static constexpr std::string_view ListeningFlag = "Listening", ConflictFlag = "Conflict", RejectTrigger = "Reject";

  std::vector<KeyBindingEntry> Entries;  // all of them get the new key; the key of the first one is shown
  Ref<GameObject> Indicator;             // optional; visible while the row waits for a key or has a conflict
  int Slot = 0;
  platform::KeyCode Default = platform::KeyCode::None;  // key after a reset
  FIELDS(Behaviour, Entries, Indicator, Slot, Default)
  Ref<Text> Label;

  platform::KeyCode KeyCode() const;  // None if the slot is empty or the binding does not exist
  bool Listening() const { return listening; }
  bool Conflict() const { return conflict; }

  // Late, so that other behaviours still see that the row was waiting for this key.
  int Order() const override { return 1; }
  void Start() override;
  void Update() override;
  void OnDisable() override {  // the player cannot see the row any more, so it stops waiting for a key
    if (listening) StopListening();
    GiveKeysBack();
  }
  void RefreshLabel() { SetLabel(KeyCode()); }
  void SetLabel(platform::KeyCode key);
  void StartListening();
  void StopListening();
  void SetConflict(bool value);
  void StoreConflict(bool value);  // does not update the indicator
  void Rebind(platform::KeyCode key);
  void ClearSlot() { Rebind(platform::KeyCode::None); }
  void RefreshPanel();
  void Select();
  void ResetRejection() { GetAnimator()->ResetTrigger(RejectTrigger); }
  static bool IsBindable(platform::KeyCode key);
  static bool IsAnyListening();  // if true, other code must ignore all keys

  static inline Injected<IInputService> InputService;

 private:
  Ref<Animator> GetAnimator() const { return GetComponent<Animator>(); }
  void ShowIndicator() const;
  void TakeKeysFromMenu();
  void GiveKeysBack();
  bool listening = false, conflict = false;
  bool hasMenuKeys = false;      // arrows and Return do nothing in the menu
  bool waitsForRelease = false;  // of the key with which the player has chosen this row
};

/// Marks rows that have the same key.
class KeyBindingPanel : public Behaviour, public IComponent {
 public:
  Ref<GameObject> ConflictNotice;  // optional
  Ref<Button> ResetButton;         // optional; disabled while all rows have their default keys
  FIELDS(Behaviour, ConflictNotice, ResetButton)

  void OnEnable() override { Refresh(); }
  void Refresh();
};

/// To the entity of the screen: resets all keys to their defaults.
struct KeyBindingResetEvent : EcsEvent {};
struct KeyBindingsChangedEvent : EcsEvent {};

}  // namespace game
