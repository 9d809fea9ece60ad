/*
 * Tests small rules of a battle one at a time: gravity, free places, countdowns, shot counting,
 * held keys, scores and triggers. A test adds settings to an entity, then sends an event or lets
 * time pass, and reads the outcome from components. Events that leave no component behind are
 * counted by TimerLogSystem, whose static counters the fixture sets back before each test. Some
 * effects must show as soon as a component is added, so no frame is run before those checks.
 */
#include <gtest/gtest.h>

#include "battle/input/action_names.h"
#include "battle/input/input_release.h"
#include "battle/input/input_service.h"
#include "battle/input/mouse_settings.h"
#include "battle/vehicle/movement.h"
#include "battle/vehicle/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "battle/world/duration_text.h"
#include "battle/world/named_values.h"
#include "battle/world/object_switches.h"
#include "battle/world/score_pass.h"
#include "battle/world/spawn_area.h"
#include "battle/world/timed_checks.h"
#include "battle/world/trigger_relay.h"
#include "framework/entities/entity_internal.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/battle/value_components.h"
#include "platform/machine/testing.h"
#include "platform/physics/physics.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

struct TimerLogSystem : EntityLookup {
  TimerLogSystem() {
    On<&TimerLogSystem::Reached>();
    On<&TimerLogSystem::Signalled>();
    On<&TimerLogSystem::Veto>();
    On<&TimerLogSystem::Entered>();
  }
  // The two nodes use DurationText and ShotCounter merely as tags. The trigger test puts one on
  // the place and the other on the visitor, so Entered is called for that pair and in that order.
  struct TriggerNode : Node {
    Has<DurationText> Text;
  };
  struct VisitorNode : Node {
    Has<ShotCounter> Counter;
  };
  void Reached(DeadlineReachedEvent&, Node&) { ++Deadlines; }
  void Signalled(DelayedSignalEvent&, Node&) { ++Signals; }
  // Answers each question with the static flag, so a test decides by setting Vetoes whether Ask
  // succeeds.
  void Veto(VetoQuery& query) { query.Vetoed = Vetoes; }
  void Entered(TriggerEnteredEvent&, TriggerNode&, VisitorNode&) { ++Visits; }
  static inline int Deadlines, Signals, Visits;
  static inline bool Vetoes;
};

class BattleRulesTest : public testing::Test {
 protected:
  BattleRulesTest() {
    TimerLogSystem::Deadlines = TimerLogSystem::Signals = TimerLogSystem::Visits = 0;
    TimerLogSystem::Vetoes = false;
  }
  IEntity& Make() { return world.Engine().CreateEntity("Thing"); }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<TimerLogSystem>(); }};
};

}  // namespace

TEST_F(BattleRulesTest, ABattleBringsItsOwnGravity) {
  // Gravity is global to the physics. If it were not put back when the battle ends, whatever runs
  // next would fall with a strength of 3.
  const Vector3 usual = Physics::Gravity();
  IEntity& battle = Make();
  battle.AddComponentOf<GravityComponent>([](auto& gravity) { gravity.Magnitude = 3; });
  EXPECT_EQ(Physics::Gravity(), Vector3(0, -3, 0));
  world.Engine().DeleteEntity(battle);
  EXPECT_EQ(Physics::Gravity(), usual);
}

