#pragma once

#include "framework/install.h"
#include "framework/make.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_part.h"

namespace game {

/// Adds a topic of this class to each battle. Use it in the topic's .cpp. Topics are called in the order of their
/// numbers.
#define BATTLE_TOPIC(Number, Class)                                        \
  static const ::game::BattleTopic::Line INSTALL_NAME(topic, __COUNTER__)( \
      Number, [](::game::PracticeBattle& battle) -> ::game::BattleTopic* { return new Class(battle); })

/// The place to which a topic sends a bot.
struct BotGoal {
  Vector3 Place;
  bool IsThere = false;
};

/// Handles one topic of a battle on the practice map: shares entities with the client, acts during the battle, and
/// answers some of the client's events.
class BattleTopic : public PracticePart<BattleTopic, PracticeBattle> {
 public:
  explicit BattleTopic(PracticeBattle& battle)
      : Battle(battle), Client(battle.Client), Later(battle.Later), Rules(battle.Rules) {}
  virtual ~BattleTopic() = default;

  virtual void OnReady() {}                            // the client has loaded the map and knows all vehicles
  virtual void OnStart() {}                            // the countdown is over
  virtual void BeforeLoss(PracticeFighter& victim) {}  // the victim's vehicle can still drive
  virtual void OnLoss(PracticeFighter& victim) {}      // the victim's vehicle is a wreck
  virtual void OnReturn(PracticeFighter& fighter) {}   // the player has a new vehicle
  virtual void OnCommand(INetCommand& command) {}

  // PracticeBots asks all topics, and uses the first answer that is not empty.
  virtual std::optional<BotGoal> GoalOf(const PracticeFighter& bot) { return {}; }
  virtual PracticeFighter* PreyOf(const PracticeFighter& bot) { return nullptr; }  // enemy to hunt, or null

 protected:
  /// Answers an event that is sent to a player, or to the player's vehicle or weapon.
  template <class E>
  void AnswerFighter(std::function<void(E& event, PracticeFighter& fighter)> answer) {
    Answer<E>([answer, this](E& event, const Targets& targets) {
      if (PracticeFighter* fighter = targets.empty() ? nullptr : Battle.FighterOf(targets.front()))
        answer(event, *fighter);
    });
  }

  PracticeBattle& Battle;
  ServerClient& Client;
  Timeline& Later;  // cleared when the battle ends
  const PracticeRules& Rules;
};

}  // namespace game
