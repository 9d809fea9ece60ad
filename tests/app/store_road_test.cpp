/*
 * Plays through the store and its neighbouring windows in the real game, against a practice server
 * in the same process. SalesDesk is the server's half: its methods share, change or withdraw
 * entities, and it records the card number and the invited players that the game sends. The
 * fixture StoreRoad starts both halves, waits for the home screen and clears the server's own
 * deals away. A test then alternates between desk methods reached through SalesDesk::Latest,
 * clicks on objects found by path, and stretches of running time, because a change shows on the
 * screen only after the game has run on.
 */
#include <gtest/gtest.h>

#include "account/notices/request_events.h"
#include "app/game_run.h"
#include "framework/system.h"
#include "menus/account/user_level_view.h"
#include "menus/items/container_models.h"
#include "menus/items/count_check.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/snap_item_selector.h"
#include "menus/store/banners.h"
#include "menus/store/offers/discount_offer.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_contents.h"
#include "menus/store/offers/offer_notice.h"
#include "menus/store/offers/offer_window.h"
#include "menus/store/offers/store_indicator.h"
#include "menus/store/payment/card_data.h"
#include "menus/store/payment/card_forms.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_carousel.h"
#include "menus/store/store_catalogue.h"
#include "model/items/item_components.h"
#include "model/items/purchase_events.h"
#include "model/user/user_components.h"
#include "net/sharing/commands.h"
#include "platform/ui/input_field.h"
#include "platform/ui/selectable.h"
#include "practice/practice_desk.h"
#include "practice/practice_stock.h"
#include "services/config/config_data.h"
#include "support/expected_errors.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

using test::GameRun;

/// Makes offers that the practice server never makes.
class SalesDesk : public PracticeDesk {
 public:
  // Reprice, Announce, SellForMoney, OfferForAWhile and FillTheOffer all modify this one offer, so
  // their effects add up when a test calls several of them.
  static constexpr EntityId MediumHull = 101, SmallOffer = 410;
  // Set by the constructor, because no test creates the desk itself. The pointer owns nothing and
  // is usable only as long as the machine of the running test exists.
  static inline SalesDesk* Latest = nullptr;
  // Holds ids in the order of arrival. A test compares the whole list, so a repeated or premature
  // invitation is noticed too.
  std::vector<EntityId> Invited;
  // Stays empty until TakeCards has installed its handler and a card payment has arrived.
  std::string Card;  // card number of the last payment

  explicit SalesDesk(PracticePlayer& player) : PracticeDesk(player) {
    Latest = this;
    // Keeps the first id of an invitation; at(0) throws if the list is empty instead of recording
    // a wrong value.
    Answer<InvitePlayersEvent>([this](auto& invitation, auto&) { Invited.push_back(invitation.Ids.at(0)); });
  }

