/*
 * Checks the markers of the display from the vehicle, event or map point that causes them to the
 * view that shows them: followers and floating numbers on the world canvas, edge markers and hit
 * marks on the screen canvas, the displays for objectives and duels, and also how a stat follows
 * its growing maximum. The tests create entities with the fixture's helpers, let frames pass and
 * read the views, whose indices follow the order in which the vehicles were created. Colours and
 * texts often change within a call, while movement, fades and the removal of objects take frames.
 */
#include <gtest/gtest.h>

#include "battle/camera/distance_check.h"
#include "battle/hud/gauges/stat_bonuses.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/floating_numbers.h"
#include "battle/hud/markers/follower_content.h"
#include "battle/hud/markers/followers.h"
#include "battle/hud/markers/hit_indicator.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/markers/screen_follower.h"
#include "battle/hud/score/objective_bars.h"
#include "battle/teams/relation_marker.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/player.h"
#include "framework/entity.h"
#include "framework/scene/entity_behaviour.h"
#include "hud_test.h"
#include "model/battle/battle.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/screen.h"
#include "platform/physics/collider.h"
#include "platform/ui/font.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"

namespace game {
namespace {

// Adds a local player on side 1, the player's own vehicle and the display settings to the battle
// display. The members settings and own are initialized after the base class has set up the world
// and before the constructor body creates the player.
class Markers : public HudTest {
 protected:
  Markers() { Player("Me", 1).AddComponentOf<LocalPlayerComponent>(); }

  // Builds a vehicle with a hull in the scene, full health of 1000, a new player named Ann, a side
  // and a distance check towards the camera. The relation kind is simply the team number, so 1
  // stands for the player's side and 2 for the enemy.
  IEntity& Vehicle(std::uint8_t team, Vector3 position) {
    auto hull = GameObject::Create("Hull");
    hull->GetTransform()->SetPosition(position);
    IEntity& vehicle = Entity<RigidbodyComponent, HealthComponent, HealthRangeComponent>();
    vehicle.GetComponentOf<HealthComponent>().Value = vehicle.GetComponentOf<HealthRangeComponent>().Value = 1000;
    vehicle.AddOwnGroup<VehicleGroupComponent>();
    vehicle.JoinGroup<PlayerGroupComponent>(Player("Ann", team));
    vehicle.JoinGroup<TeamGroupComponent>(team);
    vehicle.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = team; });
    vehicle.AddComponentOf<RelationMarkerComponent>([&](auto& relation) { relation.Kind = team; });
    vehicle.AddComponentOf<SceneObjectComponent>().GameObject = hull;
    vehicle.AddComponentOf<BodyCollidersComponent>().BoundsCollider = hull->AddComponent<BoxCollider>();
    vehicle.AddComponent(hull->AddComponent<DistanceCheck>());
    vehicle.GetComponentOf<DistanceCheck>().Target = View->GetTransform();
    vehicle.GetComponentOf<DistanceCheck>().Enabled = true;
    vehicle.AddComponentOf<PartsShownMarker>();
    return vehicle;
  }
  static void MoveVehicle(IEntity& vehicle, Vector3 position) {
    vehicle.GetComponentOf<SceneObjectComponent>().GameObject->GetTransform()->SetPosition(position);
  }
  std::vector<Ref<ScreenFollower>> Followers() const { return InWorld->GetComponentsInChildren<ScreenFollower>(); }
  std::vector<Ref<HitMarkView>> Marks() const { return Display->GetComponentsInChildren<HitMarkView>(); }

  /// A shot from there hits the player's vehicle.
  std::function<void()> Shooter(Vector3 position) {
    IEntity& vehicle = Vehicle(2, position);
    IEntity& weapon = Entity<WeaponKindComponent>();
    weapon.JoinGroup<VehicleGroupComponent>(vehicle);
    // Sharing the scene component gives the weapon the place of the shooter's hull.
    weapon.AddComponent(vehicle.ShareComponentOf<SceneObjectComponent>());
    // The function refers to the fixture and to the weapon's entity, so it may be called only
    // while both exist. Each call schedules a new hit on the player's own vehicle.
    return [this, &weapon] {
      ImpactEvent impact;
      World().NewEvent(impact).Attach(own).Attach(weapon).Schedule();
    };
  }

