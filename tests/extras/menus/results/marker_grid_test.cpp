#include "extras/menus/results/marker_grid.h"

#include "menus/navigation/navigation_world.h"
#include "menus/results/team_colours.h"
#include "model/groups.h"
#include "platform/ui/graphic.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct MarkerGrid : testing::Test, NavigationWorld {
  MarkerGrid() : NavigationWorld({"MarkerGridTestSystem", "TeamColourSystem"}) {}
};

TEST_F(MarkerGrid, MarkersWithSameKeyHaveSameColour) {
  Add("MarkerGrid");
  Make<TeamColourRegistry>([](auto&, GameObject& object) {
    Ui::OwnEntity(object);
    auto palette = object.AddComponent<TeamPaletteComponent>();
    palette->SameTeamColours = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 0, 1}, {1, 0, 1, 1}};
    palette->OtherTeamColours = {{0, 1, 1, 1}};
  });
  User.AddOwnGroup<PlayerGroupComponent>();
  Give(User, MarkerGridTestComponent());
  Pass(1.5f);
  std::map<std::string, std::set<float>> colours;
  for (auto& marker : Canvas->GetComponentsInChildren<TeamMarkerView>())
    colours[marker->Name()].insert(marker->Picture->Color().R + 2 * marker->Picture->Color().G);
  EXPECT_EQ(colours.size(), 11u);
  for (auto& [marker, its] : colours) EXPECT_EQ(its.size(), 1u) << marker;
}

}  // namespace
}  // namespace game
