#pragma once

#include "app/practice/practice_account.h"
#include "app/practice/practice_battle.h"

namespace game {

/// What the practice server does with one player: the menu, a battle, and the menu again.
class PracticePlayer {
 public:
  PracticePlayer(ServerClient& client, double now);
  void Advance(double seconds);

 private:
  void OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets);
  void SignIn(const std::string& login);
  void ShareLobby();
  void EnterBattle();

  ServerClient& client;
  Timeline timeline;
  std::optional<PracticeAccount> account;
  std::unique_ptr<PracticeBattle> battle;
  EntityId lobby = 1;
  EntityId battleIds = 1000;
};

}  // namespace game
