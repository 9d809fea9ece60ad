#pragma once

#include "framework/needs/log.h"
#include "net/sharing/change_trackers.h"

namespace game {

class CommandListPool;
class IEngineService;

/// Collects the changes that the framework reports in a frame, and gives them to the connection as one batch.
class NetworkBridge final : public IEngineObserver {
 public:
  NetworkBridge(IEngineService& engine, INetClient& client, EntityPool& entities);
  ~NetworkBridge();
  NetworkBridge(const NetworkBridge&) = delete;

  void FlushCommands();
  void Begin() override { FlushCommands(); }  // called right before the connection sends
  void End() override {}

  static inline Injected<CommandListPool> BatchPool;

 private:
  CommandBatch queue;
  IEngineService& engine;
  INetClient& client;
  ILog& log;
  ComponentChangeTracker components;
  EventTracker events;
};

}  // namespace game
