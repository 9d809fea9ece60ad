/*
 * Checks when SceneManager carries out loads and unloads: requests are queued, and the scenes
 * change at the end of Runtime::Frame. Resident behaviours and a SceneLoaded listener append to
 * the shared list events, which Take returns and empties, so each comparison covers just what
 * happened since the last Take. The order of the entries is the main thing under test.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

using Events = std::vector<std::string>;
Events events;
Events Take() { return std::exchange(events, {}); }

struct Resident : Behaviour {
  // Runs at the end of Awake, after the event is written, so an object whose React throws still
  // appears in the list.
  std::function<void(Resident&)> React;
  void Awake() override {
    events.push_back(Name() + " wakes in " + SceneManager::GetActiveScene().Name());
    if (React) React(*this);
  }
  void Start() override { events.push_back(Name() + " starts"); }
  void OnDestroy() override { events.push_back(Name() + " goes"); }
};

void Build(const char* name, std::function<void(Resident&)> react = {}) {
  // The callback runs before Awake, which is why React is already set when the object wakes.
  GameObject::Create(name, [&](GameObject& o) { o.AddComponent<Resident>()->React = react; });
}

class ScenesTest : public testing::Test {
 protected:
  ScenesTest() {
    // The list is global and outlives the fixture, so entries of an earlier test must go. The
    // member runtime is constructed before this body, so a game exists when the scenes and the
    // listener are registered.
    events.clear();
    SceneManager::Define("Menu", [] { Build("menu"); });
    SceneManager::Define("Battle", [] { Build("tank"), Build("map"); });
    SceneManager::SceneLoaded().AddListener([](Scene scene) { events.push_back(scene.Name() + " loaded"); });
  }
  Runtime runtime;
};

}  // namespace

TEST_F(ScenesTest, ALoadDestroysEverythingExceptKeptObjects) {
  Build("guest");
  Build("kept");
  Object::DontDestroyOnLoad(GameObject::Find("kept"));
  // Lets both objects start now, so that their start events do not mix with those of the load.
  runtime.Frame(0.1f);
  Take();
  SceneManager::LoadScene("Menu");
  EXPECT_EQ(Take(), Events()) << "code after the call runs in the old scene";
  runtime.Frame(0.1f);
  // Old objects go first, then the new ones wake with their scene already active, and the listener
  // is told last. "kept" is missing because it survives.
  EXPECT_EQ(Take(), (Events{"guest goes", "menu wakes in Menu", "Menu loaded"}));
  EXPECT_EQ(Time::TimeSinceLevelLoad(), 0);
  EXPECT_EQ(SceneManager::SceneCount(), 1);
  // Objects that woke at the end of one frame start in the next.
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), Events{"menu starts"});

  auto operation = SceneManager::LoadSceneAsync("Battle", LoadSceneMode::Additive);
  EXPECT_FALSE(operation->IsDone());
  runtime.Frame(0.1f);
  EXPECT_TRUE(operation->IsDone());
  Take();
  EXPECT_EQ(SceneManager::SceneCount(), 2);
  // An additive load leaves the active scene as it was.
  EXPECT_EQ(SceneManager::GetActiveScene().Name(), "Menu");
  EXPECT_EQ(GameObject::Find("tank")->Scene(), SceneManager::GetSceneByName("Battle"));
  EXPECT_EQ(SceneManager::GetSceneByName("Battle").GetRootGameObjects().size(), 2u);

  // "map" now belongs to Menu and therefore outlives Battle.
  SceneManager::MoveGameObjectToScene(GameObject::Find("map"), SceneManager::GetActiveScene());
  SceneManager::UnloadSceneAsync("Battle");
  runtime.Frame(0.1f);
  // Both objects get their Start in this frame, because the unload waits for its end.
  EXPECT_EQ(Take(), (Events{"tank starts", "map starts", "tank goes"}));
  EXPECT_TRUE(GameObject::Find("map"));
  EXPECT_FALSE(SceneManager::GetSceneByName("Battle").IsValid());
}

TEST_F(ScenesTest, UnknownScenesAreLoggedErrors) {
  test::ExpectErrors(2);
  EXPECT_FALSE(SceneManager::LoadSceneAsync("Nowhere"));
  // Menu is defined but not loaded, so there is nothing to unload.
  EXPECT_FALSE(SceneManager::UnloadSceneAsync("Menu"));
  EXPECT_EQ(Scene(), SceneManager::GetSceneByName("Menu"));
}

TEST_F(ScenesTest, ErrorsInAwakeAreLoggedAndTheSceneIsLoaded) {
  SceneManager::Define("Broken", [] {
    Build("first", [](Resident&) { throw InvalidOperationError("no boots"); });
    Build("second");
    Build("third", [](Resident&) { throw InvalidOperationError("no gloves"); });
  });
  auto operation = SceneManager::LoadSceneAsync("Broken");
  test::ExpectErrors(2);
  runtime.Frame(0.1f);
  EXPECT_TRUE(operation->IsDone());
  EXPECT_EQ(Take(),
            (Events{"first wakes in Broken", "second wakes in Broken", "third wakes in Broken", "Broken loaded"}));
  // The object stays in the scene, but the behaviour whose Awake threw is disabled.
  EXPECT_FALSE(GameObject::Find("first")->GetComponent<Resident>()->Enabled());
}

TEST_F(ScenesTest, AwakeCanLoadScenesAndDestroyObjects) {
  SceneManager::Define("Gate", [] {
    Build("gate", [](Resident& self) {
      // Requested while Gate is still loading, so it waits for the next frame. The Destroy below
      // takes effect in the same frame, after "Gate loaded".
      SceneManager::LoadScene("Menu");
      Object::Destroy(self.GetGameObject());
    });
  });
  SceneManager::LoadScene("Gate");
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Events{"gate wakes in Gate", "Gate loaded", "gate goes"}))
      << "the gate is destroyed before the next frame";
  EXPECT_EQ(SceneManager::GetActiveScene().Name(), "Gate");
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Events{"menu wakes in Menu", "Menu loaded"}));
}

TEST_F(ScenesTest, SeveralRequestsAreHandledInOrder) {
  SceneManager::LoadScene("Battle");
  SceneManager::LoadScene("Menu", LoadSceneMode::Additive);
  SceneManager::UnloadSceneAsync("Battle");  // fails, because the scene is not loaded yet
  test::ExpectErrors(1);
  runtime.Frame(0.1f);
  // Battle replaces the first scene, then Menu is added behind it, which gives the indices 0 and
  // 1.
  EXPECT_EQ(SceneManager::GetSceneAt(0).Name(), "Battle");
  EXPECT_EQ(SceneManager::GetSceneAt(1).Name(), "Menu");
  EXPECT_THROW(SceneManager::GetSceneAt(2), IndexError);

  auto child = GameObject::Find("map")->Child("tree");
  Object::DontDestroyOnLoad(child);  // fails, because only root objects can be kept
  SceneManager::LoadScene("Menu");
  runtime.Frame(0.1f);
  // "tree" goes down with its root "map" when Menu replaces both scenes.
  EXPECT_FALSE(child);
}

TEST_F(ScenesTest, QuittingCompletesTheFrame) {
  Build("last");
  runtime.Frame(0.1f);
  Frame::RequestQuit(3);
  // The first request wins, so the exit code stays 3.
  Frame::RequestQuit(4);
  Take();
  // The frame that quits still destroys the remaining objects before it returns false.
  EXPECT_FALSE(runtime.Frame(0.1f));
  EXPECT_EQ(Take(), Events{"last goes"});
  EXPECT_FALSE(runtime.Frame(0.1f));
  EXPECT_EQ(Frame::ExitCode(), 3);
}