  /// Removes the server's own offers and payment methods that would stand next to those of a test.
  void WithdrawDeals() {
    // The payment methods 400 and 401 remain. The tests choose methods by position and rely on
    // these two standing at 0 and 1, so that methods shared later begin at 2.
    for (EntityId id : {402, 403, 434, 435}) Client.Unshare(id);
    // The offers 412 and 414 stay in the store; they lose only the discount and the main item,
    // which OfferForAWhile later gives to SmallOffer.
    Client.Remove<DiscountFraction>(Client.Get(412));
    Client.Remove<OfferMainItemComponent>(Client.Get(414));
    Client.Remove<OfferQuantity>(Player.User());
  }
  // Changes the amount and keeps the currency. At 20 EUR the offer moves behind the one for 4.99
  // EUR, to the end of the catalogue.
  void Reprice() {
    Client.Change<OfferPrice>(Client.Get(SmallOffer), [](auto& price) { price.Amount = 20; });
  }
  void Announce() { Client.Add(Client.Get(SmallOffer), Make<OfferNoticeComponent>()); }
  // Links both ends: the offer contains one copy of the item, and the item refers back to the
  // offer, so the game can get from either one to the other.
  void SellForMoney(EntityId item) {
    Client.Add(Client.Get(SmallOffer), Make<OfferItemCounts>([=](auto& goods) { goods.Counts.Add(item, 1); }));
    Client.Add(Client.Get(item), Make<OfferReference>([](auto& reference) { reference.Offer = SmallOffer; }));
  }
  /// Adds an end, a card, a discount and a window to an offer, and a payment method outside of the game.
  void OfferForAWhile() {
    ServerEntity& offer = Client.Get(SmallOffer);
    // The end lies 24 * 3600 = 86400 seconds after the server's present time, far beyond the
    // running time of a test.
    const GameTime tomorrow{static_cast<float>(Player.Later.Now + 24 * 3600)};
    Client.Add(offer, Make<OfferEndTime>([&](auto& time) { time.End = tomorrow; }));
    Client.Add(offer, Make<OfferMainItemComponent>([](auto& main) { main.Item = MediumHull, main.Name = "A hull"; }));
    // Half of the price remains. The tests read the result as "0.50 EUR" in one window and "0.5
    // EUR" in another.
    Client.Add(offer, Make<DiscountFraction>([](auto& discount) { discount.Fraction = 0.5f; }));
    Client.Add(offer, Make<DiscountThemeComponent>());
    // Takes position 2 in the list, after 400 and 401. Its payment passes through a waiting
    // window, which gives a test the time to withdraw the offer or to sign out meanwhile.
    Player.Share(430, "payment method", {Make<PaymentMethodInfo>([](auto& method) {
                   method.Provider = "a", method.Kind = "bank", method.Title = "Bank";
                 })});
  }
  // Prepares both ends of an encrypted payment: the game gets the public key through its
  // configuration, and the handler decrypts with the same key pair. Call it before a card form is
  // filled in.
  void TakeCards() {
    Player.Share(431, "payment method", {Make<PaymentMethodInfo>([](auto& method) {
                   method.Provider = method.Kind = PaymentMethodKinds::Card;
                   method.Title = "Card";
                 })});
    using Settings = CardPaymentSettings;
    // Changes the configuration that the game holds in memory, under the path and key that the
    // payment settings name.
    Cast<ConfigData>(*Injected<IConfigProvider>()->GetConfig(Settings::ConfigPath))
        .Map->operator[](std::string(Settings::ConfigKey)) = CardDataEncryptor::PublicKeyText(Key());
    Answer<CardPaymentEvent>(
        [this](auto& payment, auto&) { Card = CardDataEncryptor::Decrypt(Key(), payment.EncryptedCard); });
  }
  // Shares two sets, each in a store group of its own and with an end one day ahead, so that one
  // is left when the window of the other closes.
  void OfferSets() {
    for (EntityId id : {440, 441}) {
      Player.Share(id, "set",
                   {std::make_shared<StoreGroup>(id), Make<OfferSetComponent>(), Make<OfferEndTime>([&](auto& time) {
                      time.End = {static_cast<float>(Player.Later.Now + 24 * 3600)};
                    })});
    }
  }
  /// Fills an offer with everything that it can contain: graded items, several copies of an item, and both currencies.
  void FillTheOffer() {
    ServerEntity& offer = Client.Get(SmallOffer);
    Client.Change<OfferDescription>(offer, [](auto& texts) { texts.Title = "Weekend bundle"; });
    Client.Add(offer, Make<OfferLabels>([](auto& labels) { labels.Label1 = "Only this weekend"; }));
    Client.Add(offer, Make<OfferExtraAmount>([](auto& coins) { coins.Count = 12000; }));
    // Puts both ways of listing goods into one offer: 102 and 104 by id alone, then five crates
    // and one 106 with counts. SellForMoney adds the same counts component to the same offer, so a
    // test uses one method or the other.
    Client.Add(offer, Make<OfferContents>([](auto& goods) { goods.Ids = {102, 104}; }));
    Client.Add(offer, Make<OfferItemCounts>([](auto& goods) { goods.Counts = {{PracticeStock::Crate, 5}, {106, 1}}; }));
    // The grade belongs to the item and not to the offer. 102 gets grade 2 and 104 gets none here,
    // so the window has to show both cases side by side.
    Client.Add(Client.Get(102), Make<GradeMarker>());
    Client.Add(Client.Get(102), Make<GradeComponent>([](auto& grade) { grade.Grade = 2; }));
  }
  // Adds 432 and 433. After OfferForAWhile has shared 430, the phone bill stands at position 3 of
  // the list and the mobile phone at position 4.
  void TakePhones() {
    // The first element names std::tuple so that the type of the list can be deduced; the second
    // is then converted to it.
    for (auto [id, kind, title] : {std::tuple{432, PaymentMethodKinds::FixedPhone, "Phone bill"},
                                   {433, PaymentMethodKinds::InternationalPhone, "Mobile"}})
      Player.Share(
          id, "payment method",
          {Make<PaymentMethodInfo>([&](auto& method) { method.Provider = method.Kind = kind, method.Title = title; })});
  }
  // Shares six specials from 460 for 1000 to 1005 EUR, twelve gem offers from 480 for 20 to 31
  // EUR, and three gifts from 500. Each of the first two blocks has room for 20 ids before it
  // would run into the next one.
  void FillTheStore() {
    for (int i = 0; i < 6; ++i) {
      Player.Share(
          460 + i, "special offer",
          {Make<OfferPrice>([=](auto& price) { price.Currency = "EUR", price.Amount = 1000 + i; }),
           Make<OfferDescription>([](auto& texts) {
             // Assigns the three strings in one statement: std::tie makes a tuple of references,
             // and the literals are converted on assignment.
             std::tie(texts.Icon, texts.Title, texts.Text) =
                 std::tuple("crate", "The great winter collection", "All hulls, weapons and paints of the season");
           }),
           Make<OfferEndTime>([this](auto& time) { time.End = {static_cast<float>(Player.Later.Now + 240 * 3600)}; }),
           Make<OfferBadgeNumber>([](auto& order) { order.Value = 1; }),
           Make<OfferBadges>([](auto& badges) { badges.Percent = 80; }), Make<SpecialOfferMarker>()});
    }
    for (int i = 0; i < 12; ++i) {
      Player.Share(480 + i, "offer",
                   {Make<OfferPrice>([=](auto& price) { price.Currency = "EUR", price.Amount = 20 + i; }),
                    Make<OfferMultipliers>(), Make<OfferAmount>([=](auto& gems) { gems.Count = 5000 + i; }),
                    Make<OfferDescription>([](auto& texts) { texts.Icon = "gem"; })});
    }
    for (int i = 0; i < 3; ++i)
      Player.Share(500 + i, "gift", {Make<GiftCountsComponent>([=](auto& gems) { gems.First = 1000 + i; })});
  }
  // Needs FillTheStore first, which shares the offer 460.
  void SellInBundles() {
    static constexpr EntityId crate = PracticeStock::Crate;
    ServerEntity& offer = Client.Get(460);
    // The marker is taken off while the offer changes and comes back as the last component, so
    // whatever reacts to its arrival finds the bundle and its contents complete.
    Client.Remove<SpecialOfferMarker>(offer);
    Client.Add(offer, Make<BundleComponent>([](auto& bundle) { bundle.Count = 3; }));
    Client.Add(offer,
               Make<OfferItemCounts>([](auto& goods) { goods.Counts = {{MediumHull, 1}, {106, 1}, {crate, 12}}; }));
    Client.Add(offer, Make<SpecialOfferMarker>());
    Client.Add(Client.Get(crate), Make<BundleOfferMarker>());
    Client.Add(Client.Get(crate), Make<BundleOfferComponent>([](auto& packs) { packs.Offers = {{5, 45}, {20, 160}}; }));
  }
  // With a limit of 3 and 2 used, one place is free, but the hull needs two: too little room, yet
  // not none. LeaveNoRoom and LeaveEnoughRoom change the component added here, so this method has
  // to come first.
  void LeaveRoomForOne() {
    Client.Add(Player.User(), Make<CountCapComponent>([](auto& cap) { cap.Limit = 3; }));
    Client.Add(Player.User(), Make<CountUsedComponent>([](auto& used) { used.Used = 2; }));
    Client.Add(Client.Get(MediumHull), Make<RequiredCountComponent>([](auto& required) { required.Count = 2; }));
  }
  // Uses 3 of 3 places, so nothing is free.
  void LeaveNoRoom() {
    Client.Change<CountUsedComponent>(Player.User(), [](auto& used) { used.Used = 3; });
  }
  // Uses 0 of 3 places; the three free ones are enough for the two that the hull needs.
  void LeaveEnoughRoom() {
    Client.Change<CountUsedComponent>(Player.User(), [](auto& used) { used.Used = 0; });
  }
  // The two banners cover opposite cases: a short title with a picture in section 0, and a long
  // title without a picture in section 2.
  void ShowBanners() {
    for (int i = 0; i < 2; ++i)
      Player.Share(450 + i, "banner", {Make<BannerHolder>([=](auto& banner) {
                     banner.Data.Title = i == 0 ? "Double points" : "A longer title that tells of the coming season";
                     banner.Data.PublishedAt = 637000000000000000;
                     banner.Data.Section = 2 * i;
                     if (i == 0) banner.Data.ImageKey = "Pictures/PracticeGround";
                   })});
  }
  void TellNews(bool isUrgent) {
    // Old news is removed first, so that the component arrives anew on a repeated call instead of
    // being added twice.
    if (Player.User().HasComponentOf<StoreNewsComponent>()) Client.Remove<StoreNewsComponent>(Player.User());
    Client.Add(Player.User(), Make<StoreNewsComponent>([=](auto& news) { news.IsUrgent = isUrgent; }));
    // WithdrawDeals has taken this component from the user; it returns here with an end 3 * 3600 =
    // 10800 seconds ahead.
    Client.Add(Player.User(), Make<OfferQuantity>([&](auto& promotion) {
                 promotion.Value = {static_cast<float>(Player.Later.Now + 3 * 3600)};
                 promotion.PriceFactor = 0.8f, promotion.AmountFactor = 1.5f, promotion.Active = true;
               }));
    Client.Add(Player.User(), Make<StoreExtraComponent>([](auto& extra) { extra.Key = "Money"; }));
  }
  void TakeAway(EntityId id) { Client.Unshare(id); }
  void TakeOfferAway() { TakeAway(SmallOffer); }
  void SignOut() { Player.SignOut(); }
  // Points and level change before the event is sent, so a window that opens on the event reads
  // the new values.
  void Promote() {
    Client.Change<PointsComponent>(Player.User(), [](auto& points) { points.Points = 2100; });
    Client.Change<LevelComponent>(Player.User(), [](auto& level) { ++level.Level; });
    Client.Send(Make<LevelChangedEvent>(), {&Player.User()});
  }

