/*
 * Follows a parent and its child from waking to destruction and checks the sequence of callbacks.
 * Each `Witness` notes its object's name and the callback in the shared list `calls`, which
 * `TakeCalls` empties at each check. The expected lists show that a step finishes for both
 * objects, parent first, before the next step begins.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

std::vector<std::string> calls;

std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }

struct Witness : Behaviour {
  void Awake() override { Note("Awake"); }
  void OnEnable() override { Note("OnEnable"); }
  void Start() override { Note("Start"); }
  void FixedUpdate() override { Note("FixedUpdate"); }
  void Update() override { Note("Update"); }
  void LateUpdate() override { Note("LateUpdate"); }
  void OnDisable() override { Note("OnDisable"); }
  void OnDestroy() override { Note("OnDestroy"); }
  void OnApplicationQuit() override { Note("OnApplicationQuit"); }
  void Note(const std::string& what) { calls.push_back(GetGameObject()->Name() + "." + what); }
};

using Calls = std::vector<std::string>;

class FrameTest : public testing::Test {
 protected:
  ~FrameTest() override { calls.clear(); }
  Runtime runtime;
};

}  // namespace

TEST_F(FrameTest, ABehaviourGetsAllCallbacksInOrder) {
  auto lamp = GameObject::Create("a", [](GameObject& o) {
    o.AddComponent<Witness>();
    o.Child("b", [](GameObject& child) { child.AddComponent<Witness>(); });
    EXPECT_EQ(calls, Calls()) << "nothing wakes inside a build function";
  });
  EXPECT_EQ(TakeCalls(), (Calls{"a.Awake", "b.Awake", "a.OnEnable", "b.OnEnable"}));

  // 0.04 s holds two fixed steps of 0.02 s, so `FixedUpdate` runs twice, after `Start` and before
  // the single `Update`.
  runtime.Frame(0.04f);
  EXPECT_EQ(TakeCalls(), (Calls{"a.Start", "b.Start", "a.FixedUpdate", "b.FixedUpdate", "a.FixedUpdate",
                                "b.FixedUpdate", "a.Update", "b.Update", "a.LateUpdate", "b.LateUpdate"}));

  lamp->SetActive(false);
  runtime.Frame(0.01f);
  EXPECT_EQ(TakeCalls(), (Calls{"a.OnDisable", "b.OnDisable"}));
  lamp->SetActive(true);
  // Game time is now 0.055 s, short of the next fixed step at 0.06 s, so no `FixedUpdate` is
  // expected. `Start` does not run a second time either.
  runtime.Frame(0.005f);
  EXPECT_EQ(TakeCalls(), (Calls{"a.OnEnable", "b.OnEnable", "a.Update", "b.Update", "a.LateUpdate", "b.LateUpdate"}));

  // Destruction waits for the end of the next frame: until then the reference stays true and both
  // objects still get their updates.
  Object::Destroy(lamp);
  EXPECT_TRUE(lamp);
  EXPECT_EQ(TakeCalls(), Calls());
  runtime.Frame(0.001f);
  EXPECT_EQ(TakeCalls(), (Calls{"a.Update", "b.Update", "a.LateUpdate", "b.LateUpdate", "a.OnDisable", "b.OnDisable",
                                "a.OnDestroy", "b.OnDestroy"}));
  EXPECT_FALSE(lamp);
}
