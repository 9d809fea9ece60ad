/*
 * Turns events of the battle into named requests and blocks on the message panel. Four systems
 * share one HudMessagePresenter and never set its visibility directly: each adds a reason under
 * its own key and takes the same key away when the cause ends. Since one block outweighs all
 * requests, a system can hide the panel without knowing who asked for it. Announcements and hints
 * also run on timers, whose scheduled events are kept in components on the panel so that they can
 * be cancelled.
 */
#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/battle_status.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/input/action_names.h"
#include "battle/input/cursor_rules.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/driving/upright_check.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/spawn_area.h"
#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/battle/player.h"
#include "model/groups.h"

namespace game {
namespace {

/// On the panel, while an announcement is visible.
struct AnnouncementTimerComponent : PlainComponent {
  // Handle of the scheduled end, kept so that a newer announcement can cancel it.
  ScheduledEvent End;
};
struct AnnouncementEndEvent : EcsEvent {};
// Stops the countdown of a hint but leaves its request in place; HudMessageBlockSystem schedules
// it and HudMessageTimerSystem handles it.
struct HintDismissedEvent : EcsEvent {};

struct PresenterNode : Node {
  Has<HudMessagePresenter> Presenter;
};
using OwnVehicleNode = HudNodes::OwnVehicle;
using DrivingVehicleNode = HudNodes::DrivingVehicle;

/// Requests the panel in situations in which the player needs information, for example without control of the vehicle.
class HudMessageRefreshSystem : public EntityLookup {
 public:
  struct IdleVehicleNode : OwnVehicleNode {
    Lacks<ControlEnabledComponent> DoesNotDrive;
  };
  struct DestroyedVehicleNode : OwnVehicleNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  struct BlockedVehicleNode : Node {
    Has<DriveInputComponent> Driver;
    Has<SpawnAreaBlocked> IsBlocked;
  };
  struct TiltedVehicleNode : Node {
    Has<DriveInputComponent> Driver;
    Has<TiltedSince> IsTilted;
  };
  using WaitingBattleNode = NodeWith<BattleWaitingComponent>;
  using EndedBattleNode = NodeWith<OutcomeRecord>;
  // Matches a panel only while an announcement is being timed, which lets EndAnnouncement remove
  // the timer without a check.
  struct AnnouncingNode : PresenterNode {
    Has<AnnouncementTimerComponent> Timer;
  };

  HudMessageRefreshSystem() {
    On<&HudMessageRefreshSystem::AskWithoutControl>();
    On<&HudMessageRefreshSystem::ReleaseDrivingVehicle>();
    OnArrival<&HudMessageRefreshSystem::AskWhileWaiting>(*this);
    On<&HudMessageRefreshSystem::ReleaseAfterWaiting>();
    OnArrival<&HudMessageRefreshSystem::BlockWithOutcome>(*this);
    On<&HudMessageRefreshSystem::UnblockAfterOutcome>();
    On<&HudMessageRefreshSystem::AskWhileBlocked>();
    On<&HudMessageRefreshSystem::ReleaseUnblocked>();
    On<&HudMessageRefreshSystem::Announce>();
    On<&HudMessageRefreshSystem::EndAnnouncement>();
    On<&HudMessageRefreshSystem::AskWhileTilted>();
    On<&HudMessageRefreshSystem::ReleaseUpright>();
  }

  // Three different events lead to the same key. Requests is a set, so a vehicle that is destroyed
  // and also loses control is entered once, and a single removal in ReleaseDrivingVehicle is
  // enough.
  void AskWithoutControl(
      AnyOf<When<ComponentAddedEvent, IdleVehicleNode>, When<ComponentAddedEvent, DestroyedVehicleNode>,
            When<ComponentRemovedEvent, DrivingVehicleNode>>,
      All<PresenterNode> panel) {
    panel->Presenter->AddRequest(NotDriving, false);
  }
  void ReleaseDrivingVehicle(ComponentAddedEvent&, DrivingVehicleNode&, All<PresenterNode> panel) {
    panel->Presenter->RemoveRequest(NotDriving, false);
  }

