// Tests battles of the practice server without a game: the tests send what the client would send.

#include <gtest/gtest.h>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_rows.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/battle_progress.h"
#include "battle/world/spawn_area.h"
#include "framework/make.h"
#include "fx/particles/particle_copies.h"
#include "fx/vehicle_model/carried_part.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/part_effects.h"
#include "fx/vehicle_model/world/revealed_vehicles.h"
#include "menus/account/account_page.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"
#include "model/vehicle/slot_state.h"
#include "model/vehicle/slot_use.h"
#include "net/clock/server_clock.h"
#include "net/connection/net_socket.h"
#include "people.h"
#include "platform/runtime/runtime.h"
#include "practice/battle/practice_effects.h"
#include "practice/battle/practice_modules.h"
#include "practice/practice_items.h"
#include "practice/practice_player.h"
#include "practice/practice_rules.h"
#include "render/decals/impact_mark.h"

namespace game {
namespace {

// Client and server share one clock in these tests, so the offset stays 0 and attempts to change
// it are ignored.
struct ServersOwnClock : IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

class ServerBattle : public testing::Test {
 protected:
  // A real connection on the own machine is made once, because a player needs a client of the
  // server. After that the tests call the client directly, and no message has to travel.
  ServerBattle() {
    ServiceRegistry::Instance().Register<IServerClock>(std::make_shared<ServersOwnClock>());
    server.OnConnect = [this](ServerClient& client) { player = std::make_unique<PracticePlayer>(client, 0); };
    line.Connect("127.0.0.1", server.Port(), [] {});
    // One thread plays both sides, so they are polled in turn until the server has seen the
    // connection. With a pause of one millisecond in each round, this gives up after about two
    // seconds.
    for (int i = 0; i < 2000 && !player; ++i) {
      line.Poll();
      server.Poll();
      usleep(1000);
    }
    player->SignIn("player");
  }
  ~ServerBattle() override {
    // The player uses a client that belongs to the server, so it goes first.
    player.reset();
    ResetPerRun();
  }

  void Run(double seconds) {
    constexpr double step = 0.05;
    // Time passes in steps of 0.05 seconds. The loop ends when less than half a step is left, so
    // rounding errors neither add a step nor lose one: 0.1 gives 2 steps and 5.1 gives 102.
    for (; seconds > step / 2; seconds -= step) player->Advance(now += step);
  }
  /// Starts a battle, and waits until the vehicles can drive.
  void Enter(const PracticeRules& rules) {
    player->EnterBattle(rules);
    Say(BattleReadyEvent(), Get(1001));
    // The countdown takes 5 seconds, and the extra tenth makes sure that it is over.
    Run(5.1);
  }
  ServerEntity& Get(EntityId id) const { return player->Client.Get(id); }
  // With two vehicles in the battle the numbers are 1 and 4, and with four they are 1, 2, 4 and 5,
  // as the second side begins at 4.
  ServerEntity& Vehicle(int number) const { return Get(1200 + number); }
  template <class E>
  void Say(E event, ServerEntity& to) {
    player->Client.OnEvent(event, {to.Share()});
  }
  void Drive(int number, const Vector3& place, const Vector3& velocity = {}) {
    MovementSendEvent movement;
    // The vehicle is not driven but simply reported at the place, as a game would report it, so a
    // test can cross the map in one call.
    movement.Packet.State = MovementState{.Position = place, .Velocity = velocity};
    Say(movement, Vehicle(number));
  }
  Vector3 SpawnOf(int number) const { return Vehicle(number).GetComponentOf<SpawnMovementComponent>().State.Position; }
  // A wreck loses this component and gets it again when it returns, so it tells whether the
  // vehicle can drive.
  bool IsAlive(int number) const { return Vehicle(number).HasComponentOf<ControlEnabledComponent>(); }

