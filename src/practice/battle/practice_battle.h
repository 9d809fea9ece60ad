#pragma once

#include <deque>
#include <set>

#include "practice/battle/practice_fighter.h"
#include "practice/battle/practice_stage.h"

namespace game {

class BattleTopic;

/// A person who comes to a battle.
struct PracticeGuest {
  ServerClient& Client;
  EntityId IdForOthers = 0;  // in the menus of other players
  PracticeVehicle Vehicle = {};
};

/// The outcome of a battle for one of its members.
struct PracticeOutcome {
  bool IsLeft = false;    // the player left before the outcome, or only watched
  bool IsDefeat = false;  // leaving counts as a defeat
  IdLookupTables Result = {};
};

/// A battle on the practice map: the players, their health, and the end. Topics do everything else (practice_topic.h).
/// People and bots fight in it; a person who comes later replaces a bot, and a bot replaces a person who leaves.
/// Players 1 to 3 fight against players 4 to 6. Smaller battles lack the last players of each side. Further players
/// with odd numbers are on side 1, and those with even numbers on side 2. Without sides, each player is a side.
class PracticeBattle {
 public:
  static constexpr double Length = PracticeRules().Length;  // default, in seconds
  static int& VehicleCount();                               // default, from 6 to 40

  /// Begins a battle for a first person, who is player 1. Uses up to 1000 ids above `idsAbove`. `battle` is the number
  /// of the battle: each battle has other sides and places.
  PracticeBattle(const PracticeGuest& founder, double now, EntityId idsAbove, int battle, const PracticeRules& rules);
  ~PracticeBattle();
  void Advance(double seconds) {
    Guard([=, this] { Later.AdvanceTo(seconds); });
  }

  /// Whether a person who looks for a battle with these rules can enter this one.
  bool HasPlaceFor(const PracticeRules& rules) const;
  /// The person fights on the side of `companion`, if possible.
  void Enter(const PracticeGuest& person, const PracticeRules& rules, const ServerClient* companion = nullptr);
  bool CanBeWatched() const;
  void Watch(const PracticeGuest& person, const ServerClient& companion);  // sees the vehicle of `companion` first
  /// Ends the battle for one member. `OutcomeFor` tells the result; then call `Leave`.
  void Quit(const ServerClient& client);
  const PracticeOutcome* OutcomeFor(const ServerClient& client) const;  // null while the battle goes on for the client
  void Leave(ServerClient& client);                                     // removes the battle from the client

  /// Returns false if the command is about another client's player or vehicle, or a bot that `from` does not drive.
  bool Allows(const ServerClient& from, INetCommand& command);
  void OnEvent(ServerClient& from, EcsEvent& event, const std::vector<EntityPointer>& targets);
  void OnCommand(ServerClient& from, INetCommand& command);

  // Members that topics use.
  PracticeStage Stage;
  Timeline Later;
  const PracticeRules Rules;
  const int Number;                 // of the battle
  const int Level;                  // of the first person
  ServerClient* Speaker = nullptr;  // the client whose event or command is being handled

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
  ServerEntity& Entity() const { return Stage.Get(IdOf(1)); }

  std::deque<PracticeFighter>& Fighters() { return fighters; }  // includes players who have left
  const std::deque<PracticeFighter>& Fighters() const { return fighters; }
  PracticeFighter* FighterOf(const EntityPointer& entity);  // null unless it is a player, a vehicle or a weapon
  PracticeFighter* OwnerOf(const EntityPointer& entity);    // also of slots and of objects that belong to a vehicle
  /// The person's id in the menus of other players.
  EntityId IdForOthers(const ServerClient& client) const { return visits.at(&client).Guest.IdForOthers; }
  /// Returns null for a member who watches, or has not loaded the map.
  PracticeFighter* FighterOf(const ServerClient& client);
  const PracticeRules& WishesOf(const PracticeFighter& person) const { return visits.at(person.Client).Rules; }
  bool HasPerson(int side) const;  // whether a person fights on this side
  /// Without sides, each player is a side. Up to 99 sides need ids that nothing else uses.
  EntityId SideId(int side) const { return IdOf((Rules.HasSides() ? 10 : 400) + side); }
  double TimeLeft() const { return hasBegun ? startedAt + Rules.Length - Later.Now : Rules.Length; }  // seconds
  int CountPlayers() const;  // people and bots, without people who watch
  int TeamOf(int side) const { return side == 1 ? Rules.Team : 3 - Rules.Team; }
  bool IsInWinter() const { return !Rules.HasSides() && !Rules.HasOneLife(); }
  float SignOfBase(int side) const { return (side + Number) % 2 == 1 ? -1 : 1; }  // sign of Z where the side starts

  void Heal(PracticeFighter& fighter, float health);
  void Damage(PracticeFighter& victim, PracticeFighter& shooter, float amount);
  void Burn(PracticeFighter& victim, float amount);  // no player gets points for the damage
  // `news` tells the player why the vehicle is lost.
  void Lose(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news);
  void End();  // shows the outcome for a while, then ends the battle for all members
  /// Ends the battle after `pause`, in seconds. A player who leaves before that still gets the result.
  void EndAfter(double pause);
  static constexpr double StartDelay = 5, WreckTime = 5, TimeToLook = 10;  // seconds

 private:
  struct Visit {
    PracticeGuest Guest;
    PracticeRules Rules;                      // wanted by the person
    const ServerClient* Companion = nullptr;  // another person, on whose side this one wants to fight, or to watch
    bool Watches = false;
    IdLookupTables Result = {};
    std::optional<PracticeOutcome> Outcome = {};
  };
  static constexpr int LastNumber = 79, LastOfAll = 99;  // of fighters, and of people who watch
  /// Runs `action`. An exception ends the battle for all members, without a defeat.
  void Guard(const std::function<void()>& action);
  void GiveSeat(PracticeStage::Member& spectator);
  void ShowCompanion(PracticeStage::Member& spectator);
  int NextNumber(int side) const;
  PracticeFighter& Introduce(int number, const PracticeGuest* person);  // null for a bot
  int ChooseOther(int side, int number);  // index in PracticePlayer::Others; higher for a player without a profile
  void Show(const Visit& visit);
  void ShareMap(ServerClient& client) const;
  void OnLoaded(ServerClient& client);
  PracticeFighter* Admit(const ServerClient& client);  // null without a free place
  int CountLoading() const;                            // people who will fight when they have loaded the map
  void TakeOver(PracticeFighter& left);
  void Remove(PracticeFighter& left);
  PracticeFighter& Replace(PracticeFighter& former, const PracticeGuest* person);
  PracticeFighter* BotToReplace(const Visit& visit);
  void UpdateMovement();
  void Begin();
  void ShareFighter(const PracticeFighter& fighter);
  void Start();
  void SetHealth(PracticeFighter& fighter, float health);
  void Destroy(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news);
  void ReviveLater(PracticeFighter& victim);
  void Revive(PracticeFighter& victim);
  bool HasOutcome() const;

  const EntityId first;
  std::vector<std::unique_ptr<BattleTopic>> topics;
  std::deque<PracticeFighter> fighters;
  std::set<int> chosenOthers;
  std::map<const ServerClient*, Visit> visits;
  bool hasBegun = false, hasStarted = false, isDecided = false;  // begun: the countdown runs
  bool hasFailed = false;                                        // `Guard` has caught an exception
  double startedAt = 0;                                          // seconds
};

}  // namespace game
