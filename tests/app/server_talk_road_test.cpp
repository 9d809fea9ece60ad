/*
 * Lets the practice server say unusual things to a running client and checks that the game goes
 * on. Renew takes components away and gives them back, SayAll adds ones that an entity does not
 * have, and further tests send results with unknown ids, endless delays, a vehicle in two parts
 * and events without a target. GoesOn is the common measure: the connection stands and no error is
 * shown. The helpers report through fatal assertions, so their callers wrap them in
 * ASSERT_NO_FATAL_FAILURE to stop as well.
 */
#include "app/battle_run.h"
#include "app/scenes/error_reporter.h"
#include "battle/hud/score/objective_threshold.h"
#include "framework/system.h"
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/daily/daily_entries.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/item_reward_panel.h"
#include "practice/practice_player.h"
#include "support/expected_errors.h"
#include "support/server_talk.h"

using namespace game;
using test::GameRun;

namespace {

bool GoesOn() { return GameRun::IsConnected() && !ErrorReporter::Shown(); }

/// Waits until the home screen shows the user's data.
void EnterMenu(GameRun& run) {
  // Throws instead of asserting, because a fatal assertion would leave only this function and the
  // test would go on without a menu. GoogleTest reports the exception as a failure of the test.
  if (!run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }))
    throw InvalidOperationError("the home screen did not appear in time");
  run.Run(1);
}

/// Components that are allowed on one entity only, need an object, or log an error for unknown ids. The practice server
/// removes what has CompanionSettings as soon as an enemy hits it.
const std::set<std::string_view> Misplaced{"BattleComponent",       "BattleInfoComponent",      "CurrentUserComponent",
                                           "SessionComponent",      "LobbyComponent",           "LocalPlayerComponent",
                                           "DriveInputComponent",   "SceneRequestComponent",    "PreparedComponent",
                                           "SpawnRequestComponent", "ComponentLinkComponent",   "StoreLevelComponent",
                                           "AssetRequestComponent", "CountdownSourceComponent", "CompanionSettings"};

/// The practice server changes these components at any time, so they cannot be removed for a moment.
const std::set<std::string_view> ServersOwn{"ListIndexComponent", "ListMemberMarker"};

/// Removes each component of an entity and adds it again, first immediately and then two frames later.
void Renew(GameRun& run, ServerClient& server, ServerEntity& entity) {
  const EntityPointer held = entity.Share();  // the server can remove the entity meanwhile
  for (const ComponentPointer& component : entity.Components()) {
    const ClassInfo& type = ClassOf(*component);
    if (type.Name == "CurrentUserComponent" || type.Name == "SessionComponent") continue;  // signs out
    if (ServersOwn.contains(type.Name)) continue;
    SCOPED_TRACE(FormatText("{0} of {1}", type.Name, entity));
    // With 0 the removal and the return follow each other without a frame between them; with 2 the
    // client has to live without the component for a while.
    for (int frames : {0, 2}) {
      server.Remove(entity, type);
      for (int i = 0; i < frames; ++i) run.Frame();
      // The id may be gone or belong to a new entity by now, and then there is nothing left to
      // renew. Comparing addresses is reliable because held keeps the old entity alive, so its
      // address cannot be used again.
      if (server.Find(entity.Id()) != &entity) return;
      server.Add(entity, component);
      for (int i = 0; i < 2; ++i) run.Frame();
    }
    ASSERT_TRUE(GoesOn());
  }
}

/// Adds every other component that can be shared to an entity, and removes it again.
void SayAll(GameRun& run, ServerClient& server, ServerEntity& entity) {
  // Asks the client's entity, not the server's, so components that the client added by itself are
  // skipped too.
  const IEntity& own = EntityLookup::GetEntityById(entity.Id());
  for (const ClassInfo* type : test::ServerTalk::Classes<IComponent>(Misplaced)) {
    if (own.HasComponent(*type)) continue;
    SCOPED_TRACE(FormatText("{0} on {1}", type->Name, entity));
    // Each component comes once filled with zero and once with a large number, both times with 404
    // as the id, which a test below calls nobody.
    for (float number : {0, 1000}) {
      server.Add(entity, test::ServerTalk{number, 404}.Make<IComponent>(*type));
      run.Frame();
      run.Frame();
      // The server may have taken the component away itself during the two frames.
      if (entity.HasComponent(*type)) server.Remove(entity, *type);
    }
    ASSERT_TRUE(GoesOn());
  }
}

}  // namespace

