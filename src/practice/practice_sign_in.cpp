/*
 * Brings a connection from the login form to an account. Greet shares the session with the
 * server's key and the form's settings; then each kind of login has its own message. A typed
 * password takes two steps, a name that brings a challenge and an answer to it, while a saved
 * login takes one. Both end in Judge, which counts wrong passwords and can demand a sum.
 * Registration and the desktop client sign the player in without Judge.
 */
#include "practice/practice_sign_in.h"

#include <algorithm>
#include <set>

#include "account/login/credential_codec.h"
#include "account/login/login_systems.h"
#include "account/login/name_check.h"
#include "account/login/sign_in.h"
#include "account/login/steam_session.h"
#include "app/autopilot/self_sign_in.h"
#include "model/session.h"
#include "platform/core/base64.h"
#include "practice/practice_desk.h"
#include "practice/practice_web.h"

namespace game {

namespace {

/// The name in the sign-in form: the first of "player", "player2", "player3" ... that no other connected game uses.
struct OfferedLogin {
  std::string Name{PracticeAccess::DefaultLogin};

  OfferedLogin() {
    // If "player" and "player2" are in use, the loop ends with "player3".
    for (int number = 2; IsUsed(Name); ++number) Name = FormatText("{0}{1}", PracticeAccess::DefaultLogin, number);
    All().insert(Name);
  }
  ~OfferedLogin() { All().erase(Name); }
  // A copy would release the name on its destruction while the first object still offers it.
  OfferedLogin(const OfferedLogin&) = delete;

 private:
  static std::set<std::string>& All() {
    static PerRun<std::set<std::string>> all;
    return all;
  }
  static bool IsUsed(const std::string& name) {
    const auto account = PracticeAccount::Find(name);
    // A name is taken if another form offers it or if somebody is signed in to its account. An
    // account that nobody uses at the moment doesn't block its name.
    return All().contains(name) || (account && account->User);
  }
};

/// Shares the session, and signs the player in.
class SignInDesk : public PracticeDesk {
 public:
  explicit SignInDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<LoginNameSubmittedEvent>([this](auto& event, auto&) { Challenge(event.Login); });
    Answer<MarkedLoginSubmittedEvent>([this](auto& event, auto&) {
      const auto account = PracticeAccount::Find(event.Login);
      Challenge(account ? account->Name : "");  // empty for an unknown login, which is refused after the answer
    });
    Answer<ChallengeAnswerEvent>([this](auto& event, auto&) { Judge(claimed, IsRight(event.Answer)); });
    Answer<SavedLoginEvent>([this](auto& event, auto&) { Judge(event.Login, IsRight(event)); });
    Answer<LoginRequestEvent>([this](auto& event, auto&) { Register(event); });
    Answer<SteamLoginEvent>([this](auto& event, auto&) { EnterByClient(event); });
    Answer<NameCheckEvent>(
        [this](auto& event, auto&) { Client.Send(PracticeAccount::Judge(event.Text), {&Player.Session()}); });
    Answer<SignedOutSignal>([this](auto&, auto&) { Player.SignOut(); });
    // The game sends its version when the login screen appears.
    Answer<VersionFileEvent>([this](auto&, auto&) {
      Client.Send(Make<ServerMessageEvent>(
                      [this](auto& greeting) { greeting.Text = Words("Good to see you on the practice ground!"); }),
                  {&Player.Session()});
    });
    // The sum arrives apart from the password, so only the result is noted here; Judge uses it up
    // at the next attempt.
    Answer<ExtraFieldEvent>([this](auto& answer, auto&) { isSumRight = !sum.empty() && Trim(answer.Text) == sum; });
    Answer<ExtraFieldRenewEvent>([this](auto&, auto&) { AskForSum(); });
  }

  // The login messages come from players who haven't signed in yet.
  bool AnswersStrangers() const override { return true; }
  void Greet() override {
    const RsaKey& key = SignInKey::Own();
    Client.Share(PracticePlayer::SessionId,
                 {Make<SessionComponent>(), Make<ServerKeyComponent>([&](auto& server) {
                    server.Text = Base64::Encode(key.Modulus()) + ":" + Base64::Encode(key.Exponent());
                  }),
                  Make<StorageKeyComponent>([](auto& storage) { storage.Key = StorageKey(); }),
                  Make<LoginSettingsComponent>([this](auto& settings) {
                    settings.DefaultLogin = login.Name;
                    settings.RulesUrl = PracticeWeb::AddressOf("rules");
                    settings.PrivacyUrl = PracticeWeb::AddressOf("privacy");
                    settings.RecoveryUrl = PracticeWeb::AddressOf("recovery");
                  })},
                 "session");
  }

 private:
  // Made from a fixed text, so the key is the same after a restart and still fits secrets that
  // were scrambled with it before.
  static Bytes StorageKey() { return CredentialCodec::HashBytes("what a practice server scrambles with"); }

  void Challenge(std::string login) {
    // A new name replaces both the claimed login and the challenge, so an answer to an earlier
    // challenge no longer fits.
    claimed = std::move(login);
    challenge = Base64::Encode(Crypto::RandomBytes(32));
    Client.Send(Make<LoginChallengeEvent>([&](auto& event) { event.Challenge = challenge; }), {&Player.Session()});
  }

