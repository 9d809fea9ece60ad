#pragma once

#include "framework/event.h"

namespace game {

/// To a FrontView: draws the view's parent in front of the parent's siblings.
struct BringToFrontEvent : EcsEvent {};

}  // namespace game
