/*
 * Adds an icon with the keys "zero" and "one", listed in the same order as the names "0" and "1".
 */
#pragma once

#include "content/pictures/sprite_by_key_image.h"
#include "ui/building/ui_tree.h"

using namespace game;

inline Ref<SpriteByKeyImage> NumberedIcon(GameObject& parent) {
  auto icon = Ui::Icon(parent, "Number");
  icon->Keys = {"zero", "one"};
  icon->Names = {"0", "1"};
  return icon;
}
