#include "menus/items/item_owner_list.h"

#include <algorithm>

#include "framework/system.h"
#include "menus/garage/item_slot_components.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_widgets.h"
#include "menus/upgrades/upgrade_item_summary.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"

namespace game {

REGISTER(BorrowedSlotComponent);
REGISTER(IdRemap);
REGISTER(PendingItemList);
REGISTER(ItemListPair);

bool ItemOwnerList::IsPreferred(const HolderEntry& candidate, const HolderEntry* current) {
  if (!current) return true;
  const IEntity& user = CurrentUser::Required();
  auto isOwn = [&](const HolderEntry& entry) { return entry.Holder->GetComponentOf<ItemHolder>().UserId == user.Id(); };
  if (isOwn(candidate)) return isOwn(*current);
  auto* borrowed = user.TryGetComponentOf<BorrowedSlotComponent>();
  return borrowed && borrowed->GroupEntity == candidate.Holder->Id();
}

void ItemOwnerList::Rebuild(const std::vector<HolderEntry>& entries) {
  Model->Clear();
  const HolderEntry* chosen = nullptr;
  for (const HolderEntry& entry : entries) {
    if (entry.Enabled && IsPreferred(entry, chosen)) chosen = &entry;
  }
  Model->AddRangeAndSelect(entries, chosen ? Boxed(*chosen) : Boxed());
  if (chosen) Label->SetContent(chosen->Name);
}

void ItemOwnerList::OnRowSelected(const Ref<VirtualListRow>& row) {
  const std::string name = row->Data.As<HolderEntry>().Name;  // the callback may fill the list anew
  DropdownPopup::OnRowSelected(row);
  Label->SetContent(name);
}

Ref<GameObject> HolderRow::Prefab() {
  return GameObject::Prefab("HolderRow", [](GameObject& object) {
    Ui::Fill(object);
    auto row = object.AddComponent<HolderRow>();
    Ui::Row(object, "Line", [&](GameObject& line) {
      row->Title = Ui::Label(line, "Title");
      row->Detail = Ui::Label(line, "Detail");
    });
  });
}

void HolderRow::FillRow(const HolderEntry& entry) {
  Title->SetContent(entry.Name);
  Detail->SetContent(FormatText("{0} ({1}) {2} ({3}) ", entry.TextA, entry.NumberA, entry.TextB, entry.NumberB));
}

namespace {

/// Gives views the models of their items, and follows the server when it renames items.
class ItemSummarySystem : public EntityLookup {
 public:
  using OwnedNode = OwnedItemNode;
  struct SummaryNode : OwnedNode {
    Has<UpgradeItemSummary> Summary;
    Has<LevelComponent> Level;
  };
  template <class Item>
  struct ViewNode : NodeWith<ItemModelView> {
    Has<Item> IsItem;
  };
  using MarketNode = NodeWith<ItemModelReadyComponent>;
  using Collectors = All<NodeList<NodeWith<ItemModelCollector>>>;

  ItemSummarySystem() {
    On<&ItemSummarySystem::ShowSummaryAlways>();
    On<&ItemSummarySystem::ShowSummary>();
    On<&ItemSummarySystem::AssignModel<ItemTextComponent>>();
    On<&ItemSummarySystem::AssignModel<ItemLinkComponent>>();
    On<&ItemSummarySystem::CollectModel<MarketNode>>();
    OnLate<&ItemSummarySystem::CollectModel<OwnedNode>>();
    On<&ItemSummarySystem::RemapIds>();
  }

  void ShowSummaryAlways(ComponentAddedEvent&, SummaryNode& item) { Show(item); }
  void ShowSummary(ItemLevelChangedEvent&, SummaryNode& item, All<NodeWith<CurrentUserComponent>> user) {
    if (item.Holder->UserId == user->Entity->Id()) Show(item);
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

  static void Show(SummaryNode& item) {
    auto* vehicle = item.Entity->TryGetComponentOf<ItemDisplayName>();
    item.Summary->Show(ItemService->Get<ItemModelAccessors>(item.Link->MarketId), vehicle ? vehicle->Name : "",
                       item.Level->Level);
  }
  static void Remap(std::vector<ItemKeyEntry>& entries, const KeyMap& primary, const KeyMap& secondary) {
    for (ItemKeyEntry& entry : entries) {
      if (auto* key = primary.Find(entry.PrimaryKey)) entry.PrimaryKey = *key;
      if (auto* key = entry.SecondaryKey ? secondary.Find(*entry.SecondaryKey) : nullptr) entry.SecondaryKey = *key;
    }
  }

  static inline Injected<ItemModelProvider> ItemService;
};
INSTALL("MenuScreensInstaller.Install", 500, ItemSummarySystem);

/// Colours the prices on the cards of items by what the player has.
class BalancePriceLabelSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<PrimaryBalanceComponent> Primary;
    Has<SecondaryBalanceComponent> Secondary;
  };
  template <class Price>
  struct PricedNode : NodeWith<CompactAmountLabel> {
    Has<Price> Cost;
  };

  BalancePriceLabelSystem() {
    On<&BalancePriceLabelSystem::OnBalanceChanged>();
    On<&BalancePriceLabelSystem::OnPriceChanged<PrimaryPriceComponent, false>>();
    On<&BalancePriceLabelSystem::OnPriceChanged<SecondaryPriceComponent, true>>();
  }

  void OnBalanceChanged(BalanceChangedEvent&, UserNode& user, All<NodeList<NodeWith<CompactAmountLabel>>> labels) {
    for (auto& label : labels) label.Its->Show(label.Its->Value, label.Its->Total, Balance(user, *label.Its));
  }
  template <class Price, bool IsSecondary>
  void OnPriceChanged(ComponentAddedEvent&, PricedNode<Price>& item, All<UserNode> user) {
    if (item.Its->IsSecondary == IsSecondary)
      item.Its->Show(item.Cost->Price, item.Cost->FullPrice, Balance(*user, *item.Its));
  }

 private:
  static std::int64_t Balance(UserNode& user, const CompactAmountLabel& label) {
    return label.IsSecondary ? user.Secondary->Amount : user.Primary->Amount;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, BalancePriceLabelSystem);

}  // namespace

}  // namespace game
