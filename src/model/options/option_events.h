#pragma once

#include "framework/event.h"

namespace game {

/// To the entity of the options: the player has changed one of its components.
template <class T>
struct OptionComponentChangedEvent : EcsEvent {
  explicit OptionComponentChangedEvent(T& component) : Component(&component) {}
  T* Component;
};

/// A choice of the graphics page was stored.
struct OptionChangedEvent : EcsEvent {};

/// The quality level or the language was changed.
struct MajorSettingChangedEvent : EcsEvent {};

}  // namespace game
