#pragma once

#include "net/server/game_server.h"
#include "practice/practice_account.h"
#include "practice/practice_rules.h"
#include "practice/timeline.h"

namespace game {

class PracticeBattle;
class PracticeDesk;

/// What the practice server does with one player: the menu, a battle, and the menu again.
class PracticePlayer {
 public:
  static constexpr EntityId SessionId = 1, UserId = 10;
  static constexpr EntityId FirstOther = 801;
  static constexpr EntityId NewsChannel = 501;  // of the chat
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

  void SignIn(const std::string& login, bool isNew = false);  // whoever else has this account is signed out
  void SignOut();
  bool IsSignedIn() const { return !shared.empty(); }
  void EnterBattle(const PracticeRules& rules = {});
  void Rematch() { EnterBattle(lastRules); }
  bool IsInBattle() const { return battle != nullptr; }
  template <class D>
  D& Desk() const {
    for (const auto& desk : desks) {
      if (auto* found = dynamic_cast<D*>(desk.get())) return *found;
    }
    throw platform::KeyNotFoundError("the player has no such desk");
  }

  ServerEntity& Share(EntityId id, std::string text, std::vector<ComponentPointer> components);  // until he signs out
  /// Something of his account, which he finds again at his next sign-in: a component to share, or whatever else a desk
  /// has to remember. Several of one class are told apart by an id. Texts in it would stay in one language, and moments
  /// would count from the start of a server that has ended.
  template <class T>
  std::shared_ptr<T> Kept(const std::function<void(T&)>& begin = {}, EntityId of = 0) {
    return Account->Kept<T>(begin, of);
  }

  ServerEntity& Session() const { return Client.Get(SessionId); }
  ServerEntity& User() const { return Client.Get(UserId); }

  ServerClient& Client;
  Timeline Later;                            // is cleared when he signs out
  std::shared_ptr<PracticeAccount> Account;  // of the last sign-in
  bool IsNew = false;                        // he has just made his account
  bool IsGuided = false;                     // by a tutorial

 private:
  void ShareLobby();
  void Release();  // his account

  std::vector<std::unique_ptr<PracticeDesk>> desks;
  std::vector<EntityId> shared;
  std::unique_ptr<PracticeBattle> battle;
  PracticeRules lastRules;
  int battles = 0;
  EntityId lobby = 2;
  EntityId nextIds = 1000;  // of battles, and of the lobbies after them
};

}  // namespace game
