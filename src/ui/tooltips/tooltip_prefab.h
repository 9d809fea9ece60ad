#pragma once

#include "ui/tooltips/tooltip.h"

namespace game {

/// Makes the object the tooltip that the whole menu shares. The object must cover its canvas.
Ref<TooltipPresenter> BuildTooltip(GameObject& object);

}  // namespace game
