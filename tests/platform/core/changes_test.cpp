/*
 * Runs random scenes in which objects activate, move, clone and destroy each other from inside
 * their callbacks. Each object mirrors its expected state in flags and reports the first callback
 * that comes out of order. After each frame the test compares these flags with the real state of
 * the objects. The seed fixes the random numbers, so a failing run can be repeated.
 */
#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

/// Changes random objects of the scene in each of its callbacks, and checks the order of the callbacks.
struct Chaos : Behaviour {
  // Shared by all objects, as a change made by one may call back into another. At most four
  // changes are nested.
  static inline int Depth = 0;
  // Keeps the first fault, since later ones may merely follow from it.
  static inline std::string Fault;
  bool HasWoken = false, IsOn = false, IsListed = false, IsGone = false;

  // Here and below the flag is set before `Act`, because `Act` may call back into this same
  // object. An `OnEnable` set off from here already needs `HasWoken`.
  void Awake() override { Expect(!HasWoken, "woke twice"), HasWoken = true, Act(); }
  void OnEnable() override { Expect(HasWoken && !IsOn && !IsGone, "enabled twice"), IsOn = true, Act(); }
  void Start() override { Expect(IsOn, "started while off"), Act(); }
  void Update() override { Expect(IsOn, "updated while off"), Act(); }
  void OnDisable() override { Expect(IsOn && !IsGone, "disabled twice"), IsOn = false, Act(); }
  void OnDestroy() override { Expect(HasWoken && !IsOn && !IsGone, "destroyed while on"), IsGone = true, Act(); }
  void OnBeforeTransformParentChanged() override { Act(); }
  void OnTransformParentChanged() override { Act(); }
  // These two follow whether the object is active in the hierarchy, even if the component is
  // disabled.
  void Activated() override { Expect(!IsListed, "listed twice"), IsListed = true; }
  void Deactivated() override { Expect(IsListed, "unlisted twice"), IsListed = false; }
  void Later() { Act(); }
  // Makes changes when a coroutine resumes, outside the usual callbacks.
  Routine Wait() {
    co_await NextFrame();
    Act();
    co_await Seconds(0.02f);
    Act();
  }

  static void Expect(bool holds, const char* fault) {
    if (!holds && Fault.empty()) Fault = fault;
  }
  static void Act() {
    // The upper bound is exclusive, so one call in three goes on.
    if (Depth > 3 || Random::Range(0, 3) != 0) return;
    ++Depth;
    // Lowers the depth on each of the returns below.
    ScopeExit leave([] { --Depth; });
    auto all = Object::FindObjectsOfType<Chaos>(true);
    if (all.empty()) return;
    auto one = all[Random::Range(0, static_cast<int>(all.size()))];
    auto other = all[Random::Range(0, static_cast<int>(all.size()))];
    auto object = one->GetGameObject();
    switch (Random::Range(0, 14)) {
      case 0:
        return object->SetActive(false);
      // Two of the fourteen cases activate and one deactivates, so the scene does not fall silent.
      case 1:
      case 2:
        return object->SetActive(true);
      case 3:
        return one->SetEnabled(false);
      case 4:
        return one->SetEnabled(true);
      case 5:
        // An object must not become the child of its own descendant, which would close a ring.
        if (!other->GetTransform()->IsChildOf(one->GetTransform()))
          one->GetTransform()->SetParent(other->GetTransform());
        return;
      case 6:
        return one->GetTransform()->SetParent(nullptr);
      case 7:
        return Object::Destroy(object);
      case 8:
        return Object::DestroyImmediate(object);
      case 9:
        return Object::DestroyImmediate(one);
      case 10:
        // The limit keeps clones that clone themselves from growing without end.
        return static_cast<void>(all.size() < 40 ? Object::Instantiate(one) : nullptr);
      case 11:
        return one->GetTransform()->SetAsFirstSibling();
      case 12:
        return one->InvokeAfter(0.01f, &Chaos::Later);
      case 13:
        if (one->IsActiveAndEnabled()) one->StartCoroutine(one->Wait());
        return;
    }
  }
};

}  // namespace

TEST(Changes, RandomChangesInAllCallbacksKeepTheListsConsistent) {
  for (int seed = 1; seed <= 50 && !HasFailure(); ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    // The fault is static and would otherwise carry over from the previous seed.
    Chaos::Fault.clear();
    Runtime runtime({.Seed = static_cast<std::uint32_t>(seed)});
    for (int frame = 0; frame < 20; ++frame) {
      for (int i = 0; i < 3; ++i) {
        GameObject::Create("o", [](GameObject& o) {
          o.AddComponent<Chaos>();
          // Two components share the child, so one may be destroyed while the other is in a
          // callback.
          o.Child("child", [](GameObject& child) { child.AddComponent<Chaos>(), child.AddComponent<Chaos>(); });
        });
      }
      runtime.Frame(0.01f);
      for (auto& each : Object::FindObjectsOfType<Chaos>(true)) {
        bool isActive = each->GetGameObject()->ActiveInHierarchy();
        // Being listed depends on the object alone, but being on also needs the component to be
        // enabled.
        EXPECT_EQ(each->IsListed, isActive);
        EXPECT_EQ(each->IsOn, isActive && each->Enabled());
      }
      EXPECT_EQ(Chaos::Fault, "");
      if (HasFailure()) return;
    }
  }
}
