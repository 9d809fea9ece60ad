#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// What all cards of the store are made of: a column on a surface that can be clicked, with a picture above, texts, and
/// a price below.
struct CardFrame {
  static void Add(GameObject& card);
  static Ref<SpriteByKeyImage> AddPicture(GameObject& card);  // takes the room that the texts leave
  static GameObject& AddTag(GameObject& card);                // for prices
  static Ref<Text> AddPrice(GameObject& tag, std::string_view name);
};

}  // namespace game
