/*
 * Keeps the accounts of the practice server and answers a signed-in player's requests about their
 * own account. Accounts stand in one shared list that is searched by name or mail address;
 * sign-ins, renames and mail changes are checked against it. The desk works on objects kept with
 * the account and holds them as shared pointers, so a write to the mail or the rename record
 * changes what is saved. OnAccountShared fetches these pointers and has to run before a request
 * arrives, because the handlers use them without a test. Saved objects come back as JSON text that
 * is parsed at first use.
 */
#include "practice/practice_account.h"

#include <algorithm>

#include "account/chat/chat_message.h"
#include "account/login/form_reply.h"
#include "account/login/name_check.h"
#include "account/login/sign_in.h"
#include "app/autopilot/self_sign_in.h"
#include "menus/account/account_page.h"
#include "menus/account/external_link.h"
#include "menus/account/name_change.h"
#include "menus/players/player_search.h"
#include "model/user/battle_statistics.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "platform/core/base64.h"
#include "platform/core/json.h"
#include "platform/core/pattern.h"
#include "practice/accounts_file.h"
#include "practice/practice_desk.h"
#include "practice/practice_player.h"
#include "practice/practice_sign_in.h"
#include "practice/practice_web.h"

namespace game {
namespace {

// Returns the base type, so that the branches of the conditional expression in Judge, which make
// different events, have one common type.
template <class E>
std::shared_ptr<CheckedNameEvent> Verdict(const std::string& text) {
  return Make<E>([&](auto& verdict) { verdict.Text = text; });
}

/// Answers the requests of the account page. No mails are sent: the confirmation code appears in the chat.
class AccountDesk : public PracticeDesk {
 public:
  explicit AccountDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<InputAcceptedEvent>([this](auto& check, auto&) { TellUser(JudgeMail(check.Text)); });
    Answer<OfferIdEvent>([this](auto& check, auto&) { TellUser(PracticeAccount::Judge(check.Value)); });
    Answer<TextSubmittedEvent>([this](auto& mail, auto&) { ChangeMail(mail.Text); });
    Answer<MailChangeCancelEvent>([this](auto&, auto&) {
      // Without an earlier confirmed address there is nothing to return to, and the pending
      // address stays.
      if (mail->Before.empty()) return;
      // ShareMail only adds components, so the pending address has to go first. `Before` ends up
      // empty, which makes a second cancel do nothing.
      HideMail();
      *mail = {mail->Before, true};
      ShareMail();
    });
    Answer<CodeRequestEvent>([this](auto&, auto&) { TellCode(); });
    Answer<FieldSubmittedEvent>([this](auto& code, auto&) { Confirm(code.Text); });
    Answer<SecretSubmittedEvent>([this](auto& secret, auto&) { ChangePassword(secret.Encoded); });
    Answer<OfferPurchaseEvent>([this](auto& purchase, auto&) { Rename(purchase.Item); });
    Answer<LinkRequestEvent>([this](auto&, auto&) { OfferLink(); });
    Answer<UnlinkRequestEvent>([this](auto&, auto&) {
      linked->IsLinked = false;
      Client.Remove<LinkedNameComponent>(Player.User());
    });
    Answer<EntitySelfIdEvent>([this](auto& question, auto&) { CountBattles(question.Id); });
  }

