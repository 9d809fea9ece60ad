/*
 * Keeps the two events of ServerTraffic per run and hands out references for subscribing and
 * invoking.
 */
#include "net/sharing/server_traffic.h"

#include "platform/core/per_run.h"

namespace game {

static PerRun<EngineEvent<const INetCommand&>> sent, received;

EngineEvent<const INetCommand&>& ServerTraffic::Sent() { return *sent; }
EngineEvent<const INetCommand&>& ServerTraffic::Received() { return *received; }

}  // namespace game
