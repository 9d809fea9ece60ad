/*
 * Small types that mostly carry data: a sort key, an optional reference, events with positions, a
 * pair of layer masks, blend settings and two errors. Most behaviour is limited to comparing,
 * setting and turning values into text.
 */
#pragma once

#include "framework/event.h"
#include "services/math/game_layers.h"

namespace game {

/// What lists of displays are sorted by.
struct SortKeyed {
  int Key = 0;
  // Compares instead of subtracting, which could overflow for keys far apart. The last comparison
  // converts to 1 or 0, so the result is -1, 0 or 1.
  int CompareTo(const SortKeyed& other) const { return Key < other.Key ? -1 : Key > other.Key; }
};

// Tells "not set" from "set to nothing": after Set with an empty reference, HasValue is true
// although Value is empty.
template <class T>
struct OptionalRef {
  bool HasValue = false;  // also of none
  Ref<T> Value;
  // Replaces both members together, so the flag and the reference cannot get out of step.
  void Set(Ref<T> value) { *this = {true, std::move(value)}; }
  void Clear() { *this = {}; }
};

struct PositionEvent : EcsEvent {
  Vector3 Position;
  FIELDS(EcsEvent, Position)
  PositionEvent() = default;
  // Explicit, so that a plain vector does not turn into an event unnoticed.
  explicit PositionEvent(const Vector3& position) : Position(position) {}
  std::string ToText() const { return FormatText("at {0}", Position); }
};

struct TwoPositionEvent : EcsEvent {
  Vector3 First, Second;
  FIELDS(EcsEvent, First, Second)
  TwoPositionEvent() = default;
  TwoPositionEvent(const Vector3& first, const Vector3& second) : First(first), Second(second) {}
  std::string ToText() const { return FormatText("from {0} to {1}", First, Second); }
};

struct LayerMaskPair {
  // Both masks start as the first entry of the table.
  int First = GameLayerMasks[0], Second = GameLayerMasks[0];
  RECORD(First, Second)
};

class BlendSettings : public Behaviour {
 public:
  float Start = 0, End = 0, Offset = 0, Weight = 0.5f;
  FIELDS(Behaviour, Start, End, Offset, Weight)
};

/// An object has no parent although it needs one.
struct FormattedException : Error {
  // The text is made at once, so the error does not hold on to the object.
  template <class T>
  explicit FormattedException(const T& object) : Error(FormatText("{0} has no parent", object)) {}
};
struct SecondFormattedException : Error {
  template <class T>
  explicit SecondFormattedException(const T& object) : Error(FormatText("{0} cannot be used here", object)) {}
};

}  // namespace game
