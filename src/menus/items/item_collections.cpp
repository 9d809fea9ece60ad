/*
 * Builds the view models of market items and keeps them in step with entities whose components
 * arrive in no fixed order. An added component leads through Fill to AddToCategory, which takes
 * the class and the collection from the ItemKind table. Owned items, slots and module data are
 * then linked to the model by the market id, and handlers for late arrivals cover the cases where
 * one side comes first. All of them work on one shared ItemModelProvider, and
 * ItemModelReadyComponent marks a market item whose first fill is done.
 */
#include "menus/items/item_collections.h"

#include <algorithm>

#include "framework/engine/engine.h"
#include "framework/engine/entity.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/items/container_models.h"
#include "menus/items/item_card_model.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_view_model.h"
#include "menus/items/upgradable_item.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/user/current_user.h"

namespace game {

REGISTER(ConfiguredItemComponent);

namespace {

/// To a purchased item, with a delay: by then its other components have arrived.
struct OwnedItemArrivedEvent : EcsEvent {};

/// Maps the markers of an item to the class of its model and to the collection that lists the item.
struct ItemKind {
  bool (*Matches)(const IEntity& item);
  std::shared_ptr<ItemViewModel> (*ModelOf)(ItemModelProvider& models, EntityId item);
  // Empty for a kind that gets a model but is listed in no collection.
  std::optional<ItemSet> Set;

  // An item matches when it has all the Markers. The lambdas capture nothing, which lets them
  // convert to the plain function pointers above.
  template <class Model, class... Markers>
  static ItemKind Make(std::optional<ItemSet> set = {}) {
    return {[](const IEntity& item) { return (item.HasComponentOf<Markers>() && ...); },
            [](ItemModelProvider& models, EntityId item) -> std::shared_ptr<ItemViewModel> {
              return models.Get<Model>(item);
            },
            set};
  }
  // Returns an entry of a static table, so the pointer stays valid, or null if no entry matches
  // yet.
  static const ItemKind* Of(const IEntity& item);
};

const ItemKind* ItemKind::Of(const IEntity& item) {
  static const ItemKind kinds[] = {
      Make<ProgressItemViewModel, ProgressTargetComponent>(ItemSet::ProgressItems),
      Make<ItemViewModel, LevelSlots>(ItemSet::SlotsByLevel),
      Make<ItemViewModel, CapacityLimited>(ItemSet::SlotsForSale),
      Make<ContainerItemViewModel, CategoryMarker5>(ItemSet::Containers),
      Make<ItemModelAccessors, CategoryMarker1, LinkKindMarker1>(ItemSet::Hulls),
      Make<ItemModelAccessors, CategoryMarker0, LinkKindMarker0>(ItemSet::Weapons),
      Make<LinkedItemViewModel, CategoryMarker6>(),
      Make<LinkedItemViewModel, CategoryMarker3, LinkRouteBComponent>(ItemSet::HullPaints),
      Make<LinkedItemViewModel, CategoryMarker3>(ItemSet::WeaponPaints),
      Make<LinkedItemViewModel, CategoryMarker4>(),
      Make<LinkedItemViewModel, ExtraKindMarker>(),
      Make<KindFiveItemViewModel, PrimaryCurrencyMarker>(),
      Make<KindFiveItemViewModel, SecondaryCurrencyMarker>(),
      Make<ItemCardModel, BoostMarker>(ItemSet::Boosts),
      Make<UpgradableItemViewModel, CategoryMarker2>(ItemSet::Modules),
  };
  // The first match wins, so an entry with more markers must stand before a more general one. If
  // the plain CategoryMarker3 entry came first, a paint with LinkRouteBComponent would be listed
  // under WeaponPaints instead of HullPaints.
  auto found = std::ranges::find_if(kinds, [&](const ItemKind& kind) { return kind.Matches(item); });
  return found == std::end(kinds) ? nullptr : found;
}

/// Keeps the view models of the items in step with their entities.
class EntityCollectionSystem : public EntityLookup {
 public:
  // Text and icon are required next to the deciding component, so Fill can read the icon without a
  // check.
  template <class Detail>
  struct MarketNode : Node {
    Has<ItemTextComponent> Text;
    Has<ItemIconComponent> Icon;
    Has<Detail> Deciding;
  };
  template <class... Details>
  using MarketNodeWithAny = AnyOf<MarketNode<Details>...>;
  /// A market item with a component that its model depends on.
  using DetailedNode =
      MarketNodeWithAny<ProgressTargetComponent, LevelSlots, CapacityLimited, CategoryMarker0, CategoryMarker1,
                        CategoryMarker2, CategoryMarker3, CategoryMarker4, CategoryMarker5, CategoryMarker6,
                        ExtraKindMarker, PrimaryCurrencyMarker, SecondaryCurrencyMarker, BoostMarker, LinkKindMarker0,
                        LinkKindMarker1, LinkRouteBComponent, LinkedEntityComponent, VariantMarker, DescribedMarker,
                        ContainerContentsComponent, ContentCaptionsComponent, RequirementComponent, SortOrderComponent>;
  using OwnedNode = OwnedItemNode;
  struct MountedNode : OwnedNode {
    Has<MountedSlotComponent> Mounted;
  };
  // Module data lives on an entity of its own and names its module by the market id in
  // Module->Key.
  template <class Data>
  struct ModuleDataNode : Node {
    Has<ModuleGroupComponent> Module;
    Has<Data> Its;
  };

