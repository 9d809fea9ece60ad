/*
 * Checks how the game tells the server that a player is active or idle, and how tutorial steps
 * wait for input. Tests set the answers of a fake input service and then run frames by hand. The
 * Server system listens in the same engine as the systems under test and writes the events it
 * hears into one string, so a comparison covers both their kind and their order. The tutorial test
 * uses the same fake input but reads the waiting behaviours directly.
 */
#include "battle/world/player_activity.h"

#include <gtest/gtest.h>

#include "battle/input/input_service.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "extras/battle/input/input_waits.h"
#include "framework/engine/engine.h"
#include "model/user/current_user.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

/// An input service with answers that the test sets.
struct Keys : IInputService {
  bool Any = false;
  // Each holds the name of the one action that gets a positive answer. An empty text matches no
  // named action, so it switches the answer off.
  std::string Triggered, Held, Moved;
  float Value = 0;

  bool AnyKeyDown() override { return Any; }
  bool IsActionTriggered(std::string_view action) override { return action == Triggered; }
  bool IsActionHeld(std::string_view action) override { return action == Held; }
  float ActionValue(std::string_view action) override { return action == Moved ? Value : 0; }
  // Gives the same value as the action, so a test sets Moved and Value once, whichever of the two
  // the game asks for.
  float AxisValue(std::string_view action, bool) override { return ActionValue(action); }

  // From here on the answers are fixed to nothing, so only the fields above can make the player
  // look active.
  void ResetBindings() override {}
  void ReleaseAllKeys() override {}
  void RegisterBinding(InputBindingPointer) override {}
  void RegisterDefaultBinding(InputBindingPointer) override {}
  bool IsActionReleased(std::string_view) override { return false; }
  float ActionAmount(std::string_view) override { return 0; }
  void RebindKey(const InputActionRef&, const InputBindingQuery&, int, KeyCode) override {}
  std::optional<CapturedKey> CapturePressedKey() override { return {}; }
  InputBindingPointer FindBinding(const InputActionRef&, const InputBindingQuery&) override { return {}; }
  bool IsMouseButtonHeld(int) override { return false; }
  bool IsMouseButtonDown(int) override { return false; }
  bool IsMouseButtonUp(int) override { return false; }
  bool IsActionHeldWithMouse(std::string_view, int) override { return false; }
  bool IsKeyHeld(KeyCode) override { return false; }
  bool IsKeyDown(KeyCode) override { return false; }
  bool IsKeyUp(KeyCode) override { return false; }
  void ActivateContext(std::string_view) override {}
  void DeactivateContext(std::string_view) override {}
  void BlockInput() override {}
  void UnblockInput() override {}
  void ClearInputBlock() override {}
  void Poll() override {}
  void ClearKey(const InputActionRef&, const InputBindingQuery&, int) override {}
};

class Server : public EntityLookup {
 public:
  Server() {
    On<&Server::Ping>();
    On<&Server::Stop>();
    On<&Server::Resume>();
  }
  // Writes the game time into the text, so a test can tell at which frame the ping was sent.
  void Ping(ActivityPingEvent&, Each<Node>) { Heard += FormatText("ping{0} ", GameTime::Now().Seconds); }
  void Stop(ActivityStoppedEvent&, Each<Node>) { Heard += "stop "; }
  void Resume(ActivityResumedEvent&, Each<Node>) { Heard += "resume "; }
  std::string Heard;
};

class PlayerActivityTest : public testing::Test {
 protected:
  PlayerActivityTest() {
    // The registry is shared by the whole process. It is emptied first, and the services are in
    // place before the systems are registered and the engine starts.
    ServiceRegistry::Reset();
    ServiceRegistry::Instance().Register<IEngineInternal>(engine);
    ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
    ServiceRegistry::Instance().Register<IInputService>(keys);
    engine->RegisterSystem<ActivityPingSystem>();
    engine->RegisterSystem<IdleStateSystem>();
    engine->Start();
    GameObject::Create("boot")->AddComponent<FrameTicker>();
    user = &engine->GetEngine().CreateEntity("user");
    user->AddComponentOf<CurrentUserComponent>();
  }
  // Otherwise the next test would find this engine and these keys in the registry.
  ~PlayerActivityTest() override { ServiceRegistry::Reset(); }
  std::string Frame(float seconds = 0.5f) {
    runtime.Frame(seconds);
    // Takes the text and leaves an empty one, so a call returns just what was heard since the last
    // one.
    return std::exchange(server.Heard, {});
  }

  Runtime runtime;
  std::shared_ptr<Keys> keys = std::make_shared<Keys>();
  std::shared_ptr<Engine> engine = std::make_shared<Engine>(nullptr, std::make_shared<GroupRegistry>());
  // Initialised from the engine, so it must be declared below it. This happens before the
  // constructor body, so the listener is registered ahead of the two systems under test.
  Server& server = engine->RegisterSystem<Server>();
  IEntity* user = nullptr;
};

}  // namespace

