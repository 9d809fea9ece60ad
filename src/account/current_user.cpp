#include "account/current_user.h"

namespace game {

REGISTER(CurrentUserComponent);

}  // namespace game