  void OnAccountShared() override {
    mail = Player.Account->KnownMail();
    ShareMail();
    // More than one valid password marks a guest. ChangePassword leaves exactly one, so the marker
    // does not come back at the next sign-in.
    if (Player.Account->Passwords.size() > 1) Client.Add(Player.User(), Make<GuestMarker>());
    Client.Add(Player.User(), Make<NameChangePriceComponent>([](auto& name) { name.Price = NamePrice; }));
    // Rename reads the flag through `gift` but clears it through the user's component, so both
    // have to remain the same object.
    gift = Player.Kept<FreeNameChangeComponent>([&](auto& first) { first.IsUnused = Player.IsNew; });
    Client.Add(Player.User(), gift);
    linked = Player.Kept<Linked>();
    // A page offered earlier is dropped; FollowLink has nothing to watch until the player asks
    // again.
    link.clear();
    if (linked->IsLinked) ShowLink();
    renamed = Player.Kept<Renamed>();
    // LockName reads `renamed`, so it has to follow the line that fetches it.
    LockName();
    Client.Add(Player.User(), Make<ResendDelayComponent>([](auto& delay) { delay.Seconds = 30; }));
    // A player who is not new starts with figures that agree with each other: 7 victories and 5
    // defeats make 12 battles. CountBattles reads the same component.
    Client.Add(Player.User(), Player.Kept<NamedStatisticsComponent>([&](auto& statistics) {
      if (Player.IsNew) return;
      statistics.Values = {{"battles", 12}, {"victories", 7}, {"defeats", 5}, {"kills", 38}, {"deaths", 24}};
    }));
  }
  void OnSecond() override { FollowLink(); }
  void OnNewDay() override { LockName(); }

 private:
  struct Renamed {
    int Until = 0;  // first day on which the player can change the name again
    RECORD(Until)
  };
  struct Linked {
    bool IsLinked = false;
    RECORD(IsLinked)
  };
  static constexpr std::string_view Code = "123456";
  static constexpr std::int64_t NamePrice = 100;
  static constexpr int DaysBetweenNames = 7;
  static constexpr std::uint8_t LinkExpired = 3, NoLinkService = 6;  // codes of LinkStatusEvent
  static constexpr double SecondsOfLink = 600;                       // until the page no longer links the account

  // The player's own address does not count. Find also matches addresses that wait for
  // confirmation and the confirmed ones they are to replace, so both are reserved for their
  // account.
  bool IsMailOfAnother(std::string_view address) const {
    const auto owner = PracticeAccount::Find(address);
    return owner && owner != Player.Account;
  }

  // The length is tested first, so an address that is too long is rejected without a search
  // through the accounts.
  std::shared_ptr<CheckedNameEvent> JudgeMail(const std::string& address) const {
    if (TextLength(address) > PracticeAccount::LongestMail) return Verdict<NameRejectedEvent>(address);
    if (IsMailOfAnother(address)) return Verdict<NameTakenEvent>(address);
    return Verdict<NameFreeEvent>(address);
  }

  /// Sends the address of a page. The account is linked as soon as the player opens the page.
  void OfferLink() {
    // A new request replaces the previous page and its deadline, and only the new page is watched
    // from then on.
    link = PracticeWeb::NewLink();
    if (link.empty()) return TellLinkStatus(NoLinkService);
    // A page offered at time 1000 is watched until 1600.
    linkEnd = Player.Later.Now + SecondsOfLink;
    TellUser(Make<LinkArrivedEvent>([this](auto& page) { page.Url = link; }));
  }
  // Polls the page from OnSecond. The visit is looked up before the deadline is tested, so a visit
  // found at the moment of expiry still links the account.
  void FollowLink() {
    if (link.empty() || linked->IsLinked) return;
    const bool wasVisited = PracticeWeb::WasVisited(link);
    if (!wasVisited && Player.Later.Now < linkEnd) return;
    // Cleared for both outcomes, so the expiry is told once and the page is not asked about again.
    link.clear();
    if (!wasVisited) return TellLinkStatus(LinkExpired);
    linked->IsLinked = true;
    ShowLink();
  }
  void TellLinkStatus(std::uint8_t code) {
    TellUser(Make<LinkStatusEvent>([=](auto& status) { status.Code = code; }));
  }
  void ShowLink() {
    Client.Add(Player.User(), Make<LinkedNameComponent>([this](auto& other) {
                 other.Name = FormatText("{0}@practice", Player.Account->Name);
               }));
  }

