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

/// Return in a field clicks the button of its form.
class HotkeyButton : public Behaviour {
 public:
  Ref<Selectable> SubmitTarget;
  Ref<platform::InputField> InputField;
  Ref<Behaviour> DisabledOnWake;  // may be none
  FIELDS(Behaviour, SubmitTarget, InputField, DisabledOnWake)

  bool TargetFlag() const;  // the button can be clicked

  void Awake() override;
  void Update() override;

 protected:
  virtual bool IsFieldSelected() const;
  virtual void FocusField();
};

/// The same for the mesh field on its own object.
class TmpHotkeyButton : public HotkeyButton {
 public:
  FIELDS(HotkeyButton)
  Ref<MeshInputField> TmpField;

  void Awake() override;

 protected:
  bool IsFieldSelected() const override;
  void FocusField() override;
};

/// Tab moves the selection through the controls of a form, and so does Return in a field without a button.
class TabNavigation : public Behaviour {
 public:
  FIELDS(Behaviour)

  static void SetOrder(const std::vector<Ref<Selectable>>& controls);  // where something else stands nearer

  // The nearest one that can be used; none at the end of the chain.
  static Ref<Selectable> FindNext(const Ref<Selectable>& start);
  static Ref<Selectable> FindPrevious(const Ref<Selectable>& start);

  // It looks before the hotkeys and moves after them: the key that leads into a field must not submit that too.
  int Order() const override { return -1; }
  void Update() override;
  void LateUpdate() override;

 private:
  Ref<Selectable> target;
};

}  // namespace game