  HudDisplaySettings& settings = Entity().AddComponentOf<HudDisplaySettings>();
  IEntity& own = OwnVehicle();
};

TEST_F(Markers, FollowerStandsOnWholePixelsAndShowsNameAndHealth) {
  IEntity& vehicle = Vehicle(1, {0.123f, 0, 10});
  Frame();
  ASSERT_EQ(Followers().size(), 1u);
  Transform& place = *Followers()[0]->GetTransform();
  // At distance 10 a metre covers about 93.5 pixels, so the place before rounding is 960 + 0.123 *
  // 93.5 = 971.5 and 540 + 1.2 * 93.5 = 652.2. The scale checked below is 1 / 93.5, which makes
  // one unit of the marker one pixel.
  const Vector3 seen = View->WorldToScreenPoint(place.Position());
  EXPECT_NEAR(seen.X, 972, 0.01);  // 971.5 and a little
  EXPECT_NEAR(seen.Y, 652, 0.01);  // 1.2 m above
  EXPECT_NEAR(place.LocalScale().Y, 0.010692, 1e-5);

  auto content = place.GetComponentInChildren<FollowerContent>();
  EXPECT_EQ(content->PlayerName->Content(), "Ann");
  vehicle.GetComponentOf<HealthComponent>().Value = 250;
  // The event announces the new health, and the bar shows 250 / 1000 = 0.25 without a frame.
  Send<HealthChangedEvent>(vehicle);
  EXPECT_EQ(content->Health->Value(), 0.25f);
}

TEST_F(Markers, OnlyPinnedFollowersAreSeenFromAfar) {
  IEntity& first = Vehicle(1, {0, 0, 150});
  Vehicle(2, {0, 0, 150});
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 0);
  EXPECT_EQ(Followers()[1]->Alpha(), 1);
  EXPECT_NE(Followers()[0]->Color(), Followers()[1]->Color());
  // The component is replaced, not edited, and the colour follows within the call.
  first.RemoveComponentOf<RelationMarkerComponent>();
  first.AddComponentOf<RelationMarkerComponent>([](auto& relation) { relation.Kind = 2; });  // he joins its side
  EXPECT_EQ(Followers()[0]->Color(), Followers()[1]->Color());
  first.RemoveComponentOf<RelationMarkerComponent>();
  first.AddComponentOf<RelationMarkerComponent>([](auto& relation) { relation.Kind = 1; });
  // With kind 1 the marker was hidden at 150, but 90 is near enough to see it.
  MoveVehicle(first, {0, 0, 90});
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 1);
}

TEST_F(Markers, FollowerFadesWithItsVehicleAndANewOneComesWithItsReturn) {
  IEntity& vehicle = Vehicle(2, {0, 0, 20});
  Run(1);
  // Fetched before the fade, because the view that leads to this entity is gone when the entity is
  // checked.
  auto entity = Followers()[0]->GetComponent<EntityBehaviour>()->Entity;
  vehicle.AddComponentOf<DestroyedComponent>();
  // After 0.25 s the fade is half done; another 0.5 s are more than it needs.
  Run(0.25f);
  EXPECT_NEAR(Followers().at(0)->Alpha(), 0.5f, 0.05);
  Run(0.5f);
  EXPECT_TRUE(Followers().empty());
  EXPECT_FALSE(entity->IsAlive());

  vehicle.RemoveComponentOf<DestroyedComponent>();
  Run(1);
  ASSERT_EQ(Followers().size(), 1u);
  vehicle.AddComponentOf<DestroyedComponent>();
  World().DeleteEntity(vehicle);  // a wreck that leaves does not return
  Run(1);
  EXPECT_TRUE(Followers().empty());
}

TEST_F(Markers, FollowersOutOfFocusStayAsTheyLook) {
  IEntity& battle = Entity<BattleComponent>();
  IEntity& focus = Vehicle(1, {0, 0, 20});
  Vehicle(1, {5, 0, 20});
  // Sent before a frame has passed, so the second marker has not begun to fade in and stays at 0
  // until the focus ends. The end of the focus is sent to the battle, not to the vehicle.
  Send<FollowerFocusEvent>(focus);
  Run(1);
  EXPECT_EQ(Followers()[0]->Alpha(), 1);
  EXPECT_EQ(Followers()[1]->Alpha(), 0);
  Send<FollowerFocusEndedEvent>(battle);
  Run(1);
  EXPECT_EQ(Followers()[1]->Alpha(), 1);
}

