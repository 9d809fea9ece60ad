#pragma once

#include "framework/framework.h"

namespace platform {
class Button;
}

namespace game {

class MenuScene;

/// Where the home screen has what other features offer there, beside the vehicle. The columns close their gaps.
struct HomeScreen {
  static constexpr float ColumnWidth = 400;

  static GameObject& Activities(MenuScene& scene);  // on the left: buttons
  static Ref<Button> AsActivity(const Ref<Button>& button, std::string_view icon);
  static GameObject& Offers(MenuScene& scene);  // on the right
  /// Gives the content of a slot its height. A slot takes no room while all that it holds is hidden.
  static void FitSlot(GameObject& slot, const Ref<GameObject>& content, float height);
  static void MakeSlot(GameObject& slot);
  static GameObject& AddCards(MenuScene& scene);  // also on the right: a stack above the play button
};

}  // namespace game
