// What a battle is won by: points of a side, or of each player where everybody fights for himself.

#include <algorithm>

#include "battle/hud/battle_status.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/score/participant_standing.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/world/battle_progress.h"
#include "framework/make.h"
#include "model/battle/battle.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "practice/practice_battle.h"

namespace game {

static constexpr int FlagsToWin = 3, DestructionsToWin = 10, PointsToWin = 100;
static constexpr float ExtraTime = 60;                       // seconds
static constexpr double TimeToLook = 10, TimeAfterLoss = 3;  // seconds

// Where there are no sides, each player's number is also the number of his own side. Thus SideId
// and Score work in both kinds of battle.
std::vector<int> PracticeBattle::Sides() const { return HasSides() ? std::vector{1, 2} : numbers; }

void PracticeBattle::ShareGoal() {
  const ClassInfo& mode = ModeRules::TypeForMode(static_cast<std::uint8_t>(rules.Mode));
  // The class of the mode is known only at run time. The cast to a reference throws if that class
  // is not a component, where a cast to a pointer would give null.
  client.Add(Battle(), ComponentPointer(&dynamic_cast<IComponent&>(*mode.Create())));
  if (HasSides()) {
    client.Add(Battle(), Make<TeamBattleMarker>());
    if (HasPoints()) client.Add(Battle(), Make<ManyPointsMarker>());
  } else {
    client.Add(Battle(), Make<FreeForAllMarker>());
    client.Add(Battle(), Make<ScoreLimitComponent>([this](auto& limit) {
                 // With one life the score counts the seconds survived, so its limit is the length
                 // of the battle.
                 limit.Score = HasOneLife() ? static_cast<int>(rules.Length) : ScoreToWin();
               }));
  }
  for (const int side : Sides()) {
    std::vector<ComponentPointer> parts{std::make_shared<TeamGroupComponent>(SideId(side)), Make<TeamScoreComponent>()};
    if (HasSides())
      parts.push_back(Make<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(TeamOf(side)); }));
    if (HasFlags()) {
      parts.push_back(Make<ObjectiveCounterComponent>());
      // With 3 flags to win this is 2: from there on, one more flag wins.
      parts.push_back(Make<ObjectiveThresholdComponent>([](auto& goal) { goal.Threshold = FlagsToWin - 1; }));
    }
    client.Share(SideId(side), parts, "side");
  }
}

// 0 means that no score ends the battle. AddPoint has to test for it, because any score would
// reach 0.
int PracticeBattle::ScoreToWin() const {
  switch (rules.Mode) {
    case BattleModeKind::FreeForAll:
      return DestructionsToWin;
    case BattleModeKind::Flags:
      return FlagsToWin;
    case BattleModeKind::Points:
      return PointsToWin;
    default:
      return 0;
  }
}

void PracticeBattle::AddPoint(int side) {
  ServerEntity& entity = client.Get(SideId(side));
  client.Change<TeamScoreComponent>(entity, [](auto& score) { ++score.Score; });
  client.Send(Make<ScoreChangedEvent>(), {&entity});
  if (!HasSides()) UpdateStanding();
  if (HasFlags()) {
    client.Change<ObjectiveCounterComponent>(entity, [](auto& flags) { ++flags.Count; });
    client.Send(Make<ObjectiveCountedEvent>(), {&entity});
  }
  // In extra time any point wins, whatever the score.
  const bool isWon = hasExtraTime || (ScoreToWin() > 0 && Score(side) >= ScoreToWin());
  // The end waits until the current step is through; for a flag, MoveFlags still has to move the
  // mark of the goal.
  if (isWon) timeline.After(0, [this] { End(TimeToLook); });  // what has led to it comes to its end first
}

/// The first place is 1. Of those who have as many points as each other, the one whose deeds are worth more is ahead.
/// Where everybody has one life, those who still have it are ahead of the others.
int PracticeBattle::PlaceOf(int number) const {
  // Compared from left to right: survival, then points, then priority. Without the rule of one
  // life the first part is false for everybody and decides nothing.
  const auto rankOf = [this](int each) {
    const ResultRecord& result = fighters[each].Result;
    return std::tuple(HasOneLife() && result.Deaths == 0, Score(each), result.Priority);
  };
  // One more than the number of those strictly ahead. Two who are equal at the top both get 1, and
  // the next one gets 3.
  return 1 + static_cast<int>(std::ranges::count_if(numbers, [&](int each) { return rankOf(each) > rankOf(number); }));
}

// Goes by deaths, so the victim's death has to be recorded before RuleOut asks for the count.
int PracticeBattle::CountLiving() const {
  return static_cast<int>(std::ranges::count_if(
      numbers, [this](int number) { return IsHere(number) && fighters[number].Result.Deaths == 0; }));
}

