/*
 * Plays whole practice battles against a server in the same process and checks what the player
 * would see. The fixture connects a game to a `PracticeMachine`, and a test then waits until its
 * vehicle can drive, steers with keys or changes entities on the server, lets frames run, and
 * reads nodes, bodies and health from the game's side. A change on the server needs frames before
 * the game shows it, so most checks follow a `Run`, `Frame` or `Until`. Moving `machine.Now`
 * forward ends a battle without playing it through. `SelfDrive` holds static switches that decide
 * whether battles are entered and the vehicle is driven without input.
 */
#include <gmock/gmock.h>

#include <numeric>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "app/maps/practice_map.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/player_activity.h"
#include "framework/make.h"
#include "menus/results/result_tables.h"
#include "model/battle/battle.h"
#include "model/items/item_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/battle_statistics.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "model/vehicle/slot_state.h"
#include "platform/machine/testing.h"
#include "practice/practice_items.h"
#include "practice/practice_player.h"
#include "practice/practice_stock.h"
#include "render/decals/decal_context.h"
#include "render/shadows/projected_shadows.h"
#include "services/loop/frame_tickers.h"

using namespace game;

namespace {

struct BattleNode : Node {
  Has<BattleComponent> Battle;
};
struct LobbyNode : Node {
  Has<LobbyComponent> Lobby;
  Has<MenuRootComponent> Menu;
};
// Matches each vehicle in the battle, including the player's own, so loops over enemies have to
// leave out the own team.
struct VehicleNode : Node {
  Has<PartsShownMarker> Shown;
  Has<RigidbodyComponent> Body;
  Has<HealthComponent> Health;
};
// `DriveInputComponent` tells the player's vehicle from those of the bots.
struct OwnNode : Node {
  Has<PartsShownMarker> Shown;
  Has<RigidbodyComponent> Body;
  Has<HealthComponent> Health;
  Has<DriveInputComponent> Own;
};
// Matches only while the player has control. A destroyed vehicle or a finished battle drops this
// count to 0, although the vehicle itself can still match `VehicleNode`.
struct DrivingNode : Node {
  Has<PartsShownMarker> Shown;
  Has<DriveInputComponent> Own;
  Has<ControlEnabledComponent> Control;
};

class PracticeGame : public testing::Test {
 protected:
  PracticeGame() {
    // Set for each test before the game connects, because several tests switch it off and the
    // switch is static.
    SelfDrive::PressesPlay() = true;
    // An `ASSERT` cannot be used in a constructor, since it returns from the function with a
    // value-less return, so a failed connection is only recorded here.
    EXPECT_TRUE(run.Until(&test::GameRun::IsConnected));
  }

  template <class N>
  static std::size_t Count() {
    return IEngine::Select<N>().size();
  }
  // Takes the first match without a check, so a vehicle of the player must exist. Tests therefore
  // call it after `UntilDriving`, and call it anew instead of keeping the node over a return to
  // the battle.
  static OwnNode& Own() { return IEngine::NodesOfType<OwnNode>()[0]; }
  // Returns at once if the player already drives, and also serves to wait for the return after a
  // destruction.
  bool UntilDriving() {
    return run.Until([] { return Count<DrivingNode>() == 1; });
  }

  /// Waits until an enemy has destroyed the player's vehicle. The vehicle stands still and needs one hit.
  bool UntilDestroyed() {
    SelfDrive::IsOn() = false;
    Own().Body->Rigidbody->SetPosition({10, 1, 20});  // in the open, away from the enemies' guns
    ServerClient& server = machine.Server.Player().Client;
    ServerEntity& own = server.Get(Own().Entity->Id());
    // The health is changed on the server, which decides about damage. With 1 point left, the next
    // hit that does damage destroys the vehicle.
    server.Change<HealthComponent>(own, [](auto& health) { health.Value = 1; });
    const auto isDestroyed = [] { return Own().Entity->HasComponentOf<DestroyedComponent>(); };
    // Up to 12 turns with a limit of 600 each. Each turn sends the enemies towards the player
    // again, because a bot may have chosen another target in the meantime.
    for (int turn = 0; turn < 12 && !isDestroyed(); ++turn) {
      for (VehicleNode& enemy : IEngine::NodesOfType<VehicleNode>()) {  // otherwise, they may hunt others all the time
        ServerEntity& bot = server.Get(enemy.Entity->Id());
        // Entities without a destination cannot be directed, and team mates must keep their own
        // targets.
        if (!bot.HasComponentOf<BotDestination>() || enemy.Entity->IsInSameGroup<TeamGroupComponent>(*Own().Entity))
          continue;
        server.Change<BotDestination>(bot, [&](auto& way) { way.TargetEntity = own.Share(); });
      }
      run.Until(isDestroyed, 10 * 60);
    }
    return isDestroyed();
  }

