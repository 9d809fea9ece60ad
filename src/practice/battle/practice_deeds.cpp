/*
 * Turns hits, destructions and survival into results, points and signs of fame. CountHit remembers
 * who hit a vehicle, and CountDestruction uses this to reward helpers besides the shooter. It also
 * raises the shooter's streak and may announce a new leader, whose star is taken away on a loss
 * and given back on return. Streaks and attackers belong to one life and are cleared by OnLoss, so
 * a destruction has to be counted before the victim's loss is handled.
 */
#include "practice/battle/practice_deeds.h"

#include <algorithm>

#include "battle/hud/messages/player_news.h"
#include "battle/hud/score/score_feed.h"
#include "battle/vehicle/body/combined_parts.h"
#include "fx/vehicle_model/badge_effects.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "practice/battle/practice_objects.h"
#include "practice/battle/practice_score.h"

namespace game {

BATTLE_TOPIC(20, PracticeDeeds);

static constexpr int DestructionPoints = 100, AssistPoints = 50;
static constexpr float DamageOfAPoint = 10;

void PracticeDeeds::OnStart() {
  for (PracticeFighter& fighter : Battle.Fighters()) {
    if (fighter.IsHere()) RewardSurvival(fighter);
  }
}

// The leader keeps the title after a loss, but the star was removed with the wreck, so the new
// vehicle needs another one.
void PracticeDeeds::OnReturn(PracticeFighter& fighter) {
  if (fighter.Number == leader) GiveStar(fighter);
  RewardSurvival(fighter);
  // The display shows the score of the current life.
  Tell(fighter, Make<ScoreClearedEvent>());
}

void PracticeDeeds::CountHit(PracticeFighter& victim, PracticeFighter& shooter, float damage) {
  shooter.Result.Damage += static_cast<std::int32_t>(damage);
  lives[victim.Number].Attackers.insert(shooter.Number);
  // Fractions are dropped: 25 damage gives 2 points, and a hit below 10 gives none, though it
  // still counts for an assist.
  const int points = static_cast<int>(damage / DamageOfAPoint);
  if (points > 0) Reward<HitScoreEvent>(shooter, points);
}

void PracticeDeeds::CountDestruction(PracticeFighter& victim, PracticeFighter& shooter) {
  const int streak = ++lives[shooter.Number].Streak;
  ++shooter.Result.Kills;
  shooter.Result.Streak = std::max(shooter.Result.Streak, streak);
  ShowBadge(shooter, streak);
  TellStreak(shooter, streak);
  // Has to follow the increase of Kills above, because the leader is found by comparing them.
  if (!Rules.HasOneLife()) TellLeader();
  Reward<DestructionScoreEvent>(shooter, DestructionPoints, [&](auto& award) {
    award.Name = victim.Result.Name;
    award.Icon = victim.PlayerEntity().GetComponentOf<IconComponent>().Number;
  });
  for (PracticeFighter& helper : Battle.Fighters()) {
    if (&helper == &shooter || !lives[victim.Number].Attackers.contains(helper.Number)) continue;
    ++helper.Result.Assists;
    Reward<AssistScoreEvent>(helper, AssistPoints);
  }
  if (Rules.Mode == BattleModeKind::Teams || Rules.Mode == BattleModeKind::FreeForAll)
    Battle.Topic<PracticeScore>().AddPoint(shooter.Side);
}

/// Shows a badge above a player who has destroyed several vehicles in one life. The client removes the badge.
void PracticeDeeds::ShowBadge(const PracticeFighter& fighter, int streak) {
  // A streak of 2 shows picture 1 and a streak of 6 shows picture 5, as does any longer one. While
  // a badge is still on the vehicle, a further destruction does not replace it.
  constexpr int first = 2, last = 6, pictures = last - first + 1;
  ServerEntity& vehicle = fighter.VehicleEntity();
  if (streak < first || vehicle.HasComponentOf<BadgeValueComponent>()) return;
  Stage.Add(vehicle,
            Make<BadgeValueComponent>([=](auto& badge) { badge.BadgeValue = std::min(streak - 1, pictures); }));
}

void PracticeDeeds::TellStreak(PracticeFighter& fighter, int streak) {
  constexpr int step = 3, points = 50;
  ServerEntity& player = fighter.PlayerEntity();
  const auto write = [=](StreakComponent& value) { value.Count = streak; };
  if (player.HasComponentOf<StreakComponent>()) {
    Stage.Change<StreakComponent>(player, write);
  } else {
    Stage.Add(player, Make<StreakComponent>(write));
  }
  // The event is sent without a number, so the component must hold the new count first.
  Stage.Send(Make<StreakChangedEvent>(), {&player});
  // Only streaks of 3, 6, 9 and so on earn the extra points.
  if (streak % step != 0) return;
  Reward<StreakScoreEvent>(fighter, points, [&](auto& award) {
    award.Name = fighter.Result.Name;
    award.Value = streak;
  });
}

/// Announces a new leader: the player who has destroyed more vehicles than all others.
void PracticeDeeds::TellLeader() {
  const auto killsOf = [](const PracticeFighter& fighter) { return fighter.HasLeft ? 0 : fighter.Result.Kills; };
  const auto& fighters = Battle.Fighters();
  const PracticeFighter& first = *std::ranges::max_element(fighters, {}, killsOf);
  // A tie changes nothing. If the leader has 3 and another player reaches 3, the leader stays;
  // with 4, the other one takes over.
  if (first.Number == leader || std::ranges::count(fighters, killsOf(first), killsOf) > 1) return;
  leader = first.Number;
  // The old star must go first, because GiveStar overwrites the only id by which it can be
  // removed. A leader who is not alive now gets the star in OnReturn.
  TakeStar();
  if (first.IsAlive()) GiveStar(first);
  for (const PracticeStage::Member& member : Stage.Members()) {
    if (ServerEntity* player = Stage.Find(member.Player))
      member.Client.Send(Make<BattleLeaderEvent>([&](auto& news) { news.Name = first.Result.Name; }), {player});
  }
}

/// Puts a star on the leader's vehicle. Wrecks have none.
void PracticeDeeds::GiveStar(const PracticeFighter& fighter) {
  star = Battle.Topic<PracticeObjects>()
             .Share({std::make_shared<VehicleGroupComponent>(fighter.VehicleId()),
                     Make<ExtraPartComponent>([](auto& part) { part.Name = "LeaderStar"; })},
                    "star of the leader")
             .Id();
}

// Resets the id as it removes the star, so a second call does not use the old id again. Without a
// star, Unshare is called with 0.
void PracticeDeeds::TakeStar() { Stage.Unshare(std::exchange(star, 0)); }

void PracticeDeeds::OnLoss(PracticeFighter& victim) {
  lives[victim.Number] = {};
  if (victim.Number == leader) TakeStar();
}

void PracticeDeeds::OnGone(PracticeFighter& left) {
  if (left.Number != leader) return;
  // 0 stands for no leader. The next one is only looked for at the next destruction.
  leader = 0;
  TakeStar();
}

/// Gives points for each minute of a life.
void PracticeDeeds::RewardSurvival(PracticeFighter& fighter) {
  constexpr double time = 60;  // seconds
  constexpr int points = 20;
  // The copied number ties this chain of calls to one life. A player lost after 50 s and back at
  // 55 s gets nothing at 60 s; the chain started by OnReturn pays at 115 s. Without the check,
  // both chains would go on paying.
  Later.After(time, [this, &fighter, life = fighter.Life] {
    if (life != fighter.Life || !fighter.IsAlive()) return;
    Reward<SurvivalScoreEvent>(fighter, points);
    RewardSurvival(fighter);
  });
}

}  // namespace game
