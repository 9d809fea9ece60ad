#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// A button on the home screen for an offer with a time limit: a picture, a title and the remaining time.
struct HomeOffer {
  Ref<GameObject> Frame;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Title, Time;

  static HomeOffer Add(GameObject& slot, std::string_view name, std::string_view icon = {});  // adds a hidden button

  /// Adds a hidden window with a title in the middle of the parent.
  static Ref<GameObject> AddWindow(GameObject& parent, std::string_view name, std::string_view title,
                                   const Ui::Build& build);
  static void TellShown();  // tells the menu that an offer is visible
  static void TellHidden();
};

}  // namespace game
