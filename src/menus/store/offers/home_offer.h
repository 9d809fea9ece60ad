#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// The button of an offer that ends, on the home screen: a picture, what it is, and the time it has left.
struct HomeOffer {
  Ref<GameObject> Frame;
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Title, Time;

  static HomeOffer Add(GameObject& slot, std::string_view name, std::string_view icon = {});  // hidden
};

}  // namespace game
