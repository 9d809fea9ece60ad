#include "account/login/form_reply.h"

namespace game {

REGISTER(FormReplyEvent);

}  // namespace game
