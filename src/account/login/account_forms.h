#pragma once

#include "account/login/validated_input_field.h"
#include "framework/entities/state_machine.h"
#include "framework/node.h"
#include "platform/ui/button.h"

namespace game {

struct AccountFlowException : Error {};  // the server has refused a form for an unknown reason

// A field has two state machines: whether the player has touched it, and whether it holds a text.
struct FieldEditedMarker : PlainComponent {};  // the text was set by the game, not by the player
struct FieldTouchedMarker : PlainComponent {};
struct FieldFilledMarker : PlainComponent {};
struct FieldEmptyMarker : PlainComponent {};
struct EditedState : Node {
  Has<FieldEditedMarker> Marker;
};
struct TouchedState : Node {
  Has<FieldTouchedMarker> Marker;
};
struct FilledState : Node {
  Has<FieldFilledMarker> Marker;
};
struct EmptyState : Node {
  Has<FieldEmptyMarker> Marker;
};
struct TouchStateComponent : StateMachineComponent {};
struct FillStateComponent : StateMachineComponent {};
struct AccountFormStateComponent : StateMachineComponent {};  // whether a whole form is filled or empty

/// The button that sends a form. On the same object as the form's `EntityBehaviour`.
class SubmitControl : public Behaviour, public IComponent {
 public:
  Ref<platform::Button> Button;
  std::vector<Ref<GameObject>> Fields;  // each has an entity; the button is disabled until all fields are accepted
  FIELDS(Behaviour, Button, Fields)

  void SetOn(bool on) const;
};

/// Limits the length of a field's text.
struct TextLimit : Behaviour, IComponent {
  int Maximum = 0;
  FIELDS(Behaviour, Maximum)
};

enum class AccountValue { DefaultLogin, RulesUrl, PrivacyUrl, RecoveryUrl, ServerMessage };

/// A read-only field with a value from the server.
struct AccountValueField : Behaviour, IComponent {
  Ref<Text> Label;
  AccountValue Value = AccountValue::ServerMessage;
  FIELDS(Behaviour, Label, Value)
};

/// A page with a form of the account, and the links below the form.
class AccountPanelView : public Behaviour {
 public:
  Ref<Component> Form;
  Ref<GameObject> Footer;
  FIELDS(Behaviour, Form, Footer)

  void Show() const;
  void OnEnable() override { Show(); }
  void SetSent(bool isSent) const;  // true while the form waits for the server's answer
};

}  // namespace game