/// Of each life, where nobody has a second one.
void PracticeBattle::CountSeconds() {
  for (const int number : numbers) {
    if (IsAlive(number))
      client.Change<TeamScoreComponent>(client.Get(SideId(number)), [](auto& seconds) { ++seconds.Score; });
  }
}

/// He does not come back. The person sees the end at once.
void PracticeBattle::RuleOut(int victim) {
  if (ServerEntity* player = client.Find(PlayerId(victim))) client.Add(*player, Make<ParticipantOutMarker>());
  UpdateStanding();
  if (victim == Person) Post<StatusTextComponent>("Destroyed. Others fight on");
  if (CountLiving() == 2) Post<HudTextComponent>("Two are left");
  timeline.After(WreckTime, [=, this] {
    // Walks through a copy, so that entries can leave mines during the loop.
    for (const auto& [mine, laid] : std::map(mines)) {
      if (laid.Owner == victim) Vanish(mine);
    }
    for (const EntityId part : {WeaponId(victim), VehicleId(victim)}) client.Unshare(part);
  });
  // With three left, the loss of a bot leaves two, and the battle goes on; the next loss decides
  // it. The loss of the person decides it at once, however many are left.
  if (victim != Person && CountLiving() > 1) return;
  isDecided = true;
  timeline.After(TimeAfterLoss, [this] { End(TimeToLook); });
}

// Writes to each player, since one point can also change the places of others. With one life,
// Present is the number of those still living; otherwise it is the player's place. The first call
// adds the component, and only later ones send the event.
void PracticeBattle::UpdateStanding() {
  for (const int number : numbers) {
    ServerEntity* player = client.Find(PlayerId(number));
    if (!player) continue;
    const auto write = [&](ParticipantCountComponent& standing) {
      standing.Present = HasOneLife() ? CountLiving() : PlaceOf(number);
      standing.Score = Score(number);
    };
    if (!player->HasComponentOf<ParticipantCountComponent>()) {
      client.Add(*player, Make<ParticipantCountComponent>(write));
      continue;
    }
    client.Change<ParticipantCountComponent>(*player, write);
    client.Send(Make<ParticipantCountChangedEvent>(), {player});
  }
}

// 0 stands for no winner: either there are no sides, or they are equal. EndWhenTimeIsUp relies on
// this to tell a draw.
std::uint8_t PracticeBattle::Winner() const {
  if (!HasSides()) return 0;
  const int lead = Score(1) - Score(2);
  return static_cast<std::uint8_t>(lead == 0 ? 0 : TeamOf(lead > 0 ? 1 : 2));
}

/// Equal sides fight on for the next flag.
void PracticeBattle::EndWhenTimeIsUp() {
  // Only a draw between sides with flags is prolonged, and only once.
  if (!HasFlags() || hasExtraTime || Winner() != 0) return End(TimeToLook);
  // From now on AddPoint ends the battle at the next point.
  hasExtraTime = true;
  // The time left and the limit grow by the same 60 s, so that they still fit each other.
  client.Change<BattleTimeComponent>(Battle(), [](auto& time) { time.Left += ExtraTime; });
  client.Change<TimeLimit>(Battle(), [](auto& limit) { limit.Seconds += static_cast<int>(ExtraTime); });
  client.Send(Make<BattleTimeChangedEvent>(), {&Battle()});
  Post<BattleWarningText>("Extra time: the next flag wins");
  // If no flag is brought home by then, the battle ends as a draw.
  timeline.After(ExtraTime, [this] { End(TimeToLook); });
}

void PracticeBattle::HonourWinner() {
  const auto isFirst = [this](int number) { return PlaceOf(number) == 1; };
  // If several share the first place, nobody is marked as the winner.
  if (std::ranges::count_if(numbers, isFirst) != 1) return;
  if (ServerEntity* player = client.Find(PlayerId(*std::ranges::find_if(numbers, isFirst))))
    client.Add(*player, Make<OutcomeWinnerMarker>());
}

void PracticeBattle::SumUpStanding(IdLookupTables& tables) const {
  std::vector<int> order = numbers;
  // Players with the same place keep their order from the list.
  std::ranges::stable_sort(order, {}, [this](int number) { return PlaceOf(number); });
  for (const int number : order) {
    tables.ListC.push_back(fighters[number].Result);
    // Only the copy in the table gets the survived seconds as its priority; the fighter's own
    // record, which PlaceOf compares, stays as it is.
    if (HasOneLife()) tables.ListC.back().Priority = Score(number);
  }
  // In the sorted list, a second entry with place 1 means that the top is shared.
  const bool isShared = order.size() > 1 && PlaceOf(order[1]) == 1;
  // The outcome is 0 for the only first, 1 for anybody behind, and 2 for a shared first place.
  tables.Personal.Outcome = PlaceOf(Person) > 1 ? 1 : isShared ? 2 : 0;
}

}  // namespace game
