/*
 * Runs whole games through their start and checks the order of the load steps, the screens for
 * broken configuration, endpoints, updates and server data, and the clean-up at the end. Most
 * tests build a GameRun on a practice machine, change files, arguments or server state, and then
 * run frames until a screen or state appears. This order works because constructing a GameRun runs
 * no frame, so the start finds what the test has put in place by then. Tests that provoke errors
 * announce their number with ExpectErrors beforehand.
 */
#include <gmock/gmock.h>
#include <malloc.h>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "app/scenes/error_reporter.h"
#include "app/scenes/scene_loader.h"
#include "app/start/boot_behaviour.h"
#include "app/start/composition.h"
#include "battle/vehicle/body/combined_parts.h"
#include "framework/entities/configured_entities.h"
#include "framework/install.h"
#include "model/vehicle/shown_vehicle.h"
#include "net/sharing/net_client.h"
#include "platform/core/testing.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/ui/slider.h"
#include "practice/practice_player.h"
#include "services/application/app_platform.h"
#include "services/boot/load_step.h"
#include "services/config/language_setting.h"
#include "support/expected_errors.h"
#include "support/http_server.h"
#include "ui/tooltips/tooltip.h"

using namespace game;
using test::GameRun;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct GameStart : testing::Test {
  // Outlives the games in the test bodies, whose destructors still run frames on it and take
  // themselves off its list.
  test::PracticeMachine machine;
};

// Matches the entities that carry PartsShownMarker. The memory test waits for six of them before
// it leaves the battle.
struct VehicleNode : Node {
  Has<PartsShownMarker> Shown;
};

// A step without work, so that the module test can count steps and nothing else happens.
struct Idle : LoadStep {
  void Run() override {}
  bool EndsWithRun() const override { return true; }
};

}  // namespace

TEST_F(GameStart, StartRunsItsStepsInOrderAndConnects) {
  GameRun run(machine);
  std::vector<std::string> steps;
  // A null step is recorded as "-". The expected list has one after each of its two groups of
  // steps.
  SequentialLoader::StepBegins().AddListener(
      [&](ILoadStep* step) { steps.emplace_back(step ? ClassOf(*step).Name : "-"); });
  SceneManager::SceneLoaded().AddListener([&](Scene scene) {
    if (scene.Name() == SceneNames[0]) steps.clear();  // removes the steps of the launcher
  });
  EXPECT_TRUE(run.Until(&GameRun::IsConnected));
  // ElementsAre compares the order and the number, so a step that is added, dropped or moved fails
  // here.
  EXPECT_THAT(
      steps, ElementsAre("LogResetStep", "LogConfigStep", "CrashReportForwarder", "ProtocolServiceStep",
                         "YamlServiceStep", "ConfigRepositoryStep", "FrameworkStep", "EmptyLoadStep",
                         "FrameworkHookStep", "BattleTemplatesStep", "StartupServicesStep", "-", "NetworkModule",
                         "BootConfig", "EndpointSettingsStep", "RemoteStatusStep", "ClientSettingsStep",
                         "RemoteConfigStep", "CatalogueFetchStep", "TemplateRegistrationModule", "InstallerStep", "-"));
  EXPECT_TRUE(Object::FindObjectOfType<BootBehaviour>()->IsDone());
}

TEST_F(GameStart, GameUsesTheSystemLanguageByDefault) {
  // Both cases run on a German system. The second sets "en" explicitly and expects the English
  // tooltip in spite of it.
  for (auto [chosen, expected, back] : {std::array{"", "de", "Zurück"}, {"en", "en", "Back"}}) {
    test::PracticeMachine fresh;
    GameRun run(fresh);
    ApplicationData().SystemLanguage = SystemLanguage::German;
    LanguageSetting::Set(chosen);
    run.Click("Bar/Settings");
    EXPECT_EQ(GameRun::Shown("Bar/Back")->GetComponent<TooltipSource>()->Text, back);
    EXPECT_EQ(LanguageSetting::Current(), expected);
  }
}

TEST_F(GameStart, DamagedConfigurationOpensTheErrorScreen) {
  GameRun run(machine);
  test::ExpectErrors(2);
  const std::filesystem::path config = AppPlatform::InstallFolderFile();
  std::filesystem::remove(config);  // only removes the link to the real file
  // A real directory takes the place of the link, so the broken file lands in this installation
  // and not in the content that all runs share.
  Directory::Create(config / "cards");
  File::WriteAllText(config / "cards/config.yml", "a: 1\nb: [2");
  ASSERT_TRUE(run.Until([] { return GameRun::TextOf("Error/Window/Title") == "The game cannot start"; }, 20));
  EXPECT_THAT(LogLines(),
              Contains(testing::Field(&LogLine::Text, testing::HasSubstr("cards/config.yml, line 2, column"))));
}

