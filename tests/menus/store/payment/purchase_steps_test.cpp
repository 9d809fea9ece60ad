#include "account/login/steam_session.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/store_catalogue.h"
#include "menus/store/store_details.h"
#include "menus/store/store_options.h"
#include "menus/store/store_panel.h"
#include "menus/store/store_test.h"
#include "platform/core/base64.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

const RsaKey& PaymentKey() {
  static const RsaKey key = RsaKey::Generate(1024);
  return key;
}

class Payment : public test::StoreTest {
 protected:
  IEntity& CardMethod(std::string key = CardDataEncryptor::PublicKeyText(PaymentKey())) {
    IEntity& method = Method("card", "card");
    Give<CardPaymentKeyComponent>(method, key);
    return method;
  }
  void Open(IEntity& offer) {
    Panel->OpenPurchase(offer);
    World.Run(0.3f);
    TakeSent();
  }
  void FillCard(std::string form) {
    for (auto [input, text] : {std::pair("Number", "2720x000000000000"),
                               {"Month", "07"},
                               {"Year", "31"},
                               {"Code", "123"},
                               {"Holder", "jo \"d\"oe"}}) {
      Enter(form + "/" + input, text);
    }
  }
  CardData SentCard() {
    CardData card;
    FromJson(CardDataEncryptor::Decrypt(PaymentKey(), Last<CardPaymentEvent>().EncryptedCard), card);
    return card;
  }

  Ref<PlainStorePanel> Panel = Add([](GameObject& screen) {
    Ui::OwnEntity(screen);
    return screen.AddComponent<PlainStorePanel>();
  });
};

class PaymentByScreens : public Payment {
 protected:
  void Choose(IEntity& offer) {
    OpenPaymentEvent open;
    World.Engine().ScheduleEvent(open, offer);
    World.Frame();
    TakeSent();
  }
  Ref<PaymentScreens> Screens = Add(&PaymentScreens::Build);
};

}  // namespace

TEST(CardTypes, AreToldByPrefixAndLength) {
  const std::tuple<const char*, std::size_t, CardType> cases[] = {
      {"", 0, CardType::Unknown},      {"3528", 16, CardType::Jcb},        {"3528", 17, CardType::Unknown},
      {"3589", 16, CardType::Jcb},     {"3590", 16, CardType::Unknown},    {"2720", 16, CardType::Mastercard},
      {"2721", 16, CardType::Unknown}, {"55", 16, CardType::Mastercard},   {"56", 12, CardType::Maestro},
      {"56", 20, CardType::Unknown},   {"300", 14, CardType::ClubPremium}, {"639", 16, CardType::Instant},
      {"639", 13, CardType::Maestro}};
  for (const auto& [prefix, length, type] : cases) {
    std::string number = prefix;
    number.resize(length, '0');
    EXPECT_EQ(CardTypeTable::Detect(number), type) << number;
    EXPECT_EQ(CardTypeTable::Detect(" " + number + " "), type);
  }
}

TEST(CardEncryption, UsesANewKeyEachTime) {
  const std::string key = CardDataEncryptor::PublicKeyText(PaymentKey());
  const auto encryptor = CardDataEncryptor::Create(ToLower(key) + "|ignored");
  const std::string first = encryptor.Encrypt("hello"), second = encryptor.Encrypt("hello");
  EXPECT_EQ(CardDataEncryptor::Decrypt(PaymentKey(), first), "hello");
  EXPECT_EQ(Base64::Decode(first.substr(first.rfind('$') + 1)).size(), 12u + 5 + 8);
  EXPECT_NE(first.substr(first.rfind('$')), second.substr(second.rfind('$')));
  for (const char* bad : {"10001", "10001|xyz", "0|ff", "10001|"})
    EXPECT_THROW(CardDataEncryptor::Create(bad), Error) << bad;
}

