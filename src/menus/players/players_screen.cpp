
/*
 * Builds the screen for ScreenState::OtherPlayers: the ordered list, a row of buttons with the
 * name search, and the competition panel. The popups are built into scene.Popups instead of the
 * screen. The row's buttons hold no reference to them; a click raises an event, and whichever
 * system listens for that event does the rest.
 */
#include "framework/framework.h"
#include "menus/competitions/participant_panels.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friends_panel.h"
#include "menus/players/player_search.h"
#include "menus/ranking/leaderboard.h"
#include "menus/rewards/level_reward_rows.h"
#include "platform/ui/button.h"
#include "ui/building/ui_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state_manager.h"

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
    // Badge is the label's own object, so switching the badge on or off does the same to the
    // number in it.
    badge->Badge = badge->Number->GetGameObject();
    Ui::Span(*badge->Badge, {0.85f, 0}, {1, 1});
    EntityEvents::AddButton<EntryQueryOpenEvent>(row, "AddFriend", "friendsAdd");
    EntityEvents::AddButton<LevelRewardShowPopupEvent>(row, "MyProfile", "friendsProfile");
    BuildNameQuery(row);
  });
  Ui::Child(screen, "Competition", [](GameObject& panel) {
    Ui::Place(panel, {0.5f, 0.5f}, {680, -20}, {480, 500});  // the chat has the other side
    MemberPanel::Build(panel);
  });
  BuildProfilePopup(*scene.Popups);
  BuildEntryPanel(*scene.Popups);
  BuildEntryQuery(*scene.Popups);
}
MENU_PART(500, BuildPlayersScreen);

}  // namespace
}  // namespace game
