#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_events.h"

namespace game {
namespace {

class UpgradeSignalSystem : public EntityLookup {
 public:
  struct HeldModuleNode : OwnedModuleNode {
    Has<ItemHolder> Holder;
    Has<UpgradeLevelsComponent> Levels;
    Has<OwnedMarker> Owned;  // without this marker, the module's model does not know that the module is owned
  };

  UpgradeSignalSystem() {
    OnLate<&UpgradeSignalSystem::SignalIfOwner>();  // late, so that the module's model is up to date
  }

  void SignalIfOwner(ComponentAddedEvent&, HeldModuleNode& module, All<WalletNode> user) {
    if (module.Holder->UserId == user->Entity->Id()) ScheduleEventOfTypeOnNode<OwnerMatchEvent>(module);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSignalSystem);

/// Tells the screens with modules that a module's slot, a module's level or a balance has changed.
class UpgradeSpawnSystem : public EntityLookup {
 public:
  UpgradeSpawnSystem() {
    On<&UpgradeSpawnSystem::Forward>();
    OnLate<&UpgradeSpawnSystem::ForwardLevel>();
  }

  void Forward(AnyOf<When<ComponentAddedEvent, MountedModuleNode>, When<ComponentRemovedEvent, MountedModuleNode>,
                     When<BalanceChangedEvent, WalletNode>>
                   changed) {
    ScheduleEventOfTypeOnNode<UpgradeForwardedEvent>(changed);
  }
  void ForwardLevel(ItemLevelChangedEvent&, OwnedModuleNode& module) {
    ScheduleEventOfTypeOnNode<UpgradeForwardedEvent>(module);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSpawnSystem);

}  // namespace
}  // namespace game
