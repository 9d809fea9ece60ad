#pragma once

#include "framework/install.h"
#include "framework/make.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_part.h"

namespace game {

/// Gives each battle a topic of this class, in its .cpp. Topics have their turn by number.
#define BATTLE_TOPIC(Number, Class)                                        \
  static const ::game::BattleTopic::Line INSTALL_NAME(topic, __COUNTER__)( \
      Number, [](::game::PracticeBattle& battle) -> ::game::BattleTopic* { return new Class(battle); })

/// Where a topic sends a bot.
struct BotGoal {
  Vector3 Place;
  bool IsThere = false;
};

/// One topic of a battle on the practice map: what it shares with the client, what it does meanwhile, and which of the
/// client's events it answers.
class BattleTopic : public PracticePart<BattleTopic, PracticeBattle> {
 public:
  explicit BattleTopic(PracticeBattle& battle)
      : Battle(battle), Client(battle.Client), Later(battle.Later), Rules(battle.Rules) {}
  virtual ~BattleTopic() = default;

  virtual void OnReady() {}                            // the client has loaded the map and knows all vehicles
  virtual void OnStart() {}                            // the countdown is over
  virtual void BeforeLoss(PracticeFighter& victim) {}  // its vehicle can still drive
  virtual void OnLoss(PracticeFighter& victim) {}      // its vehicle is a wreck
  virtual void OnReturn(PracticeFighter& fighter) {}   // with a new vehicle
  virtual void OnCommand(INetCommand& command) {}

  // PracticeBots asks all topics, and takes the first answer.
  virtual std::optional<BotGoal> GoalOf(const PracticeFighter& bot) { return {}; }
  virtual PracticeFighter* PreyOf(const PracticeFighter& bot) { return nullptr; }  // whom it should hunt; may be null

 protected:
  /// Answers events that are sent to a player, or to its vehicle or weapon.
  template <class E>
  void AnswerFighter(std::function<void(E& event, PracticeFighter& fighter)> answer) {
    Answer<E>([answer, this](E& event, const Targets& targets) {
      if (PracticeFighter* fighter = targets.empty() ? nullptr : Battle.FighterOf(targets.front()))
        answer(event, *fighter);
    });
  }

  PracticeBattle& Battle;
  ServerClient& Client;
  Timeline& Later;  // is cleared when the battle ends
  const PracticeRules& Rules;
};

}  // namespace game