  Runtime runtime;
  GameServer server;
  TcpSocket line;
  std::unique_ptr<PracticePlayer> player;
  double now = 0;
};

TEST_F(ServerBattle, MovementFromBeforeTheReturnIsIgnored) {
  Enter({.VehicleCount = 2, .DestroysAtBorder = true});
  const Vector3 border(97, 1, 0);
  // After a return, the server waits until a movement comes from the new place and ignores those
  // from elsewhere. The first message at the border therefore does nothing at the end of this
  // test. The second one counts, because a movement from the start place came before it.
  Drive(1, SpawnOf(1));
  Drive(1, border);
  ASSERT_FALSE(IsAlive(1));
  Run(5.1);
  ASSERT_TRUE(IsAlive(1));
  Drive(1, border);  // sent before the client knew the new place
  EXPECT_TRUE(IsAlive(1));
  Drive(1, SpawnOf(1));
  Drive(1, border);
  EXPECT_FALSE(IsAlive(1)) << "the vehicle has driven to the border again";
}

TEST_F(ServerBattle, VehicleStaysWhenAllPlacesAreBlocked) {
  Enter({.VehicleCount = 2});
  ComponentAddCommand blocked;
  blocked.Entity = Vehicle(1).Share();
  blocked.Component = Make<SpawnAreaBlocked>();
  int jumps = 0;
  for (int tries = 0; tries < 30; ++tries) {
    const Vector3 before = SpawnOf(1);
    player->Client.OnCommand(blocked);
    // A change of place counts as 1. Of the 30 reports, 10 move the vehicle and the other 20
    // change nothing.
    jumps += SpawnOf(1) != before;
  }
  EXPECT_EQ(jumps, 10) << "the vehicle tries each place once, and then stays";
}

TEST_F(ServerBattle, BotsBecomeSolidWhenTheirPlaceIsFree) {
  Enter({.VehicleCount = 2, .DestroysAtBorder = true});
  const auto isGhost = [this] { return Vehicle(4).HasComponentOf<GhostComponent>(); };
  EXPECT_FALSE(isGhost());
  // The bot has to be destroyed once, because it is solid at the start and becomes a ghost by
  // returning.
  Drive(4, SpawnOf(4));
  Drive(4, {97, 1, 0});
  Run(5.1);
  ASSERT_TRUE(IsAlive(4));
  // Vehicle 1 is made solid by hand, so that a solid vehicle stands in the place of the bot.
  Vehicle(1).RemoveComponent(ClassOf<GhostComponent>());
  Drive(1, SpawnOf(1));
  Drive(1, SpawnOf(4));
  Run(3);
  EXPECT_TRUE(isGhost()) << "another vehicle is in the same place";
  // Ten metres away the place is free, and within a second the bot is solid.
  Drive(1, SpawnOf(4) + Vector3(10, 0, 0));
  Run(1);
  EXPECT_FALSE(isGhost());
}

TEST_F(ServerBattle, ServerAsksVehiclesNextToEachOtherForMoreMessages) {
  Enter({.VehicleCount = 2});
  // Both vehicles report their places ten times in one second, and the result is how often the
  // server has raised the revision of vehicle 1 in that time. It rises when another vehicle is
  // near and this one moves: 5 apart at speed 8 it does, but not 30 apart, and not at speed 0.
  const auto questions = [&](const Vector3& ofOther, float speed) {
    const auto revision = [this] { return Vehicle(1).GetComponentOf<MovementRevisionComponent>().Revision; };
    const int before = revision();
    for (int i = 0; i < 10; ++i) {
      Drive(1, {0, 1, 0}, {0, 0, speed});
      Drive(4, ofOther);
      Run(0.1);
    }
    return revision() - before;
  };
  Drive(1, SpawnOf(1));
  Drive(4, SpawnOf(4));
  EXPECT_EQ(questions({30, 1, 0}, 8), 0) << "no other vehicle is near";
  EXPECT_EQ(questions({5, 1, 0}, 0), 0) << "the vehicles stand still";
  EXPECT_NEAR(questions({5, 1, 0}, 8), 5, 1) << "five questions per second";
}

TEST_F(ServerBattle, ModulesAndRepairKitsAreNotUsedUpWithoutEffect) {
  // Enter is not used here, since it would run the countdown in which the first attempt has to
  // happen.
  player->EnterBattle({.VehicleCount = 2});
  Say(BattleReadyEvent(), Get(1001));
  ServerEntity& kit = Get(1021);
  const auto count = [&] { return kit.GetComponentOf<SlotStockComponent>().Count; };
  const int all = count();
  const auto hurtAndUse = [&] {
    Vehicle(1).GetComponentOf<HealthComponent>().Value = 100;
    // The block is taken away by hand, so that the request itself is put to the test and not the
    // block from before.
    if (kit.HasComponentOf<SlotBlockedComponent>()) kit.RemoveComponent(ClassOf<SlotBlockedComponent>());
    Say(SlotUseRequest(), kit);
  };
  hurtAndUse();
  EXPECT_EQ(count(), all) << "repair kits cannot be used during the countdown";
  Run(5.1);
  hurtAndUse();
  EXPECT_EQ(count(), all - 1);
  // The rule that destroys at the border is off in this battle, so the vehicle is sent beyond the
  // map instead.
  Drive(1, {0, 1, 110});  // outside the map
  Run(1.1);
  ASSERT_FALSE(IsAlive(1));
  EXPECT_TRUE(kit.HasComponentOf<SlotBlockedComponent>()) << "a wreck cannot be repaired";
}

TEST_F(ServerBattle, EachActiveModuleHasAnEffect) {
  ServerClient& client = player->Client;
  // The battle is built directly and not through the player, so that its topics can be called. Its
  // time is moved with Advance, which takes the time since the start and not a step.
  PracticeBattle battle({client, 0, PracticeStock::Of(*player).Vehicle(false)}, 0, 5000, 0, {.VehicleCount = 2});
  battle.OnEvent(client, *Make<BattleReadyEvent>(), {});
  battle.Advance(5.1);
  PracticeModules& modules = battle.Topic<PracticeModules>();
  PracticeFighter& person = *battle.FighterOf(client);
  for (const PracticeItem& item : PracticeItem::All()) {
    // Use throws for a module that has no effect, as the passive one below shows. An active module
    // that was added without one would therefore fail here by name.
    if (item.IsActive()) EXPECT_NO_THROW(modules.Use(person, {item.Id})) << item.Name;
  }
  EXPECT_THROW(modules.Use(person, {PracticeItem::Plate}), InvalidOperationError) << "a passive module";
}

TEST_F(ServerBattle, VehiclesShowTheirEffectsUntilTheLastOneEnds) {
  ServerClient& client = player->Client;
  PracticeBattle battle({client, 0, PracticeStock::Of(*player).Vehicle(false)}, 0, 5000, 0, {.VehicleCount = 2});
  battle.OnEvent(client, *Make<BattleReadyEvent>(), {});
  battle.Advance(5.1);
  PracticeFighter& person = *battle.FighterOf(client);
  // The ids of this battle start at 5000, so vehicle 4 has the id 5204 instead of 1204.
  const ServerEntity &vehicle = person.VehicleEntity(), &bot = battle.Stage.Get(5204);
  PracticeModules& modules = battle.Topic<PracticeModules>();

  modules.Use(person, {PracticeItem::RapidFire});
  battle.Advance(8);
  // The effect starts at 5.1 and again at 8. It is over by 12.1, so it lasts at most 4.1 seconds,
  // and the first one must have ended by 9.2. At 10 it is the second use alone that keeps the
  // component, which the end of the first must not remove.
  modules.Use(person, {PracticeItem::RapidFire});
  battle.Advance(10);
  EXPECT_TRUE(vehicle.HasComponentOf<TurretEffectOn>());
  battle.Advance(12.1);
  EXPECT_FALSE(vehicle.HasComponentOf<TurretEffectOn>());

  battle.Burn(person, 1);
  battle.Topic<PracticeEffects>().Heat(person);
  EXPECT_TRUE(vehicle.HasComponentOf<ClockedParticleCopy>() && vehicle.HasComponentOf<FanOutInput>());
  battle.Advance(15.2);
  EXPECT_FALSE(vehicle.HasComponentOf<ClockedParticleCopy>());
  // The fire is over, but the input stays for a while with the value 0, so that the games can
  // still show the change. It is gone in the last check.
  EXPECT_EQ(vehicle.GetComponentOf<FanOutInput>().Value, 0) << "the games need time to show that the vehicle is cold";

  const auto isHunted = [&] { return bot.GetComponentOf<BotCombat>().Engaged; };
  EXPECT_TRUE(isHunted());
  modules.Use(person, {PracticeItem::Camouflage});
  // About a second after its use the camouflage is complete, and the bot gives up the hunt. By
  // 23.3 it has ended, and the bot hunts again.
  battle.Advance(16.3);
  EXPECT_EQ(vehicle.GetComponentOf<FadeOutProgress>().Amount, 1);
  EXPECT_FALSE(isHunted());
  battle.Advance(23.3);
  EXPECT_FALSE(vehicle.HasComponentOf<FadeOutProgress>() || vehicle.HasComponentOf<FanOutInput>());
  EXPECT_TRUE(isHunted());
}

TEST_F(ServerBattle, FrostLeavesVehiclesAtTheStart) {
  player->EnterBattle({.VehicleCount = 2, .Mode = BattleModeKind::FreeForAll});
  Say(BattleReadyEvent(), Get(1001));
  // This is checked before any time has run, while the countdown holds the vehicles.
  EXPECT_TRUE(Vehicle(1).HasComponentOf<MaterialEffectOn>());
  Run(5.1);
  EXPECT_FALSE(Vehicle(1).HasComponentOf<MaterialEffectOn>());
}

TEST_F(ServerBattle, LastTwoPlayersAreRevealed) {
  Enter({.VehicleCount = 4, .DestroysAtBorder = true, .Mode = BattleModeKind::LastStanding});
  for (int lost : {2, 4}) {
    // The check comes before the loss. In the second round three vehicles are left, and nobody is
    // revealed yet. After that round only 1 and 5 remain.
    EXPECT_FALSE(Vehicle(1).HasComponentOf<RevealedMarker>());
    Drive(lost, SpawnOf(lost));
    Drive(lost, {97, 1, 0});
  }
  EXPECT_TRUE(Vehicle(1).HasComponentOf<RevealedMarker>() && Vehicle(5).HasComponentOf<RevealedMarker>());
  Drive(5, SpawnOf(5));
  Drive(5, {97, 1, 0});
  EXPECT_FALSE(Vehicle(1).HasComponentOf<RevealedMarker>()) << "the battle is decided";
}

TEST_F(ServerBattle, FlagIsInTheGroupOfItsCarrier) {
  Enter({.VehicleCount = 2, .DestroysAtBorder = true, .Mode = BattleModeKind::Flags});
  const EntityId theirs = 1012;
  // The flag is searched for at each call, because its entity changes: when the flag goes home, a
  // new one takes its place and the old id is gone.
  const auto cloth = [&]() -> ServerEntity* {  // the visible flag
    for (EntityId id = 1500; id < 1600; ++id) {
      ServerEntity* object = player->Client.Find(id);
      // Replaced flags can still be there as destroyed objects, so these are passed over.
      if (object && object->HasComponentOf<CarriedPartModel>() && !object->HasComponentOf<DestroyedComponent>() &&
          object->GetComponentOf<TeamGroupComponent>().Key == theirs)
        return object;
    }
    return nullptr;
  };
  const auto placeOf = [](const ServerEntity& flag) { return flag.GetComponentOf<DropPointComponent>().Position; };
  const EntityId first = cloth()->Id();
  const Vector3 home = placeOf(*cloth());
  Drive(1, SpawnOf(1));
  // Driving to the place of the enemy flag takes it, and the flag joins the group of the vehicle.
  // When the carrier is destroyed, the flag leaves the group and lies away from its home.
  Drive(1, home);
  Run(0.3);
  EXPECT_EQ(cloth()->GetComponentOf<VehicleGroupComponent>().Key, Vehicle(1).Id());
  Drive(1, {20, 1, 20});
  Run(0.3);
  Drive(1, {97, 1, 0});
  EXPECT_FALSE(cloth()->HasComponentOf<VehicleGroupComponent>());
  EXPECT_NE(placeOf(*cloth()), home);
  Run(22);  // nobody fetches the flag
  EXPECT_FALSE(player->Client.Find(first));
  ASSERT_TRUE(cloth());
  EXPECT_EQ(placeOf(*cloth()), home);
}

TEST_F(ServerBattle, ModuleWorksAgainDuringItsEffectAfterASupplyCrate) {
  PracticeStock& stock = PracticeStock::Of(*player);
  stock.Give(PracticeItem::RapidFire, 1);
  // The module and its marker must be in the stock before the battle begins, since slot 1022 of
  // the battle is expected to hold it.
  player->Client.Add(*stock.Owned(PracticeItem::RapidFire), Make<FlaggedMarker>());
  Enter({.VehicleCount = 2});
  ServerEntity& slot = Get(1022);
  const auto pause = [this] { return Get(1301).GetComponentOf<ShotCooldownSettings>().Seconds; };
  const float usual = pause();
  // With the countdown this is 52.1 seconds after the start, just before the crate lands.
  Run(47);
  Drive(1, {20, 1, 20});  // the first crate lands here a second later
  Say(SlotUseRequest(), slot);
  // In these two seconds the vehicle gets the crate, and the slot can be used again while the
  // first effect is still on.
  Run(2);
  ASSERT_TRUE(slot.HasComponentOf<SlotUsableComponent>());
  Say(SlotUseRequest(), slot);
  // Five seconds have passed since the first use and three since the second. The effect lasts less
  // than 4.5 seconds, so the first one has ended, and its end must not stop the second.
  Run(3);
  EXPECT_TRUE(slot.HasComponentOf<SlotEffectComponent>()) << "the second effect lasts until its own end";
  EXPECT_LT(pause(), usual);
  Run(1.5);
  EXPECT_FALSE(slot.HasComponentOf<SlotEffectComponent>());
  // The pause must be exactly the old one: two uses that overlap may not leave a shortened pause
  // behind.
  EXPECT_EQ(pause(), usual);
}

TEST_F(ServerBattle, EachModeHasIdsForFortyVehicles) {
  EntityId battle = 1001;
  for (const BattleModeKind mode : AllOf<BattleModeKind>()) {
    player->EnterBattle({.VehicleCount = 40, .Mode = mode});
    Say(BattleReadyEvent(), Get(battle));
    Run(5.1);
    // For battle 1001 this is 1240, the last of forty vehicles.
    EXPECT_TRUE(Get(battle + 239).HasComponentOf<ControlEnabledComponent>()) << static_cast<int>(mode);
    Say(DialogConfirmedEvent(), Get(battle));  // the player leaves
    Run(0.1);
    // The ids grow with each battle, so the next one is found 2000 higher.
    battle += 2000;  // the lobby after it has ids, too
  }
}

TEST_F(ServerBattle, ObjectsOfALongBattleGetFreeIds) {
  Enter({.VehicleCount = 2, .Length = 3600});
  const ServerEntity* barrel = &Get(1500);
  for (int minute = 0; minute < 55; ++minute) {  // long enough for more objects than there are ids
    // One jump for each minute replaces the 1200 small steps that Run would take. After 55
    // minutes, or 3300 seconds, the battle of 3600 seconds is still on.
    player->Advance(now += 60);
    server.Poll();
  }
  // Comparing addresses shows that it is still the same entity. An object that was given a used id
  // would have replaced it.
  EXPECT_EQ(&Get(1500), barrel);
}

TEST_F(ServerBattle, ExplodedBarrelStaysUntilOtherGamesShowTheExplosion) {
  Enter({.VehicleCount = 2});
  ServerEntity& barrel = Get(1501);  // the first object after the chat
  SplashResultEvent explosion;
  explosion.SplashHits = {{.Entity = Vehicle(1).Share()}};
  const auto health = [this] { return Vehicle(1).GetComponentOf<HealthComponent>().Value; };
  const float full = health();
  Say(explosion, barrel);
  const float hurt = health();
  EXPECT_LT(hurt, full);
  EXPECT_FALSE(barrel.HasComponentOf<DestroyedComponent>());
  Run(0.2);
  // The second report comes while the barrel is still there, so the server has to remember that it
  // has exploded and must not hurt anyone again.
  Say(explosion, barrel);  // another game shows the explosion, too
  EXPECT_EQ(health(), hurt);
  Run(0.2);
  EXPECT_TRUE(barrel.HasComponentOf<DestroyedComponent>());
}

using test::Person;

/// Several people in one battle. The first one is player 1.
class PeopleInBattle : public test::People {
 protected:
  static constexpr EntityId Battle = 1001, FirstSide = 1011, SecondSide = 1012;
  static constexpr EntityId PlayerOf(int number) { return 1100 + number; }
  // Vehicles that replace others get new numbers from 7 on. In battles with sides, 7 and 13 appear
  // on the side of Fox and 8, 10 and 12 on the other.
  static constexpr EntityId VehicleOf(int number) { return 1200 + number; }

