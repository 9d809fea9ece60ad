/*
 * Tests small scene components on objects that are built by hand under a Runtime. Where a
 * behaviour depends on time, the test moves the clock itself with Frame or Advance, so that the
 * state can be checked between two known steps. The Runtime is created first in these tests
 * because the objects, coroutines and components live in it.
 */
#include <gtest/gtest.h>

#include "extras/services/scene/coroutine_host.h"
#include "extras/ui/layout/canvas_group_fader.h"
#include "extras/ui/text/cached_text_view.h"
#include "framework/engine_world.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text.h"
#include "services/scene/scene_flag.h"
#include "ui/animation/animator_switches.h"
#include "ui/lists/entity_view_spawner.h"

using namespace game;

namespace {

// Sits on the same object as the spawner and counts the messages that arrive there.
class Counter : public Behaviour, public Receives<EntityViewAdded> {
 public:
  void On(const EntityViewAdded&) override { ++Count; }
  int Count = 0;
};

// The counter is held by reference across the wait, so the caller's variable must outlive the
// routine. It is raised once before the wait and once after it.
Routine Wait(int& steps) {
  ++steps;
  co_await Seconds(1);
  ++steps;
}

}  // namespace

TEST(CoroutineHost, IsDestroyedWhenItsRoutineEnds) {
  Runtime runtime;
  int steps = 0;
  Coroutine run = CoroutineHost::Run(Wait(steps));
  runtime.Frame(0.5f);
  EXPECT_TRUE(Object::FindObjectOfType<CoroutineHost>());
  EXPECT_EQ(steps, 1);
  // Two more frames of half a second bring the total to 1.5 s, which is past the wait of one
  // second.
  runtime.Advance(1, 0.5f);
  EXPECT_EQ(steps, 2);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(Object::FindObjectOfType<CoroutineHost>());
}

TEST(AnimatorSwitch, OnlyOneAnimatorIsOpenAtATime) {
  Runtime runtime;
  std::vector<Ref<AnimatorSwitch>> switches;
  for (const char* name : {"a", "b", "c"}) {
    auto object = GameObject::Create(name);
    object->AddComponent<Animator>();
    switches.push_back(object->AddComponent<AnimatorSwitch>());
  }
  // Returns the names of all open switches, so a result of one letter also proves that the others
  // are closed.
  auto toggle = [&](int index) {
    switches[index]->ToggleExclusive();
    std::string open;
    for (auto& each : switches) {
      // A destroyed switch tests as false and must be skipped before its animator is read.
      if (each && each->GetComponent<Animator>()->GetBool(AnimatorSwitch::OpenFlag)) open += each->Name();
    }
    return open;
  };
  EXPECT_EQ(toggle(0), "a");
  EXPECT_EQ(toggle(1), "b");
  // A second toggle of the open switch closes it and opens no other.
  EXPECT_EQ(toggle(1), "");
  EXPECT_EQ(toggle(2), "c");
  // The destroyed switch is the one that was open, so the next toggle has to cope with an open
  // switch that no longer exists.
  Object::DestroyImmediate(switches[2]->GetGameObject());
  EXPECT_EQ(toggle(0), "a");
}

TEST(EntityViewSpawner, NewestViewComesFirst) {
  Runtime runtime;
  auto world = EngineWorld::With<>();
  auto object = GameObject::Create("spawner");
  auto counter = object->AddComponent<Counter>();
  auto spawner = object->AddComponent<EntityViewSpawner>();
  spawner->FirstParent = object->Child("first")->GetTransform();
  spawner->SecondParent = object->Child("second")->GetTransform();
  spawner->View = GameObject::Prefab("view", [](GameObject& view) {
                    view.AddComponent<EntityBehaviour>();
                  })->GetComponent<EntityBehaviour>();
  IEntity &one = world.Make<>(), &two = world.Make<>();
  spawner->AddToFirst(one);
  spawner->AddToFirst(two);
  spawner->AddToSecond(one);
  EXPECT_EQ(spawner->FirstParent->ChildCount(), 2);
  // The second entity was added last but is expected at index 0.
  EXPECT_EQ(spawner->FirstParent->GetChild(0)->GetComponent<EntityBehaviour>()->Entity.get(), &two);
  EXPECT_EQ(spawner->SecondParent->GetChild(0)->GetComponent<EntityBehaviour>()->Entity.get(), &one);
  EXPECT_EQ(counter->Count, 3);
}

TEST(SceneFlag, TheLatestInstanceIsUsed) {
  Runtime runtime;
  EXPECT_FALSE(SceneFlag::Instance());
  GameObject::Create("first")->AddComponent<SceneFlag>();
  auto second = GameObject::Create("second")->AddComponent<SceneFlag>();
  EXPECT_EQ(SceneFlag::Instance(), second);
  EXPECT_TRUE(SceneFlag::Instance()->Value);
}

TEST(CachedTextView, WritesTheTextOfItsObject) {
  Runtime runtime;
  auto object = GameObject::Create("label");
  auto view = object->AddComponent<CachedTextView>();
  // The view can be added before the text component; only writing needs it, and the next call
  // after it was added succeeds.
  EXPECT_THROW(view->SetText("a"), NullReferenceError);
  object->AddComponent<platform::Text>();
  view->SetText("a");
  EXPECT_EQ(object->GetComponent<platform::Text>()->Content(), "a");
  EXPECT_EQ(view->Text(), "a");
}

TEST(CanvasGroupFader, FadesAfterTheTargetIsHidden) {
  Runtime runtime;
  auto object = GameObject::Create("panel"), target = GameObject::Create("target");
  auto group = object->AddComponent<CanvasGroup>();
  auto fader = object->AddComponent<CanvasGroupFader>();
  fader->Group = group;
  fader->Target = target->GetTransform();
  fader->FadeDuration = 0.5f;
  fader->Begin();  // ignored before the component has started
  runtime.Advance(0.5f, 0.125f);
  EXPECT_EQ(group->Alpha, 1);
  // With a duration of 0.5 s each fading frame of 0.125 s takes 0.25 off the alpha. The first
  // frame changes nothing, the second hides the target, and the next ones give 0.75, 0.5, 0.25 and
  // 0; at the end the panel is destroyed. These fractions are exact in a float, so they can be
  // compared with EXPECT_EQ.
  fader->Begin();
  runtime.Frame(0.125f);
  EXPECT_TRUE(target->ActiveSelf());
  runtime.Frame(0.125f);
  EXPECT_FALSE(target->ActiveSelf());
  EXPECT_EQ(group->Alpha, 1);
  runtime.Frame(0.125f);
  EXPECT_EQ(group->Alpha, 0.75f);
  runtime.Advance(0.25f, 0.125f);
  EXPECT_EQ(group->Alpha, 0.25f);
  runtime.Frame(0.125f);
  EXPECT_FALSE(object);
}
