#include "practice/battle/practice_score.h"

#include <algorithm>

#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/score/participant_standing.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/world/battle_progress.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "practice/battle/practice_news.h"

namespace game {

BATTLE_TOPIC(110, PracticeScore);

static constexpr int FlagsToWin = 3, DestructionsToWin = 10, PointsToWin = 100;

void PracticeScore::ShareSides() {
  const ClassInfo& mode = ModeRules::TypeForMode(static_cast<std::uint8_t>(Rules.Mode));
  Client.Add(Battle.Entity(), ComponentPointer(&dynamic_cast<IComponent&>(*mode.Create())));
  if (Rules.HasSides()) {
    Client.Add(Battle.Entity(), Make<TeamBattleMarker>());
    if (Rules.HasPoints()) Client.Add(Battle.Entity(), Make<ManyPointsMarker>());
  } else {
    Client.Add(Battle.Entity(), Make<FreeForAllMarker>());
    Client.Add(Battle.Entity(), Make<ScoreLimitComponent>([this](auto& limit) {
                 limit.Score = Rules.HasOneLife() ? static_cast<int>(Rules.Length) : ToWin();
               }));
  }
  std::set<int> sides;
  for (const PracticeFighter& fighter : Battle.Fighters()) sides.insert(fighter.Side);
  for (const int side : sides) {
    std::vector<ComponentPointer> parts{std::make_shared<TeamGroupComponent>(Battle.SideId(side)),
                                        Make<TeamScoreComponent>()};
    if (Rules.HasSides())
      parts.push_back(
          Make<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(Battle.TeamOf(side)); }));
    if (Rules.HasFlags()) {
      parts.push_back(Make<ObjectiveCounterComponent>());
      parts.push_back(Make<ObjectiveThresholdComponent>([](auto& goal) { goal.Threshold = FlagsToWin - 1; }));
    }
    Client.Share(Battle.SideId(side), parts, "side");
  }
}

void PracticeScore::OnReady() {
  if (!Rules.HasSides()) UpdateStanding();
  Later.After(PracticeBattle::StartDelay + Rules.Length, [this] { EndWhenTimeIsUp(); });
}

void PracticeScore::OnStart() {
  if (!Rules.HasSides()) Later.Every(1, [this] { UpdateStanding(); });  // hits can also change the places
}

int PracticeScore::Of(int side) const {
  return Client.Get(Battle.SideId(side)).GetComponentOf<TeamScoreComponent>().Score;
}

