#pragma once

#include "framework/entities/entity_pool.h"
#include "framework/framework_test.h"
#include "net/clock/time_sync.h"
#include "net/connection/network_module.h"
#include "net/protocol/protocol.h"
#include "net/server/game_server.h"
#include "net/sharing/server_values.h"
#include "platform/runtime/runtime.h"

namespace game {

struct RunOfTest {
  Runtime runtime;  // first, so that it is created before everything else
};

/// The client's whole network and a server on this machine. Both run only in Step. Register systems, then call Start().
class NetworkTest : protected RunOfTest, public FrameworkTest {
 protected:
  NetworkTest() {
    ProtocolSetup::RegisterService();
    NetworkModule().Initialize();
    NetworkSetup::RegisterGameCodecs(*Injected<IProtocol>());
    Injected<IServerValueSource>()->Changed.AddListener(
        [this](const std::shared_ptr<Described>& value) { heardTime = Cast<ServerTimeValue>(*value).Milliseconds; });
    server.OnConnect = [this](ServerClient& newClient) { remote = &newClient; };
  }

  INetClient& Client() { return *Injected<INetClient>(); }

  void Connect() {
    bool isDone = false;
    Client().Connect("127.0.0.1", server.Port(), [&] { isDone = true; });
    remote = nullptr;
    Until([&] { return isDone && remote; });
    ASSERT_TRUE(Client().IsConnected());
  }

  /// Runs a frame of the client, then a frame of the server.
  void Step() {
    Client().Poll();
    if (Client().IsConnected()) Client().Read(budgetMs, pendingDelayMs);
    if (Client().IsConnected()) {
      EntityRoot::Current().BeginObservers();
      Client().SendPending();
      EntityRoot::Current().EndObservers();
    }
    server.Poll();
  }
  void Until(const std::function<bool()>& condition) {
    for (int i = 0; i < 2000 && !condition(); ++i) {
      Step();
      usleep(i < 50 ? 20 : 1000);
    }
    EXPECT_TRUE(condition());
  }
  /// Runs frames until all messages of both sides have arrived.
  void Settle() {
    remote->SendTime(++lastTime);
    Until([&] { return heardTime == lastTime; });
    Step();
    Step();
  }

  EntityPool& Entities() { return *Injected<EntityPool>(); }

  GameServer server;
  ServerClient* remote = nullptr;
  int budgetMs = 0, pendingDelayMs = 0;

 private:
  std::int64_t lastTime = 0, heardTime = 0;
};

}  // namespace game