TEST_F(GameStart, StartCreatesTheEntitiesOfTheConfiguration) {
  GameRun run(machine);
  // Resolves the link before it is removed, since afterwards nothing here leads to the shared
  // content.
  const std::filesystem::path config = AppPlatform::InstallFolderFile(), original = read_symlink(config);
  std::filesystem::remove(config);
  // Works on a private copy, because writing through the link would change the configuration of
  // other runs.
  std::filesystem::copy(original, config, std::filesystem::copy_options::recursive);
  Directory::Create(config / "entities");
  File::WriteAllText(config / "entities/config.yml", "list:\n- path: tips\n  value: 32258");
  ASSERT_TRUE(run.Until(&GameRun::IsConnected));
  // The id is computed from the path alone, so the lookup only succeeds if the start has created
  // an entity for the new entry.
  EXPECT_EQ(EntityLookup::GetEntityById(ConfigEntityIds::IdForPath("tips")).Name(), "tips");
}

TEST_F(GameStart, ExceptionDuringTheStartOpensTheErrorScreen) {
  GameRun run(machine);
  const std::filesystem::path config = AppPlatform::InstallFolderFile(), original = read_symlink(config);
  std::filesystem::remove(config);
  std::filesystem::copy(original, config, std::filesystem::copy_options::recursive);
  // The last character of "25O" is a letter. The text is well-formed YAML but no number, so the
  // failure comes later than a syntax error and has another title.
  File::WriteAllText(config / "menutables/config.yml", "upgradeLevels: {points: [25O]}");
  test::ExpectErrors(3);
  EXPECT_TRUE(run.Until([] { return GameRun::TextOf("Error/Window/Title") == "Unexpected error"; }, 300));
}

TEST_F(GameStart, EachErrorIsUploadedOnce) {
  GameRun run(machine);
  test::HttpServer logs;
  const std::filesystem::path folder = Application::StreamingAssetsPath();
  // This is a link as well, so the shared assets stay untouched. A real folder with its own
  // logging.xml replaces it before the first frame.
  std::filesystem::remove(folder);
  Directory::Create(folder);
  File::WriteAllText(folder / "logging.xml", FormatText(R"(<logging>
      <appender name='console' type='EngineConsoleAppender'/><appender name='server' type='LogUploadAppender' url='{0}'/>
      <root level='Error'><appender name='console'/><appender name='server'/></root></logging>)",
                                                        logs.Url("/log")));
  ASSERT_TRUE(run.Until(&GameRun::IsConnected));
  test::ExpectErrors(4);  // the engine's error is shown again with its stack trace
  for (int i = 0; i < 2; ++i) Log::LoggerOf<GameStart>().Error("wrong");
  Debug::LogError("from the engine");
  // Frames take no real time once the game is connected, so the sleep gives the uploads time to
  // arrive. The result is not needed, as the number is checked next.
  run.Until([&] { return usleep(500), logs.Requests().size() >= 3; }, 100);
  // Two logged errors and one from the engine make three requests. The fourth expected error is
  // the repeat with the stack trace, which must not be uploaded.
  EXPECT_EQ(logs.Requests().size(), 3u);
}

TEST_F(GameStart, ClosedServiceIsReportedBeforeConnecting) {
  GameRun run(machine);
  test::ExpectErrors(1);
  machine.Web.SetStatus(3);
  EXPECT_TRUE(run.Until([] { return GameRun::TextOf("Error/Window/Title") == "Maintenance"; }));
  // Gives the game one more second in which it could still connect behind the error screen.
  // Player() has to throw after it, as there is no player to return.
  run.Run(1);
  EXPECT_THROW(machine.Server.Player(), InvalidOperationError) << "the game must not connect to a closed service";
}