  // Gives the player the item if it is not owned yet and marks it as mounted. It has to run before
  // the battle is entered if the battle is to use the item.
  void Mount(EntityId item) {
    PracticePlayer& player = machine.Server.Player();
    PracticeStock& stock = PracticeStock::Of(player);
    // Asked before the new flag is set, while the flags still describe the old equipment. An id of
    // 0 means that nothing has to give way.
    const EntityId before = stock.MountedInsteadOf(item);
    if (!stock.Owned(item)) stock.Give(item, 1);
    if (before != 0 && stock.Owned(before)->HasComponentOf<LevelComponent>())
      player.Client.Remove<FlaggedMarker>(*stock.Owned(before));
    player.Client.Add(*stock.Owned(item), std::make_shared<FlaggedMarker>());
  }
  /// Removes all bots except one enemy, which does nothing. Returns the enemy's vehicle.
  ServerEntity& LeaveOneEnemy() {
    ServerClient& server = machine.Server.Player().Client;
    const EntityId own = Own().Entity->Id();
    // The ids of a battle with six vehicles follow a pattern: vehicles have `own` to `own + 5`,
    // and their parts lie 100 above and below. If `own` were 1000, the entities 1001 to 1004, 1101
    // to 1104 and 901 to 904 would go, and 1005 would stay as the enemy.
    for (int other = 1; other <= 4; ++other) {
      for (EntityId part : {100, 0, -100}) server.Unshare(own + part + other);
    }
    ServerEntity& enemy = server.Get(own + 5);
    // Without this component the enemy neither drives nor shoots, so a test can rule it out as a
    // cause of damage.
    server.Remove<ControlEnabledComponent>(enemy);
    return enemy;
  }

  // Declared before `run`, which is built from it. Members are destroyed in reverse order, so the
  // game ends before its server.
  test::PracticeMachine machine;
  test::GameRun run{machine};
};

}  // namespace

TEST_F(PracticeGame, PlayerReturnsToTheMenuAfterABattle) {
  EXPECT_TRUE(run.Until([] { return Count<LobbyNode>() == 1; }));
  ASSERT_TRUE(UntilDriving());
  EXPECT_EQ(Count<LobbyNode>(), 0u);
  EXPECT_EQ(Count<VehicleNode>(), 6u);

  // The vehicle starts near (-30, -60) and faces along positive Z, which is why the W key has to
  // raise Z.
  const Vector3 start = Own().Body->Rigidbody->Position();
  EXPECT_NEAR(start.X, -30, 1);
  EXPECT_NEAR(start.Z, -60, 1);
  Press(KeyCode::W);
  for (int i = 0; i < 120; ++i) run.Frame();
  EXPECT_GT(Own().Body->Rigidbody->Position().Z, start.Z + 5);

  // The server's clock runs ahead: the time is up, and the battle is removed ten seconds later.
  machine.Now += PracticeRules().Length;
  run.Frame();
  // Control is lost first, while all six vehicles stay visible for the outcome. Only later do the
  // vehicles and the battle make way for the lobby.
  EXPECT_TRUE(run.Until([] { return Count<DrivingNode>() == 0; }));
  EXPECT_EQ(Count<VehicleNode>(), 6u);
  EXPECT_TRUE(run.Until([] { return Count<LobbyNode>() == 1; }));
  // The counts are unsigned, so a sum of 0 proves that both are 0.
  EXPECT_EQ(Count<VehicleNode>() + Count<BattleNode>(), 0u);
  EXPECT_TRUE(UntilDriving());  // in the next battle
}