  // A game says this when its map is loaded, and its player gets no vehicle before.
  static void Load(Person& person) { person.Say<BattleReadyEvent>({}, Battle); }
  void Enter(Person& person, const PracticeRules& rules = {}) {
    person.Player->EnterBattle(rules);
    Load(person);
    // Messages are handled without time passing, so people can join one after another while the
    // countdown stands still.
    Run(0);
  }
  /// Runs the countdown.
  void Start() { Run(5.1); }
  /// The person leaves the battle by the dialog.
  void Leave(Person& person) {
    person.Say<DialogConfirmedEvent>({}, Battle);
    Run(0);
  }
  static std::set<int> VehiclesSeenBy(const Person& person) {
    std::set<int> numbers;
    // The limit lies above the numbers that are given out here, so a replaced vehicle is found
    // under its new number.
    for (int number = 1; number < 100; ++number) {
      if (person.Sees(VehicleOf(number))) numbers.insert(number);
    }
    return numbers;
  }
  static void Shoot(Person& shooter, int number, int victim) {
    HitSnapshot hit;
    hit.Entity = shooter.Player->Client.Get(VehicleOf(victim)).Share();
    // The shot goes to the weapon of the shooter, which has the id 1300 plus the number. The
    // shooter must know the victim, whose entity comes from this client.
    shooter.Say<HitListEvent>([&](auto& shot) { shot.Hits = {hit}; }, 1300 + number);
  }
  /// Lets the shooter destroy a vehicle.
  static void Destroy(Person& shooter, int number, int victim) {
    // The loop ends as soon as the victim can no longer drive. After 100 shots it gives up, so
    // that a server that ignores hits cannot hold the test forever.
    for (int i = 0; i < 100 && shooter.Has<ControlEnabledComponent>(VehicleOf(victim)); ++i)
      Shoot(shooter, number, victim);
  }
  // The person must have a result already, and the reference is good as long as that component
  // exists.
  static const IdLookupTables& ResultOf(const Person& person) {
    return person.The<ResultComponent>(PracticePlayer::UserId).Tables;
  }
};

TEST_F(PeopleInBattle, LatecomerReplacesABotWhenTheMapIsLoaded) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Enter(fox);
  Start();
  owl.Player->EnterBattle();
  Run(0);
  EXPECT_TRUE(owl.Sees(Battle) && owl.Sees(FirstSide) && owl.Sees(SecondSide) && owl.Sees(1002));
  // Owl knows the battle, the sides and the map before the map is loaded, but no vehicles. The bot
  // with number 6 leaves its place only afterwards.
  EXPECT_EQ(VehiclesSeenBy(owl), std::set<int>());
  EXPECT_EQ(VehiclesSeenBy(fox), (std::set{1, 2, 3, 4, 5, 6})) << "the bot fights on while the map is loading";
  // Fox moves while Owl is loading. The start state that Owl gets must hold these values and not
  // those from the beginning of the battle, which the last check compares.
  fox.Say<MovementSendEvent>([](auto& sent) { sent.Packet = {.TurretAngle = 90, .MoveAxis = 1, .TurretAxis = -1}; },
                             VehicleOf(1));
  Load(owl);
  Run(0);
  EXPECT_EQ(VehiclesSeenBy(owl), (std::set{1, 2, 3, 4, 5, 8})) << "Owl is on the side without people";
  EXPECT_EQ(VehiclesSeenBy(fox), VehiclesSeenBy(owl));
  EXPECT_TRUE(fox.Has<ControlEnabledComponent>(VehicleOf(8)));
  EXPECT_EQ(fox.The<NameComponent>(PlayerOf(8)).Name, "Owl");
  const SpawnMovementComponent& ofFox = *owl.Knows<SpawnMovementComponent>(VehicleOf(1));
  EXPECT_EQ(std::tuple(ofFox.TurretAngle, ofFox.TurretAxis, ofFox.Axes.Move), std::tuple(90, -1, 1));
}

TEST_F(PeopleInBattle, LatecomerSeesTheGaugeOfTheGunFill) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  // The gun is mounted before anyone enters, as the vehicle is built from the stock.
  for (const Person* latecomer : {&owl, &elk}) {
    PracticeStock& stock = PracticeStock::Of(*latecomer->Player);
    stock.Give(PracticeStock::SeekerGun, 1);
    stock.Mount(PracticeStock::SeekerGun);
  }
  Enter(fox), Enter(owl);
  Start();
  Enter(elk);
  // Reading the events throws them away. The server must therefore send the value again later, or
  // the gauge would stay empty.
  for (Person* latecomer : {&owl, &elk}) latecomer->Heard<EcsEvent>();  // lost: the games still create the vehicles
  Run(5);
  for (Person* latecomer : {&owl, &elk}) {
    const auto values = latecomer->Heard<DrainValueEvent>();
    ASSERT_FALSE(values.empty());
    EXPECT_EQ(values.back()->Value, 1);
  }
}

