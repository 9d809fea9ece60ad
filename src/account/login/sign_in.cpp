/*
 * Registers the types of the sign-in that carry `SharedMarker`. The password hash, the signed-out
 * state and the two signals to the login screen do not carry it and are absent here.
 */
#include "account/login/sign_in.h"

namespace game {

REGISTER(ServerKeyComponent);
REGISTER(StorageKeyComponent);
REGISTER(LoginSettingsComponent);
REGISTER(GuestMarker);
REGISTER(LoginNameSubmittedEvent);
REGISTER(MarkedLoginSubmittedEvent);
REGISTER(ChallengeAnswerEvent);
REGISTER(LoginRequestEvent);
REGISTER(ExtraFieldEvent);
REGISTER(SavedLoginEvent);
REGISTER(SignedOutSignal);
REGISTER(LoginChallengeEvent);
REGISTER(LoginFailedEvent);
REGISTER(SessionTakenEvent);
REGISTER(ServerStoppedEvent);
REGISTER(ServerMessageEvent);

}  // namespace game
