#pragma once

#include "framework/event.h"

namespace game {

/// About an effect of one kind: see SceneConstants::EffectKeys.
struct KeyedEffectEvent : EcsEvent {
  bool Flag = false;  // doing it twice is an error
  FIELDS(EcsEvent, Flag)
  std::string_view Key;

  explicit KeyedEffectEvent(std::string_view key, bool flag = false) : Flag(flag), Key(key) {}
};
/// It begins.
struct KeyedFlagEvent : KeyedEffectEvent {
  using KeyedEffectEvent::KeyedEffectEvent;
};
/// It has ended.
struct KeyedFlagEventVariant : KeyedEffectEvent {
  using KeyedEffectEvent::KeyedEffectEvent;
};

/// Asks for the effect float of an object's materials to run from one value to another.
struct MaterialTransitionEvent : EcsEvent {
  float From = 0, To = 0, Duration = 0;  // seconds
  FIELDS(EcsEvent, From, To, Duration)

  MaterialTransitionEvent() = default;
  MaterialTransitionEvent(float from, float to, float duration) : From(from), To(to), Duration(duration) {}
};

}  // namespace game
