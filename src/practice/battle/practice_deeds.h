#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Counts what each player does, for the result. Shows people the points for their deeds.
class PracticeDeeds : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;
  void OnStart() override;
  void OnLoss(PracticeFighter& victim) override;
  void OnReturn(PracticeFighter& fighter) override;
  void OnGone(PracticeFighter& left) override;

  void CountHit(PracticeFighter& victim, PracticeFighter& shooter, float damage);
  void CountDestruction(PracticeFighter& victim, PracticeFighter& shooter);

  /// `Award` is a subclass of ScoreAwardEvent. `fill` writes all fields except the amount.
  template <class Award>
  void Reward(PracticeFighter& fighter, int points, const std::function<void(Award&)>& fill = {}) {
    fighter.Result.Priority += points;
    const auto award = Make<Award>(fill);
    award->Amount = points;
    Tell(fighter, award);
  }

 private:
  struct Life {
    int Streak = 0;           // vehicles destroyed
    std::set<int> Attackers;  // numbers of the players who hit the vehicle
  };
  void ShowBadge(const PracticeFighter& fighter, int streak);
  void TellStreak(PracticeFighter& fighter, int streak);
  void TellLeader();
  void GiveStar(const PracticeFighter& fighter);
  void TakeStar();
  void RewardSurvival(PracticeFighter& fighter);

  std::map<int, Life> lives;  // current lives, by the number of the player
  int leader = 0;             // number of the player who was announced last
  EntityId star = 0;          // on the leader's vehicle
};

}  // namespace game
