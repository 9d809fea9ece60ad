/*
 * Builds an input field with a button beside it that can be clicked only while the field has text.
 * The form does not switch the button directly: it changes the state of a small entity under the
 * button, and the system turns the arriving marker into the button's setting. `BuildInput` must
 * come before `AttachButton`, which places the button relative to the field.
 */
#include "menus/account/text_form.h"

#include "framework/system.h"
#include "platform/machine/input.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/text_input/form_keys.h"
#include "ui/text_input/input_field_adapter.h"

namespace game {
namespace {

struct FormButton : Behaviour, IComponent {
  Ref<platform::Button> Button;
  FIELDS(Behaviour, Button)
};

class FormButtonSystem : public EntityLookup {
 public:
  template <class Marker>
  struct ButtonNode : NodeWith<FormButton> {
    Has<Marker> State;
  };

  FormButtonSystem() {
    On<&FormButtonSystem::StartDisabled>();
    On<&FormButtonSystem::Follow>();
  }

  // A new field is empty, so the button starts outside `FormStateMarkerF`, the one state in which
  // `Follow` lets it be clicked.
  void StartDisabled(ComponentAddedEvent&, NodeWith<FormButton>& button) {
    FormState::Leave<FormStateMarkerF>(*button.Entity);
  }
  void Follow(ComponentAddedEvent&, AnyOf<ButtonNode<FormStateMarkerE>, ButtonNode<FormStateMarkerF>> changed) {
    NodeWith<FormButton>& button = changed;
    button.Its->Button->SetInteractable(changed.Is<ButtonNode<FormStateMarkerF>>());
  }
};
INSTALL("MenuPanelsInstaller.Install", 500, FormButtonSystem);

}  // namespace

const std::string& TextForm::Text() const { return Input->Text(); }

void TextForm::UpdateButtons() const {
  // Not trimmed, so a single space already counts as text.
  Text().empty() ? ButtonLeaves<FormStateMarkerF>() : ButtonLeaves<FormStateMarkerE>();
  FieldLeaves<FormStateMarkerC>();
}

Ref<TextForm> TextForm::BuildInput(GameObject& parent, std::string_view name, std::string_view hintKey) {
  constexpr float height = 48, messageHeight = 28;
  Ref<TextForm> form;
  Ui::Child(parent, name, [&](GameObject& line) {
    // The field takes the upper 48 of 76 units, and the lower 28 stay free for a message.
    BoxLayout::KeepHeight(line, height + messageHeight);
    Ui::Child(line, "Field", [&](GameObject& field) {
      const auto place = field.GetComponent<RectTransform>();
      place->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, height);
      place->SetAnchorMax({0.7f, 1});
      InputFieldAdapter::Build(field, hintKey);
      form = field.AddComponent<TextForm>();
      form->Input = field.GetComponent<InputField>();
    });
  });
  return form;
}

void TextForm::AttachButton(const Ref<Button>& button) {
  GetGameObject()->AddComponent<TmpHotkeyButton>()->SubmitTarget = button;
  auto place = button->GetComponent<RectTransform>();  // next to the field
  place->SetAnchorMin({1, 0});
  place->SetAnchorMax({1 / 0.7f, 1});
  place->SetOffsetMin({Gap::Small, 0});
  Ui::Child(*button->GetGameObject(), "State", [&](GameObject& state) {
    state.AddComponent<FormButton>()->Button = button;
    Ui::OwnEntity(state);
    Confirm = state.GetComponent<EntityBehaviour>();
  });
}

}  // namespace game
