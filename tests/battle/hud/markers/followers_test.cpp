/*
 * Checks the name and health markers that follow vehicles on the world canvas. The tests create
 * vehicles at chosen places, let time run until fades and shifts are over, and then read the
 * alpha, the colour and the place of the name in pixels. The views in Followers() stand in the
 * order in which the vehicles were created, and the indices rely on that. At distance 20 a metre
 * covers about 47 pixels, which tells how close two names are.
 */
#include "battle/hud/markers/followers.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/layout_switch.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/marker_test.h"
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/entity.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/battle.h"
#include "model/vehicle/model_parts.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

class FollowersTest : public Markers {
 protected:
  // Turns the place of the name on the world canvas into screen pixels, so that it can be compared
  // with sizes on the display. A missing follower makes at() throw.
  Vector3 NameOnScreen(std::size_t follower) const {
    const auto content = Followers().at(follower)->GetComponentInChildren<FollowerContent>();
    return View->WorldToScreenPoint(content->GetTransform()->Position());
  }
};

TEST_F(FollowersTest, MarkerIsAlignedToPixelsAndShowsNameAndHealth) {
  IEntity& vehicle = Vehicle(1, {0.123f, 0, 10});
  Frame();
  ASSERT_EQ(Followers().size(), 1u);
  Transform& place = *Followers()[0]->GetTransform();
  // At distance 10 a metre covers about 93.5 pixels: 960 + 0.123 * 93.5 = 971.5, and 540 + 1.2 *
  // 93.5 = 652.2.
  const Vector3 seen = View->WorldToScreenPoint(place.Position());
  EXPECT_NEAR(seen.X, 972, 0.01);  // rounded from a little more than 971.5
  EXPECT_NEAR(seen.Y, 652, 0.01);  // 1.2 m above the vehicle
  EXPECT_NEAR(NameOnScreen(0).Y, 797, 0.6) << "above the roof";
  EXPECT_NEAR(place.LocalScale().Y, 0.010692, 1e-5);

  auto content = place.GetComponentInChildren<FollowerContent>();
  EXPECT_EQ(content->PlayerName->Content(), "Ann");
  vehicle.GetComponentOf<HealthComponent>().Value = 250;
  Send<HealthChangedEvent>(vehicle);
  EXPECT_EQ(content->Health->Value(), 0.25f);
}

TEST_F(FollowersTest, NameOfTheFartherVehicleMovesUp) {
  Vehicle(2, {0, 0, 25});
  Vehicle(2, {0.5f, 0, 20});
  const auto heights = [&] {
    std::vector<float> seen;
    for (std::size_t i = 0; i < Followers().size(); ++i) seen.push_back(NameOnScreen(i).Y);
    return seen;
  };
  Frame();
  // Taken after the first frame, as the start for the comparison. Index 0 is the farther vehicle
  // and index 1 the nearer one, whose name has to stay in place.
  const std::vector<float> before = heights();
  Run(1);
  EXPECT_FLOAT_EQ(heights()[1], before[1]);
  EXPECT_GE(heights()[0], before[1] + 36) << "the nearer one is 36 high";
}

TEST_F(FollowersTest, LongNamesAreLegibleAndDoNotCoverEachOther) {
  // At distance 20 these 3.6 m are about 168 pixels, too little for two such long names side by
  // side.
  for (float x : {-1.8f, 1.8f}) Vehicle(2, {x, 0, 20}, "Wolkenkuckucksheimer");
  Run(1);
  EXPECT_GE(std::abs(NameOnScreen(0).Y - NameOnScreen(1).Y), 36);
  const Text& name = *Followers()[0]->GetComponentInChildren<FollowerContent>()->PlayerName;
  EXPECT_GE(name.GetRectTransform()->Rect().Width, name.PreferredWidth()) << "its letters are not smaller";
}

