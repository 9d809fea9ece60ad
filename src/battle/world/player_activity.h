/*
 * Declares the data and handlers that track whether the player is doing something. The state is
 * the presence or absence of IdleComponent on the user's entity; the node types select on it, so a
 * handler for idle users stops matching once the component is gone. The ping side keeps its own
 * time stamp and does not look at that state, but lends its input test to the idle side.
 */
#pragma once

#include "battle/world/activity_pings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/frame_tickers.h"
#include "services/loop/game_time.h"

namespace game {

class IInputService;
struct ChassisComponent;
struct ControlEnabledComponent;
struct CurrentUserComponent;
struct DestroyedComponent;
struct DriveInputComponent;
struct TurretState;

struct ActivityPingState : PlainComponent {
  // Time of the last ping sent, not of the last input.
  GameTime LastPing;
  FIELDS(PlainComponent, LastPing)
};
struct IdleWarningComponent : PlainComponent {
  // Empty until a warning has been stored, which keeps "no warning" apart from 0 seconds left.
  std::optional<std::int32_t> SecondsLeft;
  FIELDS(PlainComponent, SecondsLeft)
};

class ActivityPingSystem : public EntityLookup {
 public:
  struct SettingsNode : Node {
    Has<CurrentUserComponent> User;
    Has<ActivityPingSettings> Settings;
  };
  struct PingNode : SettingsNode {
    Has<ActivityPingState> State;
  };
  struct WarningNode : Node {
    Has<IdleWarningComponent> Warning;
  };

  ActivityPingSystem();
  void AddStates(ComponentAddedEvent& event, SettingsNode& user);
  void PingOnActivity(FrameEvent& event, PingNode& user);
  void StoreOptionalValue(IdleWarningEvent& event, WarningNode& user);

  // Static, so that IdleStateSystem can call it without an instance.
  static bool HasAimInput();  // every value except 0 counts as input

  static inline Injected<IInputService> Input;
};

// To the user's entity. The game also sends these events to the server.
struct ActivityStoppedEvent : EcsEvent, SharedMarker {};
struct ActivityResumedEvent : EcsEvent, SharedMarker {};

/// On the user's entity while the player is idle.
struct IdleComponent : PlainComponent {};

class IdleStateSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct IdleUserNode : UserNode {
    Has<IdleComponent> Idle;
  };
  struct ActiveUserNode : UserNode {
    Lacks<IdleComponent> Active;
  };
  struct VehicleNode : Node {  // the player's own vehicle
    Has<DriveInputComponent> Own;
    Has<ChassisComponent> Chassis;
  };
  struct TurretNode : Node {
    Has<TurretState> Turret;
  };
  struct ControlledNode : Node {
    Has<DriveInputComponent> Own;
    Has<ControlEnabledComponent> Controlled;
  };
  struct DestroyedNode : Node {
    Has<DriveInputComponent> Own;
    Has<DestroyedComponent> Destroyed;
  };

  IdleStateSystem();
  void OnInput(FrameEvent& event, IdleUserNode& user);
  /// Runs early, because the question whether to leave blocks the input.
  void OnStillAction(EarlyFrameEvent& event, ActiveUserNode& user, All<VehicleNode> vehicle,
                     Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets);
  // Needs an active user, so when lost control is followed by destruction, only the first of them
  // sends the stopped event.
  void OnTrigger(AnyOf<When<ComponentRemovedEvent, ControlledNode>, When<ComponentAddedEvent, DestroyedNode>>,
                 All<ActiveUserNode> user);
  // Lost and regained focus have two handlers each: one changes IdleComponent, the other sends the
  // event.
  void OnFocusLostMark(ApplicationFocusEvent& event, UserNode& user);
  void OnFocusLostStop(ApplicationFocusEvent& event, UserNode& user);
  void OnFocusGainedMark(ApplicationFocusEvent& event, UserNode& user);
  void OnFocusGainedResume(ApplicationFocusEvent& event, UserNode& user);

  // The limit itself is not near zero: 0.0005 and -0.0005 pass, 0.001 does not. NaN fails too and
  // so counts as movement.
  static bool IsNearZero(float x) { return std::fabs(x) < 0.001f; }

  static inline Injected<IInputService> Input;

 private:
  void Stop(IEntity& user);
  void SendStopped(IEntity& user);
  void SendResumed(IEntity& user);
};

}  // namespace game
