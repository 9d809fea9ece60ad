/*
 * Turns component changes and battle events into announcer lines and into loops that fade with the
 * state of the player's vehicle. AttachPair spawns both loops on the vehicle's model; after that,
 * the state handlers only fade them, so the same instances serve again and again. The announcer's
 * handlers pass one prefab each to PlayTracked, which creates a new instance for the line. The
 * removal of the battle stops the tracked sounds.
 */
#include "audio/battle/driver_sounds.h"

#include "audio/battle/battle_nodes.h"
#include "audio/battle/score_news.h"
#include "audio/mixing/mixer_snapshots.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(DriverLoops);

namespace {

using OwnNode = BattleNodes::OwnVehicle;
using SideNode = BattleNodes::Side;
using WaitingNode = BattleNodes::Waiting;
using OverNode = BattleNodes::Over;

/// Plays sounds for the player alone: the announcer, and the loops for states of the player's vehicle.
class PlayerSoundSystem : public EntityLookup {
 public:
  struct VoiceNode : Node {
    Has<AnnouncerSounds> Sounds;
    Has<TrackedSoundSettings> Settings;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct LoopNode : Node {
    Has<DriveInputComponent> Driver;
    Has<DriverLoops> Loops;
    Has<SceneObjectComponent> Model;
    Has<PartsShownMarker> IsThere;
  };
  template <class State>
  struct StateNode : LoopNode {
    Has<State> Is;
  };
  // Unlike StateNode, this node does not itself ask for DriverLoops, so the announcer does not
  // depend on the loops of a vehicle.
  template <class State>
  struct OwnStateNode : OwnNode {
    Has<State> Is;
  };

  PlayerSoundSystem() {
    On<&PlayerSoundSystem::AttachPair>();
    On<&PlayerSoundSystem::FadeInGhost>();
    On<&PlayerSoundSystem::FadeOutGhost>();
    On<&PlayerSoundSystem::FadeInDeath>();
    On<&PlayerSoundSystem::FadeOutDeath>();
    On<&PlayerSoundSystem::FadeOutBoth>();
    On<&PlayerSoundSystem::SayReady>();
    On<&PlayerSoundSystem::SayGo>();
    On<&PlayerSoundSystem::SayLost>();
    On<&PlayerSoundSystem::SayBack>();
    On<&PlayerSoundSystem::SayScore>();
    On<&PlayerSoundSystem::SayOver>();
    On<&PlayerSoundSystem::StopTracked>();
  }

  void AttachPair(ComponentAddedEvent&, LoopNode& vehicle) {
    if (!vehicle.Loops->Ghost) {  // the loops already exist if the player gets the same vehicle again
      const Ref<Transform> place = vehicle.Model->GameObject->GetTransform();
      vehicle.Loops->Ghost = SpawnAtPose(vehicle.Loops->GhostPrefab, place);
      vehicle.Loops->Death = SpawnAtPose(vehicle.Loops->DeathPrefab, place);
    }
    // FadeInGhost does nothing while the loops are missing, so a ghost state that is older than
    // the loops has to be picked up here.
    if (vehicle.Entity->HasComponentOf<GhostComponent>()) vehicle.Loops->Ghost->FadeIn();
  }
  void FadeInGhost(ComponentAddedEvent&, StateNode<GhostComponent>& vehicle) { FadeIn(vehicle.Loops->Ghost); }
  void FadeOutGhost(ComponentRemovedEvent&, StateNode<GhostComponent>& vehicle) { FadeOut(vehicle.Loops->Ghost); }
  void FadeInDeath(ComponentAddedEvent&, StateNode<DestroyedComponent>& vehicle) { FadeIn(vehicle.Loops->Death); }
  void FadeOutDeath(ComponentRemovedEvent&, StateNode<DestroyedComponent>& vehicle) { FadeOut(vehicle.Loops->Death); }
  // Runs when the vehicle stops matching LoopNode, for example because its parts are no longer
  // shown. The loops are faded but kept, which lets AttachPair find them later.
  void FadeOutBoth(ComponentRemovedEvent&, LoopNode& vehicle) {
    FadeOut(vehicle.Loops->Ghost);
    FadeOut(vehicle.Loops->Death);
  }

  void SayReady(ComponentAddedEvent&, WaitingNode&, All<VoiceNode> voice) { PlayTracked(voice->Sounds->Ready, *voice); }
  void SayGo(ComponentRemovedEvent&, WaitingNode& battle, All<VoiceNode> voice) {
    if (battle.Entity->HasComponentOf<BattleComponent>())
      PlayTracked(voice->Sounds->Go, *voice);  // otherwise the player has left the battle
  }
  void SayLost(ComponentAddedEvent&, OwnStateNode<DestroyedComponent>&, All<VoiceNode> voice) {
    PlayTracked(voice->Sounds->Lost, *voice);
  }
  void SayBack(OwnVehicleReturnedEvent&, OwnNode&, All<VoiceNode> voice) { PlayTracked(voice->Sounds->Back, *voice); }
  void SayScore(ScoreNewsEvent&, SideNode& side, All<OwnNode> own, All<VoiceNode> voice) {
    // The event goes to the side that scored, whichever it is. The comparison of keys keeps the
    // announcer silent when another side scores.
    if (side.Side->Key == own->Side->Key) PlayTracked(voice->Sounds->Score, *voice);
  }
  void SayOver(ComponentAddedEvent&, OverNode&, All<VoiceNode> voice) { PlayTracked(voice->Sounds->Over, *voice); }
  // PlayTracked keeps no reference to the instances it creates, so they are ended through the
  // static StopAll and not one by one.
  void StopTracked(ComponentRemovedEvent&, BattleNode&) { TrackedSound::StopAll(); }

 private:
  // The instance starts at the pose of `place` and becomes its child, so the loop moves along with
  // the model.
  static Ref<SoundPlayer> SpawnAtPose(const Ref<GameObject>& prefab, const Ref<Transform>& place) {
    return Object::Instantiate(prefab, place->Position(), place->Rotation(), place)->GetComponent<SoundPlayer>();
  }
  static void FadeIn(const Ref<SoundPlayer>& player) {
    // Ghost and Death are null until AttachPair has spawned them; a state handler that runs
    // earlier must not touch them.
    if (player) player->FadeIn();
  }
  static void FadeOut(const Ref<SoundPlayer>& player) {
    if (player) player->FadeOut();
  }
  // All lines share one delay, volume and tracking flag, so a change to TrackedSoundSettings
  // affects the whole announcer.
  static void PlayTracked(const Ref<TrackedSound>& prefab, VoiceNode& voice) {
    const TrackedSoundSettings& settings = *voice.Settings;
    Object::Instantiate(prefab)->Play(settings.Delay, settings.Volume, settings.Track);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, PlayerSoundSystem);

}  // namespace game
