#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Counts what each player does for the result, and tells the person which points that brings.
class PracticeDeeds : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;
  void OnStart() override;
  void OnLoss(PracticeFighter& victim) override { lives[victim.Number] = {}; }
  void OnReturn(PracticeFighter& fighter) override;

  void CountHit(PracticeFighter& victim, PracticeFighter& shooter, float damage);
  void CountDestruction(PracticeFighter& victim, PracticeFighter& shooter);

  /// Award: a ScoreAwardEvent. `fill` writes its other fields.
  template <class Award>
  void Reward(PracticeFighter& fighter, int points, const std::function<void(Award&)>& fill = {}) {
    fighter.Result.Priority += points;
    if (!fighter.IsPerson() || !Client.Find(fighter.PlayerId())) return;
    const auto award = Make<Award>(fill);
    award->Amount = points;
    Client.Send(award, {&fighter.PlayerEntity()});
  }

 private:
  struct Life {
    int Streak = 0;           // vehicles destroyed
    std::set<int> Attackers;  // their numbers
  };
  void ShowBadge(const PracticeFighter& fighter, int streak);
  void TellStreak(PracticeFighter& fighter, int streak);
  void TellLeader();
  void RewardSurvival(PracticeFighter& fighter);

  std::map<int, Life> lives;  // the current ones, by the number of the fighter
  int leader = 0;             // who was announced last
};

}  // namespace game
