/*
 * Checks the markers that lead to targets from the edge of the screen. The first two tests call
 * the placement functions directly with numbers for a screen of 1920 by 1080; the others create
 * vehicles or map points and read the marker views that the systems add to the display. The camera
 * stands at the origin and looks along z, so the pixel (960, 540) is straight ahead.
 */
#include "battle/hud/markers/edge_marker.h"

#include <gtest/gtest.h>

#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/marker_test.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "framework/entity.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/vehicle/model_parts.h"
#include "platform/machine/screen.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

using EdgeMarkerTest = Markers;

TEST_F(EdgeMarkerTest, MarkersStayAtTheEdgeOnTheSideOfTheirTarget) {
  struct Case {
    Vector3 Target;
    Vector2 Point;
    float Angle;
  };
  // The expected y of 540 shows that a target at y -3.5 counts as level with the camera. Left and
  // right mirror each other: 1920 - 107.6 = 1812.4. A target behind the camera goes to its own
  // side too, and one straight behind goes to the lower edge.
  for (auto [target, point, angle] :
       {Case{{100, -3.5f, 10}, {1812.4f, 540}, -90}, Case{{-100, -3.5f, 10}, {107.6f, 540}, 90},
        Case{{0, 100, 10}, {960, 925}, 0}, Case{{5, -3.5f, -10}, {1812.4f, 540}, -90},
        Case{{0, -3.5f, -10}, {960, 171.2f}, -180}}) {
    SCOPED_TRACE(ToText(target));
    const EdgePlacement placed = ScreenEdge::PlaceWithArrow(*View, target, {100, 40});
    EXPECT_FALSE(placed.IsOnScreen);
    EXPECT_LT(Vector2::Distance(placed.Point, point), 0.1f);
    // Compares the angles around the full circle: for 180 and -180 the difference is 360, plus 180
    // is 540, and Repeat leaves 180.
    EXPECT_NEAR(Mathf::Repeat(placed.ArrowAngle - angle + 180, 360), 180, 0.1);
  }
  EXPECT_TRUE(ScreenEdge::PlaceLabel(*View, {0, -8, 10}, {100, 40}).IsOnScreen);  // only the upper end is on the screen
}

TEST_F(EdgeMarkerTest, MarkersDoNotCoverBoxesOfTheDisplay) {
  const auto box = [&](Vector2 anchor, Vector2 size) {
    return Display->Child("Box", [&](GameObject& object) {
      object.AddComponent<MarkerBarrier>();
      Ui::Place(object, anchor, {0, 0}, size);
    });
  };
  // The boxes are centred on their anchors, so the left one spans x -400 to 400 and y 490 to 590.
  // A marker 128 wide goes to 400 + 64 = 464, at the right box to 1520 - 64 = 1456. At y 620 its
  // lower side is at 600, clear of the box.
  for (float side : {0.0f, 1.0f}) Ui::Picture(*box({side, 0.5f}, {800, 100}), "Surface");
  EXPECT_EQ(MarkerBarrier::PlaceBeside({100, 540}, {128, 40}), Vector2(464, 540));
  EXPECT_EQ(MarkerBarrier::PlaceBeside({1800, 560}, {128, 40}), Vector2(1456, 560));
  EXPECT_EQ(MarkerBarrier::PlaceBeside({100, 620}, {128, 40}), Vector2(100, 620)) << "above the box";

  // The row spans x 712 to 1208 and y 200 to 232, but it moves no marker until it has a picture.
  // Then the marker goes up to 232 + 20 = 252, or, where it overlaps by just 12 pixels, sideways
  // to 1208 + 64 = 1272.
  GameObject& row = *box({0.5f, 0.2f}, {496, 32});
  EXPECT_EQ(MarkerBarrier::PlaceBeside({1000, 220}, {128, 40}), Vector2(1000, 220)) << "nothing is in the row";
  Ui::Picture(row, "Element");
  EXPECT_EQ(MarkerBarrier::PlaceBeside({1000, 220}, {128, 40}), Vector2(1000, 252)) << "it still tells the direction";
  EXPECT_EQ(MarkerBarrier::PlaceBeside({1260, 220}, {128, 40}), Vector2(1272, 220));
}