TEST_F(PeopleInBattle, EachGameKnowsOnlyWhatItNeeds) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Enter(fox), Enter(owl);
  // The mark of the own player is on a different entity for each person, so the same battle looks
  // different to each game.
  EXPECT_TRUE(fox.Knows<LocalPlayerComponent>(PlayerOf(1)) && owl.Knows<LocalPlayerComponent>(PlayerOf(8)));
  EXPECT_TRUE(fox.Knows<NameComponent>(PlayerOf(8)) && !fox.Knows<LocalPlayerComponent>(PlayerOf(8)));
  EXPECT_TRUE(owl.Knows<HealthComponent>(VehicleOf(1)) && !owl.Knows<DriveInputComponent>(VehicleOf(1)));
  // The bots are driven by one game. When that person leaves, another one gets what is needed to
  // go on.
  EXPECT_TRUE(fox.Knows<BotCombat>(VehicleOf(2)) && !owl.Knows<BotCombat>(VehicleOf(2))) << "one game drives the bots";
  Leave(fox);
  EXPECT_TRUE(owl.Knows<BotCombat>(VehicleOf(2)));
}

TEST_F(PeopleInBattle, EverybodyElseIsAnEnemyInABattleWithoutSides) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Enter(fox, {.Mode = BattleModeKind::FreeForAll});
  Enter(owl, {.Mode = BattleModeKind::FreeForAll});
  elk.Player->Watch(*fox.Player);
  Load(elk);
  Run(0);
  const auto sidesFor = [](const Person& person) {
    std::string sides;
    // Players 1, 2 and 7 are Fox, a bot and Owl. Each reader sees 1 for the own player and 2 for
    // the others, so Fox reads 122 and Owl 221. Elk has no player in the battle and reads 222.
    for (const int number : {1, 2, 7}) sides += ToText(person.Knows<TeamComponent>(PlayerOf(number))->Team);
    return sides;
  };
  EXPECT_EQ(sidesFor(fox), "122");
  EXPECT_EQ(sidesFor(owl), "221");
  EXPECT_EQ(sidesFor(elk), "222");
}

