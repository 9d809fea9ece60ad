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
    On<&ItemSummarySystem::AssignModel<ItemTextComponent>>();
    On<&ItemSummarySystem::AssignModel<ItemLinkComponent>>();
    On<&ItemSummarySystem::CollectModel<MarketNode>>();
    OnLate<&ItemSummarySystem::CollectModel<OwnedNode>>();
  }

  template <class Item>
  void AssignModel(ComponentAddedEvent&, ViewNode<Item>& item) {
    item.Its->Model = ItemService->GetOrCreateFor(*item.Entity);
  }

  template <class Item>
  void CollectModel(ComponentAddedEvent&, Item& item, Collectors collectors) {
    for (auto& collector : collectors) {
      auto model = ItemService->GetOrCreateFor(*item.Entity);
      if (std::ranges::count(collector.Its->Models, model) == 0) collector.Its->Models.push_back(model);
    }
  }

 private:
  static inline Injected<ItemModelProvider> ItemService;
};
INSTALL("MenuScreensInstaller.Install", 500, ItemSummarySystem);

}  // namespace
}  // namespace game
