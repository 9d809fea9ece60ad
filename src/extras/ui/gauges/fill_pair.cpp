/*
 * Empties both images by setting their fill amounts to 0.
 */
#include "extras/ui/gauges/fill_pair.h"

#include "platform/ui/image.h"

namespace game {

void FillPair::Reset() {
  First->SetFillAmount(0);
  Second->SetFillAmount(0);
}

}  // namespace game