TEST_F(PeopleInBattle, PlayerListShowsTheScoreByWhichItIsOrdered) {
  Person& fox = Come("Fox");
  Enter(fox, {.Mode = BattleModeKind::FreeForAll});
  Start();
  Destroy(fox, 1, 2);
  Run(1);
  EXPECT_EQ(fox.The<PointsComponent>(PlayerOf(1)).Points, 1) << "one kill";
}

TEST_F(PeopleInBattle, PointsForADestructionShowTheIconOfTheVictim) {
  Person& fox = Come("Fox");
  Enter(fox);
  Start();
  const int victim = 5;
  Destroy(fox, 1, victim);
  Run(0);
  const auto points = fox.Heard<DestructionScoreEvent>();
  // Several shots may be needed, but the points come once, with the destruction.
  ASSERT_EQ(points.size(), 1u);
  EXPECT_EQ(points[0]->Icon, fox.The<IconComponent>(PlayerOf(victim)).Number);
}

TEST_F(PeopleInBattle, EverybodySeesTheMarkOfAPlayer) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Enter(fox), Enter(owl);
  constexpr EntityId markOfFox = 1030;
  ComponentAddCommand placed;
  ServerEntity& mark = fox.Player->Client.Get(markOfFox);
  placed.Entity = mark.Share();
  placed.Component = Make<ImpactMarkPlacement>();
  // The component is put on the server's entity first and then reported by the command, so that
  // the server finds it when it passes it on.
  mark.AddComponent(placed.Component);
  fox.Player->Client.OnCommand(placed);
  Run(0);
  EXPECT_TRUE(owl.Knows<ImpactMarkPlacement>(markOfFox));
  Person& elk = Come("Elk");
  Enter(elk);
  // Elk was not there when the mark was placed, so it must be part of what a new player is told.
  EXPECT_TRUE(elk.Knows<ImpactMarkPlacement>(markOfFox)) << "Elk joins later";
}

