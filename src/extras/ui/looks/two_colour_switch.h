#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Selects one of two colours as `Current`. The entity receives a TwoColourChangedEvent after each selection.
class TwoColourSwitch : public Behaviour, public IComponent {
 public:
  /// Red, green and blue from 0 to 255, alpha from 0 to 1.
  Vector4 ColourA{255, 0, 0, 1}, ColourB{0, 187, 255, 1}, Current;
  FIELDS(Behaviour, ColourA, ColourB, Current)
};
struct TwoColourStateEvent : EcsEvent, SharedMarker {
  int State = 0;  // 2 selects the second colour, other values the first
  FIELDS(EcsEvent, State)
};
struct TwoColourChangedEvent : EcsEvent {};

}  // namespace game
