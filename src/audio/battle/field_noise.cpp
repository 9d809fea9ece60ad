/*
 * Gives each map a noise object and switches between its players as the battle goes on. Spawn adds
 * a FieldNoiseComponent, which leads CreateSwitch to add a SoundSwitch that holds the calm player,
 * not started yet. The end of the waiting time or a frame in a running battle starts it. From then
 * on, scores and the loss of the player's vehicle change the current player, until the end of the
 * battle closes the switch.
 */
#include "audio/battle/field_noise.h"

#include "audio/battle/battle_nodes.h"
#include "audio/battle/score_news.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(FieldNoise);

// If nothing was started yet, there is no old sound to fade out and the new player starts
// directly. HasCurrent is then set, so a later StartCurrent has no effect.
void SoundSwitch::SwitchTo(const Ref<SoundPlayer>& player) {
  if (Finished) return;
  if (HasCurrent) {
    // Two scores in a row by the same side leave its sound running instead of fading it out and
    // in.
    if (Current == player) return;
    Current->FadeOut();
  }
  Current = player;
  HasCurrent = true;
  player->FadeIn();
}
void SoundSwitch::StartCurrent() {
  if (HasCurrent || Finished) return;
  HasCurrent = true;
  Current->FadeIn();
}
// Needs a Current that is not null, which the caller checks. Once Finished is set, SwitchTo and
// StartCurrent return at once.
void SoundSwitch::Finish() {
  Finished = true;
  Current->FadeOut();
}

namespace {

using OwnNode = BattleNodes::OwnVehicle;
using SideNode = BattleNodes::Side;
using WaitingNode = BattleNodes::Waiting;
using OverNode = BattleNodes::Over;

/// Plays the distant noise of the battlefield. It depends on the side that scored last.
class SoundSwitchSystem : public EntityLookup {
 public:
  struct SettingsNode : Node {
    Has<FieldNoiseSettings> Settings;
  };
  struct MapNode : Node {
    Has<MapRootComponent> Map;
  };
  struct NoiseNode : Node {
    Has<FieldNoiseComponent> Field;
  };
  struct SwitchNode : NoiseNode {
    Has<SoundSwitch> Switch;
  };
  struct RunningNode : Node {
    Has<BattleComponent> IsBattle;
    Has<BattleStartedComponent> Start;
    Lacks<BattleWaitingComponent> IsNotWaiting;
    Lacks<OutcomeRecord> IsNotOver;
  };
  struct DeadNode : OwnNode {
    Has<DestroyedComponent> IsDead;
  };
  SoundSwitchSystem() {
    On<&SoundSwitchSystem::Spawn>();
    On<&SoundSwitchSystem::CreateSwitch>();
    On<&SoundSwitchSystem::Start>();
    On<&SoundSwitchSystem::StartInRunningBattle>();
    On<&SoundSwitchSystem::SwitchByOwner>();
    On<&SoundSwitchSystem::SwitchToOthers>();
    On<&SoundSwitchSystem::Finish>();
  }

  void Spawn(ComponentAddedEvent&, MapNode& map, All<SettingsNode> sound) {
    Ref<FieldNoise> noise = Object::Instantiate(sound->Settings->Prefab);
    SceneObjectUtil::AttachAndReset(noise->GetTransform(), map.Map->Root->GetTransform());
    // Both slots are filled before the component is added below, because the handlers that depend
    // on it ask them for Player().
    for (const Ref<PlayerSlot>& slot : {noise->OtherSide, noise->OwnSide}) slot->SpawnInto(noise->GetTransform());
    map.Entity->AddComponentOf<FieldNoiseComponent>([&](auto& component) { component.Noise = noise; });
  }
  void CreateSwitch(ComponentAddedEvent&, NoiseNode& map) {
    map.Entity->AddComponentOf<SoundSwitch>([&](auto& change) { change.Current = map.Field->Noise->Calm; });
  }

  void Start(ComponentRemovedEvent&, WaitingNode&, All<SwitchNode> map) { map->Switch->StartCurrent(); }
  /// Starts the noise for a player who joins late. The server can name the start of the battle long before it.
  void StartInRunningBattle(FrameEvent&, SwitchNode& map, All<RunningNode> battle) {
    // With a start at 120, a frame at 100 does nothing and the first one at 120 or later starts
    // the noise. This check runs every frame; HasCurrent limits it to one fade-in.
    if (battle->Start->Time <= GameTime::Now()) map.Switch->StartCurrent();
  }
  void SwitchByOwner(ScoreNewsEvent&, SideNode& side, All<OwnNode> own, All<SwitchNode> map) {
    const FieldNoise& noise = *map->Field->Noise;
    map->Switch->SwitchTo((side.Side->Key == own->Side->Key ? noise.OwnSide : noise.OtherSide)->Player());
  }
  // The loss of the player's own vehicle sounds like a score of the other side, even in battles
  // where ScoreNewsEvent is not sent.
  void SwitchToOthers(ComponentAddedEvent&, DeadNode&, All<SwitchNode> map) {
    map->Switch->SwitchTo(map->Field->Noise->OtherSide->Player());
  }
  void Finish(ComponentAddedEvent&, OverNode&, All<SwitchNode> map) {
    if (map->Switch->Current) map->Switch->Finish();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SoundSwitchSystem);

}  // namespace game
