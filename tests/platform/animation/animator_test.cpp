/*
 * Steps an animator through frames of fixed length and checks its state, the values it writes and
 * the calls it makes. A test describes clips in a Controller, and Make puts them on a new object
 * together with a Listener. Calls that reach the Listener are added to the global list heard,
 * which tests often empty between frames. Through Listener::React a test can act from inside a
 * call and change the animator in the middle of a step. The fixture clears heard before a test and
 * React after it, because both outlive the test's objects.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "platform/animation/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

std::vector<std::string> heard;

/// Records the calls that it receives. A test can add an action to them.
struct Listener : Behaviour {
  static inline std::function<void(Listener&)> React;
  float Value = 0;
  int Notices = 0;
  // Virtual, so that a call through &Listener::First reaches the override in LoudListener.
  virtual void First() { Hear("First"); }
  void Second() { Hear("Second"); }
  void Last() { Hear("Last"); }
  void Fail() { throw InvalidOperationError("out of order"); }
  // Counts how often the animator reports that it has written changed values.
  void OnDidApplyAnimationProperties() override { ++Notices; }
  // The call is recorded before React runs, because the action may destroy this listener. Nothing
  // may use the object after it.
  void Hear(const char* call) {
    heard.push_back(call);
    if (React) React(*this);
  }
};
struct LoudListener : Listener {
  void First() override { Hear("Loud"); }
};

using Calls = std::vector<std::string>;

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() { heard.clear(); }
  ~AnimatorTest() override { Listener::React = nullptr; }

  // Sets the controller while the object is being created. The member object then refers to the
  // newest puppet.
  Ref<Animator> Make(const Controller& clips) {
    object = GameObject::Create("Puppet", [&](GameObject& o) {
      o.AddComponent<Animator>()->Controller = clips;
      o.AddComponent<Listener>();
    });
    return object->GetComponent<Animator>();
  }
  // During a transition the next state counts as the state. An info can only be asked whether it
  // has a certain name, so the caller lists the candidates. The result is empty if none of them
  // fits.
  std::string StateOf(const Ref<Animator>& animator, std::initializer_list<const char*> names) {
    auto info =
        animator->IsInTransition(0) ? animator->GetNextAnimatorStateInfo(0) : animator->GetCurrentAnimatorStateInfo(0);
    for (const char* name : names) {
      if (info.IsName(name)) return name;
    }
    return "";
  }

  // Declared before object, so that the reference is released while the runtime still exists.
  Runtime runtime;
  Ref<GameObject> object;
};

}  // namespace

TEST_F(AnimatorTest, EntersTheFirstStateWhoseConditionsHold) {
  Controller clips;
  clips.State("Rest");
  clips.State("Alarm", 1).On("Alarm").Unless("Calm").Then("Rest");
  // The order of the list decides between states whose conditions hold. Lean comes before Walk, so
  // it wins while both match, but it can be entered only from Walk.
  clips.State("Lean", 0.1f).From("Walk").When("Lean");
  clips.State("Walk", 0.5f).When("Gait", 1);
  clips.State("Run", 0.5f).When("Gait", 2);
  auto animator = Make(clips);

  // Time is counted in lengths of the clip. A frame of 0.25 s is half of Walk (0.5 s) and 2.5
  // times Lean (0.1 s), and the time goes on past 1. Alarm lasts 1 s, so it reaches 1 in its
  // fourth frame and gives way to Rest in the frame after that.
  struct {
    const char* What;
    std::function<void(Animator&)> Change;
    const char* State;
    float Time;
  } steps[] = {
      {"no condition is true", [](Animator&) {}, "Rest", 1},
      {"an integer has changed", [](Animator& a) { a.SetInteger("Gait", 1); }, "Walk", 0.5f},
      {"the condition is still true", [](Animator&) {}, "Walk", 1},
      {"the first matching state of the list", [](Animator& a) { a.SetBool("Lean", true); }, "Lean", 2.5f},
      {"the state continues without its previous state", [](Animator&) {}, "Lean", 5},
      {"the conditions select another state", [](Animator& a) { a.SetInteger("Gait", 2), a.SetBool("Lean", false); },
       "Run", 0.5f},
      {"the state can only follow Walk", [](Animator& a) { a.SetBool("Lean", true); }, "Run", 1},
      {"a trigger waits for the second condition", [](Animator& a) { a.SetBool("Calm", true), a.SetTrigger("Alarm"); },
       "Run", 1.5f},
      {"the second condition becomes true", [](Animator& a) { a.SetInteger("Gait", 0), a.SetBool("Calm", false); },
       "Alarm", 0.25f},
      {"the clip continues", [](Animator&) {}, "Alarm", 0.5f},
      {"a second trigger restarts the clip", [](Animator& a) { a.SetTrigger("Alarm"); }, "Alarm", 0.25f},
      {"a reset trigger has no effect", [](Animator& a) { a.SetTrigger("Alarm"), a.ResetTrigger("Alarm"); }, "Alarm",
       0.5f},
      {"", [](Animator&) {}, "Alarm", 0.75f},
      {"", [](Animator&) {}, "Alarm", 1},
      {"the clip has ended", [](Animator&) {}, "Rest", 1},
  };
  for (auto& step : steps) {
    // The change comes before the frame, so a newly entered state already has this whole frame
    // behind it.
    step.Change(*animator);
    runtime.Frame(0.25f);
    EXPECT_EQ(StateOf(animator, {"Rest", "Alarm", "Lean", "Walk", "Run"}), step.State) << step.What;
    auto info =
        animator->IsInTransition(0) ? animator->GetNextAnimatorStateInfo(0) : animator->GetCurrentAnimatorStateInfo(0);
    EXPECT_FLOAT_EQ(info.NormalizedTime, step.Time) << step.What;
  }
}

TEST_F(AnimatorTest, MakesTheCallsOfAClipInOrder) {
  Controller clips;
  // The calls are listed from last to first on purpose: their times decide the order.
  clips.State("Act", 1).AtEnd(&Listener::Last).At(0.5f, &Listener::Second).At(0, &Listener::First);
  Make(clips);
  runtime.Frame(0.1f);
  EXPECT_EQ(std::exchange(heard, {}), Calls{"First"});
  // The clip is now exactly at 0.5, and a call whose time is just reached is made in this frame.
  runtime.Frame(0.4f);
  EXPECT_EQ(std::exchange(heard, {}), Calls{"Second"});
  runtime.Frame(0.5f);
  EXPECT_EQ(std::exchange(heard, {}), Calls{"Last"});
  // The clip does not loop, so further time makes no more calls.
  runtime.Frame(5);
  EXPECT_EQ(heard, Calls());

  Controller round;
  round.State("Round", 1).Loop().At(0.25f, &Listener::First).At(0.75f, &Listener::Second);
  Make(round);
  runtime.Frame(0.5f);
  EXPECT_EQ(std::exchange(heard, {}), Calls{"First"});
  // From 0.5 to 1.5 the clip passes 0.75 and then, in the next round, 0.25. That is why Second
  // comes first.
  runtime.Frame(1);
  EXPECT_EQ(std::exchange(heard, {}), (Calls{"Second", "First"}));
  runtime.Frame(1000);
  EXPECT_EQ(heard, (Calls{"Second", "First"})) << "a step makes each call only once";
}

TEST_F(AnimatorTest, CallsTheNearestReceiver) {
  Controller clips;
  // The animator's object has no Listener of its own, so the receiver has to be found among its
  // children.
  clips.State("Act").AtEnd(&Listener::First);
  GameObject::Create("Parent", [&](GameObject& parent) {
    parent.AddComponent<Animator>()->Controller = clips;
    // This child is the first one, and both the object and its component are switched off. It
    // still receives the call, and the child after it does not.
    parent.Child("Off", [](GameObject& o) {
      o.AddComponent<LoudListener>()->SetEnabled(false);
      o.SetActive(false);
    });
    parent.Child("On", [](GameObject& o) { o.AddComponent<Listener>(); });
  });
  runtime.Frame(0.1f);
  EXPECT_EQ(std::exchange(heard, {}), Calls{"Loud"}) << "inactive receivers are called, too, and the method is virtual";

  Controller lonely;
  lonely.State("Act").AtEnd(&Listener::Fail).AtEnd(&Listener::First);
  Make(lonely);
  object->AddComponent<LoudListener>();
  // This finds the plain Listener, which was added first. The LoudListener stays and receives the
  // calls.
  Object::DestroyImmediate(object->GetComponent<Listener>());
  test::ExpectErrors(1);  // the first call fails, but the second is still made
  runtime.Frame(0.1f);
  EXPECT_EQ(std::exchange(heard, {}), Calls{"Loud"});
  Object::DestroyImmediate(object->GetComponent<Listener>());
}

TEST_F(AnimatorTest, ACallCanDestroyItsObject) {
  // Serves as the new parent in one of the cases below.
  auto other = GameObject::Create("Elsewhere");
  // Do runs inside the call First, and Made lists all calls expected from that step. Deactivating,
  // moving or destroying the object ends the calls, even if it is active again at once. Disabling
  // the animator or replacing its controller does not stop calls that are already due. Play drops
  // the rest of its own layer, while Last belongs to the other one. A nested step makes Last
  // before the outer step goes on to Second, and no call is made twice.
  struct {
    const char* What;
    std::function<void(Listener&)> Do;
    Calls Made;
  } cases[] = {
      {"nothing", [](Listener&) {}, {"First", "Second", "Last"}},
      {"deactivate", [](Listener& l) { l.GetGameObject()->SetActive(false); }, {"First"}},
      {"off and on",
       [](Listener& l) {
         auto object = l.GetGameObject();
         object->SetActive(false);
         object->SetActive(true);
       },
       {"First"}},
      {"destroy", [](Listener& l) { Object::DestroyImmediate(l.GetGameObject()); }, {"First"}},
      {"destroy the animator", [](Listener& l) { Object::DestroyImmediate(l.GetComponent<Animator>()); }, {"First"}},
      {"re-parent under an inactive object",
       [&](Listener& l) {
         other->SetActive(false);
         l.GetTransform()->SetParent(other->GetTransform());
       },
       {"First"}},
      {"play another state", [](Listener& l) { l.GetComponent<Animator>()->Play("Rest"); }, {"First", "Last"}},
      {"replace the controller",
       [](Listener& l) { l.GetComponent<Animator>()->Controller = {}; },
       {"First", "Second", "Last"}},
      {"step again", [](Listener& l) { l.GetComponent<Animator>()->Update(0.1f); }, {"First", "Last", "Second"}},
      {"disable", [](Listener& l) { l.GetComponent<Animator>()->SetEnabled(false); }, {"First", "Second", "Last"}},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.What);
    Controller clips;
    // Both clips last 0.1 s, exactly one frame, so a single step has all three calls to make.
    clips.State("Act", 0.1f).At(0, &Listener::First).AtEnd(&Listener::Second).Write(&Listener::Value, 0, 1);
    clips.State("Rest");
    clips.Layer("Other");
    clips.State("Act", 0.1f).AtEnd(&Listener::Last);
    Make(clips);
    Listener::React = [&](Listener& listener) {
      Listener::React = nullptr;
      each.Do(listener);
    };
    runtime.Frame(0.1f);
    EXPECT_EQ(std::exchange(heard, {}), each.Made);
    Listener::React = nullptr;
    // Some actions have destroyed the object already, and the reference then tests as false.
    if (object) Object::DestroyImmediate(object);
  }
}

TEST_F(AnimatorTest, WritesWhileTheStateLasts) {
  Controller clips;
  // The value runs from 2 to 4, so at a quarter of the clip it is 2 + 0.25 * 2 = 2.5. The function
  // receives the same progress as t, here 0.25.
  clips.State("Grow", 1).Write(&Listener::Value, 2, 4).Write([](GameObject& o, float t) {
    o.GetTransform()->SetLocalPosition({t, 0, 0});
  });
  clips.Layer("Shadow");
  clips.State("Shrink", 1).Write(&Listener::Value, 0, -1);
  auto animator = Make(clips);
  auto listener = object->GetComponent<Listener>();
  // Shadow writes to the same field. With a weight of 0 it must not replace the value of the first
  // layer.
  animator->SetLayerWeight(animator->GetLayerIndex("Shadow"), 0);

  runtime.Frame(0.25f);
  EXPECT_EQ(listener->Value, 2.5f);
  EXPECT_EQ(object->GetTransform()->LocalPosition(), Vector3(0.25f, 0, 0));
  // Two frames of 1 s. The first takes the clip past its end and the value to 4. The second finds
  // nothing to change and gives no notice.
  runtime.Advance(2, 1);
  EXPECT_EQ(listener->Value, 4);
  EXPECT_EQ(listener->Notices, 2) << "the last frame changed nothing";
  listener->Value = 7;
  // An ended clip goes on writing its last value, so the 7 is overwritten.
  runtime.Frame(0.1f);
  EXPECT_EQ(listener->Value, 4);
  animator->SetEnabled(false);
  listener->Value = 7;
  runtime.Frame(0.1f);
  EXPECT_EQ(listener->Value, 7) << "a disabled animator writes nothing";
}

TEST_F(AnimatorTest, KeepsParametersButNotTheStateWhenDisabled) {
  Controller clips;
  clips.State("First", 1).Then("Second");
  clips.State("Second", 1).On("Jump");
  clips.Declare("Weight", AnimatorParameterType::Float);
  auto animator = Make(clips);
  const int jump = Animator::StringToHash("Jump");

  animator->SetBool(jump, true);  // sets triggers, too
  EXPECT_TRUE(animator->GetBool("Jump"));
  // Jump leads to Second in this frame, and that uses up the trigger.
  runtime.Frame(0.5f);
  EXPECT_FALSE(animator->GetBool("Jump"));
  animator->SetTrigger("Jump");
  animator->SetFloat("Weight", 0.1f);
  // No clip declares this name. Its value is kept all the same, and the smallest int shows that it
  // is stored without loss.
  animator->SetInteger("Unknown", std::numeric_limits<int>::min());

  object->SetActive(false);
  EXPECT_FALSE(animator->IsInitialized());
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).ShortNameHash, 0);
  // While the object is inactive, the trigger and the Play have no effect, but the bool below is
  // remembered.
  animator->SetTrigger("Jump");
  animator->Play("Second");
  animator->SetBool("Open", true);
  object->SetActive(true);
  runtime.Frame(0.5f);
  // The layer begins again in its first state. With the trigger of either call still set, it would
  // be in Second.
  EXPECT_EQ(StateOf(animator, {"First", "Second"}), "First") << "triggers of an inactive animator are lost";
  EXPECT_EQ(animator->GetFloat("Weight"), 0.1f);
  EXPECT_EQ(animator->GetInteger("Unknown"), std::numeric_limits<int>::min());
  EXPECT_TRUE(animator->GetBool("Open"));

  std::vector<std::string> declared;
  for (auto& parameter : animator->Parameters()) declared.push_back(parameter.Name);
  // On declares Jump and Declare adds Weight. Setting an unknown parameter does not declare it.
  EXPECT_EQ(declared, (std::vector<std::string>{"Jump", "Weight"}));
  // The six are three times Jump, then Weight, Unknown and Open. Setting a parameter of an
  // inactive animator is recorded, too, but Play is not.
  ASSERT_EQ(animator->Writes().size(), 6u);
  EXPECT_EQ(animator->Writes()[0].Name, "Jump") << "the name is known, even if the caller passed a hash";
  EXPECT_EQ(animator->Writes()[3].Value, std::numeric_limits<int>::min());
}

TEST_F(AnimatorTest, RunsAtTheSpeedOfAParameter) {
  Controller clips;
  clips.State("Turn", 2).SpeedBy("Speed").AtEnd(&Listener::Last).Write(&Listener::Value, 0, 1);
  auto animator = Make(clips);
  const float infinity = std::numeric_limits<float>::infinity();
  // Each row goes on from the time of the one before. A frame of 1 s is half of the clip at speed
  // 1, so speed 3 leads from 0.5 to 2 and speed -4 from 1.5 to -0.5. The time may leave the range
  // from 0 to 1, but the written value stays at the nearer end. A speed that is not a number
  // leaves the clip where it is.
  struct {
    float Speed, Time, Value;
  } steps[] = {{0, 0, 0}, {1, 0.5f, 0.5f}, {3, 2, 1}, {-1, 1.5f, 1}, {-4, -0.5f, 0}, {std::nanf(""), -0.5f, 0}};
  for (auto& step : steps) {
    animator->SetFloat("Speed", step.Speed);
    runtime.Frame(1);
    EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, step.Time);
    EXPECT_EQ(object->GetComponent<Listener>()->Value, step.Value);
  }
  animator->Speed = 0.5f;
  // An infinite speed must still give a usable value, that of the clip's end.
  animator->SetFloat("Speed", infinity);
  runtime.Frame(1);
  EXPECT_EQ(object->GetComponent<Listener>()->Value, 1);
  EXPECT_EQ(heard, (Calls{"Last", "Last"})) << "the call is made at each end of the clip";
}

TEST_F(AnimatorTest, PlayChangesTheStateImmediately) {
  Controller clips;
  clips.State("Rest");
  clips.State("Show", 1).When("Shown").Write(&Listener::Value, 1, 2).At(0, &Listener::First);
  auto animator = Make(clips);
  animator->SetBool("Shown", true);
  // A step without time starts the transition and already writes the first value of Show, but Rest
  // is still the current state.
  animator->Update(0);
  EXPECT_TRUE(animator->IsInTransition(0));
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo(0).IsName("Rest"));
  EXPECT_EQ(object->GetComponent<Listener>()->Value, 1);
  EXPECT_EQ(heard, Calls()) << "no time has passed, so no call is due";
  runtime.Frame(0.1f);
  EXPECT_FALSE(animator->IsInTransition(0));
  EXPECT_EQ(heard, Calls{"First"});

  // The last argument is the progress in the clip, so 0.5 is its middle.
  animator->Play("Show", 0, 0.5f);
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 0.5f);
  animator->Play("Nowhere");  // logs a warning
  // Neither an unknown state nor a layer that does not exist may move the clip from 0.5.
  animator->Play("Show", 7);
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 0.5f);
  // Asking for a layer that does not exist gives an empty info.
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(7).Length, 0);
  EXPECT_EQ(animator->GetLayerIndex("Nowhere"), -1);
}

TEST_F(AnimatorTest, TestsCanSetStatesWithAndWithoutAController) {
  auto bare = Make({});
  // Without a controller there is no list to check, so any name on any layer is accepted.
  bare->Play("Spin", 1, 0.25f);
  EXPECT_TRUE(bare->GetCurrentAnimatorStateInfo(1).IsName("Spin"));
  // A state of 2 s that starts at 0.5. The frame of 1 s adds another half, which gives 1.
  bare->SetState("Turn", 2, 0.5f);
  runtime.Frame(1);
  EXPECT_EQ(bare->GetCurrentAnimatorStateInfo(0).Length, 2);
  EXPECT_EQ(bare->GetCurrentAnimatorStateInfo(0).NormalizedTime, 1);

  Controller clips;
  clips.State("Hidden");
  clips.State("Closing", 10).On("Hide").At(5, &Listener::First).Deactivate();
  auto animator = Make(clips);
  animator->SetTrigger("Hide");
  // Takes the waiting trigger and runs Closing to its end without a frame: the call at 5 s is
  // made, and the object is deactivated.
  animator->FinishClip();
  EXPECT_EQ(heard, Calls{"First"});
  EXPECT_FALSE(object->ActiveSelf());
}

TEST_F(AnimatorTest, ACopyStartsInTheFirstState) {
  Controller clips;
  clips.State("Rest", 1).Write(&Listener::Value, 0, 1);
  clips.State("Show", 1).When("Shown");
  auto animator = Make(clips);
  animator->SetBool("Shown", true);
  runtime.Frame(1);
  // Copies the whole object. The copy does not take over the parameters of the original, so it
  // begins in Rest although the original was told to show.
  auto copy = Object::Instantiate(animator);
  EXPECT_FALSE(copy->GetBool("Shown"));
  runtime.Frame(0.5f);
  EXPECT_TRUE(copy->GetCurrentAnimatorStateInfo(0).IsName("Rest"));
  EXPECT_EQ(copy->GetComponent<Listener>()->Value, 0.5f) << "the copy changes its own object";
}

TEST_F(AnimatorTest, AnEndedClipLeadsToAStateWhoseTriggerWasNeverSet) {
  Controller clips;
  clips.State("Rise", 0.1f).Then("Fall");
  clips.State("Fall", 1).On("Drop");
  auto animator = Make(clips);
  // Two frames of 0.1 s: the first ends Rise, the second enters Fall.
  runtime.Advance(0.2f, 0.1f);
  EXPECT_EQ(StateOf(animator, {"Rise", "Fall"}), "Fall");
}

TEST_F(AnimatorTest, ATriggerCanBeResetWhileDisabled) {
  Controller clips;
  clips.State("Rest");
  clips.State("Fall", 1).On("Drop");
  auto animator = Make(clips);
  animator->SetTrigger("Drop");
  animator->SetEnabled(false);
  // The reset must work although the animator is disabled. If Drop were still set after it is
  // enabled again, the next frame would enter Fall.
  animator->ResetTrigger("Drop");
  animator->SetEnabled(true);
  runtime.Frame(0.1f);
  EXPECT_EQ(StateOf(animator, {"Rest", "Fall"}), "Rest");
}
