/*
 * Checks how marker groups share a limited palette: markers with the same key get one colour, and
 * a colour is free again once the last active marker of its group is gone.
 */
#include "menus/results/team_colours.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "menus/navigation/navigation_world.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

struct TeamColours : testing::Test, NavigationWorld {
  TeamColours() : NavigationWorld({"TeamColourSystem"}) {}

  Ref<Graphic> Marker(EntityId key) {
    auto view = Make<TeamMarkerView>([](auto& made, GameObject& object) {
      made.Picture = object.AddComponent<Image>();
      Ui::OwnEntity(object);
    });
    EntityOf(view->GetGameObject()).JoinGroup<MarkerKeyComponent>(key);
    // The marker is on team 1, the same as the viewer, so its colour comes from SameTeamColours.
    Give(EntityOf(view->GetGameObject()), Of<TeamComponent>(std::uint8_t{1}));
    return view->Picture;
  }
};

TEST_F(TeamColours, GroupKeepsColourUntilLastMarkerIsRemoved) {
  Give(User, Of<TeamComponent>(std::uint8_t{1}), ViewerMarker());
  Make<TeamColourRegistry>([](auto&, GameObject& object) {
    object.AddComponent<TeamPaletteComponent>()->SameTeamColours = {Color::Red, Color::Green};
    Ui::OwnEntity(object);
  });
  auto first = Marker(1), twin = Marker(1);
  EXPECT_EQ(twin->Color(), Color::Red);
  // This marker stays active, so Green remains taken for the rest of the test.
  EXPECT_EQ(Marker(2)->Color(), Color::Green);
  first->GetGameObject()->SetActive(false);
  // The twin still holds Red, so neither palette colour is free and the new group falls back to
  // White.
  EXPECT_EQ(Marker(3)->Color(), Color::White);
  twin->GetGameObject()->SetActive(false);
  EXPECT_EQ(Marker(3)->Color(), Color::Red);
}

}  // namespace
}  // namespace game
