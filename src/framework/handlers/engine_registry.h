#pragma once

#include "framework/handlers/handler_factory.h"

namespace game {

using HandlerList = std::vector<Handler*>;

/// All handlers of an engine, found by what they need.
class EngineRegistry {
 public:
  EngineRegistry();
  ~EngineRegistry();
  EngineRegistry(const EngineRegistry&) = delete;

  void AddBuiltIn(std::unique_ptr<IHandlerFactory> factory);  // asked in the order of adding
  void AddProcessor(IHandlerProcessor& processor);
  void RegisterHandlerKind(const ClassInfo& kind);  // forgets what was filed for it
  std::vector<Handler*> CollectHandlers(EcsSystem& system);
  void RegisterHandler(std::unique_ptr<Handler> handler);
  void SortHandlers();  // by their texts and After<>(), when the engine starts; HandlerOrderException

  const HandlerList& HandlersOfKind(const ClassInfo& kind, const ClassInfo& eventType) const;
  HandlerList HandlersForEvent(const ClassInfo& kind, const ClassInfo& eventType) const;  // and for its base events
  const HandlerList& HandlersForTargetNode(const ClassInfo& kind, const NodeDescription& description) const;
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