TEST_F(BattleRulesTest, AVehicleAsksForAnotherPlaceWhenItsOwnIsTaken) {
  world.Ground({0, -1, 0}, {100, 2, 100});
  Make().AddComponentOf<SpawnAreaSettings>([](auto& settings) { settings.MinimumDistance = 6; });
  BattleVehicle own = world.Add({.IsOwn = true});
  EXPECT_FALSE(own.Vehicle->HasComponentOf<SpawnAreaBlocked>());
  // The other vehicle is 5 m away, less than the minimum of 6. It blocks the place although it is
  // a ghost.
  BattleVehicle other = world.Add({.Position = {0, 0, 5}, .IsGhost = true});
  // The place is judged anew when this event arrives, so it is sent once after the other vehicle
  // comes and once after it is gone.
  MovementSnappedEvent snapped;
  own.Vehicle->ScheduleEvent(snapped);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<SpawnAreaBlocked>());
  world.Engine().DeleteEntity(*other.Weapon);
  world.Engine().DeleteEntity(*other.Vehicle);
  own.Vehicle->ScheduleEvent(snapped);
  EXPECT_FALSE(own.Vehicle->HasComponentOf<SpawnAreaBlocked>());

  SpawnAreaSettings settings;
  settings.MinimumDistance = 6;
  EXPECT_TRUE(SpawnArea::IsFree({10, 3, 10}, std::vector<Vector3>{{10, 0, 16}}, settings)) << "exactly far enough";
  // Only the distance on the ground counts. It is 5.9 m here, too little, although the difference
  // in height of 3 m would make it about 6.6 m in space.
  EXPECT_FALSE(SpawnArea::IsFree({10, 3, 10}, std::vector<Vector3>{{10, 0, 15.9f}}, settings));
  // The ground ends at an X of 50, so this place is refused even with nobody near.
  EXPECT_FALSE(SpawnArea::IsFree({500, 3, 0}, {}, settings)) << "no ground";
}

TEST_F(BattleRulesTest, AWreckDoesNotAskForAnotherPlace) {
  struct Server : IComponentListener {
    void OnComponentAdded(IEntity&, IComponent& added) override {
      // The cast gives null for components of other classes, and once the flag is set, later ones
      // do not clear it.
      WasAsked |= dynamic_cast<SpawnAreaBlocked*>(&added) != nullptr;
    }
    void OnComponentRemoving(IEntity&, IComponent&) override {}
    void OnComponentChanged(IEntity&, IComponent&) override {}
    bool WasAsked = false;
  } server;
  world.LevelGround();
  Make().AddComponentOf<SpawnAreaSettings>([](auto& settings) { settings.MinimumDistance = 6; });
  BattleVehicle own = world.Add({.IsOwn = true});
  // At 4 m this vehicle is too close, so a new check of the place would have a reason to ask.
  world.Add({.Position = {4, 0, 0}});
  // Listening starts after both vehicles are placed, so what counts is what the destruction itself
  // sets off.
  Injected<IEngineService>()->AddComponentListener(server);
  own.Vehicle->AddComponentOf<DestroyedComponent>();
  // The engine outlives this local listener, so it has to be taken out before the test returns.
  Injected<IEngineService>()->RemoveComponentListener(server);
  EXPECT_FALSE(server.WasAsked) << "it would carry the wreck away";
}

TEST_F(BattleRulesTest, CountdownsAreWordedInMinutesAndSeconds) {
  DurationText text;
  // Seconds are cut off, not rounded, and have two digits. Minutes appear from 60 s on and are not
  // turned into hours: 3725 = 62 * 60 + 5.
  for (auto [seconds, expected] : std::initializer_list<std::pair<float, const char*>>{
           {59.9f, "59 s"}, {60, "1 min. 00 s"}, {754, "12 min. 34 s"}, {3725, "62 min. 05 s"}, {0, "00 s"}}) {
    EXPECT_EQ(text.Format(seconds), expected);
  }
  IEntity& label = Make();
  label.AddComponentOf<DurationText>();
  label.AddComponentOf<CountdownFormat>([](auto& format) { format.Format = "Starts in {0}"; });
  label.AddComponentOf<CountdownEnd>([](auto& timer) { timer.End = GameTime::Now() + 1.5f; });
  world.Frame();
  EXPECT_EQ(label.GetComponentOf<CountdownResult>().Text, "Starts in 01 s");
  // The end is now well past, and the text must stay at zero instead of counting below it.
  world.Run(3);
  EXPECT_EQ(label.GetComponentOf<CountdownResult>().Text, "Starts in 00 s");
  // One value is passed to the format, so {1} refers to nothing, and the bare time is shown
  // instead of an error.
  label.GetComponentOf<CountdownFormat>().Format = "{1}";  // the server can be wrong
  world.Frame();
  EXPECT_EQ(label.GetComponentOf<CountdownResult>().Text, "00 s");
}

