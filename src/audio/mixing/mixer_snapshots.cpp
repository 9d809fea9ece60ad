/*
 * Moves the battle's mixer between the snapshots Driving, Held, Loading and Over, as components on
 * the player's vehicle, the battle and the menu come and go. Loading applies at once when a battle
 * is added, and Driving follows when the vehicle's parts are shown. The end of the wreck and ghost
 * states takes a detour through a scheduled event, so that a vehicle that is just being removed
 * causes no change to Driving.
 */
#include "audio/mixing/mixer_snapshots.h"

#include "audio/mixing/game_mixers.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"

namespace game {

REGISTER(SnapshotTimings);
REGISTER(SnapshotIndices);
REGISTER(StingerSettings);
REGISTER(Stinger);

namespace {

/// Adapts the mix of the battle's sounds to the state of the player's vehicle.
class MixerSnapshotSystem : public EntityLookup {
 public:
  struct MixNode : Node {
    Has<SceneMixerSettings> Mix;
    Has<SnapshotIndices> Snapshots;
    Has<SnapshotTimings> Times;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  // Has to match both components, so a change of the state on a vehicle without
  // DriveInputComponent does not affect the mix.
  template <class State>
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
    Has<State> Is;
  };
  struct VehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct MenuNode : Node {
    Has<MenuRootComponent> Place;
  };

  MixerSnapshotSystem() {
    On<&MixerSnapshotSystem::Appear>();
    On<&MixerSnapshotSystem::AwaitReturn>();
    On<&MixerSnapshotSystem::AwaitSolid>();
    On<&MixerSnapshotSystem::ComeBack>();
    On<&MixerSnapshotSystem::BecomeSolid>();
    On<&MixerSnapshotSystem::Drive>();
    On<&MixerSnapshotSystem::EndBattle>();
    On<&MixerSnapshotSystem::ReturnToMenu>();
    On<&MixerSnapshotSystem::LoadBattle>();
    On<&MixerSnapshotSystem::Die>();
    On<&MixerSnapshotSystem::LoseControl>();
    On<&MixerSnapshotSystem::LoseVehicle>();
  }

  void AwaitReturn(ComponentRemovedEvent&, OwnNode<DestroyedComponent>& vehicle) {
    // Removing the whole vehicle also removes this component. The event is therefore scheduled
    // instead of handled here, and finds no receiver if the vehicle is gone by then.
    NewEventOfType<OwnVehicleReturnedEvent>().AttachNode(vehicle).ScheduleDelayed(0);
  }
  void AwaitSolid(ComponentRemovedEvent&, OwnNode<GhostComponent>& vehicle) {
    NewEventOfType<OwnVehicleSolidEvent>().AttachNode(vehicle).ScheduleDelayed(0);
  }

  void Appear(ComponentAddedEvent&, OwnNode<PartsShownMarker>& vehicle, All<MixNode> sound) {
    ToDriving(vehicle, *sound, sound->Times->T4);
  }
  void ComeBack(OwnVehicleReturnedEvent&, VehicleNode& vehicle, All<MixNode> sound) {
    ToDriving(vehicle, *sound, sound->Times->T3);
  }
  void BecomeSolid(OwnVehicleSolidEvent&, VehicleNode& vehicle, All<MixNode> sound) {
    ToDriving(vehicle, *sound, sound->Times->T2);
  }
  // The counterpart of LoseControl: gaining control leads to Driving over T3, losing it to Held
  // over T0, by default 0.5 and 0.25 seconds.
  void Drive(ComponentAddedEvent&, OwnNode<ControlEnabledComponent>& vehicle, All<MixNode> sound) {
    ToDriving(vehicle, *sound, sound->Times->T3);
  }
  void EndBattle(ComponentRemovedEvent&, BattleNode&, All<MixNode> sound) {
    sound->Mix->TransitionTo(sound->Snapshots->Over, sound->Times->T2);
  }
  /// Restores the normal mix, because the player can test the volume of battles in the menu's settings.
  void ReturnToMenu(ComponentAddedEvent&, MenuNode&, All<MixNode> sound) {
    sound->Mix->TransitionTo(sound->Snapshots->Driving, 0);
  }
  void LoadBattle(ComponentAddedEvent&, BattleNode&, All<MixNode> sound) {
    sound->Mix->TransitionTo(sound->Snapshots->Loading, 0);
  }
  void Die(ComponentAddedEvent&, OwnNode<DestroyedComponent>&, All<MixNode> sound) { ToHeld(*sound, sound->Times->T1); }
  void LoseControl(ComponentRemovedEvent&, OwnNode<ControlEnabledComponent>&, All<MixNode> sound) {
    ToHeld(*sound, sound->Times->T0);
  }
  void LoseVehicle(ComponentRemovedEvent&, VehicleNode&, All<MixNode> sound) { ToHeld(*sound, 0); }

 private:
  /// Does nothing during a stinger: it has a mix of its own, and restores the normal mix at its end.
  static void ToDriving(const Node& vehicle, MixNode& sound, float seconds) {
    // A vehicle without a handle has no stinger to wait for. While a stinger runs, the call is
    // dropped and not postponed.
    const auto* stinger = vehicle.Entity->TryGetComponentOf<StingerEndHandle>();
    if (stinger && !stinger->HasEnded) return;
    sound.Mix->TransitionTo(sound.Snapshots->Driving, seconds);
  }
  // Unlike ToDriving, this also applies during a stinger: with T1 at 0.5, a destroyed vehicle
  // starts a half-second change to Held.
  static void ToHeld(MixNode& sound, float seconds) { sound.Mix->TransitionTo(sound.Snapshots->Held, seconds); }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, MixerSnapshotSystem);

}  // namespace game
