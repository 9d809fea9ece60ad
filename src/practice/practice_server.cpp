#include "practice/practice_server.h"

#include "account/login/sign_in.h"
#include "framework/needs/log.h"
#include "practice/accounts_file.h"
#include "practice/practice_player.h"

namespace game {

PracticeServer::PracticeServer(int port) : server(port) {
  server.OnConnect = [this](ServerClient& client) {
    client.OnClosed = [this, gone = &client] {
      Guard(*gone, [&] { players.at(gone)->SignOut(); });
      players.erase(gone);
    };
    players.emplace(&client, std::make_unique<PracticePlayer>(client, now));
  };
}

PracticeServer::~PracticeServer() {
  for (auto& [client, player] : players) client->Send(std::make_shared<ServerStoppedEvent>(), {&player->Session()});
  server.Poll();
  AccountsFile::Save();
}

void PracticeServer::Poll(double seconds) {
  constexpr double savePause = 1;
  now = seconds;
  for (auto& [client, player] : players) {
    Guard(*client, [&] { player->Advance(now); });
  }
  server.Poll();
  if (now < nextSave) return;
  AccountsFile::Save();
  nextSave = now + savePause;
}

/// An exception in `action` disconnects this player only.
void PracticeServer::Guard(ServerClient& client, const std::function<void()>& action) {
  try {
    action();
  } catch (const std::exception& error) {
    Log::LoggerOf<GameServer>().Warn(FormatText("Player disconnected after an exception: {0}", DescribeError(error)));
    client.Close();
  }
}

PracticePlayer& PracticeServer::Player() const {
  if (players.empty()) throw InvalidOperationError("no player is connected to the practice server");
  return *players.begin()->second;
}

}  // namespace game
