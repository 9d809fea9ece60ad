/*
 * Passes reward popups on to the user in steps. When an item popup closes, the next step is
 * announced by PopupSequenceSystem for a user in the queue and by PopupStepSystem for one outside
 * it. A pending marker holds an entity back until a step or a matching key takes it away; after a
 * key, a released event and then a start event follow. PopupMarkerSystem marks the first pending
 * entity for as long as the popup that points to it keeps its component.
 */
#include "menus/navigation/popup_queue.h"

#include "framework/system.h"
#include "model/items/reward_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/lists/entity_marks.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/popup_events.h"
#include "ui/tooltips/tooltip.h"

namespace game {

REGISTER(ItemPopupClosedEvent);
REGISTER(PopupUnskippableMarker);
REGISTER(PopupStepEvent);
REGISTER(PopupStartEvent);
REGISTER(PopupKeyEvent);
REGISTER(PopupKeyComponent);
REGISTER(PopupPendingMarker);

namespace {

using UserNode = NodeWith<CurrentUserComponent>;

/// Marks popups that have to wait until the server releases them.
class PopupSequenceSystem : public EntityLookup {
 public:
  using QueuedNode = NodeWith<PopupQueuedComponent>;
  struct WaitingNode : Node {
    Has<PopupPendingMarker> Pending;
    Has<PopupKeyComponent> Waits;
  };

  PopupSequenceSystem() {
    OnLate<&PopupSequenceSystem::DeclineSkip>();
    On<&PopupSequenceSystem::StepOn>();
    On<&PopupSequenceSystem::MarkNode>();
    On<&PopupSequenceSystem::DropPending>();
    On<&PopupSequenceSystem::Queue>();
    On<&PopupSequenceSystem::Release>();
    On<&PopupSequenceSystem::Start>();
    OnLate<&PopupSequenceSystem::AccountReady>();  // late, so that the menu is already on the home screen
  }

  void AccountReady(LobbyReadyEvent&, UserNode& user) { user.Entity->AddComponentIfAbsent<AccountReadyMarker>(); }

  // Registered late, so that this answer replaces what the ordinary handlers have put into the
  // query.
  void DeclineSkip(PointerBlockQuery& query, NodeWith<PopupUnskippableMarker>&) { query.Blocked = false; }
  void StepOn(ItemPopupClosedEvent&, QueuedNode& user) { ScheduleEventOfTypeOnNode<PopupStepEvent>(user); }
  void MarkNode(PopupStartEvent&, QueuedNode& user) { user.Its->Value = 1; }
  void DropPending(PopupStepEvent&, NodeWith<PopupPendingMarker>& user) {
    user.Entity->RemoveComponentOf<PopupPendingMarker>();
  }

  void Queue(ComponentAddedEvent&, AnyOf<ReadyUserWith<RewardPopupData>, ReadyUserWith<CounterPopupData>> user,
             All<NodeList<NodeWith<PopupOpenMarker>>> open) {
    if (open.empty()) return;
    // Removed and added again, so a user who is already queued gets a fresh component.
    user.Entity->RemoveComponentIfPresent<PopupQueuedComponent>();
    user.Entity->AddComponentOf<PopupQueuedComponent>([](auto& queued) { queued.Value = 1; });
  }

  void Release(PopupKeyEvent& event, Node& user, All<NodeList<WaitingNode>> waiting) {
    if (waiting.empty()) return;
    for (WaitingNode& popup : waiting) {
      // One waiting popup with another key stops the release. With keys 5 and 5, an event with 5
      // frees the first one alone; with 5 and 7, neither key frees anything, and Handled stays as
      // it was.
      if (popup.Waits->Key != event.Key) return;
    }
    event.Handled = true;
    waiting[0].Entity->RemoveComponentOf<PopupPendingMarker>();
    NewEventOfType<PopupReleasedEvent>().AttachNode(user).ScheduleDelayed(0.3f);
  }

  void Start(PopupReleasedEvent&, UserNode& user) { ScheduleEventOfTypeOnNode<PopupStartEvent>(user); }
};
INSTALL("PopupFeatureInstaller.Install", 6, PopupSequenceSystem);

class PopupStepSystem : public EntityLookup {
 public:
  struct UnqueuedNode : UserNode {
    // Makes this system the counterpart of StepOn above, so that a closed popup is followed by one
    // step event, not two.
    Lacks<PopupQueuedComponent> Unqueued;
  };

  PopupStepSystem() { On<&PopupStepSystem::StepOn>(); }

  void StepOn(ItemPopupClosedEvent&, UnqueuedNode& user) { ScheduleEventOfTypeOnNode<PopupStepEvent>(user); }
};
INSTALL("PopupFeatureInstaller.Install", 3, PopupStepSystem);

class PopupMarkerSystem : public EntityLookup {
 public:
  using PopupNode = NodeWith<PopupTargetComponent>;

  PopupMarkerSystem() {
    On<&PopupMarkerSystem::Mark>();
    On<&PopupMarkerSystem::Unmark>();
  }

  void Mark(ComponentAddedEvent&, PopupNode& popup, All<NodeList<NodeWith<PopupPendingMarker>>> pending) {
    // An entity already marked belongs to an earlier popup. Leaving Target unset here keeps Unmark
    // of this popup from taking that mark away.
    if (pending.empty() || pending[0].Entity->HasComponentOf<MarkedComponent>()) return;
    pending[0].Entity->AddComponentOf<MarkedComponent>();
    popup.Its->Target = pending[0].Entity->Share();
  }

  void Unmark(ComponentRemovedEvent&, PopupNode& popup) {
    const auto target = std::exchange(popup.Its->Target, nullptr);
    // Target shares ownership, so the entity's object can outlast its life in the engine; hence
    // the test before its components are touched.
    if (target && target->IsAlive()) target->RemoveComponentIfPresent<MarkedComponent>();
  }
};
INSTALL("PopupFeatureInstaller.Install", 4, PopupMarkerSystem);

}  // namespace

}  // namespace game