  void AskWhileWaiting(EcsEvent&, WaitingBattleNode&, All<PresenterNode> panel) {
    panel->Presenter->AddRequest(Battle, true);
  }
  void ReleaseAfterWaiting(ComponentRemovedEvent&, WaitingBattleNode&, All<PresenterNode> panel) {
    panel->Presenter->RemoveRequest(Battle, true);
  }
  // The key Battle occurs in both sets, which are independent: this block hides the panel even if
  // the request from AskWhileWaiting is still there, and removing one leaves the other alone.
  void BlockWithOutcome(EcsEvent&, EndedBattleNode&, All<PresenterNode> panel) {
    panel->Presenter->AddBlock(Battle, true);
  }
  void UnblockAfterOutcome(ComponentRemovedEvent&, EndedBattleNode&, All<PresenterNode> panel) {
    panel->Presenter->RemoveBlock(Battle, true);
  }

  void AskWhileBlocked(ComponentAddedEvent&, BlockedVehicleNode&, All<PresenterNode> panel) {
    panel->Presenter->AddRequest(SpawnPlace, true);
  }
  void ReleaseUnblocked(ComponentRemovedEvent&, BlockedVehicleNode&, All<PresenterNode> panel) {
    panel->Presenter->RemoveRequest(SpawnPlace, true);
  }
  void AskWhileTilted(ComponentAddedEvent&, TiltedVehicleNode&, All<PresenterNode> panel) {
    panel->Presenter->AddRequest(Tilted, false);
  }
  void ReleaseUpright(ComponentRemovedEvent&, TiltedVehicleNode&, All<PresenterNode> panel) {
    panel->Presenter->RemoveRequest(Tilted, false);
  }

  /// Shows an announcement for its full time, even if the time of the previous one is not over.
  void Announce(HudAnnouncementEvent& announcement, Node&, All<PresenterNode> panel) {
    // If another announcement is still running, the key is already in the set and the panel simply
    // stays visible.
    panel->Presenter->AddRequest(Announcement, false);
    // The earlier end must be cancelled, or it would take away the request in the middle of the
    // new announcement. For example, with two announcements of 5 seconds, the second arriving
    // after 3, the panel is released after 8 seconds and not after 5.
    if (auto* running = panel->Entity->TryGetComponentOf<AnnouncementTimerComponent>()) {
      running->End.Task().Cancel();
      panel->Entity->RemoveComponentOf<AnnouncementTimerComponent>();
    }
    // The order of the arguments matters: std::max returns the first one unless it is less than
    // the second, and a comparison with NaN is false. A value of -2 gives 0 as well.
    const float seconds = std::max(0.0f, announcement.Seconds);  // also replaces NaN with 0
    // The event carries the panel as its node, so EndAnnouncement gets the panel that the
    // announcement was shown on.
    auto end = NewEventOfType<AnnouncementEndEvent>().AttachNode(*panel).ScheduleDelayed(seconds);
    panel->Entity->AddComponentOf<AnnouncementTimerComponent>([&](auto& timer) { timer.End = end; });
  }
  void EndAnnouncement(AnnouncementEndEvent&, AnnouncingNode& panel) {
    panel.Presenter->RemoveRequest(Announcement, false);
    panel.Entity->RemoveComponentOf<AnnouncementTimerComponent>();
  }

 private:
  // Keys of the requests. Each cause has its own, so that the end of one cannot hide a panel that
  // another still needs: if the vehicle is upright again while the battle is waiting, Battle
  // remains and so does the panel.
  static constexpr std::string_view NotDriving = "NotDriving", Battle = "Battle", Announcement = "Announcement",
                                    Tilted = "Tilted", SpawnPlace = "SpawnPlace";
};

/// Blocks the panel while the player has no vehicle, or while a dialog needs the cursor.
class HudMessageBlockSystem : public EntityLookup {
 public:
  struct SideNode : OwnVehicleNode {
    Has<TeamGroupComponent> Side;
  };
  // Extends SideNode so that RecordSideAgain can pass it to Record.
  struct ReturningNode : SideNode {
    Has<DestroyedComponent> IsDestroyed;
  };
  using BattleNode = NodeWith<BattleComponent>;

