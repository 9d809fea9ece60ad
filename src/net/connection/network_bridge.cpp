/*
 * Gathers the changes reported by the engine into one queue and passes them to the client as a
 * batch. Two trackers, registered with the engine for the bridge's lifetime, observe components
 * and events; `Begin` flushes what they have collected.
 */
#include "net/connection/network_bridge.h"

#include "framework/engine/engine.h"
#include "net/connection/command_codec.h"

namespace game {

NetworkBridge::NetworkBridge(IEngineService& engine, INetClient& client, EntityPool& entities)
    : engine(engine),
      client(client),
      log(Log::LoggerOf<NetworkBridge>()),
      components(queue, entities),
      events(queue, entities) {
  engine.AddListener(*this);
  engine.AddComponentListener(components);
  engine.AddEventListener(events);
}

NetworkBridge::~NetworkBridge() {
  // The engine was given references to this object and its members, so they must be withdrawn
  // before the members are destroyed.
  engine.RemoveObserver(*this);
  engine.RemoveComponentListener(components);
  engine.RemoveEventListener(events);
}

void NetworkBridge::FlushCommands() {
  if (queue.IsEmpty()) return;
  if (log.IsEnabled(LogLevel::Info)) {
    for (auto& command : queue.Commands) log.Info(command->ToText());
  }
  CommandBatch batch = BatchPool->Rent();
  // The rented batch is empty, so the swap both takes the collected commands and leaves an empty
  // queue that reuses the rented list's memory.
  std::swap(batch, queue);
  client.Enqueue(std::move(batch));
}

}  // namespace game
