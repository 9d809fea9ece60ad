/*
 * Keeps the upgrade screen in step with the player's modules and slots by reacting to entity
 * events. A module's view starts on the market's entity and moves to the owned module's entity
 * once the player has one. When a module becomes the chosen one, AnnounceChoice schedules
 * RowSelectedEvent, which leads to the comparison with the chosen slot and to the record of the
 * level that the player has seen. The systems share no fields: they meet through the views, the
 * components on the entities and the scheduled events.
 */
#include <algorithm>

#include "menus/items/item_view_model.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "menus/upgrades/upgrade_costs.h"
#include "menus/upgrades/upgrade_events.h"
#include "platform/machine/preferences.h"
#include "platform/ui/ui.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/control_look.h"
#include "ui/buttons/toggle_events.h"
#include "ui/buttons/toggles.h"
#include "ui/gauges/busy_panel.h"
#include "ui/lists/selection_events.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace game {
namespace {

using ScreenNode = NodeWith<UpgradeScreen>;

struct SlotLockChangedEvent : EcsEvent {};  // to a slot that was locked or unlocked

/// Creates a view for each module while the upgrade screen is visible, and binds each slot to its tab.
class UpgradeProgressViewSystem : public EntityLookup {
 public:
  using ChosenSlot = All<Optional<ChosenSlotNode>>;

  UpgradeProgressViewSystem() {
    On<&UpgradeProgressViewSystem::FillScreen>();
    OnLate<&UpgradeProgressViewSystem::AttachView>();  // late, so that the module has its model
    OnLate<&UpgradeProgressViewSystem::BindLateSlot>();
    On<&UpgradeProgressViewSystem::MoveToOwned>();
    On<&UpgradeProgressViewSystem::RefreshOwned>();
    On<&UpgradeProgressViewSystem::AnnounceChoice>();
    On<&UpgradeProgressViewSystem::FollowLock>();
    On<&UpgradeProgressViewSystem::ShowLock>();
    On<&UpgradeProgressViewSystem::ClearScreen>();
    On<&UpgradeProgressViewSystem::DropView>();
    OnLate<&UpgradeProgressViewSystem::MoveToMarket>();  // late, so that the model is up to date
  }

  void FillScreen(ComponentAddedEvent&, ScreenNode& screen, All<NodeList<MarketModuleNode>> modules) {
    for (const ModuleSlotNode* slot : Modules::Slots())
      BindTab(*screen.Its->SlotAt(slot->Slot->Index), slot->Entity->Share());
    for (MarketModuleNode& module : modules) AddView(*screen.Its, *module.Entity);
  }

  void AttachView(ComponentAddedEvent&, MarketModuleNode& module, All<ScreenNode> screen) {
    AddView(*screen->Its, *module.Entity);
  }

  /// Binds a slot that arrives while the screen is open. The slot is selected if its tab is.
  void BindLateSlot(ComponentAddedEvent&, ModuleSlotNode& slot, All<ScreenNode> screen) {
    // A slot that Modules::Slots() does not list is left out, as it would otherwise take over the
    // tab with the same index.
    const auto own = Modules::Slots();
    if (std::ranges::count(own, slot.Entity, &ModuleSlotNode::Entity) == 0) return;
    GameObject& tab = *screen->Its->SlotAt(slot.Slot->Index);
    BindTab(tab, slot.Entity->Share());
    tab.GetComponent<ToggleRelay>()->Apply();
  }

  void MoveToOwned(OwnerMatchEvent&, OwnedModuleNode& owned, ChosenSlot slot) {
    if (!HasEntity(owned.Link->MarketId)) return;
    auto* view = GetEntityById(owned.Link->MarketId).TryGetComponentOf<UpgradeProgressView>();
    if (!view) return;
    Move(*view, *owned.Entity);
    // Move took ToggleOnComponent off the market's entity, so a toggle that is still on has to be
    // applied again for the owned one.
    SyncToggle(*view, slot);
  }

  void RefreshOwned(ItemLevelChangedEvent&, ShownModuleNode& owned, ChosenSlot slot) {
    FillOwned(*owned.View);
    SyncToggle(*owned.View, slot);
  }

  void AnnounceChoice(ComponentAddedEvent&, ChosenModuleNode& module) {
    ScheduleEventOfTypeOnNode<RowSelectedEvent>(module);
  }

