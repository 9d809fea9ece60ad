#pragma once

#include "account/login/validated_input_field.h"
#include "framework/entities/state_machine.h"
#include "framework/node.h"
#include "platform/ui/button.h"

namespace game {

struct AccountFlowException : Error {};
struct AccountFlowBrokenEvent : EcsEvent {};  // the forms cannot go on

// A field has two state machines: whether the player has touched it, and whether it holds a text.
struct FieldEditedMarker : PlainComponent {};  // by the game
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
struct AccountFormStateComponent : StateMachineComponent {};  // filled or empty, of a whole form

/// The button that sends a form. It stands beside the `EntityBehaviour` of the form.
class SubmitControl : public Behaviour, public IComponent {
 public:
  Ref<platform::Button> Button;
  std::vector<Ref<GameObject>> Fields;  // each with an entity; one that is not accepted holds the form back
  FIELDS(Behaviour, Button, Fields)

  void SetOn(bool on) const;
};

/// On a field whose text is cut.
struct TextLimit : Behaviour, IComponent {
  int Maximum = 0;
  FIELDS(Behaviour, Maximum)
};

enum class AccountValue { DefaultLogin, RulesUrl, PrivacyUrl, RecoveryUrl, ServerMessage };

/// A field that only shows what the server has said.
struct AccountValueField : Behaviour, IComponent {
  Ref<Text> Label;
  AccountValue Value = AccountValue::ServerMessage;
  FIELDS(Behaviour, Label, Value)
};

/// Brings a page of the account in.
class AccountPanelView : public Behaviour {
 public:
  Ref<Component> Form;
  Ref<GameObject> Footer;
  FIELDS(Behaviour, Form, Footer)

  void Show() const;
  void Hide() const;
  void SetSent(bool isSent) const;  // it waits for the answer
};

}  // namespace game