  template <class E>
  void Reply(bool success) {
    TellUser(Make<E>([&](auto& reply) { reply.Success = success; }));
  }

  /// Sends the number of battles to the player's own profile.
  void CountBattles(EntityId player) {
    // A question about another player gets no answer.
    if (player != PracticePlayer::UserId) return;
    const auto battles = Player.User().GetComponentOf<NamedStatisticsComponent>()["battles"];
    TellUser(Make<BattleCountEvent>(
        [&](auto& count) { count.Id = player, count.Value = static_cast<std::int32_t>(battles); }));
  }

  // Adds components but removes none. A caller that replaces the address has to call HideMail
  // first, or the confirmed marker of the old address would stay. An empty address shares nothing,
  // and Confirm relies on that.
  void ShareMail() {
    if (mail->Address.empty()) return;
    Client.Add(Player.User(), Make<KnownTextComponent>([&](auto& known) { known.Text = mail->Address; }));
    if (mail->IsConfirmed) Client.Add(Player.User(), Make<MailConfirmedMarker>());
  }
  void HideMail() { Client.Remove<KnownTextComponent, MailConfirmedMarker>(Player.User()); }
  void ChangeMail(const std::string& address) {
    if (IsMailOfAnother(address) || TextLength(address) > PracticeAccount::LongestMail)
      return Reply<FormReplyEvent>(false);
    // A refused address has returned by now and left the old one untouched. `Before` keeps the
    // last confirmed address over several changes: with A confirmed, a change to B stores A, and a
    // change from the unconfirmed B to C still stores A. A cancel then leads back to A, not to B.
    HideMail();
    *mail = {address, false, mail->IsConfirmed ? mail->Address : mail->Before};
    ShareMail();
    Reply<FormReplyEvent>(true);
    TellCode();
  }
  void TellCode() {
    const std::string text = Words("Your code");
    Client.Send(Make<ChatMessageReceived>([&](auto& message) {
                  message.IsSystem = true;
                  message.Text = FormatText("{0}: {1}", text, Code);
                }),
                {&Client.Get(PracticePlayer::NewsChannel)});
  }

  void Confirm(std::string_view code) {
    ServerEntity& user = Player.User();
    // The component is there once ShareMail has shown an address, so the right code without an
    // address confirms nothing.
    const bool isRight = code == Code && user.HasComponentOf<KnownTextComponent>();
    if (isRight) {
      mail->IsConfirmed = true;
      // An empty `Before` ends the chance to cancel. Find also stops matching the old address, so
      // another account can use it.
      mail->Before.clear();
      Client.Mark<MailConfirmedMarker>(user, true);
    }
    Reply<FormReplyEvent>(isRight);
  }

  // The text is Base64 around an encrypted password hash. If decryption gives no hash, the old
  // passwords stay valid and the reply reports a failure.
  void ChangePassword(std::string_view cipher) {
    const auto hash = SignInKey::Decrypt(Base64::Decode(cipher));
    if (hash) {
      // Replaces the whole list, so the earlier passwords are no longer accepted.
      Player.Account->Passwords = {*hash};
      Client.Remove<GuestMarker>(Player.User());
    }
    Reply<FormReplyEvent>(hash.has_value());
  }

