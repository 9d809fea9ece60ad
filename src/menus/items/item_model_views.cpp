/*
 * Connects views with the shared models of ItemModelProvider. A view on an item's entity gets its
 * model as soon as both components are there, and each collector gathers the models of arriving
 * market and owned items. Collectors only grow here; nothing in this system removes a model.
 */
#include "menus/items/item_model_views.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"

namespace game {

namespace {

/// Gives views the models of their items.
class ItemSummarySystem : public EntityLookup {
 public:
  using OwnedNode = OwnedItemNode;
  template <class Item>
  struct ViewNode : NodeWith<ItemModelView> {
    Has<Item> IsItem;
  };
  using MarketNode = NodeWith<ItemModelReadyComponent>;
  using Collectors = All<NodeList<NodeWith<ItemModelCollector>>>;

  ItemSummarySystem() {
    On<&ItemSummarySystem::AssignModel>();
    On<&ItemSummarySystem::CollectModel>();
    OnLate<&ItemSummarySystem::CollectModelOfOwned>();
  }

  // Accepts the entity of a market item or of an owned item; the provider resolves either to the
  // same model.
  void AssignModel(ComponentAddedEvent&, AnyOf<ViewNode<ItemTextComponent>, ViewNode<ItemLinkComponent>> item) {
    NodeWith<ItemModelView>& view = item;
    view.Its->Model = ItemService->GetOrCreateFor(*item.Entity);
  }

  void CollectModel(ComponentAddedEvent&, MarketNode& item, Collectors collectors) {
    Collect(*item.Entity, collectors);
  }
  void CollectModelOfOwned(ComponentAddedEvent&, OwnedNode& item, Collectors collectors) {
    Collect(*item.Entity, collectors);
  }

 private:
  static void Collect(IEntity& item, Collectors collectors) {
    for (auto& collector : collectors) {
      auto model = ItemService->GetOrCreateFor(item);
      // Compares pointers. This is enough because a market item and its owned item share one
      // model, so an item that arrives as both is listed once.
      if (std::ranges::count(collector.Its->Models, model) == 0) collector.Its->Models.push_back(model);
    }
  }

  static inline Injected<ItemModelProvider> ItemService;
};
INSTALL("MenuScreensInstaller.Install", 500, ItemSummarySystem);

}  // namespace
}  // namespace game
