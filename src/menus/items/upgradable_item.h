#pragma once

#include "menus/items/item_view_model.h"
#include "model/items/module_components.h"

namespace game {

/// A module as the menus show it. Nothing is cached: all values are read from the entities.
class UpgradableItemViewModel : public ItemViewModel {
 public:
  std::shared_ptr<IEntity> ProgressEntity;      // has the points
  std::shared_ptr<IEntity> LinkedObjectEntity;  // has the stats
  std::shared_ptr<IEntity> LinkedNameEntity;    // has the key of the icon
  std::shared_ptr<IEntity> AttachedObject;      // the slot that the module is in

  std::uint8_t GradeCode() const;
  std::int32_t SlotIndex() const;
  std::uint8_t KindCode() const;
  bool NotFlagged() const;  // whether lists show the module
  std::string DescriptionViaInterface() const;
  std::string LinkedName() const;
  const std::vector<StatRecord>* LinkedObject() const;  // null without `LinkedObjectEntity`

  std::int64_t Level() const;  // 0 to `LevelCount`; 0 if the module is not owned
  std::int32_t LevelCount() const;
  const UpgradeLevelRecord& LevelRecordAt(std::int64_t index) const;  // throws IndexError if there is no record
  const UpgradeThreshold& UpgradeComponentObject() const;
  // For the next level: A is the required number of points, B the price in the primary currency, C in the secondary
  // currency. All are 0 if there is no next level.
  std::int32_t NextLevelValueA() const { return NextStep().Requirement; }
  std::int32_t NextLevelValueB() const { return NextStep().PrimaryCost; }
  std::int32_t NextLevelValueC() const { return NextStep().SecondaryCost; }

  std::int64_t ProgressPoints() const;
  std::int32_t RequiredPoints() const;  // for the next level, or to obtain the module
  std::string PointsText() const;
  static std::string PointsText(std::int64_t points, std::int32_t required);
  bool HasReachedFirstThreshold() const;
  bool CanUpgrade() const;

 private:
  UpgradeLevelRecord NextStep() const;
};

using UpgradableItem = std::shared_ptr<UpgradableItemViewModel>;

}  // namespace game
