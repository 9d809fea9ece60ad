#pragma once

namespace game {

class AmountLabel;
class ItemViewModel;

/// What an item costs in both currencies; hidden for one that the player has, or that costs nothing.
class ItemPriceView : public Behaviour {
 public:
  Ref<AmountLabel> PrimaryLabel, SecondaryLabel;  // each in a holder of its own
  FIELDS(Behaviour, PrimaryLabel, SecondaryLabel)
  void Show(const ItemViewModel& item);
};

}  // namespace game