TEST_F(Markers, TimedFillEndsOnTheValueSetMeanwhile) {
  auto bar = Object::Instantiate(FollowerContentPrefab())->GetComponent<FollowerContent>()->Health;
  bar->SetValue(0.7f);
  bar->StartTimed(2);
  Run(1);
  // Halfway through the 2 s the fill is at 0.5. The new value can be read at once, but Fill
  // reaches it when the time is up.
  bar->SetValue(0.4f);
  EXPECT_NEAR(bar->Fill(), 0.5f, 0.02);
  EXPECT_EQ(bar->Value(), 0.4f);
  Run(1.1f);
  EXPECT_EQ(bar->Fill(), 0.4f);
}

TEST_F(Markers, EdgePlacementLeadsToTheSideOfTheTarget) {
  struct Case {
    Vector3 Target;
    Vector2 Point;
    float Angle;
  };
  // Expected points for a screen of 1920 by 1080 with its middle at (960, 540). A target at y -3.5
  // counts as level with the camera, hence y 540. The angle is 0 upwards, 90 to the left and -90
  // to the right. The last two targets are behind the camera: one goes to its own side, the other
  // to the lower edge.
  for (auto [target, point, angle] :
       {Case{{100, -3.5f, 10}, {1812.4f, 540}, -90}, Case{{-100, -3.5f, 10}, {107.6f, 540}, 90},
        Case{{0, 100, 10}, {960, 925}, 0}, Case{{5, -3.5f, -10}, {1812.4f, 540}, -90},
        Case{{0, -3.5f, -10}, {960, 171.2f}, -180}}) {
    SCOPED_TRACE(ToText(target));
    const EdgePlacement placed = ScreenEdge::PlaceWithArrow(*View, target, {100, 40});
    EXPECT_FALSE(placed.IsOnScreen);
    EXPECT_LT(Vector2::Distance(placed.Point, point), 0.1f);
    // A plain difference would fail for 180 against -180. Here it is 360, plus 180 is 540, and
    // Repeat leaves the 180 that is expected.
    EXPECT_NEAR(Mathf::Repeat(placed.ArrowAngle - angle + 180, 360), 180, 0.1);
  }
  EXPECT_TRUE(ScreenEdge::PlaceLabel(*View, {0, -8, 10}, {100, 40}).IsOnScreen);  // only its upper end shows
}

TEST_F(Markers, OnlyEnemiesHaveAnArrowAndItFollowsTheirFate) {
  Vehicle(1, {0, -3.5f, 10});
  IEntity& enemy = Vehicle(2, {0, -3.5f, 10});
  enemy.AddComponentOf<ControlEnabledComponent>();
  Frame();
  auto markers = Display->GetComponentsInChildren<EdgeMarkerView>();
  ASSERT_EQ(markers.size(), 2u);
  EXPECT_EQ(markers[0]->Group->Alpha, 0);
  EXPECT_EQ(markers[1]->Group->Alpha, 1);
  EXPECT_LT(Vector3::Distance(markers[1]->GetTransform()->LocalPosition(), {0, 20, 0}), 0.01f);
  EXPECT_EQ(markers[1]->GetComponentInChildren<Text>()->Content(), "hudMarkerEnemy");

  // No frame lies between removing and adding, and the count has to stay at 2: the old marker must
  // not remain beside a new one.
  enemy.RemoveComponentOf<PartsShownMarker>();
  enemy.AddComponentOf<PartsShownMarker>();  // in the same frame
  enemy.RemoveComponentOf<ControlEnabledComponent>();
  enemy.AddComponentOf<ControlEnabledComponent>();
  markers = Display->GetComponentsInChildren<EdgeMarkerView>();
  ASSERT_EQ(markers.size(), 2u);
  enemy.AddComponentOf<DestroyedComponent>();
  EXPECT_EQ(markers[1]->GetComponent<EnemyMarkerIcon>()->Picture->Sprite()->Name(), "EnemyWreck");
  World().DeleteEntity(enemy);
  Frame();
  EXPECT_FALSE(markers[1]);
}

