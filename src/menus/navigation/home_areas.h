#pragma once

#include "framework/framework.h"
#include "ui/building/ui_area.h"
#include "ui/looks/ui_surface.h"

namespace platform {
class Button;
class VerticalLayoutGroup;
}  // namespace platform

namespace game {

class MenuScene;

/// The layout of the home screen.
struct HomeAreas {
  static constexpr float ColumnWidth = 400;

  UiArea User, Activities, Offers, Play;

  HomeAreas() {
    UiArea rest = UiArea().Inset(Gap::Edge, 0);
    rest.CutTop(Gap::Edge);
    rest.CutBottom(Gap::Groups);
    Activities = rest.CutLeft(ColumnWidth);
    User = Activities.CutTop(144, Gap::Groups);
    Offers = rest.CutRight(ColumnWidth);
    Play = Offers.CutBottom(96, Gap::Groups);
  }
};

/// The areas next to the vehicle where other features add their content to the home screen.
struct HomeScreen {
  static Ref<VerticalLayoutGroup> AddColumn(GameObject& home, std::string_view name, const UiArea& place);
  static GameObject& Activities(MenuScene& scene);  // left column, with buttons
  static Ref<Button> AsActivity(const Ref<Button>& button, std::string_view icon);
  static GameObject& Offers(MenuScene& scene);  // right column
  /// Sets the height of a slot's content. A slot takes no room while all its content is hidden.
  static void FitSlot(GameObject& slot, const Ref<GameObject>& content, float height);
  static void MakeSlot(GameObject& slot);
  static GameObject& AddCards(MenuScene& scene);  // stack of cards in the right column, above the play button
};

}  // namespace game