TEST_F(PracticeGame, PlayerCanLeaveWhileTheOutcomeIsShown) {
  ASSERT_TRUE(UntilDriving());
  // Otherwise the next battle would begin as soon as the lobby appears, and the final checks would
  // not be made in the menu.
  SelfDrive::PressesPlay() = false;
  FrameTicker::BroadcastFocus(false);
  FrameTicker::BroadcastFocus(true);
  run.Run(1);
  Tap(KeyCode::Escape);
  run.Frame();
  // The open question shows on the user as `IdleComponent`, so the test needs no look at the
  // window itself.
  EXPECT_TRUE(CurrentUser::Required().HasComponentOf<IdleComponent>())
      << "the question about leaving is open while the vehicle stands";
  run.Run(0.5f);
  Tap(KeyCode::Escape);  // closes the question, and stays in the battle
  run.Run(0.5f);
  machine.Now += PracticeRules().Length;
  EXPECT_TRUE(run.Until([] { return Count<DrivingNode>() == 0; }));
  Tap(KeyCode::Alpha1);  // the repair kit must not cause an error
  run.Run(0.1f);
  Tap(KeyCode::Escape);  // leaves without a question, because the outcome is decided
  EXPECT_TRUE(run.Until([] { return Count<LobbyNode>() == 1; }, 60));
  run.Run(1);
  EXPECT_TRUE(run.IsConnected());
}

TEST_F(PracticeGame, DestroyedVehiclesReturnToTheBattle) {
  SelfDrive::IsOn() = true;
  ASSERT_TRUE(UntilDriving());
  // Remembers how many renderers cast the shadow in the first life, for the comparison after the
  // return.
  const std::size_t looks = Own().Entity->GetComponentOf<ShadowCasterGroup>().Renderers.size();
  // A hit by the self-driven vehicle has to come first, because `UntilDestroyed` switches the
  // self-drive off.
  EXPECT_TRUE(run.Until([] { return ShotRecord::Current().Hits > 0; }, 60 * 60));
  EXPECT_TRUE(UntilDestroyed());
  EXPECT_EQ(Own().Health->Value, 0);
  EXPECT_FALSE(Own().Entity->GetComponentOf<ShadowProjectorRecord>().Projector);
  EXPECT_EQ(Count<DrivingNode>(), 0u);
  ASSERT_TRUE(UntilDriving());
  // Full strength of the hull proves that the 1 point set by `UntilDestroyed` did not survive the
  // return.
  EXPECT_EQ(Own().Health->Value, PracticeItem::Get(PracticeStock::Hull).Strength);
  const Vector3 place = Own().Body->Rigidbody->Position();
  for (VehicleNode& enemy : IEngine::NodesOfType<VehicleNode>()) {
    if (enemy.Entity->IsInSameGroup<TeamGroupComponent>(*Own().Entity)) continue;
    EXPECT_GT(Vector3::Distance(place, enemy.Body->Rigidbody->Position()), 50)
        << "vehicles return far away from all enemies";
  }
  // The projector is missing while the vehicle is destroyed and is checked one frame after the
  // return, so that it has time to be set up.
  run.Frame();
  EXPECT_TRUE(Own().Entity->GetComponentOf<ShadowProjectorRecord>().Projector);
  const std::vector<Ref<Renderer>>& casters = Own().Entity->GetComponentOf<ShadowCasterGroup>().Renderers;
  EXPECT_EQ(casters.size(), looks);  // includes the turret
  for (const Ref<Renderer>& part : casters) EXPECT_NE(part->Name(), "Glow") << "light casts no shadow";
}