TEST_F(PeopleInBattle, BotTakesOverFromAPlayerWhoLeavesOrIsLost) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Enter(fox), Enter(owl);
  Start();
  Leave(owl);
  // Owl had taken the place of bot 6 as number 8. The bot that follows is 10, Owl returns as 12,
  // and the bot for Fox is 13. No number is used twice, so a game cannot mistake a new vehicle for
  // an old one.
  EXPECT_EQ(VehiclesSeenBy(fox), (std::set{1, 2, 3, 4, 5, 10}));
  EXPECT_FALSE(owl.Sees(Battle));
  EXPECT_FALSE(owl.Player->IsInBattle());
  Enter(owl);
  EXPECT_EQ(VehiclesSeenBy(fox), (std::set{1, 2, 3, 4, 5, 12}));
  fox.Player->SignOut();
  Run(0);
  EXPECT_EQ(VehiclesSeenBy(owl), (std::set{2, 3, 4, 5, 12, 13}));
}

TEST_F(PeopleInBattle, PlayersCanLeaveAtAnyTime) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  const PracticeRules rules{.Length = 50};  // shorter than the time until idle players have to leave
  fox.Player->EnterBattle(rules), owl.Player->EnterBattle(rules);
  // Both are still loading, so the battle has no vehicles yet when its first player leaves. It
  // must still begin for Owl.
  fox.Player->SignOut();  // while both load the map
  Load(owl);
  Run(0);
  EXPECT_EQ(VehiclesSeenBy(owl).size(), 6u);
  Person& elk = Come("Elk");
  Enter(elk, rules);
  Leave(elk);  // in the countdown
  Start();
  // People come and go, but the number of vehicles stays at six, because each one who leaves is
  // replaced.
  EXPECT_EQ(VehiclesSeenBy(owl).size(), 6u);
  elk.Player->EnterBattle(rules);
  elk.Player->SignOut();  // while the map is loading
  // Cat joins while the place of Elk was just given up, so this place must be free again.
  Enter(Come("Cat"), rules);
  Run(rules.Length);
  EXPECT_TRUE(owl.Has<OutcomeRecord>(Battle));
  Leave(owl);
  EXPECT_TRUE(owl.Has<ResultComponent>(PracticePlayer::UserId)) << "the outcome was decided";
}

TEST_F(PeopleInBattle, EachPlayerGetsTheResultOfTheOwnSide) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  const PracticeRules rules{.Length = 50};  // shorter than the time until idle players have to leave
  Enter(fox, rules), Enter(owl, rules);
  Start();
  Destroy(fox, 1, 8);
  Run(rules.Length);
  Run(PracticeBattle::TimeToLook);
  EXPECT_EQ(ResultOf(fox).Personal.Outcome, 0) << "victory";
  EXPECT_EQ(ResultOf(owl).Personal.Outcome, 1) << "defeat";
  // ScoreB is the own side of the reader, so the same battle reads 1 to 0 for Fox and 0 to 1 for
  // Owl.
  EXPECT_EQ(std::pair(ResultOf(fox).ScoreB, ResultOf(fox).ScoreA), std::pair(1, 0));
  EXPECT_EQ(std::pair(ResultOf(owl).ScoreB, ResultOf(owl).ScoreA), std::pair(0, 1));
  // Readers find themselves under the id of the user and the others under their id for others, so
  // the same person has two ids in two results.
  EXPECT_EQ(ResultOf(owl).Find(PracticePlayer::UserId).Deaths, 1);
  EXPECT_EQ(ResultOf(owl).Find(fox.Player->Account->IdForOthers()).Kills, 1);
  EXPECT_EQ(ResultOf(owl).ListA.size() + ResultOf(owl).ListB.size(), 6u) << "the replaced bot does not count";
}

TEST_F(PeopleInBattle, GamesSpeakOnlyAboutWhatTheyDrive) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Enter(fox), Enter(owl);
  const auto allows = [](Person& from, EntityId about) {
    SendEventCommand moved;
    moved.Event = std::make_shared<MovementSendEvent>();
    moved.Entities = {from.Player->Client.Get(about).Share()};
    // The command is only judged and not carried out, so nothing in the battle changes between the
    // questions.
    return from.Player->Client.Allows(moved);
  };
  EXPECT_TRUE(allows(fox, VehicleOf(1)) && allows(owl, VehicleOf(8)));
  EXPECT_TRUE(allows(fox, VehicleOf(2))) << "Fox drives the bots";
  EXPECT_FALSE(allows(fox, VehicleOf(8)) || allows(owl, VehicleOf(1)) || allows(owl, VehicleOf(2)));
  const EntityId repairKitOfFox = 1021;
  EXPECT_FALSE(allows(owl, repairKitOfFox));
}

