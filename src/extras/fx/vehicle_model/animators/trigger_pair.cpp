/*
 * Registers both asset types so that the framework knows them.
 */
#include "extras/fx/vehicle_model/animators/trigger_pair.h"

namespace game {

REGISTER(TriggerPairAsset);
REGISTER(TriggerPairAssetB);

}  // namespace game