TEST_F(GameStart, UpdateShowsItsProgressAndItsFailure) {
  test::HttpServer packages;
  // The body has 1,048,576 bytes and stalls after 600,000, which is about 57 %. The bar therefore
  // passes 0.5 and then stands still for the screen check.
  packages.Answer("/slow", {.Body = std::string(1 << 20, 'x'), .StallAfter = 600'000});
  const auto offer = [&](std::string_view package) {
    machine.Web.SetNewestBuild(
        FormatText("version: next\npackageUrl: {0}\nexecutableName: game\n", packages.Url(package)));
  };
  {
    // The block ends this game before the next one starts, since this machine shares its static
    // state with a single game.
    GameRun run(machine);
    offer("/slow");
    EXPECT_TRUE(run.Until([&] {
      const auto bar = GameRun::Shown("Updater/Progress");
      return bar && bar->GetComponent<Slider>()->Value() > 0.5f;
    }));
    run.Look("update");
  }
  GameRun run(machine);
  // No answer is registered for this path, so the download fails.
  offer("/missing");
  test::ExpectErrors(2);
  EXPECT_TRUE(run.Until([] { return GameRun::TextOf("Error/Window/Title") == "Update failed"; }));
  run.Look("update-failed");
}

TEST_F(GameStart, InvalidServerDataIsReportedAsAServerError) {
  GameRun run(machine);
  ASSERT_TRUE(run.Until([] { return GameRun::IsConnected() && GameRun::Shown("Screens/Home"); }));
  test::ExpectErrors(3);
  // Sends raw bytes that form no valid message. The game is already connected and on the home
  // screen, so the error falls into normal play and not into the start.
  machine.Server.Player().Client.SendBytes(std::vector<std::uint8_t>(10, 'H'));
  EXPECT_TRUE(
      run.Until([] { return GameRun::TextOf("Error/Window/Title") == "Unexpected answer from the server"; }, 200));
}

TEST_F(GameStart, InvalidEndpointOpensTheErrorScreen) {
  GameRun run(machine);
  test::ExpectErrors(2);
  // Replaces the valid port that GameRun has passed. The arguments are read during the frames, so
  // this change still takes effect.
  ApplicationData().Arguments = {"game", "-endpoint=eu_1"};
  EXPECT_TRUE(run.Until([] { return GameRun::TextOf("Error/Window/Title") == "The game cannot start"; }, 20));
}

TEST_F(GameStart, PointerTurnsTheVehicleOnTheHomeScreen) {
  GameRun run(machine);
  ASSERT_TRUE(run.Until([] { return GameRun::IsConnected() && GameRun::Shown("Home/Turntable"); }));
  run.Run(2);
  const Ref<Transform> vehicle = Object::FindObjectOfType<VehicleModelRoot>()->GetTransform();
  const Vector2 middle = ScreenPointOf(GameRun::Shown("Home/Turntable"));
  auto yaw = [&] { return vehicle->LocalEulerAngles().Y; };
  MovePointer(middle.X, middle.Y);
  Scroll(-2);
  run.Frame();
  EXPECT_NEAR(yaw(), 30, 0.01);

  PressMouse(0);
  run.Frame();
  // These are distances from the middle, not steps: the pointer ends 21 pixels to the left. At one
  // degree for each pixel, the yaw goes from 30 to 51.
  for (float moved : {20, 21}) {
    MovePointer(middle.X - moved, middle.Y);
    run.Frame();
  }
  EXPECT_NEAR(yaw(), 51, 0.01);
  // The last move was 1 degree in a frame of 1/60 s, so the vehicle is released at 60 degrees/s.
  // Damping without an end would add 60 / 2 = 30 degrees; 26.5 is less because the turning stops
  // at a small remaining speed.
  ReleaseMouse(0);
  run.Run(2);
  EXPECT_NEAR(yaw(), 51 + 26.5, 1);  // 60 degrees/s, damped by 2/s until it is nearly 0
}

TEST_F(GameStart, OnlyEnabledStepsOfActiveObjectsAreModules) {
  Runtime runtime;
  auto boot = GameObject::Create("Boot", [](GameObject& object) {
    object.AddComponent<BootBehaviour>()->SetEnabled(false);  // disabled, so that it does not start
    // Of the three Idle steps only the one on the active child counts: this one is disabled, and
    // the last one sits on an inactive object.
    object.AddComponent<Idle>()->SetEnabled(false);
    object.Child("Active", [](GameObject& child) { child.AddComponent<Idle>(); });
    object.Child("Inactive", [](GameObject& child) { child.AddComponent<Idle>(); })->SetActive(false);
  });
  EXPECT_EQ(boot->GetComponent<BootBehaviour>()->CreateModules().size(), 2u);  // the network and one enabled step
}

// The matcher prints the elements of a list that is not empty, so a failure shows which lists were
// forgotten.
TEST(Composition, EveryInstallListIsRun) { EXPECT_THAT(Composition::ForgottenLists(), IsEmpty()); }

// Runs the launcher, the menu, a battle, another scene and the menu again, then ends the game. After the first rounds,
// the use of memory must not grow.
TEST(GameStartAndEnd, RepeatedStartsDoNotLeakMemory) {
  std::size_t before = 0;
  for (int round = 0; round < 50; ++round) {
    {
      // The machine and the game live in this inner block, so that both are gone before the live
      // objects are counted.
      test::PracticeMachine machine;
      GameRun run(machine);
      SelfDrive::PressesPlay() = true;
      ASSERT_TRUE(run.Until([] { return EngineState::IsRunning() && IEngine::Select<VehicleNode>().size() == 6; }));
      // Leaving the battle for another scene must close the connection within one frame. Loading
      // the first scene afterwards must open a new one.
      SceneLoader::LoadScene(SceneNames[1]);
      run.Frame();
      EXPECT_FALSE(Injected<INetClient>()->IsConnected());
      SceneLoader::LoadScene(SceneNames[0]);
      ASSERT_TRUE(run.Until(&GameRun::IsConnected)) << "round " << round;
      // Quits by hand, so that the engine's end can be checked while the run still exists. The
      // frame sets hasQuit, and the destructor then skips its last look at the screen.
      Application::Quit();
      run.Frame();
      EXPECT_FALSE(EngineState::Exists());
    }
    EXPECT_EQ(LiveObjects<Object>(), 0u) << "round " << round;
    // Taken after ten rounds, so that memory which is allocated once and kept does not count as
    // growth. Rounds 10 to 49 remain, which are the 40 in the limit below.
    if (round == 9) before = mallinfo2().uordblks;
  }
  EXPECT_LT(mallinfo2().uordblks, before + 40 * 1000);  // less than 1 KB for each later round
}
