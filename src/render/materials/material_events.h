#pragma once

#include "framework/event.h"

namespace game {

/// Tells that a material effect begins or has ended. `Key` is one of SceneConstants::EffectKeys.
struct KeyedEffectEvent : EcsEvent {
  bool Flag = false;  // if true, a repeated event for the same effect is an error
  FIELDS(EcsEvent, Flag)
  std::string_view Key;

  explicit KeyedEffectEvent(std::string_view key, bool flag = false) : Flag(flag), Key(key) {}
};
/// Sent when the effect begins.
struct KeyedFlagEvent : KeyedEffectEvent {
  using KeyedEffectEvent::KeyedEffectEvent;
};
/// Sent when the effect has ended.
struct KeyedFlagEventVariant : KeyedEffectEvent {
  using KeyedEffectEvent::KeyedEffectEvent;
};

/// Requests that the effect value of an object's materials changes gradually from `From` to `To`.
struct MaterialTransitionEvent : EcsEvent {
  float From = 0, To = 0, Duration = 0;  // Duration is in seconds
  FIELDS(EcsEvent, From, To, Duration)

  MaterialTransitionEvent() = default;
  MaterialTransitionEvent(float from, float to, float duration) : From(from), To(to), Duration(duration) {}
};

}  // namespace game
