#include "menus/items/item_info_dialog.h"

#include "content/sprite_by_key_image.h"
#include "platform/ui/ui.h"
#include "ui/core/clips.h"
#include "ui/core/ui_controls.h"
#include "ui/core/ui_tree.h"

namespace game {

Ref<ItemInfoDialog> ItemInfoDialog::Build(GameObject& parent) {
  GameObject& object = *Ui::Hidden(parent, "ItemInfo", &Ui::OwnEntity);
  object.AddComponent<Image>();
  object.AddComponent<CanvasGroup>();
  object.AddComponent<Animator>()->Controller = PopupClips(&DialogPopup::FinishHide);
  auto dialog = object.AddComponent<ItemInfoDialog>();
  Ui::Column(object, "Box", [&](GameObject& box) {
    Ui::Place(box, {0.5f, 0.5f}, {}, {600, 400});
    dialog->TitleText = Ui::Label(box, "Title");
    dialog->Icon = UiControls::Icon(box, "Icon");
    dialog->MessageText = Ui::Label(box, "Message");
    dialog->ExtraObject = Ui::Label(box, "Extra", "upgradeUnlockMissing")->GetGameObject();
    dialog->SecondButton = Ui::AddButton(box, "Agree");
    dialog->FirstButton = Ui::AddButton(box, "Refuse");
  });
  dialog->FirstCaption = dialog->SecondButton->GetComponentInChildren<Text>(true);
  dialog->SecondCaption = dialog->FirstButton->GetComponentInChildren<Text>(true);
  return dialog;
}

void ItemInfoDialog::Setup(std::string_view name, std::string_view message, std::string_view iconKey,
                           std::int64_t value, bool useKey, std::string_view unit, bool alternate) {
  SetTitle(FormatText("{0} {1}", TitleKey.Text(), name));
  ExtraObject->SetActive(useKey && alternate);
  SetFirstCaption(useKey ? (alternate ? SubtitleKeyB : SubtitleKeyA).Text() : FormatText("{0} {1}", value, unit));
  if (!ButtonKey.Key.empty()) SetSecondCaption(ButtonKey.Text());
  SetMessage(message);
  SetIcon(iconKey);
}

void ItemInfoDialog::SetIcon(std::string_view key) { Icon->SetKey(key); }

}  // namespace game
