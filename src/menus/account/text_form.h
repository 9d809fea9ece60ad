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

struct MarkedComponent;

/// One input with a button that sends it. Input and form are one entity; the button's state has an entity of its own,
/// and the button follows its markers.
class TextForm : public Behaviour, public IComponent {
 public:
  Ref<InputField> Input;
  Ref<EntityBehaviour> Confirm;
  FIELDS(Behaviour, Input, Confirm)

  /// The button is given its place, and sends its event to the form.
  template <class E>
  static Ref<TextForm> Build(GameObject& parent, std::string_view name, std::string_view hintKey,
                             std::string_view buttonKey) {
    auto form = BuildInput(parent, name, hintKey);
    form->AttachButton(EntityEvents::AddButton<E>(*form->GetGameObject(), "Send", buttonKey));
    return form;
  }

  const std::string& Text() const;
  void UpdateButtons() const;  // after typing: there is something to send, or not, and no error any more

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

/// The forms that have this marker beside them.
template <class Kind>
struct FormOf : Node {
  Has<TextForm> Form;
  Has<Kind> Its;
};
template <class Kind>
struct SentFormOf : FormOf<Kind> {
  Has<MarkedComponent> Waits;
};

}  // namespace game
