#pragma once

#include "net/server/game_server.h"
#include "practice/practice_account.h"
#include "practice/practice_rules.h"
#include "practice/timeline.h"

namespace game {

class PracticeBattle;
struct PracticeGuest;
class PracticeDesk;

/// Coins and gems that a player gets. Negative amounts are taken from the player.
struct PracticeMoney {
  std::int64_t Coins = 0, Gems = 0;
};

/// Serves one player of the practice server: the menu, a battle, and the menu again.
class PracticePlayer {
 public:
  static constexpr EntityId SessionId = 1, UserId = 10;
  static constexpr EntityId FirstOther = 801;
  static constexpr EntityId NewsChannel = 501;  // a channel of the chat
  static constexpr EntityId RoomSite = 880;     // group of the entries in the list of rooms
  struct Other {
    const char* Name;
    int Level;
  };
  static constexpr Other Others[] = {{"Anvil", 6}, {"Badger", 5}, {"Comet", 4},  {"Drifter", 2},
                                     {"Ember", 1}, {"Falcon", 7}, {"Gopher", 3}, {"Heron", 4},
                                     {"Ibis", 2},  {"Jackal", 5}, {"Kestrel", 3}};

  PracticePlayer(ServerClient& client, double now);
  ~PracticePlayer();
  void Advance(double seconds);
  /// Runs `action`. An exception disconnects only this player. Use it for calls to the desks of another player.
  void Guard(const std::function<void()>& action) const;

  void SignIn(const std::string& login, bool isNew = false);  // signs out any other client that uses the account
  void SignOut();  // also leaves the battle, and counts it; the server calls this when it loses the client, too
  bool IsSignedIn() const { return !shared.empty(); }

  /// Enters a battle with these rules: that of other players if it has a free place, otherwise a new one. The members
  /// of a room meet if each of them enters with the same `PracticeRules::Room`, and with the own `Team`.
  void EnterBattle(const PracticeRules& rules = {});
  void Rematch();
  const PracticeRules& LastRules() const { return lastRules; }  // of the current or the last battle
  /// Enters the battle of another player, such as the leader of a party, and fights on the same side if there is a
  /// place. Returns false if `other` is in no battle, or if it has no free place.
  bool Follow(const PracticePlayer& other);
  /// Watches the battle of another player. Returns false if `other` is in no battle, or if it ends soon.
  bool Watch(const PracticePlayer& other);
  bool CanBeWatched() const;
  bool IsInBattle() const { return battle != nullptr; }
  const PracticeBattle* Battle() const { return battle.get(); }  // null outside a battle
  template <class D>
  D& Desk() const {
    for (const auto& desk : desks) {
      if (auto* found = dynamic_cast<D*>(desk.get())) return *found;
    }
    throw platform::KeyNotFoundError("the player has no desk of the requested class");
  }

  /// Adds to the user's balances, and tells the game. Returns false, and changes nothing, if the player has too little
  /// money.
  bool ChangeBalance(const PracticeMoney& change);

  /// Tells all desks that the player's items have changed: once, after all changes of this moment.
  void NoteStockChange();

  /// Shares an entity until the player signs out.
  ServerEntity& Share(EntityId id, std::string text, std::vector<ComponentPointer> components);
  /// Returns an object that is saved with the account: a component to share, or other data of a desk. The first call
  /// creates the object with `begin`. The id `of` separates several objects of one class. Don't keep texts or moments
  /// in the object: texts would stay in one language, and moments count from the start of the server.
  template <class T>
  std::shared_ptr<T> Kept(const std::function<void(T&)>& begin = {}, EntityId of = 0) {
    return Account->Kept<T>(begin, of);
  }

  ServerEntity& Session() const { return Client.Get(SessionId); }
  ServerEntity& User() const { return Client.Get(UserId); }
  int Level() const;

  ServerClient& Client;
  Timeline Later;                            // cleared when the player signs out
  std::shared_ptr<PracticeAccount> Account;  // of the last sign-in
  bool IsNew = false;                        // whether this sign-in created the account
  bool IsGuided = false;                     // whether a tutorial is running

 private:
  void ReturnFromBattle();  // counts the outcome
  void ShareLobby();
  void AwaitMidnight();
  void Release();  // signs the player out of the account
  PracticeGuest AsGuest(const PracticeRules& rules) const;
  std::shared_ptr<PracticeBattle> FindBattle(const PracticeRules& rules) const;  // of other players; may return null

  std::vector<std::unique_ptr<PracticeDesk>> desks;
  std::vector<EntityId> shared;
  std::shared_ptr<PracticeBattle> battle;  // shared with the other people who fight in it or watch
  PracticeRules lastRules;
  int battles = 0;
  bool isStockNoted = false;  // a call of `OnStockChanged` is due
  EntityId lobby = 2;
};

}  // namespace game
