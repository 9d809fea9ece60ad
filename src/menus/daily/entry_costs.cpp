/*
 * Works out the first-copy discount and the price of the next copy, and writes both into the
 * item's view model. A new CostRule or FirstEntryBonusComponent, or a change among the owned
 * copies, only schedules an EntryRefreshEvent on the item; two handlers of that event then fill in
 * the model. When the price differs from the stored one, the screens and grids that show items are
 * updated.
 */
#include "menus/daily/entry_costs.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/containers/container_screen.h"
#include "menus/garage/item_card_grid.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/snap_item_selector.h"
#include "model/groups.h"
#include "model/items/reward_components.h"
#include "model/user/current_user.h"

namespace game {

REGISTER(FirstEntryBonusComponent);
REGISTER(OwnerIdComponent);
REGISTER(CostExemptComponent);

namespace {

/// Calculates the price of the next copy of an item.
class EntryCostSystem : public EntityLookup {
 public:
  using OwnedNode = NodeWith<OwnerIdComponent>;
  using Owned = All<NodeList<OwnedNode>>;

  EntryCostSystem() {
    On<&EntryCostSystem::FillFreeAmount>();
    On<&EntryCostSystem::FillNextCost>();
    On<&EntryCostSystem::OnRefresh>();
    On<&EntryCostSystem::RefreshAll>();
  }

  void FillFreeAmount(EntryRefreshEvent&, NodeWith<FirstEntryBonusComponent>& item, Owned owned,
                      All<NodeWith<CurrentUserComponent>> user) {
    // Compares the exact owner id, while the price counts copies by player group. A copy with
    // CostExemptComponent still ends the discount.
    const bool hasOne =
        std::any_of(owned.begin(), owned.end(), [&](OwnedNode& one) { return one.Its->Owner == user->Entity->Id(); });
    ItemModels->At(item.Entity->Id()).DiscountPercent = hasOne ? 0 : item.Its->Percent;
  }

  void FillNextCost(EntryRefreshEvent&, NodeWith<CostRule>& item, Owned owned,
                    All<NodeWith<CurrentUserComponent>> user) {
    // With three copies in the user's group, one of them exempt, the count is 2 and the price is
    // CostOf(2).
    const auto count = std::count_if(owned.begin(), owned.end(), [&](OwnedNode& one) {
      return one.Entity->IsInSameGroup<PlayerGroupComponent>(*user->Entity) &&
             !one.Entity->HasComponentOf<CostExemptComponent>();
    });
    ItemViewModel& model = ItemModels->At(item.Entity->Id());
    const std::int32_t cost = item.Its->CostOf(static_cast<std::int32_t>(count));
    // The new price is stored before any screen is updated, and an unchanged price updates
    // nothing.
    if (std::exchange(model.PriceExtra, cost) != cost) ShowNewPrice(model);
  }

  void OnRefresh(ComponentAddedEvent&, AnyOf<NodeWith<CostRule>, NodeWith<FirstEntryBonusComponent>> item) {
    RefreshLater(item);
  }

  void RefreshAll(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, OwnedNode&,
                  All<NodeList<NodeWith<CostRule>>> rules, All<NodeList<NodeWith<FirstEntryBonusComponent>>> bonuses) {
    // An item with both components gets two events. The second normally finds the price already
    // stored, so the screens are not updated twice.
    for (Node& item : rules) RefreshLater(item);
    for (Node& item : bonuses) RefreshLater(item);
  }

  static inline Injected<ItemModelProvider> ItemModels;

 private:
  static void ShowNewPrice(const ItemViewModel& item) {
    for (const auto& screen : Object::FindObjectsOfType<ItemGridScreen>()) {
      const Ref<SnapItemSelector> selector = screen->Selector;
      // Models are compared by address, and only after HasSelection, because the selected view is
      // dereferenced.
      if (selector->HasSelection() && selector->SelectedView()->Item.get() == &item)
        screen->ShowItem(selector->SelectedView());
    }
    for (const auto& grid : Object::FindObjectsOfType<ItemCardGrid>()) grid->UpdatePrices(grid->SelectedId);
  }

  void RefreshLater(const Node& item) { NewEventOfType<EntryRefreshEvent>().AttachNode(item).ScheduleDelayed(0); }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, EntryCostSystem);

}  // namespace

}  // namespace game
