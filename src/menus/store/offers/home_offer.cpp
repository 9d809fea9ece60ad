/*
 * Builds the hidden button and the hidden window that an offer uses on the home screen, and tells
 * the menu when an offer appears or disappears. Callers fill the returned parts and make them
 * visible themselves.
 */
#include "menus/store/offers/home_offer.h"

#include "menus/navigation/home_areas.h"
#include "menus/store/card_frame.h"
#include "ui/building/box_layout.h"
#include "ui/buttons/button_look.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_window.h"

namespace game {

HomeOffer HomeOffer::Add(GameObject& slot, std::string_view name, std::string_view icon) {
  constexpr float height = 80, pictureSize = 48;
  HomeOffer offer;
  // The function fills `offer` by reference, so it has to run before Add returns.
  offer.Frame = Ui::Hidden(slot, name, [&](GameObject& frame) {
    constexpr int inside = static_cast<int>(Gap::Inside);
    const Ref<HorizontalLayoutGroup> line = BoxLayout::Line(frame);
    line->SetPadding({inside, inside, inside, inside});
    line->SetSpacing(Gap::Inside);
    ButtonLook::Make(frame);
    offer.Icon = Ui::Icon(frame, "Icon");
    offer.Icon->Key = icon;
    BoxLayout::KeepSize(*offer.Icon->GetGameObject(), {pictureSize, pictureSize});
    Ui::Column(frame, "Words", [&](GameObject& words) {
      BoxLayout::Stack(words, 0);
      BoxLayout::TakeRest(words);
      offer.Title = Ui::Heading(words, "Title");
      offer.Time = CardFrame::AddTime(words);
    });
  });
  HomeScreen::FitSlot(slot, offer.Frame, height);
  return offer;
}

Ref<GameObject> HomeOffer::AddWindow(GameObject& parent, std::string_view name, std::string_view title,
                                     const Ui::Build& build) {
  return Ui::Hidden(parent, name, [&](GameObject& window) {
    // The height of 0 is only a start; FitHeight makes it follow the content, while the width
    // stays 480.
    Ui::Place(window, {0.5f, 0.5f}, {}, {480, 0});
    MakeWindow(window);
    FitHeight(window);
    // The title is added before the caller's content, so it comes first in the window.
    Ui::Title(window, "Title", title);
    build(window);
  });
}

void HomeOffer::TellShown() { ScreenStateManager::Instance()->NotifyListeners(ScreenState::Offer); }

void HomeOffer::TellHidden() {
  const Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
  // A panel can be switched off while the menu is closing too, when there may be no active manager
  // to tell.
  if (menu && menu->IsActiveAndEnabled()) menu->NotifyListeners(ScreenState::Home);
}

}  // namespace game