TEST(ServerTalkRoad, BattleSurvivesAnyComponentFromTheServer) {
  test::PracticeMachine machine;
  GameRun run{machine};
  // The ids of a battle are counted from a common start. If the vehicle had id 5201, first would
  // be 5000, the player 5101 and the weapon 5301.
  const EntityId vehicle = test::EnterBattle(run).Id(), first = vehicle - 201;
  run.Run(1);
  ServerClient& server = machine.Server.Player().Client;
  for (EntityId number : {1, 2, 11, 21, 30, 101, 201, 202, 301, 302}) {
    ASSERT_NO_FATAL_FAILURE(Renew(run, server, server.Get(first + number)));
  }
  for (EntityId number : {101, 201, 301}) {  // the player, the player's vehicle and weapon
    ASSERT_NO_FATAL_FAILURE(SayAll(run, server, server.Get(first + number)));
  }
}

TEST(ServerTalkRoad, MenuSurvivesAnyComponentFromTheServer) {
  test::PracticeMachine machine;
  GameRun run{machine};
  EnterMenu(run);
  ServerClient& server = machine.Server.Player().Client;
  for (EntityId id = 2; id < 1000; ++id) {
    if (ServerEntity* entity = server.Find(id)) {
      ASSERT_NO_FATAL_FAILURE(Renew(run, server, *entity));
    }
  }
  for (EntityId id : {10, 100}) ASSERT_NO_FATAL_FAILURE(SayAll(run, server, server.Get(id)));  // the user and a hull
}

TEST(ServerTalkRoad, ResultWithUnknownIdsIsShown) {
  constexpr EntityId hull = 100, weapon = 103, hullPaint = 105, weaponPaint = 107, map = 600, nobody = 404;
  struct Vehicle {
    EntityId Hull, Weapon, HullPaint, WeaponPaint;
    std::int32_t Level = 1;
  };
  test::PracticeMachine machine;
  GameRun run{machine};
  EnterMenu(run);
  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& user = machine.Server.Player().User();
  // Shows one result from beginning to end. It is removed again because the next case adds the
  // same component to the same user, and the removal itself must not cause an error either.
  auto show = [&](const std::shared_ptr<ResultComponent>& result) {
    server.Add(user, result);
    run.Run(2);
    ASSERT_TRUE(GoesOn());
    run.Click("Row/Table");
    run.Run(0.5f);
    ASSERT_TRUE(GoesOn());
    server.Remove<ResultComponent>(user);
    run.Run(0.2f);
    ASSERT_TRUE(GoesOn());
  };
  // Besides the unknown id and the extreme levels, the cases put existing ids in the wrong place.
  // The third has a proper hull and weapon, but names weapon 103 as the hull's paint and hull 100
  // as the weapon's.
  for (const Vehicle& named : {Vehicle{hull, hull, hullPaint, weaponPaint},
                               {weapon, weapon, hullPaint, weaponPaint},
                               {hull, weapon, weapon, hull},
                               {hullPaint, weaponPaint, hull, weapon},
                               {nobody, nobody, nobody, nobody},
                               {map, map, map, map},
                               {hull, weapon, hullPaint, weaponPaint, INT32_MIN},
                               {hull, weapon, hullPaint, weaponPaint, 1000}}) {
    SCOPED_TRACE(FormatText("hull {0}, weapon {1}, level {2}", named.Hull, named.Weapon, named.Level));
    auto result = std::make_shared<ResultComponent>();
    result->Tables.ListC = {{.RecordId = user.Id(),
                             .ItemIdA = named.HullPaint,
                             .ItemIdB = named.WeaponPaint,
                             .ItemIdC = named.Hull,
                             .ItemIdD = named.Weapon,
                             .Level = named.Level}};
    result->Tables.Personal.Hull.Level = result->Tables.Personal.Weapon.Level = named.Level;
    ASSERT_NO_FATAL_FAILURE(show(result));
  }
  // The first number is the smallest 32-bit integer, which a float holds exactly, so it stays in
  // range when a field of that type takes it.
  for (float number : {-2147483648.0f, 1000.0f}) {
    SCOPED_TRACE(number);
    ASSERT_NO_FATAL_FAILURE(show(test::ServerTalk{number, nobody}.Make<ResultComponent>(ClassOf<ResultComponent>())));
  }
}

