/*
 * Registers the companion types that carry SharedMarker and mends the numbers in
 * CompanionSettings; its bool needs no mending.
 */
#include "model/vehicle/companion.h"

#include "services/math/mend_number.h"

namespace game {

REGISTER(OwnerReferenceComponent);
REGISTER(CompanionSettings);
REGISTER(CompanionTargetComponent);

void CompanionSettings::Mend() {
  MendVector("the place of a companion", Offset, 1000);
  MendNumber("a companion's MaxPullForce", MaxPullForce, 0, 1000000, 0);
  MendNumber("a companion's PullGain", PullGain, 0, 1000000, 0);
}

}  // namespace game
