/*
 * Fills the stats panel when a reward bundle or a purchasable entry is selected in a list, and
 * handles buying the latter. `ShownItemId` in `StatsPanelTexts` links the steps: `Show` stores the
 * selected item there, and `Buy` and `ShowCountAgain` read it later. Both systems handle the
 * selection late, so that hiding the previous offer does not hide the new one.
 */
#include "extras/menus/upgrades/stats/stats_panel_entries.h"

#include "framework/nodes/part_of.h"
#include "menus/items/item_purchase_dialog.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "menus/upgrades/stats/stats_panel_texts.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

struct PanelNode : Node {
  Has<ItemStatsPanel> Panel;
  Has<StatsPanelTexts> Texts;
};
using Panels = Each<All<PanelNode>>;

class RewardBundleSystem : public EntityLookup {
 public:
  RewardBundleSystem() { OnLate<&RewardBundleSystem::ShowRewards>(); }  // late, after the previous offer was hidden

  void ShowRewards(RowSelectedEvent&, NodeWith<RewardBundleComponent>& bundle, Panels panel) {
    std::vector<StatLine> lines;
    for (const auto& [id, count] : bundle.Its->Items) {
      // Items without a model are left out, because the line needs their icon and name.
      if (auto item = Modules::ItemModels->Find(id)) lines.push_back({Fitted(count), item->IconKey, item->Name()});
    }
    const StatsPanelTexts& texts = *panel->Texts;
    if (bundle.Its->Amount > 0)
      lines.push_back({Fitted(bundle.Its->Amount), texts.CurrencyIconKey, texts.CurrencyCaption.Text()});
    panel->Panel->ShowList(texts.RewardsTitle.Text(), bundle.Its->Subtitle, lines);
    panel->Panel->ShowBackButton();
    panel->Panel->Open();
  }

 private:
  // Limits the amount to 32 bits. 3,000,000,000 becomes 2,147,483,647, where a plain cast would
  // wrap to a negative number.
  static std::int32_t Fitted(std::int64_t amount) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(amount, INT32_MIN, INT32_MAX));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, RewardBundleSystem);

class PurchasableEntrySystem : public EntityLookup {
 public:
  PurchasableEntrySystem() {
    OnLate<&PurchasableEntrySystem::Show>();  // late, after the previous offer was hidden
    On<&PurchasableEntrySystem::Buy>();
  }

  void Show(RowSelectedEvent&, NodeWith<PurchasableEntryComponent>& entry, Panels panel) {
    StatsPanelTexts& texts = *panel->Texts;
    // Besides finding the model, this stores the id that `Buy` and `ShowCountAgain` work with, so
    // it has to come before `ShowCountAgain`.
    const ItemViewModel& item = Modules::ItemModels->At(texts.ShownItemId = entry.Its->ItemId);
    const LocalizedKey& subtitle = entry.Its->IsForWeapon ? texts.WeaponSubtitle : texts.HullSubtitle;
    panel->Panel->ShowList(texts.EntryTitle.Text(), subtitle.Text(), {{0, item.IconKey, item.Name()}});
    ShowCountAgain(*panel->Panel);
    panel->Panel->Open();
  }

  void Buy(PurchasableEntryBuyEvent&, PanelNode& node) {
    // The id is copied, because another entry can be selected before the purchase ends. The
    // callback then still presents the item that was bought.
    const EntityId id = node.Texts->ShownItemId;
    const auto item = Modules::ItemModels->Find(id);
    if (!item) return;
    auto onBought = [panel = Ref<ItemStatsPanel>(&*node.Panel), id] {
      // The panel can be gone by the time the purchase ends. After the bought item was shown, the
      // price returns for whichever entry is selected by then.
      if (panel) panel->ShowEntity(id, 1, [panel] { ShowCountAgain(*panel); });
    };
    ItemPurchaseDialog::Find()->ShowWithPrice(item, onBought, item->SecondaryPrice(), 1, item->Name(), true);
  }

 private:
  /// Shows the price of the current entry, unless the player owns the item. The entry can have changed during a
  /// purchase.
  static void ShowCountAgain(ItemStatsPanel& panel) {
    const auto item = Modules::ItemModels->Find(panel.GetComponent<StatsPanelTexts>()->ShownItemId);
    // Countable items keep their price when owned, since they can be bought again.
    if (!item || (item->OwnedItem && !item->IsCountable())) return panel.HideAll();
    panel.ShowCount(0, item->SecondaryPrice(), 0, true);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, PurchasableEntrySystem);

}  // namespace

REGISTER(RewardBundleComponent);
REGISTER(PurchasableEntryComponent);

}  // namespace game