TEST_F(PlayerActivityTest, OnePingForEachInterval) {
  user->AddComponentOf<ActivityPingSettings>([](auto& settings) { settings.IntervalSeconds = 5; });
  std::string heard;
  // The 24 frames of 0.5 seconds cover 12 seconds. The pings come at 5.5 and 11, so the gap is one
  // frame longer than the interval of 5, and a third ping at 16.5 would be past the end.
  for (int i = 0; i < 24; ++i) {
    keys->Any = i % 2 == 0;
    // Keys and pointer movements take turns. The two pings are eleven frames apart, so one falls
    // on a frame with a key and the other on a frame where the pointer moved by just -0.0001.
    keys->Moved = i % 2 == 1 ? "TurretPointer" : "";
    keys->Value = -0.0001f;
    heard += Frame();
  }
  EXPECT_EQ(heard, "ping5.5 ping11 ");
  keys->Any = false;
  keys->Moved = "";
  // Twenty seconds are four intervals, but without input there is no ping.
  EXPECT_EQ(Frame(20), "");
  IdleWarningEvent warning;
  warning.SecondsLeft = 30;
  user->ScheduleEvent(warning);
  EXPECT_EQ(user->GetComponentOf<IdleWarningComponent>().SecondsLeft, 30);
}

TEST_F(PlayerActivityTest, PlayerIsIdleWhileTheWindowHasNoFocus) {
  // No frame is run in this test: the change of focus alone sets and clears the idle state. That
  // is why Heard is read directly at the end.
  FrameTicker::BroadcastFocus(false);
  EXPECT_TRUE(user->HasComponentOf<IdleComponent>());
  FrameTicker::BroadcastFocus(true);
  EXPECT_FALSE(user->HasComponentOf<IdleComponent>());
  EXPECT_EQ(server.Heard, "stop resume ");
}

TEST_F(PlayerActivityTest, PlayerWhoLeavesWhileStandingStillIsIdle) {
  IEngine& world = engine->GetEngine();
  IEntity &vehicle = world.CreateEntity("vehicle"), &weapon = world.CreateEntity("weapon");
  vehicle.AddOwnGroup<VehicleGroupComponent>();
  weapon.JoinGroup<VehicleGroupComponent>(vehicle);
  vehicle.AddComponentOf<DriveInputComponent>();
  vehicle.AddComponentOf<ControlEnabledComponent>();
  auto& chassis = vehicle.AddComponentOf<ChassisComponent>();
  // Such a small turret movement still counts as standing still.
  weapon.AddComponentOf<TurretState>().EffectiveAxis = 0.0009f;
  // Leave stays triggered through the next frames, so what makes the difference is the chassis: at
  // a turn of -0.5 nothing is sent, at 0 the player is idle.
  keys->Triggered = InputActionNames::Leave;
  chassis.EffectiveTurnAxis = -0.5f;
  EXPECT_EQ(Frame(), "");
  chassis.EffectiveTurnAxis = 0;
  EXPECT_EQ(Frame(), "stop ");
  EXPECT_EQ(Frame(), "");  // the event is sent only once
  // Any key brings the player back, even though Leave is still triggered.
  keys->Any = true;
  EXPECT_EQ(Frame(), "resume ");
  keys->Triggered = "";
  // Losing control and being destroyed give a single stop between them, and it is sent without
  // waiting for a frame.
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  vehicle.AddComponentOf<DestroyedComponent>();
  EXPECT_EQ(server.Heard, "stop ");
}

TEST_F(PlayerActivityTest, TutorialStepsWaitForInput) {
  auto object = GameObject::Create("steps");
  auto fire = object->AddComponent<ActionOrTimeoutWait>(), patient = object->AddComponent<ActionOrTimeoutWait>();
  auto drive = object->AddComponent<AnyAxisWait>();
  auto hold = object->AddComponent<ActionHeldWait>();
  runtime.Frame(1);
  EXPECT_FALSE(fire->Finished || drive->Finished || hold->Finished);
  // Keeps this step away from the Fire action below, so that its time limit can be tested
  // afterwards.
  patient->SetEnabled(false);
  keys->Triggered = keys->Held = "Fire";
  keys->Moved = "TurnRight";
  // A small deflection is enough for the step that waits for an axis.
  keys->Value = 0.01f;
  runtime.Frame(1);
  EXPECT_TRUE(fire->Finished && drive->Finished && hold->Finished);

  keys->Triggered = "";
  patient->SetEnabled(true);
  // With the trigger cleared, only the time limit can finish this step: it still waits after 28
  // more seconds and is done one second later.
  runtime.Advance(28, 1);
  EXPECT_FALSE(patient->Finished);
  runtime.Frame(1);
  EXPECT_TRUE(patient->Finished);
}