  HudMessageBlockSystem() {
    On<&HudMessageBlockSystem::BlockWithoutVehicle>();
    On<&HudMessageBlockSystem::UnblockWithVehicle>();
    OnArrival<&HudMessageBlockSystem::UnblockForSpectator>(*this);
    On<&HudMessageBlockSystem::BlockAfterFlight>();
    On<&HudMessageBlockSystem::BlockNewPanel>();
    On<&HudMessageBlockSystem::BlockForDialog>();
    On<&HudMessageBlockSystem::UnblockAfterDialog>();
    On<&HudMessageBlockSystem::BlockAfterBattle>();
    On<&HudMessageBlockSystem::Notify>();
    On<&HudMessageBlockSystem::RecordSide>();
    On<&HudMessageBlockSystem::RecordSideAgain>();
  }

  void BlockWithoutVehicle(ComponentRemovedEvent&, OwnVehicleNode&, All<PresenterNode> panel) { Block(*panel); }
  void UnblockWithVehicle(ComponentAddedEvent&, OwnVehicleNode&, All<PresenterNode> panel) { Unblock(*panel); }
  void UnblockForSpectator(EcsEvent&, NodeWith<FreeModeMarker>&, All<PresenterNode> panel) { Unblock(*panel); }
  // Leaving the free camera does not block the panel if the player has a vehicle by then, because
  // UnblockWithVehicle may already have run and would not run again for that vehicle.
  void BlockAfterFlight(ComponentRemovedEvent&, NodeWith<FreeModeMarker>&, All<PresenterNode> panel,
                        All<NodeList<OwnVehicleNode>> vehicles) {
    if (vehicles.empty()) Block(*panel);
  }
  // A new panel starts without reasons, so the lack of a vehicle has to be entered here; no event
  // about the vehicle follows to do it. The count includes the new panel itself, hence the
  // comparison with 1.
  void BlockNewPanel(ComponentAddedEvent&, PresenterNode& panel, All<NodeList<PresenterNode>> all,
                     All<NodeList<OwnVehicleNode>> vehicles) {
    if (all.size() <= 1 && vehicles.empty()) Block(panel);
  }
  // Uses the same key as the block for a missing vehicle. The set cannot tell the two causes
  // apart, which is why UnblockAfterDialog looks for a vehicle or a spectator before it removes
  // the key.
  void BlockForDialog(CursorNeededEvent&, Node&, All<PresenterNode> panel) { Block(*panel); }
  void UnblockAfterDialog(CursorReturnedEvent&, Node&, All<PresenterNode> panel, All<NodeList<OwnVehicleNode>> vehicles,
                          All<NodeList<NodeWith<FreeModeMarker>>> spectators) {
    if (!vehicles.empty() || !spectators.empty()) Unblock(*panel);  // otherwise the player still has nothing to control
  }
  // Asks for the list of panels and acts when there is exactly one; with none or several it does
  // nothing.
  void BlockAfterBattle(ComponentRemovedEvent&, BattleNode&, All<NodeList<PresenterNode>> all) {
    if (all.size() == 1) Block(all[0]);
  }

  // Loss of control stops the time of a hint, so that it does not run out while the player cannot
  // drive. HoldHint receives the event and ResumeHint starts the time again.
  void Notify(ComponentRemovedEvent&, DrivingVehicleNode&, All<PresenterNode> panel) {
    ScheduleEventOfType<HintDismissedEvent>(*panel->Entity);
  }
  void RecordSide(ComponentAddedEvent&, SideNode& vehicle, All<PresenterNode> panel) { Record(vehicle, *panel); }
  // Runs when the vehicle is no longer destroyed and writes the side again, in case it differs
  // from the recorded one.
  void RecordSideAgain(ComponentRemovedEvent&, ReturningNode& vehicle, All<PresenterNode> panel) {
    Record(vehicle, *panel);
  }

