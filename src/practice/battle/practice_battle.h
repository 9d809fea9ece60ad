#pragma once

#include <deque>
#include <set>

#include "practice/battle/practice_fighter.h"
#include "services/loop/game_time.h"

namespace game {

class BattleTopic;

/// A battle on the practice map, as the server leads it: the players, their health, and the end. Topics do everything
/// else (practice_topic.h). Players 1 to 3 are one side, 4 to 6 the other. Smaller battles lack the last players of
/// each side; in larger ones, further players with odd numbers are on the person's side. Without sides, each player is
/// a side of its own.
class PracticeBattle {
 public:
  static constexpr double Length = PracticeRules().Length;  // seconds, of usual ones
  static int& VehicleCount();                               // of usual ones: 6 to 40

  /// Ids begin above this one; 1000 are enough. Sides and places change with the number of the battle.
  PracticeBattle(ServerClient& client, double now, EntityId idsAbove, int battle, const PracticeRules& rules,
                 const PracticeVehicle& own);
  ~PracticeBattle();
  void Advance(double seconds) { Later.AdvanceTo(seconds); }
  void OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets);
  void OnCommand(INetCommand& command);
  bool IsOver() const { return isOver; }
  bool IsLeft() const { return isLeft; }                   // before it was decided
  const IdLookupTables& Result() const { return result; }  // when it is over

  // For topics.
  ServerClient& Client;
  Timeline Later;
  const PracticeRules Rules;
  const int Number;  // of the battle
  const int Level;   // of the person

  template <class T>
  T& Topic() const {
    for (const auto& topic : topics) {
      if (auto* found = dynamic_cast<T*>(topic.get())) return *found;
    }
    throw platform::KeyNotFoundError("the battle has no such topic");
  }
  /// The first answer that is not empty.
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
  EntityId SideId(int side) const { return IdOf(10 + side); }
  int TeamOf(int side) const { return side == 1 ? Rules.Team : 3 - Rules.Team; }
  float BackOf(int side) const { return (side + Number) % 2 == 1 ? -1 : 1; }  // where it starts: the sign of Z

  void Heal(PracticeFighter& fighter, float health);
  void Damage(PracticeFighter& victim, PracticeFighter& shooter, float amount);
  void Burn(PracticeFighter& victim, float amount);                           // nobody gets points for it
  void Lose(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news);  // for the player: why it is lost
  void End(double secondsToLook);                                             // at the outcome
  /// Ends the battle soon. The person can leave it from now on and still gets the result.
  void EndAfter(double pause);
  static constexpr double StartDelay = 5, WreckTime = 5, TimeToLook = 10;  // seconds

 private:
  void Introduce(int number, const PracticeVehicle& own);
  int ChooseOther(int side, int number);  // an index of PracticePlayer::Others, or above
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

/// Moments travel in the time of whatever clock this program has.
GameTime MomentOf(double serverSeconds);

}  // namespace game
