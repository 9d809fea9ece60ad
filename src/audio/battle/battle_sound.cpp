/*
 * Chooses music and short signals from the events of a battle. Two marker components on the
 * battle's entity stand for pending countdowns, which are checked in each frame. When one runs
 * out, its marker is removed and a low-time event is scheduled, and the handler for the kind of
 * battle picks a track from the scores. The playing track is stored in a component on the same
 * entity, through which later handlers replace it or fade it out.
 */
#include "audio/battle/battle_nodes.h"
#include "audio/battle/battle_sound_bank.h"
#include "audio/battle/score_news.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/score/standing.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"

namespace game {

namespace {

/// Plays music and signals that fit the state of the battle. They are equally loud everywhere on the map.
class BattleSoundSystem : public EntityLookup {
 public:
  struct BankNode : Node {
    Has<BattleSoundBankComponent> Sounds;
    const BattleSoundBank& Bank() const { return *Sounds->Bank; }
  };
  struct MapNode : Node {
    Has<MapRootComponent> Map;
    Ref<Transform> Place() const { return Map->Root->GetTransform(); }
  };
  using SideNode = BattleNodes::Side;
  using OwnNode = BattleNodes::OwnVehicle;
  // Matches once the vehicle's parts are shown too, so the greeting waits for that.
  struct ArrivedNode : OwnNode {
    Has<PartsShownMarker> IsThere;
  };
  using BattleNode = NodeWith<BattleComponent>;
  // This node and `PointBattleNode` exclude each other through `ManyPointsMarker`, so a team
  // battle gets its track from only one of the two margins.
  struct TeamBattleNode : BattleNode {
    Has<TeamBattleMarker> IsOfTeams;
    Lacks<ManyPointsMarker> HasFewPoints;
  };
  struct PointBattleNode : BattleNode {
    Has<TeamBattleMarker> IsOfTeams;
    Has<ManyPointsMarker> HasManyPoints;
  };
  struct OpenBattleNode : BattleNode {
    Has<FreeForAllMarker> IsOpen;
  };
  struct TimedNode : BattleNode {
    Has<BattleStartedComponent> Start;
    Has<BattleTimeComponent> Time;
  };
  // The marker means that the countdown is pending. Removing it takes the entity out of this node,
  // which ends the check in each frame.
  struct StartingNode : TimedNode {
    Has<StartCountdownMarker> IsDue;
  };
  struct EndingNode : TimedNode {
    Has<EndCountdownMarker> IsDue;
  };
  using WaitingNode = BattleNodes::Waiting;
  using OverNode = BattleNodes::Over;
  struct TrackNode : Node {
    Has<FaderSoundComponent> Track;
  };
  using Sides = All<NodeList<SideNode>>;

  BattleSoundSystem() {
    On<&BattleSoundSystem::PlayTrackByNarrowMargin>();
    On<&BattleSoundSystem::PlayTrackByWideMargin>();
    On<&BattleSoundSystem::PlayTrackByGap>();
    On<&BattleSoundSystem::PlayWaitingTrack>();
    On<&BattleSoundSystem::PlayWaitingTrackOnNewMap>();
    On<&BattleSoundSystem::FadeOutTrack>();
    On<&BattleSoundSystem::FadeOutAtEnd>();
    On<&BattleSoundSystem::PlayOutcomeSound>();
    On<&BattleSoundSystem::SignalStart>();
    On<&BattleSoundSystem::SignalScore>();
    On<&BattleSoundSystem::SignalObjective>();
    On<&BattleSoundSystem::GreetDriver>();
    On<&BattleSoundSystem::BeginCountdowns>();
    On<&BattleSoundSystem::CheckTimeToStart>();
    On<&BattleSoundSystem::CheckTimeToEnd>();
    On<&BattleSoundSystem::EndCountdowns>();
  }

  void PlayTrackByNarrowMargin(BattleTimeLowEvent&, TeamBattleNode& battle, All<OwnNode> own, Sides sides,
                               All<BankNode> sound, All<MapNode> map) {
    PlayTrackByMargin(battle, *own, sides, *sound, *map, sound->Bank().NarrowMargin);
  }
  void PlayTrackByWideMargin(BattleTimeLowEvent&, PointBattleNode& battle, All<OwnNode> own, Sides sides,
                             All<BankNode> sound, All<MapNode> map) {
    PlayTrackByMargin(battle, *own, sides, *sound, *map, sound->Bank().WideMargin);
  }
  void PlayTrackByGap(BattleTimeLowEvent&, OpenBattleNode& battle, All<OwnNode> own, Sides sides, All<BankNode> sound,
                      All<MapNode> map) {
    const BattleSoundBank& bank = sound->Bank();
    // In a battle of all against all there is no track for losing: without a clear lead, the
    // default track plays.
    Play(battle, LeadsByGap(*own, sides, bank.GapThreshold) ? bank.FirstTrack : bank.DefaultTrack, bank, *map);
  }
  // Needs the map as the place of the sound. If the map comes after the battle, the next handler
  // starts the track instead.
  void PlayWaitingTrack(ComponentAddedEvent&, WaitingNode& battle, All<BankNode> sound, All<MapNode> map) {
    Play(battle, sound->Bank().DefaultTrack, sound->Bank(), *map);
  }

