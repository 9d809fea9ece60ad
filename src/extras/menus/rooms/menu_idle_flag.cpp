/*
 * Works out on each frame whether the user is idle in the menu and stores the answer in the flag.
 */
#include "extras/menus/rooms/menu_idle_flag.h"

#include "framework/system.h"
#include "model/battle/battle_search.h"
#include "model/rooms/battle_room_settings.h"

namespace game {

REGISTER(MenuIdleFlag);

namespace {

class MenuIdleFlagSystem : public EntityLookup {
 public:
  using InRoom = All<Optional<NodeWith<RoomSettingsComponent>>>;

  MenuIdleFlagSystem() { On<&MenuIdleFlagSystem::SyncIdleFlag>(); }

  void SyncIdleFlag(FrameEvent&, NodeWith<MenuIdleFlag>& flag, InRoom room,
                    All<NodeList<NodeWith<SearchComponent>>> searches) {
    // A room or a single search is enough to clear the flag. It is rewritten each time, so it
    // needs no event when either of them ends.
    flag.Its->IsIdle = !room && searches.empty();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, MenuIdleFlagSystem);

}  // namespace

}  // namespace game
