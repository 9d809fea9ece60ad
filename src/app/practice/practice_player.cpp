/*
 * Leads one client from menu to battle and back, driven by Advance. The constructor hooks up the
 * client's callbacks, shares the session and the first menu, and signs the player in. A timer set
 * by ShareLobby replaces the menu with a battle, and Advance drops that battle once it is over and
 * shares a new menu. The callbacks hold this object's address, so it must stay where it was built.
 */
#include "app/practice/practice_player.h"

#include "account/sign_in.h"
#include "app/scene_names.h"
#include "app/scene_request.h"
#include "app/session.h"

namespace game {

PracticePlayer::PracticePlayer(ServerClient& client, double now) : client(client) {
  timeline.Now = now;
  client.OnEvent = [this](EcsEvent& event, const std::vector<EntityPointer>& targets) { OnEvent(event, targets); };
  client.OnCommand = [this](INetCommand& command) {
    if (battle) battle->OnCommand(command);
  };
  client.SendTime(static_cast<std::int64_t>(now * 1000));
  client.Share(1, {std::make_shared<SessionComponent>()}, "session");
  ShareLobby();
  SignIn("player");  // the game has no login yet
}

void PracticePlayer::OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets) {
  if (dynamic_cast<SignedOutSignal*>(&event) && account) {
    account->Unshare();
    account.reset();
  } else if (battle) {
    battle->OnEvent(event, targets);
  }
}

void PracticePlayer::SignIn(const std::string& login) { account.emplace(client, login); }

void PracticePlayer::Advance(double seconds) {
  // The timers run first: a battle that EnterBattle starts here is advanced in the same call.
  timeline.AdvanceTo(seconds);
  if (!battle) return;
  battle->Advance(seconds);
  if (!battle->IsOver()) return;
  battle = nullptr;
  ShareLobby();
}

void PracticePlayer::ShareLobby() {
  auto menu = std::make_shared<SceneRequestComponent>();
  menu->ScenePath = SceneNames[2];
  // The number rises before use. The session has id 1, so the first menu gets 2 and the next one
  // 3.
  client.Share(++lobby, {std::make_shared<LobbyComponent>(), menu}, "lobby");
  timeline.After(1, [this] { EnterBattle(); });  // the menu has no button for it yet
}

void PracticePlayer::EnterBattle() {
  client.Unshare(lobby);
  battle = std::make_unique<PracticeBattle>(client, timeline.Now, battleIds);
  // Leaves each battle a range of 100 ids: 1000 to 1099, then 1100 to 1199.
  battleIds += 100;
}

}  // namespace game
