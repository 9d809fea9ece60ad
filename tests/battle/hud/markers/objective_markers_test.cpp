/*
 * Takes one objective of side 1 through being taken, dropped, returned and deleted, and checks the
 * progress bar, the status line and the beacon on the way.
 */
#include "battle/hud/markers/objective_markers.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_panel.h"
#include "battle/hud/markers/marker_test.h"
#include "battle/hud/score/objective_bars.h"
#include "battle/world/battle_progress.h"
#include "framework/entity.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {
namespace {

using ObjectiveMarkersTest = Markers;

TEST_F(ObjectiveMarkersTest, ObjectiveUpdatesItsMarkerAndTheStatusLine) {
  for (std::uint8_t team : {1, 2}) {
    IEntity& side = Entity<TeamScoreComponent>();
    side.AddComponentOf<TeamComponent>().Team = team;
    side.JoinGroup<TeamGroupComponent>(team);
    IEntity& base = Entity();
    base.AddComponentOf<BasePositionComponent>().Position = {0, 0, team == 1 ? 0.0f : 100.0f};
    base.JoinGroup<TeamGroupComponent>(team);
  }
  IEntity& ours = Entity();
  ours.JoinGroup<TeamGroupComponent>(1);
  ours.AddComponentOf<ObjectivePositionComponent>().Position = {30, 0, 23.75f};
  // The test adds just the position; the zone, whose object is the flag, comes from the systems
  // within that call.
  auto flag = ours.GetComponentOf<ObjectiveZoneComponent>().GetGameObject();
  Frame();
  // At its own base the marker is at 1; with the flag on the way to the other base it is lower.
  EXPECT_FLOAT_EQ(Widget<ObjectiveProgressBars>().Side1Marker->AnchorMin().X, 0.75f);

  const auto& statuses = Widget<BattleHudPanel>().Statuses;
  // The holder is set before the event is sent, so the reaction to the event finds it.
  ours.AddComponentOf<ObjectiveHolderComponent>().Side = 2;
  Send<ObjectiveTakenEvent>(ours);
  EXPECT_EQ(statuses.at(100), "hudObjectiveOursInDanger");
  const auto look = Widget<ObjectiveProgressBars>().Side1Icon->GetComponent<CanvasGroup>();
  const auto beacon = flag->GetComponent<ObjectiveIndicator>()->Indicator;
  EXPECT_FALSE(beacon->ActiveSelf()) << "it would block the view of the player who carries the flag";
  Send<ObjectiveDroppedEvent>(ours);
  Run(0.5f);
  EXPECT_LT(look->Alpha, 1);
  EXPECT_TRUE(beacon->ActiveSelf());
  EXPECT_TRUE(statuses.contains(100)) << "the others can take it again";

  const auto brightness = [&] { return beacon->GetComponent<Renderer>()->Material()->GetColor("_Color").A; };
  EXPECT_GT(brightness(), 0.9f);
  // The default position is the origin, where both the camera and the base of side 1 are. Before,
  // the flag was about 38 away, the length of (30, 23.75).
  ours.GetComponentOf<ObjectivePositionComponent>().Position = {};
  Frame();
  EXPECT_EQ(brightness(), 0) << "it is transparent for a player who is close to it";
  Send<ObjectiveReturnedEvent>(ours);
  EXPECT_FALSE(statuses.contains(100));
  // Key 100 holds the warning and key 0 the usual message, which is there again once the flag has
  // returned.
  EXPECT_EQ(statuses.at(0), "hudObjectiveFight");
  Run(1.5f);
  EXPECT_EQ(look->Alpha, 1);
  // The marker glides to its goal, so it gets 2.7 s in all before the exact comparison.
  Run(1.2f);
  EXPECT_EQ(Widget<ObjectiveProgressBars>().Side1Marker->AnchorMin().X, 1);
  // Taken once more, so that the warning is shown when the entity is deleted and no returning
  // event removes it.
  Send<ObjectiveTakenEvent>(ours);
  EXPECT_TRUE(statuses.contains(100));
  World().DeleteEntity(ours);
  Frame();
  EXPECT_FALSE(flag);
  EXPECT_FALSE(statuses.contains(100)) << "the flag no longer exists";
  EXPECT_FALSE(Widget<ObjectiveProgressBars>().GetGameObject()->ActiveSelf());
  IEntity& another = Entity();
  another.JoinGroup<TeamGroupComponent>(1);
  another.AddComponentOf<ObjectivePositionComponent>();
  EXPECT_TRUE(Widget<ObjectiveProgressBars>().GetGameObject()->ActiveSelf());
}

}  // namespace
}  // namespace game
