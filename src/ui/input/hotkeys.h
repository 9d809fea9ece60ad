#pragma once

#include "platform/core/engine_event.h"
#include "platform/machine/input.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/gui.h"
#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "ui/animation/persistent_sound.h"
#include "ui/input/text_focus.h"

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

/// Sends an event when the player presses "cancel", unless he is typing.
template <class E>
class ButtonEventSender : public Behaviour {
 public:
  bool Blocked = false;
  FIELDS(Behaviour, Blocked)
  std::shared_ptr<IEntity> Target;

  void Update() override {
    if (!Blocked && !TextFocus::IsEditingText() && InputNames::Button2Down()) {
      EngineAccess::SendEventToBoundEntity<E>(Target);
    }
  }
};

struct DoubleClickEvent : EcsEvent {};

/// Reports a single click only when no second one has followed.
class ClickOrDoubleClick : public Behaviour, public IPointerClickHandler {
 public:
  float DoubleClickWindow = 0.2f;  // real seconds
  EngineEvent<> OnSingleClick;
  FIELDS(Behaviour, DoubleClickWindow, OnSingleClick)
  std::shared_ptr<IEntity> Target;  // hears of double clicks

  void OnPointerClick(PointerEventData* data) override;
  void Update() override;

 private:
  std::optional<float> lastClickTime;
};

struct ClickedAnywhereEvent : EcsEvent {};

/// Tells an entity of the first click, wherever that is, and then switches itself off.
class ClickAnywhereTrigger : public Behaviour {
 public:
  bool Armed = false;
  FIELDS(Behaviour, Armed)
  std::shared_ptr<IEntity> Entity;

  void Fire();
  void OnClick() { Fire(); }
  void Poll();
  void ClearEntity() { Entity = nullptr; }

  void Update() override { Poll(); }
};

class EnterKeySound : public PersistentSound, public GuiListener {
 public:
  bool PlayOnEnter = false;
  FIELDS(PersistentSound, PlayOnEnter)

  void OnGUI() override;

 protected:
  std::string NameSuffix() const override { return "enter"; }
};

/// A key switches an object on and off.
class KeyToggle : public Behaviour {
 public:
  KeyCode Key = KeyCode::None;
  Ref<GameObject> Target;
  FIELDS(Behaviour, Key, Target)

  void Update() override;
};

/// Tab moves the selection through the controls of a form, and so does Return in a field without a button.
class TabNavigation : public Behaviour {
 public:
  FIELDS(Behaviour)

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
