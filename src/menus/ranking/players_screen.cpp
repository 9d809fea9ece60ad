/*
 * Builds the players page: a row of friend buttons and a name search above the leaderboard, and a
 * panel for the competition in a strip at the right. The buttons only send events, and the windows
 * are built in the scene's popup layer instead of on the page. Leaving the page therefore does not
 * hide them by itself, so leave hooks close them.
 */
#include "menus/account/text_form.h"
#include "menus/competitions/participant_panels.h"
#include "menus/navigation/leave_hook.h"
#include "menus/players/friend_relations.h"
#include "menus/players/friends_panel.h"
#include "menus/players/player_search.h"
#include "menus/ranking/leaderboard.h"
#include "menus/rewards/level_reward_rows.h"
#include "platform/ui/button.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

void BuildPeople(GameObject& row) {
  // With forced expansion, spare width would be shared among the children, and the empty spacer
  // below could not claim it alone.
  row.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
  const Ref<Button> friends =
      ButtonLook::WithIcon(EntityEvents::AddButton<EntryPanelActionShowEvent>(row, "Friends", "friendsTab"), "players");
  auto badge = friends->GetGameObject()->AddComponent<EntryCountBadge>();
  badge->Number = Ui::HiddenLabel(*friends->GetGameObject(), "Requests");
  badge->Number->SetColor(UiSurface::Main);
  // The badge is the label's own object, so number and badge appear and disappear together.
  badge->Badge = badge->Number->GetGameObject();
  ButtonLook::WithIcon(EntityEvents::AddButton<EntryQueryOpenEvent>(row, "AddFriend", "friendsAdd"), "plus");
  ButtonLook::WithIcon(EntityEvents::AddButton<LevelRewardShowPopupEvent>(row, "MyProfile", "friendsProfile"),
                       "friend");
  // The spacer takes the spare width and pushes the name search to the right end of the row.
  Ui::Child(row, "Space")->AddComponent<LayoutElement>()->SetFlexibleWidth(1);
  const Ref<Transform> query = BuildNameQuery(row)->GetTransform()->Parent();
  query->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(472);
}

/// Builds the screen with the leaderboard and the buttons for the user's friends.
void BuildPlayersScreen(MenuScene& scene) {
  GameObject& screen = scene.Screen(ScreenState::OtherPlayers);
  UiSurface::Page(screen);
  UiArea rest = UiArea().Inset(Gap::Edge, Gap::Groups);
  const UiArea side = rest.CutRight(400, Gap::Groups);
  GameObject& main = rest.Add(screen, "Main");
  // `below` is what remains of `main` after the row of 48 and its gap are cut off; the list is
  // laid out in it.
  UiArea below;
  below.CutTop(48, Gap::Groups).Place(*Ui::Row(main, "People", &BuildPeople));
  BuildOrderedList(screen, main, below);
  GameObject& competition = side.Add(screen, "Competition");
  UiSurface::Window(competition);
  MemberPanel::Build(competition);
  const Ref<PopupBase> profile = BuildProfilePopup(*scene.Popups);
  const auto closing = screen.AddComponent<LeaveHook>();
  for (const Ref<PopupBase>& window :
       std::initializer_list<Ref<PopupBase>>{profile, BuildEntryPanel(*scene.Popups), BuildEntryQuery(*scene.Popups)})
    closing->Left.Wire(window, &PopupBase::Close);
  // The profile is also closed on leaving the home screen; the other two windows are tied to this
  // page only.
  scene.Screen(ScreenState::Home).AddComponent<LeaveHook>()->Left.Wire(profile, &PopupBase::Close);
}
MENU_PART(500, BuildPlayersScreen);

}  // namespace
}  // namespace game