  /// Updates the screen in the next frame, because a removed lock still exists during its event.
  void FollowLock(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, NodeWith<SlotLockComponent>& slot,
                  All<ScreenNode>) {
    NewEventOfType<SlotLockChangedEvent>().AttachNode(slot).ScheduleDelayed(0);
  }
  void ShowLock(SlotLockChangedEvent&, Node& slot, All<ScreenNode> screen) {
    for (const Ref<GameObject>& tab : screen->Its->Tabs) {
      if (tab && tab->GetComponent<ToggleRelay>()->Model.get() == slot.Entity) MarkLocked(*tab, slot.Entity);
    }
  }

  void ClearScreen(ComponentRemovedEvent&, ScreenNode& screen, All<NodeList<ChosenSlotNode>> slots) {
    screen.Its->ClearSlots();
    if (screen.Its->NameText) {  // hides the details, because the module may not exist next time
      screen.Its->ShowDetails(false);
      screen.Its->CaptionText->SetContent("");
    }
    // Taken off here directly, because the tabs lose their slots below before they are turned off,
    // and the relays then have no entity to update.
    for (ChosenSlotNode& slot : slots) slot.Entity->RemoveComponentIfPresent<ToggleOnComponent>();
    for (const Ref<GameObject>& tab : screen.Its->Tabs) {
      if (!tab) continue;
      BindTab(*tab, nullptr);
      tab->GetComponent<BusyPanel>()->Caption->SetContent("");
      tab->GetComponent<ToggleRelay>()->TurnOff();  // otherwise two tabs are on when the screen appears again
    }
  }

  void DropView(ItemWithdrawnEvent& withdrawn, Node&, All<ScreenNode> screen) {
    for (auto& view : screen->Its->GetComponentsInChildren<UpgradeProgressView>(true)) {
      if (!view->Entity ||
          (view->Entity != withdrawn.Item->MarketEntity() && view->Entity != withdrawn.Item->OwnedItem))
        continue;
      if (view->Relay()->Toggle()->IsOn()) screen->Its->ShowDetails(false);
      Discard(*view);
    }
  }
  /// Shows the market's module in place of a module that the player no longer owns.
  void MoveToMarket(ComponentRemovedEvent&, OwnedModuleNode& owned, All<ScreenNode> screen) {
    auto* view = owned.Entity->TryGetComponentOf<UpgradeProgressView>();
    if (!view) return;
    // Has to be read before Discard, which gives up this view together with its toggle.
    const bool isChosen = view->Relay()->Toggle()->IsOn();
    Discard(*view);
    if (!HasEntity(owned.Link->MarketId)) return;
    // AddView moves the view to the model's OwnedItem if there is one, so the model must already
    // have dropped the lost module; otherwise the view would go back to it.
    const Ref<UpgradeProgressView> next = AddView(*screen->Its, GetEntityById(owned.Link->MarketId));
    if (isChosen) next->Relay()->Toggle()->SetIsOn(true);  // the module was selected, and stays selected
  }

 private:
  static void Discard(UpgradeProgressView& view) {
    view.LeaveEntity();
    SceneObjectUtil::Discard(view.GetGameObject());
  }

  // A null slot unbinds the tab: the relay and the tooltip lose their entity and the tab looks
  // unlocked.
  static void BindTab(GameObject& tab, const std::shared_ptr<IEntity>& slot) {
    tab.GetComponent<ToggleRelay>()->Model = slot;
    tab.GetComponent<TooltipTriggerData>()->Entity = slot;
    MarkLocked(tab, slot.get());
  }
  static void MarkLocked(GameObject& tab, const IEntity* slot) {
    tab.GetComponent<ControlLook>()->IsLocked = slot && slot->HasComponentOf<SlotLockComponent>();
  }

  // Fills the view with the market's values first and lets Move replace the level, the maximum and
  // the points if the player owns the module.
  static Ref<UpgradeProgressView> AddView(UpgradeScreen& screen, IEntity& market) {
    const Ref<UpgradeProgressView> view = screen.AttachItemView(market);
    const UpgradableItem model = Modules::ModelOf(market);
    FillMarketView(*view, *model);
    if (model->OwnedItem) Move(*view, *model->OwnedItem);
    return view;
  }

