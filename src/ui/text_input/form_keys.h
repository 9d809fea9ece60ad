#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/ref.h"
#include "platform/ui/input_field.h"
#include "platform/ui/selectable.h"

namespace platform {
class InputField;
class MeshInputField;
class Selectable;
}  // namespace platform

namespace game {

/// Clicks the button of a form when the player presses Return in a field.
class HotkeyButton : public Behaviour {
 public:
  Ref<Selectable> SubmitTarget;
  Ref<platform::InputField> InputField;
  Ref<Behaviour> DisabledOnWake;  // optional
  FIELDS(Behaviour, SubmitTarget, InputField, DisabledOnWake)

  bool TargetFlag() const;  // whether `SubmitTarget` can be clicked

  void Awake() override;
  void Update() override;

 protected:
  virtual bool IsFieldSelected() const;
  virtual void FocusField();
};

/// Clicks a button when the player presses Return in the mesh field on the same object.
class TmpHotkeyButton : public HotkeyButton {
 public:
  FIELDS(HotkeyButton)
  Ref<MeshInputField> TmpField;

  void Awake() override;

 protected:
  bool IsFieldSelected() const override;
  void FocusField() override;
};

/// Moves the selection through the controls of a form: with Tab, or with Return in a single-line field that has no
/// HotkeyButton, or whose button is disabled.
class TabNavigation : public Behaviour {
 public:
  FIELDS(Behaviour)

  /// Selects the next input after the player has filled the previous one. A Tab just after that is ignored. Otherwise
  /// players who press Tab by habit would skip an input.
  static void Advance(const Ref<platform::InputField>& next);
  /// Sets the order of the controls, for forms where the nearest control is not the next one.
  static void SetOrder(const std::vector<Ref<Selectable>>& controls);

  // Return the nearest control that can be used, or null at the end of the form.
  static Ref<Selectable> FindNext(const Ref<Selectable>& start);
  static Ref<Selectable> FindPrevious(const Ref<Selectable>& start);

  // Reads the key before the HotkeyButtons do, but moves the selection after them. So the key that selects a field does
  // not also submit the field.
  int Order() const override { return -1; }
  void Update() override;
  void LateUpdate() override;

 private:
  Ref<Selectable> target;
};

}  // namespace game
