/*
 * Checks when the label and the arrow for the opponent in a duel are visible and where they are.
 * Both are shown and hidden through the Alpha of their groups, which is brought up to date by
 * Frame(), so a frame comes between each change and its checks.
 */
#include "extras/battle/hud/markers/duel_markers.h"

#include <gtest/gtest.h>

#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/marker_test.h"
#include "framework/entity.h"
#include "model/vehicle/model_parts.h"

namespace game {
namespace {

using DuelMarkersTest = Markers;

TEST_F(DuelMarkersTest, OpponentAndTheOpponentsPlaceAreMarked) {
  const auto place = [&](std::uint8_t team, Vector3 position) {
    IEntity& point = Entity();
    point.JoinGroup<TeamGroupComponent>(team);
    point.AddComponentOf<MarkerPointComponent>(
        [&](auto& at) { at.X = position.X, at.Y = position.Y, at.Z = position.Z; });
    // The transform of the point's own marker is returned, so that the label and the arrow can be
    // compared with it.
    return point.GetComponentOf<EdgeMarkerView>().GetTransform();
  };
  Entity<DuelBattleMarker>();
  auto opponent = Widget<OpponentLabelComponent>().GetComponent<EdgeMarkerView>();
  auto arrow = Widget<OpponentArrowComponent>().GetComponent<EdgeMarkerView>();
  // A place and a vehicle of team 1 are not an opponent's, so both widgets must stay hidden.
  place(1, {0, -5.5f, 10});
  Vehicle(1, {0, -3.5f, 10});
  Frame();
  EXPECT_EQ(opponent->Group->Alpha, 0) << "there is no opponent yet";
  EXPECT_EQ(arrow->Group->Alpha, 0);

  auto theirs = place(2, {3, -5.5f, 10});
  IEntity& enemy = Vehicle(2, {3, -3.5f, 10});
  Frame();
  EXPECT_EQ(opponent->GetTransform()->LocalPosition(), theirs->LocalPosition());
  EXPECT_EQ(opponent->Group->Alpha, 1);
  EXPECT_EQ(arrow->Group->Alpha, 1);
  // The enemy has the X and Z of its place but is 2 m higher, at -3.5 against -5.5, so X is what
  // the two must share.
  EXPECT_NEAR(arrow->GetTransform()->LocalPosition().X, theirs->LocalPosition().X, 0.01f);

  enemy.AddComponentOf<VanishingComponent>().Seen = 0;
  Frame();
  EXPECT_EQ(arrow->Group->Alpha, 0) << "the opponent cannot be seen";
  enemy.RemoveComponentOf<VanishingComponent>();
  Frame();
  EXPECT_EQ(arrow->Group->Alpha, 1);
  World().DeleteEntity(enemy);
  Frame();
  EXPECT_EQ(arrow->Group->Alpha, 0);
}

}  // namespace
}  // namespace game
