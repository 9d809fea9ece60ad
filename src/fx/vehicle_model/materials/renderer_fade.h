#pragma once

#include "framework/event.h"

namespace game {

struct RendererFadeStartedEvent : EcsEvent {};
struct RendererFullEvent : EcsEvent {};  // a fade has reached full visibility

}  // namespace game
