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

/// Handles one topic of a battle on the practice map: shares entities with the people in the battle, acts during the
/// battle, and answers some of the events that their games send.
class BattleTopic : public PracticePart<BattleTopic, PracticeBattle> {
 public:
  explicit BattleTopic(PracticeBattle& battle)
      : Battle(battle), Stage(battle.Stage), Later(battle.Later), Rules(battle.Rules) {}
  virtual ~BattleTopic() = default;

  virtual void OnReady() {}                            // the countdown begins; all vehicles are shared
  virtual void OnJoin(PracticeFighter& person) {}      // after OnReady: the person has loaded the map
  virtual void OnStart() {}                            // the countdown is over
  virtual void BeforeLoss(PracticeFighter& victim) {}  // the victim's vehicle can still drive
  virtual void OnLoss(PracticeFighter& victim) {}      // the victim's vehicle is a wreck
  virtual void OnReturn(PracticeFighter& fighter) {}   // the player has a new vehicle, or has come later
  virtual void OnGone(PracticeFighter& left) {}        // a person or a bot has left; the vehicle is already unshared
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

  /// Sends an event to the player's entity, but only this person gets it. Does nothing for a bot.
  void Tell(const PracticeFighter& person, std::shared_ptr<EcsEvent> event) {
    if (ServerEntity* player = Stage.Find(person.PlayerId()))
      Stage.SendTo(person.PlayerId(), std::move(event), {player});
  }

  PracticeBattle& Battle;
  PracticeStage& Stage;
  Timeline& Later;  // cleared when the battle ends
  const PracticeRules& Rules;
};

}  // namespace game
