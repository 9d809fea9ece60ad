/*
 * Switches one menu screen between the list of rooms and the roster, depending on whether a node
 * with RoomSettingsComponent exists. The system looks this up when the screen appears and
 * afterwards follows the adding and removing of that component. Building makes both halves through
 * Ui::Hidden and leaves the choice between them to Open.
 */
#include "app/menu_scene.h"
#include "framework/system.h"
#include "menus/navigation/node_with.h"
#include "menus/settings/battle_room/battle_room_settings.h"
#include "ui/core/ui_tree.h"
#include "ui/widgets/roster_panel.h"
#include "ui/widgets/timed_entries_panel.h"

namespace game {
namespace {

/// The rooms that can be joined or, while the player is in one, its roster.
class RoomScreen : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Rooms, Roster;
  FIELDS(Behaviour, Rooms, Roster)

  void Show(bool isInRoom) {
    Rooms->SetActive(!isInRoom);
    Roster->SetActive(isInRoom);
  }
};

class RoomScreenSystem : public EntityLookup {
 public:
  using RoomNode = NodeWith<RoomSettingsComponent>;
  using ScreenNode = NodeWith<RoomScreen>;

  RoomScreenSystem() {
    On<&RoomScreenSystem::Open>();
    On<&RoomScreenSystem::Enter>();
    On<&RoomScreenSystem::Leave>();
  }

  // The room may be older than the screen, so its presence is looked up here; Enter has already
  // run by then.
  void Open(ComponentAddedEvent&, ScreenNode& screen, All<Optional<RoomNode>> room) {
    screen.Its->Show(static_cast<bool>(room));
  }

  void Enter(ComponentAddedEvent&, RoomNode&, All<NodeWith<ScreenStateManager>> menu,
             All<Optional<ScreenNode>> screen) {
    // Without a screen there is nothing to switch, so the menu is sent to it. When the screen is
    // then added, Open finds the room and shows the roster.
    screen ? screen->Its->Show(true) : menu->Its->GoToState(ScreenState::RoomList, false);
  }

  void Leave(ComponentRemovedEvent&, RoomNode&, All<ScreenNode> screen) { screen->Its->Show(false); }
};
INSTALL("MenuScreensInstaller.Install", 500, RoomScreenSystem);

void BuildRoomScreen(MenuScene& scene) {
  GameObject& object = scene.Screen(ScreenState::RoomList);
  auto screen = object.AddComponent<RoomScreen>();
  screen->Rooms = Ui::Hidden(object, "Rooms", [](GameObject& rooms) {
    TimedEntriesPanel::Build(rooms);
    Ui::OwnEntity(rooms);
  });
  screen->Roster = Ui::Hidden(object, "Roster", &RosterPanel::Build);
}
MENU_PART(400, BuildRoomScreen);

}  // namespace
}  // namespace game
