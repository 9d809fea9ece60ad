#pragma once

#include "ui/core/ui_tree.h"

namespace game {

class AmountLabel;
class SpriteByKeyImage;

/// What the screens of items are built of, beside the words of Ui.
struct ItemUi {
  static Ref<SpriteByKeyImage> Icon(GameObject& parent, std::string_view name);  // the pointer passes through it
  static void Show(const Ref<Component>& part, bool isShown) { part->GetGameObject()->SetActive(isShown); }
};

}  // namespace game