 private:
  // The function-local static creates the pair once, on the first call. TakeCards publishes its
  // public half and later decrypts with it; a fresh pair for each call could not open the card.
  static const RsaKey& Key() {
    static const RsaKey key = RsaKey::Generate(1024);
    return key;
  }
};
// Registers the class with the practice server, which creates the desk for its player.
PRACTICE_DESK(91, SalesDesk);

class StoreRoad : public testing::Test {
 protected:
  StoreRoad() {
    // A constructor cannot use the fatal ASSERT macros of GoogleTest, so a failed start is only
    // reported here and the test still runs.
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
    // Comes after the home screen is shown, because the desk and the entities that are withdrawn
    // have to exist by then. The short run afterwards lets the game notice the change.
    SalesDesk::Latest->WithdrawDeals();
    game.Run(0.1f);
  }

  // Clicks a list entry by its position, counted from 0, for lists whose entries share a name. The
  // list first gets half a second to appear. A failed ASSERT leaves only this helper, and the
  // calling test goes on.
  void ClickChild(std::string_view path, int index) {
    game.Run(0.5f);
    ASSERT_TRUE(GameRun::Shown(path)) << path;
    Click(GameRun::Shown(path)->GetTransform()->GetChild(index)->GetGameObject());
    game.Run(0.1f);
  }
  // Reads the balance that the game knows, not the one of the server, so a purchase counts only
  // after its answer has arrived. Needs a signed-in user.
  static std::int64_t Gems() { return CurrentUser::Entity()->GetComponentOf<SecondaryBalanceComponent>().Amount; }

