#pragma once

#include "framework/event.h"

namespace game {

/// Another text than before: to a label that shows it, or to everybody the name of the menu's screen.
struct TextChangedEvent : EcsEvent {
  std::string Previous, Current;
  double Elapsed = 0;    // seconds since the last change, in hundredths; 0 for the first
  bool Animate = false;  // the label turns to it
  FIELDS(EcsEvent, Previous, Current, Elapsed, Animate)
};

/// Turns the codes of screen events into readable names, and tells when the name changes.
struct TextChangeTracker {
  static std::string Normalize(std::string_view text);  // "RoomList" as "Room List"
  static void Reset();
};

}  // namespace game