  static void FillMarketView(UpgradeProgressView& view, const UpgradableItemViewModel& model) {
    view.SetName(model.Name());
    view.SideCode = model.KindCode();
    view.SetIcon(model.LinkedName());
    // The level comes before the maximum and the points, because SetProgress picks the caption by
    // the level. With -1 the view shows the number 0, and 50 of 50 points give the caption for a
    // module that can be obtained.
    view.SetLevel(-1);
    view.SetItemName(model.Name());
    view.SetMaximum(model.UpgradeComponentObject().Points);
    view.SetProgress(static_cast<std::int32_t>(model.ProgressPoints()));
    view.SetOwnedState(view.GroupCode == 0);
  }

  // Makes the view a component of the owned module. Both LeaveEntity calls come before
  // AddComponent, so neither the view nor the module is bound twice; FillOwned comes last, because
  // it reads the entity that OnAttach has put into the view.
  static void Move(UpgradeProgressView& view, IEntity& owned) {
    view.LeaveEntity();
    if (auto* old = owned.TryGetComponentOf<UpgradeProgressView>()) old->LeaveEntity();
    owned.AddComponent(Ref<UpgradeProgressView>(&view));
    FillOwned(view);
  }

  static void FillOwned(UpgradeProgressView& view) {
    const UpgradableItem model = Modules::ModelOf(*view.Entity);
    // The model counts levels from 0 and the view from 1, so level 0 is shown as 1 and -1 stays
    // free for a module that is not owned.
    view.SetLevel(static_cast<std::int32_t>(model->Level()) + 1);
    view.SetMaximum(model->NextLevelValueA());
    view.SetProgress(static_cast<std::int32_t>(model->ProgressPoints()));
  }

