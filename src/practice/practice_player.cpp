/*
 * Carries one client of the practice server between lobby and battle. Incoming events and commands
 * go to the desks first, then to the current battle, while `Advance` moves the timeline and after
 * it the battle. A sign-in ties account and player together in both directions, and signing out
 * undoes this in an order that still lets the battle count. `battle` is null in the lobby: the
 * ways into a battle unshare the lobby first, and `ReturnFromBattle` shares a new one with fresh
 * ids.
 */
#include "practice/practice_player.h"

#include "account/login/sign_in.h"
#include "framework/needs/log.h"
#include "model/scenes/scene_request.h"
#include "model/session.h"
#include "model/user/battle_statistics.h"
#include "model/user/user_components.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_stock.h"
#include "services/scene/scene_names.h"

namespace game {

PracticePlayer::PracticePlayer(ServerClient& client, double now) : Client(client) {
  Later.Now = now;
  desks = PracticeDesk::OpenAll(*this);
  client.OnEvent = [this](EcsEvent& event, const std::vector<EntityPointer>& targets) {
    for (const auto& desk : desks) {
      // Checked anew for each desk, so if one desk signs the player in, the desks after it already
      // hear the same event.
      if (IsSignedIn() || desk->AnswersStrangers()) desk->OnEvent(event, targets);
    }
    if (battle) battle->OnEvent(Client, event, targets);
  };
  client.OnCommand = [this](INetCommand& command) {
    for (const auto& desk : desks) {
      if (IsSignedIn() || desk->AnswersStrangers()) desk->OnCommand(command);
    }
    if (battle) battle->OnCommand(Client, command);
  };
  client.Allows = [this](INetCommand& command) { return !battle || battle->Allows(Client, command); };
  client.SendTime(static_cast<std::int64_t>(now * 1000));
  Guard([&] {
    for (const auto& desk : desks) desk->Greet();
    ShareLobby();
  });
}

PracticePlayer::~PracticePlayer() { Release(); }

void PracticePlayer::Guard(const std::function<void()>& action) const {
  try {
    action();
  } catch (const std::exception& error) {
    Log::LoggerOf<GameServer>().Warn(FormatText("Player disconnected after an exception: {0}", DescribeError(error)));
    Client.Close();
  }
}

/// Returns the next thousand ids, for a battle or a lobby. Players who meet in a battle share its ids.
static EntityId TakeIds() {
  static PerRun<EntityId> next = 1000;
  // At 7000000 the block up to 7000999 is skipped, and the caller gets 7001000.
  if (*next % 7'000'000 == 0) *next += 1000;  // a room has these ids
  return std::exchange(*next, *next + 1000);
}

void PracticePlayer::Release() {
  // Another client may have taken the account since, and its pointer must stay.
  if (Account && Account->User == this) Account->User = nullptr;
}

void PracticePlayer::SignIn(const std::string& login, bool isNew) {
  if (IsSignedIn()) return;
  Account = PracticeAccount::Of(login);
  // The pointer is cleared first, so the `Release` in the other player's `SignOut` finds nothing
  // to undo.
  if (PracticePlayer* other = std::exchange(Account->User, nullptr)) {
    other->Client.Send(std::make_shared<SessionTakenEvent>(), {&other->Session()});
    other->SignOut();
  }
  Account->User = this;
  IsNew = isNew;
  // Signing out clears the timeline, perhaps with the call that resets this flag. Left set, it
  // would make `NoteStockChange` return early for good.
  isStockNoted = false;
  for (const auto& desk : desks) desk->ShareAccount();
  Later.Every(1, [this] {
    for (const auto& desk : desks) desk->OnSecond();
  });
  AwaitMidnight();
  for (const auto& desk : desks) desk->OnAccountShared();
  Client.Send(std::make_shared<LobbyReadyEvent>(), {&User()});
}

// The battle ends while the user's entities are still shared, because `ReturnFromBattle` counts a
// defeat only for a signed-in player. Desks are guarded one by one, so that a failing desk does
// not keep the others from closing.
void PracticePlayer::SignOut() {
  Release();
  for (const auto& desk : desks) Guard([&] { desk->OnSignOut(); });
  if (battle) Guard([&] { battle->Quit(Client), ReturnFromBattle(); });
  Later.Clear();
  for (; !shared.empty(); shared.pop_back()) Client.Unshare(shared.back());
}

void PracticePlayer::AwaitMidnight() {
  Later.After(Later.UntilDay(Later.Today() + 1), [this] {
    for (const auto& desk : desks) desk->OnNewDay();
    AwaitMidnight();
  });
}

void PracticePlayer::NoteStockChange() {
  if (std::exchange(isStockNoted, true)) return;
  Later.After(0, [this] {
    // Reset before the desks hear, so that a change they make now gets a call of its own.
    isStockNoted = false;
    for (const auto& desk : desks) desk->OnStockChanged();
  });
}

int PracticePlayer::Level() const { return User().GetComponentOf<LevelComponent>().Level; }

// Tests both balances before it touches either. With 100 coins and 5 gems, a change of -50 and -10
// fails at the gems, and the coins stay 100.
bool PracticePlayer::ChangeBalance(const PracticeMoney& change) {
  ServerEntity& user = User();
  if (user.GetComponentOf<PrimaryBalanceComponent>().Amount + change.Coins < 0 ||
      user.GetComponentOf<SecondaryBalanceComponent>().Amount + change.Gems < 0)
    return false;
  Client.Change<PrimaryBalanceComponent>(user, [&](auto& balance) { balance.Amount += change.Coins; });
  Client.Change<SecondaryBalanceComponent>(user, [&](auto& balance) { balance.Amount += change.Gems; });
  Client.Send(std::make_shared<BalanceChangedEvent>(), {&user});
  return true;
}

ServerEntity& PracticePlayer::Share(EntityId id, std::string text, std::vector<ComponentPointer> components) {
  Client.Unshare(id);
  shared.push_back(id);
  return Client.Share(id, std::move(components), std::move(text));
}

void PracticePlayer::Advance(double seconds) {
  Later.AdvanceTo(seconds);
  if (!battle) return;
  battle->Advance(seconds);
  if (battle->OutcomeFor(Client)) ReturnFromBattle();
}

// Needs a battle that already has an outcome for this client: `Advance` tests for it, and
// `SignOut` calls `Quit` before.
void PracticePlayer::ReturnFromBattle() {
  const PracticeOutcome outcome = *battle->OutcomeFor(Client);
  std::exchange(battle, nullptr)->Leave(Client);
  lobby = TakeIds();
  ShareLobby();
  if (!IsSignedIn()) return;
  if (outcome.IsDefeat) {
    Client.Change<NamedStatisticsComponent>(User(), [](auto& statistics) {
      ++statistics.Values["battles"];
      ++statistics.Values[std::string(NamedStatisticsComponent::Defeats)];
    });
    for (const auto& desk : desks) desk->OnDefeat();
  }
  if (outcome.IsLeft) return;
  for (const auto& desk : desks) desk->OnBattleFought(outcome.Result);
}

void PracticePlayer::ShareLobby() {
  auto menu = std::make_shared<SceneRequestComponent>();
  menu->ScenePath = SceneNames[2];
  Client.Share(lobby, {std::make_shared<LobbyComponent>(), menu}, "lobby");
}

std::shared_ptr<PracticeBattle> PracticePlayer::FindBattle(const PracticeRules& rules) const {
  for (const auto& account : PracticeAccount::All()) {
    const PracticePlayer* other = account->User;
    if (other && other->battle && other->battle->HasPlaceFor(rules)) return other->battle;
  }
  return nullptr;
}

PracticeGuest PracticePlayer::AsGuest(const PracticeRules& rules) const {
  return {Client, Account->IdForOthers(), PracticeStock::Of(*this).Vehicle(rules.CountsModules)};
}

void PracticePlayer::Rematch() {
  // A copy, so that `lastRules` keeps its round if `EnterBattle` returns early. Otherwise each
  // rematch adds one: 1, 2, 3.
  PracticeRules rules = lastRules;
  ++rules.Round;
  EnterBattle(rules);
}

void PracticePlayer::EnterBattle(const PracticeRules& rules) {
  if (battle) return;
  const PracticeGuest guest = AsGuest(rules);  // before `battle` changes, because it can throw
  lastRules = rules;
  Client.Unshare(lobby);
  battle = FindBattle(rules);
  if (battle) return battle->Enter(guest, rules);
  battle = std::make_shared<PracticeBattle>(guest, Later.Now, TakeIds(), battles++, rules);
}

bool PracticePlayer::Follow(const PracticePlayer& other) {
  if (battle || !other.battle || !other.battle->HasPlaceFor(other.lastRules)) return false;
  lastRules = other.lastRules;
  // A later `Rematch` of this player then asks for round 2.
  lastRules.Round = 1;
  const PracticeGuest guest = AsGuest(lastRules);
  Client.Unshare(lobby);
  battle = other.battle;
  battle->Enter(guest, lastRules, &other.Client);
  return true;
}

bool PracticePlayer::CanBeWatched() const { return battle && battle->CanBeWatched(); }

// Leaves `lastRules` alone, so a `Rematch` after watching still repeats the rules of the player's
// own last battle.
bool PracticePlayer::Watch(const PracticePlayer& other) {
  if (battle || !other.CanBeWatched()) return false;
  const PracticeGuest guest = AsGuest({});
  Client.Unshare(lobby);
  battle = other.battle;
  battle->Watch(guest, other.Client);
  return true;
}

}  // namespace game
