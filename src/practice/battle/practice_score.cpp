/*
 * Keeps the score of the battle, ends the battle when a side has won or time is up, and sums up
 * the result for each person. The score of a side is stored only in the TeamScoreComponent of its
 * entity, so ShareSides has to run before anything asks for a score or a place. AddPoint raises it
 * and checks for victory, while a timer from OnReady covers battles that nobody wins early. Places
 * are not stored: PlaceOf works them out anew from the fighters at each call.
 */
#include "practice/battle/practice_score.h"

#include <algorithm>

#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/score/objective_threshold.h"
#include "battle/hud/score/participant_standing.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/world/battle_progress.h"
#include "model/battle/mode_rules.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "practice/battle/practice_news.h"
#include "practice/practice_player.h"

namespace game {

BATTLE_TOPIC(110, PracticeScore);

static constexpr int FlagsToWin = 3, DestructionsToWin = 10, PointsToWin = 100;

void PracticeScore::ShareSides() {
  const ClassInfo& mode = ModeRules::TypeForMode(static_cast<std::uint8_t>(Rules.Mode));
  // The cast to a reference throws std::bad_cast if the class of the mode is not a component.
  Stage.Add(Battle.Entity(), ComponentPointer(&dynamic_cast<IComponent&>(*mode.Create())));
  if (Rules.HasSides()) {
    Stage.Add(Battle.Entity(), Make<TeamBattleMarker>());
    if (Rules.HasPoints()) Stage.Add(Battle.Entity(), Make<ManyPointsMarker>());
  } else {
    Stage.Add(Battle.Entity(), Make<FreeForAllMarker>());
    Stage.Add(Battle.Entity(), Make<ScoreLimitComponent>([this](auto& limit) {
                // With one life, the limit holds the length of the battle and not a number of
                // points.
                limit.Score = Rules.HasOneLife() ? static_cast<int>(Rules.Length) : ToWin();
              }));
  }
  // The set keeps one entry for each side, however many fighters it has. A side without a fighter
  // gets no entity, so the fighters must be known by now.
  std::set<int> sides;
  for (const PracticeFighter& fighter : Battle.Fighters()) sides.insert(fighter.Side);
  for (const int side : sides) ShareSide(side);
}

void PracticeScore::ShareSide(int side) {
  std::vector<ComponentPointer> parts{std::make_shared<TeamGroupComponent>(Battle.SideId(side)),
                                      Make<TeamScoreComponent>()};
  if (Rules.HasSides())
    parts.push_back(
        Make<TeamComponent>([&](auto& team) { team.Team = static_cast<std::uint8_t>(Battle.TeamOf(side)); }));
  if (Rules.HasFlags()) {
    parts.push_back(Make<ObjectiveCounterComponent>());
    // The threshold is 3 - 1 = 2 flags, one short of victory.
    parts.push_back(Make<ObjectiveThresholdComponent>([](auto& goal) { goal.Threshold = FlagsToWin - 1; }));
  }
  if (Rules.HasPoints()) parts.push_back(Make<AnnouncementCodeComponent>([](auto& code) { code.Code = PointsToWin; }));
  Stage.Share(Battle.SideId(side), parts, "side");
}

void PracticeScore::OnReady() {
  if (!Rules.HasSides()) UpdateStanding();
  // The length counts from the start of the fight, so the delay before it is added.
  Later.After(PracticeBattle::StartDelay + Rules.Length, [this] { EndWhenTimeIsUp(); });
}

void PracticeScore::OnStart() {
  if (!Rules.HasSides()) Later.Every(1, [this] { UpdateStanding(); });  // hits can also change the places
}

int PracticeScore::Of(int side) const {
  return Stage.Get(Battle.SideId(side)).GetComponentOf<TeamScoreComponent>().Score;
}

// 0 means that no score ends the battle; AddPoint checks for this, as otherwise any score would be
// enough.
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
  ServerEntity& entity = Stage.Get(Battle.SideId(side));
  Stage.Change<TeamScoreComponent>(entity, [](auto& score) { ++score.Score; });
  Stage.Send(Make<ScoreChangedEvent>(), {&entity});
  if (!Rules.HasSides()) UpdateStanding();
  if (Rules.HasFlags()) {
    Stage.Change<ObjectiveCounterComponent>(entity, [](auto& flags) { ++flags.Count; });
    Stage.Send(Make<ObjectiveCountedEvent>(), {&entity});
  }
  // Extra time begins only at equal scores, so the first point in it decides the battle.
  const bool isWon = hasExtraTime || (ToWin() > 0 && Of(side) >= ToWin());
  if (isWon) Battle.EndAfter(0);  // later in this step, so that the messages about the last point are sent first
}

// The place is one more than the number of fighters with a better rank. Equal ranks share a place:
// with the scores 5, 5 and 3, the places are 1, 1 and 3. Tuples compare from left to right: with
// one life, those never destroyed come first, then the score of the side counts, then the
// fighter's own Priority. Fighters who have left push nobody down.
int PracticeScore::PlaceOf(const PracticeFighter& fighter) const {
  const auto rankOf = [this](const PracticeFighter& each) {
    return std::tuple(Rules.HasOneLife() && each.Result.Deaths == 0, Of(each.Side), each.Result.Priority);
  };
  return 1 + static_cast<int>(std::ranges::count_if(Battle.Fighters(), [&](const PracticeFighter& each) {
           return !each.HasLeft && rankOf(each) > rankOf(fighter);
         }));
}

int PracticeScore::CountLiving() const {
  return static_cast<int>(std::ranges::count_if(
      Battle.Fighters(), [](const PracticeFighter& each) { return each.IsHere() && each.Result.Deaths == 0; }));
}

