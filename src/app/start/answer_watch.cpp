/*
 * Ends a wait for the server that lasts too long with a fatal error. `Update` asks `OwedByServer`
 * what is missing, judged by the entities and screens that exist now, and adds up the time while
 * the answer stays the same.
 */
#include "app/start/answer_watch.h"

#include "account/login/login_screen.h"
#include "app/scenes/error_reporter.h"
#include "app/scenes/sign_out_screen.h"
#include "content/assets/asset_request.h"
#include "framework/node.h"
#include "model/scenes/scene_request.h"
#include "model/session.h"
#include "net/connection/server_connector.h"
#include "services/boot/engine_state.h"

namespace game {
namespace {

struct LoginNode : Node {
  Has<LoginPages> Pages;
  Has<LoginFormView> Form;
  Has<RegistrationFormView> Registration;
};
struct MenuNode : Node {
  Has<LobbyComponent> Lobby;
  Has<SceneRequestComponent> Scene;
};
struct ComingMapNode : Node {
  Has<SceneRequestComponent> Scene;
  Has<AssetRequestComponent> Content;
};

// A login without a visible form counts as waiting, like one with an overlay on either form.
bool IsWaiting(const LoginNode& login) {
  const bool hasForm = login.Pages->SignIn->Form->GetGameObject()->ActiveSelf() ||
                       login.Pages->Registration->Form->GetGameObject()->ActiveSelf();
  return !hasForm || login.Form->WaitOverlay->ActiveSelf() || login.Registration->WaitOverlay->ActiveSelf();
}

/// Returns what the game is waiting for. Empty if the player can do something, or if the game itself is loading.
std::string_view OwedByServer() {
  if (!EngineState::IsRunning() || !ServerConnector::NetClient->IsConnected()) return {};
  if (IEngine::Select<NodeWith<SessionComponent>>().empty()) return "a session";
  if (!IEngine::Select<NodeWith<SignOutScreen>>().empty()) return "an answer to the sign-out";
  // Only the first login node counts. It returns before the search for a lobby or map, which a
  // player who is signing in does not have yet.
  for (const LoginNode& login : IEngine::NodesOfType<LoginNode>()) {
    return IsWaiting(login) ? "an answer to the sign-in" : "";
  }
  const bool isSomewhere = !IEngine::Select<MenuNode>().empty() || !IEngine::Select<ComingMapNode>().empty() ||
                           !IEngine::Select<NodeWith<MapRootComponent>>().empty();
  return isSomewhere ? "" : "a lobby or a map";
}

}  // namespace

void AnswerWatch::Update() {
  // `owed` can keep a view, because `OwedByServer` returns only literals. After 50 seconds without
  // a session, a new reason starts again at 0.
  if (const std::string_view now = OwedByServer(); now != owed) {
    owed = now;
    waited = 0;
  }
  if (owed.empty() || (waited += Time::UnscaledDeltaTime()) < Patience) return;
  // Stops further updates, so the error is reported once.
  SetEnabled(false);
  Log::LoggerOf<AnswerWatch>().Error(FormatText("The game server did not send {0}", owed));
  ErrorReporter::ShowFatal(ErrorKeys::NoConnection);
}

}  // namespace game
