#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}

namespace game {

class MenuScene;

/// The areas next to the vehicle where other features add their content to the home screen.
struct HomeScreen {
  static constexpr float ColumnWidth = 400;

  static GameObject& Activities(MenuScene& scene);  // left column, with buttons
  static Ref<Button> AsActivity(const Ref<Button>& button, std::string_view icon);
  static GameObject& Offers(MenuScene& scene);  // right column
  /// Sets the height of a slot's content. A slot takes no room while all its content is hidden.
  static void FitSlot(GameObject& slot, const Ref<GameObject>& content, float height);
  static void MakeSlot(GameObject& slot);
  static GameObject& AddCards(MenuScene& scene);  // stack of cards in the right column, above the play button
};

}  // namespace game
