#include "extras/menus/rooms/echo_rows.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/selection_events.h"

namespace game {
namespace {

struct EchoRows : testing::Test, NavigationWorld {
  EchoRows() : NavigationWorld({"AnchoredRefreshSystem", "PanelEchoSystem"}) {}
};

TEST_F(EchoRows, DetailsOpenWhenARowIsSelected) {
  auto part = Make<AnchoredPart>([](AnchoredPart& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.Rect = object.GetComponent<RectTransform>();
    made.Part = Ui::Hidden(object, "Details");
  });
  IEntity& row = EntityOf(part->GetGameObject());
  Send(EchoRememberedEvent(), row);
  EXPECT_TRUE(Shown("Details"));
  Send(EchoExpiredEvent(), row);
  EXPECT_FALSE(Shown("Details"));
}

TEST_F(EchoRows, SecondClickOnARowChoosesTheRoom) {
  SetText("roomLevels", "Levels "), SetText("roomLevelTooLow", "low");
  IEntity& row = EntityOf(Make({800, 40}, &EchoRow::Build)->GetGameObject());
  IEntity& other = EntityOf(Make({800, 40}, &EchoRow::Build)->GetGameObject());
  row.AddComponentOf<EchoRangeComponent>([](auto& levels) { levels.Range = {5, 3}, levels.IsNotBelow = false; });
  other.AddComponentOf<EchoRangeComponent>([](auto& levels) { levels.Range = {5, 1}; });
  EXPECT_THAT(Texts("Levels"), ElementsAre("Levels 5-7", "Levels 5"));
  EXPECT_THAT(Texts("Warning"), ElementsAre("low"));
  for (IEntity* clicked : {&row, &other, &row}) Send(RowSelectedEvent(), *clicked);
  EXPECT_EQ(Count("EchoMatchedEvent"), 0);
  for (int i = 0; i < 2; ++i) Send(RowSelectedEvent(), row);
  EXPECT_EQ(Count("EchoMatchedEvent"), 1);

  Send(EchoExpiredEvent(), row);
  Send(RowSelectedEvent(), row);
  EXPECT_EQ(Count("EchoMatchedEvent"), 1) << "the details were hidden before this click";
}

}  // namespace
}  // namespace game
