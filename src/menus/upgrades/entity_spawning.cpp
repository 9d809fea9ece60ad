/*
 * Carries out requests that are made by adding a component to an entity: one system creates a
 * sibling entity from the same template, the other lends a component to a target and takes it back
 * when the request goes. The first system also turns changes of mounted modules, levels and
 * balances into one UpgradeForwardedEvent, so listeners need to handle only that.
 */
#include "menus/upgrades/entity_spawning.h"

#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "services/scene/entity_extensions.h"

namespace game {
namespace {

class UpgradeSpawnSystem : public EntityLookup {
 public:
  UpgradeSpawnSystem() {
    On<&UpgradeSpawnSystem::SpawnFromTemplate>();
    On<&UpgradeSpawnSystem::Forward<ComponentAddedEvent, MountedModuleNode>>();
    On<&UpgradeSpawnSystem::Forward<ComponentRemovedEvent, MountedModuleNode>>();
    // Late, so that the handlers registered with On see the new level before the forwarded event
    // is scheduled.
    OnLate<&UpgradeSpawnSystem::Forward<ItemLevelChangedEvent, OwnedModuleNode>>();
    On<&UpgradeSpawnSystem::Forward<BalanceChangedEvent, WalletNode>>();
  }

  void SpawnFromTemplate(ComponentAddedEvent&, NodeWith<SpawnRequestComponent>& request) {
    const auto config = Internal(*request.Entity).Config();
    if (!config || !config->Template || !request.Its->Payload)
      return Logger->Warn(
          FormatText("{0} cannot be duplicated: its template or the new component is missing", request.Entity->Name()));
    // Only the template, the configuration path and the payload are passed on; other components of
    // the requesting entity are not.
    CreateEntityFromTemplateId(config->Template->Id(), config->Path()).AddComponent(request.Its->Payload);
  }

  template <class E, class N>
  void Forward(E&, N& changed) {
    ScheduleEventOfTypeOnNode<UpgradeForwardedEvent>(changed);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSpawnSystem);

class ComponentShareSystem : public EntityLookup {
 public:
  using LinkNode = NodeWith<ComponentLinkComponent>;

  ComponentShareSystem() {
    On<&ComponentShareSystem::Share>();
    On<&ComponentShareSystem::TakeBack>();
  }

  void Share(ComponentAddedEvent&, LinkNode& link) {
    const auto& [linked, target] = std::tie(link.Its->Linked, link.Its->Target);
    // A target that already has a component of this class is refused, so its own component is not
    // replaced.
    if (!linked || !target || target->HasComponent(ClassOf(*linked)))
      return Logger->Warn(
          FormatText("{0} cannot share its component: it needs a target without that component", link.Entity->Name()));
    EntityExtensions::AddTo(linked, *target);
  }
  void TakeBack(ComponentRemovedEvent&, LinkNode& link) {
    const auto& [linked, target] = std::tie(link.Its->Linked, link.Its->Target);
    // Compares the object, not just the class. After a refused request, or if the component was
    // replaced since, the target holds a different one and keeps it.
    if (linked && target && target->IsAlive() && target->TryGetComponent(ClassOf(*linked)) == linked.get())
      EntityExtensions::RemoveFrom(*linked, *target);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ComponentShareSystem);

}  // namespace

REGISTER(SpawnRequestComponent);
REGISTER(ComponentLinkComponent);

}  // namespace game
