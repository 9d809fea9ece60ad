#include "menus/upgrades/upgrade_relays.h"

#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_internal.h"
#include "framework/entities/template_registry.h"
#include "menus/items/item_events.h"
#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "services/util/entity_extensions.h"
#include "ui/widgets/selection_events.h"

namespace game {
namespace {

class UpgradeSpawnSystem : public EntityLookup {
 public:
  UpgradeSpawnSystem() {
    On<&UpgradeSpawnSystem::SpawnFromTemplate>();
    On<&UpgradeSpawnSystem::Forward<ComponentAddedEvent, MountedModuleNode>>();
    On<&UpgradeSpawnSystem::Forward<ComponentRemovedEvent, MountedModuleNode>>();
    OnLate<&UpgradeSpawnSystem::Forward<ItemLevelChangedEvent, OwnedModuleNode>>();
    On<&UpgradeSpawnSystem::Forward<BalanceChangedEvent, WalletNode>>();
  }

  void SpawnFromTemplate(ComponentAddedEvent&, NodeWith<SpawnRequestComponent>& request) {
    const auto config = Internal(*request.Entity).Config();
    if (!config || !config->Template) ThrowNullReference("template");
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

  void Share(ComponentAddedEvent&, LinkNode& link) { EntityExtensions::AddTo(link.Its->Linked, *link.Its->Target); }
  void TakeBack(ComponentRemovedEvent&, LinkNode& link) {
    if (link.Its->Target->IsAlive()) EntityExtensions::RemoveFrom(*link.Its->Linked, *link.Its->Target);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, ComponentShareSystem);

class UpgradeSignalSystem : public EntityLookup {
 public:
  using TargetSignalEvent = RowSelectedEvent;
  using TargetFollowUpEvent = ItemSelectedEvent;
  struct HeldModuleNode : OwnedModuleNode {
    Has<ItemHolder> Holder;
    Has<UpgradeLevelsComponent> Levels;
  };

  UpgradeSignalSystem() {
    On<&UpgradeSignalSystem::SignalTarget>();
    OnLate<&UpgradeSignalSystem::SignalIfOwner>();  // when its model knows of it
  }

  void SignalTarget(ComponentAddedEvent&, NodeWith<SignalTargetComponent>& signal) {
    ScheduleEventOfType<TargetSignalEvent>(*signal.Its->Target);
    ScheduleEventOfType<TargetFollowUpEvent>(*signal.Its->Target);
  }

  void SignalIfOwner(ComponentAddedEvent&, HeldModuleNode& module, All<WalletNode> user) {
    if (module.Holder->UserId == user->Entity->Id()) ScheduleEventOfTypeOnNode<OwnerMatchEvent>(module);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSignalSystem);

class UnitRecordSenderSystem : public EntityLookup {
 public:
  struct StackNode : NodeWith<UseAllRequestComponent> {
    Has<OwnedQuantityComponent> Owned;
  };

  UnitRecordSenderSystem() {
    On<&UnitRecordSenderSystem::SendOne>();
    On<&UnitRecordSenderSystem::SendValue>();
  }

  void SendOne(ComponentAddedEvent&, NodeWith<UseOneRequestComponent>& item) {
    ScheduleEventOfTypeOnNode<UnitRecord>(item);
  }

  void SendValue(ComponentAddedEvent&, StackNode& item) {
    UnitRecord record;
    record.Value = item.Owned->Quantity;
    ScheduleEventOnNode(record, item);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UnitRecordSenderSystem);

}  // namespace

REGISTER(UnitRecord);

}  // namespace game
