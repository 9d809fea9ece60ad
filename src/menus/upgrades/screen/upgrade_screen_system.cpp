/*
 * Connects the upgrade screen with the entities of slots, modules and the wallet. Choosing a slot
 * selects a module view, and the event for a selected module fills the details. The buttons for
 * buying only open a dialog, and Confirm checks the situation again before it sends a request.
 * Mounting and removing go out at once and leave a mark on the slot until the module changes or
 * the time for an answer is over.
 */
#include "framework/nodes/part_of.h"
#include "menus/items/pending_purchase.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/upgrade_purchase.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "ui/buttons/toggle_events.h"
#include "ui/input/answer_wait.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/popups/popup_events.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace game {
namespace {

/// To a slot, when the server has had enough time to answer a request to mount or remove a module.
struct MountOverdueEvent : EcsEvent {
  std::weak_ptr<MarkedComponent> Mark;  // the slot got this component with the request
};

/// Shows the selected module on the upgrade screen, and handles the screen's buttons.
class UpgradeScreenSystem : public EntityLookup {
 public:
  using Action = UpgradeConfirmationComponent::Action;
  using ScreenNode = NodeWith<UpgradeScreen>;
  using Dialog = All<NodeWith<UpgradeDialogHolder>>;
  using Chosen = All<ChosenModuleNode>;

  UpgradeScreenSystem() {
    On<&UpgradeScreenSystem::ShowItem>();
    OnLate<&UpgradeScreenSystem::FollowMounted>();  // late, so that the models are up to date
    On<&UpgradeScreenSystem::SelectInScreen>();
    On<&UpgradeScreenSystem::SendPair>();
    On<&UpgradeScreenSystem::GiveUp>();
    On<&UpgradeScreenSystem::EndWait>();
    On<&UpgradeScreenSystem::UpgradePrimary>();
    On<&UpgradeScreenSystem::UpgradeSecondary>();
    On<&UpgradeScreenSystem::Unlock>();
    On<&UpgradeScreenSystem::Confirm>();
    OnLate<&UpgradeScreenSystem::ShowStatTooltip>();  // late, to replace the tooltip that shows the name
    On<&UpgradeScreenSystem::ShowTooltip>();
  }

  void ShowItem(RowSelectedEvent&, ShownModuleNode& module, All<ScreenNode> screenNode) {
    UpgradeScreen& screen = *screenNode->Its;
    const UpgradableItem item = Modules::ModelOf(*module.Entity);
    const UpgradeTooltipContent content = ContentOf(*item);
    // This may switch to another tab, so that the chosen slot suits the kind of the module on
    // display.
    ChooseTabFor(*item, screen);
    screen.ShowDetails(true);
    screen.NameText->SetContent(content.Name);
    screen.SecondText->SetContent(content.Description);
    const std::string& note = PartOf<ItemTextComponent>(item->Market()).Note;
    // A note of the market item takes precedence over the general text for hulls or weapons.
    screen.ThirdText->SetContent(!note.empty() ? note : (item->KindCode() == 0 ? screen.TextA : screen.TextB).Text());
    screen.SetIcon(item->LinkedName());
    screen.UnlockButton->SetActive(!item->OwnedItem);
    screen.UnlockButton->GetComponent<PurchaseLock>()->Subject = item->MarketEntity();
    // Level -1 comes from ContentOf and means that the module is not owned. At the highest level
    // there is nothing to compare either.
    const bool hasNext = content.Level != -1 && content.Level != content.LevelCount;
    // Levels are stored from 0 but shown from 1. Stored level 0 appears as 1 and 2; with a level
    // count of 10, stored level 9 appears as 10 and 11, and level 10 hides both labels.
    screen.SetCurrentLevel(hasNext ? content.Level + 1 : -1);
    screen.SetNextLevel(hasNext ? content.Level + 2 : -1);

    screen.StatBars->Clear();
    StatPreviewRequest summary;
    // The handlers of this event write the values into `summary`. They are read directly
    // afterwards, so the event must be handled before this call returns.
    ScheduleEventOnNode(summary, module);
    if (!item->OwnedItem) summary.Next = summary.Current;  // a module that is not owned has no next level
    screen.StatBars->ShowPair(summary.Caption, summary.Suffix, summary.CurrentText, summary.NextText, summary.Minimum,
                              summary.Maximum, summary.Current, summary.Next);
    screen.StatBars->ShowStats(content.Stats, content.Level, content.LevelCount);
  }

  /// Shows the selected module again, because its first stat depends on the mounted hull or weapon.
  void FollowMounted(ComponentAddedEvent&, MountedItemNode&, Chosen module) {
    ScheduleEventOfTypeOnNode<RowSelectedEvent>(*module);
  }

