
/*
 * Assembles the screen of the other players: the leaderboard, a row of buttons and the competition
 * panel. The buttons name the event they send and hold no reference to a popup, so the popups are
 * built separately, under scene.Popups instead of the screen.
 */
#include "app/menu_scene.h"
#include "framework/framework.h"
#include "menus/panels/entity_event_trigger.h"
#include "menus/panels/entry_relations.h"
#include "menus/panels/level_reward_rows.h"
#include "menus/panels/menu_behaviours.h"
#include "menus/panels/ordered_list.h"
#include "menus/panels/participant_panels.h"
#include "menus/panels/player_queries.h"
#include "menus/panels/timed_entry_panel.h"
#include "platform/ui/button.h"
#include "ui/core/screen_state_manager.h"
#include "ui/core/ui_tree.h"

namespace game {
namespace {

/// The leaderboard, and the ways to the user's friends.
void BuildPlayersScreen(MenuScene& scene) {
  GameObject& screen = scene.Screen(ScreenState::OtherPlayers);
  BuildOrderedList(screen);
  Ui::Row(screen, "People", [](GameObject& row) {
    Ui::Place(row, {0.5f, 1}, {0, -20}, {800, 40});
    const Ref<GameObject> friends =
        EntityEvents::AddButton<EntryPanelActionShowEvent>(row, "Friends", "friendsTab")->GetGameObject();
    auto badge = friends->AddComponent<EntryCountBadge>();
    badge->Number = Ui::HiddenLabel(*friends, "Requests");
    // The label's own object serves as the badge, so the number and its badge appear and vanish
    // together.
    badge->Badge = badge->Number->GetGameObject();
    // Covers the right 15 percent of the button at its full height.
    Ui::Span(*badge->Badge, {0.85f, 0}, {1, 1});
    EntityEvents::AddButton<EntryQueryOpenEvent>(row, "AddFriend", "friendsAdd");
    EntityEvents::AddButton<LevelRewardShowPopupEvent>(row, "MyProfile", "friendsProfile");
    BuildNameQuery(row);
  });
  Ui::Child(screen, "Competition", [](GameObject& panel) {
    // A width of 480 around an offset of 680 takes the space from 440 to 920 units right of the
    // centre.
    Ui::Place(panel, {0.5f, 0.5f}, {680, -20}, {480, 500});  // the chat has the other side
    MemberPanel::Build(panel);
  });
  BuildProfilePopup(*scene.Popups);
  BuildEntryPanel(*scene.Popups);
  BuildEntryQuery(*scene.Popups);
  scene.Root->AddComponent<FrameworkReportKey>();
}
MENU_PART(500, BuildPlayersScreen);

}  // namespace
}  // namespace game