TEST_F(Markers, PlacesAndTheOpponentOfADuelHaveTheirLabels) {
  const auto place = [&](std::uint8_t team, Vector3 position) {
    IEntity& point = Entity();
    // The side is joined first, so the marker, which appears as soon as the point is added, finds
    // it.
    point.JoinGroup<TeamGroupComponent>(team);
    point.AddComponentOf<MarkerPointComponent>(
        [&](auto& at) { at.X = position.X, at.Y = position.Y, at.Z = position.Z; });
    return point.GetComponentOf<EdgeMarkerView>().GetTransform();
  };
  Entity<DuelBattleMarker>();
  auto opponent = Widget<OpponentLabelComponent>().GetTransform();
  auto arrow = Widget<OpponentArrowComponent>().GetComponent<EdgeMarkerView>();
  auto ours = place(1, {0, -5.5f, 10});
  // A vehicle of the player's own side is no opponent, so the label of the duel stays where it
  // began and the arrow stays invisible.
  Vehicle(1, {0, -3.5f, 10});
  Frame();
  EXPECT_LT(Vector3::Distance(ours->LocalPosition(), {0, 20, 0}), 0.01f);
  EXPECT_EQ(opponent->LocalPosition(), Vector3()) << "there is no opponent yet";
  EXPECT_EQ(arrow->Group->Alpha, 0);

  auto theirs = place(2, {3, -5.5f, 10});
  // The vehicle stands 2 above the map point, yet both are shown at the same place, because a
  // point at y -5.5 is marked like a vehicle at y -3.5.
  Vehicle(2, {3, -3.5f, 10});
  Frame();
  EXPECT_GT(theirs->LocalPosition().X, 100);
  EXPECT_EQ(opponent->LocalPosition(), theirs->LocalPosition());
  EXPECT_EQ(arrow->Group->Alpha, 1);
  EXPECT_NEAR(arrow->GetTransform()->LocalPosition().X, theirs->LocalPosition().X, 0.01f);
}

TEST_F(Markers, HitMarkPointsFromTheShootersSideAndEndsByItself) {
  auto shoot = Shooter({80, 0, 10});
  shoot();
  Run(0.4f);
  // Shares the mark of the first shot, which is 0.4 s old.
  shoot();
  ASSERT_EQ(Marks().size(), 1u);
  // The shooter is on the right, so the head sits 960 from the middle, at the right edge, and its
  // upward direction points left, back to the middle.
  EXPECT_LT(Vector3::Distance(Marks()[0]->Head->LocalPosition(), {960, 0, 0}), 1);
  EXPECT_LT(Vector3::Distance(Marks()[0]->Head->Up(), Vector3::Left), 0.01f);
  EXPECT_EQ(Marks()[0]->Tail->SizeDelta().X, 150);

  // The existing mark has to follow the camera: after half a turn the same shooter is on the left.
  View->GetTransform()->SetRotation(Quaternion::Euler(0, 180, 0));
  Run(0.15f);
  EXPECT_NEAR(Marks()[0]->Head->LocalPosition().X, -960, 1);
  // Now 0.55 s have passed since the first shot and 0.15 s since the second, and the hit gets a
  // mark of its own.
  shoot();
  ASSERT_EQ(Marks().size(), 2u);
  auto entity = Marks()[1]->Binding->Entity;
  Run(2);
  EXPECT_TRUE(Marks().empty());
  EXPECT_FALSE(entity->IsAlive());
}

TEST_F(Markers, NoHitMarkForANearShooterOrAgainstTheSetting) {
  // A distance of 49 is too near for a mark. The shot from 80 would be far enough, but by then the
  // setting is off.
  Shooter({49, 0, 0})();
  settings.HitMarks = false;
  Shooter({80, 0, 0})();
  EXPECT_TRUE(Marks().empty());
}

TEST_F(Markers, NumberRisesAboveTheVehicleUnlessSwitchedOff) {
  IEntity& vehicle = Vehicle(2, {0, 0, 10});
  FloatingNumberEvent number;
  number.Value = -25;
  number.Emphasis = true;
  Send(vehicle, number);
  // Stops the second number but leaves the first label alone, so one label is found below.
  settings.FloatingNumbers = false;
  Send(vehicle, number);
  Frame();
  auto labels = InWorld->GetComponentsInChildren<WorldLabel>();
  ASSERT_EQ(labels.size(), 1u);
  EXPECT_EQ(labels[0]->GetTransform()->Position(), Vector3(0, 1, 10));
  EXPECT_NEAR(labels[0]->GetTransform()->LocalScale().X, 0.010692, 1e-5);
  EXPECT_EQ(labels[0]->GetComponentInChildren<Text>()->Content(), "-25");
  EXPECT_EQ(labels[0]->GetComponentInChildren<Text>()->FontStyle(), FontStyle::Bold);
  Run(2);
  EXPECT_FALSE(labels[0]);
}

