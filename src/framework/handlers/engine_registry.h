#pragma once

#include "framework/handlers/handler_factory.h"

namespace game {

using HandlerList = std::vector<Handler*>;

/// Holds all handlers of an engine, and finds them by event, node or group.
class EngineRegistry {
 public:
  EngineRegistry();
  ~EngineRegistry();
  EngineRegistry(const EngineRegistry&) = delete;

  // Factories are asked in the order in which they were added.
  void AddBuiltIn(std::unique_ptr<IHandlerFactory> factory);
  void AddProcessor(IHandlerProcessor& processor);
  void RegisterHandlerKind(const ClassInfo& kind);  // a second call empties the tables of the kind
  std::vector<Handler*> CollectHandlers(EcsSystem& system);
  void RegisterHandler(std::unique_ptr<Handler> handler);
  // Sorts by the handlers' texts and After<>(). Called when the engine starts. Throws HandlerOrderException.
  void SortHandlers();

  const HandlerList& HandlersOfKind(const ClassInfo& kind, const ClassInfo& eventType) const;
  // Includes handlers of its base events.
  HandlerList HandlersForEvent(const ClassInfo& kind, const ClassInfo& eventType) const;
  const HandlerList& HandlersForTargetNode(const ClassInfo& kind, const NodeDescription& description) const;
  const HandlerList& HandlersThatLogMismatches(const ClassInfo& kind) const;
  const HandlerList& HandlersForNode(const NodeDescription& description) const;
  const HandlerList& HandlersForGroup(const ClassInfo& group) const;
  const std::vector<std::unique_ptr<Handler>>& AllHandlers() const { return handlers; }

 private:
  struct KindTable;
  void CheckPredecessors() const;
  KindTable& TableOf(const ClassInfo& kind) const;

  std::vector<std::unique_ptr<IHandlerFactory>> factories;
  std::vector<IHandlerProcessor*> processors;
  std::vector<std::unique_ptr<Handler>> handlers;
  std::vector<std::unique_ptr<KindTable>> kinds;  // by ClassInfo::Index
  std::vector<HandlerList> byNode;                // by NodeDescription::Index
  std::vector<HandlerList> byGroup;               // by ClassInfo::Index
};

}  // namespace game
