/*
 * Checks in which order an event calls its listeners, what happens when they change the event
 * during a call, and where their errors go. An Ear component records the calls it gets in a list,
 * which the tests compare with the expected sequence. Wired calls carry a fixed argument and are
 * kept apart from listeners added by code.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

struct Ear : Behaviour {
  std::vector<int> Heard;
  void Hear(int value) { Heard.push_back(value); }
  // Takes no argument, so it records -1 as a mark of its own.
  void Wake() { Heard.push_back(-1); }
};

// The runtime is declared first, so it exists before the constructor creates the Ear and is
// destroyed after the event and the reference.
class EngineEventTest : public testing::Test {
 protected:
  EngineEventTest() { ear = GameObject::Create("Ear")->AddComponent<Ear>(); }
  Runtime runtime;
  EngineEvent<int> event;
  Ref<Ear> ear;
};

}  // namespace

TEST_F(EngineEventTest, CallsInOrderOfAddingWiredOnesFirst) {
  event.AddListener(ear, &Ear::Hear);
  event.AddListener(ear, &Ear::Wake);
  int token = event.AddListener([&](int value) { ear->Heard.push_back(10 * value); });
  // Wired after three listeners were added, yet it is called first, and it passes its stored 7
  // instead of the invoked 2.
  event.Wire(ear, &Ear::Hear, 7);
  event.AddListener(ear, &Ear::Hear);
  event.Invoke(2);
  EXPECT_EQ(std::exchange(ear->Heard, {}), (std::vector<int>{7, 2, -1, 20, 2}));

  event.RemoveListener(ear, &Ear::Hear);  // removes all listeners with this method, except the wired one
  event.RemoveListener(token);
  event.RemoveListener(0);  // 0 belongs to no listener
  event.Invoke(3);
  EXPECT_EQ(std::exchange(ear->Heard, {}), (std::vector<int>{7, -1}));
  // Wired calls survive this, so the next Invoke still records 7.
  event.RemoveAllListeners();
  event.Invoke(4);
  EXPECT_EQ(ear->Heard, std::vector<int>{7});
  // There is one wired call, at index 0, so index 1 is out of range.
  EXPECT_THROW(event.SetWired(1, false), IndexError);
}

TEST_F(EngineEventTest, ListenersCanChangeTheListDuringACall) {
  int calls = 0;
  // The first listener counts 1. Hear is skipped because its target is gone by then, and the last
  // listener still runs although the third one removed it, which makes 2. The listener added
  // during the call would have counted 100, but it is removed before another Invoke.
  event.AddListener([&](int) {
    ++calls;
    event.AddListener([&](int) { calls += 100; });
    Object::DestroyImmediate(ear);
  });
  event.AddListener(ear, &Ear::Hear);
  event.AddListener([&](int) { event.RemoveAllListeners(); });
  event.AddListener([&](int) { ++calls; });
  event.Invoke(1);
  EXPECT_EQ(calls, 2) << "changes during a call take effect in the next call";
  EXPECT_TRUE(ear->Heard.empty());
  EXPECT_TRUE(event.IsEmpty());
}

TEST_F(EngineEventTest, AnErrorPassesToTheCaller) {
  event.AddListener([](int) { throw InvalidOperationError("full"); });
  event.AddListener(ear, &Ear::Hear);
  EXPECT_THROW(event.Invoke(1), InvalidOperationError);
  EXPECT_TRUE(ear->Heard.empty()) << "later listeners do not run";
}
