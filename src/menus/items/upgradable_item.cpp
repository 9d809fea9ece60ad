/*
 * Answers what the menus ask about an upgradable module: its level, the points it needs and
 * whether it can be upgraded. Values are read from the entities at each call and not stored here,
 * so they follow changes in the components. Up to four entities contribute: the market item, the
 * owned item, and optional ones for progress and linked data. Level and LevelCount prefer the
 * owned item, while CanUpgrade takes its requirements from the market item, so the two step lists
 * must not be assumed equal.
 */
#include "menus/items/upgradable_item.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "model/items/item_components.h"
#include "ui/text/localization.h"

namespace game {
namespace {

template <class T>
const T& ComponentOf(const std::shared_ptr<IEntity>& entity) {
  // The exception names the component that was wanted, which tells the callers' many lookups
  // apart.
  if (!entity) ThrowNullReference(ClassOf<T>().Name);
  return PartOf<T>(*entity);
}

}  // namespace

REGISTER(ModuleGroupComponent);
REGISTER(UpgradeLevelsComponent);
REGISTER(ItemKindComponent);
REGISTER(ItemGradeComponent);
REGISTER(ItemSlotComponent);
REGISTER(ListExclusionMarker);
REGISTER(ItemLevelComponent);
REGISTER(MountedSlotComponent);
REGISTER(ItemLevelChangedEvent);
REGISTER(ProgressPointsComponent);
REGISTER(ItemStatsComponent);
REGISTER(EntityKeyComponent);
REGISTER(SlotLockComponent);
REGISTER(SlotLevelTable);

float StatRecord::ValueAt(std::int32_t level, std::int32_t levelCount) const {
  // Levels above the count use the last step; a negative level is not caught here.
  const std::int32_t step = std::min(level, levelCount);
  if (!Interpolated) return At(Values, step);
  const float first = At(Values, 0);
  if (levelCount == 0) return first;
  // Only the first and last values matter here: from 10 to 30 over 10 levels, level 5 gives 20.
  // The count of 0 has returned above, as it would divide by zero.
  return first + (Values.back() - first) * (static_cast<float>(step) / static_cast<float>(levelCount));
}

std::uint8_t UpgradableItemViewModel::GradeCode() const {
  return ComponentOf<ItemGradeComponent>(MarketEntity()).Grade;
}
std::int32_t UpgradableItemViewModel::SlotIndex() const { return ComponentOf<ItemSlotComponent>(MarketEntity()).Slot; }
std::uint8_t UpgradableItemViewModel::KindCode() const { return ComponentOf<ItemKindComponent>(MarketEntity()).Kind; }

bool UpgradableItemViewModel::NotFlagged() const {
  const auto market = MarketEntity();
  if (!market) ThrowNullReference("market entity");
  return !market->HasComponentOf<ListExclusionMarker>();
}

std::string UpgradableItemViewModel::DescriptionViaInterface() const {
  return ComponentOf<ItemTextComponent>(MarketEntity()).Description;
}

std::string UpgradableItemViewModel::LinkedName() const {
  return LinkedNameEntity ? ComponentOf<EntityKeyComponent>(LinkedNameEntity).Key : std::string();
}

const std::vector<StatRecord>* UpgradableItemViewModel::LinkedObject() const {
  // Points into the component, so it must not be kept longer than that component lives. Null means
  // that no entity is linked.
  return LinkedObjectEntity ? &ComponentOf<ItemStatsComponent>(LinkedObjectEntity).Stats : nullptr;
}

std::int64_t UpgradableItemViewModel::Level() const {
  if (!OwnedItem) return 0;
  // A stored level of 12 with 10 steps counts as 10, so a result equal to LevelCount means fully
  // upgraded.
  return std::clamp<std::int64_t>(ComponentOf<ItemLevelComponent>(OwnedItem).Level, 0, LevelCount());
}

std::int32_t UpgradableItemViewModel::LevelCount() const {
  return static_cast<std::int32_t>(
      ComponentOf<UpgradeLevelsComponent>(OwnedItem ? OwnedItem : MarketEntity()).Levels.size());
}

const UpgradeLevelRecord& UpgradableItemViewModel::LevelRecordAt(std::int64_t index) const {
  return At(ComponentOf<UpgradeLevelsComponent>(MarketEntity()).Levels, std::min<std::int64_t>(index, LevelCount()));
}

const UpgradeThreshold& UpgradableItemViewModel::UpgradeComponentObject() const {
  return ComponentOf<UpgradeLevelsComponent>(MarketEntity()).FirstThreshold;
}

UpgradeLevelRecord UpgradableItemViewModel::NextStep() const {
  // At the top level there is no further step, and the index would lie past the end; the caller
  // gets an empty record instead.
  if (!OwnedItem || Level() < 0 || Level() >= LevelCount()) return {};
  // The entry at index 3 leads from level 3 to level 4.
  return At(ComponentOf<UpgradeLevelsComponent>(OwnedItem).Levels, Level());
}

std::int64_t UpgradableItemViewModel::ProgressPoints() const {
  return ProgressEntity ? ComponentOf<ProgressPointsComponent>(ProgressEntity).Points : 0;
}

std::int32_t UpgradableItemViewModel::RequiredPoints() const {
  return OwnedItem ? NextLevelValueA() : UpgradeComponentObject().Points;
}

static std::string PointsOf(std::int64_t points, std::int32_t required) {
  return FormatText(LocalizedKey{"upgradePoints"}.Text(), points, required);
}

std::string UpgradableItemViewModel::PointsText(std::int64_t points, std::int32_t required) {
  return required <= 0 ? LocalizedKey{"upgradeComplete"}.Text() : PointsOf(points, required);
}

/// Returns the points as a text. A module that needs no points is only "complete" once the player owns it.
std::string UpgradableItemViewModel::PointsText() const {
  return OwnedItem ? PointsText(ProgressPoints(), RequiredPoints()) : PointsOf(ProgressPoints(), RequiredPoints());
}

bool UpgradableItemViewModel::HasReachedFirstThreshold() const {
  // A threshold of 0 is reached without any points, even when there is no progress entity.
  return ProgressPoints() >= UpgradeComponentObject().Points;
}

bool UpgradableItemViewModel::CanUpgrade() const {
  // The market's steps can differ from those of the owned module.
  const auto& steps = ComponentOf<UpgradeLevelsComponent>(MarketEntity()).Levels;
  // The range is tested before the lookup. With 10 owned steps and 8 on the market, level 8 yields
  // false and steps[8] is not read. A module that is not owned counts as level 0, so the first
  // step decides.
  return Level() >= 0 && Level() < std::min<std::int64_t>(LevelCount(), std::ssize(steps)) &&
         ProgressPoints() >= steps[Level()].Requirement;
}

}  // namespace game
