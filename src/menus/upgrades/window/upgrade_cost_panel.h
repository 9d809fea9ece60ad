#pragma once

#include "menus/items/upgradable_item.h"
#include "menus/upgrades/stats/stat_bars.h"

namespace game {

class CostAmountView;
class SpriteByKeyImage;

/// Compares the current value of a stat with the value at the next level, as texts and as bars.
class StatCompareRow : public Behaviour {
 public:
  Ref<Text> LabelText, CurrentText, NextText;
  Ref<SpriteByKeyImage> Icon;
  Ref<GameObject> NextPart;
  Ref<Image> CurrentBar, NextBar;
  FIELDS(Behaviour, LabelText, CurrentText, NextText, Icon, NextPart, CurrentBar, NextBar)
  float CurrentValue = 0, NextValue = 0;
  std::string Unit;

  void SetLabel(std::string_view text);
  void SetIcon(std::string_view key);
  void ShowNext(bool shown) { NextPart->SetActive(shown); }
  void SetFormat(std::string_view numberFormat);
  const std::string& Format() const { return format; }
  void SetCurrentText(const Boxed& value);
  void SetNextText(const Boxed& value);
  void SetCurrentValue(float value);
  void SetNextValue(float value);  // shows no text if it would equal the text of the current value
  void SetTopValue(float top);     // fills the bars; call it after SetCurrentValue and SetNextValue

 private:
  std::string format = "{0}";
};

/// Shows the stats of the selected module, and what its next level costs.
class UpgradeCostPanel : public Behaviour {
 public:
  using Model = std::shared_ptr<ItemModelAccessors>;

  Ref<Text> TitleText, AboutText;
  Ref<GameObject> Columns;  // captions above the current and next values
  Ref<GameObject> RowPrefab;
  Ref<Transform> RowContainer;
  Ref<GameObject> UnlockArea, PrimaryCostArea, SecondaryCostArea, MessageArea;  // the first three have a CostAmountView
  // `RatingIconA` and `RatingLabelA` are for modules of the weapon, `RatingIconB` and `RatingLabelB` for the hull's.
  std::string RatingIconA, RatingIconB;
  LocalizedKey PrimaryShortLabel{"upgradePrimaryShort"}, SecondaryShortLabel{"upgradeSecondaryShort"};
  LocalizedKey RatingLabelA{"upgradeWeaponRating"}, RatingLabelB{"upgradeHullRating"}, LevelWord{"upgradeLevel"};
  Ref<Text> MessageText;
  LocalizedKey UnlockMissingMessage{"upgradeUnlockMissing"}, UpgradeMissingMessage{"upgradePointsMissing"};
  LocalizedKey PointsWord{"upgradePointsWord"}, HintText{"upgradeHint"};  // `HintText` is shown without an item
  Ref<Text> PlaceText;                                                    // why the item is not in a slot
  FIELDS(Behaviour, TitleText, AboutText, Columns, RowPrefab, RowContainer, UnlockArea, PrimaryCostArea,
         SecondaryCostArea, MessageArea, RatingIconA, RatingIconB, PrimaryShortLabel, SecondaryShortLabel, RatingLabelA,
         RatingLabelB, LevelWord, MessageText, UnlockMissingMessage, UpgradeMissingMessage, PointsWord, HintText,
         PlaceText)
  std::shared_ptr<IEntity> Wallet;  // has the player's balances in the primary and the secondary currency

  /// Shows an item, or clears the panel if `item` is null. The rating needs a level table and a mounted hull or weapon.
  void Show(const UpgradableItem& item, const SlotLevelTable* levelTable, const Model& modelB, const Model& modelA);
  void ShowRequirement(const UpgradableItem& item);

  static std::int32_t TotalCost(const std::vector<LevelSelection>& selections, const SlotLevelTable& levelTable) {
    return StatBarView::Total(selections, levelTable);
  }
  static float TotalFraction(const std::vector<LevelSelection>& selections, std::int32_t count,
                             const SlotLevelTable& levelTable) {
    const std::int32_t most = MaxTotal(levelTable, count);
    return most == 0 ? 0 : static_cast<float>(TotalCost(selections, levelTable)) / static_cast<float>(most);
  }
  static std::int32_t MaxTotal(const SlotLevelTable& levelTable, std::int32_t count) {
    return StatBarView::MaximumTotal(levelTable, count);
  }

 private:
  void Fill(const UpgradableItemViewModel& item, const SlotLevelTable& levelTable, const Model& model);
  void AddStat(const UpgradableItemViewModel& item, const StatRecord& stat);
  Ref<StatCompareRow> AddRow();
  void ShowMessage(const LocalizedKey& message);
};

}  // namespace game
