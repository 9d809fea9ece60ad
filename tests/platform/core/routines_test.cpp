/*
 * Checks the order in which coroutines and delayed calls run across frames, and what ends them.
 * Worker writes a word to the shared list `steps` at each point of interest, and the tests run
 * frames by hand and compare what was added. A one-time callback, React, lets a test stop, start
 * or destroy things from inside a running routine or call. The tests expect a failing routine to
 * end without disturbing the others.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

using Steps = std::vector<std::string>;
Steps steps;
// Returns the steps and empties the list, so the next check sees just what came after this one.
Steps Take() { return std::exchange(steps, {}); }

struct Worker : Behaviour {
  std::shared_ptr<AsyncOperation> Operation = std::make_shared<AsyncOperation>();
  std::function<void()> React, AtEnd;

  // Goes through the kinds of wait in turn, with a step after each, so that a test can see in
  // which frame each wait ended.
  Routine Waits() {
    steps.push_back("begins");
    co_await NextFrame();
    steps.push_back("frame");
    co_await Seconds(0.2f);
    steps.push_back("seconds");
    co_await EndOfFrame();
    steps.push_back("end of frame");
    co_await Operation;
    steps.push_back("operation");
    // Waiting for an empty operation is allowed and lasts until the next frame.
    co_await std::shared_ptr<AsyncOperation>();
    steps.push_back("nothing");
    co_await StartCoroutine(Count("inner", 2));
    steps.push_back("routine");
  }
  // The name is taken by value because the routine outlives the call; a reference to the caller's
  // temporary string would dangle after the first wait.
  Routine Count(std::string name, int times) {
    for (int i = 1; i <= times; ++i) {
      steps.push_back(name + std::to_string(i));
      // React is emptied before it is called, so it runs once and may install a new one itself.
      if (React) std::exchange(React, nullptr)();
      co_await NextFrame();
    }
  }
  Routine Fails() {
    co_await NextFrame();
    throw InvalidOperationError("stuck");
  }
  void LateUpdate() override { steps.push_back("late"); }
  void OnDestroy() override {
    if (AtEnd) AtEnd();
  }

  void First() { Call("first"); }
  void Second() { Call("second"); }
  void Call(const char* what) {
    steps.push_back(what);
    if (React) std::exchange(React, nullptr)();
  }
};

class RoutinesTest : public testing::Test {
 protected:
  RoutinesTest() {
    // The list is global and could still hold steps of an earlier test.
    steps.clear();
    worker = GameObject::Create("Worker")->AddComponent<Worker>();
  }
  // Drops the "late" marks, for tests where the place of LateUpdate in the frame does not matter.
  Steps Frame(float seconds = 0.1f) {
    runtime.Frame(seconds);
    Steps made = Take();
    std::erase(made, "late");
    return made;
  }
  Runtime runtime;
  Ref<Worker> worker;
};

}  // namespace

TEST_F(RoutinesTest, WaitForTheGivenTime) {
  runtime.Frame(0.1f);
  Take();
  auto routine = worker->StartCoroutine(worker->Waits());
  EXPECT_EQ(Take(), Steps{"begins"}) << "a routine runs at once up to its first wait";
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Steps{"frame", "late"}));
  Time::SetTimeScale(0.5f);
  // At half speed, 0.3 s counts as 0.15 s of the 0.2 s wait. The next 0.1 s adds the missing 0.05
  // s.
  EXPECT_EQ(Frame(0.3f), Steps()) << "scaled time counts";
  runtime.Frame(0.1f);
  EXPECT_EQ(Take(), (Steps{"seconds", "late", "end of frame"}));
  worker->Operation->Complete();
  EXPECT_EQ(Frame(), Steps{"operation"});
  EXPECT_EQ(Frame(), (Steps{"nothing", "inner1"}));
  EXPECT_EQ(Frame(), Steps{"inner2"});
  EXPECT_FALSE(routine.IsDone());
  EXPECT_EQ(Frame(), Steps()) << "the inner routine ends";
  EXPECT_EQ(Frame(), Steps{"routine"}) << "the outer routine runs first, so it notices the end in the next frame";
  EXPECT_TRUE(routine.IsDone());
  // Stopping a routine that has already ended is allowed.
  worker->StopCoroutine(routine);
}

TEST_F(RoutinesTest, EndWithTheirObject) {
  auto object = worker->GetGameObject();
  worker->StartCoroutine(worker->Count("a", 9));
  worker->SetEnabled(false);
  Take();
  EXPECT_EQ(Frame(), Steps{"a2"}) << "disabling the behaviour does not stop its routines";
  object->SetActive(false);
  object->SetActive(true);
  EXPECT_EQ(Frame(), Steps()) << "deactivating the object ends its routines for good";

  object->SetActive(false);
  // An inactive object cannot start a routine: it comes back as done and not even its first step
  // runs.
  EXPECT_TRUE(worker->StartCoroutine(worker->Count("b", 9)).IsDone());
  EXPECT_EQ(Take(), Steps());

  object->SetActive(true);
  // OnDestroy tries to start a routine on an object that is still active, so the refusal must come
  // from the behaviour being destroyed.
  worker->AtEnd = [&] { worker->StartCoroutine(worker->Count("c", 9)); };
  Object::DestroyImmediate(worker);  // destroys only the behaviour: the object stays active
  EXPECT_EQ(Frame(), Steps());
  // One error for each of the two refused starts, b and c.
  test::ExpectErrors(2);
}

TEST_F(RoutinesTest, CanStopThemselvesAndOthers) {
  auto first = worker->StartCoroutine(worker->Count("a", 9));
  auto second = worker->StartCoroutine(worker->Count("b", 9));
  Take();
  // Runs inside the second step of a. That routine stops itself but still runs on to its next
  // wait, b is stopped before its turn in this frame, and c makes its first step at once.
  worker->React = [&] {
    worker->StopCoroutine(first);
    worker->StopCoroutine(second);
    worker->StartCoroutine(worker->Count("c", 1));
  };
  EXPECT_EQ(Frame(), (Steps{"a2", "c1"}));
  EXPECT_EQ(Frame(), Steps());

  worker->StartCoroutine(worker->Count("d", 9));
  // The routine destroys its own object while it is running, so its state must stay valid until it
  // reaches the next wait.
  worker->React = [&] { Object::DestroyImmediate(worker->GetGameObject()); };
  Take();
  EXPECT_EQ(Frame(), Steps{"d2"});
  EXPECT_EQ(Frame(), Steps());
}

TEST_F(RoutinesTest, AnErrorEndsTheRoutineAndIsLogged) {
  auto failing = worker->StartCoroutine(worker->Fails());
  worker->StartCoroutine(worker->Count("a", 9));
  Take();
  test::ExpectErrors(1);
  // The other routine goes on in the same frame in which the first one fails.
  EXPECT_EQ(Frame(), Steps{"a2"});
  EXPECT_TRUE(failing.IsDone());
}

TEST_F(RoutinesTest, TheOwnerCanBeDestroyedWhenAnErrorIsLogged) {
  worker->StartCoroutine(worker->Fails());
  Debug::LogMessageReceived().AddListener([&](const std::string&, const std::string&, LogType) {
    // Logging the error calls this listener, so the owner disappears while its failed routine is
    // still being handled.
    if (worker) Object::DestroyImmediate(worker->GetGameObject());
  });
  test::ExpectErrors(1);
  Frame();
  EXPECT_FALSE(worker);
}

TEST_F(RoutinesTest, AParentCanStartRoutinesOfAChildBeforeItWakes) {
  struct Starter : Behaviour {
    void Awake() override {
      auto child = GetComponentInChildren<Worker>();
      // The parent's Awake runs before the child has woken, yet the child's routine must start at
      // once and go on in the next frame.
      child->StartCoroutine(child->Count("a", 2));
    }
  };
  GameObject::Create("Parent", [](GameObject& o) {
    o.AddComponent<Starter>();
    o.Child("Child", [](GameObject& child) { child.AddComponent<Worker>(); });
  });
  EXPECT_EQ(Take(), Steps{"a1"});
  EXPECT_EQ(Frame(), Steps{"a2"});
}

TEST_F(RoutinesTest, DelayedCallsRunInTheOrderOfTheirTimes) {
  worker->InvokeAfter(0.2f, &Worker::Second);
  worker->InvokeAfter(0, &Worker::First);
  EXPECT_EQ(Take(), Steps()) << "a call is never made at once";
  worker->GetGameObject()->SetActive(false);
  EXPECT_EQ(Frame(), Steps{"first"}) << "an inactive object still gets its delayed calls";
  // Due at 0.15 s, before Second at 0.2 s, although it was requested later.
  worker->InvokeAfter(0.05f, &Worker::First);
  EXPECT_EQ(Frame(), (Steps{"first", "second"}));

  worker->InvokeAfter(0.1f, &Worker::Second);
  worker->InvokeAfter(0.1f, &Worker::First);
  // Second is called first and triggers this request. Its delay of 0 makes it due at once, but it
  // must not join the calls already being made.
  worker->React = [&] { worker->InvokeAfter(0, &Worker::Second); };
  // Calls with the same time run in the order in which they were requested.
  EXPECT_EQ(Frame(), (Steps{"second", "first"}));
  EXPECT_EQ(Frame(), Steps{"second"}) << "a call that is requested in this step waits for the next frame";

  worker->InvokeRepeating(0.1f, 0.1f, &Worker::First);
  worker->InvokeAfter(0.1f, &Worker::Second);
  worker->InvokeAfter(0.1f, &Worker::Second);
  // Removes both pending calls of Second and leaves the repeating First.
  worker->CancelInvoke(&Worker::Second);
  // One frame of 0.3 s makes up for three intervals of 0.1 s.
  EXPECT_EQ(Frame(0.3f), (Steps{"first", "first", "first"}));
  // Cancelling from inside the first repetition also drops the two that were still due in the same
  // frame.
  worker->React = [&] { worker->CancelInvoke(); };
  EXPECT_EQ(Frame(0.3f), Steps{"first"});
  EXPECT_EQ(Frame(0.3f), Steps());

  worker->InvokeAfter(0.1f, &Worker::First);
  worker->InvokeAfter(0.1f, &Worker::Second);
  // First destroys the behaviour, so Second, due at the same time, is no longer called.
  worker->React = [&] { Object::DestroyImmediate(worker); };
  EXPECT_EQ(Frame(), Steps{"first"});
}