TEST_F(EdgeMarkerTest, OnlyEnemiesHaveAMarkerThatFollowsTheirState) {
  Vehicle(1, {0, -3.5f, 10});
  IEntity& enemy = Vehicle(2, {0, -3.5f, 10});
  enemy.AddComponentOf<ControlEnabledComponent>();
  Run(1);
  auto markers = Display->GetComponentsInChildren<EdgeMarkerView>();
  ASSERT_EQ(markers.size(), 2u);
  EXPECT_EQ(markers[0]->Group->Alpha, 0);
  EXPECT_EQ(markers[1]->Group->Alpha, 1);
  enemy.AddComponentOf<VanishingComponent>().Seen = 0;
  Frame();
  EXPECT_EQ(markers[1]->Group->Alpha, 0);
  enemy.RemoveComponentOf<VanishingComponent>();
  Frame();
  EXPECT_LT(Vector3::Distance(markers[1]->GetTransform()->LocalPosition(), {0, 20, 0}), 0.01f);
  const auto content = Followers()[1]->GetComponentInChildren<FollowerContent>();
  // The name is on the world canvas, so its position is turned into pixels before it is compared
  // with the icon on the screen canvas.
  const Vector3 name = View->WorldToScreenPoint(content->GetTransform()->Position());
  EXPECT_LT(Vector3::Distance(markers[1]->Icon->Position(), {name.X, name.Y + 50, 0}), 1)
      << "directly above the player's name";
  EXPECT_EQ(markers[1]->GetComponentInChildren<Text>()->Content(), "hudMarkerEnemy");

  // Removing and adding again without a frame in between must leave one marker for the enemy, not
  // two.
  enemy.RemoveComponentOf<PartsShownMarker>();
  enemy.AddComponentOf<PartsShownMarker>();  // in the same frame as the removal
  enemy.RemoveComponentOf<ControlEnabledComponent>();
  enemy.AddComponentOf<ControlEnabledComponent>();
  markers = Display->GetComponentsInChildren<EdgeMarkerView>();
  ASSERT_EQ(markers.size(), 2u);
  enemy.AddComponentOf<DestroyedComponent>();
  EXPECT_EQ(markers[1]->GetComponent<EnemyMarkerIcon>()->Picture->Key, "wreck");
  World().DeleteEntity(enemy);
  Frame();
  EXPECT_FALSE(markers[1]);
}

TEST_F(EdgeMarkerTest, MarkersAreHiddenAfterTheBattle) {
  Vehicle(2, {0, -3.5f, 10});
  Frame();
  auto canvas = Widget<EdgeMarkerCanvas>().GetComponent<CanvasGroup>();
  EXPECT_EQ(canvas->Alpha, 1);
  Entity<BattleComponent>().AddComponentOf<OutcomeRecord>();
  Frame();
  EXPECT_EQ(canvas->Alpha, 0);
}

TEST_F(EdgeMarkerTest, PlacesOnTheMapAreMarkedInTheColourOfTheirSide) {
  const auto place = [&](std::uint8_t team, Vector3 position) {
    IEntity& point = Entity();
    point.JoinGroup<TeamGroupComponent>(team);
    point.AddComponentOf<MarkerPointComponent>(
        [&](auto& at) { at.X = position.X, at.Y = position.Y, at.Z = position.Z; });
    return point.GetComponentOf<EdgeMarkerView>().GetTransform();
  };
  auto ours = place(1, {0, -5.5f, 10}), theirs = place(2, {3, -5.5f, 10});
  Frame();
  // A map point at y -5.5 is shown where a vehicle at y -3.5 would be.
  EXPECT_LT(Vector3::Distance(ours->LocalPosition(), {0, 20, 0}), 0.01f);
  EXPECT_GT(theirs->LocalPosition().X, 100);
  EXPECT_EQ(ours->GetComponent<EdgeMarkerView>()->Icon->GetComponent<Image>()->Color(), UiSurface::Friend);
  EXPECT_EQ(theirs->GetComponent<EdgeMarkerView>()->Icon->GetComponent<Image>()->Color(), UiSurface::Foe);
}

}  // namespace
}  // namespace game
