#pragma once

#include "framework/engine/engine.h"
#include "framework/event.h"
#include "net/connection/net_client.h"

namespace game {

// Each goes to a new entity; the connector is switched off by then.
struct ConnectFailedEvent : EcsEvent {};   // no port answered, or the server says nothing
struct ConnectionLostEvent : EcsEvent {};  // it had been there

/// Keeps the connection to the game server: tries its ports one after another, then reads and writes in every frame.
class ServerConnector : public Behaviour {
 public:
  static constexpr int DefaultPort = 5090;
  static constexpr float Patience = 30;  // seconds, for the first word of a server that has taken the call

  /// An empty list of ports keeps the last one.
  void Connect(std::string host, std::vector<int> ports);
  /// `extra` is called at the end of every attempt. The numbers are those of INetClient::Read.
  void ConnectWith(std::string host, std::vector<int> ports, int readTimeout, int pumpBudget,
                   std::function<void()> extra = nullptr, bool splitComposite = false);
  static void Disconnect();

  int Order() const override { return -5; }  // what comes over the line counts before the frame's events follow it
  void Update() override;
  void LateUpdate() override { FlushOutgoing(); }
  void OnDestroy() override { Disconnect(); }
  void OnApplicationQuit() override { Disconnect(); }

  static inline Injected<INetClient> NetClient;
  static inline Injected<IEngineService> EngineService;

 private:
  enum class Result { None, Connected, Failed };
  void TryCurrentPort();
  void CheckAttempt();
  void FlushOutgoing();
  void ReportConnectFailed();
  void LogError(std::string_view reason) const;

  std::string host;
  std::vector<int> ports{DefaultPort};
  std::function<void()> extra;
  int readTimeout = 0, pumpBudget = 0;
  std::size_t portIndex = 0;
  int attempt = 0;        // its number: a late answer of an earlier one does not count
  float connectedAt = 0;  // real seconds
  bool waiting = false;
  Result result = Result::None;
};

}  // namespace game
