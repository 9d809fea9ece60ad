/*
 * Plays battles of several modes through the real menu, display and result tables. Enter picks a
 * mode, waits for the battle and stores the id of the player's vehicle, from which the tests reach
 * other entities by fixed offsets. To save time they change the server's data directly or set the
 * position of the vehicle's body, then wait until the display or the server shows the effect.
 * Result can be read only once the battle has left its tables on the user.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/hud/messages/team_event_banner.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "framework/make.h"
#include "framework/system.h"
#include "fx/vehicle_model/carried_part.h"
#include "menus/results/result_tables.h"
#include "model/groups.h"
#include "model/user/current_user.h"
#include "model/vehicle/model_objects.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "practice/practice_player.h"
#include "render/lighting/map_lighting.h"
#include "services/loop/time_format.h"

namespace game {
namespace {

/// Plays battles of the other modes, from the choice of the mode to the result.
class ModesRoad : public testing::Test {
 protected:
  // Enter has to return void, because ASSERT_TRUE leaves the function with a plain return.
  void Enter(const char* mode) {
    EXPECT_TRUE(game.Until(&test::GameRun::IsConnected));
    game.Click("Bar/Battle");
    game.Click(FormatText("Modes/{0}/Pick", mode));
    EXPECT_TRUE(game.Until([&] { return game.TextOf("Search/Mode") == mode; }, 60)) << game.TextOf("Search/Mode");
    EXPECT_TRUE(game.Until([&] { return game.Shown("Loading/Status") != nullptr; }));
    // The goal is read here because the loading screen no longer shows it once the battle runs.
    goal = game.TextOf("Loading/Status");
    ASSERT_TRUE(game.Until([] { return IEngine::Select<HudNodes::DrivingVehicle>().size() == 1; }));
    // Tests build other ids from this one. The vehicles of the other five players are own + 1 to
    // own + 5.
    own = IEngine::NodesOfType<HudNodes::DrivingVehicle>()[0].Entity->Id();
  }
  ServerClient& Server() { return machine.Server.Player().Client; }
  /// Destroys the victim with one hit.
  void Shoot(EntityId shooter, ServerEntity& victim) {
    // Health is lowered to 1 on the server first, so that one hit is enough.
    Server().Change<HealthComponent>(victim, [](auto& health) { health.Value = 1; });
    HitSnapshot hit;
    hit.Entity = hit.Owner = victim.Share();
    const auto shot = Make<HitListEvent>([&](auto& event) { event.Hits = {hit}; });
    // The event is sent for the entity 100 above the shooter's id: with own + 5 as shooter that is
    // own + 105.
    Server().OnEvent(*shot, {Server().Get(shooter + 100).Share()});
  }
  // Waits until a label below the display contains the text. A part is enough, so " wins" matches
  // whatever name stands before it. While the display is missing the wait simply goes on.
  bool Reads(std::string_view text) {
    return game.Until(
        [&] {
          const auto hud = game.Shown("Hud");
          return hud && std::ranges::any_of(hud->GetComponentsInChildren<Text>(), [&](auto& label) {
                   return label->Content().find(text) != std::string::npos;
                 });
        },
        300);
  }
  // The reference points into the component on the user, so it can be used only while that
  // component stays there.
  const IdLookupTables& Result() {
    EXPECT_TRUE(
        game.Until([] { return CurrentUser::Entity() && CurrentUser::Required().HasComponentOf<ResultComponent>(); }));
    return CurrentUser::Required().GetComponentOf<ResultComponent>().Tables;
  }

  test::PracticeMachine machine;
  test::GameRun game{machine};
  EntityId own = 0;
  std::string goal;  // shown on the loading screen
};

TEST_F(ModesRoad, GuardShootsAtEnemiesNearItsFlag) {
  Enter("Flags");
  for (int other = 1; other <= 5; ++other) {  // removes all other players
    // For the first player this removes the entities own + 101, own + 1 and own - 99.
    for (EntityId part : {100, 0, -100}) Server().Unshare(own + part + other);
  }
  const Vector3 flag = Server().Get(own - 159).GetComponentOf<BasePositionComponent>().Position;
  IEntity& vehicle = EntityLookup::GetEntityById(own);
  Rigidbody& body = *vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody;
  // Scaling the position moves the vehicle along the line from the map's origin to the flag. With
  // a flag 100 from the origin it stands 30 short of it here, where the guard must rest, and 15
  // short at the factor 0.85, where it must shoot.
  body.SetPosition(flag * 0.7f);
  // The position of the flag also serves as the direction from the origin towards it, so the
  // vehicle faces the flag.
  body.SetRotation(Quaternion::LookRotation(flag));
  const auto health = [&] { return vehicle.GetComponentOf<HealthComponent>().Value; };
  const float before = health();
  game.Run(2);
  EXPECT_EQ(health(), before);
  game.Look("guard-rests", 0.02f);
  body.SetPosition(flag * 0.85f);
  EXPECT_TRUE(game.Until([&] { return health() < before; }, 240));
  game.Run(1);
  game.Look("guard-shoots", 0.02f);
}

TEST_F(ModesRoad, ThreeDeliveredFlagsWinTheBattle) {
  Enter("Flags");
  EXPECT_EQ(goal, "Team battle · Bring their flag home");
  for (int other = 1; other <= 5; ++other) {  // removes all other players
    for (EntityId part : {100, 0, -100}) Server().Unshare(own + part + other);
  }
  // Side 1 gives the id own - 160 and side 2 gives own - 159, the flag whose holder is checked
  // below.
  const auto placeOf = [&](EntityId side) {
    return Server().Get(own - 161 + side).GetComponentOf<ObjectivePositionComponent>().Position;
  };
  // Sets the body down one unit above the place, so the way there takes no time.
  const auto driveTo = [&](const Vector3& place) {
    EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition(place + Vector3::Up);
  };
  // Both places are read before a flag is taken, so they are the home positions that later checks
  // compare with.
  const Vector3 ours = placeOf(1), theirs = placeOf(2);
  EXPECT_TRUE(Reads("Bring their flag to yours"));
  for (int round = 1; round <= 3; ++round) {
    driveTo(theirs);
    EXPECT_TRUE(game.Until([&] { return Server().Get(own - 159).HasComponentOf<ObjectiveHolderComponent>(); }, 300));
    EXPECT_TRUE(Reads(" has taken their flag"));
    driveTo({0, 0, 0});
    EXPECT_TRUE(game.Until([&] { return Vector3::Distance(placeOf(2), {}) < 5; }, 300))
        << "the player carries the flag";
    // While the flag is carried, the marker must stand at the player's own base. Only X and Z are
    // compared, so its height may differ.
    const auto& goal = Server().Get(own - 156).GetComponentOf<MarkerPointComponent>();
    EXPECT_EQ(Vector2(goal.X, goal.Z), Vector2(ours.X, ours.Z));
    driveTo(ours);
    EXPECT_TRUE(game.Until([&] { return placeOf(2) == theirs; }, 300));
    // The third delivery ends the battle, so the score and the messages of a running battle are
    // not awaited.
    if (round == 3) break;
    EXPECT_TRUE(game.Until([&] { return game.TextOf("Scores/First") == ToText(round); }, 300));
    EXPECT_TRUE(Reads("+150 objective"));
    // In the first round the wait has to run out without success, and in the second it has to
    // succeed.
    EXPECT_EQ(game.Until([&] { return game.Shown("Reached") != nullptr; }, 30), round == 2)
        << "shown when one more flag wins";
  }
  EXPECT_TRUE(Reads("Your side wins"));
  const IdLookupTables& result = Result();
  EXPECT_EQ(result.Mode, BattleModeKind::Flags);
  EXPECT_EQ(result.Find(PracticePlayer::UserId).Objectives, 3);
  EXPECT_EQ(result.Personal.Outcome, 0);
}

TEST_F(ModesRoad, CarriedFlagMovesWithItsCarrier) {
  // Matches entities that have all three components, so one match means that the model of a
  // carried flag exists.
  struct CarriedNode : Node {
    Has<CarriedPartModel> IsPart;
    Has<SceneObjectComponent> Model;
    Has<VehicleGroupComponent> Carrier;
  };
  Enter("Flags");
  for (int other = 1; other <= 5; ++other) {
    for (EntityId part : {100, 0, -100}) Server().Unshare(own + part + other);
  }
  Rigidbody& body = *EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody;
  body.SetPosition(Server().Get(own - 159).GetComponentOf<BasePositionComponent>().Position + Vector3::Up);
  ASSERT_TRUE(game.Until([] { return IEngine::Select<CarriedNode>().size() == 1; }, 300));
  body.SetPosition({50, 1, -50});
  game.Run(3);
  const Transform& flag = *IEngine::NodesOfType<CarriedNode>()[0].Model->GameObject->GetTransform();
  const Transform& hull =
      *EntityLookup::GetEntityById(own).GetComponentOf<SceneObjectComponent>().GameObject->GetTransform();
  // The place is measured in the hull's own coordinates. Driving and turning therefore do not
  // change it, and only a flag that lags behind or slips does.
  const auto place = [&] { return hull.InverseTransformPoint(flag.Position()); };
  const Vector3 atRest = place();
  EXPECT_LT(atRest.Magnitude(), 4);
  Press(KeyCode::W);
  // Checks 25 times over 2.5 seconds of driving, so a flag that lags for a moment is noticed too.
  for (int i = 0; i < 25; ++i) {
    game.Run(0.1f);
    EXPECT_LT(Vector3::Distance(place(), atRest), 0.5f);
  }
  Release(KeyCode::W);
}

TEST_F(ModesRoad, EqualFlagBattleGetsExtraTime) {
  Enter("Flags");
  const auto flag = [&]() -> ServerEntity& { return Server().Get(own - 159); };
  const Vector3 home = flag().GetComponentOf<ObjectivePositionComponent>().Position;
  // The fifth player stays, because it has to shoot the carrier later.
  for (int other = 1; other <= 4; ++other) {
    for (EntityId part : {100, 0, -100}) Server().Unshare(own + part + other);
  }
  Server().Remove<ControlEnabledComponent>(Server().Get(own + 5));  // the last bot does not move
  EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition(home + Vector3::Up);
  ASSERT_TRUE(game.Until([&] { return flag().HasComponentOf<ObjectiveHolderComponent>(); }, 300));
  EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition({0, 1, 10});
  game.Run(1);
  // Destroying the carrier away from the base leaves the flag on the ground.
  Shoot(own + 5, Server().Get(own));
  EXPECT_TRUE(Reads("Take the red flag"));
  EXPECT_TRUE(Reads("You will return soon"));
  const auto flashes = [] {
    const auto& views = IEngine::NodesOfType<NodeWith<OwnActionView>>();
    return views.size() == 1 && views[0].Its->GetComponent<CanvasGroup>()->Alpha > 0.5f;
  };
  // Waiting first for a dim and then for a bright moment proves that the view flashes. One that
  // stays bright would fail the first wait.
  EXPECT_TRUE(game.Until([&] { return !flashes(); }, 2 * 60));
  EXPECT_TRUE(game.Until(flashes, 11 * 60)) << "the flag is still on the ground";
  // The holder component has to stay on the flag while it lies on the ground, because the flag is
  // expected to be home as soon as the component is gone.
  EXPECT_TRUE(game.Until([&] { return !flag().HasComponentOf<ObjectiveHolderComponent>(); }, 21 * 60));
  EXPECT_EQ(flag().GetComponentOf<ObjectivePositionComponent>().Position, home);

  // The normal time is over with equal scores, so the battle must go on instead of ending.
  machine.Now += PracticeRules().Length;
  EXPECT_TRUE(Reads("Extra time"));
  EXPECT_TRUE(IEngine::Select<HudNodes::EndedBattle>().empty());
  EXPECT_TRUE(game.Until([&] {
    // The condition itself moves the clock by half a second whenever it is checked, so the extra
    // time passes quickly.
    machine.Now += 0.5;
    return !IEngine::Select<HudNodes::EndedBattle>().empty();
  }));
  EXPECT_TRUE(Reads("Draw"));
  EXPECT_FALSE(game.Shown("Bars")) << "the bars disappear with the rest of the display";
}

TEST_F(ModesRoad, ControlPointsBringScoreToTheirSide) {
  Enter("Control points");
  EXPECT_EQ(goal, "Team battle · Hold control points to win");
  // Points 0 to 2 have the ids own - 151 to own - 149. The key of the team group tells which side
  // holds the point.
  const auto ownerOf = [&](int point) {
    return Server().Get(own - 151 + point).GetComponentOf<TeamGroupComponent>().Key;
  };
  const EntityId ours = own - 190, theirs = own - 189;
  EXPECT_TRUE(Reads("Hold control points"));
  EXPECT_TRUE(game.Until([&] { return ownerOf(0) == theirs || ownerOf(1) == theirs || ownerOf(2) == theirs; }, 2400))
      << "bots also take control points";
  EXPECT_TRUE(Reads(" has taken a control point"));
  // This must wait until the bots have taken a point. Afterwards nobody is left to take points
  // back from the player.
  for (int other = 1; other <= 5; ++other) {  // removes all other players
    for (EntityId part : {100, 0, -100}) Server().Unshare(own + part + other);
  }
  for (int point = 0; point < 3; ++point) {
    const Vector3 place = Server().Get(own - 151 + point).GetComponentOf<ObjectivePositionComponent>().Position;
    EntityLookup::GetEntityById(own).GetComponentOf<RigidbodyComponent>().Rigidbody->SetPosition(place + Vector3::Up);
    EXPECT_TRUE(game.Until([&] { return ownerOf(point) == ours; }, 300));
  }
  EXPECT_TRUE(Reads("+50 objective"));
  EXPECT_FALSE(game.Shown("Bars")) << "this mode has no flags to carry";
  // With 98 points only two more are needed, and the result must then show 100.
  Server().Change<TeamScoreComponent>(Server().Get(ours), [](auto& score) { score.Score = 98; });
  EXPECT_TRUE(Reads("Your side wins"));
  const IdLookupTables& result = Result();
  EXPECT_EQ(result.ScoreB, 100);
  // A point that an ally took earlier passes the loop above at once, so not all three need to be
  // credited to the player.
  EXPECT_GE(result.Find(PracticePlayer::UserId).Objectives, 2);
  EXPECT_EQ(result.Personal.Outcome, 0);
}

TEST_F(ModesRoad, TenKillsWinAFreeForAll) {
  Enter("Free for all");
  EXPECT_EQ(goal, "Free for all · The most kills win");
  // Joins both labels into one text: "1/6 0/10" means first of six players with none of the ten
  // kills needed.
  const auto standing = [&] { return game.TextOf("Left/Texts/Place") + " " + game.TextOf("Right/Texts/Score"); };
  EXPECT_FALSE(game.Shown("Scores/First"));
  EXPECT_TRUE(GameObject::Find(MapLighting::SnowName)) << "the map of this mode has snow";
  for (int other = 1; other <= 5; ++other) Server().Remove<ControlEnabledComponent>(Server().Get(own + other));
  game.Run(0.2f);
  EXPECT_EQ(standing(), "1/6 0/10");
  EXPECT_EQ(game.TextOf("Strip/Right/Texts/Remainder"), "kills");
  for (int round = 1; round <= 10; ++round) {
    ServerEntity& victim = Server().Get(own + 2);  // an ally in battles with sides
    // The loop above took this component from the victim, so it is given back before the hit.
    if (!victim.HasComponentOf<ControlEnabledComponent>()) Server().Add(victim, Make<ControlEnabledComponent>());
    Shoot(own, victim);
    if (round == 10) break;
    game.Run(0.2f);
    EXPECT_EQ(standing(), FormatText("1/6 {0}/10", round));
    // The next round needs a victim that has returned, not one that is still destroyed.
    EXPECT_TRUE(game.Until([&] { return !victim.HasComponentOf<DestroyedComponent>(); }, 360));
  }
  EXPECT_TRUE(Reads(" wins"));
  const IdLookupTables& result = Result();
  ASSERT_EQ(result.ListC.size(), 6u);
  EXPECT_EQ(result.ListC[0].RecordId, PracticePlayer::UserId);
  EXPECT_EQ(result.ListC[0].Kills, 10);
  EXPECT_EQ(result.Personal.Outcome, 0);
}

TEST_F(ModesRoad, LastPlayerStandingWins) {
  Enter("Last one standing");
  EXPECT_EQ(goal, "Free for all · The last one standing wins");
  const auto standing = [&] { return game.TextOf("Left/Texts/Place") + " " + game.TextOf("Right/Texts/Score"); };
  EXPECT_TRUE(Reads("You have one life"));
  EXPECT_TRUE(GameObject::Find("Moon")) << "this mode is played at night";
  game.Run(3);
  for (int other = 1; other <= 4; ++other) Shoot(own, Server().Get(own + other));
  game.Run(7);
  EXPECT_FALSE(EntityLookup::HasEntity(own + 1)) << "the wreck has been removed";
  const std::string most = TimeText::MinutesSeconds(static_cast<int>(PracticeRules().Length));
  // The left number counts those still standing: four of six were shot, so it is 2. The player has
  // then survived the 3 and 7 seconds run above, which is why the time must lie between 0:10 and
  // 0:19.
  EXPECT_THAT(standing(), testing::MatchesRegex("2/6 0:1[0-9]/" + most));
  Shoot(own, Server().Get(own + 5));
  EXPECT_TRUE(Reads(" wins"));
  const IdLookupTables& result = Result();
  EXPECT_EQ(result.ListC[0].RecordId, PracticePlayer::UserId);
  // Entry 1 lost only at the very end, so the winner is compared with entry 2, which was shot much
  // earlier.
  EXPECT_GT(result.ListC[0].Priority, result.ListC[2].Priority) << "the priority is the time until the loss";
  EXPECT_GT(result.Personal.GainedPoints, 500);
  EXPECT_EQ(result.Personal.Outcome, 0);
}

TEST_F(ModesRoad, PlayerWatchesTheOthersAfterLosingTheOnlyLife) {
  Enter("Last one standing");
  EXPECT_TRUE(Reads("You have one life"));
  // The order of the shots decides the result. This player loses first and takes the last entry,
  // 5, so the user, who loses second, is expected at entry 4.
  Shoot(own + 1, Server().Get(own + 2));
  game.Run(2);
  Shoot(own + 1, Server().Get(own));
  EXPECT_TRUE(Reads("Others fight on"));
  EXPECT_TRUE(Reads("You may leave"));
  game.Click("Buttons/Stay");
  game.Run(1);
  EXPECT_TRUE(game.Shown("Message/FlyingHint")) << "the player can fly";
  // Only own + 1 is left after this, which ends the battle while the player watches.
  for (int other = 3; other <= 5; ++other) Shoot(own + 1, Server().Get(own + other));
  EXPECT_TRUE(Reads(" wins"));
  EXPECT_EQ(Result().Personal.Outcome, 1);
  EXPECT_EQ(Result().ListC[4].RecordId, PracticePlayer::UserId);
}

TEST_F(ModesRoad, PlayerCanChangeTheModeDuringTheSearch) {
  EXPECT_TRUE(game.Until(&test::GameRun::IsConnected));
  game.Click("Bar/Battle");
  // Enter then picks another mode without waiting for this search to end.
  game.Click("Modes/Flags/Pick");
  Enter("Control points");
  // This is the id of the first control point, which shows that the second choice counted.
  EXPECT_TRUE(Server().Find(own - 151)) << "the battle has control points";
}

TEST_F(ModesRoad, PlayerCanLeaveEarlyAfterLosingTheOnlyLife) {
  Enter("Last one standing");
  EXPECT_EQ(MapLighting::CurrentMode(), MapLightingMode::Night);
  Shoot(own + 1, Server().Get(own));
  Tap(KeyCode::Escape);
  game.Click("Buttons/Leave");
  EXPECT_EQ(Result().Personal.Outcome, 1);
  // The night of this mode must not remain in the menu after the battle is left.
  EXPECT_EQ(MapLighting::CurrentMode(), MapLightingMode::Own);
}

}  // namespace
}  // namespace game
