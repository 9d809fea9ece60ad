#pragma once

#include "framework/component.h"

namespace platform {
class Animator;
class Image;
class ScrollRect;
}  // namespace platform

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

class FillPair : public Behaviour {
 public:
  Ref<platform::Image> First, Second;
  FIELDS(Behaviour, First, Second)
  void Reset();
};

/// Shown until its list is scrolled to the end.
class ScrollHint : public Behaviour {
 public:
  Ref<ScrollRect> List;
  FIELDS(Behaviour, List)
  void Awake() override;
  void Update() override;

 private:
  Ref<Animator> animator;
};

}  // namespace game
