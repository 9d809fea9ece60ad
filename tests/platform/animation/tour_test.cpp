#include <gtest/gtest.h>

#include "platform/animation/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

struct Glow : Behaviour {  // its field is animated by the clips
  float Strength = 0;
};

struct Lamp : Behaviour {  // its method is called by a clip
  int Flashes = 0;
  void Flash() { ++Flashes; }
};

}  // namespace

// A parameter turns a lamp on and off, and a trigger makes it flash.
TEST(AnimationTour, ALampFollowsItsController) {
  Controller clips;
  clips.State("Dark");  // the state after every activation
  clips.State("Flash", 0.2f).On("Flash").AtEnd(&Lamp::Flash).Then("Dark");
  clips.State("On", 0.5f).From("Dark").When("Lit").Write(&Glow::Strength, 0, 10);
  clips.State("Off", 0.1f).From("On").Unless("Lit").Write(&Glow::Strength, 10, 0).Then("Dark");

  Runtime runtime;
  auto lamp = GameObject::Create("Lamp", [&](GameObject& o) {
    o.AddComponent<Animator>()->Controller = clips;
    o.AddComponent<Lamp>();
    o.Child("Bulb", [](GameObject& bulb) { bulb.AddComponent<Glow>(); });
  });
  auto animator = lamp->GetComponent<Animator>();
  auto glow = lamp->GetComponentInChildren<Glow>();

  animator->SetBool("Lit", true);
  runtime.Frame(0.25f);  // the condition is met, and the clip of the new state starts in the same frame
  EXPECT_TRUE(animator->IsInTransition(0));
  EXPECT_TRUE(animator->GetNextAnimatorStateInfo(0).IsName("On"));
  EXPECT_EQ(glow->Strength, 5);
  runtime.Frame(0.5f);
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo(0).IsName("On"));
  EXPECT_EQ(animator->GetCurrentAnimatorStateInfo(0).NormalizedTime, 1.5f);
  EXPECT_EQ(glow->Strength, 10) << "the field keeps its end value";

  animator->SetTrigger("Flash");
  runtime.Advance(0.2f, 0.1f);
  EXPECT_EQ(lamp->GetComponent<Lamp>()->Flashes, 1);

  animator->SetBool("Lit", false);
  lamp->SetActive(false);  // the state is reset, but the parameters are kept
  lamp->SetActive(true);
  EXPECT_TRUE(animator->GetCurrentAnimatorStateInfo(0).IsName("Dark"));
  EXPECT_FALSE(animator->GetBool("Lit"));
}

// Legacy animations play one clip after another, and only their time matters.
TEST(AnimationTour, AWalkerPlaysOneClipAfterAnother) {
  Runtime runtime;
  auto walker = GameObject::Create("Walker", [](GameObject& o) {
    auto animation = o.AddComponent<Animation>();
    animation->Clip = New<AnimationClip>("Stand", 2.f);
    animation->Clips = {New<AnimationClip>("Walk", 0.5f)};
  });
  auto animation = walker->GetComponent<Animation>();
  runtime.Frame(0.5f);
  EXPECT_EQ(animation->State("Stand")->NormalizedTime, 0.25f) << "the default clip plays by itself";

  animation->CrossFade("Walk");
  animation->State("Walk")->Speed = 2;
  runtime.Frame(0.5f);
  EXPECT_EQ(animation->State("Walk")->NormalizedTime, 2);
  EXPECT_EQ(animation->State("Stand")->NormalizedTime, 0);
}