  void SelectInScreen(ComponentAddedEvent&, ChosenSlotNode& slot, All<ScreenNode> screen) {
    IEntity* module = Modules::In(*slot.Entity);
    // The views belong to market entities, so the mounted module is looked up by its market id. An
    // empty slot passes 0, which selects the first view of the slot's grade unless one is already
    // selected.
    screen->Its->SelectView(module ? PartOf<ItemLinkComponent>(*module).MarketId : 0, slot.Grade());
    screen->Its->SetCaption(slot.Grade() == 0);
    ScheduleEventOfTypeOnNode<RowSelectedEvent>(slot);
  }

  void SendPair(UpgradeScreenSendPairEvent&, ScreenNode& screen, All<ChosenSlotNode> slot, Chosen module) {
    auto request =
        screen.Its->MountButton->ShowsFirst ? NewEventOfType<SlotMountEvent>() : NewEventOfType<SlotUnmountEvent>();
    // Each request gets a mark of its own, and its address later tells GiveUp which request has
    // run out of time.
    const auto mark = std::make_shared<MarkedComponent>();
    // A mark from an earlier request may still be there; it is replaced, which makes that
    // request's overdue event harmless.
    slot->Entity->RemoveComponentIfPresent<MarkedComponent>();
    slot->Entity->AddComponent(mark);
    auto overdue = std::make_shared<MountOverdueEvent>();
    overdue->Mark = mark;
    // The button that has sent the request is enabled again after the same time.
    NewEvent(overdue).AttachNode(*slot).ScheduleDelayed(AnswerWait::Ordinary);
    // The request goes out last, so the mark is already on the slot when EndWait sees the answer.
    request.AttachNode(*module).AttachNode(*slot).Schedule();
  }
  void GiveUp(MountOverdueEvent& event, NodeWith<MarkedComponent>& slot) {
    // Only the mark of the same request is removed. If a second request has replaced the mark, the
    // first event finds either null or another address and leaves the new wait alone.
    if (event.Mark.lock().get() == &*slot.Its) slot.Entity->RemoveComponentOf<MarkedComponent>();
  }
  /// Ends the slot's wait when the server has mounted or removed the module.
  void EndWait(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, MountedModuleNode& module) {
    // The slot entity may be gone already. The mark may also be missing, for example after GiveUp
    // has removed it.
    if (HasEntity(module.Mounted->SlotId))
      GetEntityById(module.Mounted->SlotId).RemoveComponentIfPresent<MarkedComponent>();
  }

  // Unlike in the upgrade window, the balance must be greater than the price.
  void UpgradePrimary(UpgradeScreenUpgradePrimaryEvent&, ScreenNode&, Chosen module, All<WalletNode> wallet,
                      Dialog dialog) {
    // A click does nothing while the module's points are incomplete or an earlier level request is
    // still awaited.
    if (!module->View->IsFull() || LevelRequestComponent::IsAwaited(*module->Entity)) return;
    const UpgradableItem item = Modules::ModelOf(*module->Entity);
    // With a price of 100, a balance of 101 opens the dialog, but a balance of exactly 100 leads
    // to the exchange.
    if (item->NextLevelValueB() < wallet->Primary->Amount) return dialog->Its->Ask(item, Action::PayPrimary);
    UpgradeSources::GoToExchange();
  }

  void UpgradeSecondary(UpgradeScreenUpgradeSecondaryEvent&, ScreenNode&, Chosen module, All<WalletNode> wallet,
                        Dialog dialog) {
    const UpgradableItem item = Modules::ModelOf(*module->Entity);
    // This comes before the check for an awaited request: while points are missing, the button
    // carries the caption for finding them and leads to their source.
    if (!module->View->IsFull()) return UpgradeSources::GoToLeastFor(item->SlotIndex());
    if (LevelRequestComponent::IsAwaited(*module->Entity)) return;
    // As with the primary currency, a balance equal to the price counts as a shortfall.
    if (item->NextLevelValueC() < wallet->Secondary->Amount) return dialog->Its->Ask(item, Action::PaySecondary);
    ScheduleEventOfTypeOnNode<SecondaryShortfallEvent>(*wallet);
  }

  void Unlock(UpgradeScreenUnlockEvent&, ScreenNode&, Chosen module, Dialog dialog) {
    // The dialog stores the action, and Confirm carries it out. A module can be obtained only with
    // a full view; otherwise the dialog offers the way to the points.
    dialog->Its->Ask(Modules::ModelOf(*module->Entity), module->View->IsFull() ? Action::Obtain : Action::FindPoints);
  }

