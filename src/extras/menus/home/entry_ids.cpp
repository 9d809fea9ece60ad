/*
 * Turns a button's event on an entity into an EntityIdEvent with that entity's id, and schedules
 * it on the current user's node instead of on the entity itself.
 */
#include "extras/menus/home/entry_ids.h"

#include "framework/system.h"
#include "model/user/current_user.h"

namespace game {

REGISTER(EntityIdEvent);

namespace {

class EntryEventSystem : public EntityLookup {
 public:
  EntryEventSystem() { On<&EntryEventSystem::SendEntityId>(); }

  void SendEntityId(EntryEventSendEntityIdEvent&, Node& source, All<NodeWith<CurrentUserComponent>> target) {
    EntityIdEvent event;
    event.EntityId = source.Entity->Id();
    ScheduleEventOnNode(event, *target);
  }
};
INSTALL("MenuPanelsInstaller.Install", 25, EntryEventSystem);

}  // namespace

}  // namespace game
