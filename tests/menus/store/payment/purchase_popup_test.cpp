#include "menus/store/payment/purchase_popup.h"

#include "framework/scene/entity_behaviour.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/payment/payment_test.h"
#include "menus/store/store_details.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class Purchases : public test::PaymentTest {};

}  // namespace

TEST_F(Purchases, PricesAndAmountsRoundToEven) {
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

TEST_F(Purchases, OnlyAFullCardInputSelectsTheNextInput) {
  CardMethod();
  Open(Offer(1));
  ClickChild("Entries", 0);
  const auto month = Shown("Card/Expiry/Month")->GetComponent<InputField>();
  month->Select();
  for (const auto& [text, isFull] : {std::pair("1a", false), {"11", true}}) {
    Enter("Card/Expiry/Month", text);
    EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject() == month->GetGameObject(), !isFull) << text;
  }
}

TEST_F(Purchases, DoubleClickOnAnOfferDoesNotPay) {
  Method("any", "direct");
  Panel->OpenPurchase(Offer(1));
  World.Run(0.1f);
  TakeSent();
  platform::Click(Shown("Entries")->GetTransform()->GetChild(0)->GetGameObject());
  World.Run(0.3f);
  EXPECT_THAT(TakeSent(), IsEmpty());
  ClickChild("Entries", 0);
  EXPECT_EQ(TakeSent().size(), 2u);
}

TEST_F(Purchases, CardPaysOnceAndItsDataIsCleared) {
  IEntity &offer = Offer(9.99, 100), &method = CardMethod();
  FactorsOf(offer).PriceFactor = 2;
  Open(offer);
  EXPECT_EQ(TextOf("Methods/Offer"), "100 ◆ for 19.98 EUR");
  ClickChild("Entries", 0);
  EXPECT_EQ(Last<StoreActionEvent>().Action, StoreAction::MethodChosen);
  FillCard("Card");
  EXPECT_EQ(TextOf("Card/Number") + TextOf("Expiry/Code"), "2720 0000 0000 0000***");
  const char* faults[][3] = {{"Expiry/Code", "12", "123"}, {"Expiry/Code", "12x", "1234"}, {"Expiry/Year", "3", "31"},
                             {"Expiry/Year", "ab", "31"},  {"Expiry/Month", "13", "7"},    {"Expiry/Month", "", "07"},
                             {"Holder", "", "jö doe"}};
  for (const auto& [input, wrong, right] : faults) {
    Enter(FormatText("Card/{0}", input), wrong);
    EXPECT_FALSE(CanPress("Card/Pay")) << input;
    if (std::string_view(input) == "Expiry/Code") EXPECT_EQ(TextOf("Expiry/Code"), "**") << "letters are removed";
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
            std::tuple("2720000000000000", "JÖ DOE", "7", "2031", "1234"));
  EXPECT_EQ(Popup->CardPopup->Inputs.Number->Text(), "");
  EXPECT_EQ(Panel->State, StorePanelBase::Requested);

  Back();
  EXPECT_TRUE(Shown("Waiting"));
  Send<PurchaseDoneEvent>(User, "X1");
  EXPECT_EQ(TextOf("Code/Text") + " " + TextOf("Price/Text") + " " + TextOf("Amount/Text"), "X1 19.98 EUR 100 ◆");
  Back();
  EXPECT_FALSE(Shown("Purchase"));
}

TEST_F(Purchases, ResultIsShownWithoutTheOfferAndItsPanel) {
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
    EXPECT_EQ(succeeds ? TextOf("Price/Text") + " " + TextOf("Amount/Text") : TextOf("Failed/Offer"),
              succeeds ? "2 EUR 10 ◆" : "10 ◆ for 2 EUR");
    Back();
    EXPECT_FALSE(Shown("Purchase"));
    Panel->GetGameObject()->SetActive(true);
  }

  IEntity& offer = Offer(2, 10);
  Open(offer);
  World.Engine().DeleteEntity(offer);
  World.Run(0.3f);
  EXPECT_FALSE(Shown("Purchase")) << "the offer can no longer be bought";
  Send<PurchaseFailedEvent>(User, 3);
  Open(Offer(3));
  Send<PurchaseDoneEvent>(User, "X2");
  Send<PurchaseFailedEvent>(User, 3);
  EXPECT_TRUE(Shown("Purchase/Methods")) << "this popup has no running payment";
}

