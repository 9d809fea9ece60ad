/*
 * Takes one connection from the first attempt to its end, one step per frame. ConnectWith stores
 * the settings and starts an attempt; the callback of the attempt only records a result, which
 * Update later hands to CheckAttempt to accept the connection or go on to the next port. Once
 * connected, Update reads and FlushOutgoing sends. Before a failure or a loss is announced, the
 * component disables itself, so the event is not repeated in the next frame.
 */
#include "net/connection/server_connector.h"

#include "net/connection/net_socket.h"

namespace game {

void ServerConnector::Connect(std::string newHost, std::vector<int> newPorts) {
  ConnectWith(std::move(newHost), std::move(newPorts), 0, 0);
}

void ServerConnector::ConnectWith(std::string newHost, std::vector<int> newPorts, int newReadTimeout, int newPumpBudget,
                                  std::function<void()> newExtra, bool splitComposite) {
  if (NetClient->IsConnected())
    return Debug::LogWarning("Connecting skipped: the game is already connected to the game server");
  NetClient->SetSplitComposite(splitComposite);
  host = std::move(newHost);
  readTimeout = newReadTimeout;
  pumpBudget = newPumpBudget;
  if (!newPorts.empty()) ports = std::move(newPorts);
  extra = std::move(newExtra);
  portIndex = 0;
  SetEnabled(true);
  TryCurrentPort();
}

void ServerConnector::TryCurrentPort() {
  result = Result::None;
  waiting = true;
  // The captured number ties the callback to its attempt: if attempt 3 reports after attempt 4 has
  // begun, 3 differs from 4 and the result is dropped.
  const auto finish = [self = Ref<ServerConnector>(this), number = ++attempt] {
    if (!self || self->attempt != number) return;
    self->result = NetClient->IsConnected() ? Result::Connected : Result::Failed;
    if (self->extra) self->extra();
  };
  NetClient->Connect(host, At(ports, static_cast<std::ptrdiff_t>(portIndex)), finish);
}

void ServerConnector::Update() {
  if (waiting) {
    try {
      NetClient->Poll();
    } catch (const IoError&) {
      return ReportConnectFailed();
    }
    CheckAttempt();
  } else if (NetClient->IsConnected()) {
    NetClient->Read(readTimeout, pumpBudget);
    if (!NetClient->HasHeard() && Time::RealtimeSinceStartup() - connectedAt > Patience) {
      // Closes a connection that is open but silent, and then reports it as failed and not as
      // lost.
      Disconnect();
      ReportConnectFailed();
    }
  } else {
    SetEnabled(false);
    LogError("The connection to the game server is lost");
    IEngine& engine = EngineService->GetEngine();
    engine.ScheduleEventOfType<ConnectionLostEvent>(engine.CreateEntity("ConnectionLost"));
  }
}

void ServerConnector::CheckAttempt() {
  if (result == Result::None) return;
  if (result == Result::Connected) {
    waiting = false;
    connectedAt = Time::RealtimeSinceStartup();
    return;
  }
  result = Result::None;
  // With the ports 5090 and 5091, the first failure moves the index to 1 and tries 5091; the
  // second moves it to 2, which ends the search.
  if (++portIndex >= ports.size()) {
    return ReportConnectFailed();
  }
  TryCurrentPort();
}

void ServerConnector::ReportConnectFailed() {
  SetEnabled(false);
  LogError("The game server does not answer");
  IEngine& engine = EngineService->GetEngine();
  engine.ScheduleEventOfType<ConnectFailedEvent>(engine.CreateEntity("ConnectFailed"));
}

void ServerConnector::LogError(std::string_view reason) const {
  std::string tried;
  for (int port : ports) tried += (tried.empty() ? "" : ", ") + platform::ToText(port);
  Log::LoggerOf<ServerConnector>().Error(FormatText("{0}: host {1}, ports {2}", reason, host, tried));
}

void ServerConnector::FlushOutgoing() {
  if (!NetClient->IsConnected()) return;
  EntityRoot& root = EntityRoot::Current();
  root.BeginObservers();
  // Ends the observers even if sending throws.
  ScopeExit end([&] { root.EndObservers(); });
  NetClient->SendPending();
}

void ServerConnector::Disconnect() {
  if (NetClient && NetClient->IsConnected()) NetClient->Disconnect();
}

}  // namespace game
