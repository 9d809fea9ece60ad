/*
 * Turns input, focus changes and the state of the player's vehicle into events on the user's
 * entity. One system sends a ping when there is input, but no more often than the settings allow,
 * and stores the seconds of an idle warning. The other sends stopped and resumed events and sets
 * IdleComponent to match: input or regained focus ends idleness, while a leave request at a
 * standstill, lost control, destruction or lost focus begins it. Both use the same test for input.
 */
#include "battle/world/player_activity.h"

#include "battle/input/action_names.h"
#include "battle/input/input_axis_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/user/current_user.h"

namespace game {

REGISTER(ActivityPingSettings);
REGISTER(ActivityPingEvent);
REGISTER(ActivityStoppedEvent);
REGISTER(ActivityResumedEvent);
REGISTER(IdleWarningEvent);

ActivityPingSystem::ActivityPingSystem() {
  On<&ActivityPingSystem::AddStates>();
  On<&ActivityPingSystem::PingOnActivity>();
  On<&ActivityPingSystem::StoreOptionalValue>();
}
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ActivityPingSystem);

// The nodes of PingOnActivity and StoreOptionalValue ask for these components, so neither handler
// works for a user before this has run.
void ActivityPingSystem::AddStates(ComponentAddedEvent&, SettingsNode& user) {
  user.Entity->AddComponentIfAbsent<ActivityPingState>();
  user.Entity->AddComponentIfAbsent<IdleWarningComponent>();
}

void ActivityPingSystem::PingOnActivity(FrameEvent&, PingNode& user) {
  if (!Input->AnyKeyDown() && !HasAimInput()) return;
  const GameTime now = GameTime::Now();
  // The interval must be exceeded, not just reached: with 60 seconds and a ping at 100, input at
  // 160 sends nothing and input at 161 does. Input that sends nothing leaves LastPing alone, so
  // steady input cannot put off the next ping.
  if (!(now - user.State->LastPing > static_cast<float>(user.Settings->IntervalSeconds))) return;
  ScheduleEventOfTypeOnNode<ActivityPingEvent>(user);
  user.State->LastPing = now;
}

void ActivityPingSystem::StoreOptionalValue(IdleWarningEvent& event, WarningNode& user) {
  user.Warning->SecondsLeft = event.SecondsLeft;
}

bool ActivityPingSystem::HasAimInput() {
  // The first three axes do not count, so the order of InputAxisNames matters here.
  return std::any_of(InputAxisNames.begin() + 3, InputAxisNames.end(),
                     [](std::string_view action) { return Input->AxisValue(action, false) != 0; });
}

IdleStateSystem::IdleStateSystem() {
  On<&IdleStateSystem::OnInput>();
  On<&IdleStateSystem::OnStillAction>();
  On<&IdleStateSystem::OnTrigger>();
  On<&IdleStateSystem::OnFocusLostMark>();
  On<&IdleStateSystem::OnFocusLostStop>();
  On<&IdleStateSystem::OnFocusGainedMark>();
  On<&IdleStateSystem::OnFocusGainedResume>();
}
INSTALL("BattleInstaller.RegisterCoreSystems", 500, IdleStateSystem);

void IdleStateSystem::OnInput(FrameEvent&, IdleUserNode& user) {
  if (!Input->AnyKeyDown() && !ActivityPingSystem::HasAimInput()) return;
  SendResumed(*user.Entity);
  // This takes the user out of IdleUserNode, so further input sends no second event.
  user.Entity->RemoveComponentIfPresent<IdleComponent>();
}

void IdleStateSystem::OnStillAction(EarlyFrameEvent&, ActiveUserNode& user, All<VehicleNode> vehicle,
                                    Joined<VehicleGroupComponent, NodeList<TurretNode>> turrets) {
  // With no turrets all_of gives true, and the chassis alone decides.
  const bool areTurretsStill = std::all_of(turrets.begin(), turrets.end(),
                                           [](TurretNode& turret) { return IsNearZero(turret.Turret->EffectiveAxis); });
  if (Input->IsActionTriggered(InputActionNames::Leave) && areTurretsStill &&
      IsNearZero(vehicle->Chassis->EffectiveMoveAxis) && IsNearZero(vehicle->Chassis->EffectiveTurnAxis)) {
    Stop(*user.Entity);
  }
}

void IdleStateSystem::OnTrigger(
    AnyOf<When<ComponentRemovedEvent, ControlledNode>, When<ComponentAddedEvent, DestroyedNode>>,
    All<ActiveUserNode> user) {
  Stop(*user->Entity);
}

void IdleStateSystem::OnFocusLostMark(ApplicationFocusEvent& event, UserNode& user) {
  if (!event.HasFocus) user.Entity->AddComponentIfAbsent<IdleComponent>();
}
void IdleStateSystem::OnFocusLostStop(ApplicationFocusEvent& event, UserNode& user) {
  // UserNode takes no notice of IdleComponent, so this also goes out for a user who was idle
  // already.
  if (!event.HasFocus) SendStopped(*user.Entity);
}
void IdleStateSystem::OnFocusGainedMark(ApplicationFocusEvent& event, UserNode& user) {
  if (event.HasFocus) user.Entity->RemoveComponentIfPresent<IdleComponent>();
}
void IdleStateSystem::OnFocusGainedResume(ApplicationFocusEvent& event, UserNode& user) {
  if (event.HasFocus) SendResumed(*user.Entity);
}

void IdleStateSystem::Stop(IEntity& user) {
  SendStopped(user);
  user.AddComponentIfAbsent<IdleComponent>();
}

void IdleStateSystem::SendStopped(IEntity& user) {
  Logger->Info("The player is idle");
  ScheduleEventOfType<ActivityStoppedEvent>(user);
}

void IdleStateSystem::SendResumed(IEntity& user) {
  Logger->Info("The player is active again");
  ScheduleEventOfType<ActivityResumedEvent>(user);
}

}  // namespace game
