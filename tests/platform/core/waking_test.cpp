/*
 * Checks which lifecycle callbacks run, and in what order, when a callback itself switches, moves,
 * destroys or adds objects, or throws. A recording behaviour writes its calls as "object.callback"
 * into a shared list and then runs the reaction stored under the same text, so a test can place a
 * change at an exact moment. The tests build a tree of three levels, wake it, switch it off or run
 * a frame, and compare the list with the expected calls. A shared counter shows whether
 * activations and deactivations balance. List, reactions and counter are global, so the fixture
 * resets them before a test.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

using Calls = std::vector<std::string>;
Calls calls;
// The key has the form of the entries in calls, such as "b.OnEnable". Components on one object
// share their keys, so the first of them to make the call takes the reaction.
std::map<std::string, std::function<void(Behaviour&)>> reactions;  // each is called only once

struct Teller : Behaviour {
  void Awake() override { Tell("Awake"); }
  void OnEnable() override { Tell("OnEnable"); }
  void Start() override { Tell("Start"); }
  void Update() override { Tell("Update"); }
  void OnDisable() override { Tell("OnDisable"); }
  void OnDestroy() override { Tell("OnDestroy"); }
  // These two are counted and not listed. They follow the state of the object, not the enabled
  // flag: a component that disables itself in Awake gets no OnEnable but still counts, so that
  // case expects 3.
  void Activated() override { ++Active; }
  void Deactivated() override { --Active; }
  static inline int Active = 0;

 private:
  // Records the call before reacting, so the calls that a reaction causes come after it in the
  // list, and a call that throws is still listed.
  void Tell(const std::string& what) {
    std::string call = Name() + "." + what;
    calls.push_back(call);
    // The entry leaves the map before it runs. A reaction to "a.OnEnable" that switches "a" off
    // and on causes "a.OnEnable" again, and would recurse without end if it were still registered.
    auto reaction = reactions.extract(call);
    if (!reaction.empty()) reaction.mapped()(*this);
  }
};
struct Second : Teller {};

struct WakingTest : testing::Test {
  // Runs before each test, since gtest makes a new fixture for each, and so drops what an earlier
  // test left in the globals.
  WakingTest() { calls.clear(), reactions.clear(), Teller::Active = 0; }

  /// Creates "a" with the child "b", whose child is "c".
  void Build() {
    // The references are set inside the build functions, not from the return value, because Awake
    // and OnEnable run before Create returns and the reactions already need a, b and c.
    GameObject::Create("a", [&](GameObject& o) {
      a = o;
      o.AddComponent<Teller>();
      o.Child("b", [&](GameObject& child) {
        b = child;
        child.AddComponent<Teller>();
        child.Child("c", [&](GameObject& grandchild) {
          c = grandchild;
          grandchild.AddComponent<Teller>();
        });
      });
    });
  }
  static Calls Take() { return std::exchange(calls, {}); }

  // Declared before the references, so it is destroyed after them.
  Runtime runtime;
  Ref<GameObject> a, b, c;
};

}  // namespace

TEST_F(WakingTest, CallbacksCanChangeTheTree) {
  struct {
    const char* At;
    const char* What;
    // May be empty; then no reaction is registered and the case shows the undisturbed order.
    std::function<void(WakingTest&, Behaviour&)> Do;
    // Undisturbed, the Awake calls run from the top down before the first OnEnable. An object that
    // becomes inactive or is destroyed before its Awake gets neither call.
    Calls Expected;
    int Active;  // number of active components after the case
  } cases[] = {
      {"", "nothing", {}, {"a.Awake", "b.Awake", "c.Awake", "a.OnEnable", "b.OnEnable", "c.OnEnable"}, 3},
      {"a.Awake",
       "switch a child off",
       [](WakingTest& t, Behaviour&) { t.b->SetActive(false); },
       {"a.Awake", "a.OnEnable"},
       1},
      {"b.Awake",
       "switch a parent off",
       [](WakingTest& t, Behaviour&) { t.a->SetActive(false); },
       {"a.Awake", "b.Awake"},
       0},
      {"a.Awake",
       "destroy a child",
       [](WakingTest& t, Behaviour&) { Object::DestroyImmediate(t.b); },
       {"a.Awake", "a.OnEnable"},
       1},
      {"a.Awake",
       "destroy itself",
       [](WakingTest& t, Behaviour&) { Object::DestroyImmediate(t.a); },
       {"a.Awake", "a.OnDestroy"},
       0},
      {"a.Awake",
       "disable itself",
       [](WakingTest&, Behaviour& self) { self.SetEnabled(false); },
       {"a.Awake", "b.Awake", "c.Awake", "b.OnEnable", "c.OnEnable"},
       3},
      {"a.Awake",
       "add a component",
       [](WakingTest& t, Behaviour&) { t.b->AddComponent<Second>(); },
       {"a.Awake", "b.Awake", "b.Awake", "c.Awake", "a.OnEnable", "b.OnEnable", "b.OnEnable", "c.OnEnable"},
       4},
      {"a.Awake",
       "add a child",
       [](WakingTest& t, Behaviour&) { t.b->Child("d", [](GameObject& o) { o.AddComponent<Teller>(); }); },
       {"a.Awake", "b.Awake", "c.Awake", "d.Awake", "a.OnEnable", "b.OnEnable", "c.OnEnable", "d.OnEnable"},
       4},
      {"b.Awake",
       "move a child away",
       [](WakingTest& t, Behaviour&) { t.c->GetTransform()->SetParent(nullptr); },
       {"a.Awake", "b.Awake", "c.Awake", "c.OnEnable", "a.OnEnable", "b.OnEnable"},
       3},
      {"b.Awake",
       "move under what is off",
       [](WakingTest& t, Behaviour&) {
         // This object outlives the case, but it has no Teller and so affects neither the list nor
         // the counter.
         auto off = GameObject::Create("off", [](GameObject& o) { o.SetActive(false); });
         // "c" has not had its Awake yet when "b" wakes, so under an inactive parent it gets no
         // calls at all and two active components remain.
         t.c->GetTransform()->SetParent(off->GetTransform());
       },
       {"a.Awake", "b.Awake", "a.OnEnable", "b.OnEnable"},
       2},
      {"a.OnEnable",
       "switch off and on",
       [](WakingTest& t, Behaviour&) { t.a->SetActive(false), t.a->SetActive(true); },
       {"a.Awake", "b.Awake", "c.Awake", "a.OnEnable", "a.OnDisable", "a.OnEnable", "b.OnEnable", "c.OnEnable"},
       3},
      {"b.OnEnable",
       "destroy the tree",
       [](WakingTest& t, Behaviour&) { Object::DestroyImmediate(t.a); },
       {"a.Awake", "b.Awake", "c.Awake", "a.OnEnable", "b.OnEnable", "a.OnDisable", "b.OnDisable", "a.OnDestroy",
        "b.OnDestroy", "c.OnDestroy"},
       0},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(std::string(each.At) + ": " + each.What);
    Teller::Active = 0;
    if (each.Do) reactions[each.At] = [&](Behaviour& self) { each.Do(*this, self); };
    Build();
    EXPECT_EQ(Take(), each.Expected);
    EXPECT_EQ(Teller::Active, each.Active);
    // "a" takes its children along, but the case may have destroyed it already. "c" needs its own
    // check because some cases move it out of the tree.
    if (a) Object::DestroyImmediate(a);
    if (c) Object::DestroyImmediate(c);
    // With the objects gone, each activation must have had its deactivation, even where a callback
    // interrupted the waking.
    EXPECT_EQ(Teller::Active, 0);
    // Drops the calls of the cleanup, which would otherwise appear in the next case.
    Take();
  }
}

// The tree is fully awake here, and the change comes from inside SetActive(false) on "a".
// Destroying from the first OnDisable still gives the remaining OnDisable calls before the first
// OnDestroy. Switching "a" on again ends the pass early: "b" and "c" get neither OnDisable nor
// OnEnable, and the count stays 3.
TEST_F(WakingTest, CallbacksCanChangeATreeWhileItIsDisabled) {
  struct {
    const char* At;
    const char* What;
    std::function<void(WakingTest&)> Do;
    Calls Expected;
    // Taken before the cleanup. It is 1 where "c" was moved to the root, because "c" then stays
    // active and gets no OnDisable.
    int Active;
  } cases[] = {
      {"", "nothing", {}, {"a.OnDisable", "b.OnDisable", "c.OnDisable"}, 0},
      {"a.OnDisable",
       "destroy itself",
       [](WakingTest& t) { Object::DestroyImmediate(t.a); },
       {"a.OnDisable", "b.OnDisable", "c.OnDisable", "a.OnDestroy", "b.OnDestroy", "c.OnDestroy"},
       0},
      {"a.OnDisable",
       "destroy a child",
       [](WakingTest& t) { Object::DestroyImmediate(t.b); },
       {"a.OnDisable", "b.OnDisable", "c.OnDisable", "b.OnDestroy", "c.OnDestroy"},
       0},
      {"b.OnDisable",
       "move a child away",
       [](WakingTest& t) { t.c->GetTransform()->SetParent(nullptr); },
       {"a.OnDisable", "b.OnDisable"},
       1},
      {"a.OnDisable",
       "switch it on again",
       [](WakingTest& t) { t.a->SetActive(true); },
       {"a.OnDisable", "a.OnEnable"},
       3},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(std::string(each.At) + ": " + each.What);
    Build();
    // Drops the calls of waking, so that the list starts with the switching off.
    Take();
    if (each.Do) reactions[each.At] = [&](Behaviour&) { each.Do(*this); };
    a->SetActive(false);
    EXPECT_EQ(Take(), each.Expected);
    EXPECT_EQ(Teller::Active, each.Active);
    if (a) Object::DestroyImmediate(a);
    if (c) Object::DestroyImmediate(c);
    EXPECT_EQ(Teller::Active, 0);
    Take();
  }
}

TEST_F(WakingTest, AnErrorInAwakeReachesTheCallerAfterAllCallbacks) {
  reactions["a.Awake"] = [](Behaviour&) { throw InvalidOperationError("first"); };
  reactions["b.OnEnable"] = [](Behaviour&) { throw InvalidOperationError("later ones are logged"); };
  // The logged error is the one from "b.OnEnable"; the one from "a.Awake" goes to the caller
  // instead.
  test::ExpectErrors(1);
  try {
    Build();
    FAIL();
  } catch (const InvalidOperationError& error) {
    EXPECT_EQ(error.Message(), "first");
  }
  // "a.OnEnable" is missing because the error in Awake disabled that component. The other objects
  // wake as usual.
  EXPECT_EQ(Take(), (Calls{"a.Awake", "b.Awake", "c.Awake", "b.OnEnable", "c.OnEnable"}));
  // An error in Awake leaves the object alive, unlike an error in its build function.
  auto stayed = GameObject::Find("a");
  ASSERT_TRUE(stayed);
  EXPECT_FALSE(stayed->GetComponent<Teller>()->Enabled());

  reactions["a.OnDisable"] = [](Behaviour&) { throw InvalidOperationError("is logged"); };
  reactions["b.OnDisable"] = [](Behaviour&) { throw InvalidOperationError("is logged"); };
  test::ExpectErrors(1);  // only one, because "a" is already disabled after its error
  Object::DestroyImmediate(stayed);
}

// The error passes through both nested build functions. "Part" already has its component but gets
// no Awake, since its tree was never finished. "Done" has its own Create call, which ended before
// the error.
TEST_F(WakingTest, AnObjectWhoseBuildFailsIsDestroyed) {
  EXPECT_THROW(GameObject::Create("Group",
                                  [](GameObject& group) {
                                    GameObject::Create("Done", [](GameObject& o) { o.AddComponent<Teller>(); });
                                    group.Child("Part", [](GameObject& o) {
                                      o.AddComponent<Teller>();
                                      throw ArgumentError("no such part");
                                    });
                                  }),
               ArgumentError);
  EXPECT_EQ(Take(), (Calls{"Done.Awake", "Done.OnEnable"})) << "the finished object wakes";
  // The one object left is "Done"; "Group" and "Part" are both gone.
  EXPECT_EQ(Object::FindObjectsOfType<GameObject>(true).size(), 1u);

  auto fail = [](GameObject&) { throw ArgumentError("not yet"); };
  EXPECT_THROW(GameObject::Prefab("Row", fail), ArgumentError);
  auto prefab = GameObject::Prefab("Row", [](GameObject& o) { o.AddComponent<Teller>(); });
  EXPECT_TRUE(prefab->GetComponent<Teller>()) << "the next attempt builds the prefab";
}

// The change happens in "a.Update", before "b" and "c" have their turn. Switching off or
// destroying at once takes away their Update in this frame, while Destroy waits until after it. A
// new copy wakes at once but gets no Update yet.
TEST_F(WakingTest, CallbacksCanChangeTheTreeDuringAFrame) {
  struct {
    const char* What;
    std::function<void(WakingTest&)> Do;
    Calls Expected;  // only the calls of "b" and "c"
  } cases[] = {
      {"switch off", [](WakingTest& t) { t.b->SetActive(false); }, {"b.OnDisable", "c.OnDisable"}},
      {"off and on",
       [](WakingTest& t) { t.b->SetActive(false), t.b->SetActive(true); },
       {"b.OnDisable", "c.OnDisable", "b.OnEnable", "c.OnEnable", "b.Update", "c.Update"}},
      {"destroy",
       [](WakingTest& t) { Object::Destroy(t.b); },
       {"b.Update", "c.Update", "b.OnDisable", "c.OnDisable", "b.OnDestroy", "c.OnDestroy"}},
      {"destroy at once",
       [](WakingTest& t) { Object::DestroyImmediate(t.b); },
       {"b.OnDisable", "c.OnDisable", "b.OnDestroy", "c.OnDestroy"}},
      {"disable one",
       [](WakingTest& t) { t.b->GetComponent<Teller>()->SetEnabled(false); },
       {"b.OnDisable", "c.Update"}},
      {"make one more",
       [](WakingTest& t) { Object::Instantiate(t.c); },
       {"c (copy).Awake", "c (copy).OnEnable", "b.Update", "c.Update"}},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.What);
    Build();
    // Uses up the Start calls, so that the second frame has only Update calls unless the reaction
    // adds others.
    runtime.Frame(0.01f);
    Take();
    reactions["a.Update"] = [&](Behaviour&) { each.Do(*this); };
    runtime.Frame(0.01f);
    Calls made = Take();
    ASSERT_EQ(made.at(0), "a.Update");
    made.erase(made.begin());
    EXPECT_EQ(made, each.Expected);
    // Searches for the objects because no reference to the copy of "c" is kept.
    for (auto& object : Object::FindObjectsOfType<GameObject>(true)) Object::DestroyImmediate(object);
    Take();
  }
}