TEST_F(Purchases, OfferPanelSellsItsOfferByPhone) {
  Method("any", "phone");
  Method("other", "bank");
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
  Enter("Local/Number", "abcdefghij");
  EXPECT_FALSE(CanPress("Phone/Pay"));
  Enter("Local/Number", "1234567890");
  Click("Phone/Pay");
  EXPECT_EQ(Last<FixedPhonePaymentEvent>().Number, "+441234567890");
  Send<PurchaseDoneEvent>(User, "X1");
  EXPECT_EQ(TextOf("Phone/Text"), "+441234567890");

  Send<StorePanelOpenPurchaseEvent>(*panel->GetComponent<EntityBehaviour>()->Entity);
  ClickChild("Entries", 0);
  Enter("Local/Number", "1234567890");
  Click("Phone/Pay");
  test::ExpectErrors(1);
  Send<PhoneRetryEvent>(User);
  EXPECT_TRUE(Shown("Purchase/Failed")) << "the other phone form would show another number";
  Click("Failed/Close");
  Send<StorePanelOpenPurchaseEvent>(*panel->GetComponent<EntityBehaviour>()->Entity);
  ClickChild("Entries", 1);
  Send<PurchaseDoneEvent>(User, "X2");
  EXPECT_TRUE(Shown("Code/Text") && !Shown("Phone/Text")) << "the player has not paid by phone";
}

TEST_F(Purchases, InvalidKeyReturnsToTheMethodsWithoutPaying) {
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

TEST_F(Purchases, OnlyAllowedMethodsAreListedForAnOffer) {
  CardMethod("");  // without a key, the player cannot pay by card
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

TEST_F(Purchases, DirectAndExternalMethodsNeedNoForm) {
  IEntity &offer = Offer(1), &direct = Method("own", "direct");
  Method("other", "card");
  Send<PurchaseClosedEvent>(User);
  test::ExpectErrors(2);
  Send<PurchaseFailedEvent>(User, 3);  // no popup was open yet
  Open(offer);
  ClickChild("Entries", 0);
  EXPECT_THAT(TakeSent().at(1).Targets, ElementsAre(direct.Id(), offer.Id()));
  EXPECT_FALSE(Shown("Purchase"));

  Open(offer);
  EXPECT_TRUE(Shown("Methods/StillPaying"));
  ClickChild("Entries", 1);
  EXPECT_THAT(TakeNames(), IsEmpty()) << "its result could be mistaken for the first payment's";
  Send<PurchaseDoneEvent>(User, "X1");
  TakeSent();
  ClickChild("Entries", 1);
  EXPECT_THAT(TakeNames(), ElementsAre("StoreActionEvent", "ExternalPaymentEvent", "StoreActionEvent"));
  Back();
  EXPECT_TRUE(Shown("Waiting"));
  Send<PurchaseFailedEvent>(User, 3);
  Click("Failed/Close");
  EXPECT_FALSE(Shown("Purchase"));
}

TEST_F(Purchases, PhoneNumberIsGroupedAndKeptWhenRefused) {
  Method("mobile", "mobile");
  Method("any", "phone");
  Open(Offer(1));
  ClickChild("Entries", 1);
  Enter("Local/Number", "123456789");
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
  const std::tuple<KeyCode, int, const char*> deletions[] = {{KeyCode::Backspace, 9, "7 456 7"},
                                                             {KeyCode::Delete, 1, "7"}};
  for (const auto& [key, caret, rest] : deletions) {
    input->SetText("79991234567");
    input->SetCaretPosition(caret);
    for (int i = 0; i < (key == KeyCode::Backspace ? 6 : 11); ++i) {
      platform::Tap(key);
      World.Run(0.05f);
    }
    EXPECT_EQ(input->Text(), rest);
  }
  input->SetText("7909912345678");
  Click("Mobile/Pay");
  EXPECT_EQ(Last<InternationalPhonePaymentEvent>().Number, "+7909912345678");

  test::ExpectErrors(1);
  Send<PhoneRetryEvent>(User);
  World.Run(0.3f);
  EXPECT_EQ(TextOf("Mobile/Number"), "7 909 912 34 5678");
  EXPECT_FALSE(CanPress("Mobile/Pay"));
  EXPECT_TRUE(input->GetComponent<Animator>()->GetBool(ErrorBool));
  Click("Mobile/Cancel");
  ClickChild("Entries", 0);
  World.Run(0.3f);
  EXPECT_FALSE(CanPress("Mobile/Pay")) << "the number is still refused";
  EXPECT_TRUE(Shown("Mobile/Refused"));
  input->SetText("7909912345679");
  World.Run(0.1f);
  EXPECT_TRUE(CanPress("Mobile/Pay"));

  Give<UserRegionComponent>(User, "pt");
  Give<PhonePrefixesComponent>(User, OrderedMap<std::string, std::string>{{"pt", "351"}});
  for (const auto& [number, isKnown] : {std::pair("351912345678", true), {"491234567890", false}}) {
    input->SetText(number);
    World.Run(0.1f);
    EXPECT_EQ(CanPress("Mobile/Pay"), isKnown) << number;
  }
}
