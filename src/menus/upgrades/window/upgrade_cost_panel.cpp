/*
 * Fills the side panel that describes one module: its title, text, stat rows and what the next
 * step costs. `Show` is the entry point and rebuilds the rows each time. `Fill` adds a rating row
 * from the level table, `AddStat` adds a row for each usable stat, and `ShowRequirement` picks the
 * area at the bottom. A `StatCompareRow` keeps its last numbers, so its label settings, current
 * value, next value and top value must be set in that order.
 */
#include "menus/upgrades/window/upgrade_cost_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "menus/upgrades/upgrade_costs.h"
#include "model/items/stat_range.h"
#include "model/user/user_components.h"
#include "platform/ui/ui.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_ext.h"
#include "ui/numbers/number_text.h"

namespace game {
namespace {

constexpr std::int32_t SlotsOfAKind = 3;
constexpr std::string_view Separator = " ";

/// Fills the row with the stat's value at the current level and, if there is one, at the next level.
void ShowValues(StatCompareRow& row, const UpgradableItemViewModel& item,
                const std::function<float(std::int32_t)>& valueAt) {
  const auto level = static_cast<std::int32_t>(item.Level());
  // Level -1 has no value to look up and is shown as 0.
  row.SetCurrentValue(level == -1 ? 0 : valueAt(level));
  if (item.OwnedItem && level != item.LevelCount()) row.SetNextValue(valueAt(level + 1));
  // Must come last, because the bars are computed from the current and next values stored by the
  // two calls above.
  row.SetTopValue(valueAt(item.LevelCount()));
}

void ShowCost(GameObject& area, std::int32_t cost, std::int64_t balance, const LocalizedKey& shortLabel,
              const LocalizedKey& currency) {
  area.SetActive(true);
  const auto view = area.GetComponent<CostAmountView>();
  // With a cost of 500 and a balance of 300, the view shows the short label and the missing 200.
  // With a balance of 500 or more, it shows the full cost and the currency.
  if (balance < cost) {
    view->MainText->SetContent(shortLabel.Text());
    view->SetAmount(cost - balance);
  } else {
    view->SetCaptionB(FormatText("{0} {1}", NumberText::FormatInt(cost), currency.Text()));
  }
  view->AmountHolder->SetActive(balance < cost);
}

}  // namespace

void StatCompareRow::SetLabel(std::string_view text) { LabelText->SetContent(text); }
void StatCompareRow::SetIcon(std::string_view key) { Icon->SetKey(key); }

void StatCompareRow::SetFormat(std::string_view numberFormat) {
  // A format of "0.#" becomes "{0:0.#}". The values are formatted as soon as they are set, so a
  // later change of format doesn't affect text already shown.
  format = numberFormat.empty() ? "{0}" : "{0:" + std::string(numberFormat) + "}";
}

void StatCompareRow::SetCurrentText(const Boxed& value) {
  CurrentText->SetContent(FormatText(Culture::Current(), format, value));
}
void StatCompareRow::SetNextText(const Boxed& value) {
  NextText->SetContent(FormatText(Culture::Current(), format, value));
}

void StatCompareRow::SetCurrentValue(float value) {
  CurrentText->SetContent(FormatText(Culture::Current(), format, value).append(Separator).append(Unit));
  CurrentValue = value;
}

void StatCompareRow::SetNextValue(float value) {
  const std::string text = FormatText(Culture::Current(), format, value).append(Separator).append(Unit);
  // Compares the formatted texts, not the numbers. If 10.01 and 10.04 both appear as "10.0", the
  // next value is left blank, but the bar still uses the exact number. The current text must
  // therefore be set first.
  NextText->SetContent(text == CurrentText->Content() ? std::string(Separator) : text);
  NextValue = value;
}

void StatCompareRow::SetTopValue(float top) {
  // A top value of 0 gives empty bars instead of a division by zero. A current value of 30 with a
  // top of 120 fills a quarter.
  CurrentBar->SetFillAmount(top == 0 ? 0 : CurrentValue / top);
  NextBar->SetFillAmount(top == 0 ? 0 : NextValue / top);
}

void UpgradeCostPanel::Show(const UpgradableItem& item, const SlotLevelTable* levelTable, const Model& modelB,
                            const Model& modelA) {
  SceneObjectUtil::DestroyChildren(RowContainer);
  const bool hasNext = item && item->OwnedItem && item->Level() != item->LevelCount();
  Columns->SetActive(hasNext);
  if (!item) {
    TitleText->SetContent("");
    AboutText->SetContent(HintText.Text());
    // With no item, this only hides the areas left from the module shown before.
    return ShowRequirement(nullptr);
  }
  AboutText->SetContent(item->DescriptionViaInterface());
  // Levels count from 0 in the model but from 1 on the screen, so level 0 appears as 1.
  TitleText->SetContent(item->OwnedItem ? FormatText("{0} ({1} {2})", item->Name(), LevelWord.Text(), item->Level() + 1)
                                        : item->Name());
  if (levelTable) Fill(*item, *levelTable, item->KindCode() != 0 ? modelA : modelB);
  if (const std::vector<StatRecord>* stats = item->LinkedObject()) {
    for (const StatRecord& stat : *stats) {
      const std::int32_t top = item->LevelCount();
      // A stat is listed only if it has an entry for the top level. Texts are indexed from 0, so a
      // level count of 10 needs at least 11 texts.
      if (stat.UsesTexts ? top < std::ssize(stat.Texts) : stat.HasValue(top)) AddStat(*item, stat);
    }
  }
  ShowRequirement(item);
}

Ref<StatCompareRow> UpgradeCostPanel::AddRow() {
  Ref<GameObject> row = Instantiate(RowPrefab, RowContainer);
  row->SetActive(true);
  return row->GetComponentInChildren<StatCompareRow>(true);
}

void UpgradeCostPanel::Fill(const UpgradableItemViewModel& item, const SlotLevelTable& levelTable, const Model& model) {
  if (MaxTotal(levelTable, SlotsOfAKind) < 0 || !model || model->ListB().empty()) return;  // there is no rating
  const StatRange& range = At(model->ListB(), 0);
  const Ref<StatCompareRow> row = AddRow();
  row->SetLabel((item.KindCode() != 0 ? RatingLabelA : RatingLabelB).Text());
  row->SetIcon(item.KindCode() != 0 ? RatingIconA : RatingIconB);
  row->SetFormat(range.NumberFormat);
  ShowValues(*row, item, [&](std::int32_t level) {
    // The total contains only this module's slot and level, so the row shows what the module adds
    // by itself. Subtracting the minimum removes the base: a value of 130 with a minimum of 100 is
    // shown as 30.
    return range.ValueAt(TotalFraction({{item.SlotIndex(), level}}, SlotsOfAKind, levelTable)) - range.Minimum;
  });
  row->ShowNext(true);
}

void UpgradeCostPanel::AddStat(const UpgradableItemViewModel& item, const StatRecord& stat) {
  const Ref<StatCompareRow> row = AddRow();
  row->SetIcon(stat.IconKey);
  row->SetLabel(stat.Label);
  // The unit becomes part of the text in `SetCurrentValue` and `SetNextValue`, so it has to be set
  // before `ShowValues`.
  row->Unit = stat.Unit;
  row->SetFormat(stat.Format);
  if (stat.UsesTexts) {
    // Text stats skip the numeric setters, so the bars of the row aren't updated on this path.
    row->SetCurrentText(At(stat.Texts, item.Level()));
    if (item.OwnedItem && item.Level() != item.LevelCount()) row->SetNextText(At(stat.Texts, item.Level() + 1));
  } else {
    ShowValues(*row, item, [&](std::int32_t level) { return stat.ValueAt(level, item.LevelCount()); });
  }
  row->ShowNext(stat.ShowNext);
}

void UpgradeCostPanel::ShowRequirement(const UpgradableItem& item) {
  // All areas are hidden first, because each branch below only turns on what it needs. An owned
  // module at its top level with enough points shows none of them.
  for (const Ref<GameObject>& area : {UnlockArea, PrimaryCostArea, SecondaryCostArea, MessageArea})
    area->SetActive(false);
  if (!item) return;
  // Missing points take priority over everything else. With 40 of 100 points, the player sees a
  // message and no unlock button or cost, and ownership only decides which message.
  if (item->ProgressPoints() < item->RequiredPoints()) {
    ShowMessage(item->OwnedItem ? UpgradeMissingMessage : UnlockMissingMessage);
  } else if (!item->OwnedItem) {
    UnlockArea->SetActive(true);
    UnlockArea->GetComponent<CostAmountView>()->Module = item->MarketEntity();
    UnlockArea->GetComponent<CostAmountView>()->SetCaptionA(
        FormatText("{0} {1}", item->UpgradeComponentObject(), PointsWord.Text()));
  } else if (item->Level() != item->LevelCount()) {
    for (const Ref<GameObject>& area : {PrimaryCostArea, SecondaryCostArea})
      area->GetComponent<CostAmountView>()->Module = item->OwnedItem;
    // Both costs below read their balance from the wallet, so a missing one stops here with a
    // named error.
    if (!Wallet) ThrowNullReference("wallet");
    ShowCost(*PrimaryCostArea, item->NextLevelValueB(), PartOf<PrimaryBalanceComponent>(*Wallet).Amount,
             PrimaryShortLabel, PrimaryCurrencyKey);
    ShowCost(*SecondaryCostArea, item->NextLevelValueC(), PartOf<SecondaryBalanceComponent>(*Wallet).Amount,
             SecondaryShortLabel, SecondaryCurrencyKey);
  }
}

void UpgradeCostPanel::ShowMessage(const LocalizedKey& message) {
  MessageText->SetContent(message.Text());
  MessageArea->SetActive(true);
}

}  // namespace game
