#include "menus/upgrades/upgrade_signal.h"

#include "menus/upgrades/module_nodes.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_events.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

class UpgradeSignalSystem : public EntityLookup {
 public:
  using TargetSignalEvent = RowSelectedEvent;
  using TargetFollowUpEvent = ItemSelectedEvent;
  struct HeldModuleNode : OwnedModuleNode {
    Has<ItemHolder> Holder;
    Has<UpgradeLevelsComponent> Levels;
    Has<OwnedMarker> Owned;  // without this marker, the module's model does not know that the module is owned
  };

  UpgradeSignalSystem() {
    On<&UpgradeSignalSystem::SignalTarget>();
    OnLate<&UpgradeSignalSystem::SignalIfOwner>();  // late, so that the module's model is up to date
  }

  void SignalTarget(ComponentAddedEvent&, NodeWith<SignalTargetComponent>& signal) {
    if (!signal.Its->Target) return Logger->Warn(FormatText("{0} has no signal target", signal.Entity->Name()));
    ScheduleEventOfType<TargetSignalEvent>(*signal.Its->Target);
    ScheduleEventOfType<TargetFollowUpEvent>(*signal.Its->Target);
  }

  void SignalIfOwner(ComponentAddedEvent&, HeldModuleNode& module, All<WalletNode> user) {
    if (module.Holder->UserId == user->Entity->Id()) ScheduleEventOfTypeOnNode<OwnerMatchEvent>(module);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UpgradeSignalSystem);

}  // namespace

REGISTER(SignalTargetComponent);

}  // namespace game
