#pragma once

#include "menus/items/item_view_model.h"
#include "model/items/module_components.h"

namespace game {

/// A module as the menus show it. Nothing is cached: every answer is read from the entities.
class UpgradableItemViewModel : public ItemViewModel {
 public:
  std::shared_ptr<IEntity> ProgressEntity;      // has the points
  std::shared_ptr<IEntity> LinkedObjectEntity;  // has the stats
  std::shared_ptr<IEntity> LinkedNameEntity;    // has the key of the icon
  std::shared_ptr<IEntity> AttachedObject;      // the slot that the module is in

  std::uint8_t GradeCode() const;
  std::int32_t SlotIndex() const;
  std::uint8_t KindCode() const;
  bool NotFlagged() const;  // lists show it
  std::string DescriptionViaInterface() const;
  std::string LinkedName() const;
  const std::vector<StatRecord>* LinkedObject() const;  // none without the entity

  std::int64_t Level() const;  // from 0, also when it is not owned, to the number of levels
  std::int32_t LevelCount() const;
  const UpgradeLevelRecord& LevelRecordAt(std::int64_t index) const;  // IndexError
  const UpgradeThreshold& UpgradeComponentObject() const;
  // Of the next step; 0 when there is none.
  std::int32_t NextLevelValueA() const { return NextStep().Requirement; }
  std::int32_t NextLevelValueB() const { return NextStep().PrimaryCost; }
  std::int32_t NextLevelValueC() const { return NextStep().SecondaryCost; }

  std::int64_t ProgressPoints() const;
  std::int32_t RequiredPoints() const;  // for the next step, or to obtain it
  std::string PointsText() const;
  static std::string PointsText(std::int64_t points, std::int32_t required);
  bool HasReachedFirstThreshold() const;
  bool CanUpgrade() const;

 private:
  UpgradeLevelRecord NextStep() const;
};

using UpgradableItem = std::shared_ptr<UpgradableItemViewModel>;

}  // namespace game