  /// Starts the track for waiting players when the map is loaded. In most battles, the battle's entity arrives earlier.
  void PlayWaitingTrackOnNewMap(ComponentAddedEvent&, MapNode& map, All<WaitingNode> battle, All<BankNode> sound) {
    Play(*battle, sound->Bank().DefaultTrack, sound->Bank(), map);
  }

  // `Self` asks for a track on the same entity, so a battle without one is skipped.
  void FadeOutTrack(ComponentRemovedEvent&, WaitingNode&, Self<TrackNode> battle) { FadeOut(*battle); }
  void FadeOutAtEnd(ComponentAddedEvent&, OverNode&, Self<TrackNode> battle) { FadeOut(*battle); }

  void PlayOutcomeSound(ComponentAddedEvent&, OverNode&, All<OwnNode> own, Sides sides, All<BankNode> sound,
                        All<MapNode> map) {
    const auto standing = StandingOf<TieStanding>(*own, sides);
    // Stays silent if the player's side is unknown, because neither victory nor defeat can be
    // told.
    if (!standing) return;
    // A tie gets the neutral signal instead of the sound for winning or losing.
    if (standing->AllEqual) {
      sound->Bank().PlaySingle(map->Place(), OutcomeDelay);
    } else {
      sound->Bank().PlaySoundOf(standing->Leading, map->Place(), OutcomeDelay);
    }
  }
  // The end of waiting counts as the start of the battle. The same removal makes `FadeOutTrack`
  // end the waiting track.
  void SignalStart(ComponentRemovedEvent&, WaitingNode&, All<BankNode> sound, All<MapNode> map) {
    sound->Bank().PlaySingle(map->Place());
  }
  void SignalScore(ScoreNewsEvent&, SideNode& side, All<OwnNode> own, All<BankNode> sound, All<MapNode> map) {
    // Points of other sides make no sound.
    if (side.Side->Key == own->Side->Key) sound->Bank().PlaySingle(map->Place());
  }
  void SignalObjective(PlayerTookObjectiveEvent&, Node&, All<BankNode> sound, All<MapNode> map) {
    sound->Bank().PlaySingle(map->Place());
  }
  /// Plays a greeting once in each battle.
  void GreetDriver(ComponentAddedEvent&, ArrivedNode&, All<BattleNode> battle, All<BankNode> sound, All<MapNode> map) {
    if (battle->Entity->HasComponentOf<RandomSoundPlayedMarker>()) return;
    // The marker is on the battle and not on the vehicle, so a new vehicle in the same battle
    // brings no second greeting.
    battle->Entity->AddComponentOf<RandomSoundPlayedMarker>();
    sound->Bank().PlayRandom(map->Place());
  }

  void BeginCountdowns(ComponentAddedEvent&, TimedNode& battle, All<BankNode> sound) {
    // With a threshold of 10 s, a battle that starts in 30 s gets this countdown. One that starts
    // in 4 s or is already running does not, so a late player hears no start track.
    if (TimeToStart(battle) >= sound->Bank().TimeThreshold) battle.Entity->AddComponentIfAbsent<StartCountdownMarker>();
    battle.Entity->AddComponentIfAbsent<EndCountdownMarker>();
  }
  void CheckTimeToStart(FrameEvent&, StartingNode& battle, All<BankNode> sound) {
    // Written as a negation, so that a time that is not a number also returns here.
    if (!(TimeToStart(battle) <= sound->Bank().TimeThreshold)) return;
    // Removed before the event is scheduled, so that each countdown raises it once.
    battle.Entity->RemoveComponentOf<StartCountdownMarker>();
    ScheduleEventOfTypeOnNode<BattleTimeLowEvent>(battle);
  }
  /// Waits for the map and the player's vehicle, because the track for the end of the battle needs both.
  void CheckTimeToEnd(FrameEvent&, EndingNode& battle, All<BankNode> sound, All<MapNode>, All<OwnNode>) {
    // The time to the start is negative once the battle runs: 100 s after the start, with `Left`
    // at 300, the sum is 200 s. So `Left` counts from the start and needs no update in each frame.
    if (!(TimeToStart(battle) + battle.Time->Left <= sound->Bank().TimeThreshold)) return;
    battle.Entity->RemoveComponentOf<EndCountdownMarker>();
    ScheduleEventOfTypeOnNode<BattleTimeLowEvent>(battle);
  }
  // A battle can be over before its time is up. A countdown left behind could then start a track
  // after the final fade-out.
  void EndCountdowns(ComponentAddedEvent&, OverNode& battle) {
    battle.Entity->RemoveComponentIfPresent<StartCountdownMarker>();
    battle.Entity->RemoveComponentIfPresent<EndCountdownMarker>();
  }

