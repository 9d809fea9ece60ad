#pragma once

#include "menus/results/result_tables.h"
#include "menus/upgrades/stats/stat_bars.h"

namespace game {

/// Shows how much a player's modules of one kind raise the first stat of an item.
class ItemStatChartView : public Behaviour {
 public:
  Ref<SegmentedBar> Bar;
  Ref<Text> NameText, IdText, StatText, BaseText, GainText;
  std::uint8_t Kind = 0;
  FIELDS(Behaviour, Bar, NameText, IdText, StatText, BaseText, GainText, Kind)

  static constexpr float Height = 72;
  static Ref<ItemStatChartView> Build(GameObject& object, std::uint8_t kind);

  /// Returns the row and level of each module that is of this view's `Kind`.
  std::vector<LevelSelection> CollectPairs(const std::vector<UpgradeEntry>& entries) const;
  void Show(EntityId itemId, const std::vector<UpgradeEntry>& entries, const SlotLevelTable& table);
};

}  // namespace game