TEST(PracticeWalls, WallsLimitTheRoomInADirection) {
  // Room is the distance to the nearest obstacle along `Way`, capped at the 6 passed below. In the
  // open the cap itself comes back. From X = -97 to the left, 3 remain to the border at -100. From
  // (98, 98) diagonally, 2 remain on each axis, so the way is 2 times the root of 2, or about
  // 2.83.
  const struct {
    const char* Name;
    Vector3 From, Way;
    float Room;
  } cases[] = {{"in the open", {10, 0, 20}, Vector3::Back, 6},
               {"at a wall", {40, -0.01f, -4}, Vector3::Forward, 3},
               {"at the border", {-97, 0, 50}, Vector3::Left, 3},
               {"towards a corner", {98, 0, 98}, Vector3(1, 0, 1).Normalized(), 2.83f}};
  for (const auto& [name, from, way, room] : cases)
    EXPECT_NEAR(PracticeWalls::RoomBefore(from, way, 6), room, 0.01f) << name;
}

TEST_F(PracticeGame, BattleFollowsTheRulesOfItsRoom) {
  // The room's rules come from `EnterBattle`, so the ordinary way into a battle must not be taken
  // first.
  SelfDrive::PressesPlay() = false;
  ASSERT_TRUE(run.Until([&] { return machine.Server.Player().IsSignedIn(); }));
  Mount(PracticeStock::SiegeHull);
  // Two battles in a row show that the second gravity replaces the first instead of lasting for
  // the whole session.
  for (const float gravity : {5.0f, 15.0f}) {
    machine.Server.Player().EnterBattle(
        {.VehicleCount = 2, .Length = 60, .Gravity = gravity, .DestroysAtBorder = true});
    ASSERT_TRUE(UntilDriving());
    EXPECT_EQ(Count<VehicleNode>(), 2u);
    EXPECT_EQ(Physics::Gravity().Y, -gravity);
    const Vector3 start = Own().Body->Rigidbody->Position();
    Press(KeyCode::W);
    run.Run(2);
    Release(KeyCode::W);
    EXPECT_GT(Vector3::Distance(Own().Body->Rigidbody->Position(), start), 5);
    // A turn of 90 degrees about Y points the vehicle along positive X. From X = 90 it has a short
    // way to the border, and `DestroysAtBorder` makes the contact fatal.
    Own().Body->Rigidbody->SetPosition({90, 1, 0});
    Own().Body->Rigidbody->SetRotation(Quaternion::Euler(0, 90, 0));
    Press(KeyCode::W);  // drives into the wall
    EXPECT_TRUE(run.Until([] { return Own().Entity->HasComponentOf<DestroyedComponent>(); }, 300));
    Release(KeyCode::W);
    // Equals the `Length` of this battle, so the time is up however long the drive took.
    machine.Now += 60;
    ASSERT_TRUE(run.Until([] { return Count<LobbyNode>() == 1; }));
    run.Run(1);
  }
}

TEST_F(PracticeGame, VehicleIsDestroyedOutsideTheMap) {
  // The bots are removed first, so that leaving the map remains the only cause of destruction.
  ASSERT_TRUE(UntilDriving());
  LeaveOneEnemy();
  // The first place lies beyond the border in Z, the second below the ground. The wait inside the
  // loop lets the vehicle return from the first destruction before it is moved again.
  for (const Vector3& place : {Vector3(0, 1, 110), Vector3(0, -10, 0)}) {
    ASSERT_TRUE(UntilDriving());
    Own().Body->Rigidbody->SetPosition(place);
    EXPECT_TRUE(run.Until([] { return Own().Entity->HasComponentOf<DestroyedComponent>(); }, 3 * 60)) << place.ToText();
  }
}

TEST_F(PracticeGame, VehicleCannotJumpOverTheBorder) {
  ASSERT_TRUE(UntilDriving());
  LeaveOneEnemy();
  // A vehicle is a ghost for a while after it appears, and the border is tested only once that
  // state has ended.
  EXPECT_TRUE(run.Until([] { return !Own().Entity->HasComponentOf<GhostComponent>(); }, 10 * 60));
  Own().Body->Rigidbody->SetPosition({0, 1, 85});
  // At 14 units per second from Z = 85, three seconds would carry the vehicle to about 127 if
  // nothing stopped it. It has to stay below 100 and remain intact.
  Own().Body->Rigidbody->SetVelocity({0, 12, 14});
  run.Run(3);
  EXPECT_LT(Own().Body->Rigidbody->Position().Z, 100);
  EXPECT_FALSE(Own().Entity->HasComponentOf<DestroyedComponent>());
}