TEST_F(BattleRulesTest, DeadlinesAndDelayedSignalsComeInTime) {
  Make().AddComponentOf<DeadlineComponent>([](auto& watch) { watch.Deadline = GameTime::Now() + 3.5f; });
  world.Run(2.4f);
  EXPECT_EQ(TimerLogSystem::Deadlines, 0);
  // After 2.4 s there were 1.1 s left, which was too early. After 3.2 s there are 0.3 s left, and
  // the event has come.
  world.Run(0.8f);
  EXPECT_EQ(TimerLogSystem::Deadlines, 1) << "up to a second early";
  // The default deadline lies in the past, so the event comes while the component is being added.
  Make().AddComponentOf<DeadlineComponent>();
  EXPECT_EQ(TimerLogSystem::Deadlines, 2) << "it had passed already";

  IEntity& kept = Make();
  IEntity& cancelled = Make();
  for (IEntity* each : {&kept, &cancelled}) {
    each->AddComponentOf<DelayedSignalComponent>([](auto& signal) { signal.Delay = 1; });
    EXPECT_TRUE(each->HasComponentOf<SignalPendingMarker>());
  }
  // Taking the component away calls the signal off. After 1.1 s there must be one signal, from the
  // other entity, and no pending marker on either.
  cancelled.RemoveComponentOf<DelayedSignalComponent>();
  world.Run(1.1f);
  EXPECT_EQ(TimerLogSystem::Signals, 1);
  EXPECT_FALSE(kept.HasComponentOf<SignalPendingMarker>());
  EXPECT_FALSE(cancelled.HasComponentOf<SignalPendingMarker>());
}

TEST_F(BattleRulesTest, ShotsAreCountedAndQuestionsCanBeVetoed) {
  IEntity& weapon = Make();
  weapon.AddComponentOf<ShotCounter>();
  weapon.AddComponentOf<CountdownReload>([](auto& settings) { settings.Reload = 3; });
  std::vector<int> counts;
  for (int shot = 0; shot < 5; ++shot) {
    FireEvent fire;
    weapon.ScheduleEvent(fire);
    counts.push_back(weapon.GetComponentOf<CountdownCount>().Count);
  }
  // The count falls with each shot from 3, and the shot that would bring it to 0 sets it to 3
  // again, so 0 is never seen.
  EXPECT_EQ(counts, (std::vector<int>{2, 1, 3, 2, 1}));
  ShotNumberEvent shot;
  HitNumberEvent hit;
  weapon.ScheduleEvent(shot);
  weapon.ScheduleEvent(hit);
  // Both questions give the number of the fifth shot, so asking does not count as a shot.
  EXPECT_EQ(shot.Number, 5);
  EXPECT_EQ(hit.Number, 5);

  EXPECT_TRUE(VetoQuery::Ask());
  TimerLogSystem::Vetoes = true;
  EXPECT_FALSE(VetoQuery::Ask());
}

TEST_F(BattleRulesTest, KeysThatWereHeldCountAnewForTheNextVehicle) {
  BattleVehicle own = world.Add({.IsOwn = true});
  KeepKeysComponent& keys = own.Vehicle->AddComponentOf<KeepKeysComponent>();
  // The key is never released in this test. Whatever ends the action later is therefore the loss
  // of control and not the player's finger.
  Press(KeyCode::Space);
  world.Frame();
  EXPECT_FALSE(InputRelease::NoKeyActive({KeyCode::A, KeyCode::Space}));
  EXPECT_TRUE(InputRelease::NoKeyActive({KeyCode::A}));
  // Keeping comes first on purpose of the order: if the action had been dropped in the first
  // round, there would be nothing left to keep in the second.
  for (bool isKept : {true, false}) {
    keys.Keep = isKept;
    own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
    EXPECT_EQ(Injected<IInputService>()->IsActionHeld(WeaponActions::Fire), isKept);
    own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  }
}

TEST_F(BattleRulesTest, NamedValuesAreEntitiesAsLongAsTheirListIsThere) {
  IEntity& list = Make();
  NamedValuesComponent& values = list.AddComponentOf<NamedValuesComponent>([](auto& made) {
    made.Values = {{"wind", 3.5f}, {"fog", 0.25f}};
  });
  ASSERT_EQ(values.Entities.size(), 2);
  // The shared pointer holds the object itself, so it can still be asked whether it is alive after
  // the engine has deleted the entity along with the list.
  std::shared_ptr<IEntity> fog = values.Entities[1];
  EXPECT_EQ(fog->GetComponentOf<ValueNameComponent>().Name, "fog");
  EXPECT_EQ(fog->GetComponentOf<FloatValueComponent>().Value, 0.25f);
  world.Engine().DeleteEntity(list);
  EXPECT_FALSE(fog->IsAlive());
}

