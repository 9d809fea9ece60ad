// Invalid numbers from the server and from other players must be replaced and logged, and the vehicle must keep
// driving.

#include <gtest/gtest.h>

#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/speed_ramp.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/recoil.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/weapon_settings.h"
#include "model/battle/battle.h"
#include "model/vehicle/model_objects.h"
#include "platform/core/testing.h"
#include "platform/machine/testing.h"
#include "services/boot/engine_access.h"
#include "services/logging/appender.h"
#include "support/battle_world.h"
#include "support/server_talk.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;
using test::ServerTalk;

namespace {

/// The player's vehicle, and one that another client controls.
struct Battle {
  // Own is at the origin and Other 30 to its side, far enough that they do not touch while Own
  // drives straight ahead.
  Battle() {
    World.LevelGround();
    Own = World.Add({.IsOwn = true});
    Other = World.Add({.Position = {30, 0, 0}, .Side = 2});
  }
  // Lets the other vehicle's weapon strike Own. The event holds the target, the point and the
  // direction but no strength, so the impulse has to be on the weapon before the event is
  // scheduled.
  void Hit(float impulse, const Vector3& point) {
    Other.Weapon->AddComponentOf<ImpactStrength>([&](auto& strength) { strength.Impulse = impulse; });
    HitListEvent hit({{.Entity = Own.Vehicle->Share(), .Point = point, .Direction = Vector3::Up}}, {});
    World.Engine().ScheduleEvent(hit, *Other.Weapon);
  }
  void Fire() { World.Engine().ScheduleEventOfType<FireEvent>(*Own.Weapon); }

  // The world has to stay above the vehicles: members are built in this order and destroyed in
  // reverse, so it outlives what was made in it.
  BattleWorld World;
  BattleVehicle Own, Other;
};

struct WarningCount : LogAppender {
  // The comparison yields 0 or 1, so records of other levels, errors included, do not count.
  void Append(const LogRecord& record) override { Count += record.Level == LogLevel::Warn; }
  int Count = 0;
};

// One way for a number to get in. Send is a plain function pointer, so the lambdas in the table
// must not capture anything and get their battle as an argument.
struct Source {
  const char* Name;
  void (*Send)(Battle& battle, float number);
};

// Some entries overwrite a setting of a finished vehicle, the rest send an event or add a
// component. A new entry needs nothing but a name and a function, as the test goes through the
// whole table.
const Source Sources[]{
    {"speed", [](Battle& b, float x) { b.Own.Vehicle->GetComponentOf<SpeedConfigComponent>().MaxSpeed = x; }},
    {"springs", [](Battle& b, float x) { b.Own.Vehicle->GetComponentOf<ChassisConfigComponent>().MaxRayLength = x; }},
    {"engine", [](Battle& b, float x) { b.Own.Vehicle->GetComponentOf<SpeedRampScaleComponent>().ForwardGain = x; }},
    {"turret", [](Battle& b, float x) { b.Own.Weapon->GetComponentOf<TurretConfigComponent>().MaxSpeed = x; }},
    {"gravity",
     [](Battle& b, float x) {
       b.World.Engine().CreateEntity("Battle").AddComponentOf<GravityComponent>([&](auto& g) { g.Magnitude = x; });
     }},
    {"strength of a hit", [](Battle& b, float x) { b.Hit(x, {}); }},
    {"place of a hit", [](Battle& b, float x) { b.Hit(0.1f, {x, 0, 0}); }},
    {"recoil",
     [](Battle& b, float x) {
       // The component must be there before the shot, because the event carries no impulse.
       b.Own.Weapon->AddComponentOf<RecoilComponent>([&](auto& recoil) { recoil.Impulse = x; });
       b.Fire();
     }},
    {"recoil of a charged shot",
     [](Battle& b, float x) {
       // A charged shot takes another component and another event than a plain one, so it has an
       // entry of its own.
       b.Own.Weapon->AddComponentOf<RecoilStrength>([&](auto& recoil) { recoil.Value = x; });
       b.World.Engine().ScheduleEventOfType<ShotStrengthEvent>(*b.Own.Weapon);
     }},
    {"movement",
     [](Battle& b, float x) {
       MovementReceivedEvent moved;
       // The orientation is a valid one, which leaves the velocity as the number under test.
       moved.Packet.State = {.Velocity = {0, x, 0}, .Orientation = Quaternion::Identity};
       b.World.Engine().ScheduleEvent(moved, *b.Other.Vehicle);
     }},
    {"flight of a turret",
     [](Battle& b, float x) {
       TurretVelocityEvent flight;
       flight.Velocity = {0, x, 0};
       // The turret of a vehicle that another client controls stays on after its destruction until
       // this event comes, so the order of the two is that of a real flight.
       b.Other.Vehicle->AddComponentOf<DestroyedComponent>();
       b.World.Engine().ScheduleEvent(flight, *b.Other.Vehicle);
     }},
};

}  // namespace