  // Has to be declared before the game, which is built from it and is destroyed first.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(StoreRoad, PlayerBuysAnOfferFromTheCatalogue) {
  game.Click("Bar/Store");
  game.Click("Tabs/Money");
  game.Click("OpenCatalogue");
  // The catalogue is ordered by price, so a position stands for a rank and not for a certain
  // offer.
  ClickChild("Catalogue/Content", 2);
  EXPECT_EQ(GameRun::TextOf("OfferCard/Price"), "4.99 EUR");
  EXPECT_NE(GameRun::TextOf("Promise/Amount").find("650"), std::string::npos);
  ClickChild("Methods/List", 1);
  game.Run(1.2f);
  EXPECT_EQ(GameRun::TextOf("Payment/Status"), "Thank you for your purchase");
  // The offer promises 650 gems, and the player started with 300.
  EXPECT_EQ(Gems(), 950);

  SalesDesk::Latest->Reprice();
  game.Click("Footer/Refresh");
  // The reference is taken before the fade has run, so the same group can be read at its start and
  // again at its end.
  const Ref<CanvasGroup> lists = GameRun::Shown("Catalogue/Content")->GetComponent<CanvasGroup>();
  EXPECT_EQ(lists->Alpha, 0) << "the list fades in again, which makes the refresh visible";
  game.Run(0.3f);
  EXPECT_EQ(lists->Alpha, 1);
  ClickChild("Catalogue/Content", 3);
  EXPECT_EQ(GameRun::TextOf("OfferCard/Price"), "20 EUR") << "this offer is now the most expensive one";
  game.Click("Footer/Close");
  game.Click("Tabs/Exchange");
  EXPECT_FALSE(GameRun::Shown("AllOffers"));
  // Leaving the catalogue must also drop the choice, otherwise the closed window would leave its
  // mark on the offer.
  EXPECT_FALSE(EntityLookup::GetEntityById(SalesDesk::SmallOffer).HasComponentOf<OfferChosenComponent>());
  EXPECT_EQ(GameRun::TextOf("Form/Balance/Text"), "950");
  game.Click("Form/Confirm");
  game.Click("ConfirmSpend/Confirm");
  game.Run(2);
  // The exchange has cost 100 of the 950 gems.
  EXPECT_EQ(GameRun::TextOf("Form/Balance/Text"), "850");
}