TEST_F(PeopleInBattle, NewsAreInTheLanguageOfTheReader) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  // The language is set before the battle is entered, because the texts are sent in it from the
  // start.
  owl.Player->Session().AddComponent(Make<LanguageTagComponent>([](auto& game) { game.Language = "de"; }));
  Enter(fox, {.Mode = BattleModeKind::Flags}), Enter(owl, {.Mode = BattleModeKind::Flags});
  EXPECT_EQ(fox.The<NameTextComponent>(1002).Text, "Practice ground");
  // Both read the same entity, so its text has to be chosen for each reader when it is sent.
  EXPECT_EQ(owl.The<NameTextComponent>(1002).Text, "Übungsplatz");
}

TEST_F(PeopleInBattle, BotsHaveAnIconAndDifferentNamesThatNeedNoTranslation) {
  Person& fox = Come("Fox");
  fox.Player->Session().AddComponent(Make<LanguageTagComponent>([](auto& game) { game.Language = "de"; }));
  Enter(fox, {.VehicleCount = 40});
  std::set<std::string> names;
  for (int number = 1; number <= 40; ++number) {
    names.insert(fox.The<NameComponent>(PlayerOf(number)).Name);
    EXPECT_LE(fox.The<IconComponent>(PlayerOf(number)).Number, 20) << "the news have no more icons";
  }
  // The set drops equal names, so 40 entries mean 40 different ones. The names are used more than
  // once, and a number tells them apart, as in "Heron 2".
  EXPECT_EQ(names.size(), 40u);
  EXPECT_EQ(fox.The<NameComponent>(PlayerOf(20)).Name, "Heron 2");
}

TEST_F(PeopleInBattle, BotOfADuelFetchesTheFlagAfterAPersonHasLeft) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  const PracticeRules rules{.VehicleCount = 2, .Mode = BattleModeKind::Flags};
  Enter(fox, rules), Enter(owl, rules);
  Start();
  Leave(owl);
  Run(1);
  // The set is sorted, and the bot that replaced Owl has the highest number.
  const int bot = *VehiclesSeenBy(fox).rbegin();
  ASSERT_TRUE(fox.Has<BotDestination>(VehicleOf(bot)));
  // In a duel this bot is the only one on its side. It must go for the flag, so its goal is a
  // place and not another vehicle.
  EXPECT_FALSE(fox.The<BotDestination>(VehicleOf(bot)).FollowEntity) << bot << " follows Fox instead";
}

TEST_F(PeopleInBattle, PlayersOfARoomMeetOnTheirSides) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk"), &cat = Come("Cat");
  Enter(fox, {.Team = 2, .Room = 7});
  Enter(owl, {.Team = 2, .Room = 7});
  Enter(elk, {.Team = 1, .Room = 7});
  // Owl is 7 on the side of Fox, and Elk is 8 on the other. They take the places of bots 3 and 6,
  // so both sides still have three vehicles.
  EXPECT_EQ(VehiclesSeenBy(fox), (std::set{1, 2, 4, 5, 7, 8}));
  EXPECT_EQ(fox.The<NameComponent>(PlayerOf(7)).Name, "Owl");
  EXPECT_EQ(fox.The<TeamComponent>(PlayerOf(7)).Team, 2);
  // Cat gives no room, and the battle of a room is not open to such a player even though it still
  // has bots.
  cat.Player->EnterBattle();
  Run(0);
  EXPECT_FALSE(cat.Sees(Battle)) << "Cat is not in the room";
}

TEST_F(PeopleInBattle, PlayerFightsOnTheSideOfAFriend) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Enter(fox);
  EXPECT_TRUE(owl.Player->Follow(*fox.Player));
  Load(owl);
  Run(0);
  // Following a friend brings Owl in as number 7 in place of bot 3. A player without a friend is 8
  // on the other side, as LatecomerReplacesABotWhenTheMapIsLoaded shows.
  EXPECT_EQ(VehiclesSeenBy(fox), (std::set{1, 2, 4, 5, 6, 7}));
  EXPECT_FALSE(elk.Player->Follow(*Come("Cat").Player)) << "Cat is in no battle";
}

TEST_F(PeopleInBattle, SpectatorDoesNotBeginTheBattle) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  fox.Player->EnterBattle();
  ASSERT_TRUE(owl.Player->Watch(*fox.Player));
  Load(owl);
  Run(0);
  // The map of the spectator is loaded, but the vehicles wait for a person who fights.
  EXPECT_TRUE(VehiclesSeenBy(owl).empty()) << "Fox is still loading the map";
  Load(fox);
  Run(0);
  EXPECT_EQ(VehiclesSeenBy(owl).size(), 6u);
}

