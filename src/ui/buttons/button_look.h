#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}

namespace game {

/// Changes the look of buttons that `Ui` has built. The functions return their button, so calls can be nested:
/// `ButtonLook::Tab(Ui::Action(*tabs, "Game", "settingsGame", ...), {page})`.
struct ButtonLook {
  static constexpr float TabHeight = 56;

  static Ref<Button> Make(GameObject& object);  // makes a whole card or row a button

  /// Adds a row for tabs at the upper edge of the parent, with a line below. Each tab is as wide as its text.
  static Ref<GameObject> AddTabRow(GameObject& parent, std::string_view name = "Tabs");
  /// Makes the button a tab. The tab is highlighted while one of the pages is visible.
  static Ref<Button> Tab(const Ref<Button>& button, std::vector<Ref<GameObject>> pages = {});

  static Ref<Button> WithIcon(const Ref<Button>& button, std::string_view icon);  // icon in front of the text
  /// Shows an icon instead of the text, which becomes the tooltip.
  static Ref<Button> IconOnly(const Ref<Button>& button, std::string_view icon);
};

}  // namespace game