// Follows a card number from the form to the server. Finding it in the decrypted text shows that
// the form used the key from the configuration, which TakeCards has put there before the store
// opens.
TEST_F(StoreRoad, CardNumberIsSentEncrypted) {
  SalesDesk::Latest->TakeCards();
  game.Click("Bar/Store");
  game.Click("Tabs/Money");
  game.Click("OpenCatalogue");
  ClickChild("Catalogue/Content", 1);
  ClickChild("Methods/List", 1);
  for (auto [field, text] : {std::pair{"Number", "4111111111111111"},
                             {"Expiry/Month", "12"},
                             {"Expiry/Year", "30"},
                             {"Expiry/Code", "123"},
                             {"Holder", "ANN LEE"}}) {
    ASSERT_TRUE(GameRun::Shown(FormatText("CardForm/{0}", field)));
    // The path names a part of the form, and the input field may lie on a child of it.
    GameRun::Shown(FormatText("CardForm/{0}", field))->GetComponentInChildren<InputField>()->SetText(text);
  }
  game.Click("CardForm/Pay");
  game.Run(0.5f);
  EXPECT_NE(SalesDesk::Latest->Card.find("4111111111111111"), std::string::npos);
  EXPECT_FALSE(GameRun::Shown("CardForm"));
  game.Run(1);
}

TEST_F(StoreRoad, PlayerBuysAnOfferFromItsNotice) {
  SalesDesk::Latest->Announce();
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("OfferNotice/Title"), "An offer for you");
  game.Click("OfferNotice/Buy");
  ClickChild("Methods/Entries", 0);
  game.Run(1.2f);
  // SmallOffer adds 100 gems to the 300 of the start.
  EXPECT_EQ(Gems(), 400);
  // A visit to the store and back gives the notice an opportunity to open again, which it must not
  // take once the offer is bought.
  game.Click("Bar/Store");
  game.Click("Bar/Home");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("OfferNotice"));
}

TEST_F(StoreRoad, ItemForMoneyShowsItsOffer) {
  SalesDesk::Latest->SellForMoney(SalesDesk::MediumHull);
  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  game.Run(0.5f);
  // The first hull is selected at this point and has no offer; only the second view belongs to the
  // hull that is sold for money.
  EXPECT_FALSE(GameRun::Shown("ItemOffer/Details"));
  Click(Object::FindObjectOfType<SnapItemSelector>()->Views.at(1));
  game.Click("ItemOffer/Details/Buy");
  ClickChild("Methods/Entries", 0);
  game.Run(1.2f);
  EXPECT_EQ(Gems(), 400);
  ScreenStateManager::Instance()->ToggleStateMinus5Entry();
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("ItemOffer/Details")) << "the offer would cover the settings";
}

