#pragma once

#include "framework/component.h"
#include "framework/engine/iengine.h"
#include "framework/event.h"

namespace game {

/// On an entity that stands for an effect. In seconds of the game's clock.
struct EffectTimerComponent : PlainComponent {
  float StartTime = 0, Duration = 0;
  FIELDS(PlainComponent, StartTime, Duration)

  float Progress() const;  // 0 to 1
  /// The entity gets an EffectExpiredEvent when the time is over.
  static void Start(IEngine& system, IEntity& entity, float duration);
};
/// To an entity that stands for an effect: its time is over.
struct EffectExpiredEvent : EcsEvent {};
/// It has nothing to give back then.
struct ExpiringEntityMarker : PlainComponent {};

}  // namespace game
