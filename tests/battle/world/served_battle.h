/*
 * Runs a battle world and a game server in one process, joined by a local connection, so entities
 * arrive through the game's own protocol. The constructor registers the network services and
 * connects; after that Share sends an entity and waits for it. Both ends move only when Step polls
 * them, so every wait here is a loop of steps.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include "framework/entities/entity_pool.h"
#include "net/clock/server_clock.h"
#include "net/protocol/protocol.h"
#include "net/server/game_server.h"
#include "services/network/network_module.h"
#include "support/battle_world.h"

namespace test {

/// A battle whose entities come from a server, over the game's own connection.
class ServedBattle : public BattleWorld {
 public:
  // The base class is built before the members, so the services are registered in the function it
  // gets, ahead of the lookup of the client in line. The caller's own systems come last and can
  // rely on them.
  explicit ServedBattle(const std::function<void(game::IEngineService&)>& install = {})
      : BattleWorld([&](game::IEngineService& engine) {
          auto clock = std::make_shared<game::ServerClock>();
          clock->Start(0);
          game::ServiceRegistry::Instance().Register<game::IServerClock>(clock);
          game::ProtocolSetup::RegisterService();
          game::NetworkModule().Initialize();
          game::NetworkSetup::RegisterGameCodecs(*game::Injected<game::IProtocol>());
          if (install) install(engine);
        }) {
    server.OnConnect = [this](game::ServerClient& connected) { client = &connected; };
    bool isDone = false;
    line->Connect("127.0.0.1", server.Port(), [&] { isDone = true; });
    // Both sides must agree: the client reports that it is connected, and the server has handed
    // over its end. The limit of 5000 steps turns a hang into a failed test.
    for (int i = 0; i < 5000 && !(isDone && client); ++i) Step();
    EXPECT_TRUE(client);
  }

  game::ServerClient& Server() { return *client; }

  /// Shares an entity, and waits until it is here.
  game::IEntity& Share(game::EntityId id, std::vector<game::ComponentPointer> components) {
    client->Share(id, std::move(components));
    game::EntityPool& known = *game::Injected<game::EntityPool>();
    // An entity can be known before it is active, so both are awaited.
    for (int i = 0; i < 5000 && !(known.TryGetEntity(id) && known.IsActive(id)); ++i) Step();
    return *known.TryGetEntity(id);
  }

  template <class T>
  static std::shared_ptr<T> Make(const std::function<void(T&)>& fill = {}) {
    auto made = std::make_shared<T>();
    if (fill) fill(*made);
    return made;
  }

 private:
  void Step() {
    line->Poll();
    // Reading makes sense only on an open connection, and the first steps run before there is one.
    if (line->IsConnected()) line->Read(0, 0);
    server.Poll();
    usleep(100);
  }

  game::GameServer server;
  game::ServerClient* client = nullptr;
  game::Injected<game::INetClient> line;
};

}  // namespace test
