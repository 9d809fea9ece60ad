/*
 * Owns one player per connection and drives them from Poll, which advances the players to the new
 * time, lets the network run and saves the accounts about once a second.
 */
#include "practice/practice_server.h"

#include "account/login/sign_in.h"
#include "framework/needs/log.h"
#include "practice/accounts_file.h"
#include "practice/practice_player.h"

namespace game {

PracticeServer::PracticeServer(int port) : server(port) {
  server.OnConnect = [this](ServerClient& client) {
    players.push_back(std::make_unique<PracticePlayer>(client, now));
    client.OnClosed = [this, gone = players.back().get()] {
      // Signing out has to come first, because the erase destroys the player that `gone` points
      // to.
      gone->Guard([&] { gone->SignOut(); });
      std::erase_if(players, [=](auto& player) { return player.get() == gone; });
    };
  };
}

PracticeServer::~PracticeServer() {
  for (const auto& player : players)
    player->Guard([&] { player->Client.Send(std::make_shared<ServerStoppedEvent>(), {&player->Session()}); });
  server.Poll();
  // Keeps the changes made since the last save in Poll, which can be up to a pause old.
  AccountsFile::Save();
}

void PracticeServer::Poll(double seconds) {
  constexpr double savePause = 1;
  now = seconds;
  for (const auto& player : players) player->Guard([&] { player->Advance(now); });
  server.Poll();
  if (now < nextSave) return;
  AccountsFile::Save();
  nextSave = now + savePause;
}

PracticePlayer& PracticeServer::Player() const {
  if (players.empty()) throw InvalidOperationError("no player is connected to the practice server");
  return *players.front();
}

}  // namespace game