TEST_F(Markers, ObjectiveMovesItsSidesMarkerAndTellsTheStatusLine) {
  for (std::uint8_t team : {1, 2}) {
    IEntity& side = Entity<TeamScoreComponent>();
    side.AddComponentOf<TeamComponent>().Team = team;
    side.JoinGroup<TeamGroupComponent>(team);
    IEntity& base = Entity();
    // The bases lie 100 apart. With the flag at its own base the marker of side 1 is at 1, and on
    // the way it is lower.
    base.AddComponentOf<BasePositionComponent>().Position = {0, 0, team == 1 ? 0.0f : 100.0f};
    base.JoinGroup<TeamGroupComponent>(team);
  }
  IEntity& ours = Entity();
  ours.JoinGroup<TeamGroupComponent>(1);
  ours.AddComponentOf<ObjectivePositionComponent>().Position = {30, 0, 23.75f};
  auto flag = ours.GetComponentOf<ObjectiveZoneComponent>().GetGameObject();
  Frame();
  EXPECT_FLOAT_EQ(Widget<ObjectiveProgressBars>().Side1Marker->AnchorMin().X, 0.75f);

  const auto& statuses = Widget<BattleHudPanel>().Statuses;
  ours.AddComponentOf<ObjectiveHolderComponent>().Side = 2;
  Send<ObjectiveDroppedEvent>(ours);
  EXPECT_EQ(statuses.at(100), "hudObjectiveOursInDanger");
  EXPECT_FALSE(flag->GetComponent<ObjectiveIndicator>()->Indicator->ActiveSelf());

  // The default position is the origin, where the base of side 1 is. The status line changes with
  // the event, while the marker needs the following 1.2 s to glide to 1.
  ours.GetComponentOf<ObjectivePositionComponent>().Position = {};
  Send<ObjectiveReturnedEvent>(ours);
  EXPECT_FALSE(statuses.contains(100));
  EXPECT_EQ(statuses.at(0), "hudObjectiveFight");
  Run(1.2f);
  EXPECT_EQ(Widget<ObjectiveProgressBars>().Side1Marker->AnchorMin().X, 1);
  World().DeleteEntity(ours);
  Frame();
  EXPECT_FALSE(flag);
}

TEST_F(Markers, CurrentValueKeepsItsShareOfAGrownMaximum) {
  IEntity& vehicle = Vehicle(1, {});
  // Vehicle does not add this stat; the systems give it to a vehicle of side 1, but not to the one
  // of side 0 at the end.
  auto& armour = vehicle.GetComponentOf<ArmourStat>();
  const auto grow = [&](float max, int current, float delta) {
    armour.Max = max;
    armour.Current = current;
    IEntity& bonus = Entity();
    // Delta is set before the bonus joins the vehicle's group, so the bonus has its size when it
    // takes effect.
    bonus.AddComponentOf<ArmourBonus>().Delta = delta;
    bonus.JoinGroup<VehicleGroupComponent>(vehicle);
    return armour.Current;
  };
  // Half of 100 becomes half of 120, which is 60. In the next line a quarter of 4 + 6 = 10 is 2.5,
  // and the whole number 2 remains.
  EXPECT_EQ(grow(100, 50, 20), 60);
  EXPECT_EQ(grow(4, 1, 6), 2);  // 2.5
  // With this marker on the vehicle a bonus no longer changes the current value, so 50 stays 50.
  vehicle.AddComponentOf<StatsFrozenMarker>();
  EXPECT_EQ(grow(100, 50, 20), 50);
  EXPECT_FALSE(Vehicle(0, {}).HasComponentOf<ArmourStat>());
}

TEST_F(Markers, DisplayGoesWithTheMap) {
  Vehicle(2, {0, 0, 20});
  // The canvases belong to the map, so both references turn false although a vehicle still had its
  // markers there.
  World().DeleteEntity(*Map);
  Run(0.1f);
  EXPECT_FALSE(Display);
  EXPECT_FALSE(InWorld);
}

}  // namespace
}  // namespace game
