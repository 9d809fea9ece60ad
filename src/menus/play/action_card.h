#pragma once

#include "ui/building/ui_tree.h"

namespace game {

/// Builds a card of the home screen: a headline, and below it rows of two buttons.
struct ActionCard {
  static void Build(GameObject& card, const Ui::Build& addButtons);
  static void PlaceHeadline(GameObject& headline);  // the headline must be a child of the card
};

}  // namespace game
