/*
 * Defines two events that carry world data as plain vectors, one position or an ordered pair, and
 * can describe themselves as text.
 */
#pragma once

#include "framework/event.h"

namespace game {

struct PositionEvent : EcsEvent {
  Vector3 Position;
  FIELDS(EcsEvent, Position)

  PositionEvent() = default;
  explicit PositionEvent(const Vector3& position) : Position(position) {}
  std::string ToText() const;
};

struct TwoPositionEvent : EcsEvent {
  Vector3 First, Second;
  FIELDS(EcsEvent, First, Second)

  TwoPositionEvent() = default;
  // The order matters: ToText prints `first` as the start and `second` as the end.
  TwoPositionEvent(const Vector3& first, const Vector3& second) : First(first), Second(second) {}
  std::string ToText() const;
};

}  // namespace game