TEST_F(Payment, PricesAndAmountsRoundToEven) {
  IEntity& offer = Offer(0.125, 5, 1);
  FactorsOf(offer).AmountFactor = 1.5;
  EXPECT_EQ(std::tuple(OfferRules::ShownPrice(offer), OfferRules::ShownTotal(offer), OfferRules::TruncatedTotal(offer)),
            std::tuple(0.12, 9, 8));
  Give<SpecialOfferMarker>(offer);
  Give<DiscountPercent>(offer, 25);
  for (auto [list, shown] : {std::pair(10.0, 8.0), std::pair(14.0, 10.0)}) {
    offer.GetComponentOf<OfferPrice>().Amount = list;
    EXPECT_EQ(std::pair(OfferRules::ShownPrice(offer), OfferRules::ShownTotal(offer)),
              std::pair(shown, std::int64_t(6)));
  }
}

TEST_F(Payment, ACardPaysAndLeavesNoTrace) {
  IEntity &offer = Offer(9.99, 100), &method = CardMethod();
  FactorsOf(offer).PriceFactor = 2;
  Open(offer);
  EXPECT_EQ(TextOf("Methods/Offer"), "100 ◆ for 19.98 EUR");
  ClickChild("Entries", 0);
  EXPECT_EQ(Last<StoreActionEvent>().Action, StoreAction::MethodChosen);
  FillCard("Card");
  EXPECT_EQ(TextOf("Card/Number") + TextOf("Card/Code"), "2720 0000 0000 0000***");
  const char* faults[][3] = {
      {"Code", "12", "123"}, {"Year", "3", "31"}, {"Month", "13", "7"}, {"Month", "", "07"}, {"Holder", "", "jo doe"}};
  for (const auto& [input, wrong, right] : faults) {
    Enter(FormatText("Card/{0}", input), wrong);
    EXPECT_FALSE(CanPress("Card/Pay")) << input;
    Enter(FormatText("Card/{0}", input), right);
    EXPECT_TRUE(CanPress("Card/Pay")) << input;
  }
  TakeSent();
  platform::Click(Shown("Card/Pay"), 0, 2);
  World.Run(0.4f);

  const auto sent = TakeSent();
  ASSERT_EQ(sent.size(), 2u) << "a double click pays once";
  EXPECT_THAT(sent[0].Targets, ElementsAre(offer.Id(), method.Id()));
  EXPECT_THAT(sent[0].Text, Not(HasSubstr("2720000")));
  const CardData card = SentCard();
  EXPECT_EQ(std::tie(card.Number, card.HolderName, card.ExpiryMonth, card.ExpiryYear, card.SecurityCode),
            std::tuple("2720000000000000", "JO DOE", "7", "2031", "123"));
  EXPECT_EQ(Popup->CardPopup->Inputs.Number->Text(), "");
  EXPECT_EQ(Panel->State, StorePanelBase::Requested);

  Back();
  EXPECT_TRUE(Shown("Waiting"));
  Send<PurchaseDoneEvent>(User, "X1");
  EXPECT_EQ(TextOf("Done/Code") + " " + TextOf("Done/Price") + " " + TextOf("Done/Amount"), "X1 19.98 EUR 100 ◆");
  Back();
  EXPECT_FALSE(Shown("Purchase"));
}

