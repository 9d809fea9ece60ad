/*
 * Fills the display data of a card from its market entity and defines the order of the cards. A
 * missing requirement or sort order counts as 0.
 */
#include "menus/items/item_card_model.h"

#include "model/items/item_components.h"

namespace game {

static bool IsPreferred(const ItemViewModel& item) {
  auto* flag = item.Market().TryGetComponentOf<PreferredFlagComponent>();
  return flag && flag->IsSet;
}

void ItemCardModel::SetMarketEntity(std::shared_ptr<IEntity> entity) {
  LinkedItemViewModel::SetMarketEntity(std::move(entity));
  auto* requirement = Market().TryGetComponentOf<RequirementComponent>();
  auto* order = Market().TryGetComponentOf<SortOrderComponent>();
  // EntityCollectionSystem::Fill sets IconKey before it calls this method, so the copy is current.
  CardIconKey = IconKey;
  RequiredLevel = requirement ? requirement->RequiredValue : 0;
  SortGroup = order ? order->Order : 0;
}

void ItemCardModel::SetInteractable(bool value) {
  Interactable = value;
  InteractableChanged.Invoke(value);
}

std::string_view ItemCardModel::GradeName() const {
  const int grade = TierValue();
  return GradeNames[grade >= 0 && grade < std::ssize(GradeNames) ? grade : 0];
}

int ItemCardModel::CompareTo(const ItemCardModel& other) const {
  if (this == &other) return 0;
  if (IsPreferred(*this)) return -1;
  if (IsPreferred(other)) return 1;
  // false sorts before true, so owned items lead. SortGroup ascends, but tier and level are
  // swapped between the sides and descend: tier 3 comes before tier 1.
  const auto order = std::tuple(!OwnedItem, SortGroup, other.TierValue(), other.RequiredLevel) <=>
                     std::tuple(!other.OwnedItem, other.SortGroup, TierValue(), RequiredLevel);
  return order == 0 ? CompareOrdinal(Name(), other.Name()) : order < 0 ? -1 : 1;
}

}  // namespace game
