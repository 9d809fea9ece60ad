// Tests how the practice server treats one player, without running the game.

#include "practice/practice_player.h"

#include <gmock/gmock.h>

#include "account/login/credential_codec.h"
#include "account/login/sign_in.h"
#include "account/login/steam_session.h"
#include "menus/account/account_page.h"
#include "menus/account/name_change.h"
#include "menus/rewards/progress_badge.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_details.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/store_cards.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/user_components.h"
#include "net/clock/server_clock.h"
#include "net/connection/net_socket.h"
#include "platform/machine/application.h"
#include "platform/runtime/runtime.h"
#include "practice/practice_items.h"
#include "practice/practice_players.h"
#include "practice/practice_sign_in.h"
#include "practice/practice_stock.h"

namespace game {
namespace {

constexpr double Day = 24 * 3600;

// Takes the place of the real clock service and keeps an offset of zero whatever it is told, so
// the times in these tests depend on Advance alone.
struct StandingClock : IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

// Connects a real socket to a server in the same thread and builds a player directly on the
// accepted connection. Tests send events as the game would and read the resulting components, and
// they move time by hand.
class PracticePlayerTest : public testing::Test {
 protected:
  PracticePlayerTest() {
    ServiceRegistry::Instance().Register<IServerClock>(std::make_shared<StandingClock>());
    server.OnConnect = [this](ServerClient& client) { player = std::make_unique<PracticePlayer>(client, 0); };
    line.Connect("127.0.0.1", server.Port(), [] {});
    // Nothing runs in the background, so both ends must be polled in turn until the connection
    // creates the player. With 2000 passes of a millisecond each, it gives up after about two
    // seconds.
    for (int i = 0; i < 2000 && !player; ++i) {
      line.Poll();
      server.Poll();
      usleep(1000);
    }
    EXPECT_TRUE(player);
  }

  // Takes the event by reference, so callers need a named variable and not a temporary.
  void Say(EcsEvent& event, std::vector<EntityPointer> targets = {}) { player->Client.OnEvent(event, targets); }
  /// Signs in with the password of all accounts that have no password of their own.
  std::string SignIn(const std::string& login) {
    // Signing out first means that a refused sign-in leaves "(nobody)" and not the name of the
    // previous user.
    player->SignOut();
    SavedLoginEvent saved;
    saved.Login = login;
    const auto& session = player->Session();
    // The password hash is mixed with the storage key of the session and the result is encrypted
    // with the server key. Both keys are read after the sign-out, from the session that the new
    // sign-in uses.
    const Bytes secret =
        CredentialCodec::Xor(CredentialCodec::HashBytes("practice"), session.GetComponentOf<StorageKeyComponent>().Key);
    saved.SavedSecretCipher =
        CredentialCodec::EncryptWithKey(session.GetComponentOf<ServerKeyComponent>().Text, secret);
    Say(saved);
    return Name();
  }
  std::string SignInByClient(const std::string& id, const std::string& name) {
    player->SignOut();
    SteamLoginEvent login;
    login.SteamId = id;
    login.PersonaName = name;
    Say(login);
    return Name();
  }
  std::string Name() const { return player->IsSignedIn() ? player->Account->Name : "(nobody)"; }

  // Reads a component from the server's own entities, by default from the user. The component must
  // exist, so a test for a missing one asks HasComponentOf instead.
  template <class T>
  const T& The(EntityId entity = PracticePlayer::UserId) const {
    return player->Client.Get(entity).GetComponentOf<T>();
  }

