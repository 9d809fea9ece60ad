/*
 * Answers the account page of a signed-in player and keeps what the practice server knows of each
 * account. AccountDesk turns the client's events into replies and changes of the user's entity;
 * its handlers rely on the mail, gift and renamed records, which OnAccountShared must have fetched
 * first. PracticeAccount finds accounts by name and holds their kept things, which lie as JSON
 * text after Restore until Read turns them into objects, and which Things writes out again.
 */
#include "app/practice/practice_account.h"

#include <algorithm>

#include "account/login/form_reply.h"
#include "account/login/name_check.h"
#include "app/practice/accounts_file.h"
#include "app/practice/practice_desk.h"
#include "app/practice/practice_player.h"
#include "app/practice/practice_sign_in.h"
#include "app/practice/practice_words.h"
#include "menus/account/account_page.h"
#include "menus/account/external_link.h"
#include "menus/account/name_change.h"
#include "menus/players/player_search.h"
#include "menus/rewards/level_reward_rows.h"
#include "model/user/user_components.h"
#include "net/server/game_server.h"
#include "platform/core/base64.h"
#include "platform/core/json.h"

namespace game {
namespace {

/// The page of the account. No mail is sent: the code is always the same.
class AccountDesk : public PracticeDesk {
 public:
  explicit AccountDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<InputAcceptedEvent>([this](auto& check, auto&) { Judge(check.Text, IsKnownMail(check.Text)); });
    Answer<OfferIdEvent>([this](auto& check, auto&) { Judge(check.Value, PracticeAccount::IsTaken(check.Value)); });
    Answer<TextSubmittedEvent>([this](auto& mail, auto&) { ChangeMail(mail.Text); });
    Answer<FieldSubmittedEvent>([this](auto& code, auto&) { Confirm(code.Text); });
    Answer<SecretSubmittedEvent>([this](auto& secret, auto&) { ChangePassword(secret.Encoded); });
    Answer<OfferPurchaseEvent>([this](auto& purchase, auto&) { Rename(purchase.Item); });
    Answer<LinkRequestEvent>([this](auto&, auto&) {
      Client.Send(Make<LinkStatusEvent>([](auto& status) { status.Code = NoLinkService; }), {&Player.User()});
    });
    Answer<EntitySelfIdEvent>([this](auto& question, auto&) { CountBattles(question.Id); });
  }

  void OnAccountShared() override {
    mail = Player.Kept<Mail>();
    ShareMail();
    Client.Add(Player.User(), Make<NameChangePriceComponent>([](auto& name) { name.Price = NamePrice; }));
    gift = Player.Kept<FreeNameChangeComponent>([&](auto& first) { first.IsUnused = Player.IsNew; });
    Client.Add(Player.User(), gift);
    renamed = Player.Kept<Renamed>();
    // The waiting time outlives a sign-in, so the lock is worked out afresh here from the day that
    // was kept.
    if (DaysToWait() > 0) LockName();
    Client.Add(Player.User(), Make<ResendDelayComponent>([](auto& delay) { delay.Seconds = 30; }));
    Client.Add(Player.User(), Player.Kept<NamedStatisticsComponent>([&](auto& statistics) {
      // A new player starts without numbers; others get a sample in which the battles add up: 12
      // are 7 victories and 5 defeats.
      if (Player.IsNew) return;
      statistics.Values = {{"battles", 12}, {"victories", 7}, {"defeats", 5}, {"kills", 38}, {"deaths", 24}};
    }));
  }

 private:
  struct Mail {
    std::string Address;
    bool IsConfirmed = false;
    RECORD(Address, IsConfirmed)
  };
  struct Renamed {
    int Until = 0;  // the day from which on he can do it again
    RECORD(Until)
  };
  static constexpr std::string_view Code = "123456";
  static constexpr std::int64_t NamePrice = 100;
  static constexpr int DaysBetweenNames = 7;
  static constexpr std::uint8_t NoLinkService = 6;

  // Any address that begins with "taken" plays the part of one that somebody else uses; all others
  // are free.
  static bool IsKnownMail(std::string_view address) { return address.starts_with("taken"); }

  template <class E>
  void Reply(bool success) {
    Client.Send(Make<E>([&](auto& reply) { reply.Success = success; }), {&Player.User()});
  }