// Holds back the server's answer to a purchase until the player is on another screen. The late
// answer must still charge the gems, but must not change the screen.
TEST_F(StoreRoad, PlayerCanLeaveTheStoreDuringAPurchase) {
  game.Click("Bar/Store");
  game.Click("Left/StoreItemCard (copy)");
  std::vector<SendEventCommand> late;
  ServerClient& server = machine.Server.Player().Client;
  // Copies the events that the game sends and ignores other kinds of commands. The copies are
  // replayed later, when the original command may be gone.
  server.OnCommand = [&](INetCommand& command) {
    if (const auto* event = dynamic_cast<const SendEventCommand*>(&command)) late.push_back(*event);
  };
  // The handler refers to the local vector, so it has to be removed before that vector is
  // destroyed. The guard is declared after the vector and therefore runs first, even if the test
  // returns early.
  ScopeExit forget([&] { server.OnCommand = nullptr; });  // the game sends more while it closes
  // Swaps the server's event handler for one that does nothing and keeps the real one for the
  // replay.
  const auto answer = std::exchange(server.OnEvent, [](auto&, auto&) {});
  game.Click("Confirmation/Secondary");
  game.Run(1);
  game.Click("PlayPanelHolder/PlayPanel");
  game.Run(0.5f);
  EXPECT_EQ(ScreenStateManager::Instance()->State(), ScreenState::BattleModes);
  EXPECT_TRUE(GameRun::Shown("PlayPanelHolder/PlayPanel")->GetComponent<Selectable>()->IsInteractable())
      << "the game only reports that the player has left the store";
  const std::int64_t gems = Gems();
  for (const SendEventCommand& event : late) answer(*event.Event, event.Entities);
  game.Run(2);
  // The price leaves the balance only now, which also shows that the purchase was really held back
  // before.
  EXPECT_LT(Gems(), gems);
  EXPECT_EQ(ScreenStateManager::Instance()->State(), ScreenState::BattleModes);
}

TEST_F(StoreRoad, PlayerPaysForASpecialInItsWindow) {
  game.Click("Activities/Specials");
  game.Click("ForMoney");
  ClickChild("Methods/Entries", 0);
  game.Run(1.5f);
  game.Click("Received/Close");
  game.Run(0.5f);
  // The payment must end the state of a first purchase; below, the window of the special has to be
  // gone as well.
  EXPECT_FALSE(CurrentUser::Entity()->HasComponentOf<FirstPurchaseMarker>());
  EXPECT_TRUE(GameRun::Shown("AskingMessageView (copy)/Mount"));
  EXPECT_FALSE(GameRun::Shown("ForMoney"));
}

TEST_F(StoreRoad, RemovedOfferHasNoCardOnTheHomeScreen) {
  SalesDesk::Latest->OfferForAWhile();
  game.Click("TimedOffer/Card");
  // The offer disappears while its own window is open. The window has to close, and the card that
  // led to it must not come back.
  SalesDesk::Latest->TakeOfferAway();
  game.Run(1);
  EXPECT_TRUE(GameRun::Shown("Home/Play"));
  EXPECT_FALSE(GameRun::Shown("TimedOffer/Card"));
}

TEST_F(StoreRoad, OfferCanEndDuringThePayment) {
  SalesDesk::Latest->OfferForAWhile();
  game.Click("TimedOffer/Card");
  EXPECT_EQ(GameRun::TextOf("Main/OfferContentRow (copy)/Name"), "A hull");
  game.Click("OfferContents/Buy");
  ClickChild("Methods/Entries", 2);
  ASSERT_TRUE(GameRun::Shown("Purchase/Waiting"));
  // From here on, the payment must do without the offer entity: the price, the thanks and the gems
  // are still expected. The change of state below adds a second disturbance.
  SalesDesk::Latest->TakeOfferAway();
  ScreenStateManager::Instance()->ShowMessageState("Searching");
  game.Run(1.5f);
  EXPECT_EQ(GameRun::TextOf("Price/Text"), "0.50 EUR");
  game.Click("Done/Close");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Purchase"));
  // The 100 gems arrive although the offer is gone: 300 + 100.
  EXPECT_EQ(Gems(), 400);
}

// Withdraws the method whose form is open, and then the last one. The game has to fall back from
// the form to a list of one entry, and then show an empty list.
TEST_F(StoreRoad, PaymentMethodCanDisappearDuringThePayment) {
  constexpr EntityId Card = 401;
  SalesDesk::Latest->Announce();
  game.Click("OfferNotice/Buy");
  ClickChild("Methods/Entries", 1);
  ASSERT_TRUE(GameRun::Shown("Card/Number"));
  SalesDesk::Latest->TakeAway(Card);
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Card/Number"));
  ASSERT_EQ(GameRun::Shown("Methods/Entries")->GetTransform()->ChildCount(), 1);
  SalesDesk::Latest->TakeAway(400);
  game.Run(0.1f);
  EXPECT_EQ(GameRun::Shown("Methods/Entries")->GetTransform()->ChildCount(), 0);
}