  // Positive while the name is locked. A change on day 50 sets `Until` to 57: 7 days remain on day
  // 50, 1 on day 56 and 0 on day 57, when Rename accepts a name again.
  int DaysToWait() const { return renamed->Until - Today(); }
  /// Shows for how many days the name cannot be changed.
  void LockName() {
    const int days = DaysToWait();
    // Removed first because the text differs from day to day. With no days left, the component
    // then stays away.
    Client.Remove<NameChangeLockComponent>(Player.User());
    Client.Mark<NameChangeLockComponent>(Player.User(), days > 0, [&](auto& wait) {
      wait.Until = FormatText("{0} {1}", days, Words(days == 1 ? "day" : "days"));
    });
  }
  /// Changes the player's name. A new player's first change is free.
  void Rename(const std::string& name) {
    ServerEntity& user = Player.User();
    const std::int64_t price = gift->IsUnused ? 0 : NamePrice;
    // The order matters: ChangeBalance takes the gems, so it comes last and runs only for a free
    // name after the wait is over. IsFree finds the player's own account too, so a change of
    // capitals alone is refused.
    const bool isSold = PracticeAccount::IsFree(name) && DaysToWait() <= 0 && Player.ChangeBalance({.Gems = -price});
    if (isSold) {
      Client.Change<NameTextComponent>(user, [&](auto& shown) { shown.Text = name; });
      // Find compares this field, so from here on the account answers to the new name and no
      // longer to the old one.
      Player.Account->Name = name;
      Client.Change<FreeNameChangeComponent>(user, [](auto& first) { first.IsUnused = false; });
      renamed->Until = Today() + DaysBetweenNames;
      LockName();
    }
    Reply<OfferPurchaseResultEvent>(isSold);
  }

  std::shared_ptr<PracticeAccount::Mail> mail;
  std::shared_ptr<FreeNameChangeComponent> gift;
  std::shared_ptr<Renamed> renamed;
  std::shared_ptr<Linked> linked;
  std::string link;    // address of the page that links the account; empty if the player has not asked for it
  double linkEnd = 0;  // time at which the page expires
};
PRACTICE_DESK(9, AccountDesk);

struct AccountNumber {
  int Value = 0;
  RECORD(Value)
};

// Besides the accounts, the default login and the names of the other players here count as taken.
// Capitals make no difference.
bool IsTaken(std::string_view name) {
  return PracticeAccount::Find(name) || EqualsIgnoreCase(name, PracticeAccess::DefaultLogin) ||
         std::ranges::any_of(PracticePlayer::Others, [=](auto& other) { return EqualsIgnoreCase(other.Name, name); });
}

/// Whether the name follows the rules of the registration form.
bool IsAllowed(std::string_view name) {
  // Groups of letters and digits joined by single separators: `a.b-c` matches, while `a..b`, `.ab`
  // and `ab_` do not. `\z` stands for the very end of the text, so a line break after the name is
  // refused too.
  static const TextPattern form(R"(^[A-Za-z0-9]+([._-][A-Za-z0-9]+)*\z)");
  constexpr int shortest = 3, longest = 20;
  const int length = TextLength(name);
  return length >= shortest && length <= longest && form.IsMatch(name) && !EqualsIgnoreCase(name, "admin");
}

}  // namespace

std::vector<std::shared_ptr<PracticeAccount>>& PracticeAccount::All() {
  static PerRun<std::vector<std::shared_ptr<PracticeAccount>>> accounts;
  return accounts;
}

std::shared_ptr<PracticeAccount> PracticeAccount::Find(std::string_view login) {
  const auto isNamed = [=](auto& known) { return EqualsIgnoreCase(known->Name, login); };
  const auto hasMail = [=](auto& known) {
    // Creates an empty mail object for an account that has none yet, so the comparison needs no
    // test for null.
    const auto mail = known->KnownMail();
    return EqualsIgnoreCase(mail->Address, login) || EqualsIgnoreCase(mail->Before, login);
  };
  auto found = std::ranges::find_if(All(), isNamed);
  // Names go first, and mail is compared only for a login with `@`. Otherwise an empty login would
  // match the empty address of an account without mail.
  if (found == All().end() && TextFind(login, "@") >= 0) found = std::ranges::find_if(All(), hasMail);
  return found == All().end() ? nullptr : *found;
}

// Neither the name nor the number of accounts is checked here. CanBegin is the test to make before
// an unknown name is passed.
std::shared_ptr<PracticeAccount> PracticeAccount::Of(std::string_view name) {
  if (auto known = Find(name)) return known;
  const auto account = All().emplace_back(std::make_shared<PracticeAccount>());
  account->Name = name;
  return account;
}

