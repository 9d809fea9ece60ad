#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// To a view: its parent is to be drawn above its siblings.
struct BringToFrontEvent : EcsEvent {};
class FrontView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