TEST_F(PeopleInBattle, PeopleCanWatchAndChat) {
  Person &fox = Come("Fox"), &owl = Come("Owl"), &elk = Come("Elk");
  Enter(fox);
  ASSERT_TRUE(owl.Player->Watch(*fox.Player));
  Load(owl);
  Run(0);
  // A spectator takes no place from a bot. The number 99 keeps the player apart from those who
  // have a vehicle.
  EXPECT_EQ(VehiclesSeenBy(fox).size(), 6u);
  EXPECT_TRUE(owl.Knows<LocalPlayerComponent>(PlayerOf(99)) && owl.Knows<HealthComponent>(VehicleOf(1)));
  EXPECT_EQ(fox.The<NameComponent>(PlayerOf(99)).Name, "Owl");
  EXPECT_TRUE(fox.Knows<ChatRelationComponent>(PlayerOf(99))) << "the chat shows Owl as neutral, not as an enemy";
  Enter(elk);
  elk.Player->Client.Change<BlockListComponent>(elk.Player->User(),
                                                [&](auto& list) { list.Ids.Add(owl.Player->Account->IdForOthers()); });
  // Earlier events are thrown away, so that the next ones can only come from the chat below.
  fox.Heard<EcsEvent>(), elk.Heard<EcsEvent>();
  owl.Say<BattleChatPostEvent>([](auto& post) { post.Text = "Well done"; }, Battle);
  Run(0);
  const auto heard = fox.Heard<BattleChatMessageEvent>();
  ASSERT_EQ(heard.size(), 1u);
  EXPECT_EQ(heard[0]->Sender, PlayerOf(99));
  EXPECT_TRUE(elk.Heard<BattleChatMessageEvent>().empty()) << "Elk has blocked Owl";
  // Eight messages at once are too many. Some do not arrive, and the last thing that Owl hears is
  // a note of the system.
  for (int i = 0; i < 8; ++i) owl.Say<BattleChatPostEvent>([](auto& post) { post.Text = "Go"; }, Battle);
  Run(0);
  EXPECT_LT(fox.Heard<BattleChatMessageEvent>().size(), 8u);
  EXPECT_TRUE(owl.Heard<BattleChatMessageEvent>().back()->IsSystem) << "the server has silenced Owl";
  Leave(owl);
  EXPECT_FALSE(fox.Sees(PlayerOf(99)));
  EXPECT_FALSE(owl.Knows<LocalPlayerComponent>(PlayerOf(99)) || owl.Knows<HealthComponent>(VehicleOf(1)));
  // Somebody who has only watched gets no result.
  EXPECT_FALSE(owl.Has<ResultComponent>(PracticePlayer::UserId));
}

TEST_F(PeopleInBattle, PlayerWatchesAndKeepsTheResultAfterLosingTheOnlyLife) {
  Person &fox = Come("Fox"), &owl = Come("Owl");
  Enter(fox, {.Mode = BattleModeKind::LastStanding}), Enter(owl, {.Mode = BattleModeKind::LastStanding});
  Start();
  // The marker is there while another person is still in the fight. It goes when Owl is destroyed
  // and only bots are left.
  EXPECT_TRUE(fox.Has<LeavingCountsMarker>(Battle));
  Destroy(fox, 1, 7);
  EXPECT_FALSE(fox.Has<LeavingCountsMarker>(Battle)) << "only bots fight against Fox";
  Run(6);
  // The question whether to leave goes to Owl, who has no life left, and not to Fox, who still
  // fights.
  EXPECT_EQ(owl.Heard<LeaveQuestionEvent>().size(), 1u);
  EXPECT_TRUE(fox.Heard<LeaveQuestionEvent>().empty());
  EXPECT_FALSE(owl.Sees(VehicleOf(7)));
  EXPECT_TRUE(owl.Sees(VehicleOf(1)));
  Leave(owl);
  EXPECT_EQ(ResultOf(owl).ListC.size(), 6u);
  // The list is in the order of the places. Owl was the first to be destroyed and so comes last,
  // at index 5 of 6.
  EXPECT_EQ(ResultOf(owl).ListC[5].RecordId, PracticePlayer::UserId);
  // Bots 2 to 5 are the last enemies. With them gone, the battle ends early and Fox has won.
  for (int bot = 2; bot <= 5; ++bot) Destroy(fox, 1, bot);
  Run(4);
  EXPECT_TRUE(fox.Has<OutcomeWinnerMarker>(PlayerOf(1)));
}

TEST_F(PeopleInBattle, BestSurvivorWinsWhenTheTimeIsUp) {
  Person& fox = Come("Fox");
  const PracticeRules rules{.Length = 50, .Mode = BattleModeKind::LastStanding};
  Enter(fox, rules);
  Start();
  // One hit is not enough to destroy, so nobody is out when the time ends. The hit alone puts Fox
  // ahead of the others.
  Shoot(fox, 1, 2);
  Run(rules.Length);
  EXPECT_TRUE(fox.Has<OutcomeWinnerMarker>(PlayerOf(1)));
  Run(PracticeBattle::TimeToLook);
  EXPECT_EQ(ResultOf(fox).Personal.Outcome, 0) << "victory";
}

TEST_F(PeopleInBattle, PlayersOfEachModeCanBeReplaced) {
  for (const BattleModeKind mode : AllOf<BattleModeKind>()) {
    SCOPED_TRACE(static_cast<int>(mode));
    // Each mode gets new people, because those of the last mode are still in their battle.
    Person &fox = Come(FormatText("Fox{0}", static_cast<int>(mode))),
           &owl = Come(FormatText("Owl{0}", static_cast<int>(mode)));
    fox.Player->EnterBattle({.Mode = mode});
    EntityId battle = 1001;
    while (!fox.Sees(battle)) battle += 1000;
    fox.Say<BattleReadyEvent>({}, battle);
    owl.Player->EnterBattle({.Mode = mode});
    ASSERT_TRUE(owl.Sees(battle));
    owl.Say<BattleReadyEvent>({}, battle);
    Start();
    const auto count = [&](const Person& person) {
      int vehicles = 0;
      // For battle 1001 these are the ids 1201 to 1300, which hold the vehicles with numbers 1 to
      // 100. The weapons begin right after them.
      for (EntityId id = battle + 200; id < battle + 300; ++id) vehicles += person.Sees(id);
      return vehicles;
    };
    EXPECT_EQ(count(fox), 6);
    EXPECT_EQ(count(owl), 6);
    fox.Player->SignOut();
    Run(10);
    EXPECT_EQ(count(owl), mode == BattleModeKind::LastStanding ? 5 : 6) << "with one life, nobody replaces a player";
  }
}

}  // namespace
}  // namespace game