// The first call for a player adds the component, later ones change it and send an event. With one
// life, Present is the number of fighters still living; otherwise it is the place of this player.
void PracticeScore::UpdateStanding() {
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    ServerEntity* player = Stage.Find(fighter.PlayerId());
    if (!player) continue;
    const auto write = [&](ParticipantCountComponent& standing) {
      standing.Present = Rules.HasOneLife() ? CountLiving() : PlaceOf(fighter);
      standing.Score = Of(fighter.Side);
    };
    if (!player->HasComponentOf<ParticipantCountComponent>()) {
      Stage.Add(*player, Make<ParticipantCountComponent>(write));
      continue;
    }
    Stage.Change<ParticipantCountComponent>(*player, write);
    Stage.Send(Make<ParticipantCountChangedEvent>(), {player});
  }
}

// Returns 0 for a draw and for a battle without sides. EndWhenTimeIsUp relies on 0 to recognise
// equal scores.
std::uint8_t PracticeScore::Winner() const {
  if (!Rules.HasSides()) return 0;
  const int lead = Of(1) - Of(2);
  return static_cast<std::uint8_t>(lead == 0 ? 0 : Battle.TeamOf(lead > 0 ? 1 : 2));
}

/// Ends the battle. If two sides have equal numbers of flags, they get extra time first.
void PracticeScore::EndWhenTimeIsUp() {
  constexpr float extraTime = 60;  // seconds
  // The flag hasExtraTime allows one extension: the second call, 60 seconds later, ends the battle
  // even if the scores are still equal.
  if (!Rules.HasFlags() || hasExtraTime || Winner() != 0) return Battle.End();
  hasExtraTime = true;
  ServerEntity& battle = Battle.Entity();
  // The time left and the time limit grow by the same 60 seconds, so that they stay in step.
  Stage.Change<BattleTimeComponent>(battle, [](auto& time) { time.Left += extraTime; });
  Stage.Change<TimeLimit>(battle, [](auto& limit) { limit.Seconds += static_cast<int>(extraTime); });
  Stage.Send(Make<BattleTimeChangedEvent>(), {&battle});
  Battle.Topic<PracticeNews>().Announce("Extra time: the next flag wins");
  Later.After(extraTime, [this] { EndWhenTimeIsUp(); });
}

void PracticeScore::HonourWinner() const {
  if (Rules.HasSides()) return;
  std::vector<const PracticeFighter*> first;
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (!fighter.HasLeft && PlaceOf(fighter) == 1) first.push_back(&fighter);
  }
  // If several fighters share the first place, nobody is marked as the winner.
  if (first.size() != 1) return;
  if (ServerEntity* player = Stage.Find(first[0]->PlayerId())) Stage.Add(*player, Make<OutcomeWinnerMarker>());
}

IdLookupTables PracticeScore::SumUp(const PracticeFighter& person) const {
  IdLookupTables tables;
  tables.Mode = Rules.Mode;
  tables.KindCode = static_cast<std::uint8_t>(tables.Mode);
  tables.Personal.GainedPoints = person.Result.Priority;
  Rules.HasSides() ? SumUpSides(person, tables) : SumUpStanding(person, tables);
  return tables;
}

/// Returns the result of a player, as the person sees it: the own result belongs to the user.
static ResultRecord RecordFor(const PracticeFighter& person, const PracticeFighter& fighter) {
  // This is a copy, so the new id does not reach the fighter's own result.
  ResultRecord record = fighter.Result;
  if (&fighter == &person) record.RecordId = PracticePlayer::UserId;
  return record;
}

void PracticeScore::SumUpSides(const PracticeFighter& person, IdLookupTables& tables) const {
  // The sides are 1 and 2, so 3 minus one gives the other.
  const int own = Of(person.Side), others = Of(3 - person.Side);
  tables.OwnSide = 2;  // 2: the side of the person is in `ListA`
  tables.ScoreA = others, tables.ScoreB = own;
  // The outcome is 0 for a victory, 1 for a defeat and 2 for a draw: 3 flags against 1 give 0.
  tables.Personal.Outcome = own > others ? 0 : own < others ? 1 : 2;
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (fighter.HasLeft) continue;
    (fighter.Side == person.Side ? tables.ListA : tables.ListB).push_back(RecordFor(person, fighter));
  }
  for (auto* side : {&tables.ListA, &tables.ListB}) {
    std::ranges::stable_sort(*side, std::greater(), &ResultRecord::Priority);
  }
}

void PracticeScore::SumUpStanding(const PracticeFighter& person, IdLookupTables& tables) const {
  std::vector<const PracticeFighter*> order;
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (!fighter.HasLeft) order.push_back(&fighter);
  }
  std::ranges::stable_sort(order, {}, [this](const PracticeFighter* fighter) { return PlaceOf(*fighter); });
  for (const PracticeFighter* fighter : order) {
    tables.ListC.push_back(RecordFor(person, *fighter));
    // Only the copy in the list changes here. PlaceOf still reads the real Priority from the
    // fighters, so the outcome below is not affected.
    if (Rules.HasOneLife()) tables.ListC.back().Priority = Of(fighter->Side);
  }
  // The list is sorted by place, so a shared first place shows in its second entry. For the places
  // 1, 1 and 3, the first two people get 2 for a draw and the third gets 1 for a defeat; a sole
  // leader gets 0.
  const bool isShared = order.size() > 1 && PlaceOf(*order[1]) == 1;
  tables.Personal.Outcome = PlaceOf(person) > 1 ? 1 : isShared ? 2 : 0;
}

}  // namespace game