  void Register(const LoginRequestEvent& request) {
    if (!request.Confirmed) return Refuse();
    const std::string name = request.QuickRegistration ? GuestName() : request.Login;
    const bool isAccepted = PracticeAccount::IsFree(name) && PracticeAccount::HasRoom() &&
                            TextLength(request.Third) <= PracticeAccount::LongestMail;
    if (!isAccepted) return Refuse();
    // An address that already leads to an account is not stored a second time. The registration
    // goes on without it.
    const bool isMailKnown = PracticeAccount::Find(request.Third) != nullptr;
    const auto account = PracticeAccount::Of(name);
    if (!isMailKnown) account->KnownMail()->Address = request.Third;
    std::vector<Bytes>& passwords = account->Passwords;
    if (const auto hash = SignInKey::Decrypt(Base64::Decode(request.PasswordCipher))) passwords = {*hash};
    if (request.QuickRegistration)  // guests don't know the password that their game has generated
      passwords.push_back(CredentialCodec::HashBytes(PracticeAccess::Password));
    Player.SignIn(name, true);
  }
  static std::string GuestName() {
    std::string name = "guest";
    for (int number = 2; !PracticeAccount::IsFree(name); ++number) name = FormatText("guest{0}", number);
    return name;
  }

  bool IsRight(const std::string& answer) {  // each challenge can be answered once
    // The challenge is emptied before the comparison, so a wrong answer uses it up, too. A second
    // answer without a new challenge finds `asked` empty and fails.
    const std::string asked = std::exchange(challenge, {});
    const auto isProof = [&](const Bytes& hash) { return answer == CredentialCodec::ChallengeAnswer(asked, hash); };
    return !asked.empty() && !claimed.empty() && std::ranges::any_of(PracticeAccount::PasswordsOf(claimed), isProof);
  }

  static bool IsRight(const SavedLoginEvent& saved) {
    const auto secret = SignInKey::Decrypt(saved.SavedSecretCipher);
    const Bytes key = StorageKey();
    if (!secret || secret->size() != key.size()) return false;
    const std::vector<Bytes> passwords = PracticeAccount::PasswordsOf(saved.Login);
    // The secret is a password hash combined with the storage key by XOR, and the same XOR
    // restores it: 5A with 0F gives 55, and 55 with 0F gives 5A again. The size check above
    // ensures that both parts have the same length.
    return std::ranges::find(passwords, CredentialCodec::Xor(*secret, key)) != passwords.end();
  }

  /// Signs in a player of the desktop client. Passwords and tickets are not checked, so such a player can only enter
  /// accounts that the desktop client has created.
  void EnterByClient(const SteamLoginEvent& event) {
    constexpr std::size_t longestId = 20;  // digits
    // An empty id must not reach the search below, where it would equal an owner's id that was
    // never set.
    if (event.SteamId.empty() || event.SteamId.size() > longestId) return Refuse();
    for (const auto& account : PracticeAccount::All()) {
      if (account->KnownOwner()->Id == event.SteamId) return Player.SignIn(account->Name);
    }
    if (!PracticeAccount::HasRoom()) return Refuse();
    const std::string name = PracticeAccount::IsFree(event.PersonaName) ? event.PersonaName : GuestName();
    // The stored id leads the player back to this account next time, even under another persona
    // name.
    PracticeAccount::Of(name)->KnownOwner()->Id = event.SteamId;
    Player.SignIn(name);
  }

  void Judge(const std::string& login, bool isKnown) {
    // Once a sum has been asked, each attempt needs a new right answer, because the exchange
    // clears the flag even if the password is wrong.
    const bool isSumMissing = !sum.empty() && !std::exchange(isSumRight, false);
    const bool canEnter = PracticeAccount::Find(login) || PracticeAccount::CanBegin(login);
    if (!isKnown || isSumMissing || !canEnter) {
      Refuse();
      // The third wrong password brings the first sum. A right password without its sum is refused
      // but not counted.
      if (!isKnown && ++wrongPasswords == PasswordsBeforeSums) AskForSum();  // the game asks for later sums itself
      return;
    }
    sum.clear();
    wrongPasswords = 0;
    Player.SignIn(login);
  }
  void Refuse() { Client.Send(Make<LoginFailedEvent>(), {&Player.Session()}); }

  /// Asks for a small sum, which makes it slow to guess passwords.
  void AskForSum() {
    const int first = Random::Range(2, 10), second = Random::Range(2, 10);
    sum = FormatNumber(first + second);
    // A right answer to the previous question must not count for the new one.
    isSumRight = false;
    Client.Send(Make<ExtraFieldRequestEvent>([&](auto& question) {
                  question.Text = FormatText(Words("How much is {0} + {1}?"), first, second);
                }),
                {&Player.Session()});
  }

  static constexpr int PasswordsBeforeSums = 3;

  std::string claimed, challenge;
  int wrongPasswords = 0;   // since the last sign-in
  std::string sum;          // answer to the last question; empty if none was asked
  bool isSumRight = false;  // true until the next attempt to sign in
  // Lives as long as the desk, so the name stays reserved until then.
  const OfferedLogin login;
};
PRACTICE_DESK(0, SignInDesk);

}  // namespace

const RsaKey& SignInKey::Own() {
  static const RsaKey key = RsaKey::Generate();
  return key;
}

// A failed decryption gives an empty result instead of an exception: a saved login is then
// refused, while Register leaves the account's passwords as they were.
std::optional<Bytes> SignInKey::Decrypt(ByteView cipher) {
  try {
    return Own().Decrypt(cipher, RsaPadding::Pkcs1);
  } catch (const Error&) {
    return std::nullopt;
  }
}

}  // namespace game
