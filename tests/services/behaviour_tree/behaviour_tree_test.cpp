/*
 * Ticks small trees and compares the returned status and the letters that their nodes write. Do
 * and If append a letter to done when they run, and Tick returns the letters of a single tick and
 * clears them, so a string such as "ab" shows which nodes ran and in what order. Time is moved
 * with runtime.Frame, which lets the tests stop exactly at a deadline.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "services/behaviour_tree/behaviour_tree_builder.h"

using namespace game;
using enum TaskStatus;

namespace {

class BehaviourTreeTest : public testing::Test {
 protected:
  TaskNodePointer Do(char name) {
    return std::make_shared<ActionNode>([=, this] { done += name; });
  }
  // Keeps a reference to value, so a test can change the flag between ticks. The variable must
  // live as long as the tree, which a literal would not.
  TaskNodePointer If(char name, const bool& value) {
    return std::make_shared<ConditionNode>([=, this, &value] { return done += name, value; });
  }
  std::string Tick(TaskNode& tree, TaskStatus expected) {
    EXPECT_EQ(tree.Tick(), expected);
    return std::exchange(done, {});
  }
  const bool yes = true, no = false;
  std::string done;
  Runtime runtime;
};

}  // namespace

TEST_F(BehaviourTreeTest, PlainSequencesRestartAndResumingSequencesContinue) {
  bool open = true;
  // PushTimed takes the next node as its child and needs no End: the one End here closes the
  // sequence.
  auto again = BehaviourTreeBuilder("again").PushSequence().Add(If('a', open)).PushTimed(1).Add(Do('b')).End().Build();
  EXPECT_EQ(Tick(*again, Running), "ab");
  open = false;
  EXPECT_EQ(Tick(*again, Failure), "a");

  open = true;
  auto on = BehaviourTreeBuilder("on")
                .PushResumingSequence()
                .Add(If('a', open))
                .PushTimed(1)
                .Add(Do('b'))
                .Add(Do('c'))
                .End()
                .Build();
  EXPECT_EQ(Tick(*on, Running), "ab");
  open = false;
  EXPECT_EQ(Tick(*on, Running), "b");
  runtime.Frame(1.5f);
  // After 1.5 s the timer of 1 s has ended; b is not run again and the sequence moves on to c.
  EXPECT_EQ(Tick(*on, Success), "c");
  EXPECT_EQ(Tick(*on, Failure), "a");
}

TEST_F(BehaviourTreeTest, SelectorKeepsTheRunningChild) {
  bool first = false;
  auto tree = BehaviourTreeBuilder("choice")
                  .PushSelector()
                  .Add(If('a', first))
                  .PushTimed(1)
                  .Add(Do('b'))
                  .Add(Do('c'))
                  .End()
                  .Build();
  auto& selector = Cast<SelectorNode>(*tree);
  EXPECT_EQ(Tick(*tree, Running), "ab");
  EXPECT_EQ(selector.Current, 1u);
  // A child that failed is back to Ready once the selector has moved past it.
  EXPECT_EQ(selector.Children[0]->Status, Ready);
  first = true;
  EXPECT_EQ(Tick(*tree, Running), "b");  // the condition "a" is not checked again
  runtime.Frame(1.5f);
  // The timer succeeds without running b, which ends the selector, so the next tick starts at a
  // again.
  EXPECT_EQ(Tick(*tree, Success), "");
  EXPECT_EQ(Tick(*tree, Success), "a");
  EXPECT_EQ(Tick(*BehaviourTreeBuilder("x").PushSelector().Add(If('a', no)).Add(If('b', no)).End().Build(), Failure),
            "ab");
}

TEST_F(BehaviourTreeTest, TimersAndDelaysUseTheGameTime) {
  auto tree = BehaviourTreeBuilder("timers")
                  .PushComposite()
                  .PushWithValue(1)
                  .Add(Do('a'))
                  .End()
                  .PushTimed(0)
                  .PushComposite()
                  .Add(Do('b'))
                  .End()
                  .End()
                  .Build();
  EXPECT_EQ(Tick(*tree, Success), "b");
  runtime.Frame(1);
  EXPECT_EQ(Tick(*tree, Success), "");  // exactly at the deadline, the delay still waits, but the timer has ended
  runtime.Frame(0.5f);
  EXPECT_EQ(Tick(*tree, Success), "ab");  // the timer restarts
  EXPECT_EQ(Tick(*tree, Success), "b");   // the delay waits again
}

TEST_F(BehaviourTreeTest, BuilderRefusesUnbalancedCalls) {
  BehaviourTreeBuilder open("Patrol");
  EXPECT_THROW(open.Add(Do('a')), InvalidOperationError);
  EXPECT_THROW(open.PushTimed(1), InvalidOperationError);
  EXPECT_THROW(open.End(), InvalidOperationError);
  // A builder without nodes gives a null tree, while an open sequence makes Build throw.
  EXPECT_EQ(open.Build(), nullptr);
  open.PushSequence();
  EXPECT_THROW(open.Build(), InvalidOperationError);

  BehaviourTreeBuilder whole("Whole");
  EXPECT_THROW(whole.Splice(open), InvalidOperationError);
  open.Add(Do('a')).End();
  auto tree = whole.PushSequence().Splice(open).Splice(BehaviourTreeBuilder("empty")).Add(Do('b')).End().Build();
  EXPECT_EQ(Tick(*tree, Success), "ab");
  // Splice takes the built root itself, not a copy, so both builders return the same node.
  EXPECT_EQ(BehaviourTreeBuilder("Copy").Splice(open).Build(), open.Build());
}
