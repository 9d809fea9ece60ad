/*
 * Builds a popup that announces an offer, and fills it anew each time it is shown. Show sets the
 * titles, texts and the optional user line first and calls the base class last, so the popup never
 * appears with the content of an earlier showing.
 */
#include "menus/store/offers/timed_offer_popup.h"

#include "framework/nodes/part_of.h"
#include "menus/items/item_ui.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/popups/popup_window.h"
#include "ui/text/plural_forms.h"

namespace game {

Ref<TimedOfferPopup> TimedOfferPopup::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  auto popup = object.AddComponent<TimedOfferPopup>();
  GameObject& body = ItemUi::DialogBody(object);
  popup->FirstGroup = Ui::Title(body, "Offered", "items.offers.new")->GetGameObject();
  popup->SecondGroup = Ui::Title(body, "Renewed", "items.offers.renewed")->GetGameObject();
  popup->UserLine = Ui::Label(body, "User");
  popup->FooterText = Ui::Label(body, "Footer");
  popup->Caption = Ui::Label(body, "Days");
  for (const auto& text : {popup->FooterText, popup->Caption}) text->SetColor(UiSurface::QuietText);
  Ui::Action(body, "Close", "items.close", popup, &PopupBase::Close);
  return popup;
}

void TimedOfferPopup::Show(std::vector<Ref<Animator>> background, bool showsSecond, int days, bool withUserLine) {
  // The two titles exclude each other, so both are set on every call.
  FirstGroup->SetActive(!showsSecond);
  SecondGroup->SetActive(showsSecond);
  // The word has to fit the number, so its form is chosen before both go into the template. For 3
  // days the template gets 3 and the form for 3; for 0 or less the text for the last day is shown
  // and the word is not used.
  const std::string word = PluralForms::SelectText(DaysWordForms.Text(), days);
  Caption->SetContent(days > 0 ? FormatText(DaysTemplate.Text(), days, word) : LastDayText.Text());
  FooterText->SetContent((withUserLine ? CaptionWithUserKey : CaptionPlainKey).Text());
  UiExt::SetActive(UserLine, withUserLine);
  // The name is looked up only for a visible line, so the popup without it needs no current user.
  if (withUserLine)
    UserLine->SetContent(FormatText(UserLineTemplate.Text(), PartOf<NameTextComponent>(CurrentUser::Required()).Text));
  PopupBase::Show(std::move(background));
}

}  // namespace game
