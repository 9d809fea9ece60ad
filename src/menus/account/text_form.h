#pragma once

#include "account/login/form_state.h"
#include "framework/component.h"
#include "framework/node.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/ui/text.h"
#include "ui/input/entity_event_trigger.h"

namespace platform {
class Button;
struct Input;
class InputField;
}  // namespace platform

namespace game {

/// An input field with a button that sends the text. The button's state has its own entity, whose markers enable and
/// disable the button.
class TextForm : public Behaviour, public IComponent {
 public:
  Ref<InputField> Input;
  Ref<EntityBehaviour> Confirm;
  FIELDS(Behaviour, Input, Confirm)

  /// Builds the form. Its button sends an event of type `E` to the form.
  template <class E>
  static Ref<TextForm> Build(GameObject& parent, std::string_view name, std::string_view hintKey,
                             std::string_view buttonKey) {
    auto form = BuildInput(parent, name, hintKey);
    form->AttachButton(EntityEvents::AddButton<E>(*form->GetGameObject(), "Send", buttonKey));
    return form;
  }

  const std::string& Text() const;
  void UpdateButtons() const;  // enables the button if there is a text, and clears the error

  template <class Marker>
  void FieldLeaves() const {
    FormState::Leave<Marker>(*GetComponent<EntityBehaviour>()->Entity);
  }
  template <class Marker>
  void ButtonLeaves() const {
    if (Confirm->Entity) FormState::Leave<Marker>(*Confirm->Entity);
  }

 private:
  static Ref<TextForm> BuildInput(GameObject& parent, std::string_view name, std::string_view hintKey);
  void AttachButton(const Ref<Button>& button);
};

/// A form that has a component of type `Kind` on the same object.
template <class Kind>
struct FormOf : Node {
  Has<TextForm> Form;
  Has<Kind> Its;
};

}  // namespace game
