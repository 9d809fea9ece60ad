#pragma once

#include "menus/items/item_view_model.h"

namespace game {

/// The model of an item in a grid of cards.
class ItemCardModel : public LinkedItemViewModel {
 public:
  static constexpr std::array<std::string_view, 4> GradeNames{"common", "rare", "epic", "legendary"};

  bool Interactable = true;  // the player owns the item or has the required level
  EngineEvent<bool> Selected, Hovered, InteractableChanged;
  EngineEvent<> Shown;
  std::function<void()> Removed;
  std::string CardIconKey;
  std::int32_t RequiredLevel = 0, SortIndex = 0, SortGroup = 0;

  void SetMarketEntity(std::shared_ptr<IEntity> entity) override;
  void SetInteractable(bool value);
  std::string_view GradeName() const;  // "common" for an unknown grade
  int CompareTo(const ItemCardModel& other) const;
};

}  // namespace game