  // Brings the toggle and the entity into agreement after a change. A toggle that is on is applied
  // again to the view's present entity; one that is off is turned on if the module is in the
  // chosen slot.
  static void SyncToggle(UpgradeProgressView& view, ChosenSlot slot) {
    if (view.Relay()->Toggle()->IsOn()) {
      view.Relay()->Apply();
    } else if (slot && Modules::In(*slot->Entity) == view.Entity.get()) {
      view.Relay()->Toggle()->SetIsOn(true);
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeProgressViewSystem);

/// Shows whether the selected module fits into the selected slot, and what its next level costs.
class UpgradeSlotCompareSystem : public EntityLookup {
 public:
  UpgradeSlotCompareSystem() {
    OnLate<&UpgradeSlotCompareSystem::CompareChosen>();
    On<&UpgradeSlotCompareSystem::Compare>();
    OnLate<&UpgradeSlotCompareSystem::ShowMountCaption>();
  }

  void CompareChosen(AnyOf<When<RowSelectedEvent, ShownModuleNode>, When<ComponentAddedEvent, ChosenSlotNode>>,
                     All<ScreenNode> screen, All<WalletNode> wallet) {
    ShowComparison(*screen->Its, *wallet);
  }
  void Compare(AnyOf<UpgradeForwardedEvent, SlotLockChangedEvent>, Node&, All<ScreenNode> screen,
               All<WalletNode> wallet) {
    ShowComparison(*screen->Its, *wallet);
  }

  void ShowMountCaption(ComponentRemovedEvent&, MountedModuleNode& module, All<ChosenSlotNode> slot,
                        All<ScreenNode> screen) {
    // The component still exists during its removal event, so false is passed here directly
    // instead of asking Modules::In. Slots other than the chosen one are ignored, as the button
    // describes the chosen slot.
    if (module.Mounted->SlotId == slot->Entity->Id()) screen->Its->MountButton->SetLevel(slot->Slot->Index, false);
  }

 private:
  static void ShowComparison(const UpgradeScreen& screen, WalletNode& wallet) {
    ChosenSlotNode* slot = NodesOfType<ChosenSlotNode>().First();
    ChosenModuleNode* module = NodesOfType<ChosenModuleNode>().First();
    // Both must be chosen; until then the button and the cost lines keep what they last showed.
    if (!slot || !module) return;
    const UpgradeProgressView& view = *module->View;
    LevelCaptionView& caption = *screen.MountButton;
    caption.SetLevel(slot->Slot->Index, Modules::In(*slot->Entity) == module->Entity);
    // The button needs an owned module of the slot's kind and grade, and an unlocked slot. A
    // weapon with SideCode 1 and a slot of kind 0, for instance, leave it disabled even if the
    // grades match.
    caption.SetEnabled(view.Level() != -1 && slot->Kind->Kind == view.SideCode && slot->Grade() == view.GroupCode &&
                       !slot->Entity->HasComponentOf<SlotLockComponent>());
    const UpgradableItem model = Modules::ModelOf(*module->Entity);
    const UpgradeRequirement requirement{view.Level(),
                                         view.Progress(),
                                         view.Maximum(),
                                         model->NextLevelValueB(),
                                         model->NextLevelValueC(),
                                         Fitted(wallet.Primary->Amount),
                                         Fitted(wallet.Secondary->Amount)};
    for (const auto& line : screen.GetComponentsInChildren<CostAmountView>(true)) {
      line->Module = model->OwnedItem;
      line->SetRequirement(requirement);
    }
  }

  // Limits a balance to the 32 bits that UpgradeRequirement gets: 3,000,000,000 becomes
  // 2,147,483,647, where a plain cast would give a negative number.
  static std::int32_t Fitted(std::int64_t balance) {
    return static_cast<std::int32_t>(std::min<std::int64_t>(balance, INT32_MAX));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSlotCompareSystem);

/// Shows a notice if a module can be obtained or upgraded. The notice disappears when the player selects the module.
class UpgradeNoticeSystem : public EntityLookup {
 public:
  static constexpr std::string_view SeenLevelKeyPrefix = "upgrades.seenLevel.";
  // Less than the lowest model level, 0, so a module seen before it was owned counts as unseen
  // once it is owned: -1 >= 0 is false.
  static constexpr int NotOwned = -1;
  using TabNode = NodeWith<TwoModeCaption>;

  UpgradeNoticeSystem() {
    On<&UpgradeNoticeSystem::RecordSeen>();
    On<&UpgradeNoticeSystem::UpdateNotice>();
    OnLate<&UpgradeNoticeSystem::UpdateNoticeOfSeen>();  // late, after `RecordSeen`
  }

  void RecordSeen(RowSelectedEvent&, ShownModuleNode& module) {
    const UpgradableItem model = Modules::ModelOf(*module.Entity);
    // The key uses the market's id, which stays the same when the player obtains the module, so
    // ModeFor finds the entry in both states.
    PlayerPrefs::SetInt(SeenKey(model->Market().Id()), model->OwnedItem ? static_cast<int>(model->Level()) : NotOwned);
  }

  void UpdateNotice(
      AnyOf<When<ComponentAddedEvent, TabNode>, When<ItemLevelChangedEvent, Node>, When<LobbyReadyEvent, Node>>,
      All<NodeList<TabNode>> tabs, All<NodeList<MarketModuleNode>> modules) {
    ShowModes(tabs, modules);
  }
  void UpdateNoticeOfSeen(RowSelectedEvent&, ShownModuleNode&, All<NodeList<TabNode>> tabs,
                          All<NodeList<MarketModuleNode>> modules) {
    ShowModes(tabs, modules);
  }

 private:
  static void ShowModes(const NodeList<TabNode>& tabs, const NodeList<MarketModuleNode>& modules) {
    for (TabNode& tab : tabs) tab.Its->SetMode(ModeFor(tab.Its->Group, modules));
  }
  static std::string SeenKey(EntityId id) { return FormatText("{0}{1}", SeenLevelKeyPrefix, id); }
  static bool IsSeen(EntityId id, std::int64_t level) {
    // HasKey comes first, so that the default value of a missing entry is not taken for a level
    // that was seen.
    return PlayerPrefs::HasKey(SeenKey(id)) && PlayerPrefs::GetInt(SeenKey(id)) >= level;
  }

  // Picks one mode for all modules of a kind. A module that can be obtained ends the search at
  // once, while one that can be upgraded is just remembered, since a later module may still be
  // obtainable.
  static int ModeFor(std::uint8_t kind, const NodeList<MarketModuleNode>& modules) {
    int mode = TwoModeCaption::Hidden;
    for (MarketModuleNode& module : modules) {
      const UpgradableItem model = Modules::ModelOf(*module.Entity);
      const EntityId id = module.Entity->Id();
      if (module.Kind->Kind != kind || model->ProgressPoints() == 0) continue;
      if (!model->OwnedItem && model->HasReachedFirstThreshold() && !IsSeen(id, NotOwned))
        return TwoModeCaption::CanObtain;
      // Seen at level 2 hides the notice for level 2; at level 3 the check 2 >= 3 fails and the
      // notice returns if an upgrade is possible.
      if (model->OwnedItem && model->CanUpgrade() && !IsSeen(id, model->Level())) mode = TwoModeCaption::CanUpgrade;
    }
    return mode;
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeNoticeSystem);

}  // namespace
}  // namespace game
