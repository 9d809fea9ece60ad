/*
 * Carries out requests that are placed on entities as components. Adding a SpawnRequestComponent
 * creates another entity from the same template, adding a ComponentLinkComponent lends a component
 * to a target until the link is removed, and adding a SignalTargetComponent sends selection events
 * to a target. A request that lacks what it needs is logged as a warning and has no other effect.
 */
#include "extras/menus/upgrades/entity_spawning.h"

#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "framework/needs/log.h"
#include "framework/system.h"
#include "model/items/item_events.h"
#include "services/scene/entity_extensions.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

class TemplateSpawnSystem : public EntityLookup {
 public:
  TemplateSpawnSystem() { On<&TemplateSpawnSystem::SpawnFromTemplate>(); }

  void SpawnFromTemplate(ComponentAddedEvent&, NodeWith<SpawnRequestComponent>& request) {
    const auto config = Internal(*request.Entity).Config();
    // The configuration is tested before its template is read, and both before anything is
    // created, so a failed request leaves no half-built entity behind.
    if (!config || !config->Template || !request.Its->Payload)
      return Logger->Warn(
          FormatText("{0} cannot be duplicated: its template or the new component is missing", request.Entity->Name()));
    // The new entity takes template and path from the requesting one; the payload is the component
    // that is added on top.
    CreateEntityFromTemplateId(config->Template->Id(), config->Path()).AddComponent(request.Its->Payload);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TemplateSpawnSystem);

class ComponentShareSystem : public EntityLookup {
 public:
  using LinkNode = NodeWith<ComponentLinkComponent>;

  ComponentShareSystem() {
    On<&ComponentShareSystem::Share>();
    On<&ComponentShareSystem::TakeBack>();
  }

  void Share(ComponentAddedEvent&, LinkNode& link) {
    const auto& [linked, target] = std::tie(link.Its->Linked, link.Its->Target);
    // A target that already has a component of this class keeps it, and the link then lends
    // nothing.
    if (!linked || !target || target->HasComponent(ClassOf(*linked)))
      return Logger->Warn(
          FormatText("{0} cannot share its component: it needs a target without that component", link.Entity->Name()));
    EntityExtensions::AddTo(linked, *target);
  }
  void TakeBack(ComponentRemovedEvent&, LinkNode& link) {
    const auto& [linked, target] = std::tie(link.Its->Linked, link.Its->Target);
    // Meanwhile the target may have been deleted, or may hold another component of the same class.
    // Comparing the pointers makes sure that only the linked object itself is removed.
    if (linked && target && target->IsAlive() && target->TryGetComponent(ClassOf(*linked)) == linked.get())
      EntityExtensions::RemoveFrom(*linked, *target);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ComponentShareSystem);

class SignalTargetSystem : public EntityLookup {
 public:
  SignalTargetSystem() { On<&SignalTargetSystem::SignalTarget>(); }

  void SignalTarget(ComponentAddedEvent&, NodeWith<SignalTargetComponent>& signal) {
    if (!signal.Its->Target) return Logger->Warn(FormatText("{0} has no signal target", signal.Entity->Name()));
    // Both events go to the target, not to the entity that carries the request, so the target
    // reacts as if it had been selected in a list.
    ScheduleEventOfType<RowSelectedEvent>(*signal.Its->Target);
    ScheduleEventOfType<ItemSelectedEvent>(*signal.Its->Target);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, SignalTargetSystem);

}  // namespace

REGISTER(SpawnRequestComponent);
REGISTER(ComponentLinkComponent);
REGISTER(SignalTargetComponent);

}  // namespace game