TEST(ServerTalkRoad, InfiniteOrNanDelayIsIgnored) {
  test::PracticeMachine machine;
  GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& served = server.Get(vehicle.Id());
  // Two delays, each logged on both sides, make four errors.
  test::ExpectErrors(4);  // client and server both log such numbers
  for (float delay : {NAN, INFINITY}) {
    auto counter = std::make_shared<ObjectiveCounterComponent>();
    counter->Delay = delay;
    server.Add(served, counter);
    server.Add(served, std::make_shared<ObjectiveThresholdComponent>());
    server.Send(std::make_shared<ObjectiveCountedEvent>(), {&served});
    run.Run(0.1f);
    ASSERT_TRUE(GoesOn());
    // Ignoring the delay means that the objective counts as reached without it. The marker is then
    // removed, so that the second delay has to bring it about anew.
    EXPECT_TRUE(vehicle.HasComponentOf<ObjectiveReachedMarker>());
    vehicle.RemoveComponentIfPresent<ObjectiveReachedMarker>();
    server.Remove<ObjectiveCounterComponent>(served);
    server.Remove<ObjectiveThresholdComponent>(served);
  }
}

TEST(ServerTalkRoad, VehicleComponentsCanArriveInTwoParts) {
  test::PracticeMachine machine;
  GameRun run{machine};
  // The id after the own vehicle's belongs to another vehicle, so the player's own one stays
  // whole.
  const EntityId id = test::EnterBattle(run).Id() + 1;
  run.Run(1);
  ServerClient& server = machine.Server.Player().Client;
  std::vector<ComponentPointer> first = server.Get(id).Components(), rest;
  // Sorts while erasing: a late component is saved in rest before erase_if drops it from first.
  // The predicate runs once for each element, so nothing is saved twice.
  std::erase_if(first, [&](const ComponentPointer& component) {
    const std::string_view name = ClassOf(*component).Name;
    const bool isLate = name == "VehicleGroupComponent" || name == "ChassisConfigComponent";
    if (isLate) rest.push_back(component);
    return isLate;
  });
  // The vehicle has to be gone from the client before it returns under the same id with some
  // components missing.
  server.Unshare(id);
  run.Run(0.1f);
  ServerEntity& vehicle = server.Share(id, first, "vehicle");
  run.Run(0.5f);  // until the incomplete vehicle was handled
  for (const ComponentPointer& component : rest) server.Add(vehicle, component);
  run.Run(0.5f);
  EXPECT_TRUE(GoesOn());
}

TEST(ServerTalkRoad, ChoiceWithoutATargetIsIgnored) {
  test::PracticeMachine machine;
  GameRun run{machine};
  EnterMenu(run);
  const std::shared_ptr<EcsEvent> choices[] = {
      std::make_shared<PrizeChosenEvent>(), std::make_shared<RewardTakenEvent>(),
      std::make_shared<TimedEntryChoiceEvent>(), std::make_shared<EntryViewRequestEvent>()};
  // The events are handed straight to the server's handler, so an exception would arrive here.
  // EXPECT lets the remaining choices be tried after a failure.
  for (const auto& choice : choices) EXPECT_NO_THROW(machine.Server.Player().Client.OnEvent(*choice, {}));
}
