/*
 * Turns components and changes on entities into the events and components that other code reacts
 * to. One system makes entities from templates and reports changes to modules and balances, one
 * shares a component between two entities, one signals modules, and one sends records for the use
 * of items. The systems keep no state of their own: each handler takes what it needs from the
 * component or node that set it off. A request that lacks a needed reference is logged and
 * dropped.
 */
#include "menus/upgrades/upgrade_relays.h"

#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "framework/needs/log.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_events.h"
#include "services/scene/entity_extensions.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

// Creates a further entity on request, and turns several kinds of change into one
// `UpgradeForwardedEvent`, so that a listener needs to handle only that event.
class UpgradeSpawnSystem : public EntityLookup {
 public:
  UpgradeSpawnSystem() {
    On<&UpgradeSpawnSystem::SpawnFromTemplate>();
    On<&UpgradeSpawnSystem::Forward<ComponentAddedEvent, MountedModuleNode>>();
    On<&UpgradeSpawnSystem::Forward<ComponentRemovedEvent, MountedModuleNode>>();
    // The level change is forwarded late, so that listeners read the new level from a model that
    // is already up to date.
    OnLate<&UpgradeSpawnSystem::Forward<ItemLevelChangedEvent, OwnedModuleNode>>();
    On<&UpgradeSpawnSystem::Forward<BalanceChangedEvent, WalletNode>>();
  }

  void SpawnFromTemplate(ComponentAddedEvent&, NodeWith<SpawnRequestComponent>& request) {
    // The new entity is made from the template id and the configuration path of the requesting
    // entity, so both the configuration and its template must be present.
    const auto config = Internal(*request.Entity).Config();
    if (!config || !config->Template || !request.Its->Payload)
      return Logger->Warn(FormatText("{0} cannot be made once more", request.Entity->Name()));
    CreateEntityFromTemplateId(config->Template->Id(), config->Path()).AddComponent(request.Its->Payload);
  }

  template <class E, class N>
  void Forward(E&, N& changed) {
    ScheduleEventOfTypeOnNode<UpgradeForwardedEvent>(changed);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSpawnSystem);

// Puts one component object on a second entity for as long as the link exists. `Share` and
// `TakeBack` are counterparts.
class ComponentShareSystem : public EntityLookup {
 public:
  using LinkNode = NodeWith<ComponentLinkComponent>;

  ComponentShareSystem() {
    On<&ComponentShareSystem::Share>();
    On<&ComponentShareSystem::TakeBack>();
  }

  void Share(ComponentAddedEvent&, LinkNode& link) {
    const auto& [linked, target] = std::tie(link.Its->Linked, link.Its->Target);
    // A target that already has a component of this class keeps its own, and the link then has no
    // effect.
    if (!linked || !target || target->HasComponent(ClassOf(*linked)))
      return Logger->Warn(FormatText("{0} cannot share its component", link.Entity->Name()));
    EntityExtensions::AddTo(linked, *target);
  }
  void TakeBack(ComponentRemovedEvent&, LinkNode& link) {
    const auto& [linked, target] = std::tie(link.Its->Linked, link.Its->Target);
    // Compares the object and not just the class. If `Share` was refused because the target had
    // its own component, that one must survive the removal of the link. The target can also be
    // gone by now.
    if (linked && target && target->IsAlive() && target->TryGetComponent(ClassOf(*linked)) == linked.get())
      EntityExtensions::RemoveFrom(*linked, *target);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ComponentShareSystem);

class UpgradeSignalSystem : public EntityLookup {
 public:
  using TargetSignalEvent = RowSelectedEvent;
  using TargetFollowUpEvent = ItemSelectedEvent;
  // The holder and the levels are required as well, so an owned module without them raises no
  // match.
  struct HeldModuleNode : OwnedModuleNode {
    Has<ItemHolder> Holder;
    Has<UpgradeLevelsComponent> Levels;
  };

  UpgradeSignalSystem() {
    On<&UpgradeSignalSystem::SignalTarget>();
    OnLate<&UpgradeSignalSystem::SignalIfOwner>();  // when its model knows of it
  }

  // The target gets both events, the selection first and the follow-up second.
  void SignalTarget(ComponentAddedEvent&, NodeWith<SignalTargetComponent>& signal) {
    if (!signal.Its->Target) return Logger->Warn(FormatText("{0} signals to none", signal.Entity->Name()));
    ScheduleEventOfType<TargetSignalEvent>(*signal.Its->Target);
    ScheduleEventOfType<TargetFollowUpEvent>(*signal.Its->Target);
  }

  // The module counts as the user's own if its holder has the id of the wallet's entity.
  void SignalIfOwner(ComponentAddedEvent&, HeldModuleNode& module, All<WalletNode> user) {
    if (module.Holder->UserId == user->Entity->Id()) ScheduleEventOfTypeOnNode<OwnerMatchEvent>(module);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSignalSystem);

class UnitRecordSenderSystem : public EntityLookup {
 public:
  // Requires the quantity, because `SendValue` copies it into the record.
  struct StackNode : NodeWith<UseAllRequestComponent> {
    Has<OwnedQuantityComponent> Owned;
  };

  UnitRecordSenderSystem() {
    On<&UnitRecordSenderSystem::SendOne>();
    On<&UnitRecordSenderSystem::SendValue>();
  }

  // The record keeps its default value here, unlike in `SendValue`.
  void SendOne(ComponentAddedEvent&, NodeWith<UseOneRequestComponent>& item) {
    ScheduleEventOfTypeOnNode<UnitRecord>(item);
  }

  // One record covers the whole stack: for a quantity of 7, a single record with the value 7 is
  // sent.
  void SendValue(ComponentAddedEvent&, StackNode& item) {
    UnitRecord record;
    record.Value = item.Owned->Quantity;
    ScheduleEventOnNode(record, item);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UnitRecordSenderSystem);

}  // namespace

REGISTER(UnitRecord);
REGISTER(SpawnRequestComponent);
REGISTER(ComponentLinkComponent);
REGISTER(SignalTargetComponent);
REGISTER(UseOneRequestComponent);
REGISTER(UseAllRequestComponent);

}  // namespace game
