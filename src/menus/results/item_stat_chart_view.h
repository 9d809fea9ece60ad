#pragma once

#include "menus/results/result_tables.h"
#include "menus/upgrades/stats/stat_bars.h"

namespace game {

/// How far a player's modules of one kind have raised an item's first stat.
class ItemStatChartView : public Behaviour {
 public:
  Ref<SegmentedBar> Bar;
  Ref<Text> NameText, IdText, StatText, BaseText, GainText;
  std::uint8_t Kind = 0;
  FIELDS(Behaviour, Bar, NameText, IdText, StatText, BaseText, GainText, Kind)

  static constexpr float Height = 72;
  static Ref<ItemStatChartView> Build(GameObject& object, std::uint8_t kind);

  std::vector<LevelSelection> CollectPairs(const std::vector<UpgradeEntry>& entries) const;  // those of its kind
  void Show(EntityId itemId, const std::vector<UpgradeEntry>& entries, const SlotLevelTable& table);
};

}  // namespace game
