/*
 * Declares a popup that is built once and then filled by every call of Show, which picks one of
 * two titles, a text for the days left, a footer and an optional line with the user's name.
 */
#pragma once

#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

/// Tells the player about an offer, and how many days are left.
class TimedOfferPopup : public PopupBase {
 public:
  Ref<GameObject> FirstGroup, SecondGroup;
  Ref<Text> Caption, FooterText, UserLine;
  // DaysTemplate takes the number and the matching word from DaysWordForms. LastDayText replaces
  // it when days is 0 or less.
  LocalizedKey DaysTemplate{"items.offers.days_left"}, DaysWordForms{"items.offers.day_forms"},
      LastDayText{"items.offers.last_day"};
  LocalizedKey CaptionWithUserKey{"items.offers.personal"}, CaptionPlainKey{"items.offers.plain"},
      UserLineTemplate{"items.offers.for_user"};
  FIELDS(PopupBase, FirstGroup, SecondGroup, Caption, FooterText, UserLine, DaysTemplate, DaysWordForms, LastDayText,
         CaptionWithUserKey, CaptionPlainKey, UserLineTemplate)

  static Ref<TimedOfferPopup> Build(GameObject& object);
  void Show(std::vector<Ref<Animator>> background, bool showsSecond, int days, bool withUserLine);
};

}  // namespace game
