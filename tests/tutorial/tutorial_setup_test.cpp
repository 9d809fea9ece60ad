/*
 * Checks how tutorials described in configuration documents become entities at sign-in, and what
 * removes or completes them. The fixture fills a temporary folder, loads it into the configuration
 * repository and lists document names on the user. A test then signs in through a lobby event and
 * counts entities by component. Removing CurrentUserComponent plays the sign-out, and adding it
 * back allows another sign-in within the same test.
 */
#include "tutorial/tutorial_setup.h"

#include <fstream>

#include "menus/items/item_world.h"
#include "model/user/user_components.h"
#include "platform/machine/application.h"
#include "tutorial/tutorial_world.h"

using namespace game;

namespace {

using namespace test;

/// The server names one tutorial with two steps.
class TutorialSetup : public WithTutorials<ItemTest> {
 protected:
  TutorialSetup() : WithTutorials({"RegisterTutorialTemplates"}) {
    std::filesystem::create_directories(folder);
    // The game's own documents are linked in, because the repository is loaded from this one
    // folder and needs them beside the test's documents.
    for (auto& document : std::filesystem::directory_iterator(
             std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/config"))
      std::filesystem::create_symlink(document.path(), folder / document.path().filename());
    // AddTrigger(11) computes its tutorial as 11 / 10 * 10 = 10, so this id and the step ids 11
    // and 12 have to stay in the same ten.
    Write("first", R"(
definition:
  key: first tutorial
  prefix: first/
  steps: {one: 30466, two: 30466}
  forPlayers: false
tutorial: {tutorialId: 10}
)");
    Write("first/one", "step: {stepId: 11, text: Look}\n");
    Write("first/two", "step: {stepId: 12, text: Act, isOptional: true}\n");
    Cast<ConfigRepository>(*Injected<IConfigProvider>()).LoadFrom(folder);
    // The fixture writes no document called "none", the step stands before its tutorial, and
    // "first/two" is not listed. The tests still expect one tutorial with both steps.
    user.AddComponentOf<TutorialStepNamesComponent>().Names = {"none", "first/one", "first"};
  }
  ~TutorialSetup() override {
    // The arguments are shared by the whole process, so a skip switch left here would reach later
    // tests.
    ApplicationData().Arguments = {"game"};
    // Deletes the links without following them, so the real configuration stays. The next test in
    // this process uses the same path, and creating a link that already exists would throw.
    std::filesystem::remove_all(folder);
  }

  void SignIn() { Engine().ScheduleEventOfType<LobbyReadyEvent>(user); }
  template <class C>
  static std::size_t CountOf() {
    return IEngine::Select<NodeWith<C>>().size();
  }

 private:
  void Write(const std::string& document, const std::string& text) {
    std::filesystem::create_directories(folder / document);
    std::ofstream(folder / document / "config.yml") << text;
  }
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / FormatText("tutorials-{0}", static_cast<int>(getpid()));
};

TEST_F(TutorialSetup, TutorialFromTheServerRunsUntilTheUserSignsOut) {
  SignIn();
  ASSERT_EQ(CountOf<TutorialComponent>(), 1u);
  AddTrigger(11);
  Run(0.5f);
  EXPECT_EQ(Said(), "Look");
  EXPECT_EQ(overlay->StepPanel->PageLabel->Content(), "1 / 2");
  EXPECT_EQ(CountOf<OptionalStepMarker>(), 1u);
  // Signing out must remove the entities even in the middle of a step.
  user.RemoveComponentOf<CurrentUserComponent>();
  EXPECT_EQ(CountOf<TutorialComponent>() + CountOf<TutorialStepComponent>(), 0u);
}

TEST_F(TutorialSetup, ServerEndsATutorialThatIsNotRunning) {
  // Without a trigger no step has started, and the server's event completes the tutorial at once.
  // With step 11 running, the same event must leave it uncompleted.
  for (bool isRunning : {false, true}) {
    SignIn();
    if (isRunning) AddTrigger(11);
    Run(0.5f);
    TutorialIdEvent known;
    known.Id = 10;
    Engine().ScheduleEvent(known, user);
    EXPECT_EQ(CountOf<TutorialCompletedComponent>(), isRunning ? 0u : 1u);
    user.RemoveComponentOf<CurrentUserComponent>();
    user.AddComponentOf<CurrentUserComponent>();
  }
}

TEST_F(TutorialSetup, CompletedAndUnwantedTutorialsDoNotRun) {
  struct Case {
    const char* Name;
    std::function<void()> Prepare;
    std::size_t Tutorials, Completed, Steps, DoneSteps;
  };
  // The order matters, since nothing resets the user between cases: the first adds the history
  // that the next two change, and the last clears the switch set before it. An old player gets a
  // completed tutorial without steps, while "done before" keeps both steps, marked as done.
  const Case cases[] = {
      {"a newcomer", [&] { user.AddComponentOf<TutorialHistoryComponent>(); }, 1, 0, 2, 0},
      {"done before", [&] { user.GetComponentOf<TutorialHistoryComponent>().Done = {"first tutorial"}; }, 1, 1, 2, 2},
      {"an old player", [&] { user.GetComponentOf<TutorialHistoryComponent>().HoursPlayed = 5; }, 1, 1, 0, 0},
      {"switched off", [] { ApplicationData().Arguments = {"game", std::string(SkipTutorialsSwitch)}; }, 0, 0, 0, 0},
      {"disabled",
       [&] {
         ApplicationData().Arguments = {"game"};
         user.AddComponentOf<TutorialsDisabledComponent>();
       },
       0, 0, 0, 0}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.Name);
    each.Prepare();
    SignIn();
    EXPECT_EQ(CountOf<TutorialComponent>(), each.Tutorials);
    EXPECT_EQ(CountOf<TutorialCompletedComponent>(), each.Completed);
    EXPECT_EQ(CountOf<TutorialStepComponent>(), each.Steps);
    EXPECT_EQ(CountOf<StepDoneComponent>(), each.DoneSteps);
    user.RemoveComponentOf<CurrentUserComponent>();
    user.AddComponentOf<CurrentUserComponent>();
  }
}

}  // namespace
