/*
 * Checks how a frame runs behaviours: their order, the clock of fixed steps, and what still runs
 * after an exception. Behaviours append their calls to the shared list `calls`, and a test takes
 * the list after each stage and compares it with the expected order. The list outlives a test, so
 * a test that reads it clears it first.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

std::vector<std::string> calls;
// Empties the list while returning it, so the next check sees only later calls.
std::vector<std::string> Take() { return std::exchange(calls, {}); }
using Calls = std::vector<std::string>;

// `Place` makes each order a separate component type, so a test picks the order of an object with
// `Ordered<10>` or `Ordered<-10>`.
template <int Place>
struct Ordered : Behaviour {
  int Order() const override { return Place; }
  void Awake() override { calls.push_back("wake " + Name()); }
  void Update() override { calls.push_back(Name()); }
  void OnApplicationQuit() override { calls.push_back("quit " + Name()); }
};

struct Clock : Behaviour {
  std::vector<float> Fixed, FixedLevel, FixedDelta, Updates;
  void FixedUpdate() override {
    Fixed.push_back(Time::Now());
    FixedLevel.push_back(Time::TimeSinceLevelLoad());
    FixedDelta.push_back(Time::DeltaTime());
  }
  void Update() override { Updates.push_back(Time::Now()); }
};

struct Faulty : Behaviour {
  void Update() override {
    calls.push_back("fault");
    throw InvalidOperationError("jammed");
  }
};

}  // namespace

TEST(FrameRules, BehavioursRunByOrderThenByTheTimeOfWaking) {
  calls.clear();
  Runtime runtime;
  GameObject::Create("Scene", [](GameObject& root) {
    root.Child("late", [](GameObject& o) { o.AddComponent<Ordered<10>>(); });
    root.Child("a", [](GameObject& o) { o.AddComponent<Ordered<0>>(); });
    root.Child("b", [](GameObject& o) { o.AddComponent<Ordered<0>>(); });
    root.Child("early", [](GameObject& o) { o.AddComponent<Ordered<-10>>(); });
  });
  EXPECT_EQ(Take(), (Calls{"wake late", "wake a", "wake b", "wake early"}))
      << "`Order` does not change the order of waking";
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Calls{"early", "a", "b", "late"}));
  GameObject::Find("a")->SetActive(false);
  runtime.Frame(0.1f);
  GameObject::Find("Scene")->GetTransform()->Find("a")->GetGameObject()->SetActive(true);
  // Drops the calls of the frame in which `a` was inactive.
  Take();
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Calls{"early", "a", "b", "late"})) << "activating an object again does not change its place";
  Frame::RequestQuit(0);
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Calls{"early", "a", "b", "late", "quit early", "quit a", "quit b", "quit late"}));
}

TEST(FrameRules, FixedStepsHaveTheirOwnClock) {
  Runtime runtime;
  auto clock = GameObject::Create("Clock")->AddComponent<Clock>();
  runtime.Frame(0.05f);
  runtime.Frame(0.05f);
  // Steps are 0.02 s long: the first frame reaches 0.05 s and runs the steps at 0.02 and 0.04, the
  // second reaches 0.1 s and runs those at 0.06, 0.08 and 0.1.
  ASSERT_EQ(clock->Fixed.size(), 5u);
  for (int i = 0; i < 5; ++i) {
    EXPECT_FLOAT_EQ(clock->Fixed[i], 0.02f * (i + 1));
    EXPECT_FLOAT_EQ(clock->FixedLevel[i], 0.02f * (i + 1));
    EXPECT_EQ(clock->FixedDelta[i], 0.02f);
  }
  EXPECT_EQ(clock->Updates, (std::vector<float>{0.05f, 0.1f}));

  // With a time scale of 0, a frame of 1 s adds no game time, so no fixed step falls due, but the
  // unscaled time and the frame count go on.
  Time::SetTimeScale(0);
  runtime.Frame(1);
  EXPECT_EQ(clock->Fixed.size(), 5u);
  EXPECT_EQ(Time::DeltaTime(), 0);
  EXPECT_EQ(Time::UnscaledDeltaTime(), 1);
  EXPECT_EQ(Time::FrameCount(), 3);
}

TEST(FrameRules, AnExceptionDoesNotStopOtherBehaviours) {
  calls.clear();
  Runtime runtime;
  GameObject::Create("faulty")->AddComponent<Faulty>();
  GameObject::Create("sound")->AddComponent<Ordered<0>>();
  Take();
  // One error for each of the two frames. `faulty` is created first and updates first, so the
  // exception comes before the update of `sound`.
  test::ExpectErrors(2);
  runtime.Frame(0.1f);
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Calls{"fault", "sound", "fault", "sound"}))
      << "a behaviour that failed is called again in the next frame";
}