TEST_F(PracticeGame, ModulesHaveTheEffectThatTheGarageShows) {
  SelfDrive::PressesPlay() = false;
  ASSERT_TRUE(run.Until([&] { return machine.Server.Player().IsSignedIn(); }));
  PracticePlayer& player = machine.Server.Player();
  // The modules have to be mounted before `EnterBattle`, because the battle's vehicle is built
  // from the mounted items.
  for (EntityId module : {110, 111, 112, 113}) Mount(module);
  player.EnterBattle({.VehicleCount = 6});
  ASSERT_TRUE(UntilDriving());
  const ServerEntity& gun = player.Client.Get(Own().Entity->Id() + 100);
  const auto reload = [&] { return gun.GetComponentOf<ShotCooldownSettings>().Seconds; };
  const PracticeItem& lightGun = PracticeItem::Get(PracticeStock::Weapon);  // the enemy has one, too
  // The savings multiply instead of adding up: 0.9 times 0.9 leaves 81 % of the pause, not 80 %.
  const float pause = lightGun.Second * 0.9f * 0.9f;
  EXPECT_FLOAT_EQ(reload(), pause) << "each of the two modules saves 10 %";

  Tap(KeyCode::Alpha3);
  run.Run(0.2f);
  EXPECT_FLOAT_EQ(reload(), 0.4f) << "the active module speeds up some shots";
  run.Run(4);
  EXPECT_FLOAT_EQ(reload(), pause);

  const EntityId gunOfEnemy = LeaveOneEnemy().Id() + 100;
  const float full = Own().Health->Value;
  HitSnapshot hit;
  // The hit names the player's vehicle as its target, and the event below is sent for the enemy's
  // gun. This gives exactly one hit of known strength, with no aiming or flight involved.
  hit.Entity = hit.Owner = player.Client.Get(Own().Entity->Id()).Share();
  const auto shot = Make<HitListEvent>([&](auto& event) { event.Hits = {hit}; });
  player.Client.OnEvent(*shot, {player.Client.Get(gunOfEnemy).Share()});
  run.Run(0.2f);
  // The damage left after the armour is rounded to a whole number before it is taken from the
  // health.
  const float hurt = full - std::round(lightGun.Strength * 0.9f);
  EXPECT_EQ(Own().Health->Value, hurt) << "the armour blocks 10 % of the damage";
  run.Look("active-modules", 0.05f);
  Tap(KeyCode::Alpha2);
  run.Run(0.6f);
  // The repair gives back 110 points but stops at full health. With 2000 as the full value and
  // 1950 left, the result would be 2000, not 2060.
  EXPECT_EQ(Own().Health->Value, std::min(hurt + 110, full));

  machine.Now += PracticeRules().Length;
  ASSERT_TRUE(run.Until([] { return test::GameRun::Shown("Result/BestPlayer") != nullptr; }));
  run.Click("Row/Earnings");
  run.Run(3);
  // The gain on the chart is the step from the bottom of the hull's range to its value at 0.1,
  // with the fraction cut off.
  const StatRange health = PracticeItem::Get(PracticeStock::Hull).Range();
  EXPECT_EQ(test::GameRun::TextOf("Hull/Chart/Body/Values/Gain"),
            FormatText("+{0}", std::trunc(health.ValueAt(0.1f) - health.Minimum)));
}