 private:
  static constexpr float OutcomeDelay = 0.5f;  // seconds, so that the track can fade out first

  // Positive before the start and negative after it; `CheckTimeToEnd` depends on the sign.
  static float TimeToStart(const TimedNode& battle) {
    return GameTime::Difference(battle.Start->Time, GameTime::Now());
  }

  /// Compares the player's side with the other sides. Returns no value while the server does not share the player's
  /// side.
  template <class Standing, class... Range>
  static std::optional<Standing> StandingOf(const OwnNode& own, const NodeList<SideNode>& sides, Range... range) {
    for (const SideNode& ownSide : sides) {
      if (ownSide.Side->Key != own.Side->Key) continue;
      // Begins with the player's side and its score. `range` passes on what the chosen type needs
      // besides, such as the margin for `NearStanding`.
      Standing standing{ownSide.Entity, ownSide.Score->Score, range...};
      // Visits all sides, the player's own included, so a standing type must expect its own
      // entity.
      for (const SideNode& side : sides) standing.Visit(*side.Entity, side.Score->Score);
      return standing;
    }
    return {};
  }
  /// Whether the player's side leads by at least `gap` points in a battle of all against all.
  static bool LeadsByGap(const OwnNode& own, const NodeList<SideNode>& sides, int gap) {
    struct Entry : SortKeyed {
      EntityId Side;
    };
    std::vector<Entry> entries;
    for (const SideNode& side : sides) entries.push_back({{LeaderFirst(side.Score->Score)}, side.Side->Key});
    // A lead needs a second side to compare with.
    if (entries.size() < 2) return false;
    SafeSort(entries, CompareByKey());
    // The keys rise as the scores fall, so the leader is first, and scores of 12 and 7 give a
    // difference of 5. A gap of 5 is then met, a gap of 6 is not. The cast makes the subtraction
    // 64 bits wide, so that it cannot overflow. With a tie at the top the difference is 0, so no
    // positive gap is met, whichever side is sorted first.
    return entries[0].Side == own.Side->Key && static_cast<std::int64_t>(entries[1].Key) - entries[0].Key >= gap;
  }

  void PlayTrackByMargin(Node& battle, const OwnNode& own, const NodeList<SideNode>& sides, const BankNode& sound,
                         const MapNode& map, int margin) {
    const auto standing = StandingOf<NearStanding>(own, sides, margin);
    if (!standing) return;
    const BattleSoundBank& bank = sound.Bank();
    // Nearness is tested first, so a small lead and a small deficit both give the default track.
    // Only beyond the margin does it matter who leads.
    Play(battle,
         standing->Near      ? bank.DefaultTrack
         : standing->Leading ? bank.FirstTrack
                             : bank.SecondTrack,
         bank, map);
  }
  /// Plays a track instead of the current one.
  static void Play(Node& battle, const Ref<AudioFader>& track, const BattleSoundBank& bank, const MapNode& map) {
    if (FaderSoundComponent* playing = battle.Entity->TryGetComponentOf<FaderSoundComponent>()) {
      // The component can outlive its fader, so the reference is checked. The old track fades out
      // by itself while the new one begins.
      if (playing->Fader) playing->Fader->FadeOutAndStop();
      // Makes room for the component of the new track, which is added below.
      battle.Entity->RemoveComponentOf<FaderSoundComponent>();
    }
    Ref<AudioFader> fader = bank.PlayTrack(track, map.Place());
    battle.Entity->AddComponentOf<FaderSoundComponent>([&](auto& sound) { sound.Fader = fader; });
  }
  static void FadeOut(TrackNode& battle) {
    if (battle.Track->Fader) battle.Track->Fader->FadeOutAndStop();
    // Without the component the entity is no longer a `TrackNode`, so a later event does not fade
    // the same track again.
    battle.Entity->RemoveComponentOf<FaderSoundComponent>();
  }
};

}  // namespace

// Joins the list that `GameSceneSetup` names, at position 500; the system is installed only if an
// installer runs that list.
INSTALL("GameSceneSetup.RegisterSystems", 500, BattleSoundSystem);

}  // namespace game