TEST_F(StoreRoad, SignOutEndsAWaitingPayment) {
  SalesDesk::Latest->OfferForAWhile();
  game.Click("DiscountOffer/Mark");
  EXPECT_EQ(GameRun::TextOf("Discount/Prices/Price"), "0.5 EUR");
  game.Click("Discount/Buy");
  ClickChild("Methods/Entries", 2);
  ASSERT_TRUE(GameRun::Shown("Purchase/Waiting"));
  // The payment by bank is still waiting here. Its window must not survive into the sign-in
  // screen.
  SalesDesk::Latest->SignOut();
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
  EXPECT_FALSE(GameRun::Shown("Purchase"));
}

TEST_F(StoreRoad, StoreButtonClosesTheWindowOfASet) {
  SalesDesk::Latest->OfferSets();
  game.Run(0.5f);
  game.Click("OfferSet/Store");
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Tabs/Money"));
  // A window that closes without giving up the back key would leave the key without effect in the
  // store.
  EXPECT_FALSE(BackOverride::IsTaken());
  game.Click("Tabs/Exchange");
  game.Click("Form/Receive");  // the test ends the game while the field is edited
}

TEST_F(StoreRoad, OffersCloseWhenThePlayerLeavesTheHomeScreen) {
  // Checks that the named control is visible, leaves the home screen, and expects both the window
  // and its hold on the back key to be gone. It ends on the home screen, where the next offer can
  // be shown.
  auto leave = [&](const char* offer) {
    EXPECT_TRUE(GameRun::Shown(offer)) << offer;
    ScreenStateManager::Instance()->OpenStateThreeEntry();  // leaves the home screen, as a link does
    game.Run(0.5f);
    EXPECT_FALSE(GameRun::Shown(offer)) << offer;
    EXPECT_FALSE(BackOverride::IsTaken()) << offer;
    game.Click("Bar/Home");
  };
  SalesDesk::Latest->Announce();
  game.Run(0.5f);
  leave("OfferNotice/Buy");
  // The notice returns with the home screen and has to be dismissed before the discount can be
  // opened.
  game.Click("OfferNotice/Cancel");  // the notice is visible again
  game.Run(0.5f);
  SalesDesk::Latest->OfferForAWhile();
  game.Click("DiscountOffer/Mark");
  leave("Discount/Buy");
}

// Walks through the windows of many offers in one session. The order matters: OfferForAWhile fixes
// the positions of the payment methods, and the three amounts of room are tried on the same hull,
// from too little to enough.
TEST_F(StoreRoad, EveryKindOfOfferIsReadable) {
  SalesDesk::Latest->ShowBanners();
  SalesDesk::Latest->TellNews(true);
  SalesDesk::Latest->OfferForAWhile();
  SalesDesk::Latest->FillTheOffer();
  SalesDesk::Latest->TakePhones();
  game.Click("TimedOffer/Card");
  game.Click("OfferContents/Close");
  game.Click("Bar/Store");
  ClickChild("Content/Strip", 1);  // chooses the heavy hull
  // The player has 300 gems, so the hull costs 900.
  EXPECT_EQ(GameRun::TextOf("SecondaryShortfall/Text"), "Not enough gems: you lack 600.");
  game.Click("SecondaryShortfall/Cancel");
  game.Click("Tabs/Money");
  game.Click("Offers/Offer411");
  game.Run(0.5f);
  // The expected error has to be announced before the payment that causes it.
  test::ExpectErrors(1);  // the refused phone number
  ClickChild("Methods/Entries", 4);
  game.Run(0.3f);
  GameRun::Shown("Mobile/Number")->GetComponent<InputField>()->SetText("491701234567");
  game.Click("Mobile/Pay");
  game.Run(1.5f);
  game.Look("phone-refused");
  game.Click("Mobile/Cancel");
  ClickChild("Methods/Entries", 3);
  game.Run(0.3f);
  game.Click("Phone/Cancel");
  game.Click("Methods/Cancel");
  game.Click("Tabs/Containers");
  game.Click("Offer/Look");
  game.Click("Selected/Back");
  game.Click("Tabs/VariantContainers");
  game.Look("collections");
  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  game.Run(0.5f);
  Click(Object::FindObjectOfType<SnapItemSelector>()->Views.at(1));
  game.Click("ShowOffer");
  // The next three attempts take the same item with one, no and three free places. They lead to a
  // window about little room, a plain message, and success.
  SalesDesk::Latest->LeaveRoomForOne();
  game.Run(0.5f);
  game.Click("ItemOffer/Area/Take");
  game.Click("LittleRoom/Body/Cancel");
  SalesDesk::Latest->LeaveNoRoom();
  game.Run(0.5f);
  game.Click("ItemOffer/Area/Take");
  game.Click("TextPopup (copy)/Close");
  SalesDesk::Latest->LeaveEnoughRoom();
  game.Run(0.5f);
  game.Click("ItemOffer/Area/Take");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("ItemOffer/Area/Take")) << "the player has taken the item";
  game.Click("ItemOffer/Close");
}

