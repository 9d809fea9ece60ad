/*
 * Builds input fields, checkboxes and icons out of the simpler pieces of Ui. Each function adds a
 * child to the parent and returns the component that the caller works with.
 */
#include "ui/core/ui_controls.h"

#include "platform/ui/image.h"

namespace game {

Ref<InputField> UiControls::Input(GameObject& parent, std::string_view name, std::string_view key, int limit) {
  return Ui::Add<MeshInputField>(parent, name, [&](InputField& input) {
    GameObject& object = *input.GetGameObject();
    object.AddComponent<Image>();
    input.CharacterLimit = limit;
    input.TextComponent = Ui::Label(object, "Text");
    // Tags that the player types stay visible as plain text instead of being applied.
    input.TextComponent->SetRichText(false);
    input.SetPlaceholder(Ui::Label(object, "Placeholder", key));
  });
}

Ref<Toggle> UiControls::Checkbox(GameObject& parent, std::string_view name, std::string_view key, bool isOn) {
  return Ui::Add<Toggle>(parent, name, [&](Toggle& toggle) {
    toggle.GetGameObject()->AddComponent<Image>();
    toggle.SetIsOn(isOn);
    Ui::Label(*toggle.GetGameObject(), "Label", key);
  });
}

Ref<SpriteByKeyImage> UiControls::Icon(GameObject& parent, std::string_view name) {
  const Ref<Image> image = Ui::Add<Image>(parent, name);
  // An icon is decoration, so the pointer reaches the control beneath it.
  image->RaycastTarget = false;
  return image->GetGameObject()->AddComponent<SpriteByKeyImage>();
}

Ref<Text> UiControls::HiddenLabel(GameObject& parent, std::string_view name, std::string_view key) {
  const Ref<Text> label = Ui::Label(parent, name, key);
  // The object is deactivated only after the label is complete; the caller activates it when
  // needed.
  label->GetGameObject()->SetActive(false);
  return label;
}

}  // namespace game
