#pragma once

#include "framework/engine/engine.h"
#include "framework/event.h"
#include "net/sharing/net_client.h"

namespace game {

// Both are sent to a new entity, after the connector was disabled.
struct ConnectFailedEvent : EcsEvent {};   // no port answered, or the server sent nothing
struct ConnectionLostEvent : EcsEvent {};  // after a successful connection

/// Connects to the game server, trying one port after another. Then receives and sends in every frame.
class ServerConnector : public Behaviour {
 public:
  static constexpr int DefaultPort = 5090;
  static constexpr float Patience = 30;  // seconds to wait for the first block after connecting

  /// If `ports` is empty, the ports of the last call are used.
  void Connect(std::string host, std::vector<int> ports);
  /// `extra` is called at the end of every attempt. The two numbers are passed to INetClient::Read.
  void ConnectWith(std::string host, std::vector<int> ports, int readTimeout, int pumpBudget,
                   std::function<void()> extra = nullptr, bool splitComposite = false);
  static void Disconnect();

  int Order() const override { return -5; }  // early, so that other behaviours see what was received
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
  int attempt = 0;        // number of the current attempt; results of earlier ones are ignored
  float connectedAt = 0;  // real time, in seconds
  bool waiting = false;
  Result result = Result::None;
};

}  // namespace game
