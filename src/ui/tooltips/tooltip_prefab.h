#pragma once

#include "ui/tooltips/tooltip.h"

namespace game {

/// Makes the object, which covers its canvas, the tooltip that the whole menu shares.
Ref<TooltipPresenter> BuildTooltip(GameObject& object);

}  // namespace game