  explicit EntityCollectionSystem(std::shared_ptr<ItemModelProvider> provider) : models(std::move(provider)) {
    On<&EntityCollectionSystem::AddMarketItem>();
    FollowModuleData<ProgressPointsComponent, &UpgradableItemViewModel::ProgressEntity>();
    FollowModuleData<ItemStatsComponent, &UpgradableItemViewModel::LinkedObjectEntity>();
    FollowModuleData<EntityKeyComponent, &UpgradableItemViewModel::LinkedNameEntity>();
    On<&EntityCollectionSystem::RemoveMarketItem>();
    On<&EntityCollectionSystem::AddOwnedItem>();
    On<&EntityCollectionSystem::CompletePurchase>();
    OnLate<&EntityCollectionSystem::CheckOwners>();  // late, because CurrentUser must know the user first
    On<&EntityCollectionSystem::ChangeCount>();
    On<&EntityCollectionSystem::CompleteOpen>();
    On<&EntityCollectionSystem::RemoveOwnedItem>();
    On<&EntityCollectionSystem::AttachToSlot>();
    On<&EntityCollectionSystem::FillLateSlot>();
    On<&EntityCollectionSystem::DetachFromSlot>();
    On<&EntityCollectionSystem::ApplyConfigPath>();
  }

  /// Fills the model again for each of the components, because they arrive one by one.
  void AddMarketItem(ComponentAddedEvent&, DetailedNode item) { Fill(*item.Entity); }

  template <class Data, auto Link>
  void LinkModuleData(ComponentAddedEvent&, ModuleDataNode<Data>& data) {
    // Link is the member of the model that receives the entity. The lookup gives null when the id
    // already has a model of another class, and the data is then ignored.
    if (auto module = models->Get<UpgradableItemViewModel>(data.Module->Key)) (*module).*Link = data.Entity->Share();
  }

  template <class Data, auto Link>
  void UnlinkModuleData(ComponentRemovedEvent&, ModuleDataNode<Data>& data) {
    auto module = models->Get<UpgradableItemViewModel>(data.Module->Key);
    // Clears the link only if it still points to this entity. If a newer data entity has already
    // taken its place, the late removal of the old one must not wipe it.
    if (module && ((*module).*Link).get() == data.Entity) (*module).*Link = nullptr;
  }

  /// Takes the item out of all collections. The model stays, but no screen can show an item without an entity.
  void RemoveMarketItem(ComponentRemovedEvent&, NodeWith<ItemModelReadyComponent>& item) {
    // The ready marker is set at the end of Fill, so a model is registered for this id.
    const auto model = models->Find(item.Entity->Id());
    // The markers are not consulted to find the right collection; the model is simply taken out of
    // each one.
    for (int set = 0; set < static_cast<int>(ItemSet::Count); ++set) models->Remove(ItemSet(set), model);
    if (auto parent = ParentOf(*model)) std::erase(parent->Children, model);
    for (auto& container : models->ItemSetC()) Cast<ContainerItemViewModel>(*container).DropContent(model);
    ItemWithdrawnEvent withdrawn;
    withdrawn.Item = model;
    ScheduleEventOnNode(withdrawn, item);
  }

