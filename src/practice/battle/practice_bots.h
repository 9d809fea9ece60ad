#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Leads the bots. The game of one member drives their vehicles; this class decides where they drive and which enemy
/// they hunt.
class PracticeBots : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;
  void OnStart() override;
  void OnLoss(PracticeFighter& victim) override;
  void OnJoin(PracticeFighter&) override { AdjustAccuracy(); }
  void OnGone(PracticeFighter&) override { AdjustAccuracy(); }
  void OnCommand(INetCommand& command) override;

  std::vector<ComponentPointer> PartsOf(const PracticeFighter& bot) const;  // for the bot's vehicle
  void Lose(const PracticeFighter& hidden, double seconds);

 private:
  struct Progress {
    Vector3 Place;          // the vehicle has stayed near it since `PlaceSince`
    double PlaceSince = 0;  // seconds
    double BacksUntil = 0;  // seconds; a vehicle that was stuck drives backwards until then
  };
  float AccuracyOf(const PracticeFighter& bot) const;
  void AdjustAccuracy();
  const PracticeFighter& FirstTargetOf(const PracticeFighter& bot) const;
  PracticeFighter* TargetOf(const PracticeFighter& bot) const;  // may be null
  void ChooseTarget(const PracticeFighter& bot);
  void Hunt(const PracticeFighter& bot, const PracticeFighter& target);
  void Lead(const PracticeFighter& bot);
  void FollowTarget(const PracticeFighter& bot);
  void AvoidObstacle(const PracticeFighter& bot);
  void DriveTo(const PracticeFighter& bot, BotGoal goal);

  std::map<int, Progress> progress;  // by the number of the bot
};

}  // namespace game
