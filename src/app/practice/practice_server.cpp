/*
 * Keeps one PracticePlayer for each connected client, from connection to close, and passes the
 * time on to them. Poll stores the time before it does anything else, so a client that connects
 * later starts at the time of the latest poll.
 */
#include "app/practice/practice_server.h"

#include "account/login/sign_in.h"
#include "app/practice/practice_player.h"

namespace game {

PracticeServer::PracticeServer() {
  server.OnConnect = [this](ServerClient& client) {
    // Erases from the map of players, so a client must not be closed from within a loop over that
    // map.
    client.OnClosed = [this, gone = &client] { players.erase(gone); };
    players.emplace(&client, std::make_unique<PracticePlayer>(client, now));
  };
}

PracticeServer::~PracticeServer() {
  for (auto& [client, player] : players) client->Send(std::make_shared<ServerStoppedEvent>(), {&player->Session()});
  // One more poll gives the farewell a chance to leave before the server is destroyed.
  server.Poll();
}

void PracticeServer::Poll(double seconds) {
  now = seconds;
  for (auto& [client, player] : players) player->Advance(now);
  server.Poll();
}

PracticePlayer& PracticeServer::Player() const {
  // There is no player to return a reference to. With several clients, the one that comes first in
  // the container is returned.
  if (players.empty()) throw InvalidOperationError("nobody is connected to the practice server");
  return *players.begin()->second;
}

}  // namespace game
