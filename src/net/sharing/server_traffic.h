#pragma once

#include "net/sharing/net_client.h"
#include "platform/core/engine_event.h"

namespace game {

/// Announces the commands that the game and the server exchange.
struct ServerTraffic {
  static EngineEvent<const INetCommand&>& Sent();      // a command was queued for the server
  static EngineEvent<const INetCommand&>& Received();  // a command from the server was executed
};

}  // namespace game
