/*
 * Takes ownership of systems, collects their handlers and registers the node classes these use.
 * RegisterSystem accepts one system of each class, while AddSystem does not check this. Neither
 * works while the engine is running.
 */
#include "framework/engine/system_registry.h"

#include "framework/engine/engine_parts.h"
#include "framework/exceptions.h"

namespace game {

EntityLookup& SystemRegistry::RegisterSystem(std::unique_ptr<EntityLookup> system) {
  if (registeredTypes.count(&ClassOf(*system))) throw DuplicateSystemException(ClassOf(*system));
  return AddSystem(std::move(system));
}

EntityLookup& SystemRegistry::AddSystem(std::unique_ptr<EntityLookup> owned) {
  engine.EnsureNotRunning();
  EntityLookup& system = *owned;
  // Stored first, because handlers refer to the system even if a later line throws.
  systems.push_back(std::move(owned));
  Engine::Parts& parts = engine.GetParts();
  for (Handler* handler : parts.Handlers.CollectHandlers(system)) {
    for (const HandlerArgument& argument : handler->Signature.Arguments) RegisterNodeType(*argument.Description);
  }
  // Steps built earlier do not contain the new handlers.
  parts.Sender.Clear();
  system.BindToEngine(parts.Templates.get(), parts.Scheduler);
  registeredTypes.insert(&ClassOf(system));
  return system;
}

void SystemRegistry::RegisterNodeType(const NodeDescription& description) {
  Engine::Parts& parts = engine.GetParts();
  // A known description needs no work. A new one is matched against the living entities, since
  // they were created before it was known.
  if (!parts.NodeDescriptions.RegisterDescription(description)) return;
  for (std::size_t i = 0; i < parts.Entities.size(); ++i) {
    if (parts.Entities[i]->IsAlive()) parts.Entities[i]->RefreshNode(description);
  }
}

}  // namespace game
