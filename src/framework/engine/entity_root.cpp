/*
 * Delivers events to handlers and, through `NotifyListenersAndSend`, to listeners first. A send
 * looks up the handlers for the event, and a `Phase` normally resolves their calls for the given
 * targets and runs them. Nested sends use `running` as a stack: each phase appends its calls
 * behind those of the outer phases and cuts them off again when it ends.
 */
#include "framework/engine/entity_root.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/type_ids.h"

namespace game {
namespace {
RunPointer current;  // the latest EntityRoot
}

// Raises the root's `depth` for its lifetime, so `IsSending` stays correct when sends nest or a
// handler throws.
struct EntityRoot::Sending {
  explicit Sending(EntityRoot& root) : depth(root.depth) { ++depth; }
  ~Sending() { --depth; }
  unsigned& depth;
};

/// Holds the prepared calls of one phase. All calls are prepared before the first one runs, and released even if a
/// handler throws.
class EntityRoot::Phase {
 public:
  explicit Phase(EntityRoot& root) : root(root), parts(root.engine.GetParts()), start(root.running.size()) {}
  ~Phase() {
    for (std::size_t i = start; i < root.running.size(); ++i) {
      Invocation& invocation = *root.running[i];
      // An invocation can sit in several phases at once, so only the last hold may release it, and
      // one marked `IsKept` is not released here.
      if (--invocation.Holds == 0 && !invocation.IsKept) parts.Factory.ReleaseInvocation(invocation);
    }
    root.running.resize(start);
  }

  void Add(Invocation& invocation, Targets targets) {
    // The hold and the entry come before `Resolve`, so the destructor lets go of the invocation
    // even if resolving throws.
    ++invocation.Holds;
    root.running.push_back(&invocation);
    if (!invocation.IsCurrent()) parts.Resolver.Resolve(invocation, targets);
  }
  void Run(EcsEvent& event) {
    // Nested sends grow `running` and cut it back during these calls, so the loop uses indexes,
    // which survive a reallocation, and a fixed end.
    for (std::size_t i = start, end = root.running.size(); i < end; ++i) root.running[i]->Run(event);
  }

 private:
  EntityRoot& root;
  Sending sending{root};
  Engine::Parts& parts;
  const std::size_t start;
};

EntityRoot::EntityRoot(Engine& engine) : engine(engine) { current = this; }

EntityRoot::~EntityRoot() {
  // A newer root may have replaced this one and must stay current.
  if (current.Get() == this) current = nullptr;
}

EntityRoot& EntityRoot::Current() {
  if (!current) ThrowNullReference("engine");
  return *static_cast<EntityRoot*>(current.Get());
}

bool EntityRoot::Exists() { return current.Get() != nullptr; }

void EntityRoot::NotifyListenersAndSend(EcsEvent& event, Targets targets) {
  NotifyListeners(event, targets);
  Send(event, targets);
}

void EntityRoot::NotifyListeners(EcsEvent& event, Targets targets) {
  auto& listeners = engine.GetParts().EventListeners;
  for (std::size_t i = 0; i < listeners.size(); ++i) listeners[i]->OnEvent(event, targets);
}

void EntityRoot::Send(EcsEvent& event, Targets targets) {
  const EventStep& step = engine.GetParts().Sender.GetStep(event);
  // The late handlers are resolved only after the first ones have run, so their calls fit the
  // entities as those left them.
  if (!step.First.empty()) RunHandlers(step.First, event, targets);
  if (!step.Late.empty()) RunHandlers(step.Late, event, targets);
}

void EntityRoot::SendToEntity(EcsEvent& event, IEntity& entity) {
  IEntity* target = &entity;
  Send(event, {&target, 1});
}

void EntityRoot::RunHandlers(const std::vector<Handler*>& handlers, EcsEvent& event, Targets targets) {
  IEntityInternal* only = targets.size() == 1 ? &Internal(*targets[0]) : nullptr;
  // A shortcut, because no other handler can change the node before the call.
  if (only && handlers.size() == 1 && handlers[0]->TakesOneTarget) {
    const HandlerArgument& argument = handlers[0]->Signature.Arguments[0];
    if (void* node = only->TryGetNode(*argument.NodeInfo, *argument.Description)) {
      Sending sending(*this);
      return handlers[0]->Invoke(event, &node);
    }
  }
  Phase phase(*this);
  for (Handler* handler : handlers) {
    // With exactly one target, a handler whose required node the entity does not match is dropped
    // here, unless it reports missing nodes. With none or several, each handler is added and the
    // choice is left to `Resolve`.
    bool isMeant = !only || !handler->RequiredTarget || handler->ReportsMissing ||
                   only->MatchesDescription(*handler->RequiredTarget);
    if (isMeant) phase.Add(engine.GetParts().Cache.GetInvocation(*handler, targets), targets);
  }
  phase.Run(event);
}

void EntityRoot::Dispatch(EcsEvent& event, const ClassInfo& kind) {
  Phase phase(*this);
  for (Invocation* invocation : engine.GetParts().Kinds.GetList(kind).Invocations()) {
    if (!invocation) continue;
    // Resolving it again would overwrite calls that the outer dispatch still has to run, so this
    // dispatch takes a separate invocation. One that is still current can be shared.
    bool isTaken = invocation->Holds > 0 && !invocation->IsCurrent();  // in use by an outer dispatch
    phase.Add(isTaken ? engine.GetParts().Factory.TakeInvocation(invocation->Handler()) : *invocation,
              {&invocation->First, 1});
  }
  phase.Run(event);
}

void EntityRoot::RunNodeHandlers(EcsEvent& event, const ClassInfo& firstKind, const ClassInfo& lateKind, Entity& entity,
                                 const ClassInfo& component) {
  Engine::Parts& parts = engine.GetParts();
  IEntity* target = &entity;
  const unsigned bit = ComponentTypeIndex::IndexOf(component);
  Phase phase(*this);  // the handlers of both phases are resolved before any of them runs
  for (const ClassInfo* kind : {&firstKind, &lateKind}) {
    for (const NodeDescription* description : entity.NodeSet().Matched()) {
      if (!description->RequiredBits.Get(bit)) continue;
      for (Handler* handler : parts.Handlers.HandlersForTargetNode(*kind, *description)) {
        phase.Add(parts.Factory.TakeInvocation(*handler), {&target, 1});
      }
    }
    for (Handler* handler : parts.Handlers.HandlersThatLogMismatches(*kind)) {
      const NodeDescription& description = *handler->RequiredTarget;
      if (!description.RequiredBits.Get(bit) || entity.MatchesDescription(description)) continue;
      phase.Add(parts.Factory.TakeInvocation(*handler), {&target, 1});  // logs why it has no calls
    }
  }
  phase.Run(event);
}

void EntityRoot::BeginObservers() {
  // Loops over a copy, so observers can be added or removed during the calls; a removed one is
  // still called in this round.
  for (IEngineObserver* observer : std::vector(engine.GetParts().Observers)) observer->Begin();
}

void EntityRoot::EndObservers() {
  for (IEngineObserver* observer : std::vector(engine.GetParts().Observers)) observer->End();
}

IEntityRegistry& EntityRoot::Registry() const { return engine.GetParts().Registry; }

}  // namespace game
