#include "menus/store/store_labels.h"

#include "audio/color_tags.h"
#include "menus/store/purchase_popup.h"
#include "services/boot/engine_access.h"
#include "ui/core/user_level_view.h"

namespace game {

void ColoredAmountLabel::SetValue(std::int64_t value) {
  Value = value;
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
  return caption ? ReplaceAll(*caption, "\\n", "\n") : "";
}

Ref<OfferNoticePopup> OfferNoticePopup::Build(GameObject& parent) {
  return StoreDialog::Build<OfferNoticePopup>(parent, "OfferNotice", [](OfferNoticePopup& popup, GameObject& frame) {
    Ui::OwnEntity(frame);
    popup.AmountColour = StoreHighlight();
    popup.TitleText = Ui::Label(frame, "Offer");
    popup.AmountText = Ui::Label(frame, "Amount");
    Ui::AddButton(frame, "Cancel", "store.cancel")->OnClick.Wire(Ref(&popup), &OfferNoticePopup::CloseFirst);
    Ui::AddButton(frame, "Buy", "store.buy")->OnClick.Wire(Ref(&popup), &OfferNoticePopup::CloseSecond);
  });
}

void OfferNoticePopup::Show(IEntity& offer, Action first, Action second) {
  SetBackAction(Calling(&OfferNoticePopup::CloseFirst));
  OnCloseFirst = std::move(first);
  OnCloseSecond = std::move(second);
  Appear();
  TitleText->SetContent(PurchasePopup::DescribeOffer(offer));
  AmountText->SetContent("");
  EngineAccess::NewEventOfType<OfferNoticeShownEvent>().Attach(CurrentUser::Entity()).Attach(offer).Schedule();
}

void OfferNoticePopup::SetAmount(std::int64_t amount) const {
  AmountText->SetContent(FormatText(AmountFormat.Text(), Coloured(AmountColour, FormatNumber(amount))));
}

REGISTER(OfferAmountEvent);
REGISTER(OfferNoticeShownEvent);

}  // namespace game
