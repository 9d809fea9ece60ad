/*
 * Registers the event that carries the result of an offer purchase.
 */
#include "model/user/name_purchase.h"

namespace game {

REGISTER(OfferPurchaseResultEvent);

}  // namespace game