TEST(NumbersFromOutside, AreReplacedAndLogged) {
  for (const Source& source : Sources) {
    // NaN and infinity could be caught by a test for finite numbers; 1e12 is finite and needs a
    // check of the range as well.
    for (float number : {std::numeric_limits<float>::quiet_NaN(), -Mathf::Infinity, 1e12f}) {
      SCOPED_TRACE(FormatText("{0}: {1}", source.Name, number));
      // Each number gets a new battle, so that damage done by one cannot hide or cause a failure
      // of the next.
      Battle battle;
      auto warnings = std::make_shared<WarningCount>();
      // The appender is set after the battle was built and before the number is sent, so warnings
      // from building do not count.
      LogOutput::ConfigureWithAppender(warnings);
      source.Send(battle, number);
      Press(KeyCode::W);
      // A frame that takes no time comes first, as a division by its duration would give further
      // invalid numbers.
      battle.World.Frame(0);
      battle.World.Run(3);
      Log::ResetRoot();
      EXPECT_GT(warnings->Count, 0);
      // These comparisons also fail if the number has spread into the vehicle's motion, because a
      // comparison with NaN is false.
      EXPECT_GT(battle.Own.Speed(), 11);
      // At 12 a second, three seconds would give 36; getting up to speed costs the rest, hence
      // about 23 straight ahead.
      EXPECT_LT(Vector3::Distance(battle.Own.Position(), {0, 0, 23}), 3) << battle.Own.Position().ToText();
      const float demand = battle.Own.Vehicle->GetComponentOf<SpeedRampComponent>().Current;
      EXPECT_TRUE(demand > 0 && demand <= 1) << demand;
      // Looks at the turret and not the vehicle, since only the turret moves when its flight is
      // sent. It must come down near its vehicle.
      Ref<Behaviour> turret = battle.Other.Vehicle->GetComponentOf<AttachedPartComponent>().Part;
      EXPECT_LT(Vector3::Distance(turret->GetTransform()->Position(), {30, 0, 0}), 5);
    }
  }
}

namespace {

/// Only the player's one vehicle and the battle can have these components.
const std::set<std::string_view> Misplaced{"DriveInputComponent", "BoxesAnnouncedComponent"};

/// Two armed vehicles, one of which fires while the server sends data.
struct Talk : Battle {
  // Both weapons get the settings for shots, impacts and splashes so that data from the server
  // meets systems that are at work. The loop copies the vehicles, but the copies refer to the same
  // weapons. The key stays down for the rest of the battle.
  Talk() {
    for (const BattleVehicle& tank : {Own, Other}) {
      tank.Weapon->AddComponentOf<BarrelShotSettings>([](auto& aim) { aim.Range = 100; });
      tank.Weapon->AddComponentOf<ImpactStrength>([](auto& strength) { strength.Impulse = 0.1f; });
      tank.Weapon->AddComponentOf<AreaRadius>([](auto& area) { area.Radius = 5; });
      tank.Weapon->AddComponentOf<SplashSettings>([](auto& splash) { splash.MaxRadius = 5; });
    }
    Press(KeyCode::Space);
  }
  // Runs the talk and then a tenth of a second more, because much of what a component or event
  // sets off happens in later frames. A fault may be thrown or merely logged, and both count.
  void Expect(const ClassInfo& type, const std::function<void()>& talk) {
    std::string fault;
    try {
      talk();
      World.Run(0.1f);
    } catch (const std::exception& error) {
      fault = error.what();
    }
    // A logged error replaces the text of an exception, and the last one is reported.
    for (const std::string& error : TakeLoggedErrors()) fault = error;
    EXPECT_EQ(fault, "") << type.Name;
  }
  // Filled after the base has added both vehicles and before the constructor's body runs. The
  // shared pointers keep the entities alive even if some event takes them out of the battle.
  const std::array<std::shared_ptr<IEntity>, 4> Entities{Own.Vehicle->Share(), Own.Weapon->Share(),
                                                         Other.Vehicle->Share(), Other.Weapon->Share()};
};

constexpr std::array Numbers{0.0f, 1.0f, std::numeric_limits<float>::quiet_NaN(), 1e30f};

}  // namespace

TEST(ServerTalk, TheBattleContinuesWhenAnyComponentIsAddedOrRemoved) {
  for (float number : Numbers) {
    // One battle serves all types for a number, so later types meet whatever the earlier ones left
    // behind.
    Talk battle;
    for (const ClassInfo* type : ServerTalk::Classes<IComponent>(Misplaced)) {
      std::vector<std::shared_ptr<IEntity>> changed;
      for (const auto& entity : battle.Entities) {
        // Remembers which entities lacked the component, so that the second step removes only what
        // the first one added and the vehicles keep their own parts.
        if (!entity->HasComponent(*type)) changed.push_back(entity);
      }
      battle.Expect(*type, [&] {
        for (const auto& entity : changed) entity->AddComponent(ServerTalk{number}.Make<IComponent>(*type));
      });
      battle.Expect(*type, [&] {
        for (const auto& entity : changed) {
          // Asks again because a system may have removed the component during the run in between.
          if (entity->HasComponent(*type)) entity->RemoveComponent(*type);
        }
      });
    }
  }
}

TEST(ServerTalk, TheBattleContinuesWhenAnyEventArrives) {
  for (float number : Numbers) {
    Talk battle;
    for (const ClassInfo* type : ServerTalk::Classes<EcsEvent>()) {
      battle.Expect(*type, [&] {
        for (const auto& entity : battle.Entities) {
          // Every entity gets an event of its own, so changes that a handler makes to one do not
          // reach the next entity.
          battle.World.Engine().NewEvent(ServerTalk{number}.Make<EcsEvent>(*type)).Attach(*entity).Schedule();
        }
      });
    }
  }
}
