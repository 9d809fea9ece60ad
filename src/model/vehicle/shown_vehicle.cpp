/*
 * Registers the component with an item's preview assets and the icon prefab.
 */
#include "model/vehicle/shown_vehicle.h"

namespace game {

REGISTER(PreviewItemComponent);
REGISTER(ItemIconPrefab);

}  // namespace game
