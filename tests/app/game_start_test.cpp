#include <gmock/gmock.h>
#include <malloc.h>

#include "app/boot_behaviour.h"
#include "app/composition.h"
#include "app/game_run.h"
#include "app/practice/self_drive.h"
#include "app/scene_loader.h"
#include "battle/world/combined_parts.h"
#include "framework/install.h"
#include "net/connection/net_client.h"
#include "platform/core/testing.h"
#include "services/boot/load_step.h"

using namespace game;
using test::GameRun;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct GameStart : testing::Test {
  test::PracticeMachine machine;
};

struct VehicleNode : Node {
  Has<PartsShownMarker> Shown;
};

struct Idle : LoadStep {
  void Run() override {}
  bool EndsWithRun() const override { return true; }
};

}  // namespace

TEST_F(GameStart, RunsItsStepsInOrderAndConnects) {
  GameRun run(machine);
  std::vector<std::string> steps;
  SequentialLoader::StepBegins().AddListener(
      [&](ILoadStep* step) { steps.emplace_back(step ? ClassOf(*step).Name : "-"); });
  SceneManager::SceneLoaded().AddListener([&](Scene scene) {
    if (scene.Name() == SceneNames[0]) steps.clear();  // those of the launcher
  });
  EXPECT_TRUE(run.Until(&GameRun::IsConnected));
  EXPECT_THAT(
      steps, ElementsAre("LogResetStep", "LogConfigStep", "CrashReportForwarder", "ProtocolServiceStep",
                         "YamlServiceStep", "ConfigRepositoryStep", "FrameworkStep", "EmptyLoadStep",
                         "FrameworkHookStep", "BattleTemplatesStep", "StartupServicesStep", "-", "NetworkModule",
                         "BootConfig", "EndpointSettingsStep", "RemoteStatusStep", "ClientSettingsStep",
                         "RemoteConfigStep", "CatalogueFetchStep", "TemplateRegistrationModule", "InstallerStep", "-"));
  EXPECT_TRUE(Object::FindObjectOfType<BootBehaviour>()->IsDone());
}

TEST_F(GameStart, ModulesAreTheEnabledStepsOfTheActiveObjects) {
  Runtime runtime;
  auto boot = GameObject::Create("Boot", [](GameObject& object) {
    object.AddComponent<BootBehaviour>()->SetEnabled(false);  // it does not start here
    object.AddComponent<Idle>()->SetEnabled(false);
    object.Child("Active", [](GameObject& child) { child.AddComponent<Idle>(); });
    object.Child("Inactive", [](GameObject& child) { child.AddComponent<Idle>(); })->SetActive(false);
  });
  EXPECT_EQ(boot->GetComponent<BootBehaviour>()->CreateModules().size(), 2u);  // with the network
}

TEST(Composition, RunsTheListsOfAllFeatures) { EXPECT_THAT(Composition::ForgottenLists(), IsEmpty()); }

// Launcher, menu, battle, another scene and back, end: after the first rounds nothing more is left behind than before.
TEST(GameStartAndEnd, CanBeRepeated) {
  std::size_t before = 0;
  for (int round = 0; round < 50; ++round) {
    {
      test::PracticeMachine machine;
      GameRun run(machine);
      SelfDrive::PressesPlay() = true;
      ASSERT_TRUE(run.Until([] { return EngineState::IsRunning() && IEngine::Select<VehicleNode>().size() == 6; }));
      SceneLoader::LoadScene(SceneNames[1]);
      run.Frame();
      EXPECT_FALSE(Injected<INetClient>()->IsConnected());
      SceneLoader::LoadScene(SceneNames[0]);
      ASSERT_TRUE(run.Until(&GameRun::IsConnected)) << "round " << round;
      Application::Quit();
      run.Frame();
      EXPECT_FALSE(EngineState::Exists());
    }
    EXPECT_EQ(LiveObjects<Object>(), 0u) << "round " << round;
    if (round == 9) before = mallinfo2().uordblks;
  }
  EXPECT_LT(mallinfo2().uordblks, before + 40 * 1000);  // less than 1 KB for each further round
}