TEST_F(PracticeGame, SupplyCrateAddsARepairKitAndSpeedsUpModules) {
  ASSERT_TRUE(UntilDriving());
  SelfDrive::IsOn() = false;
  ServerClient& server = machine.Server.Player().Client;
  const EntityId own = Own().Entity->Id();
  ServerEntity& kit = server.Get(own - 180);
  // Sends the request that a press of the slot's key would cause, straight to the server.
  const auto use = [&] { server.OnEvent(*Make<SlotUseRequest>(), {kit.Share()}); };
  server.Change<SlotStockComponent>(kit, [](auto& stock) { stock.Count = 1; });
  use();
  EXPECT_EQ(kit.GetComponentOf<SlotStockComponent>().Count, 1) << "an undamaged vehicle needs no repair kit";
  EXPECT_TRUE(kit.HasComponentOf<SlotBlockedComponent>());
  // Reports a hit from the gun of the fifth other vehicle, whose id is `own + 105`. The kit is
  // refused at full health, so each successful use needs this first.
  const auto hurt = [&] {
    HitSnapshot hit;
    hit.Entity = hit.Owner = server.Get(own).Share();
    server.OnEvent(*Make<HitListEvent>([&](auto& event) { event.Hits = {hit}; }), {server.Get(own + 105).Share()});
  };
  hurt();
  use();
  EXPECT_TRUE(kit.HasComponentOf<SlotOverlayMarker>());
  const auto isUsable = [&] { return kit.HasComponentOf<SlotUsableComponent>(); };
  // The first use emptied the stock, so the kit becomes usable again only through a crate. The
  // condition acts as well as asks: each call refills the health and puts the vehicle back on the
  // same spot, so that it survives and does not drift away while it waits.
  EXPECT_TRUE(run.Until(
      [&] {
        server.Change<HealthComponent>(server.Get(own), [](auto& health) { health.Value = 1000; });
        Own().Body->Rigidbody->SetPosition({20, 1, 20});
        return isUsable();
      },
      60 * 60));
  EXPECT_FALSE(kit.HasComponentOf<SlotOverlayMarker>());
  // With 2 in stock, one is left after the use. The slot is then held back by its waiting time
  // alone, which must end between 9 and 11 seconds.
  server.Change<SlotStockComponent>(kit, [](auto& stock) { stock.Count = 2; });
  hurt();
  use();
  run.Run(9);
  EXPECT_FALSE(isUsable());
  run.Run(2);
  EXPECT_TRUE(isUsable()) << "ten seconds instead of twenty";
}

TEST_F(PracticeGame, DecalsOfShotsDisappearAfterAWhile) {
  ASSERT_TRUE(UntilDriving());
  LeaveOneEnemy();
  Own().Body->Rigidbody->SetPosition({0, 0.1f, 20});  // in front of a wall
  const DecalEntries& decals = Own().Entity->GetComponentOf<DecalContext>().Entries;
  // Holds the trigger until the newest decal expires more than 22 seconds after the start of the
  // call. An older decal cannot meet this, so the object returned belongs to a new shot.
  auto shoot = [&] {
    const float before = Time::Now();
    Press(KeyCode::Space);
    EXPECT_TRUE(run.Until([&] { return !decals.empty() && decals.back().Expiry > before + 22; }, 60 * 60));
    Release(KeyCode::Space);
    return decals.empty() ? nullptr : decals.back().Object;
  };
  const Ref<GameObject> first = shoot();
  ASSERT_TRUE(first);
  const Bounds place = first->GetComponent<Renderer>()->Bounds();
  EXPECT_GT(place.Size().Magnitude(), 1);
  // Each corner of the decal, moved into world space, must touch a collider on layer 23 within
  // 0.01. A decal that hangs over an edge or floats before the wall would fail.
  for (const Vector3& vertex : first->GetComponent<MeshFilter>()->SharedMesh()->Vertices()) {
    EXPECT_FALSE(Physics::OverlapSphere(first->GetTransform()->TransformPoint(vertex), 0.01f, 1 << 23).empty());
  }

  // 460 frames of 0.05 seconds make 23 seconds, which is enough for the first decal to expire.
  for (int i = 0; i < 23 * 20; ++i) run.Frame(0.05f);
  EXPECT_TRUE(shoot());
  run.Frame();
  // A `Ref` to a destroyed object counts as false, so this shows that the object itself is gone
  // and not just its entry.
  EXPECT_FALSE(first);
}