TEST_F(BattleRulesTest, ADisabledColliderIsNotedAnewAndStaysDisabled) {
  Ref<BoxCollider> box = GameObject::Create("Gate")->AddComponent<BoxCollider>();
  // The collider must end in the state in which it was found. A toggle that simply ended with
  // switching on would open no gap in the first round and fail in the second.
  for (bool isEnabled : {true, false}) {
    box->Enabled = isEnabled;
    ColliderRefresh::Toggle(box);
    EXPECT_EQ(box->Enabled, isEnabled);
  }
}

TEST_F(BattleRulesTest, NearTargetsInTheMiddleScoreBest) {
  IEntity& weapon = Make();
  weapon.AddComponentOf<TargetScoreWeights>([](TargetScoreWeights& weights) {
    weights.Angle = 100;
    weights.Distance = 50;
  });
  // The pass stores bare pointers to this hit and this ray, so both must live as long as it is
  // used.
  TargetHit hit;
  hit.Distance = 30;
  RayTargetingResult ray;
  ray.AngleFromAxis = 5;
  ray.TargetHits = {&hit};
  TargetingData pass;
  pass.Distance = 300;
  pass.Extent = 10;
  pass.Results = {&ray};
  ResolveHitsEvent resolve(pass);
  weapon.ScheduleEvent(resolve);
  // The angle costs 100 * 5 / 10 = 50 and the distance 50 * 30 / 300 = 5, which leaves 945 of
  // 1000.
  EXPECT_FLOAT_EQ(hit.Weight, 1000 - (50 + 5));
  weapon.ScheduleEvent(resolve);
  // The score is added to the weight the hit already has, so resolving the same pass twice doubles
  // it.
  EXPECT_FLOAT_EQ(hit.Weight, 2 * 945);
}

TEST_F(BattleRulesTest, AimingTakesThePlayersMouseSettings) {
  world.Options().AddComponentOf<MouseControlSettings>([](MouseControlSettings& chosen) {
    chosen.UseMouse = false;
    chosen.Invert = true;
    chosen.Sensitivity = 2;
  });
  const auto& aim = world.Options().GetComponentOf<MouseAimSettingsComponent>();
  EXPECT_FALSE(aim.MouseAimEnabled);
  EXPECT_FALSE(aim.MouseAimActive);
  EXPECT_TRUE(aim.Invert);
  // The sensitivity is converted, not copied: a choice of 2 arrives as 3.
  EXPECT_EQ(aim.Sensitivity, 3);
}

TEST_F(BattleRulesTest, TriggersOfTheMapTellTheirEntityWhoComesIn) {
  IEntity& place = Make();
  place.AddComponentOf<DurationText>();
  IEntity& visitor = Make();
  visitor.AddComponentOf<ShotCounter>();
  Ref<TriggerRelay> relay = GameObject::Create("Gate", [](GameObject& gate) {
                              gate.AddComponent<BoxCollider>()->IsTrigger = true;
                              gate.AddComponent<TriggerRelay>();
                            })->GetComponent<TriggerRelay>();
  relay->Bind(place);
  // The stone overlaps the gate and has a body like the visitor, but no EntityBehaviour that could
  // lead to an entity.
  GameObject::Create("Stone", [](GameObject& stone) {
    stone.AddComponent<SphereCollider>();
    stone.AddComponent<Rigidbody>();
  });
  world.FixedStep();
  EXPECT_EQ(TimerLogSystem::Visits, 0) << "a stone is nobody";
  Ref<GameObject> object = GameObject::Create("Visitor", [](GameObject& object) {
    object.AddComponent<SphereCollider>();
    object.AddComponent<Rigidbody>();
    object.AddComponent<EntityBehaviour>();
  });
  // The entity is attached before the physics step, because the step reports the overlap and the
  // relay needs to know by then who it is.
  object->GetComponent<EntityBehaviour>()->AttachEntity(visitor);
  world.FixedStep();
  EXPECT_EQ(TimerLogSystem::Visits, 1);
}
