#include "account/sign_in.h"

namespace game {

REGISTER(SignedOutSignal);

}  // namespace game
