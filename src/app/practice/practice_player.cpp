#include "app/practice/practice_player.h"

#include "app/session.h"

namespace game {

PracticePlayer::PracticePlayer(ServerClient& client, double now) : client(client) {
  timeline.Now = now;
  client.SendTime(Milliseconds());
  client.Share(1, {std::make_shared<SessionComponent>()}, "session");
  ShareLobby();
}

void PracticePlayer::Advance(double seconds) { timeline.AdvanceTo(seconds); }

void PracticePlayer::ShareLobby() { client.Share(lobby++, {std::make_shared<LobbyComponent>()}, "lobby"); }

}  // namespace game