// Numbers the account at the first call and derives the id from the saved number: 0 gives
// 3'000'000'801 and 2 gives 3'000'002'801.
EntityId PracticeAccount::IdForOthers() {
  constexpr EntityId first = 3'000'000'801, distance = 1000;  // other entities of a player derive their ids from these
  if (!KeptBefore<AccountNumber>()) {
    int next = 0;
    for (const auto& account : All()) {
      // KeptBefore looks without creating; `Kept` would give a number to accounts that are merely
      // visited. With 0 and 3 in use, the next number is 4.
      if (const auto known = account->KeptBefore<AccountNumber>()) next = std::max(next, known->Value + 1);
    }
    Kept<AccountNumber>([=](auto& number) { number.Value = next; }, 0);
  }
  return first + distance * KeptBefore<AccountNumber>()->Value;
}

// The result is not empty: an unknown name gets the same answer as an account without a password
// of its own.
std::vector<Bytes> PracticeAccount::PasswordsOf(std::string_view name) {
  const auto known = Find(name);
  if (known && !known->Passwords.empty()) return known->Passwords;
  return {CredentialCodec::HashBytes(PracticeAccess::Password)};
}

// The default login skips both the rules for names and the limit on accounts, so it can begin even
// when the list is full.
bool PracticeAccount::CanBegin(const std::string& name) {
  return EqualsIgnoreCase(name, PracticeAccess::DefaultLogin) || (IsAllowed(name) && HasRoom());
}

bool PracticeAccount::IsFree(const std::string& name) { return IsAllowed(name) && !IsTaken(name); }

// A name that is both taken and against the rules is reported as taken.
std::shared_ptr<CheckedNameEvent> PracticeAccount::Judge(const std::string& name) {
  return IsFree(name)    ? Verdict<NameFreeEvent>(name)
         : IsTaken(name) ? Verdict<NameTakenEvent>(name)
                         : Verdict<NameRejectedEvent>(name);
}

PracticeAccount::Thing& PracticeAccount::ThingOf(std::string_view name, EntityId of, const FieldKind& kind) {
  // Id 0 uses the bare name as the key. Name `X` with id 7 becomes `X 7`, so one class can have
  // several objects.
  const std::string key = of == 0 ? std::string(name) : FormatText("{0} {1}", name, of);
  Thing& thing = all[key];
  // A restored entry has text but no kind, so the first class that asks for it sets the kind.
  // `Kept` casts the stored pointer without a check of its own, which is why another type has to
  // be stopped here.
  if (thing.Kind && thing.Kind->Type != kind.Type)
    throw InvalidOperationError(FormatText("the account already has an object {0} of another class", key));
  thing.Kind = &kind;
  return thing;
}

bool PracticeAccount::Read(Thing& thing, const FieldKind& kind) {
  // The text is taken out before parsing, so it is read once and later calls do not overwrite
  // changes made to the object.
  const std::string text = std::exchange(thing.Text, {});
  if (text.empty()) return true;
  try {
    json::Read(kind, thing.Object.get(), text);
    return true;
  } catch (const FormatError& error) {
    // The object may be partly filled at this point. On false, `Kept` replaces it with a new one.
    AccountsFile::PutAside(error.what());
    return false;
  }
}

std::map<std::string, std::string> PracticeAccount::Things() const {
  std::map<std::string, std::string> things;
  // An object that was not asked for since Restore is written back as the text it came with, so
  // saving does not lose it.
  for (const auto& [key, thing] : all)
    things[key] = thing.Object ? json::Write(*thing.Kind, thing.Object.get(), false) : thing.Text;
  return things;
}

// Nothing is parsed here, because the class of an object is known only when `Kept` asks for it.
void PracticeAccount::Restore(const std::map<std::string, std::string>& things) {
  for (const auto& [key, text] : things) all[key].Text = text;
}

}  // namespace game
