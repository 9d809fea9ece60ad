/*
 * Fills new entities from their template and takes trigger components off entities that are about
 * to be deleted. The registration of an entity starts the first part, which ends with
 * EntityReadyEvent. For the second part, RemovalTriggerTypes learns from the removal handlers
 * which classes matter. On EntityDeletingEvent, Collect picks those that the entity has and passes
 * them to Remove in a second event.
 */
#include "framework/engine/internal_systems.h"

#include "framework/engine/engine_parts.h"
#include "framework/entities/template_registry.h"

namespace game {

TemplateComponentsSystem::TemplateComponentsSystem() { On<&TemplateComponentsSystem::AddTemplateComponents>(); }

void TemplateComponentsSystem::AddTemplateComponents(ComponentAddedEvent&, RegisteredNode& node) {
  IEntityInternal& entity = Internal(*node.Entity);
  if (entity.Config() && entity.Config()->Template) {
    ITemplate& kind = *entity.Config()->Template;
    for (const ClassInfo* type : std::vector(kind.AutoAddedComponents())) {
      if (entity.HasComponent(*type)) continue;  // a copied entity already has the component
      // Group components are shared: the one for this class and entity id is reused if it exists.
      if (type->Is(ClassOf<GroupComponent>())) {
        auto& groups = *EntityRoot::Current().GetEngine().GetParts().Groups;
        entity.AddComponentInternal(groups.GetOrCreate(*type, entity.Id()));
      } else {
        entity.AddComponentInternal(entity.CreateNewComponent(*type, kind.ComponentDeclarationOf(*type).Make));
      }
    }
  }
  // Also sent to entities without a template.
  ScheduleEventOfType<EntityReadyEvent>(entity);
}

void RemovalTriggerTypes::Process(Handler& handler) {
  if (&handler.EventType != &ClassOf<ComponentRemovedEvent>()) return;
  for (const HandlerArgument& argument : handler.Signature.Arguments) {
    if (!argument.FromTargets()) continue;
    const auto& required = argument.Description->RequiredTypes;
    // One trigger for each node is enough, as losing it already ends the match. If A is a trigger,
    // a node requiring A and B adds nothing.
    if (std::any_of(required.begin(), required.end(), [&](const ClassInfo* type) { return Contains(*type); })) continue;
    auto first = std::find_if(required.begin(), required.end(),
                              [](const ClassInfo* type) { return !type->Is(ClassOf<CleanupSkipMarker>()); });
    if (first != required.end()) types.insert(*first);
  }
}

ComponentCleanupSystem::ComponentCleanupSystem(Engine& engine) {
  engine.AddHandlerProcessor(triggers);
  On<&ComponentCleanupSystem::Collect>();
  On<&ComponentCleanupSystem::Remove>();
}

void ComponentCleanupSystem::Collect(EntityDeletingEvent&, Node& node) {
  RemoveComponentsEvent removal;
  for (const ClassInfo* type : Internal(*node.Entity).ComponentTypes()) {
    // LocalOnlyComponent stays on the entity, so that it still marks the removals that follow.
    if (triggers.Contains(*type) && type != &ClassOf<LocalOnlyComponent>()) removal.Types.push_back(type);
  }
  if (!removal.Types.empty()) ScheduleEventOnNode(removal, node);
}

void ComponentCleanupSystem::Remove(RemoveComponentsEvent& event, Node& node) {
  std::stable_sort(event.Types.begin(), event.Types.end(),
                   [](const ClassInfo* a, const ClassInfo* b) { return a->Name < b->Name; });
  for (const ClassInfo* type : event.Types) {
    // A handler of an earlier removal may already have removed this component.
    if (node.Entity->HasComponent(*type)) node.Entity->RemoveComponent(*type);
  }
}

}  // namespace game
