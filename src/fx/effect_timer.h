#pragma once

#include "framework/component.h"
#include "framework/engine/iengine.h"
#include "framework/event.h"
#include "services/loop/game_time.h"

namespace game {

/// On the entity of an effect: its time, in seconds on the game's clock.
struct EffectTimerComponent : PlainComponent {
  float StartTime = 0, Duration = 0;
  FIELDS(PlainComponent, StartTime, Duration)

  float Progress() const;  // 0 to 1
  /// Starts the timer. The entity gets an EffectExpiredEvent at the end.
  static void Start(IEngine& system, IEntity& entity, float duration);
};
/// To the entity of an effect: its time is over.
struct EffectExpiredEvent : EcsEvent {};
/// On the entity of an effect that is simply deleted at the end.
struct ExpiringEntityMarker : PlainComponent {};

/// On a wreck: the materials change their colour until this time. Shortly before it, they fade out.
struct FadeDeadline : PlainComponent {
  GameTime EndTime;
};

}  // namespace game
