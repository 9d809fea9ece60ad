/*
 * Builds a confirmation dialog for an item and fills it. Build creates the widgets once and stores
 * them in the fields; Setup can then be called for each question and rewrites the title, captions,
 * message and icon. The localized keys have to be set before Setup, which reads their texts at
 * that moment.
 */
#include "menus/items/item_info_dialog.h"

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_ui.h"
#include "ui/animation/clips.h"
#include "ui/numbers/number_text.h"
#include "ui/popups/popup_window.h"

namespace game {

Ref<ItemInfoDialog> ItemInfoDialog::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&DialogPopup::FinishHide);
  Ui::OwnEntity(object);
  auto dialog = object.AddComponent<ItemInfoDialog>();
  GameObject& body = ItemUi::DialogBody(object);
  dialog->TitleText = Ui::Title(body, "Title");
  dialog->Icon = Ui::Icon(body, "Icon");
  ItemUi::SetHeight(*dialog->Icon->GetGameObject(), 64);
  dialog->MessageText = Ui::Label(body, "Message");
  dialog->ExtraObject = Ui::Hidden(body, "Extra");
  dialog->FirstCaption = Ui::Label(body, "Subtitle");
  // Created without a text, because Setup writes its caption from ButtonKey.
  dialog->SecondButton = Ui::MakeMain(Ui::AddButton(body, "Confirm"));
  dialog->FirstButton = Ui::AddButton(body, "Cancel", "items.purchase.cancel");
  dialog->SecondCaption = dialog->SecondButton->GetComponentInChildren<Text>(true);
  dialog->ButtonKey = {"items.confirm"};
  return dialog;
}

void ItemInfoDialog::Setup(std::string_view name, std::string_view message, std::string_view iconKey, double value,
                           bool useKey, std::string_view unit, bool alternate) {
  SetTitle(FormatText("{0} {1}", TitleKey.Text(), name));
  // The extra object needs both flags; with a price caption it stays hidden even if `alternate` is
  // set.
  ExtraObject->SetActive(useKey && alternate);
  SetFirstCaption(useKey ? (alternate ? SubtitleKeyB : SubtitleKeyA).Text()
                         : FormatText(PriceKey.Text(), NumberText::FormatDouble(value), unit));
  // With an empty key the button keeps the caption that it already has.
  if (!ButtonKey.Key.empty()) SetSecondCaption(ButtonKey.Text());
  SetMessage(message);
  SetIcon(iconKey);
}

void ItemInfoDialog::SetIcon(std::string_view key) { Icon->SetKey(key); }

}  // namespace game