  // Serves both mail addresses and player names. The verdict carries the judged text back, so that
  // an answer can be matched to its question.
  void Judge(const std::string& text, bool isTaken) {
    // Naming the common base for one branch gives both branches of the choice the same type.
    const auto verdict = isTaken ? std::shared_ptr<CheckedNameEvent>(Make<NameTakenEvent>()) : Make<NameFreeEvent>();
    verdict->Text = text;
    Client.Send(verdict, {&Player.User()});
  }

  /// His own profile asks for them.
  void CountBattles(EntityId player) {
    // A question about anybody else gets no answer at all.
    if (player != PracticePlayer::UserId) return;
    const auto battles = Player.User().GetComponentOf<NamedStatisticsComponent>()["battles"];
    Client.Send(Make<BattleCountEvent>([&](auto& count) {
                  count.Id = player, count.Value = static_cast<std::int32_t>(battles);
                }),
                {&Player.User()});
  }

  // Adds without looking for earlier components, so whoever changes the address has to remove
  // those first, as ChangeMail does.
  void ShareMail() {
    if (mail->Address.empty()) return;
    Client.Add(Player.User(), Make<KnownTextComponent>([&](auto& known) { known.Text = mail->Address; }));
    if (mail->IsConfirmed) Client.Add(Player.User(), Make<MailConfirmedMarker>());
  }
  // A refused address leaves the old one and its confirmation in place. An accepted one replaces
  // the whole record, which also sets IsConfirmed back to false, so the new address has to be
  // confirmed again.
  void ChangeMail(const std::string& address) {
    ServerEntity& user = Player.User();
    if (IsKnownMail(address)) return Reply<FormReplyEvent>(false);
    if (user.HasComponentOf<KnownTextComponent>()) Client.Remove<KnownTextComponent>(user);
    if (user.HasComponentOf<MailConfirmedMarker>()) Client.Remove<MailConfirmedMarker>(user);
    *mail = {address};
    ShareMail();
    Reply<FormReplyEvent>(true);
  }

  void Confirm(std::string_view code) {
    ServerEntity& user = Player.User();
    const bool isRight = code == Code && user.HasComponentOf<KnownTextComponent>();
    // The exchange lets the marker be added once only: a right code sent a second time still
    // succeeds but adds nothing. A wrong code never reaches the exchange, so it cannot confirm
    // anything.
    if (isRight && !std::exchange(mail->IsConfirmed, true)) Client.Add(user, Make<MailConfirmedMarker>());
    Reply<FormReplyEvent>(isRight);
  }

  // The new hash replaces the whole list, so earlier passwords stop working. If decryption yields
  // nothing, the list stays as it was and the reply reports failure.
  void ChangePassword(std::string_view cipher) {
    const auto hash = PracticeAccess::Decrypt(Base64::Decode(cipher));
    if (hash) Player.Account->Passwords = {*hash};
    Reply<FormReplyEvent>(hash.has_value());
  }

  int Today() const { return PracticeDay::Of(Player.Later.Now); }
  // Zero or less means that the name may change. After a change on day 100, Until is 107: on day
  // 103 four days remain, on day 107 none. A player who never changed it has Until 0, which lies
  // in the past.
  int DaysToWait() const { return renamed->Until - Today(); }
  void LockName() {
    const int days = DaysToWait();
    // The bare word goes into the field first, because Translate works on the component's texts;
    // the number is put in front of the translated word afterwards.
    const auto lock = Make<NameChangeLockComponent>([=](auto& wait) { wait.Until = days == 1 ? "day" : "days"; });
    PracticeWords::Translate(Client, *lock);
    lock->Until = FormatText("{0} {1}", days, lock->Until);
    Client.Add(Player.User(), lock);
  }
  /// The first new name of a new player is a gift.
  void Rename(const std::string& name) {
    ServerEntity& user = Player.User();
    // Fixed before the sale, which uses up the gift. With a price of 0 the balance check passes
    // even for an empty purse, while a second change with a balance of 60 fails.
    const std::int64_t price = gift->IsUnused ? 0 : NamePrice;
    const bool isSold = !name.empty() && !PracticeAccount::IsTaken(name) && DaysToWait() <= 0 &&
                        user.GetComponentOf<SecondaryBalanceComponent>().Amount >= price;
    if (isSold) {
      Client.Change<SecondaryBalanceComponent>(user, [=](auto& balance) { balance.Amount -= price; });
      Client.Send(Make<BalanceChangedEvent>(), {&user});
      Client.Change<NameTextComponent>(user, [&](auto& shown) { shown.Text = name; });
      Player.Account->Name = name;
      Client.Change<FreeNameChangeComponent>(user, [](auto& first) { first.IsUnused = false; });
      // Has to be set before LockName, which counts the days from it.
      renamed->Until = Today() + DaysBetweenNames;
      LockName();
    }
    Reply<OfferPurchaseResultEvent>(isSold);
  }

