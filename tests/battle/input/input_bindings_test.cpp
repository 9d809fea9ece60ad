/*
 * Presses simulated keys, runs frames and asks the input service what it makes of them. Keys
 * belong to bindings and bindings to contexts, and a frame has to run before a press or release
 * shows in the state of an action. The tests follow an action from press to release, then cover
 * combos, axes, contexts, blocking, callbacks and the player's own keys, which outlive a restart
 * of the service.
 */
#include "battle/input/input_bindings.h"

#include <gtest/gtest.h>

#include "battle/input/action_names.h"
#include "battle/input/input_start.h"
#include "platform/machine/preferences.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;
using enum KeyCode;

namespace {

class InputBindingsTest : public testing::Test {
 protected:
  InputBindingsTest() { Begin(); }
  ~InputBindingsTest() override { ServiceRegistry::Reset(); }

  // The new service is registered before the loader is created, because the vehicle bindings come
  // to it through the loader. Saved keys are left alone, so a second Begin shows what a restart
  // would load.
  void Begin() {  // like a start of the game
    ServiceRegistry::Reset();
    ServiceRegistry::Instance().Register<IInputService>(std::make_shared<InputBindings>());
    if (loader) Object::DestroyImmediate(loader);
    loader = GameObject::Create("Input", [](GameObject& object) {
      object.AddComponent<InputBindingsLoader>()->BindingPrefabs = {VehicleBindings()};
    });
  }
  // Looked up for each call, since Begin replaces the service.
  IInputService& Service() { return *Injected<IInputService>(); }
  void Frame() { runtime.Frame(0.02f); }

  // The query is derived from the action and the context, so callers need not set it. The returned
  // pointer is the one handed to the service, which lets a test add callbacks after registering.
  InputBindingPointer Add(InputBinding binding, std::string context = std::string(InputContexts::Start)) {
    binding.Query.Context = context;
    binding.Query.Name = binding.Action.Name;
    auto added = std::make_shared<InputBinding>(binding);
    Service().RegisterBinding(added);
    return added;
  }

  const InputActionRef forward{"Drive", "Forward"};
  const InputBindingQuery query{"Forward"};
  Runtime runtime;
  Ref<GameObject> loader;
};

}  // namespace

TEST_F(InputBindingsTest, ActionsReactToTheirKeys) {
  Press(UpArrow);
  Frame();
  EXPECT_TRUE(Service().IsActionHeld(DriveActions::Forward));
  EXPECT_TRUE(Service().IsActionTriggered(DriveActions::Forward));
  EXPECT_EQ(Service().ActionValue(DriveActions::Forward), 1);
  EXPECT_FALSE(Service().IsActionHeld(DriveActions::Backward));
  EXPECT_TRUE(Service().AnyKeyDown());
  auto& bindings = dynamic_cast<InputBindings&>(Service());
  EXPECT_TRUE(bindings.HasBinding(DriveActions::Forward));
  EXPECT_FALSE(bindings.HasBinding("Whistle"));
  // Triggered holds for the frame of the press; the next frame ends it while the key is still
  // down.
  Frame();
  EXPECT_FALSE(Service().IsActionTriggered(DriveActions::Forward));
  Release(UpArrow);
  Frame();
  EXPECT_TRUE(Service().IsActionReleased(DriveActions::Forward));
  EXPECT_FALSE(Service().IsActionHeld(DriveActions::Forward));
}

TEST_F(InputBindingsTest, KeyPressCountsInTheFixedStepsOfItsFrame) {
  struct Driver : Behaviour {
    void FixedUpdate() override { Steps += Injected<IInputService>()->IsActionHeld(DriveActions::Forward) ? 'F' : '-'; }
    std::string Steps;
  };
  Frame();
  const Ref<Driver> driver = GameObject::Create("Driver")->AddComponent<Driver>();
  Frame();
  Press(W);
  // A frame of 0.04 holds two fixed steps, and the press must be seen in both; the frames of 0.02
  // around it have one each.
  runtime.Frame(0.04f);
  Release(W);
  Frame();
  EXPECT_EQ(driver->Steps, "-FF-");
}

TEST_F(InputBindingsTest, CombosNeedAllTheirKeys) {
  // The empty first combo must not count as complete, and Control may come after S.
  Add({.Action = {"Test", "Save"}, .Combos = {{}, {{LeftControl, S}}}});
  Press(S);
  Frame();
  EXPECT_FALSE(Service().IsActionHeld("Save"));
  Press(LeftControl);
  Frame();
  EXPECT_TRUE(Service().IsActionHeld("Save"));
}

