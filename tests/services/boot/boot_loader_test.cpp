/*
 * Checks the order of a start-up: load steps run one after the other, modules are initialized, the
 * engine starts, and then the modules are started. Steps, modules and the observing system write
 * words to the shared diary, and the tests compare the whole text. The engine is created by a step
 * and found through the ServiceRegistry, so the fixture resets the registry before and after each
 * test.
 */
#include "services/boot/boot_loader.h"

#include <gtest/gtest.h>

#include "framework/engine/engine.h"
#include "framework/needs/clock.h"
#include "platform/runtime/runtime.h"
#include "services/boot/engine_access.h"
#include "services/boot/engine_state.h"
#include "services/boot/framework_steps.h"
#include "services/loop/frame_tickers.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

std::string diary;

struct Part : PlainComponent {};

class Observer : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<Part> Thing;
  };
  Observer() {
    On<&Observer::Completed>();
    On<&Observer::Frame>();
    On<&Observer::Step>();
  }
  // Mode is 0 in a frame and 1 in a fixed step, which the diary shows as frame0 and step1.
  void Frame(FrameEvent&, PartNode&) { diary += FormatText("frame{0} ", FrameClock::Mode()); }
  void Step(FixedUpdateEvent&, PartNode&) { diary += FormatText("step{0} ", FrameClock::Mode()); }
  void Completed(BootCompletedEvent&, Each<Node> node) { diary += "completed by " + node->Entity->Name(); }
};

/// Creates the engine in a step of the start-up, like the game.
struct EngineStep : SimpleLoadStep<CompletesAtOnce> {
  // Reports whether an engine is already there, then registers the new one under both interfaces.
  void Run() override {
    diary += EngineState::Exists() ? "exists " : "none ";
    auto engine = std::make_shared<Engine>(nullptr, std::make_shared<GroupRegistry>());
    engine->RegisterSystem<Observer>();
    ServiceRegistry::Instance().Register<IEngineService>(engine);
    ServiceRegistry::Instance().Register<IEngineInternal>(engine);
  }
};
// Stays open until the test calls Complete, which is made public here for that.
struct SlowStep : SimpleLoadStep<CompletesItself> {
  void Run() override { diary += "slow "; }
  using SimpleLoadStep::Complete;
};

class Module : public Behaviour, public ILoadStep, public IInitializable {
 public:
  using Behaviour::Start;
  // Writes "prepared" if the engine is not running yet and "late" otherwise, so the diary proves
  // that Initialize comes before the engine's start.
  void Initialize() override {
    diary += Name() + (EngineState::IsRunning() ? " late " : " prepared ");
    if (Fails) throw FormatError("module");
  }
  void Start(std::function<void()> done) override {
    // An object without a FrameTicker writes "early" even while the engine runs.
    diary += Name() + (GetComponent<FrameTicker>() && EngineState::IsRunning() ? " runs " : " early ");
    done();
  }
  bool Fails = false;
};
struct Boot : BootLoader {};

class BootLoaderTest : public testing::Test {
 protected:
  BootLoaderTest() {
    diary.clear();
    ServiceRegistry::Reset();
  }
  ~BootLoaderTest() override { ServiceRegistry::Reset(); }

  Runtime runtime;
  Ref<GameObject> object = GameObject::Create("boot");
  Ref<BootLoader> loader = object->AddComponent<Boot>();
};

}  // namespace

TEST_F(BootLoaderTest, StepsRunBeforeModules) {
  object->AddComponent<Module>();
  // The disabled module and the one on the inactive child must leave no word in the diary.
  object->AddComponent<Module>()->SetEnabled(false);
  object->Child("child")->AddComponent<Module>();
  object->Child("inactive", [](GameObject& child) { child.AddComponent<Module>(); })->SetActive(false);
  auto slow = std::make_shared<SlowStep>();
  loader->Boot({std::make_shared<EmptyLoadStep>(), std::make_shared<EngineStep>(), slow},
               BootLoader::FindLoader(loader));
  EXPECT_EQ(std::exchange(diary, {}), "none slow ");
  EXPECT_FALSE(EngineState::IsRunning());
  EXPECT_FALSE(loader->IsDone());
  // Complete continues the start-up at once: both Initialize calls, then both Start calls, then
  // the completed event.
  slow->Complete();
  // FrameTicker is only on the boot object.
  EXPECT_EQ(diary, "boot prepared child prepared boot runs child early completed by Boot");
  EXPECT_TRUE(loader->IsDone());

  diary.clear();
  EngineAccess::CreateEntity("thing").AddComponentOf<Part>();
  runtime.Frame(0.04f);
  // 0.04 s holds two fixed steps, and they run before the frame.
  EXPECT_EQ(diary, "step1 step1 frame0 ");
}

TEST_F(BootLoaderTest, AFailingModuleStopsTheStart) {
  object->AddComponent<Module>()->Fails = true;
  // The exception leaves Boot, the engine does not start and no FrameTicker is added.
  EXPECT_THROW(loader->Boot({std::make_shared<EngineStep>()}, BootLoader::FindLoader(loader)), FormatError);
  EXPECT_FALSE(EngineState::IsRunning());
  EXPECT_FALSE(object->GetComponent<FrameTicker>());
}

TEST_F(BootLoaderTest, ADestroyedSceneIsNotBooted) {
  auto slow = std::make_shared<SlowStep>();
  loader->Boot({slow}, {});
  Object::DestroyImmediate(object);
  slow->Complete();  // neither engine nor error
  EXPECT_EQ(diary, "slow ");
}

TEST_F(BootLoaderTest, AccessWithoutAnEngineFails) {
  EXPECT_THROW(loader->Boot({}, {}), NullReferenceError);
  EXPECT_THROW(EngineAccess::CreateEntity("x"), NullReferenceError);
  test::ExpectErrors(1);
  // With no engine the callback is skipped, and an error is logged instead of thrown.
  EngineState::WithEngine([](IEngine&) { FAIL(); });
}

TEST_F(BootLoaderTest, ComponentsOfObjectsAreAttachedToAnEntity) {
  class Horn : public Behaviour, public IComponent {};
  class Bell : public Behaviour, public IComponent {};
  loader->Boot({std::make_shared<EngineStep>()}, {});
  object->AddComponent<Horn>();
  object->Child("child")->AddComponent<Bell>();
  IEntity& first = EngineAccess::CreateEntity("first");
  EngineState::AttachComponents(object, first);
  EXPECT_TRUE(first.HasComponentOf<Horn>());
  // AttachComponents takes the components of the object itself; AttachComponentsInChildren also
  // reaches Bell on the child.
  EXPECT_FALSE(first.HasComponentOf<Bell>());
  IEntity& second = EngineAccess::CreateEntity("second");
  EngineState::AttachComponentsInChildren(object, second);
  EXPECT_TRUE(second.HasComponentOf<Bell>());
}