TEST_F(Payment, APaymentIsToldToItsEndWithoutItsOfferAndItsPanel) {
  Method("other", "bank");
  test::ExpectErrors(3);
  for (bool succeeds : {true, false}) {
    IEntity& offer = Offer(2, 10);
    Open(offer);
    ClickChild("Entries", 0);
    Panel->GetGameObject()->SetActive(false);
    World.Engine().DeleteEntity(offer);
    World.Run(0.1f);
    EXPECT_TRUE(Shown("Waiting"));
    succeeds ? Send<PurchaseDoneEvent>(User, "X1") : Send<PurchaseFailedEvent>(User, 3);
    EXPECT_EQ(succeeds ? TextOf("Done/Price") + " " + TextOf("Done/Amount") : TextOf("Failed/Offer"),
              succeeds ? "2 EUR 10 ◆" : "10 ◆ for 2 EUR");
    Back();
    EXPECT_FALSE(Shown("Purchase"));
    Panel->GetGameObject()->SetActive(true);
  }

  IEntity& offer = Offer(2, 10);
  Open(offer);
  World.Engine().DeleteEntity(offer);
  World.Run(0.3f);
  EXPECT_FALSE(Shown("Purchase")) << "it can no longer be bought";
  Send<PurchaseFailedEvent>(User, 3);
  Open(Offer(3));
  Send<PurchaseDoneEvent>(User, "X2");
  Send<PurchaseFailedEvent>(User, 3);
  EXPECT_TRUE(Shown("Purchase/Methods")) << "nothing was paid here";
}

TEST_F(Payment, AnOffersOwnPanelSellsItByPhone) {
  Method("any", "phone");
  const auto panel = Add([&](GameObject& screen) {
    Ui::OwnEntity(screen);
    return screen.AddComponent<OfferStorePanel>();
  });
  Raise();
  panel->Offer = Offer(1).Share();
  Give<PhonePrefixesComponent>(User, OrderedMap<std::string, std::string>{{"uk", "44"}});
  Give<UserRegionComponent>(User, "uk");
  Send<StorePanelOpenPurchaseEvent>(*panel->GetComponent<EntityBehaviour>()->Entity);
  ClickChild("Entries", 0);
  Enter("Phone/Number", "123 456789");
  Click("Phone/Pay");
  EXPECT_EQ(Last<FixedPhonePaymentEvent>().Number, "+44123456789");
  Send<PurchaseDoneEvent>(User, "X1");
  EXPECT_EQ(TextOf("Done/Phone"), "+44123456789");
}

TEST_F(Payment, ABadKeyBringsTheMethodsBackOnce) {
  CardMethod("no key");
  Open(Offer(1));
  ClickChild("Entries", 0);
  FillCard("Card");
  TakeSent();
  test::ExpectErrors(1);
  Click("Card/Pay");
  EXPECT_THAT(TakeNames(), IsEmpty());
  EXPECT_EQ(Listed("Entries"), "card card");
}

TEST_F(Payment, NotEveryMethodPaysForEveryOffer) {
  Method("a", "sms");
  Give<SpecialOfferMethodMarker>(Method("b", "bank"));
  Give<SpecialOfferMethodMarker>(Method("c", "bank", true));
  IEntity& special = Offer(9.99);
  Give<SpecialOfferMarker>(special);
  Give<TitledOfferMarker>(special);
  const std::pair<IEntity*, const char*> cases[] = {
      {&Offer(120), "a sms|b bank|c bank"}, {&Offer(120.01), "b bank|c bank"}, {&special, "b bank"}};
  for (const auto& [offer, methods] : cases) {
    Open(*offer);
    EXPECT_EQ(Listed("Entries"), methods);
  }
  FactorsOf(special).PriceFactor = 2;
  EXPECT_EQ(PurchasePopup::DescribeOffer(special), "Title for 9.99 EUR");
  Give<DiscountFraction>(special, 0.25f);
  EXPECT_EQ(PurchasePopup::DescribeOffer(special), "Title for 7.49 EUR");
}

TEST_F(Payment, DirectAndExternalMethodsNeedNoForm) {
  IEntity &offer = Offer(1), &direct = Method("own", "direct");
  Method("other", "card");
  Send<PurchaseClosedEvent>(User);
  test::ExpectErrors(2);
  Send<PurchaseFailedEvent>(User, 3);  // before any popup was open
  Open(offer);
  ClickChild("Entries", 0);
  EXPECT_THAT(TakeSent().at(1).Targets, ElementsAre(direct.Id(), offer.Id()));
  EXPECT_FALSE(Shown("Purchase"));

  Open(offer);
  ClickChild("Entries", 1);
  EXPECT_THAT(TakeNames(), ElementsAre("StoreActionEvent", "ExternalPaymentEvent", "StoreActionEvent"));
  Back();
  EXPECT_TRUE(Shown("Waiting"));
  Send<PurchaseFailedEvent>(User, 3);
  Click("Failed/Close");
  EXPECT_FALSE(Shown("Purchase"));
}