  void Confirm(DialogSecondButtonEvent&, NodeWith<UpgradeConfirmationComponent>& dialog, All<WalletNode> user,
               All<Optional<NodeWith<UpgradeWindowHolder>>> window) {
    // Item and action are copied out first, because the component that holds them is removed
    // below.
    const UpgradableItem item = dialog.Its->Item;
    const Action action = dialog.Its->Meaning;
    // Remove the component now, so that a second click during the fade-out buys nothing.
    dialog.Entity->RemoveComponentOf<UpgradeConfirmationComponent>();
    // These two actions raise the level of a module the player has. The other two also work
    // without an owned module.
    const bool isForOwned = action == Action::PayPrimary || action == Action::PaySecondary;
    if (isForOwned && !item->OwnedItem) return;  // the player lost the module while the dialog was open
    // The balance is read again, since it may have fallen after the dialog was opened.
    if (action == Action::PaySecondary && user->Secondary->Amount < item->NextLevelValueC()) {
      if (window && window->Its->Window->GetGameObject()->ActiveSelf())
        window->Its->Window->Close();  // the window would hide the store
      return ScheduleEventOfTypeOnNode<SecondaryShortfallEvent>(*user);
    }
    // This stands after the checks above, because a return between Begin and the request would
    // leave a wait for something never sent. If Begin refuses, no request goes out.
    if (isForOwned && !LevelRequestComponent::Begin(item->Owned())) return;
    switch (action) {
      case Action::PayPrimary:
        return ScheduleEventOfType<UpgradePrimaryRequestEvent>(item->Owned());
      case Action::PaySecondary:
        return ScheduleEventOfType<ItemRequestEvent>(item->Owned());
      case Action::Obtain:
        // The purchase is attached to the market entity, because a module that is yet to be
        // obtained has no owned entity.
        PendingPurchaseComponent::Begin(item->Market());
        return NewEventOfType<MarketItemRequestEvent>().Attach(item->Market()).AttachNode(*user).Schedule();
      case Action::FindPoints:
        return UpgradeSources::GoToLeastFor(item->SlotIndex());
    }
  }

  void ShowStatTooltip(TooltipRequestEvent& request, ShownModuleNode& module) {
    // Requests with a trigger come from slots and are handled by ShowTooltip. The two handlers
    // divide the requests by this field.
    if (request.Trigger) return;
    module.View->GetComponent<UpgradeHoverTooltip>()->ShowAtMouse(ContentOf(*Modules::ModelOf(*module.Entity)));
  }

  void ShowTooltip(TooltipRequestEvent& request, ModuleSlotNode& slot, All<NodeWith<UpgradeWindowHolder>> window) {
    if (!request.Trigger) return;
    // The lock is tested first, so a locked slot explains its lock and not its contents.
    if (slot.Entity->HasComponentOf<SlotLockComponent>()) {
      const std::string text = window->Its->Window->TripleA->SlotA->LockTextOf(*slot.Entity);
      return TooltipPresenter::Instance()->ShowAt(Input::MousePosition(), text);
    }
    IEntity* module = Modules::In(*slot.Entity);
    // An empty slot falls back to the plain text of its trigger; for the tabs of the screen,
    // AddTab sets the key of that text.
    module ? request.Trigger->ShowContent(ContentOf(*Modules::ModelOf(*module))) : request.Trigger->ShowText();
  }

 private:
  // Gathers what both the tooltips and ShowItem display. The level is -1 for a module that is not
  // owned, and missing stats become an empty list, so callers need no null check.
  static UpgradeTooltipContent ContentOf(const UpgradableItemViewModel& item) {
    const std::vector<StatRecord>* stats = item.LinkedObject();
    return {item.Name(), item.Description(), item.OwnedItem ? static_cast<std::int32_t>(item.Level()) : -1,
            item.LevelCount(), stats ? *stats : std::vector<StatRecord>()};
  }

  /// Selects a free slot for the module if the selected slot is of the other kind.
  static void ChooseTabFor(const UpgradableItemViewModel& item, UpgradeScreen& screen) {
    const ChosenSlotNode* chosen = NodesOfType<ChosenSlotNode>().First();
    // Without a chosen slot, or when its kind already fits, the selection stays as it is.
    if (!chosen || chosen->Kind->Kind == item.KindCode()) return;
    for (const ModuleSlotNode* slot : Modules::Slots()) {
      // Slots that are locked or occupied are passed over. If no slot is left that matches in kind
      // and grade, the tab does not change.
      if (slot->Entity->HasComponentOf<SlotLockComponent>() || Modules::In(*slot->Entity)) continue;
      if (slot->Kind->Kind != item.KindCode() || slot->Grade() != item.GradeCode()) continue;
      // The index counts across the tabs of both sides, so this can reach a tab on the other side.
      return screen.SlotAt(slot->Slot->Index)->GetComponent<Toggle>()->SetIsOn(true);
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeScreenSystem);

}  // namespace
}  // namespace game