  void AddOwnedItem(ComponentAddedEvent&, OwnedNode& item) {
    // If the market item is not there yet, nothing is lost: TakeOwned picks up the owned item when
    // Fill runs for the market item.
    if (!IsOwn(item) || !HasEntity(item.Link->MarketId)) return;
    auto model = AddToCategory(GetEntityById(item.Link->MarketId));
    if (!model) return;
    if (!model->PurchaseCallback) return model->SetOwnedItem(item.Entity->Share());
    // The entity is stored before the delayed event because CompletePurchase looks the model up
    // through ModelOf, which accepts only the entity that the model holds. Without this line the
    // purchase would not complete. If the item is removed in the meantime, ModelOf returns null
    // and the event has no effect.
    model->OwnedItem = item.Entity->Share();
    NewEventOfType<OwnedItemArrivedEvent>().AttachNode(item).ScheduleDelayed(0);
  }
  void CompletePurchase(OwnedItemArrivedEvent&, OwnedNode& item) {
    if (auto model = ModelOf(item)) model->SetOwnedItem(item.Entity->Share());
  }

  /// Takes items of other players out of the models. Until the current user is known, they count as the player's own.
  void CheckOwners(ComponentAddedEvent&, NodeWith<CurrentUserComponent>&) {
    for (const auto& [id, model] : OrderedMap(models->ViewModels)) {
      const ItemHolder* holder = model->OwnedItem ? model->OwnedItem->TryGetComponentOf<ItemHolder>() : nullptr;
      const auto user = CurrentUser::Entity();
      if (!holder || !user || holder->UserId == user->Id()) continue;
      // Must be cleared first, since TakeOwned returns at once for a model that has an owned item.
      // With user 9 known, an item held by user 7 is dropped here, and TakeOwned then looks for
      // one held by user 9.
      model->OwnedItem = nullptr;
      TakeOwned(*model, id);
    }
  }

  void ChangeCount(ItemCountChangedEvent& change, OwnedNode& item) {
    auto model = ModelOf(item);
    // The entity is the same as before; it is set again so that the model takes in the new count.
    // A count of 0 falls through and finishes the opening of a container, while models of other
    // kinds stay as they are.
    if (model && change.Count > 0) return model->SetOwnedItem(item.Entity->Share());
    if (auto container = std::dynamic_pointer_cast<ContainerItemViewModel>(model)) container->CompleteOpen();
  }
  void CompleteOpen(RewardsReceivedEvent&, Node&) {
    // The event is not examined for a container, so the opening is completed on all of them.
    for (auto& container : models->ItemSetC()) Cast<ContainerItemViewModel>(*container).CompleteOpen();
  }

  void RemoveOwnedItem(ComponentRemovedEvent&, OwnedNode& item) {
    auto model = ModelOf(item);
    if (!model) return;
    // The owned item is cleared before CompleteResult, so whatever runs there already sees the
    // item as not owned.
    model->SetOwnedItem(nullptr);
    model->CompleteResult();
  }

  void AttachToSlot(ComponentAddedEvent&, MountedNode& item) { FindSlot(item); }
  // Counterpart of AttachToSlot for the other order of arrival: the item was mounted before its
  // slot entity existed, so the mounted items are searched for this slot.
  void FillLateSlot(ComponentAddedEvent&, NodeWith<SlotComponent>& slot, All<NodeList<MountedNode>> items) {
    for (MountedNode& item : items) {
      if (item.Mounted->SlotId == slot.Entity->Id()) SetSlot(item, slot.Entity->Share());
    }
  }
  void DetachFromSlot(ComponentRemovedEvent&, MountedNode& item) { SetSlot(item, nullptr); }

  void ApplyConfigPath(ComponentAddedEvent&, NodeWith<ConfiguredItemComponent>& item) {
    const auto& config = Internal(*item.Entity).Config();
    const EntityId id = item.Its->MarketId;
    if (!config || !config->HasPath() || !HasEntity(id)) return;
    // Find comes first because it accepts a model of whatever class. A plain ItemViewModel is
    // requested only when the id has no model.
    auto model = models->Find(id);
    (model ? model : models->Get<ItemViewModel>(id))->ConfigPath = config->Path();
  }

 private:
  template <class Data, auto Link>
  void FollowModuleData() {
    // Both handlers get the same Data and Link, so a removal clears the very member that the
    // addition set.
    On<&EntityCollectionSystem::LinkModuleData<Data, Link>>();
    On<&EntityCollectionSystem::UnlinkModuleData<Data, Link>>();
  }

  /// Returns null if the kind of the item is unknown, or if the item has a model of another kind.
  std::shared_ptr<ItemViewModel> AddToCategory(IEntity& market) {
    const ItemKind* kind = ItemKind::Of(market);
    auto model = kind ? kind->ModelOf(*models, market.Id()) : nullptr;
    if (!model || !kind->Set) return model;
    // A paint whose CategoryMarker3 arrives before its LinkRouteBComponent is first taken for a
    // weapon paint. When the second component arrives, Fill runs again and the model has to move,
    // or it would be listed in both collections.
    if (kind->Set == ItemSet::HullPaints) models->Remove(ItemSet::WeaponPaints, model);
    models->Add(*kind->Set, model);
    return model;
  }