TEST_F(Payment, APhoneNumberIsGroupedAndComesBackWhenRefused) {
  Method("mobile", "mobile");
  Method("any", "phone");
  Open(Offer(1));
  ClickChild("Entries", 1);
  Enter("Phone/Number", "123456789");
  EXPECT_FALSE(CanPress("Phone/Pay"));
  Back();
  ClickChild("Entries", 0);
  Type("7999x12345678");
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Mobile/Number"), "7 999 123 45 678");
  const Ref<InputField> input = Shown("Mobile/Number")->GetComponent<InputField>();
  input->SetCaretPosition(3);
  Type("0");
  World.Run(0.1f);
  EXPECT_EQ(std::pair(input->Text(), input->CaretPosition()), std::pair(std::string("7 909 912 34 5678"), 4));
  Click("Mobile/Pay");
  EXPECT_EQ(Last<InternationalPhonePaymentEvent>().Number, "+7909912345678");

  test::ExpectErrors(1);
  Send<PhoneRetryEvent>(User);
  World.Run(0.3f);
  EXPECT_EQ(TextOf("Mobile/Number"), "7 909 912 34 5678");
  EXPECT_FALSE(CanPress("Mobile/Pay"));
  EXPECT_TRUE(input->GetComponent<Animator>()->GetBool(ErrorBool));
}

TEST_F(PaymentByScreens, TheCardFormShowsTheReceiptAndPays) {
  Method("z", "bank");
  Method("a", "voucher", true);
  CardMethod();
  IEntity& offer = Offer(10, 5, 2);
  Give<SpecialOfferMarker>(offer);
  Give<DiscountPercent>(offer, 25);
  FactorsOf(offer).AmountFactor = 1.5;
  Choose(offer);
  EXPECT_EQ(Listed("Methods/List"), "card card|z bank");
  EXPECT_EQ(Listed("OfferCard"), "Title|Text|8 EUR|7");
  ClickChild("Methods/List", 0);
  EXPECT_EQ(TextOf("Receipt/Price") + " " + TextOf("Goods/Total"), "8 EUR 10");
  FillCard("CardForm");
  TakeSent();
  Click("CardForm/Pay");
  EXPECT_THAT(TakeNames(), ElementsAre("CardPaymentEvent", "OfferNoticeShownEvent", "StoreActionEvent"));
  EXPECT_EQ(SentCard().SecurityCode, "123");
  EXPECT_EQ(Screens->CardPage->GetComponent<CardPaymentView>()->Inputs.Number->Text(), "");

  ClickChild("Methods/List", 1);
  EXPECT_THAT(TakeNames(), IsEmpty()) << "a payment is on its way";
  test::ExpectErrors(1);
  Send<PurchaseFailedEvent>(User);
  TakeSent();
  platform::Click(Shown("Methods/List")->GetTransform()->GetChild(1)->GetGameObject(), 0, 2);
  World.Run(0.1f);
  EXPECT_THAT(TakeNames(), ElementsAre("StoreActionEvent", "PurchaseStartEvent", "StoreActionEvent"));
  Send<PurchaseDoneEvent>(User);
  EXPECT_FALSE(Shown("Payment/Methods") || offer.HasComponentOf<OfferChosenComponent>());
}