TEST_F(FollowersTest, OnlyTheNearestNamesAreVisibleInACrowd) {
  // The six stand 0.1 m apart with growing distance, so their names compete for one place and the
  // two nearest win. The seventh, 8 m to the left, has room of its own.
  for (int i = 0; i < 6; ++i) Vehicle(1, {0.1f * static_cast<float>(i), 0, 20 + static_cast<float>(i)});
  Vehicle(1, {-8, 0, 20});
  Run(2);
  std::string shown;
  // A question mark stands for a name that is still fading, so the comparison also fails if the
  // fades are not over.
  for (const auto& name : Followers()) shown += name->Alpha() == 1 ? '+' : name->Alpha() == 0 ? '-' : '?';
  EXPECT_EQ(shown, "++----+");
}

TEST_F(FollowersTest, NamesDoNotCoverBoxesOfTheDisplay) {
  Vehicle(1, {0, 0, 20});
  Run(1);
  const Vector3 place = NameOnScreen(0);
  GameObject& box = *Display->Child("Box", [&](GameObject& object) {
    Ui::Place(object, {0, 0}, {place.X, place.Y}, {200, 60});
    HudPrefabs::MakePanel(object);
  });
  Run(1);
  // Half of the box's height of 60 is 30, so the name has moved above the upper edge. With a
  // height of 300 the name is hidden instead of moved.
  EXPECT_GE(NameOnScreen(0).Y, place.Y + 30);
  box.GetComponent<RectTransform>()->SetSizeDelta({200, 300});
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 0);
}

TEST_F(FollowersTest, NamesDoNotCoverMarkersAtTheEdge) {
  Vehicle(1, {-17, 0, 20});
  Vehicle(2, {-100, 10, 20});
  Run(1);
  // The enemy was created last, so its marker is the last one. Corner 2 is the upper right one:
  // the name begins within the marker's width but sits above it.
  const auto marker = Display->GetComponentsInChildren<EdgeMarkerView>().back()->Content->GetWorldCorners();
  EXPECT_LT(NameOnScreen(0).X, marker[2].X);
  EXPECT_GE(NameOnScreen(0).Y, marker[2].Y);
}

TEST_F(FollowersTest, OnlyPinnedMarkersAreVisibleFromFarAway) {
  IEntity& first = Vehicle(1, {0, 0, 150});
  Vehicle(2, {0, 0, 150});
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 0);
  EXPECT_EQ(Followers()[1]->Alpha(), 1);
  EXPECT_NE(Followers()[0]->Color(), Followers()[1]->Color());
  // Replacing the component reports the change of side: the colours match without a frame, while
  // the alpha needs the next second.
  first.RemoveComponentOf<RelationMarkerComponent>();
  // The player joins the vehicle's side.
  first.AddComponentOf<RelationMarkerComponent>([](auto& relation) { relation.Kind = 2; });
  EXPECT_EQ(Followers()[0]->Color(), Followers()[1]->Color());
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 1);
  first.RemoveComponentOf<RelationMarkerComponent>();
  first.AddComponentOf<RelationMarkerComponent>([](auto& relation) { relation.Kind = 1; });
  // Kind 1 was hidden at 150 and is visible at 90, so its limit lies between the two.
  MoveVehicle(first, {0, 0, 90});
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 1);
}

TEST_F(FollowersTest, MarkerFadesWithAWreckAndANewOneAppearsOnReturn) {
  IEntity& vehicle = Vehicle(2, {0, 0, 20});
  Run(1);
  auto entity = Followers()[0]->GetComponent<EntityBehaviour>()->Entity;
  vehicle.AddComponentOf<DestroyedComponent>();
  // Half of the fade: 0.25 s leave an alpha of 0.5, and after another 0.5 s the view and its
  // entity are gone.
  Run(0.25f);
  EXPECT_NEAR(Followers().at(0)->Alpha(), 0.5f, 0.05);
  Run(0.5f);
  EXPECT_TRUE(Followers().empty());
  EXPECT_FALSE(entity->IsAlive());

  vehicle.RemoveComponentOf<DestroyedComponent>();
  Run(1);
  ASSERT_EQ(Followers().size(), 1u);
  vehicle.AddComponentOf<DestroyedComponent>();
  World().DeleteEntity(vehicle);  // a wreck that is deleted does not return
  Run(1);
  EXPECT_TRUE(Followers().empty());
}

