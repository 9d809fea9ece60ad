/*
 * Stores an effect's start and duration on its entity, so that progress can be computed from the
 * clock when asked for, without an update each frame.
 */
#include "fx/effect_timer.h"

#include "framework/engine/iengine.h"
#include "services/loop/game_time.h"

namespace game {

float EffectTimerComponent::Progress() const { return GameTime::Now().ProgressOver({StartTime}, Duration); }

void EffectTimerComponent::Start(IEngine& system, IEntity& entity, float duration) {
  entity.AddComponentOf<EffectTimerComponent>([&](EffectTimerComponent& timer) {
    timer.StartTime = GameTime::Now().Seconds;
    timer.Duration = duration;
  });
  // Uses the same duration, so the event is due when Progress reaches 1.
  system.NewEventOfType<EffectExpiredEvent>().Attach(entity).ScheduleDelayed(duration);
}

}  // namespace game