int PracticeScore::ToWin() const {
  switch (Rules.Mode) {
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

void PracticeScore::AddPoint(int side) {
  ServerEntity& entity = Client.Get(Battle.SideId(side));
  Client.Change<TeamScoreComponent>(entity, [](auto& score) { ++score.Score; });
  Client.Send(Make<ScoreChangedEvent>(), {&entity});
  if (!Rules.HasSides()) UpdateStanding();
  if (Rules.HasFlags()) {
    Client.Change<ObjectiveCounterComponent>(entity, [](auto& flags) { ++flags.Count; });
    Client.Send(Make<ObjectiveCountedEvent>(), {&entity});
  }
  const bool isWon = hasExtraTime || (ToWin() > 0 && Of(side) >= ToWin());
  if (isWon) Battle.EndAfter(0);  // later in this step, so that the messages about the last point are sent first
}

/// Returns the place of a player, from 1. If scores are equal, the points for deeds decide. If each player has one
/// life, living players are ahead of the others.
int PracticeScore::PlaceOf(const PracticeFighter& fighter) const {
  const auto rankOf = [this](const PracticeFighter& each) {
    return std::tuple(Rules.HasOneLife() && each.Result.Deaths == 0, Of(each.Side), each.Result.Priority);
  };
  return 1 + static_cast<int>(std::ranges::count_if(
                 Battle.Fighters(), [&](const PracticeFighter& each) { return rankOf(each) > rankOf(fighter); }));
}

int PracticeScore::CountLiving() const {
  return static_cast<int>(std::ranges::count_if(
      Battle.Fighters(), [](const PracticeFighter& each) { return each.IsHere() && each.Result.Deaths == 0; }));
}

void PracticeScore::UpdateStanding() {
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    ServerEntity* player = Client.Find(fighter.PlayerId());
    if (!player) continue;
    const auto write = [&](ParticipantCountComponent& standing) {
      standing.Present = Rules.HasOneLife() ? CountLiving() : PlaceOf(fighter);
      standing.Score = Of(fighter.Side);
    };
    if (!player->HasComponentOf<ParticipantCountComponent>()) {
      Client.Add(*player, Make<ParticipantCountComponent>(write));
      continue;
    }
    Client.Change<ParticipantCountComponent>(*player, write);
    Client.Send(Make<ParticipantCountChangedEvent>(), {player});
  }
}

std::uint8_t PracticeScore::Winner() const {
  if (!Rules.HasSides()) return 0;
  const int lead = Of(1) - Of(2);
  return static_cast<std::uint8_t>(lead == 0 ? 0 : Battle.TeamOf(lead > 0 ? 1 : 2));
}

/// Ends the battle. If two sides have equal numbers of flags, they get extra time first.
void PracticeScore::EndWhenTimeIsUp() {
  constexpr float extraTime = 60;  // seconds
  if (!Rules.HasFlags() || hasExtraTime || Winner() != 0) return Battle.End(PracticeBattle::TimeToLook);
  hasExtraTime = true;
  ServerEntity& battle = Battle.Entity();
  Client.Change<BattleTimeComponent>(battle, [](auto& time) { time.Left += extraTime; });
  Client.Change<TimeLimit>(battle, [](auto& limit) { limit.Seconds += static_cast<int>(extraTime); });
  Client.Send(Make<BattleTimeChangedEvent>(), {&battle});
  Battle.Topic<PracticeNews>().Post<BattleWarningText>("Extra time: the next flag wins");
  Later.After(extraTime, [this] { EndWhenTimeIsUp(); });
}

void PracticeScore::HonourWinner() const {
  if (Rules.HasSides()) return;
  const bool othersFightOn = Rules.HasOneLife() && Battle.Person().Result.Deaths > 0 && CountLiving() > 1;
  if (othersFightOn) return;
  std::vector<const PracticeFighter*> first;
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (PlaceOf(fighter) == 1) first.push_back(&fighter);
  }
  if (first.size() != 1) return;
  if (ServerEntity* player = Client.Find(first[0]->PlayerId())) Client.Add(*player, Make<OutcomeWinnerMarker>());
}

IdLookupTables PracticeScore::SumUp() const {
  IdLookupTables tables;
  tables.Mode = Rules.Mode;
  tables.KindCode = static_cast<std::uint8_t>(tables.Mode);
  tables.Personal.GainedPoints = Battle.Person().Result.Priority;
  Rules.HasSides() ? SumUpSides(tables) : SumUpStanding(tables);
  return tables;
}

void PracticeScore::SumUpSides(IdLookupTables& tables) const {
  const int own = Of(1), others = Of(2);
  tables.OwnSide = 2;  // 2: the human player's side is in `ListA`
  tables.ScoreA = others, tables.ScoreB = own;
  tables.Personal.Outcome = own > others ? 0 : own < others ? 1 : 2;
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    (fighter.Side == 1 ? tables.ListA : tables.ListB).push_back(fighter.Result);
  }
  for (auto* side : {&tables.ListA, &tables.ListB}) {
    std::ranges::stable_sort(*side, std::greater(), &ResultRecord::Priority);
  }
}

void PracticeScore::SumUpStanding(IdLookupTables& tables) const {
  std::vector<const PracticeFighter*> order;
  for (const PracticeFighter& fighter : Battle.Fighters()) order.push_back(&fighter);
  std::ranges::stable_sort(order, {}, [this](const PracticeFighter* fighter) { return PlaceOf(*fighter); });
  for (const PracticeFighter* fighter : order) {
    tables.ListC.push_back(fighter->Result);
    if (Rules.HasOneLife()) tables.ListC.back().Priority = Of(fighter->Side);
  }
  const bool isShared = order.size() > 1 && PlaceOf(*order[1]) == 1;
  tables.Personal.Outcome = PlaceOf(Battle.Person()) > 1 ? 1 : isShared ? 2 : 0;
}

}  // namespace game
