/*
 * Connects the upgrade window with the player's modules, vehicles and wallet. When the window's
 * node appears, handlers give it the slot records, the wallet, the level table, the headers and
 * the vehicle rows. Later changes either rebuild the rows or headers at once, or set `Dirty` to
 * have the panel refreshed. In the other direction, the player's actions are checked against the
 * wallet or the selected item and become request events, a dialog or a jump to another screen.
 * Slot moves arrive through a listener that lives as long as the window's node.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "framework/needs/log.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_owner_list.h"
#include "menus/items/item_view_model.h"
#include "menus/items/pending_purchase.h"
#include "menus/navigation/link_kind.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "model/items/item_events.h"
#include "platform/ui/ui.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/popups/popup_events.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

/// Fills the upgrade window, and sends the player's actions to the server.
class UpgradeWindowSystem : public EntityLookup {
 public:
  using WindowNode = NodeWith<UpgradeDetailsPanel>;
  using Dialog = All<NodeWith<UpgradeDialogHolder>>;
  struct OwnerEntryNode : NodeWith<OwnerEntryComponent> {
    Has<ItemHolder> Holder;
  };
  // The extra marker makes this node appear when a vehicle becomes the mounted one, and that is
  // what starts `FollowDriven`.
  struct DrivenOwnerNode : OwnerEntryNode {
    Has<FlaggedMarker> Driven;
  };

  UpgradeWindowSystem() {
    On<&UpgradeWindowSystem::OpenWindow>();
    On<&UpgradeWindowSystem::CloseForLink>();
    On<&UpgradeWindowSystem::FillWindow>();
    On<&UpgradeWindowSystem::SetLevelTable>();
    On<&UpgradeWindowSystem::FillOwnerRows>();
    On<&UpgradeWindowSystem::FollowOwners>();
    OnLate<&UpgradeWindowSystem::FollowDriven>();  // late, after `FollowOwners`, which can run for the same entity
    On<&UpgradeWindowSystem::FollowLock>();
    On<&UpgradeWindowSystem::SignalOpened>();
    On<&UpgradeWindowSystem::ReleaseWindow>();
    // Late, so that for a new window the handlers registered with `On`, such as `FillWindow`, have
    // run before the headers are written.
    OnLate<&UpgradeWindowSystem::FillHeaders>();
    On<&UpgradeWindowSystem::RefreshWindow>();
    On<&UpgradeWindowSystem::RefreshForLost>();
    On<&UpgradeWindowSystem::UpgradePrimary>();
    On<&UpgradeWindowSystem::UpgradeSecondary>();
    On<&UpgradeWindowSystem::ShowSecondaryDialog>();
    On<&UpgradeWindowSystem::RequestMarketItem>();
    On<&UpgradeWindowSystem::CloseAndGoToNext>();
    On<&UpgradeWindowSystem::DropItem>();
    On<&UpgradeWindowSystem::BlockWhileDragging>();
  }

  // `FillWindow` copies the slots that exist when the window's node appears, so any count other
  // than `SlotCount` is refused here and only logged.
  void OpenWindow(UpgradeWindowOpenEvent& event, Node&, All<NodeWith<UpgradeWindowHolder>> holder, All<WalletNode>) {
    const auto slots = Modules::Slots().size();
    if (slots == Modules::SlotCount) return holder->Its->Window->Open(event.FirstTab);
    Logger->Warn(FormatText("The upgrade window stays closed: the vehicle has {0} slots", slots));
  }

  /// Closes the window if a link opens another screen, because the window would hide that screen.
  void CloseForLink(OpenLinkEvent& link, Node&, All<NodeWith<UpgradeWindowHolder>> holder) {
    UpgradeDetailsPanel& window = *holder->Its->Window;
    // A link without a kind, or one to a module, leaves the window open.
    const bool leadsAway = link.Kind && link.Kind->Number != LinkKind::Module;
    if (leadsAway && window.GetGameObject()->ActiveInHierarchy()) window.Close();
  }

  void FillWindow(ComponentAddedEvent&, WindowNode& node, All<WalletNode> wallet) {
    const Ref<UpgradeDetailsPanel> window(&*node.Its);
    std::vector<IEntity*> records;
    for (const ModuleSlotNode* slot : Modules::Slots()) records.push_back(slot->Entity);
    window->SetSlotRecords(records);
    window->SetWalletNode(*wallet->Entity);
    window->Dirty = true;
    // The token is the only handle for removing this lambda, which captures `this`. There is one
    // field for it, so the code counts on one window at a time.
    movedToken = window->DropController->Moved.AddListener(
        [this](const SlotMove& move, const SlotMove& displaced) { OnSlotsMoved(move, displaced); });
    for (const auto& balance : {window->PrimaryBalance, window->SecondaryBalance}) {
      balance->GetComponent<Button>()->OnClick.AddListener(window, &UpgradeDetailsPanel::Close);
    }
  }

  // Undoes the subscriptions of `FillWindow`. Both functions must go through the same two balances
  // with the same method, or a button would keep its listener.
  void ReleaseWindow(ComponentRemovedEvent&, WindowNode& node) {
    const Ref<UpgradeDetailsPanel> window(&*node.Its);
    if (!window) return;  // the scene was closed
    window->DropController->Moved.RemoveListener(movedToken);
    for (const auto& balance : {window->PrimaryBalance, window->SecondaryBalance}) {
      balance->GetComponent<Button>()->OnClick.RemoveListener(window, &UpgradeDetailsPanel::Close);
    }
  }

  void SetLevelTable(ComponentAddedEvent&, WindowNode& window, All<NodeWith<SlotLevelTable>> table) {
    window.Its->LevelTable = table->Entity->ShareComponentOf<SlotLevelTable>();
  }

  // Runs for a new window and also for newly mounted or newly ready items, so headers that had no
  // model at first are filled later. The assignments inside the calls also store the models in the
  // panel: carrier 1 is the weapon for `TripleA`, carrier 0 the hull for `TripleB`.
  void FillHeaders(ComponentAddedEvent&, AnyOf<WindowNode, MountedItemNode, NodeWith<ItemModelReadyComponent>>) {
    for (WindowNode& window : NodesOfType<WindowNode>()) {
      FillHeader(*window.Its, *window.Its->TripleA, window.Its->WeaponModel = Modules::CarrierOf(1));
      FillHeader(*window.Its, *window.Its->TripleB, window.Its->HullModel = Modules::CarrierOf(0));
    }
  }

  void FillOwnerRows(ComponentAddedEvent&, WindowNode& window) { FillOwners(*window.Its); }
  /// Lists the vehicles again. A removed vehicle still has its node, so it is left out.
  void FollowOwners(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, OwnerEntryNode& entry,
                    All<WindowNode> window) {
    FillOwners(*window->Its, change.Is<ComponentRemovedEvent>() ? entry.Entity : nullptr);
  }
  /// Lists the vehicles again. The previous vehicle may still be marked as mounted.
  void FollowDriven(ComponentAddedEvent&, DrivenOwnerNode& driven, All<WindowNode> window) {
    FillOwners(*window->Its, nullptr, driven.Entity);
  }
  void FollowLock(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, NodeWith<SlotLockComponent>&,
                  All<WindowNode> window) {
    window->Its->Dirty = true;
  }

  void SignalOpened(ComponentAddedEvent&, WindowNode&, All<WalletNode> user) {
    ScheduleEventOfTypeOnNode<UpgradeNodeSignalEvent>(*user);
  }

  /// Refreshes the window in the next frame, because a module that is being removed is still in its slot.
  void RefreshWindow(AnyOf<UpgradeForwardedEvent, OwnerMatchEvent>, Node&, All<WindowNode> window,
                     All<WalletNode> wallet) {
    window->Its->SetWalletNode(*wallet->Entity);
    window->Its->Dirty = true;
  }

  // Stops a drag of the module that is going away, matched by its market id. Modules of other
  // players cancel nothing, but the window is still marked for a refresh.
  void RefreshForLost(ComponentRemovedEvent&, OwnedModuleNode& module, All<WindowNode> window) {
    if (Modules::BelongsToPlayer(*module.Entity)) window->Its->DropController->CancelDragOf(module.Link->MarketId);
    window->Its->Dirty = true;
  }
  void DropItem(ItemWithdrawnEvent& withdrawn, Node&, All<NodeList<NodeWith<UpgradeWindowHolder>>> holders) {
    for (auto& holder : holders) holder.Its->Window->RemoveWithdrawn(*withdrawn.Item);
  }

  // Uses `|=` so that a block set by another handler of the same query survives when nothing is
  // being dragged.
  void BlockWhileDragging(PointerBlockQuery& pointer, Node&) {
    pointer.Blocked |= static_cast<bool>(*DragItem::Source);
  }

  // With a price of 300, a balance of 300 is enough. The request is sent only if `Begin` returns
  // true, so a refused start sends nothing. A smaller balance closes the window and leads to the
  // exchange.
  void UpgradePrimary(UpgradeWindowUpgradePrimaryEvent&, WindowNode& window, All<WalletNode> wallet) {
    const UpgradableItemViewModel& item = CurrentItem(window);
    if (wallet->Primary->Amount >= item.NextLevelValueB()) {
      if (LevelRequestComponent::Begin(item.Owned())) ScheduleEventOfType<UpgradePrimaryRequestEvent>(item.Owned());
      return;
    }
    window.Its->Close();
    UpgradeSources::GoToExchange();
  }

  // Sends no payment itself. With enough balance it raises the event that `ShowSecondaryDialog`
  // answers; otherwise it closes the window and reports the shortfall on the wallet's node.
  void UpgradeSecondary(UpgradeWindowUpgradeSecondaryEvent&, WindowNode& window, All<WalletNode> wallet) {
    if (wallet->Secondary->Amount >= CurrentItem(window).NextLevelValueC())
      return ScheduleEventOfTypeOnNode<UpgradeWindowShowSecondaryDialogEvent>(window);
    window.Its->Close();
    ScheduleEventOfTypeOnNode<SecondaryShortfallEvent>(*wallet);
  }

  // Checks the selection again and quietly does nothing if there is no owned, upgradable item,
  // whereas `CurrentItem` would throw.
  void ShowSecondaryDialog(UpgradeWindowShowSecondaryDialogEvent&, WindowNode& window, Dialog dialog) {
    const UpgradableItem& item = window.Its->CurrentItem;
    if (item && item->OwnedItem && item->CanUpgrade())
      dialog->Its->Ask(item, UpgradeDialogHolder::Action::PaySecondary);
  }

  void RequestMarketItem(UpgradeWindowRequestMarketItemEvent&, WindowNode& window, All<WalletNode> user) {
    PendingPurchaseComponent::Begin(CurrentItem(window).Market());
    NewEventOfType<MarketItemRequestEvent>().Attach(CurrentItem(window).Market()).AttachNode(*user).Schedule();
  }

  void CloseAndGoToNext(PopupClosedEvent&, WindowNode& window) {
    window.Its->Close();
    const UpgradableItemViewModel& item = CurrentItem(window);
    // An item without a linked name entity passes 0 as the id.
    UpgradeSources::GoToBestFor(item.SlotIndex(), item.LinkedNameEntity ? item.LinkedNameEntity->Id() : 0);
  }

 private:
  // For handlers that make sense only with a selected module: an empty selection throws instead of
  // returning null.
  static const UpgradableItemViewModel& CurrentItem(WindowNode& window) {
    if (!window.Its->CurrentItem) ThrowNullReference("selected module");
    return *window.Its->CurrentItem;
  }

  // Rebuilds the whole list from the vehicle nodes. `leaving` names a vehicle to omit, and
  // `driven` overrides the mounted marks; with both null, the entities alone decide. Vehicles
  // whose two items are not known yet are skipped, so the list can be shorter than the number of
  // vehicles.
  static void FillOwners(UpgradeDetailsPanel& window, const IEntity* leaving = nullptr,
                         const IEntity* driven = nullptr) {
    std::vector<HolderEntry> rows;
    for (OwnerEntryNode& entry : NodesOfType<OwnerEntryNode>()) {
      if (entry.Entity == leaving || !HasEntity(entry.Its->FirstId) || !HasEntity(entry.Its->SecondId)) continue;
      const auto first = Modules::ItemModels->GetOrCreateFor(GetEntityById(entry.Its->FirstId));
      const auto second = Modules::ItemModels->GetOrCreateFor(GetEntityById(entry.Its->SecondId));
      if (!first || !second) continue;  // the market's items have not arrived yet
      // If the player changes from vehicle 1 to vehicle 2 while both carry the marker, passing
      // vehicle 2 as `driven` flags only its row.
      const bool isDriven = driven ? entry.Entity == driven : entry.Entity->HasComponentOf<FlaggedMarker>();
      rows.push_back({entry.Its->Name, isDriven, first->Name(), second->Name(), LevelOf(*first), LevelOf(*second),
                      entry.Entity->Share()});
    }
    window.RebuildOwners(rows);
  }

  // An item that is not owned, or has no level component, counts as level 0.
  static std::int32_t LevelOf(const ItemViewModel& item) {
    auto* level = item.OwnedItem ? item.OwnedItem->TryGetComponentOf<LevelComponent>() : nullptr;
    return level ? level->Level : 0;
  }

  // Sets `Dirty` before the null check, so a missing model still causes a refresh, while the icon,
  // name and caption keep their previous values.
  static void FillHeader(UpgradeDetailsPanel& window, WindowTriple& triple,
                         const std::shared_ptr<ItemModelAccessors>& model) {
    window.Dirty = true;
    if (!model) return;
    triple.HeaderIcon->SetKey(model->IconKey);
    triple.NameText->SetContent(model->Name());
    triple.SetCaption(FormatText("{0} {1}", window.CaptionC.Text(), LevelOf(*model)));
  }

  // Reports both unmounts before both mounts, so that neither module is mounted into a slot still
  // reported as occupied. Swapping module 1 in slot A with module 2 in slot B gives: unmount 1
  // from A, unmount 2 from B, mount 1 to B, mount 2 to A.
  void OnSlotsMoved(const SlotMove& move, const SlotMove& displaced) {
    for (const SlotMove& each : {move, displaced}) Report<SlotUnmountEvent>(each.Item, each.From);
    for (const SlotMove& each : {move, displaced}) Report<SlotMountEvent>(each.Item, each.To);
  }

  // Skips a missing item or place, and a place without an `UpgradeSlot`. A module dragged from
  // such a place into a slot therefore yields a mount and no unmount, and a move to an empty slot
  // reports nothing for the displaced side.
  template <class E>
  void Report(const Ref<DragItem>& item, const Ref<DropSlot>& place) {
    const Ref<UpgradeSlot> slot = item && place ? place->GetComponent<UpgradeSlot>() : nullptr;
    if (!slot) return;
    IEntity& module = item->GetComponent<ItemSlotView>()->Model->Owned();
    // Applies to mounting only; a module without this component can still be unmounted.
    if (std::is_same_v<E, SlotMountEvent> && !module.HasComponentOf<ItemLevelComponent>()) return;
    NewEventOfType<E>().Attach(module).Attach(slot->SlotEntity).Schedule();
  }

  int movedToken = 0;
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeWindowSystem);

}  // namespace

REGISTER(OwnerEntryComponent);
REGISTER(OwnerRowClickedEvent);
REGISTER(UpgradeNodeSignalEvent);

}  // namespace game
