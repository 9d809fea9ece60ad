/*
 * Owns the handlers of an engine and files them in rows by event class, node and group. A
 * handler's kind has to be registered before the handler, because each kind has its own table.
 * CollectHandlers turns the methods of a system into handlers with the factories, shows them to
 * the processors and registers them. SortHandlers then brings the rows into running order. The
 * lookups only read the rows, and give an empty list for a key without a row.
 */
#include "framework/handlers/engine_registry.h"

#include <algorithm>

#include "framework/exceptions.h"
#include "framework/handlers/handler_shuffle.h"
#include "framework/system.h"

namespace game {
namespace {

const HandlerList none;

// Grows the table on demand: index 5 in an empty table makes six rows, of which five stay empty.
// Growing can move the rows, so a reference from an earlier call may dangle.
template <class Key>
HandlerList& RowOf(std::vector<HandlerList>& rows, const Key& key) {
  if (rows.size() <= key.Index) rows.resize(key.Index + 1);
  return rows[key.Index];
}
template <class Key>
const HandlerList& FindRow(const std::vector<HandlerList>& rows, const Key& key) {
  return key.Index < rows.size() ? rows[key.Index] : none;
}

// Comparing with the last entry is enough, because all parameters of a handler are registered in
// one go. A handler with two parameters of the same node is listed once.
void AddOnce(HandlerList& list, Handler& handler) {
  if (list.empty() || list.back() != &handler) list.push_back(&handler);
}

/// Returns the event class that an event class derives from, or null for EcsEvent.
const ClassInfo* BaseEvent(const ClassInfo& type) {
  for (const ClassInfo* base : type.DirectBases()) {
    if (base->Is(ClassOf<EcsEvent>())) return base;
  }
  return nullptr;
}

// A method that takes AnyOf can have handlers for several events under one name, so the event
// class has to match too. The phase is not compared, which lets CheckPredecessors find pairs in
// different phases.
bool Needs(const Handler& handler, const Handler& other) {
  auto isOther = [&](const HandlerMethod::Predecessor& needed) {
    return needed.DeclaringClass == other.Method.DeclaringClass && needed.Name == other.Method.Name;
  };
  return &handler != &other && &handler.EventType == &other.EventType &&
         std::ranges::any_of(handler.Method.Predecessors, isOther);
}

/// Moves each handler behind those that it has to run after. All others keep their order.
void PlaceAfterNeeds(HandlerList& row) {
  if (std::ranges::all_of(row, [](Handler* handler) { return handler->Method.Predecessors.empty(); })) return;
  HandlerList placed, waiting = std::move(row);
  // Each round places the first handler that waits for no other, then starts again at the front.
  // With A, B, C, where A runs after C, the result is B, C, A. A predecessor that is not in this
  // row holds up nobody.
  while (!waiting.empty()) {
    const Handler* missing = nullptr;
    auto isReady = [&](Handler* handler) {
      auto needed = std::ranges::find_if(waiting, [&](Handler* other) { return Needs(*handler, *other); });
      if (needed != waiting.end()) missing = *needed;
      return needed == waiting.end();
    };
    auto next = std::ranges::find_if(waiting, isReady);
    if (next == waiting.end()) {
      // No handler was ready, so the last one checked was waiting.back(), and missing holds what
      // that one waits for.
      throw HandlerOrderException(*waiting.back(), *missing, "they wait for each other: remove one After<>()");
    }
    placed.push_back(*next);
    waiting.erase(next);
  }
  row = std::move(placed);
}

bool ComesBefore(const Handler& a, const Handler& b) {
  return HandlerShuffle::IsOn() ? HandlerShuffle::RankOf(a.Name) < HandlerShuffle::RankOf(b.Name) : a.CompareTo(b) < 0;
}

/// Whether the event runs all handlers of one node class before those of the next. Frame and component events do.
bool RunsByNode(const Handler& handler) {
  // The exact class counts: kinds that derive from these two, such as ComponentAddedHandler, do
  // run by node.
  return &ClassOf(handler) != &ClassOf<FirstPhaseHandler>() && &ClassOf(handler) != &ClassOf<LatePhaseHandler>();
}

}  // namespace

struct EngineRegistry::KindTable {
  std::vector<HandlerList> ByEvent;       // by ClassInfo::Index
  std::vector<HandlerList> ByTargetNode;  // by NodeDescription::Index
  HandlerList LogMismatches;
};

// Both are defined here because the header only declares KindTable, and unique_ptr needs the
// complete type to delete it.
EngineRegistry::EngineRegistry() = default;
EngineRegistry::~EngineRegistry() = default;

void EngineRegistry::AddBuiltIn(std::unique_ptr<IHandlerFactory> factory) { factories.push_back(std::move(factory)); }

void EngineRegistry::AddProcessor(IHandlerProcessor& processor) {
  processors.push_back(&processor);
  for (auto& handler : handlers) processor.Process(*handler);
}

void EngineRegistry::RegisterHandlerKind(const ClassInfo& kind) {
  if (kinds.size() <= kind.Index) kinds.resize(kind.Index + 1);
  kinds[kind.Index] = std::make_unique<KindTable>();
}

EngineRegistry::KindTable& EngineRegistry::TableOf(const ClassInfo& kind) const {
  // The slot of an unregistered kind exists but is null when a kind with a higher index was
  // registered.
  if (kind.Index >= kinds.size() || !kinds[kind.Index]) {
    throw KeyNotFoundError("handler kind " + std::string(kind.Name) + " is not registered");
  }
  return *kinds[kind.Index];
}

std::vector<Handler*> EngineRegistry::CollectHandlers(EcsSystem& system) {
  std::vector<Handler*> found;
  std::vector<HandlerMethod> methods = system.Methods();
  // The order of registration matters later: SortHandlers compares texts without class names, and
  // its stable sort leaves equal ones as they were registered.
  std::stable_sort(methods.begin(), methods.end(), [](const HandlerMethod& a, const HandlerMethod& b) {
    if (a.DeclaringClass == b.DeclaringClass) return a.Name < b.Name;
    return a.DeclaringClass->Is(*b.DeclaringClass);  // handlers of derived classes first
  });
  for (const HandlerMethod& method : methods) {
    // The first factory that accepts the method creates its only handler. A method that every
    // factory declines is skipped without an error.
    for (auto& factory : factories) {
      auto handler = factory->TryCreate(method, system);
      if (!handler) continue;
      // Loops over a copy, so that a processor may add another one without breaking the loop.
      for (IHandlerProcessor* processor : std::vector(processors)) processor->Process(*handler);
      found.push_back(handler.get());
      RegisterHandler(std::move(handler));
      break;
    }
  }
  return found;
}

void EngineRegistry::RegisterHandler(std::unique_ptr<Handler> owned) {
  Handler& handler = *owned;
  // Looked up before anything is stored, so an unregistered kind throws and leaves the registry
  // unchanged.
  KindTable& table = TableOf(ClassOf(handler));
  handlers.push_back(std::move(owned));
  RowOf(table.ByEvent, handler.EventType).push_back(&handler);
  const HandlerOptions& options = handler.Method.Options;
  if (options.LogMismatches && !options.Pinned && handler.RequiredTarget) table.LogMismatches.push_back(&handler);
  bool isComponentEvent =
      &handler.EventType == &ClassOf<ComponentAddedEvent>() || &handler.EventType == &ClassOf<ComponentRemovedEvent>();
  for (const HandlerArgument& argument : handler.Signature.Arguments) {
    // Only parameters filled from the targets lead from a target to the handler. The row in byNode
    // below also covers the other parameters.
    if (argument.FromTargets()) AddOnce(RowOf(table.ByTargetNode, *argument.Description), handler);
    AddOnce(RowOf(byNode, *argument.Description), handler);
    if (argument.GroupType && !isComponentEvent) AddOnce(RowOf(byGroup, *argument.GroupType), handler);
  }
}

void EngineRegistry::SortHandlers() {
  // Throws before any row has changed. Cycles are only found later, by PlaceAfterNeeds.
  CheckPredecessors();
  auto sort = [](std::vector<HandlerList>& rows) {
    for (HandlerList& row : rows) {
      std::stable_sort(row.begin(), row.end(), [](Handler* a, Handler* b) { return ComesBefore(*a, *b); });
      // Has to follow the sort, which knows nothing of After<>() and would undo the placement.
      PlaceAfterNeeds(row);
    }
  };
  for (auto& table : kinds) {
    if (!table) continue;
    sort(table->ByEvent);
    sort(table->ByTargetNode);
  }
  sort(byNode);
}

/// Throws if no order of the handlers can fulfil an After<>().
void EngineRegistry::CheckPredecessors() const {
  for (const auto& handler : handlers) {
    if (handler->Method.Predecessors.empty()) continue;
    for (const auto& other : handlers) {
      if (!Needs(*handler, *other)) continue;
      // The opposite case needs no check, since a late handler runs after the first phase anyway.
      if (other->Late && !handler->Late) {
        throw HandlerOrderException(*handler, *other,
                                    "the second handler runs in the late phase: register the first one with OnLate");
      }
      // Handlers with different first nodes run in separate groups, so sorting a row could not
      // bring one behind the other.
      if (other->Late == handler->Late && RunsByNode(*handler) && handler->TargetNode != other->TargetNode) {
        throw HandlerOrderException(
            *handler, *other,
            "this event runs all handlers with the same first node together: register the first "
            "handler with OnLate, or give both the same first node and use Self for the others");
      }
    }
  }
}

const HandlerList& EngineRegistry::HandlersOfKind(const ClassInfo& kind, const ClassInfo& eventType) const {
  return FindRow(TableOf(kind).ByEvent, eventType);
}

HandlerList EngineRegistry::HandlersForEvent(const ClassInfo& kind, const ClassInfo& eventType) const {
  HandlerList found;
  // Goes from the event class up to its bases and stops before EcsEvent. If B derives from A, the
  // handlers of B come first, then those of A, each row in its own order.
  for (const ClassInfo* type = &eventType; type && type != &ClassOf<EcsEvent>(); type = BaseEvent(*type)) {
    const HandlerList& own = HandlersOfKind(kind, *type);
    found.insert(found.end(), own.begin(), own.end());
  }
  return found;
}

const HandlerList& EngineRegistry::HandlersForTargetNode(const ClassInfo& kind,
                                                         const NodeDescription& description) const {
  return FindRow(TableOf(kind).ByTargetNode, description);
}

const HandlerList& EngineRegistry::HandlersThatLogMismatches(const ClassInfo& kind) const {
  return TableOf(kind).LogMismatches;
}

const HandlerList& EngineRegistry::HandlersForNode(const NodeDescription& description) const {
  return FindRow(byNode, description);
}

const HandlerList& EngineRegistry::HandlersForGroup(const ClassInfo& group) const { return FindRow(byGroup, group); }

}  // namespace game
