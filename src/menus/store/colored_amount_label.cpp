/*
 * Builds a label of fixed height that switches between a waiting text and an amount: SetWaiting
 * empties the amount and blocks input, and SetValue fills it in and undoes both.
 */
#include "menus/store/colored_amount_label.h"

#include "menus/store/store_dialog.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/numbers/number_text.h"
#include "ui/text/color_tags.h"

namespace game {

Ref<ColoredAmountLabel> ColoredAmountLabel::Build(GameObject& parent) {
  return Ui::Add<ColoredAmountLabel>(parent, "Promise", [](ColoredAmountLabel& label) {
    GameObject& object = *label.GetGameObject();
    Ui::OwnEntity(object);
    BoxLayout::KeepHeight(object, 24);
    label.Group = object.AddComponent<CanvasGroup>();
    label.Label = Ui::Label(object, "Amount");
    label.WaitingObject = Ui::Label(object, "Waiting", "store.asking")->GetGameObject();
  });
}

void ColoredAmountLabel::SetValue(std::int64_t value) {
  Value = value;
  // The number is wrapped in the colour tags first and the result goes into the template, so
  // Colour applies to the number alone and not to the text around it.
  Label->SetContent(FormatText(Template.Text(),
                               FormatText(ColorTagFormat, UiColorUtil::ToHex(Colour), NumberText::FormatLong(value))));
  Group->Interactable = true;
  WaitingObject->SetActive(false);
}

void ColoredAmountLabel::SetWaiting() const {
  Label->SetContent("");
  Group->Interactable = false;
  WaitingObject->SetActive(true);
}

}  // namespace game
