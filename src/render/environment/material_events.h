#pragma once

#include "framework/event.h"

namespace game {

/// An effect of one kind begins: see SceneConstants::EffectKeys.
struct KeyedFlagEvent : EcsEvent {
  bool Flag = false;
  FIELDS(EcsEvent, Flag)
  std::string_view Key;

  explicit KeyedFlagEvent(std::string_view key, bool flag = false) : Flag(flag), Key(key) {}
};
/// It has ended.
struct KeyedFlagEventVariant : KeyedFlagEvent {
  using KeyedFlagEvent::KeyedFlagEvent;
};

/// Asks for the effect float of an object's materials to run from one value to another.
struct MaterialTransitionEvent : EcsEvent {
  float From = 0, To = 0, Duration = 0;  // seconds
  FIELDS(EcsEvent, From, To, Duration)

  MaterialTransitionEvent() = default;
  MaterialTransitionEvent(float from, float to, float duration) : From(from), To(to), Duration(duration) {}
};

}  // namespace game