 private:
  static constexpr std::string_view Reason = "NothingToPlay";
  static void Block(PresenterNode& panel) { panel.Presenter->AddBlock(Reason, false); }
  static void Unblock(PresenterNode& panel) { panel.Presenter->RemoveBlock(Reason, false); }
  // Replaces the record instead of changing it: the old component goes first, if there is one, and
  // a new one is added with the key of the vehicle's side.
  static void Record(SideNode& vehicle, PresenterNode& panel) {
    panel.Entity->RemoveComponentIfPresent<MessageSideComponent>();
    panel.Entity->AddComponentOf<MessageSideComponent>([&](auto& record) { record.Side = vehicle.Side->Key; });
  }
};

/// Shows hints for some seconds, or until the player closes them.
class HudMessageTimerSystem : public EntityLookup {
 public:
  struct TimedNode : PresenterNode {
    Has<HintDurationComponent> Duration;
  };
  // Handlers that take this node do nothing for a panel whose hint has no running time.
  struct RunningNode : TimedNode {
    Has<HudMessageTimerComponent> Timer;
  };
  struct OnceNode : Node {
    Has<HintShownComponent> State;
  };
  using FreeCameraNode = NodeWith<FreeModeMarker>;
  using PlayerNode = NodeWith<LocalPlayerComponent>;
  using EndedBattleNode = NodeWith<OutcomeRecord>;
  using AnyPlayer = All<Optional<PlayerNode>>;
  using AnySpectator = All<Optional<FreeCameraNode>>;

  HudMessageTimerSystem() {
    OnArrival<&HudMessageTimerSystem::AskForFreeCamera>(*this);
    On<&HudMessageTimerSystem::ReleaseFreeCamera>();
    On<&HudMessageTimerSystem::ShowHint>();
    On<&HudMessageTimerSystem::HoldHint>();
    On<&HudMessageTimerSystem::ResumeHint>();
    On<&HudMessageTimerSystem::DismissHint>();
    On<&HudMessageTimerSystem::TimeHint>();
    On<&HudMessageTimerSystem::HoldHintAtEnd>();
    On<&HudMessageTimerSystem::ShowHintOnce>();
    On<&HudMessageTimerSystem::EndHint>();
  }

  void AskForFreeCamera(EcsEvent&, FreeCameraNode&, All<PresenterNode> panel) {
    panel->Presenter->AddRequest(FreeCamera, false);
  }
  void ReleaseFreeCamera(ComponentRemovedEvent&, FreeCameraNode&, All<PresenterNode> panel) {
    panel->Presenter->RemoveRequest(FreeCamera, false);
  }

  // The server's event has two handlers with different needs. This one works on any panel, while
  // TimeHint also requires a HintDurationComponent; without it the hint is requested but no time
  // starts.
  void ShowHint(HudHintEvent&, Node&, All<PresenterNode> panel) { panel->Presenter->AddRequest(Hint, false); }
  void TimeHint(HudHintEvent&, Node&, All<TimedNode> panel) { StartTimer(*panel); }
  // Tried on every frame until a player or spectator exists, since the panel can be there before
  // either of them. AlreadyShown then ends the attempts, and later showings come from
  // HudHintEvent.
  void ShowHintOnce(FrameEvent&, OnceNode& once, Self<TimedNode> panel, AnyPlayer player, AnySpectator spectator) {
    if ((!player && !spectator) || once.State->AlreadyShown) return;
    once.State->AlreadyShown = true;
    panel->Presenter->AddRequest(Hint, false);
    StartTimer(*panel);
  }

  void HoldHint(HintDismissedEvent&, RunningNode& panel) { CancelTimer(panel); }
  // A held hint is one that is still requested but has no timer. It gets its full time again, not
  // the rest: with a duration of 10 seconds and control lost after 7, it stays for another 10.
  // Without the check, each return to driving would also restart a hint that is already timed.
  void ResumeHint(ComponentAddedEvent&, DrivingVehicleNode&, All<TimedNode> panel) {
    const bool isHeld =
        panel->Presenter->Requests.contains(Hint) && !panel->Entity->HasComponentOf<HudMessageTimerComponent>();
    if (isHeld) StartTimer(*panel);
  }
  // Stops the time but keeps the request. The panel is hidden meanwhile by the block that
  // HudMessageRefreshSystem adds for the outcome.
  void HoldHintAtEnd(ComponentAddedEvent&, EndedBattleNode&, All<RunningNode> panel, AnyPlayer player,
                     AnySpectator spectator) {
    if (player || spectator) CancelTimer(*panel);
  }
  // Needs a running timer, so the action does not close a hint that is held. The timer is
  // cancelled together with the request; otherwise its timeout would still fire and could end a
  // later hint too early.
  void DismissHint(FrameEvent&, RunningNode& panel) {
    if (!Input->IsActionHeld(InputActionNames::FreeCursor)) return;
    CancelTimer(panel);
    panel.Presenter->RemoveRequest(Hint, false);
  }
  void EndHint(HudMessageTimeoutEvent&, PresenterNode& panel, AnyPlayer player, AnySpectator spectator) {
    if (!player && !spectator) return;
    panel.Presenter->RemoveRequest(Hint, false);
    panel.Entity->RemoveComponentIfPresent<HudMessageTimerComponent>();
  }

