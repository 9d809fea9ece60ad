#pragma once

#include "framework/framework.h"

namespace game {

class AmountLabel;
class ItemViewModel;

/// Shows an item's prices in the primary and secondary currency. Hidden if the item is free or the player owns it.
class ItemPriceView : public Behaviour {
 public:
  Ref<AmountLabel> PrimaryLabel, SecondaryLabel;  // the parent of each label is hidden if there is no price
  FIELDS(Behaviour, PrimaryLabel, SecondaryLabel)
  void Show(const ItemViewModel& item);
};

}  // namespace game
