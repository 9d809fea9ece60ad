#pragma once

#include "net/connection/net_client.h"
#include "platform/core/engine_event.h"

namespace game {

/// Announces the commands that the game and the server exchange.
struct ServerTraffic {
  static EngineEvent<const INetCommand&>& Sent();      // when the game queues a command for the server
  static EngineEvent<const INetCommand&>& Received();  // when a command of the server was executed
};

}  // namespace game
