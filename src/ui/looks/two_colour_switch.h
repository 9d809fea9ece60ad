#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Shows one of two colours.
class TwoColourSwitch : public Behaviour, public IComponent {
 public:
  Vector4 ColourA{255, 0, 0, 1}, ColourB{0, 187, 255, 1}, Current;  // red, green, blue up to 255
  FIELDS(Behaviour, ColourA, ColourB, Current)
};
struct TwoColourStateEvent : EcsEvent, SharedMarker {
  int State = 0;  // 2 shows the second colour
  FIELDS(EcsEvent, State)
};
struct TwoColourChangedEvent : EcsEvent {};

}  // namespace game
