#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// To a FrontView: draws the view's parent in front of the parent's siblings.
struct BringToFrontEvent : EcsEvent {};
class FrontView : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
