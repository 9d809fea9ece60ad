#pragma once

#include "framework/event.h"

namespace game {

/// Reports a changed text: to a label that shows the text, or to all systems when the menu's screen has another name.
struct TextChangedEvent : EcsEvent {
  std::string Previous, Current;
  double Elapsed = 0;    // seconds since the last change, rounded to hundredths; 0 for the first change
  bool Animate = false;  // the label turns over to show the text
  FIELDS(EcsEvent, Previous, Current, Elapsed, Animate)
};

/// Sends a TextChangedEvent when the menu's screen has another name.
struct TextChangeTracker {
  static std::string Normalize(std::string_view text);  // changes "RoomList" to "Room List"
  static void Reset();
};

}  // namespace game