TEST_F(StoreRoad, FullStoreHasSeveralReadablePages) {
  SalesDesk::Latest->FillTheStore();
  SalesDesk::Latest->SellInBundles();
  game.Click("Bar/Store");
  // Three clicks, which lead from page 1 to page 4.
  for (int page = 2; page < 5; ++page) game.Click("Carousel/Next");
  game.Run(1);
  game.Click("Carousel/Previous");
  game.Click("Tabs/Money");
  game.Click("OpenCatalogue");
  game.Click("Footer/Close");
  game.Click("Tabs/Containers");
  game.Click("Bundles/Bundle1");
}

TEST_F(StoreRoad, GiftCanBeClaimedOnce) {
  game.Click("Bar/Store");
  const std::int64_t gems = Gems();
  // Searches the banners by title, because the announcement is an entity of its own and not part
  // of a gift.
  const auto isAnnounced = [](std::string_view title) {
    for (const IEntity& banner : IEngine::Select<NodeWith<BannerHolder>>()) {
      if (banner.GetComponentOf<BannerHolder>().Data.Title == title) return true;
    }
    return false;
  };
  EXPECT_TRUE(isAnnounced("Free gems in the store"));
  game.Click("GiftCard (copy)/Action/Claim");
  game.Click("Bar/Home");
  game.Click("Bar/Store");
  game.Run(0.5f);
  // The claimed gift keeps its place beside the other one, so the count stays at 2.
  EXPECT_EQ(GameRun::Shown("Gifts/Cells/Content")->GetTransform()->ChildCount(), 2);
  EXPECT_EQ(GameRun::TextOf("Claimed/Count"), "50");
  EXPECT_EQ(Gems(), gems + 50);
  constexpr EntityId otherGift = 440;
  ClaimOfferEvent claim;
  // Claims the second gift without its button. It is worth 20 gems: 50 + 20 = 70. Only after both
  // claims does the test expect the announcement to be gone.
  EntityLookup::GetEntityById(otherGift).ScheduleEvent(claim);
  game.Run(0.5f);
  EXPECT_EQ(Gems(), gems + 70);
  EXPECT_FALSE(isAnnounced("Free gems in the store"));
}

TEST_F(StoreRoad, NewLevelWindowShowsTheProgress) {
  SalesDesk::Latest->Promote();
  game.Run(1);
  // With 2100 points the player is 100 past the beginning of the level, which therefore lies at
  // 2000.
  EXPECT_EQ(GameRun::TextOf("Gain/Level") + ": " + GameRun::TextOf("Gain/Progress"), "Level 5: 100 / 3,000");
}

TEST_F(StoreRoad, InvitingABeginnerNeedsAConfirmation) {
  const char* firstFriend = "Candidate (copy)/Name";
  for (const char* button : {"Bar/Battle", "Rooms/New", "Value/Create", "SecondSide/Footer/Add", "FindFriend"})
    game.Click(button);
  game.Run(1);
  EXPECT_EQ(GameRun::TextOf(firstFriend), "Anvil");
  game.Click(firstFriend);
  game.Run(0.5f);
  EXPECT_EQ(SalesDesk::Latest->Invited, std::vector<EntityId>{801});

  // An invited player leaves the list, so the same path now finds the next candidate.
  EXPECT_EQ(GameRun::TextOf(firstFriend), "Drifter");
  game.Click(firstFriend);
  // The click has only opened the question; no second invitation may reach the server before it is
  // confirmed.
  EXPECT_EQ(SalesDesk::Latest->Invited.size(), 1u);
  game.Click("Invitation/Invite");
  game.Run(0.5f);
  // The extra parentheses keep the macro from splitting its argument at the comma between the
  // braces.
  EXPECT_EQ(SalesDesk::Latest->Invited, (std::vector<EntityId>{801, 804}));
  EXPECT_EQ(GameRun::TextOf("PlayerPicker/List/Empty"), "Nobody here");

  // The key must close the picker alone and leave the roster beneath it open.
  platform::Tap(platform::KeyCode::Escape);
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Roster") && !GameRun::Shown("PlayerPicker"));
}

}  // namespace
}  // namespace game