TEST_F(InputBindingsTest, AxesCountOnlyInTheBoundDirection) {
  struct Case {
    bool Positive, Negative, Invert;
    float Value, Expected;
  };
  int number = 0;
  // Inversion comes before the choice of half: -0.6 becomes 0.6 and passes the positive half, 0.6
  // becomes -0.6 and gives 0. The negative half alone yields its size, -0.3 as 0.3, while both
  // halves or neither keep the sign.
  for (const Case& c :
       {Case{true, false, true, -0.6f, 0.6f}, Case{true, false, true, 0.6f, 0}, Case{true, true, false, -0.3f, -0.3f},
        Case{false, true, false, -0.3f, 0.3f}, Case{false, false, true, 0.5f, -0.5f}}) {
    std::string action = "Axis" + std::to_string(++number);
    Add({.Action = {"Test", action},
         .Axes = {InputAxisId::MouseWheel},
         .PositiveHalf = c.Positive,
         .NegativeHalf = c.Negative,
         .Invert = c.Invert});
    SetAxis("MouseWheel", c.Value);
    Frame();
    EXPECT_FLOAT_EQ(Service().ActionValue(action), c.Expected) << number;
    EXPECT_FLOAT_EQ(Service().ActionAmount(action), std::fabs(c.Expected));
  }
  EXPECT_EQ(Service().AxisValue("Axis5", true), -0.5f);
  Add({.Action = {"Test", "Other"}}, "Second");
  Service().ActivateContext("Second");
  EXPECT_EQ(Service().AxisValue("Axis5", true), 0) << "the second context has no such action";
  EXPECT_EQ(Service().AxisValue("Axis5", false), -0.5f);
}

TEST_F(InputBindingsTest, HeldKeyStaysActiveAfterItsContextEnds) {
  Press(W);
  Frame();
  // The context ends while W is down: the action stays held until the key goes up, but a later
  // press no longer starts it.
  Service().DeactivateContext(InputContexts::Start);
  Frame();
  EXPECT_TRUE(Service().IsActionHeld(DriveActions::Forward));
  Release(W);
  Frame();
  EXPECT_TRUE(Service().IsActionReleased(DriveActions::Forward));
  EXPECT_FALSE(Service().IsActionHeld(DriveActions::Forward));
  EXPECT_TRUE(Service().IsKeyHeld(W)) << "no active context polls the key";
  Frame();
  Press(W);
  Frame();
  EXPECT_FALSE(Service().IsActionHeld(DriveActions::Forward));
  Service().ActivateContext("Unknown");  // a context without bindings
  Frame();
}

TEST_F(InputBindingsTest, BlockedInputReturnsNothing) {
  Press(W);
  Frame();
  Service().BlockInput();
  // Blocking twice is undone by one UnblockInput, so the calls are not counted.
  Service().BlockInput();
  EXPECT_FALSE(Service().IsActionHeld(DriveActions::Forward));
  EXPECT_FALSE(Service().IsMouseButtonHeld(0) || Service().IsKeyDown(W) || Service().AnyKeyDown());
  Frame();
  Service().UnblockInput();
  EXPECT_FALSE(Service().IsActionHeld(DriveActions::Forward)) << "not in this frame";
  Frame();
  EXPECT_TRUE(Service().IsActionHeld(DriveActions::Forward));
}

TEST_F(InputBindingsTest, CallbacksCanChangeContexts) {
  int presses = 0;
  InputBindingPointer first = Add({.Action = {"Test", "Open"}, .Keys = {O}}),
                      second = Add({.Action = {"Test", "Other"}, .Keys = {O}});
  first->OnPressed = [&] {
    ++presses;
    // The context is taken away and put back while its keys are being polled, and polling must
    // survive that. One press gives 1 and not 11, as the second binding does not get the key.
    Service().DeactivateContext(InputContexts::Start);
    Service().ActivateContext(InputContexts::Start);
  };
  second->OnPressed = [&] { presses += 10; };
  Press(O);
  Frame();
  EXPECT_EQ(presses, 1) << "the first one polled takes the key";
  EXPECT_TRUE(first->IsPressed);
  EXPECT_FALSE(second->IsPressed);
}

TEST_F(InputBindingsTest, PlayersKeysAreSavedUntilTheyAreReset) {
  Service().RebindKey(forward, query, 0, G);
  // Forward has two default keys, W and UpArrow in slots 0 and 1. Slot 3 lies beyond them: H works
  // until the restart but is not loaded again.
  Service().RebindKey(forward, query, 3, H);
  Service().ClearKey(forward, query, 1);
  auto works = [&](KeyCode key) {
    Press(key);
    Frame();
    bool isHeld = Service().IsActionHeld(DriveActions::Forward);
    Release(key);
    // The second frame lets the released state pass before the next key is tried.
    Frame();
    Frame();
    return isHeld;
  };
  EXPECT_TRUE(works(G) && works(H));
  EXPECT_FALSE(works(W) || works(UpArrow));
  Press(G);
  Frame();
  EXPECT_EQ(Service().CapturePressedKey()->Key, G);
  Release(G);
  Frame();

  Begin();
  EXPECT_TRUE(works(G));
  EXPECT_FALSE(works(W) || works(UpArrow) || works(H));
  // The setting's name is query, action and slot put together. A key name that cannot be read
  // leaves the default W in the slot.
  PlayerPrefs::SetString(query.ToText() + forward.ToText() + "0", "NoSuchKey");
  Begin();
  EXPECT_TRUE(works(W)) << "the default key stays";

  Service().ResetBindings();
  EXPECT_TRUE(works(W) && works(UpArrow));
  EXPECT_EQ(Service().FindBinding(forward, query)->Keys, (std::vector{W, UpArrow}));
  EXPECT_FALSE(Service().FindBinding(forward, {"Forward", "Elsewhere"}));
}
