#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

/// Formats the time of a countdown, as in "12 min. 34 s".
struct DurationText : PlainComponent, SharedMarker {
  std::string Suffix = " s", MinuteUnit = " min.";
  FIELDS(PlainComponent, Suffix, MinuteUnit)

  static std::string TwoDigits(int number);
  std::string Format(float seconds) const;
};

// Components of a countdown label. The label also needs a DurationText.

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
