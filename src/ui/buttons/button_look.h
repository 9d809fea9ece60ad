#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}

namespace game {

/// What makes a button of `Ui` more than a box with a text. Each gives it back, so that they can be chained:
/// `ButtonLook::Tab(Ui::Action(*tabs, "Game", "settingsGame", ...), {page})`.
struct ButtonLook {
  static constexpr float TabHeight = 56;

  static Ref<Button> Make(GameObject& object);  // a card or a row that is pressed as a whole

  /// A row along the upper edge of its parent, with a line below. Its tabs are as wide as their texts.
  static Ref<GameObject> AddTabRow(GameObject& parent, std::string_view name = "Tabs");
  /// Chosen while one of the pages shows.
  static Ref<Button> Tab(const Ref<Button>& button, std::vector<Ref<GameObject>> pages = {});

  static Ref<Button> WithIcon(const Ref<Button>& button, std::string_view icon);  // before its text
  static Ref<Button> IconOnly(const Ref<Button>& button, std::string_view icon);  // its text becomes the tooltip
};

}  // namespace game
