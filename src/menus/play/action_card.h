#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// A card of the home screen, with an entity: a headline, and buttons below it, two in a row.
struct ActionCard {
  static void Build(GameObject& card, const Ui::Build& addButtons);
  static void PlaceHeadline(GameObject& headline);  // of a child of the card
};

}  // namespace game