TEST_F(FollowersTest, NameVanishesTogetherWithARemovedVehicle) {
  IEntity& vehicle = Vehicle(2, {0, 0, 20});
  Run(1);
  World().DeleteEntity(vehicle);
  Frame();
  EXPECT_TRUE(Followers().empty());
}

TEST_F(FollowersTest, NameOfAnInvisibleVehicleIsHidden) {
  for (int side : {1, 2}) Vehicle(side, {5.0f * side, 0, 20}).AddComponentOf<VanishingComponent>().Seen = 0.5f;
  Run(1);
  for (const auto& name : Followers()) EXPECT_EQ(name->Alpha(), 1);
  // A value of 0.5 left the names fully visible; 0 hides them.
  for (auto& vehicle : IEngine::NodesOfType<NodeWith<VanishingComponent>>()) vehicle.Its->Seen = 0;
  Run(1);
  for (const auto& name : Followers()) EXPECT_EQ(name->Alpha(), 0);
  for (auto& vehicle : IEngine::NodesOfType<NodeWith<VanishingComponent>>()) vehicle.Its->Seen = 1;
  Run(1);
  for (const auto& name : Followers()) EXPECT_EQ(name->Alpha(), 1);
}

TEST_F(FollowersTest, MarkersAndGaugesAreRestoredOnAnotherMap) {
  Vehicle(2, {0, 0, 20});
  Run(1);
  // The vehicle outlives the map, so its follower and edge marker and the player's gauges have to
  // appear again on the new canvases.
  World().DeleteEntity(*Map);
  Frame();
  EnterMap();
  Run(1);
  ASSERT_EQ(Followers().size(), 1u);
  EXPECT_EQ(Followers()[0]->GetComponentInChildren<FollowerContent>()->PlayerName->Content(), "Ann");
  EXPECT_EQ(Display->GetComponentsInChildren<EdgeMarkerView>().size(), 1u);
  EXPECT_EQ(Widget<BattleHudPanel>().MainGauge->ValueText->Content(), "1,000 / 1,000");
  EXPECT_TRUE(Widget<HudLayoutSwitch>().Enabled());
}

TEST_F(FollowersTest, MarkersOutOfFocusKeepTheirLook) {
  IEntity& battle = Entity<BattleComponent>();
  IEntity& focus = Vehicle(1, {0, 0, 20});
  Vehicle(1, {5, 0, 20});
  // Fading in takes about 0.5 s, so 0.2 s bring the alpha to 0.4, and the focus event holds it
  // there.
  Run(0.2f);
  Send<FollowerFocusEvent>(focus);
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 1);
  EXPECT_NEAR(Followers()[1]->Alpha(), 0.4f, 0.05) << "the marker stops fading in";
  Send<FollowerFocusEndedEvent>(battle);
  Run(1);
  EXPECT_EQ(Followers()[1]->Alpha(), 1);
}

TEST_F(FollowersTest, TimedFillEndsAtAValueThatWasSetDuringTheFill) {
  auto bar = Object::Instantiate(FollowerContentPrefab())->GetComponent<FollowerContent>()->Health;
  bar->SetValue(0.7f);
  bar->StartTimed(2);
  Run(1);
  // Halfway through the 2 s the fill is at 0.5. The new value is stored at once, but Fill takes it
  // over when the time is up.
  bar->SetValue(0.4f);
  EXPECT_NEAR(bar->Fill(), 0.5f, 0.02);
  EXPECT_EQ(bar->Value(), 0.4f);
  Run(1.1f);
  EXPECT_EQ(bar->Fill(), 0.4f);
}

}  // namespace
}  // namespace game