 private:
  static constexpr std::string_view FreeCamera = "FreeCamera", Hint = "Hint";
  static inline Injected<IInputService> Input;

  // Also serves as a restart: a running timer is cancelled and its component removed, so that the
  // panel has one timeout at a time and the new component does not meet an old one.
  void StartTimer(TimedNode& panel) {
    if (auto* running = panel.Entity->TryGetComponentOf<HudMessageTimerComponent>()) Cancel(*panel.Entity, *running);
    float seconds = static_cast<float>(panel.Duration->Seconds);
    auto timeout = NewEventOfType<HudMessageTimeoutEvent>().AttachNode(panel).ScheduleDelayed(seconds);
    panel.Entity->AddComponentOf<HudMessageTimerComponent>([&](auto& timer) { timer.Timeout = timeout; });
  }
  static void CancelTimer(RunningNode& panel) { Cancel(*panel.Entity, *panel.Timer); }
  // The task must be cancelled before the component is removed, because the handle is stored in
  // that component and the reference is not usable afterwards.
  static void Cancel(IEntity& panel, HudMessageTimerComponent& timer) {
    timer.Timeout.Task().Cancel();
    panel.RemoveComponentOf<HudMessageTimerComponent>();
  }
};

/// Shows the panel while the server has a status text, but not behind the dialog for leaving.
class HudMessageGateSystem : public EntityLookup {
 public:
  using Presenter = All<NodeWith<HudMessagePresenter>>;
  using AskedNode = NodeWith<DialogOpenMarker>;
  using StatusNode = NodeWith<StatusTextComponent>;

  HudMessageGateSystem() {
    OnArrival<&HudMessageGateSystem::AddRequest>(*this);
    On<&HudMessageGateSystem::RemoveRequest>();
    On<&HudMessageGateSystem::AddBlock>();
    On<&HudMessageGateSystem::RemoveBlock>();
  }

  void AddRequest(EcsEvent&, StatusNode&, Presenter panel) { panel->Its->AddRequest(RequestKey, false); }
  // Several status texts share one request, so it stays while more than one is listed. With two
  // texts, the removal of the first leaves the panel requested.
  void RemoveRequest(ComponentRemovedEvent&, StatusNode&, All<NodeList<StatusNode>> posted, Presenter panel) {
    if (posted.size() <= 1) panel->Its->RemoveRequest(RequestKey, false);
  }
  void AddBlock(ComponentAddedEvent&, AskedNode&, Presenter panel) { panel->Its->AddBlock(BlockKey, false); }
  void RemoveBlock(ComponentRemovedEvent&, AskedNode&, Presenter panel) { panel->Its->RemoveBlock(BlockKey, false); }

 private:
  // The block has a different key from the one in HudMessageBlockSystem, so closing the dialog for
  // leaving does not lift the block for a missing vehicle.
  static constexpr std::string_view RequestKey = "Status", BlockKey = "LeaveDialog";
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 1, HudMessageBlockSystem);
INSTALL("HudInstaller.RegisterSystems", 16, HudMessageRefreshSystem);
INSTALL("HudInstaller.RegisterSystems", 500, HudMessageTimerSystem);

INSTALL("HudInstaller.RegisterSystems", 500, HudMessageGateSystem);

}  // namespace game
