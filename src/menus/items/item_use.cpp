/*
 * Turns a use request, added to an item as a component, into a UnitRecord event on the same item.
 */
#include "menus/items/item_use.h"

#include "framework/install.h"
#include "framework/node.h"
#include "framework/system.h"
#include "model/items/item_components.h"

namespace game {
namespace {

class UnitRecordSenderSystem : public EntityLookup {
 public:
  struct StackNode : NodeWith<UseAllRequestComponent> {
    // Makes the quantity a condition: a request to use everything is ignored on an item without
    // one.
    Has<OwnedQuantityComponent> Owned;
  };

  UnitRecordSenderSystem() {
    On<&UnitRecordSenderSystem::SendOne>();
    On<&UnitRecordSenderSystem::SendValue>();
  }

  void SendOne(ComponentAddedEvent&, NodeWith<UseOneRequestComponent>& item) {
    // The event keeps its default Value of 1.
    ScheduleEventOfTypeOnNode<UnitRecord>(item);
  }

  void SendValue(ComponentAddedEvent&, StackNode& item) {
    UnitRecord record;
    // A quantity of 7 sends one event with the value 7, not seven events.
    record.Value = item.Owned->Quantity;
    ScheduleEventOnNode(record, item);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UnitRecordSenderSystem);

}  // namespace

REGISTER(UnitRecord);
REGISTER(UseOneRequestComponent);
REGISTER(UseAllRequestComponent);

}  // namespace game
