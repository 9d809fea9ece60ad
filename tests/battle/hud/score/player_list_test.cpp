/*
 * Checks the player list from the entities of a battle down to the rows on the screen. Players
 * join the group of the battle's list and carry points, an index and a marker; the list then makes
 * a pooled row for them on their side. The tests read the rows by position and not by creation,
 * since rows are reused and moved. Changes of the order reach the list through an event for each
 * player.
 */
#include "battle/hud/score/player_list.h"

#include <gmock/gmock.h>

#include "battle/hud/hud_test.h"
#include "battle/hud/score/list_members.h"
#include "model/battle/battle.h"
#include "model/battle/battle_presence.h"
#include "model/user/user_components.h"
#include "platform/ui/canvas_group.h"
#include "ui/lists/pooled_list.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PlayerListTest : public HudTest {
 protected:
  IEntity& StartBattle(BattleModeKind mode) {
    IEntity& battle = Entity<BattleComponent>();
    battle.AddComponentOf<BattleInfoComponent>([&](auto& info) { info.Mode = mode, info.Size = 2; });
    return battle;
  }
  IEntity& Join(const IEntity& battle, const std::string& name, std::uint8_t side, int place, int points) {
    IEntity& player = Player(name, side);
    // The group connects the player with this battle's list. It is joined before the marker is
    // added, so the list can find its battle when the member appears.
    player.JoinGroup<PooledListGroupComponent>(battle);
    player.AddComponentOf<PointsComponent>([&](auto& own) { own.Points = points; });
    player.AddComponentOf<ListIndexComponent>([&](auto& own) { own.Index = place; });
    player.AddComponentOf<ListMemberMarker>();
    return player;
  }
  /// Returns the rows of a side's list from top to bottom.
  std::vector<std::string> Rows(std::uint8_t side) {
    // The frame lets the list place its rows before their positions are read.
    Frame();
    std::map<float, std::string> rows;
    for (const auto& list : Display->GetComponentsInChildren<PlayerListSide>()) {
      if (list->Side != side) continue;
      for (const auto& row : list->GetComponentsInChildren<PooledItemView>()) {
        // Y grows upwards, so its negative value sorts the map from top to bottom. Two rows at the
        // same height would replace each other here, and the missing row would make the comparison
        // fail.
        rows[-row->GetComponent<RectTransform>()->AnchoredPosition().Y] =
            row->GetComponentInChildren<PlayerNameLabel>()->Text->Content() + " " +
            row->GetComponentInChildren<PlayerPointsLabel>()->Text->Content();
      }
    }
    std::vector<std::string> texts;
    for (auto& [place, text] : rows) texts.push_back(text);
    return texts;
  }
};

TEST_F(PlayerListTest, PlayersOfEachSideAreOrderedByTheServer) {
  IEntity& battle = StartBattle(BattleModeKind::Teams);
  IEntity &me = Join(battle, "Me", 1, 1, 1200), &ann = Join(battle, "Ann", 1, 2, 100);
  Join(battle, "Bob", 2, 1, 50);
  EXPECT_THAT(Rows(1), ElementsAre("Me 1,200", "Ann 100"));
  EXPECT_THAT(Rows(2), ElementsAre("Bob 50"));

  ann.GetComponentOf<PointsComponent>().Points = 1300;
  ann.GetComponentOf<ListIndexComponent>().Index = 1;
  me.GetComponentOf<ListIndexComponent>().Index = 2;
  // Both indices are set before the first event is sent, so the list does not see two players in
  // the same place.
  for (IEntity* player : {&me, &ann}) Send<ListIndexChangedEvent>(*player);
  EXPECT_THAT(Rows(1), ElementsAre("Ann 1,300", "Me 1,200"));

  World().DeleteEntity(ann);
  EXPECT_THAT(Rows(1), ElementsAre("Me 1,200"));
  Join(battle, "Eve", 1, 1, 0);
  // Eve has to overwrite both the name and the points that the row showed for Ann.
  EXPECT_THAT(Rows(1), ElementsAre("Eve 0", "Me 1,200")) << "the new player gets a used row";
}

TEST_F(PlayerListTest, OneListHasAllPlayersOfABattleWithoutSides) {
  IEntity& battle = StartBattle(BattleModeKind::FreeForAll);
  Join(battle, "Me", 1, 2, 10);
  Join(battle, "Bob", 2, 1, 50).AddComponentOf<ListDimmedMarker>();
  EXPECT_THAT(Rows(1), ElementsAre("Bob 50", "Me 10"));
  // Bob is on side 2 but has to appear in the list of side 1, the only one in use without teams.
  EXPECT_THAT(Rows(2), IsEmpty());
  for (const auto& name : Display->GetComponentsInChildren<PlayerNameLabel>()) {
    const auto dimmed = name->GetComponentInParent<PooledItemView>()->GetComponent<CanvasGroup>();
    // A row without a CanvasGroup counts as fully visible, so the group is needed only on dimmed
    // rows.
    EXPECT_EQ(dimmed ? dimmed->Alpha : 1, name->Text->Content() == "Bob" ? 0.4f : 1);
  }
}

TEST_F(PlayerListTest, ListIsVisibleWhileTheKeyIsHeld) {
  StartBattle(BattleModeKind::Teams);
  const auto panel = Widget<PlayerListPanel>().GetComponent<CanvasGroup>();
  Press(KeyCode::P);
  Frame();
  EXPECT_EQ(panel->Alpha, 1);
  Release(KeyCode::P);
  Frame();
  EXPECT_EQ(panel->Alpha, 0);
}

TEST_F(PlayerListTest, OwnRowStandsOut) {
  IEntity& battle = StartBattle(BattleModeKind::Teams);
  IEntity& me = Player("Me", 1);
  me.AddComponentOf<LocalPlayerComponent>();
  me.JoinGroup<PooledListGroupComponent>(battle);
  me.AddComponentOf<ListMemberMarker>();
  Join(battle, "Ann", 1, 2, 100);
  // The rows come in the order of the hierarchy, where the row of the player who joined first is
  // at 0.
  const auto rows = Display->GetComponentsInChildren<PooledItemView>();
  EXPECT_EQ(rows.at(0)->TintGraphic->Color(), UiSurface::Hovered);
  EXPECT_EQ(rows.at(1)->TintGraphic->Color(), UiSurface::Surface);
}

}  // namespace
}  // namespace game