  Runtime runtime;
  GameServer server;
  TcpSocket line;
  // Declared last so that it is destroyed first, while the server and the connection it works with
  // still exist.
  std::unique_ptr<PracticePlayer> player;
};

TEST_F(PracticePlayerTest, DesktopClientOnlyOpensItsOwnAccounts) {
  EXPECT_EQ(SignIn("Fox"), "Fox");
  // The name belongs to an account opened with a password, so this client gets the name "guest".
  // An unused name is granted, and a missing id is refused altogether.
  EXPECT_EQ(SignInByClient("7", "Fox"), "guest");
  EXPECT_EQ(SignInByClient("8", "Owl"), "Owl");
  EXPECT_EQ(SignInByClient("7", "Owl"), "guest") << "a client cannot enter another account by changing its name";
  EXPECT_EQ(SignInByClient("", "Elk"), "(nobody)");
}

TEST_F(PracticePlayerTest, ServerRefusesBadNamesAndTooManyAccounts) {
  // A name with a space, one of 1,048,576 letters and an empty one. None of them may leave an
  // account behind.
  for (const std::string& name : {std::string("two words"), std::string(1 << 20, 'a'), std::string()})
    EXPECT_EQ(SignIn(name), "(nobody)");
  EXPECT_TRUE(PracticeAccount::All().empty());
  // Fills the server to its limit. After that a new name is refused, while an existing account
  // such as fox7 still gets in.
  for (int i = 0; i < PracticeAccount::MaxCount; ++i) PracticeAccount::Of(FormatText("fox{0}", i));
  EXPECT_EQ(SignIn("Owl"), "(nobody)");
  EXPECT_EQ(SignIn("fox7"), "fox7");
  EXPECT_EQ(SignIn("player"), "player") << "the default account can always sign in";
}

TEST_F(PracticePlayerTest, NameChangeLockCountsDownAtMidnight) {
  SignIn("Fox");
  OfferPurchaseEvent purchase;
  purchase.Item = "Owl";
  Say(purchase);
  EXPECT_EQ(The<NameChangeLockComponent>().Until, "7 days");
  // Advance takes the time since the start, not a step. Two seconds past the first midnight one
  // day is gone, and past the seventh the lock is removed.
  player->Advance(Day + 2);
  EXPECT_EQ(The<NameChangeLockComponent>().Until, "6 days");
  player->Advance(7 * Day + 2);
  EXPECT_FALSE(player->User().HasComponentOf<NameChangeLockComponent>());
}

TEST_F(PracticePlayerTest, DailyOffersAreRenewedAtMidnight) {
  constexpr EntityId offer = 412;
  // Starts at noon, so the first offers must end at 86,400 seconds, half a day later, and not a
  // full day after they were made.
  player->Advance(Day / 2);
  SignIn("Fox");
  for (const double midnight : {Day, 2 * Day}) {
    for (EntityId id : {offer, PracticeStock::Collection}) EXPECT_NEAR(The<OfferEndTime>(id).End.Seconds, midnight, 2);
    EXPECT_NEAR(The<ItemSaleComponent>(PracticeStock::Forest).End.Seconds, midnight, 2);
    player->Advance(midnight + 5);
  }
}

TEST_F(PracticePlayerTest, ItemIsNotSoldForTooLittleMoney) {
  SignIn("Fox");
  const PracticeItem& item = PracticeItem::Get(PracticeStock::MediumHull);
  // ChangeBalance adds a difference, so this leaves one coin less than the price. With a price of
  // 1000 and 5000 coins, the change would be -4001. One more coin then makes the purchase possible
  // and leaves exactly 0.
  player->ChangeBalance({.Coins = item.Price - 1 - The<PrimaryBalanceComponent>().Amount});
  PurchaseItemEvent purchase;
  purchase.Quantity = 1;
  const auto buy = [&] {
    Say(purchase, {player->User().Share(), player->Client.Get(item.Id).Share()});
    return PracticeStock::Of(*player).Owned(item.Id) != nullptr;
  };
  EXPECT_FALSE(buy());
  EXPECT_EQ(The<PrimaryBalanceComponent>().Amount, item.Price - 1);
  player->ChangeBalance({.Coins = 1});
  EXPECT_TRUE(buy());
  EXPECT_EQ(The<PrimaryBalanceComponent>().Amount, 0);
}

TEST_F(PracticePlayerTest, GameCannotChangeThePriceOfASpecial) {
  SignIn("Fox");
  ServerEntity& crate = player->Client.Get(PracticeStock::Crate);
  // The price must come from the server's item table, so this zero may not make the crate cheaper.
  crate.GetComponentOf<SlotPairAComponent>().CountA = 0;  // as after a changed component from the game
  const std::int64_t coins = The<PrimaryBalanceComponent>().Amount;
  PurchaseItemEvent purchase;
  purchase.Quantity = 1;
  Say(purchase, {player->User().Share(), crate.Share()});
  EXPECT_EQ(The<PrimaryBalanceComponent>().Amount, coins - PracticeItem::Get(PracticeStock::Crate).Price);
}

TEST_F(PracticePlayerTest, FreeCrateIsGivenOnce) {
  SignIn("Fox");
  const auto crates = [this] { return The<OwnedQuantityComponent>(PracticeStock::OwnedCrate).Quantity; };
  const auto before = crates();
  ShownItemAttachEvent question;
  ShownItemNotifyEvent wish;
  // The second visit follows a new sign-in to the same account, so the mark of the taken gift must
  // be kept with the account.
  for (int visit = 0; visit < 2; ++visit) {
    Say(question);
    Say(wish);
    EXPECT_EQ(crates(), before + 1);
    EXPECT_TRUE(player->Client.Find(PracticeStock::GiftTaken));
    SignIn("Fox");
  }
}

TEST_F(PracticePlayerTest, KeyThatEqualsAnEnglishWordIsNotTranslated) {
  // The language has to be known before the sign-in, when the item texts are made.
  player->Session().AddComponent(Make<LanguageTagComponent>([](auto& game) { game.Language = "de"; }));
  SignIn("Fox");
  EXPECT_EQ(The<ItemTextComponent>(PracticeStock::Crate).Name, "Kiste");
  player->Share(999, "picture", {Make<IconKeyComponent>([](auto& icon) { icon.Key = "Crate"; })});
  EXPECT_EQ(The<IconKeyComponent>(999).Key, "Crate");
}

TEST_F(PracticePlayerTest, OtherPlayersStartANewBattleEveryTenMinutes) {
  SignIn("Fox");
  constexpr EntityId fighting = PracticePlayer::FirstOther + 2;
  PracticeOthers::Of(*player).Share(fighting);
  // Start times are rounded down to a multiple of 600 seconds: 1 gives 0, 601 gives 600 and 1250
  // gives 1200.
  for (const double now : {1.0, 601.0, 1250.0}) {
    player->Advance(now);
    EXPECT_EQ(The<EntryDurationComponent>(fighting).Start.Seconds, std::floor(now / 600) * 600) << now;
  }
}

}  // namespace
}  // namespace game
