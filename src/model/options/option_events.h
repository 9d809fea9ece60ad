#pragma once

#include "framework/event.h"

namespace game {

/// To the entity of the options: the player has changed its component T.
template <class T>
struct OptionComponentChangedEvent : EcsEvent {
  explicit OptionComponentChangedEvent(T& component) : Component(&component) {}
  T* Component;
};

/// An option of the graphics page was stored.
struct OptionChangedEvent : EcsEvent {};

/// The quality level or the language has changed.
struct MajorSettingChangedEvent : EcsEvent {};

}  // namespace game
