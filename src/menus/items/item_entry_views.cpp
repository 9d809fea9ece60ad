/*
 * Writes item data into entry views, a segmented bar and a popup for timed offers. The entries
 * take a Content and an Extras struct, and their shared part, ShowExtras, runs last in each Setup.
 * The bar works in two steps: Configure stores the sizes, and SetValue uses them to redraw the
 * segments, the count and the tooltip. The popup is also used in two steps: Build creates its
 * objects once, and Show fills them before it opens the popup.
 */
#include "menus/items/item_entry_views.h"

#include "content/level_icon.h"
#include "content/pictures/sprite_by_key_image.h"
#include "framework/entity.h"
#include "menus/items/item_ui.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/looks/reveal_clip.h"
#include "ui/numbers/number_text.h"
#include "ui/popups/popup_window.h"
#include "ui/text/plural_forms.h"
#include "ui/tooltips/tooltip.h"

namespace game {

void BonusEntryView::SetLocked(bool isLocked) {
  if (ActionButton) return ActionButton->SetInteractable(!isLocked);
  Debug::LogWarning(FormatText("The entry {0} has no button", Name()), this);
}

void BonusEntryView::ShowExtras(const Extras& extras) {
  BonusTextA->SetContent(FormatText("+{0}%", extras.BonusA));
  BonusTextB->SetContent(FormatText("+{0}%", extras.BonusB));
  PrimaryData = extras.Primary;
  SecondaryData = extras.Secondary;
  if (GroupedNumberText) GroupedNumberText->SetContent(NumberText::FormatInt(extras.Number));
  SetLocked(extras.Locked);
}

void ItemEntryView::Setup(const Content& content, const Extras& extras) {
  Title->SetColor(content.TitleColor);
  Icon->SetKey(content.IconKey);
  if (content.Title) {
    const std::string title = ReplaceAll(*content.Title, DroppedFromTitle, "");
    // The emphasis is part of the text, so the next title without it replaces it and no font style
    // has to be reset.
    Title->SetContent(content.Emphasise ? "<b>" + title + "</b>" : title);
  }
  ShowLevelIcon(*KindIcon, content.KindIndex);
  // The values stand in the order A, C, B: with A=1, B=2 and C=3 this gives "1/3/2", or "1/2" when
  // TwoValues drops the middle one.
  ValueText->SetContent(FormatText(content.TwoValues ? "{0}/{2}" : "{0}/{1}/{2}", content.A, content.C, content.B));
  ShowExtras(extras);
}

void ItemEntryView::SetTitleAndValue(std::string_view text, std::string_view value) {
  ValueText->SetContent(text);
  if (GroupedNumberText) GroupedNumberText->SetContent(value);
}

void NumberedEntryView::Setup(const Content& content, const Extras& extras) {
  Debug::Log("A numbered entry is filled", GetGameObject());
  Tint->SetColor(content.Tint);
  // The formatted number itself is the name under which the icon is looked up.
  KindIcon->SetByName(FormatNumber(content.IconNumber));
  LineText->SetContent(content.Line);
  FirstNumberText->SetContent(FormatNumber(content.FirstNumber));
  SecondNumberText->SetContent(FormatNumber(content.SecondNumber));
  ShowExtras(extras);
}

void NumberedEntryView::SetCountText(std::int64_t count) {
  CountText->SetContent(FormatText(CountTemplate.Text(), count));
}

// Only stores the numbers; the bar changes at the next SetValue. The segment size must not be
// zero, because SetValue divides by it.
void SegmentedFillBar::Configure(std::int64_t maxValue, std::int64_t segmentSize) {
  MaxValue = maxValue;
  SegmentSize = segmentSize;
}

void SegmentedFillBar::SetValue(std::int64_t value) {
  // With a segment size of 10, a value of 25 gives full = 2 and part = 0.5: segments 0 and 1 are
  // filled, segment 2 is half filled and the rest get 0.
  const std::int64_t full = Divide(value, SegmentSize);
  const float part = static_cast<float>(value - full * SegmentSize) / static_cast<float>(SegmentSize);
  for (std::int64_t i = 0; i < std::ssize(Segments); ++i) {
    Segments[i]->SetEnd(i < full ? 1 : i == full ? part : 0);
    // Segments after the partial one keep the colour they had, and get a new one when the value
    // reaches them again.
    if (i <= full) Segments[i]->GetComponent<Graphic>()->SetColor(i < full ? FullColor : PartialColor);
  }
  // This counts full segments by value, so it can exceed the number of segments that the bar has.
  CountText->SetContent(FormatText("({0})", full));
  ValueTip->Text = FormatText("{0} / {1}", value, MaxValue);
}

Ref<TimedOfferPopup> TimedOfferPopup::Build(GameObject& object) {
  MakePopup(object)->Controller = PopupClips(&PopupBase::FinishHide);
  auto popup = object.AddComponent<TimedOfferPopup>();
  GameObject& body = ItemUi::PopupBody(object);
  popup->FirstGroup = Ui::Label(body, "Offered", "items.offers.new")->GetGameObject();
  popup->SecondGroup = Ui::Label(body, "Renewed", "items.offers.renewed")->GetGameObject();
  // The last three labels get no text key here because Show writes their texts.
  popup->Caption = Ui::Label(body, "Days");
  popup->FooterText = Ui::Label(body, "Footer");
  popup->UserLine = Ui::Label(body, "User");
  Ui::Action(body, "Close", "items.close", popup, &PopupBase::Close);
  return popup;
}

void TimedOfferPopup::Show(std::vector<Ref<Animator>> background, bool showsSecond, int days, bool withUserLine) {
  FirstGroup->SetActive(!showsSecond);
  SecondGroup->SetActive(showsSecond);
  // The day count is used twice: as the number in the text and to choose the matching word form
  // for it.
  Caption->SetContent(FormatText(DaysTemplate.Text(), days, PluralForms::SelectText(DaysWordForms.Text(), days)));
  FooterText->SetContent((withUserLine ? CaptionWithUserKey : CaptionPlainKey).Text());
  UiExt::SetActive(UserLine, withUserLine);
  // The current user is read only for the variant that names the user, so the plain variant works
  // without one.
  if (withUserLine)
    UserLine->SetContent(
        FormatText(UserLineTemplate.Text(), CurrentUser::Required().GetComponentOf<NameTextComponent>().Text));
  PopupBase::Show(std::move(background));
}

}  // namespace game
