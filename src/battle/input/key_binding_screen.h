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

/// Names the binding that a row edits.
struct KeyBindingEntry {
  InputBindingQuery Query;
  InputActionRef Action;
  RECORD(Query, Action)
};

/// Shows the key of an action, and waits for another one when the person asks for that.
class KeyBindingRow : public Behaviour {
 public:
  using Requires = Needs<Text, Animator>;

  // Parameters of the row's animator.
  static constexpr std::string_view ListeningFlag = "Listening", ConflictFlag = "Conflict", RejectTrigger = "Reject";

  std::vector<KeyBindingEntry> Entries;  // all get the key; the first one is shown
  Ref<GameObject> Indicator;             // optional; shown while listening or in conflict
  int Slot = 0;
  platform::KeyCode Default = platform::KeyCode::None;  // what a reset gives it
  FIELDS(Behaviour, Entries, Indicator, Slot, Default)
  Ref<Text> Label;

  platform::KeyCode KeyCode() const;  // None also without a binding
  bool Listening() const { return listening; }
  bool Conflict() const { return conflict; }

  int Order() const override { return 1; }  // so that all others find it listening to the key that ends it
  void Start() override;
  void Update() override;
  void OnDisable() override {  // nobody waits for a key that he cannot see
    if (listening) StopListening();
    GiveKeysBack();
  }
  void RefreshLabel() { SetLabel(KeyCode()); }
  void SetLabel(platform::KeyCode key);
  void StartListening();
  void StopListening();
  void SetConflict(bool value);
  void StoreConflict(bool value);  // leaves the indicator as it is
  void Rebind(platform::KeyCode key);
  void ClearSlot() { Rebind(platform::KeyCode::None); }
  void RefreshPanel();
  void Select();
  void ResetRejection() { GetAnimator()->ResetTrigger(RejectTrigger); }
  static bool IsBindable(platform::KeyCode key);
  static bool IsAnyListening();  // then no key is for anybody else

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
  Ref<Button> ResetButton;         // optional; off while all rows have their first keys
  FIELDS(Behaviour, ConflictNotice, ResetButton)

  void OnEnable() override { Refresh(); }
  void Refresh();
};

/// To the entity of the screen: all keys go back to what they were at first.
struct KeyBindingResetEvent : EcsEvent {};
struct KeyBindingsChangedEvent : EcsEvent {};

}  // namespace game
