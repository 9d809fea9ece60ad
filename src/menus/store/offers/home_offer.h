#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// The button of an offer that ends, on the home screen: a picture, what it is, and the time it has left.
struct HomeOffer {
  Ref<GameObject> Frame;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Title, Time;

  static HomeOffer Add(GameObject& slot, std::string_view name, std::string_view icon = {});  // hidden

  /// What opens in front of the screen: a hidden window in the middle of its parent, with a title.
  static Ref<GameObject> AddWindow(GameObject& parent, std::string_view name, std::string_view title,
                                   const Ui::Build& build);
  static void TellShown();  // the listeners of the screens
  static void TellHidden();
};

}  // namespace game
