#include "menus/items/item_model_views.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"

namespace game {

REGISTER(IdRemap);
REGISTER(PendingItemList);
REGISTER(ItemListPair);

namespace {

/// Gives views the models of their items, and replaces item keys when the server changes them.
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
    On<&ItemSummarySystem::RemapIds>();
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

  void RemapIds(IdRemap& remap, Node&, All<NodeList<NodeWith<PendingItemList>>> lists,
                All<NodeList<NodeWith<ItemListPair>>> pairs) {
    for (auto& list : lists) Remap(list.Its->Entries, remap.PrimaryMap, remap.SecondaryMap);
    for (auto& pair : pairs) {
      Remap(pair.Its->First, remap.PrimaryMap, {});
      Remap(pair.Its->Second, remap.PrimaryMap, remap.SecondaryMap);
    }
  }

 private:
  using KeyMap = OrderedMap<EntityId, EntityId>;

  static void Remap(std::vector<ItemKeyEntry>& entries, const KeyMap& primary, const KeyMap& secondary) {
    for (ItemKeyEntry& entry : entries) {
      if (auto* key = primary.Find(entry.PrimaryKey)) entry.PrimaryKey = *key;
      if (auto* key = entry.SecondaryKey ? secondary.Find(*entry.SecondaryKey) : nullptr) entry.SecondaryKey = *key;
    }
  }

  static inline Injected<ItemModelProvider> ItemService;
};
INSTALL("MenuScreensInstaller.Install", 500, ItemSummarySystem);

}  // namespace
}  // namespace game
