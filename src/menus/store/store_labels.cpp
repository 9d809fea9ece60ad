/*
 * Fills the labels of the store from localized templates and caption tables. A ColoredAmountLabel
 * switches between a waiting text and an amount.
 */
#include "menus/store/store_labels.h"

#include "ui/text/color_tags.h"

namespace game {

Ref<ColoredAmountLabel> ColoredAmountLabel::Build(GameObject& parent) {
  return Ui::Add<ColoredAmountLabel>(parent, "Promise", [](ColoredAmountLabel& label) {
    GameObject& object = *label.GetGameObject();
    Ui::OwnEntity(object);
    label.Group = object.AddComponent<CanvasGroup>();
    label.Label = Ui::Label(object, "Amount");
    label.WaitingObject = Ui::Label(object, "Waiting", "store.asking")->GetGameObject();
  });
}

void ColoredAmountLabel::SetValue(std::int64_t value) {
  Value = value;
  // The inner call wraps the number in a colour tag, and the outer one puts the result into the
  // translated sentence.
  Label->SetContent(FormatText(Template.Text(), FormatText(ColorTagFormat, UiColorUtil::ToHex(Colour), value)));
  Group->Interactable = true;
  WaitingObject->SetActive(false);
}

void ColoredAmountLabel::SetWaiting() const {
  Label->SetContent("");
  Group->Interactable = false;
  WaitingObject->SetActive(true);
}

std::string CaptionTable::Lookup(std::string_view key) const {
  const std::string* caption = Captions.Find(key);
  // Captions store a line break as two characters, a backslash and an n, which become one real
  // break here.
  return caption ? ReplaceAll(*caption, "\\n", "\n") : "";
}

}  // namespace game
