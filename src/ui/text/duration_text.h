#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

/// How a countdown words its time: "12 min. 34 s".
struct DurationText : PlainComponent, SharedMarker {
  std::string Suffix = " s", MinuteUnit = " min.";
  FIELDS(PlainComponent, Suffix, MinuteUnit)

  static std::string TwoDigits(int number);
  std::string Format(float seconds) const;
};

// A label that counts down to a moment in the words of its DurationText.

struct CountdownFormat : PlainComponent, SharedMarker {
  std::string Format = "{0}";
  FIELDS(PlainComponent, Format)
};
struct CountdownResult : PlainComponent {
  std::string Text;
  FIELDS(PlainComponent, Text)
};
struct CountdownEnd : PlainComponent, SharedMarker {
  GameTime Start, End;
  FIELDS(PlainComponent, Start, End)
};

}  // namespace game
