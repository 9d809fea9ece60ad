#include "account/sign_in.h"
#include "app/practice/practice_desk.h"
#include "app/session.h"

namespace game {
namespace {

/// The session, and the way into the account.
class SignInDesk : public PracticeDesk {
 public:
  explicit SignInDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<SignedOutSignal>([this](auto&, auto&) { Player.SignOut(); });
  }

  void Greet() override {
    Client.Share(PracticePlayer::SessionId, {std::make_shared<SessionComponent>()}, "session");
    Player.Later.After(0, [this] { Player.SignIn("player"); });  // the game has no login yet
  }
};
PRACTICE_DESK(0, SignInDesk);

}  // namespace
}  // namespace game