TEST_F(PaymentByScreens, PhoneFormsSendTheWholeNumberOnce) {
  Method("any", "phone");
  Method("mobile", "mobile");
  Give<PhonePrefixesComponent>(User, OrderedMap<std::string, std::string>{{"de", "49"}, {"uk", "44"}});
  Give<UserRegionComponent>(User, "uk");
  Choose(Offer(1, 10));
  ClickChild("Methods/List", 0);
  Enter("PhoneForm/Number", "123 456789");
  Click("PhoneForm/Pay");
  EXPECT_EQ(Last<FixedPhonePaymentEvent>().Number, "+44123456789") << "his country's";
  EXPECT_FALSE(CanPress("PhoneForm/Pay"));
  Click("PhoneForm/Cancel");
  test::ExpectErrors(1);
  Send<PhoneRetryEvent>(User);

  ClickChild("Methods/List", 1);
  EXPECT_EQ(TextOf("MobileForm/Number"), "44");
  Enter("MobileForm/Number", "331234567890");
  EXPECT_FALSE(CanPress("MobileForm/Pay")) << "no such country";
  Enter("MobileForm/Number", "441234567890");
  Click("MobileForm/Pay");
  EXPECT_EQ(Last<InternationalPhonePaymentEvent>().Number, "+441234567890");
}

TEST_F(PaymentByScreens, UnwindingReleasesWhatLiesAbove) {
  auto stack = [&] {
    std::vector<TypedEntityRef> entries{
        {ClassOf<Node>(), 0}, {ClassOf<PaymentScreens>(), 0}, {ClassOf<Node>(), 2}, {ClassOf<Node>(), 4}};
    for (TypedEntityRef& entry : entries) entry.Entity = World.Entity("page").Share();
    entries[2].Owned = true;
    return entries;
  };
  auto entries = stack(), before = entries;
  World.Canvas->AddComponent<EntryStackUnwinder>()->Unwind(entries);
  EXPECT_EQ(std::tuple(entries.size(), before[2].Entity->IsAlive(), before[3].Entity->IsAlive()),
            std::tuple(2u, false, true));
  entries = stack();
  Screens->GetGameObject()->AddComponent<EntryStackUnwinder>()->Unwind(entries);
  EXPECT_EQ(entries.size(), 1u);
  EXPECT_EQ(entries[0].OppositeKind(3).OppositeKind(4).Kind, 2);
}

TEST_F(PaymentByScreens, TheCatalogueLaysOutOnlyWhatShowsAndLeadsToThem) {
  IEntity& cheap = Offer(1, 10);
  for (double price : {9, 5}) Offer(price, 10);
  for (int order : {2, 1}) {
    IEntity& bundle = Offer(order);
    const std::vector<EntityId> goods{Item("Otto").Id(), 999, User.Id()};  // the last two are no items
    Give<OfferContents>(bundle, order == 1 ? goods : std::vector<EntityId>());
    Give<SortOrderComponent>(bundle, order);
  }
  const auto view = Add([](GameObject& screen) {
    const Ref<StoreCatalogueView> built = StoreCatalogueView::Build(screen);
    Ui::Place(*built->GetGameObject(), {0.5f, 0.5f}, {}, {600, 200});
    return built;
  });
  const Ref<RectTransform> content = Shown("Catalogue/Content")->GetComponent<RectTransform>();
  EXPECT_EQ(content->Rect().Height, 110 * 3 + 60 * 2 + 200 - 10);
  EXPECT_EQ(Listed("Catalogue/Content"), "10 ◆ 1 EUR|10 ◆ 5 EUR");
  content->SetAnchoredPosition({0, 340});
  World.Frame();
  EXPECT_THAT(Listed("Catalogue/Content"), testing::StartsWith("1 EUR|+ "));
  EXPECT_THAT(Listed("Catalogue/Content"), HasSubstr("Otto"));

  content->SetAnchoredPosition({0, 0});
  ClickChild("Catalogue/Content", 0);
  EXPECT_TRUE(cheap.HasComponentOf<OfferChosenComponent>());
  EXPECT_EQ(Last<StoreActionEvent>().Action, StoreAction::OfferChosen);
}

