/*
 * Runs an animated actor with a physical body through its states on flat ground. Make() builds the
 * actor with clips of 1 s, then a test enters a state or sets a target and advances the time. The
 * intro leads to walking when its clip has ended and there is a target; a jump leads back to
 * walking. The checks look at the state and at the body, which the physics moves.
 */
#include "extras/battle/world/creature.h"

#include <gtest/gtest.h>

#include "platform/animation/legacy_animation.h"
#include "platform/physics/collider.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

class ActorTest : public testing::Test {
 protected:
  ActorTest() {
    GameObject::Create("Ground", [](GameObject& ground) {
      ground.Layer = 11;
      // The box is 2 m high, so a centre at -1 puts its top at height 0.
      ground.GetTransform()->SetPosition({0, -1, 0});
      ground.AddComponent<BoxCollider>()->Size = {200, 2, 200};
    });
  }
  Ref<AnimatedActor> Make(const Vector3& place, const std::function<void(AnimatedActor&)>& set = {}) {
    Ref<GameObject> object = GameObject::Create("Crab", [&](GameObject& crab) {
      crab.GetTransform()->SetPosition(place);
      crab.AddComponent<Rigidbody>();
      Ref<Animation> clips = crab.AddComponent<Animation>();
      for (const char* name : {"Intro", "Walk", "Jump", "Idle"}) clips->Clips.push_back(New<AnimationClip>(name, 1.0f));
      crab.Child("Shell", [](GameObject& shell) {
        shell.Layer = 15;
        shell.AddComponent<SphereCollider>()->Center = {0, 0.5f, 0};
      });
      Ref<AnimatedActor> actor = crab.AddComponent<AnimatedActor>();
      // Called while the object is still being created, so that the actor starts with these
      // values.
      if (set) set(*actor);
    });
    return object->GetComponent<AnimatedActor>();
  }
  void Run(float seconds) { runtime.Advance(seconds, 0.02f); }

  Runtime runtime;
};

}  // namespace

TEST_F(ActorTest, WalksForwardWithinItsSpeedLimit) {
  Ref<AnimatedActor> actor = Make({0, 0.05f, 0}, [](AnimatedActor& crab) {
    crab.StartWalking = true;
    crab.MaxSpeed = 3;
  });
  Run(4);
  EXPECT_GT(actor->Body->Position().Z, 5);
  // The limit is 3, and 10 percent more is allowed. The next check lets the actor lean by about 37
  // degrees, whose cosine is 0.8.
  EXPECT_LT(actor->Body->Velocity().Magnitude(), 3.3f);
  EXPECT_GT(actor->GetTransform()->Up().Y, 0.8f);
}

TEST_F(ActorTest, WaitsForItsIntroAndATarget) {
  Ref<AnimatedActor> actor = Make({0, 0.05f, 0});
  Run(0.1f);
  actor->EnterIntro();
  Run(3);
  // The clip of 1 s is long over, so it is the missing target that keeps the actor here.
  EXPECT_EQ(actor->State, AnimatedActor::ActorState::Intro);
  Vector3 place = actor->Body->Position();
  actor->Target = Make({-20, 0.05f, 0})->GetComponent<Rigidbody>();
  Run(6);
  EXPECT_EQ(actor->State, AnimatedActor::ActorState::Walking);
  // The target is at X -20, so walking towards it makes X smaller.
  EXPECT_LT(actor->Body->Position().X, place.X - 1);
}

TEST_F(ActorTest, ClipsEndAfterTheirFirstLoopAtAnyFrameRate) {
  // Frames of these lengths do not all meet the end of a clip exactly, so the intro is checked at
  // 0.9 s and again at 1.1 s.
  for (float frame : {1 / 30.0f, 0.02f, 0.013f}) {
    Ref<AnimatedActor> actor = Make({0, 0.05f, 0}), target = Make({20, 0.05f, 0});
    runtime.Advance(0.1f, frame);
    actor->Target = target->GetComponent<Rigidbody>();
    actor->EnterIntro();
    runtime.Advance(0.9f, frame);
    EXPECT_EQ(actor->State, AnimatedActor::ActorState::Intro);
    runtime.Advance(0.2f, frame);
    EXPECT_EQ(actor->State, AnimatedActor::ActorState::Walking) << frame;
    actor->EnterJump();
    // The jump must end between 0.7 s and 0.85 s, sooner than the full second of its clip.
    runtime.Advance(0.7f, frame);
    EXPECT_EQ(actor->State, AnimatedActor::ActorState::Jumping);
    runtime.Advance(0.15f, frame);
    EXPECT_EQ(actor->State, AnimatedActor::ActorState::Walking) << frame;
  }
}

TEST_F(ActorTest, JumpsOnceAtTheEventOfItsClip) {
  Ref<AnimatedActor> actor = Make({0, 0.05f, 0});
  Run(0.1f);
  actor->EnterJump();
  // The event of the clip lies between 0.2 s and 0.4 s after EnterJump(), and the body is pushed
  // up only then.
  Run(0.2f);
  EXPECT_FALSE(actor->Jumped);
  Run(0.2f);
  EXPECT_TRUE(actor->Jumped);
  EXPECT_GT(actor->Body->Position().Y, 0.3f);
  Run(2);
  EXPECT_EQ(actor->State, AnimatedActor::ActorState::Walking);
}
