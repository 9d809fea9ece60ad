#pragma once

#include "framework/framework.h"

namespace game {

class AmountLabel;
class ItemViewModel;

/// Shows the price of an item in both currencies. Hidden if the player owns the item or the item is free.
class ItemPriceView : public Behaviour {
 public:
  Ref<AmountLabel> PrimaryLabel, SecondaryLabel;  // the parent of each label is hidden if there is no price
  FIELDS(Behaviour, PrimaryLabel, SecondaryLabel)
  void Show(const ItemViewModel& item);
};

}  // namespace game