TEST_F(PaymentByScreens, TheyTellHowThePaymentStandsAndGoWithTheOffer) {
  Method("z", "bank");
  IEntity& offer = Offer(1, 10);
  Give<OfferTimerComponent>(offer, 90.5f);
  Choose(offer);
  EXPECT_EQ(TextOf("OfferCard/Time"), "0:01:30");
  EXPECT_TRUE(Shown("Promise/Waiting"));
  Send<OfferAmountEvent>(User, 12);
  EXPECT_EQ(TextOf("Promise"), "You get 12");

  ClickChild("Methods/List", 0);
  EXPECT_EQ(TextOf("Payment/Status"), "Waiting for the payment");
  test::ExpectErrors(1);
  Send<PurchaseFailedEvent>(User);
  EXPECT_EQ(TextOf("Payment/Status"), "The payment has failed");
  World.Engine().DeleteEntity(offer);
  EXPECT_FALSE(Shown("Payment/Methods"));
}

TEST_F(PaymentByScreens, TheyFollowAPromotion) {
  CardMethod();
  IEntity& offer = Offer(10, 10);
  Choose(offer);
  ClickChild("Methods/List", 0);
  Add(&StoreCatalogueView::Build);
  Give<OfferQuantity>(User, In(60), 0.5f, 1.0f, true);
  World.Run(0.1f);
  EXPECT_EQ(TextOf("CardForm/Receipt/Price") + "|" + Listed("Catalogue/Content"), "5 EUR|10 ◆ 5 EUR");
  EXPECT_EQ(Screens->CardPage->GetComponent<CardPaymentView>()->Prices->ExtraText->Content(), "Text");
}

TEST_F(PaymentByScreens, PlayersOfTheDesktopClientPayThereOnceItKnowsThem) {
  struct Client : ISteamClient {
    bool IsSteamRunning() override { return true; }
    void RunCallbacks() override {}
    void Shutdown() override {}
    void SetWarningMessageHook(std::function<void(std::string_view)>) override {}
    std::uint32_t GetAuthSessionTicket(std::span<std::uint8_t> buffer) override { return buffer[0] = 1; }
    std::uint64_t GetSteamID() override { return 1; }
    std::string GetPersonaName() override { return "Otto"; }
  };
  SteamManager::Instance()->Adopt(std::make_shared<Client>());
  IEntity& offer = Offer(1, 10);
  Add(&StoreCatalogueView::Build);
  for (const char* ticket : {"", "01"}) {
    SteamTicketBehaviour::TicketText() = ticket;
    TakeSent();
    ClickChild("Catalogue/Content", 0);
    EXPECT_EQ(TakeNames().size(), *ticket ? 2u : 1u);
  }
  EXPECT_EQ(World.Count("ClientPurchaseEvent"), 1);
  EXPECT_FALSE(offer.HasComponentOf<OfferChosenComponent>());
}

TEST_F(PaymentByScreens, TheCatalogueFollowsTheOffersAndNamesTheRegion) {
  Give<RegionNamesComponent>(User, OrderedMap<std::string, std::string>{{"de", "Germany"}, {"uk", "Britain"}});
  Give<UserRegionComponent>(User, "uk");
  IEntity& first = Offer(1, 10);
  Add(&StoreCatalogueView::Build);
  Add(&RegionNameLabel::Build);
  EXPECT_EQ(TextOf("RegionName"), "Britain");
  Offer(2, 20);
  World.Run(0.1f);
  EXPECT_EQ(Listed("Catalogue/Content"), "10 ◆ 1 EUR|20 ◆ 2 EUR");
  World.Engine().DeleteEntity(first);
  World.Run(0.1f);
  EXPECT_EQ(Listed("Catalogue/Content"), "20 ◆ 2 EUR");
}
