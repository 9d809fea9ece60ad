#pragma once

#include <deque>
#include <set>

#include "practice/battle/practice_fighter.h"
#include "services/loop/game_time.h"

namespace game {

class BattleTopic;

/// A battle on the practice map: the players, their health, and the end. Topics do everything else (practice_topic.h).
/// Player 1 is the human player, all others are bots. Players 1 to 3 fight against players 4 to 6. Smaller battles lack
/// the last players of each side. In larger battles, further players with odd numbers join the human player's side.
/// Without sides, each player is a side.
class PracticeBattle {
 public:
  static constexpr double Length = PracticeRules().Length;  // default, in seconds
  static int& VehicleCount();                               // default, from 6 to 40

  /// Uses up to 1000 ids above `idsAbove`. `battle` is the number of the battle: each battle has other sides and
  /// places.
  PracticeBattle(ServerClient& client, double now, EntityId idsAbove, int battle, const PracticeRules& rules,
                 const PracticeVehicle& own);
  ~PracticeBattle();
  void Advance(double seconds) { Later.AdvanceTo(seconds); }
  void OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets);
  void OnCommand(INetCommand& command);
  bool IsOver() const { return isOver; }
  bool IsLeft() const { return isLeft; }                   // the player left before the outcome
  const IdLookupTables& Result() const { return result; }  // complete when the battle is over

  // Members that topics use.
  ServerClient& Client;
  Timeline Later;
  const PracticeRules Rules;
  const int Number;  // of the battle
  const int Level;   // of the human player

  template <class T>
  T& Topic() const {
    for (const auto& topic : topics) {
      if (auto* found = dynamic_cast<T*>(topic.get())) return *found;
    }
    throw platform::KeyNotFoundError("the battle has no topic of the requested class");
  }
  /// Asks all topics, and returns the first answer that is not empty.
  template <class Answer>
  Answer Ask(Answer (BattleTopic::*question)(const PracticeFighter&), const PracticeFighter& about) const {
    for (const auto& topic : topics) {
      if (Answer answer = (topic.get()->*question)(about)) return answer;
    }
    return {};
  }
  EntityId IdOf(int place) const { return first + place; }
  ServerEntity& Entity() const { return Client.Get(IdOf(1)); }

  std::deque<PracticeFighter>& Fighters() { return fighters; }
  const std::deque<PracticeFighter>& Fighters() const { return fighters; }
  PracticeFighter& Person() { return fighters.front(); }
  PracticeFighter* FighterOf(const EntityPointer& entity);  // null unless it is a player, a vehicle or a weapon
  /// Without sides, each player is a side. Up to 40 sides need ids that nothing else uses.
  EntityId SideId(int side) const { return IdOf((Rules.HasSides() ? 10 : 400) + side); }
  int TeamOf(int side) const { return side == 1 ? Rules.Team : 3 - Rules.Team; }
  float BackOf(int side) const { return (side + Number) % 2 == 1 ? -1 : 1; }  // sign of Z where the side starts

  void Heal(PracticeFighter& fighter, float health);
  void Damage(PracticeFighter& victim, PracticeFighter& shooter, float amount);
  void Burn(PracticeFighter& victim, float amount);  // no player gets points for the damage
  // `news` tells the player why the vehicle is lost.
  void Lose(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news);
  // `secondsToLook`: how long the outcome is shown.
  void End(double secondsToLook);
  /// Ends the battle after `pause`, in seconds. A player who leaves before that still gets the result.
  void EndAfter(double pause);
  static constexpr double StartDelay = 5, WreckTime = 5, TimeToLook = 10;  // seconds

 private:
  void Introduce(int number, const PracticeVehicle& own);
  int ChooseOther(int side, int number);  // index in PracticePlayer::Others; higher for a player without a profile
  void ShareMap();
  void Begin();
  void ShareFighter(const PracticeFighter& fighter);
  void Start();
  void SetHealth(PracticeFighter& fighter, float health);
  void Destroy(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news);
  void ReviveLater(PracticeFighter& victim);
  void Revive(PracticeFighter& victim);
  void UnshareAll();

  const EntityId first;
  std::vector<std::unique_ptr<BattleTopic>> topics;
  std::deque<PracticeFighter> fighters;
  std::set<int> chosenOthers;
  bool hasBegun = false, isDecided = false, isOver = false, isLeft = false;
  IdLookupTables result;
};

/// Converts seconds of the server's clock to the clock that this program uses.
GameTime MomentOf(double serverSeconds);

}  // namespace game
