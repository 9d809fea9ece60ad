/*
 * Tests the scene helpers for detaching, attaching, logging and loading, together with the input
 * names, a latch that calls a method once, and an optional reference. Most cases act on real
 * objects under a Runtime and then run a frame, because destruction, scene loading and key presses
 * take effect only with the frame.
 */
#include "services/scene/scene_object_util.h"

#include <gtest/gtest.h>

#include "battle/hud/score/completion_latch.h"
#include "extras/services/scene/optional_ref.h"
#include "platform/core/testing.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/application/input_names.h"

using namespace game;

namespace {

// Serves two tests: Show supplies the caller's name for the log line, and Finish counts how often
// a latch has called it.
struct Popup {
  void Show() { SceneObjectUtil::LogCaller("a", 3); }
  void Finish() { ++Count; }
  int Count = 0;
};

}  // namespace

TEST(SceneObjectUtil, ChildrenAreDetachedAtOnceAndDestroyedAfterTheFrame) {
  Runtime runtime;
  auto parent = GameObject::Create("parent");
  for (int i = 0; i < 3; ++i) parent->Child("child");
  // This reference is kept because the child can no longer be reached through its parent after it
  // was detached.
  auto child = parent->GetTransform()->GetChild(1);
  parent->SetActive(false);
  SceneObjectUtil::DestroyChildren(parent->GetTransform());
  EXPECT_FALSE(child->GetGameObject()->ActiveInHierarchy()) << "the child became active when it left its hidden parent";
  EXPECT_EQ(parent->GetTransform()->ChildCount(), 0);
  EXPECT_TRUE(child);
  runtime.Frame(0.1f);
  // The frame completes the destruction, after which the reference tests as false.
  EXPECT_FALSE(child);
  EXPECT_THROW(SceneObjectUtil::DestroyChildren(nullptr), NullReferenceError);
}

TEST(SceneObjectUtil, AttachedObjectKeepsItsSize) {
  Runtime runtime;
  auto parent = GameObject::Create("parent"), child = GameObject::Create("child");
  parent->GetTransform()->SetPosition({5, 0, 0});
  child->GetTransform()->SetLocalScale({2, 2, 2});
  child->GetTransform()->SetEulerAngles({0, 40, 0});
  // Position and rotation are taken over from the parent, so the child moves to (5, 0, 0) and
  // loses its 40 degrees, but its own scale of 2 stays.
  SceneObjectUtil::AttachAndReset(child->GetTransform(), parent->GetTransform());
  EXPECT_EQ(child->GetTransform()->Position(), Vector3(5, 0, 0));
  EXPECT_EQ(child->GetTransform()->LocalScale(), Vector3(2, 2, 2));
  EXPECT_EQ(child->GetTransform()->LocalRotation(), Quaternion::Identity);
  EXPECT_EQ(SceneObjectUtil::HierarchyPath(child), "/parent/child");
}

TEST(SceneObjectUtil, LogsItsCaller) {
  Runtime runtime;
  runtime.Frame(0.1f);
  Popup().Show();
  // One frame has run, hence the number 1. Class and method of the caller come before the logged
  // values.
  EXPECT_EQ(LogLines().back().Text, "Frame 1: Popup.Show: a, 3");
}

TEST(SceneObjectUtil, LoadsScenes) {
  Runtime runtime;
  SceneManager::Define("Harbour", [] { GameObject::Create("ship"); });
  GameObject::Create("old");
  // The last argument keeps the loaded objects, so both scenes are there after the frame. The
  // later call leaves it out, and "old" disappears.
  SceneObjectUtil::LoadSceneLogged({}, "Harbour", true);
  runtime.Frame(0.1f);
  EXPECT_TRUE(GameObject::Find("old") && GameObject::Find("ship"));
  auto loading = SceneObjectUtil::LoadSceneAsyncLogged({}, "Harbour");
  runtime.Frame(0.1f);
  EXPECT_TRUE(loading->IsDone());
  EXPECT_FALSE(GameObject::Find("old"));
}

TEST(InputNames, CancelIsDownForOneFrame) {
  Runtime runtime;
  Press(KeyCode::Escape);
  Press(KeyCode::LeftArrow);
  runtime.Frame(0.1f);
  EXPECT_TRUE(InputNames::Button2Down());
  EXPECT_EQ(InputNames::Axis0(), -1);
  runtime.Frame(0.1f);
  EXPECT_FALSE(InputNames::Button2Down());
  EXPECT_FALSE(InputNames::Button3Down());
  EXPECT_EQ(InputNames::Axis1(), 0);
}

TEST(CompletionLatch, FinishesOnceWhenTheTargetIsReached) {
  Popup popup;
  CompletionLatch<&Popup::Finish, Popup*> latch{&popup};
  // The target counts as reached slightly early: 0.006 below it is too far, 0.004 below it is
  // enough.
  EXPECT_FALSE(latch.FinishWhenReached(0.994f, 1));
  EXPECT_TRUE(latch.FinishWhenReached(0.996f, 1));
  EXPECT_FALSE(latch.FinishWhenReached(1, 1));
  // The latch is already done, so this does not call the popup again. Finish below ignores that
  // state and raises the count to 2.
  latch.FinishOnce();
  EXPECT_EQ(popup.Count, 1);
  latch.Finish();
  EXPECT_EQ(popup.Count, 2);
  CompletionLatch<&Popup::Finish, Popup*> empty;
  EXPECT_THROW(empty.Finish(), NullReferenceError);
  // Done is set although the call failed, so a latch without a target does not try again through
  // FinishOnce.
  EXPECT_TRUE(empty.Done);
}

TEST(OptionalRef, NullCountsAsAValue) {
  OptionalRef<GameObject> choice;
  choice.Set(nullptr);
  EXPECT_TRUE(choice.HasValue);
  Runtime runtime;
  choice.Set(GameObject::Create("chosen"));
  // Clearing resets the reference as well as the flag, so the chosen object is not held any
  // longer.
  choice.Clear();
  EXPECT_FALSE(choice.HasValue || choice.Value);
}