  std::shared_ptr<Mail> mail;
  std::shared_ptr<FreeNameChangeComponent> gift;
  std::shared_ptr<Renamed> renamed;
};
PRACTICE_DESK(9, AccountDesk);

// Case makes no difference, so two names that differ only in case are one account. Null if there
// is none.
std::shared_ptr<PracticeAccount> Find(std::string_view name) {
  const auto& accounts = PracticeAccount::All();
  const auto found = std::ranges::find_if(accounts, [=](auto& known) { return EqualsIgnoreCase(known->Name, name); });
  return found == accounts.end() ? nullptr : *found;
}

}  // namespace

std::vector<std::shared_ptr<PracticeAccount>>& PracticeAccount::All() {
  static PerRun<std::vector<std::shared_ptr<PracticeAccount>>> accounts;
  return accounts;
}

std::shared_ptr<PracticeAccount> PracticeAccount::Of(std::string_view name) {
  if (auto known = Find(name)) return known;
  // A copy of the pointer, not a reference into the list, so it stays valid when the list grows.
  const auto account = All().emplace_back(std::make_shared<PracticeAccount>());
  account->Name = name;
  return account;
}

// An unknown name and an account without a password of its own both get the hash of the default
// password, so the result is never empty.
std::vector<Bytes> PracticeAccount::PasswordsOf(std::string_view name) {
  const auto known = Find(name);
  if (known && !known->Passwords.empty()) return known->Passwords;
  return {CredentialCodec::HashBytes(PracticeAccess::Password)};
}

// A player's own current name counts as taken too, so he cannot change merely its case.
bool PracticeAccount::IsTaken(std::string_view name) {
  return Find(name) || EqualsIgnoreCase(name, PracticeAccess::DefaultLogin) ||
         std::ranges::any_of(PracticePlayer::Others, [=](auto& other) { return EqualsIgnoreCase(other.Name, name); });
}

// Things are told apart by name and, unless it is 0, by the entity they belong to: "Mail" alone,
// or "Mail 42" for entity 42. The kind is still unknown after Restore, so the first caller sets
// it; a later one with another type is an error, as the object would be read as something it is
// not.
PracticeAccount::Thing& PracticeAccount::ThingOf(std::string_view name, EntityId of, const FieldKind& kind) {
  const std::string key = of == 0 ? std::string(name) : FormatText("{0} {1}", name, of);
  Thing& thing = all[key];
  if (thing.Kind && thing.Kind->Type != kind.Type)
    throw InvalidOperationError(FormatText("an account keeps two different things called {0}", key));
  thing.Kind = &kind;
  return thing;
}

bool PracticeAccount::Read(Thing& thing, const FieldKind& kind) {
  // Taking the text out first makes this happen once: a second call finds it empty and leaves the
  // object, with its changes, alone. Text that cannot be parsed is not tried again either.
  const std::string text = std::exchange(thing.Text, {});
  if (text.empty()) return true;
  try {
    json::Read(kind, thing.Object.get(), text);
    return true;
  } catch (const FormatError& error) {
    AccountsFile::PutAside(error.what());
    return false;
  }
}

std::map<std::string, std::string> PracticeAccount::Things() const {
  std::map<std::string, std::string> things;
  // Whatever nobody has asked for since Restore has no object yet and goes out as the text it came
  // in, so saving does not lose it.
  for (const auto& [key, thing] : all)
    things[key] = thing.Object ? json::Write(*thing.Kind, thing.Object.get(), false) : thing.Text;
  return things;
}

// Parsing has to wait, since the types are known only once somebody asks for a thing. An object
// that exists already takes precedence over the text in Things, so this belongs before the first
// use.
void PracticeAccount::Restore(const std::map<std::string, std::string>& things) {
  for (const auto& [key, text] : things) all[key].Text = text;
}

}  // namespace game
