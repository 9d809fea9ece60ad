/*
 * Checks two ways to delay an animator trigger: a component that waits after being armed, and a
 * driver that ignores shots whose time stamp lies too far ahead.
 */
#include "extras/fx/vehicle_model/animators/trigger_effects.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "fx/vehicle_model/animators/weapon_animation.h"
#include "services/loop/game_time.h"

using namespace test;
using TriggerEffectsTest = WeaponAnimationTest;

TEST_F(TriggerEffectsTest, TriggersWaitForTheirDelay) {
  // Sits on the parent object and counts the end events that come up from the effect.
  struct Listener : Behaviour, Receives<AnimatedEffectEnded> {
    FIELDS(Behaviour)
    int Heard = 0;
    void On(const AnimatedEffectEnded&) override { ++Heard; }
  };
  Ref<Listener> above = GameObject::Create("Above")->AddComponent<Listener>();
  Ref<GameObject> effect = above->GetGameObject()->Child("Effect", [&](GameObject& object) {
    object.AddComponent<DelayedAnimatorTrigger>()->Animator = animator;
    object.GetComponent<DelayedAnimatorTrigger>()->Delay = 0.5f;
  });
  Ref<DelayedAnimatorTrigger> delayed = effect->GetComponent<DelayedAnimatorTrigger>();
  // Time before arming must not count towards the delay.
  Run(1);
  delayed->Arm();
  Run(0.5f);
  // At exactly 0.5 s the trigger is still waiting; it fires in the time after that.
  EXPECT_FALSE(WasSet("Start"));
  Run(0.1f);
  EXPECT_TRUE(WasSet("Start"));
  delayed->Finish();
  // Finishing informs the parent and destroys the effect object, which is gone after this frame.
  world.Frame();
  EXPECT_EQ(above->Heard, 1);
  EXPECT_FALSE(effect);

  AddDriver<TimedTriggerSettings>([&](auto& settings) { settings.Animator = animator; });
  weapon.AddComponentOf<TimestampedValueComponent>([](auto& shot) { shot.Time = GameTime::Now() + 2; });
  Send<FireEvent>();
  EXPECT_FALSE(WasSet("Flash")) << "still too far ahead";
  // The stamp is now 0.8 s ahead instead of 2 s, near enough for the trigger.
  Run(1.2f);
  Send<FireEvent>();
  EXPECT_TRUE(WasSet("Flash"));
}
