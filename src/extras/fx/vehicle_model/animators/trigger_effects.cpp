/*
 * Sets animator triggers for effects, either after a countdown or when a timestamped shot arrives.
 * The countdown needs Armed to be set from outside and fires once until ResetTimer, which also
 * disarms it.
 */
#include "extras/fx/vehicle_model/animators/trigger_effects.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "framework/system.h"
#include "services/loop/game_time.h"

namespace game {

REGISTER(TimedTriggerSettings);

void DelayedAnimatorTrigger::ResetTimer() {
  Remaining = Delay;
  Fired = Armed = false;
}
void DelayedAnimatorTrigger::Update() {
  if (!Armed || Fired) return;
  if (Remaining > 0) {
    Remaining -= Time::DeltaTime();
    // The trigger waits for the next update. With a delay of 0.03 s and frames of 0.02 s, the
    // third update fires.
    return;
  }
  Animator->SetTrigger(TriggerName);
  Fired = true;
}
void DelayedAnimatorTrigger::Finish() {
  // The message goes out first, while the object and its parents still exist.
  SendUpwards(AnimatedEffectEnded{}, Receiver::Required);
  Object::Destroy(GetGameObject());
}

namespace {

/// Shows shots with a known time, unless that time is too far in the future.
class TimedTriggerSystem : public EntityLookup {
 public:
  struct StampNode : Node {
    Has<TimestampedValueComponent> Shot;
  };
  struct SettingsNode : Node {
    Has<TimedTriggerSettings> Settings;
  };
  TimedTriggerSystem() { On<&TimedTriggerSystem::Fire>(); }

  void Fire(FireEvent&, StampNode& shot, Self<SettingsNode> node) {
    const TimedTriggerSettings& settings = *node->Settings;
    // With a MaxLead of 0.5, a shot 0.7 ahead is skipped. A shot in the past has a negative lead
    // and is shown.
    if (GameTime::Difference(shot.Shot->Time, GameTime::Now()) > settings.MaxLead) return;
    settings.Animator->SetTrigger(settings.TriggerName);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, TimedTriggerSystem);

}  // namespace game