TEST_F(PracticeGame, ResultCountsTheDeedsOfEachPlayer) {
  SelfDrive::IsOn() = true;
  ASSERT_TRUE(UntilDriving());
  const ServerClient& server = machine.Server.Player().Client;
  const auto points = [&] { return server.Get(PracticePlayer::UserId).GetComponentOf<PointsComponent>().Points; };
  const auto coins = [&] {
    return server.Get(PracticePlayer::UserId).GetComponentOf<PrimaryBalanceComponent>().Amount;
  };
  const std::int64_t before = points(), coinsBefore = coins();
  EXPECT_TRUE(run.Until([] { return ShotRecord::Current().Hits > 0; }, 60 * 60));
  // A hit before and a destruction here ensure that the record holds both damage and a death.
  EXPECT_TRUE(UntilDestroyed());
  SelfDrive::PressesPlay() = false;
  machine.Now += PracticeRules().Length;
  ASSERT_TRUE(run.Until([] { return test::GameRun::Shown("Result/BestPlayer") != nullptr; }));

  const IdLookupTables& result = server.Get(PracticePlayer::UserId).GetComponentOf<ResultComponent>().Tables;
  const auto kills = [](const std::vector<ResultRecord>& side) {
    return std::accumulate(side.begin(), side.end(), 0, [](int sum, auto& record) { return sum + record.Kills; });
  };
  // The score of one side is the number of kills by the other, hence the crossed letters.
  EXPECT_EQ(kills(result.ListA), result.ScoreB);
  EXPECT_EQ(kills(result.ListB), result.ScoreA);
  const ResultRecord& own = result.Find(PracticePlayer::UserId);
  EXPECT_EQ(own.Name, "player");
  EXPECT_GT(own.Deaths, 0);
  EXPECT_GE(own.Damage, 150);
  EXPECT_GE(own.Priority, own.Damage / 10);
  // The points are added in full by the time the result shows, whereas the coins are read three
  // seconds later. They include a fixed 200 on top of the same `Priority`.
  EXPECT_EQ(points(), before + own.Priority);
  run.Run(3);
  EXPECT_EQ(coins(), coinsBefore + 200 + own.Priority);
  // A set drops duplicates, so three different hulls are needed to reach a size of 3.
  std::set<EntityId> hulls;
  for (const ResultRecord& enemy : result.ListB) hulls.insert(enemy.ItemIdC);
  EXPECT_EQ(hulls.size(), 3u) << "each enemy has a different hull";
}

TEST_F(PracticeGame, LeavingABattleEarlyEarnsNothing) {
  ASSERT_TRUE(UntilDriving());
  SelfDrive::PressesPlay() = false;
  const PracticePlayer& player = machine.Server.Player();
  const std::int64_t coins = player.User().GetComponentOf<PrimaryBalanceComponent>().Amount;
  Tap(KeyCode::Escape);
  run.Click("Buttons/Leave");
  ASSERT_TRUE(run.Until([] { return test::GameRun::Shown("Bar/Home") != nullptr; }));
  // Leaves time for a late reward to arrive, which would otherwise go unnoticed.
  run.Run(5);
  EXPECT_EQ(player.User().GetComponentOf<PrimaryBalanceComponent>().Amount, coins);
  EXPECT_EQ(player.User().GetComponentOf<NamedStatisticsComponent>().Values["battles"], 12);
  EXPECT_FALSE(player.Client.Find(960)) << "the daily tasks are not shown";
  EXPECT_TRUE(test::GameRun::Shown("Home/Play")) << "a battle that continues has no result";
}

TEST_F(PracticeGame, OldResultStaysHiddenAfterLeavingTheNextBattle) {
  SelfDrive::PressesPlay() = false;
  ASSERT_TRUE(run.Until([&] { return machine.Server.Player().IsSignedIn(); }));
  // A length of one second brings the first result quickly. It has to exist before the second
  // battle, or there would be nothing old to show by mistake.
  machine.Server.Player().EnterBattle({.VehicleCount = 2, .Length = 1});
  ASSERT_TRUE(run.Until([] { return test::GameRun::Shown("Result/BestPlayer") != nullptr; }));
  run.Click("Bar/Home");
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(UntilDriving());
  SelfDrive::PressesPlay() = false;
  Tap(KeyCode::Escape);
  run.Click("Buttons/Leave");
  ASSERT_TRUE(run.Until([] { return test::GameRun::Shown("Bar/Home") != nullptr; }));
  // A result that opened late would cover the home screen within this second.
  run.Run(1);
  EXPECT_TRUE(test::GameRun::Shown("Home/Play"));
}