  void Fill(IEntity& market) {
    auto model = AddToCategory(market);
    if (!model) {
      // No warning for an unknown kind: that is normal while the markers of the item are still
      // arriving.
      if (ItemKind::Of(market))
        Logger->Warn(FormatText("Item {0} is skipped: its model has another kind", market.Id()));
      return;
    }
    // Set before SetMarketEntity, because ItemCardModel copies IconKey into CardIconKey there.
    model->IconKey = PartOf<ItemIconComponent>(market).Key;
    model->SetMarketEntity(market.Share());
    if (market.HasComponentOf<CategoryMarker6>()) AddToParent(model);
    // This item may be the content that a container was still waiting for.
    CompleteContainers();
    // The steps above are repeated with each new component; those below run once per market item.
    if (market.HasComponentOf<ItemModelReadyComponent>()) return;
    TakeOwned(*model, market.Id());
    market.AddComponentOf<ItemModelReadyComponent>();
  }

  /// Finds owned items that arrived before the market item.
  void TakeOwned(ItemViewModel& model, EntityId market) const {
    if (model.OwnedItem) return;
    for (OwnedNode& item : NodesOfType<OwnedNode>()) {
      if (item.Link->MarketId == market && IsOwn(item)) model.SetOwnedItem(item.Entity->Share());
    }
    for (MountedNode& item : NodesOfType<MountedNode>()) {
      // Ownership is not tested here, because SetSlot does it.
      if (item.Link->MarketId == market) FindSlot(item);
    }
  }

  static bool IsOwn(OwnedNode& item) {
    auto user = CurrentUser::Entity();
    return !user || item.Holder->UserId == user->Id();
  }

  // Null for a model that is not linked, and for one whose parent is not an ItemModelAccessors.
  static std::shared_ptr<ItemModelAccessors> ParentOf(const ItemViewModel& item) {
    auto* linked = dynamic_cast<const LinkedItemViewModel*>(&item);
    return linked ? std::dynamic_pointer_cast<ItemModelAccessors>(linked->Parent()) : nullptr;
  }

  static void AddToParent(const std::shared_ptr<ItemViewModel>& skin) {
    auto parent = ParentOf(*skin);
    // Fill can run several times for the same skin, so the count keeps it from being listed twice.
    if (parent && std::ranges::count(parent->Children, skin) == 0) parent->Children.push_back(skin);
  }

  /// Adds contents that arrived after their container.
  void CompleteContainers() {
    for (auto& item : models->ItemSetC()) {
      auto& container = Cast<ContainerItemViewModel>(*item);
      // Init runs again with the container's own entity to look for the contents once more.
      // Complete containers are skipped.
      if (!container.IsComplete() && container.Market().IsAlive()) container.Init(container.MarketEntity());
    }
  }

  // Returns the model only if it holds exactly this entity. Events on items of other players, or
  // on an entity that the model has since replaced, therefore change nothing.
  std::shared_ptr<ItemViewModel> ModelOf(OwnedNode& item) const {
    auto model = models->Find(item.Link->MarketId);
    return model && model->OwnedItem.get() == item.Entity ? model : nullptr;
  }

  void FindSlot(MountedNode& item) const {
    // If the slot entity does not exist yet, FillLateSlot makes the link later.
    if (HasEntity(item.Mounted->SlotId)) SetSlot(item, GetEntityById(item.Mounted->SlotId).Share());
  }
  void SetSlot(MountedNode& item, std::shared_ptr<IEntity> slot) const {
    // Only upgradable items record a slot; the cast drops other kinds. A null slot detaches the
    // item.
    auto module = std::dynamic_pointer_cast<UpgradableItemViewModel>(models->Find(item.Link->MarketId));
    if (module && IsOwn(item)) module->AttachedObject = std::move(slot);
  }

  const std::shared_ptr<ItemModelProvider> models;
};

void InstallItemModels(IEngineService& engine) {
  // The registry and the system share this one provider, so whoever fetches it from the registry
  // sees the models that the system maintains.
  auto models = std::make_shared<ItemModelProvider>();
  ServiceRegistry::Instance().Register(models);
  engine.RegisterSystem<EntityCollectionSystem>(models);
}
INSTALL("MenuFeaturesInstaller.RegisterSystems", 60, InstallItemModels);

}  // namespace
}  // namespace game
