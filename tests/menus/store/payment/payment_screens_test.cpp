/*
 * Walks through a payment: an offer is chosen, a method is picked from the list, a form is filled
 * in if the method has one, and the result arrives as an event on the user. The chosen offer is
 * marked with OfferChosenComponent, and the screens keep a separate waiting state while a payment
 * runs. That state outlives both the offer and the visibility of the screens. Failures are
 * announced with ExpectErrors before they are sent, because they are logged as errors.
 */
#include "menus/store/payment/payment_screens.h"

#include "menus/store/payment/payment_test.h"
#include "menus/store/store_catalogue.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PaymentByScreens : public test::PaymentScreensTest {};

}  // namespace

TEST_F(PaymentByScreens, CardFormShowsThePriceAndPays) {
  Method("z", "bank");
  Method("a", "voucher", true);
  CardMethod();
  IEntity& offer = Offer(10, 5, 2);
  Give<SpecialOfferMarker>(offer);
  Give<DiscountPercent>(offer, 25);
  FactorsOf(offer).AmountFactor = 1.5;
  Choose(offer);
  // Methods are sorted by name, not by when they were added; the voucher, created with true, is
  // left out.
  EXPECT_EQ(Listed("Methods/List"), "card card|z bank");
  // 10 less 25 percent is 7.5, shown as 8 on the card and again on the form.
  EXPECT_EQ(Listed("OfferCard"), "Title|Text|8 EUR|7");
  ClickChild("Methods/List", 0);
  EXPECT_EQ(TextOf("Price/Text") + " " + TextOf("ReceiptRow (copy)/Count"), "8 EUR 10");
  FillCard("CardForm");
  // Two digits are too few for this card. The four entered next are cut to three, so "123" is what
  // gets sent.
  Enter("CardForm/Expiry/Code", "12");
  EXPECT_FALSE(CanPress("CardForm/Pay"));
  Enter("CardForm/Expiry/Code", "1234");
  TakeSent();
  Click("CardForm/Pay");
  EXPECT_THAT(TakeNames(), ElementsAre("CardPaymentEvent", "OfferNoticeShownEvent", "StoreActionEvent"));
  EXPECT_EQ(SentCard().SecurityCode, "123");
  // The inputs are emptied once the payment has been sent, so the card number does not stay on the
  // page.
  EXPECT_EQ(Screens->CardPage->GetComponent<CardPaymentView>()->Inputs.Number->Text(), "");

  // A second payment must not start beside the first; once the failure has arrived the same method
  // can be used.
  ClickChild("Methods/List", 1);
  EXPECT_THAT(TakeNames(), IsEmpty()) << "a payment is running";
  test::ExpectErrors(1);
  Send<PurchaseFailedEvent>(User);
  TakeSent();
  platform::Click(Shown("Methods/List")->GetTransform()->GetChild(1)->GetGameObject(), 0, 2);
  World.Run(0.1f);
  EXPECT_THAT(TakeNames(), ElementsAre("StoreActionEvent", "PurchaseStartEvent", "StoreActionEvent"));
  Send<PurchaseDoneEvent>(User);
  EXPECT_FALSE(Shown("Payment/Methods") || offer.HasComponentOf<OfferChosenComponent>());
}

TEST_F(PaymentByScreens, FormDescribesAnOfferWithoutGems) {
  CardMethod();
  Choose(Offer(5));
  ClickChild("Methods/List", 0);
  // With no gems to count, the receipt falls back to the offer's description.
  EXPECT_EQ(TextOf("Receipt/Rows/Extra"), "Text");
  EXPECT_FALSE(Shown("Receipt/Goods"));
}

TEST_F(PaymentByScreens, PhoneFormsSendTheWholeNumberOnce) {
  Method("any", "phone");
  Method("mobile", "mobile");
  Give<PhonePrefixesComponent>(User, OrderedMap<std::string, std::string>{{"de", "49"}, {"uk", "44"}});
  Give<UserRegionComponent>(User, "uk");
  Choose(Offer(1, 10));
  ClickChild("Methods/List", 0);
  Enter("Local/Number", "1234567890");
  Click("PhoneForm/Pay");
  EXPECT_EQ(Last<FixedPhonePaymentEvent>().Number, "+441234567890") << "the prefix of the player's country";
  // Once a payment was sent the form stays locked, even for a different number, until
  // PhoneRetryEvent allows another try.
  Enter("Local/Number", "1234567891");
  EXPECT_FALSE(CanPress("PhoneForm/Pay")) << "another number would pay a second time";
  test::ExpectErrors(1);
  Send<PhoneRetryEvent>(User);
  EXPECT_TRUE(CanPress("PhoneForm/Pay"));
  Click("PhoneForm/Cancel");

  ClickChild("Methods/List", 1);
  // The international form begins with the prefix of the player's country but takes the whole
  // number, so the typed prefix must be one of those known.
  EXPECT_EQ(TextOf("MobileForm/Number"), "44");
  Enter("MobileForm/Number", "331234567890");
  EXPECT_FALSE(CanPress("MobileForm/Pay")) << "unknown prefix";
  Enter("MobileForm/Number", "441234567890");
  Click("MobileForm/Pay");
  EXPECT_EQ(Last<InternationalPhonePaymentEvent>().Number, "+441234567890");
}

TEST_F(PaymentByScreens, LengthOfTheSecurityCodeDependsOnTheCardType) {
  CardMethod();
  Choose(Offer(1, 10));
  ClickChild("Methods/List", 0);
  FillCard("CardForm");
  // Numbers that begin with 34 need four digits, while 2720 needs three, so the same "123" is too
  // short for one and whole for the other.
  for (const auto& [number, code, isWhole] : {std::tuple("340000000000000", "123", false),
                                              {"340000000000000", "1234", true},
                                              {"2720000000000000", "123", true}}) {
    Enter("CardForm/Number", number);
    Enter("CardForm/Expiry/Code", code);
    EXPECT_EQ(CanPress("CardForm/Pay"), isWhole) << number << " " << code;
  }
  Enter("CardForm/Number", "340000000000000");
  Enter("CardForm/Expiry/Code", "1234");
  // Changing the number after the code was typed makes the form incomplete again.
  Enter("CardForm/Number", "2720000000000000");
  EXPECT_FALSE(CanPress("CardForm/Pay")) << "the code belongs to the other card";
}

TEST_F(PaymentByScreens, TabKeyAfterAFullMonthDoesNotSkipTheYear) {
  World.Canvas->AddComponent<TabNavigation>();  // every window of the game has one
  CardMethod();
  Choose(Offer(1, 10));
  ClickChild("Methods/List", 0);
  const auto selected = [] { return EventSystem::Current()->CurrentSelectedGameObject()->Name(); };
  // Two digits fill the month and move the focus on to the year by themselves. A Tab pressed right
  // after that must not move it once more, or the year would be left empty.
  Enter("CardForm/Expiry/Month", "07");
  Tap(KeyCode::Tab);
  World.Frame();
  EXPECT_EQ(selected(), "Year");
  Tap(KeyCode::Tab);
  World.Frame();
  EXPECT_EQ(selected(), "Code") << "the second Tab selects the next input";
}

TEST_F(PaymentByScreens, OfferChosenDuringAPaymentStaysChosen) {
  Method("z", "bank");
  IEntity &first = Offer(1, 10), &second = Offer(2, 20);
  Choose(first);
  ClickChild("Methods/List", 0);
  // The result that arrives next belongs to the first offer, so it must neither close the screens
  // nor clear the new choice.
  Choose(second);
  Send<PurchaseDoneEvent>(User);
  EXPECT_TRUE(Shown("Payment/Methods") && second.HasComponentOf<OfferChosenComponent>());
  ClickChild("Methods/List", 0);
  EXPECT_EQ(TextOf("Payment/Status"), "Waiting for the payment");
}

TEST_F(PaymentByScreens, NewTermsOfTheChosenOfferAreShownOnEveryScreen) {
  CardMethod();
  Method("any", "phone");
  Method("mobile", "mobile");
  IEntity& offer = Offer(1, 10);
  Choose(offer);
  // Change alters a component that is already there, and the open screens have to follow without
  // the offer being chosen again.
  Change<OfferPrice>(offer, "EUR", 2);
  Change<OfferAmount>(offer, 20);
  EXPECT_EQ(TextOf("OfferCard/Price") + " " + TextOf("OfferCard/Amount/Text"), "2 EUR 20");
  // Each method has its own form. The numbers differ per round, for example 4 EUR and 31 in the
  // second, so text left from the round before would be noticed.
  for (int method : {0, 1, 2}) {
    Choose(offer);
    ClickChild("Methods/List", method);
    Change<OfferPrice>(offer, "EUR", 3 + method);
    Change<OfferAmount>(offer, 30 + method);
    EXPECT_EQ(TextOf("Price/Text") + " " + TextOf("ReceiptRow (copy)/Count"),
              FormatText("{0} EUR {1}", 3 + method, 30 + method));
  }
  // Without a price the offer cannot stay chosen, and giving the price back does not choose it
  // again.
  offer.RemoveComponentOf<OfferPrice>();
  Give<OfferPrice>(offer, "EUR", 1);
  EXPECT_FALSE(offer.HasComponentOf<OfferChosenComponent>());
}

TEST_F(PaymentByScreens, PlayerCannotPayByPhoneWithoutACountryPrefix) {
  Method("any", "phone");
  Give<UserRegionComponent>(User, "fr");
  Choose(Offer(1, 10));
  ClickChild("Methods/List", 0);
  Enter("Local/Number", "1234567890");
  EXPECT_FALSE(CanPress("PhoneForm/Pay"));
  // The prefix may arrive after the number was typed; the form then becomes usable without typing
  // it again.
  Give<PhonePrefixesComponent>(User, OrderedMap<std::string, std::string>{{"fr", "33"}});
  Click("PhoneForm/Pay");
  EXPECT_EQ(Last<FixedPhonePaymentEvent>().Number, "+331234567890");
}

TEST_F(PaymentByScreens, NewMethodIsListedAndAPaymentContinuesAfterTheScreensClose) {
  Method("z", "bank");
  Choose(Offer(1, 10));
  // Added while the list is open; it is sorted in ahead of "z" on a later update.
  Method("a", "bank");
  World.Run(0.1f);
  EXPECT_EQ(Listed("Methods/List"), "a bank|z bank");
  ClickChild("Methods/List", 0);
  Screens->GetGameObject()->SetActive(false);
  Screens->GetGameObject()->SetActive(true);
  EXPECT_EQ(TextOf("Payment/Status"), "Waiting for the payment");
  EXPECT_TRUE(Screens->IsWaiting());
  Screens->GetGameObject()->SetActive(false);
  // The result comes while the screens are hidden, and they must not show the old waiting state
  // when they return.
  Send<PurchaseDoneEvent>(User);
  Screens->GetGameObject()->SetActive(true);
  EXPECT_EQ(TextOf("Payment/Status"), "Choose an offer");
  EXPECT_FALSE(Screens->IsWaiting());
}

TEST_F(PaymentByScreens, PlayerCanPayAgainIfTheResultNeverComes) {
  Method("z", "bank");
  IEntity& offer = Offer(1, 10);
  Choose(offer);
  ClickChild("Methods/List", 0);
  // The wait ends somewhere between 200 and 400 seconds. The second payment has to start counting
  // from zero, so it is still waiting after another 200.
  World.Run(200);
  EXPECT_TRUE(Screens->IsWaiting());
  World.Run(200);
  EXPECT_FALSE(Screens->IsWaiting());
  Choose(offer);
  ClickChild("Methods/List", 0);
  World.Run(200);
  EXPECT_TRUE(Screens->IsWaiting());
  Send<PurchaseDoneEvent>(User);
  EXPECT_EQ(TextOf("Payment/Status"), "Thank you for your purchase");
}

TEST_F(PaymentByScreens, ScreensShowTheStateOfThePaymentAndCloseWithTheOffer) {
  Method("z", "bank");
  IEntity& offer = Offer(1, 10);
  // 90.5 seconds are shown as 1 minute 30, with the half second dropped.
  Give<OfferTimerComponent>(offer, 90.5f);
  Choose(offer);
  EXPECT_EQ(TextOf("OfferCard/Time"), "0:01:30");
  EXPECT_TRUE(Shown("Promise/Waiting"));
  Send<OfferAmountEvent>(User, 12);
  EXPECT_EQ(TextOf("Promise"), "You get 12 gems");
  TakeSent();
  // A new amount makes the promised 12 outdated, so the screen waits again and repeats its
  // question.
  Change<OfferAmount>(offer, 20);
  EXPECT_TRUE(Shown("Promise/Waiting"));
  EXPECT_THAT(TakeNames(), ElementsAre("OfferNoticeShownEvent")) << "the server knows the new amount";

  ClickChild("Methods/List", 0);
  EXPECT_EQ(TextOf("Payment/Status"), "Waiting for the payment");
  test::ExpectErrors(1);
  Send<PurchaseFailedEvent>(User);
  EXPECT_EQ(TextOf("Payment/Status"), "The payment has failed");
  // No payment is running any more, so losing the offer closes the screens and resets the status.
  World.Engine().DeleteEntity(offer);
  EXPECT_FALSE(Shown("Payment/Methods"));
  EXPECT_EQ(TextOf("Payment/Status"), "Choose an offer");
}

TEST_F(PaymentByScreens, ResultIsShownEvenIfTheOfferWasRemoved) {
  Method("z", "bank");
  test::ExpectErrors(1);
  for (bool succeeds : {true, false}) {
    IEntity& offer = Offer(1, 10);
    Choose(offer);
    ClickChild("Methods/List", 0);
    // The running payment does not need the offer: the status keeps waiting, and either result is
    // still reported.
    World.Engine().DeleteEntity(offer);
    EXPECT_EQ(TextOf("Payment/Status"), "Waiting for the payment");
    succeeds ? Send<PurchaseDoneEvent>(User) : Send<PurchaseFailedEvent>(User);
    EXPECT_EQ(TextOf("Payment/Status"), succeeds ? "Thank you for your purchase" : "The payment has failed");
  }
}

TEST_F(PaymentByScreens, UnwindingClosesTheScreensAboveThePayment) {
  auto stack = [&] {
    std::vector<TypedEntityRef> entries{
        {ClassOf<Node>(), 0}, {ClassOf<PaymentScreens>(), 0}, {ClassOf<Node>(), 2}, {ClassOf<Node>(), 4}};
    for (TypedEntityRef& entry : entries) entry.Entity = World.Entity("page").Share();
    // Marks the third page as belonging to the stack, so unwinding deletes its entity; the fourth
    // is dropped from the stack but lives on.
    entries[2].Owned = true;
    return entries;
  };
  // The copy keeps hold of the removed entries, so their entities can still be asked whether they
  // are alive.
  auto entries = stack(), before = entries;
  // Called from the canvas, everything above the PaymentScreens entry is removed and two entries
  // remain.
  World.Canvas->AddComponent<EntryStackUnwinder>()->Unwind(entries);
  EXPECT_EQ(std::tuple(entries.size(), before[2].Entity->IsAlive(), before[3].Entity->IsAlive()),
            std::tuple(2u, false, true));
  entries = stack();
  // On the object that holds the payment screens, their own entry goes as well, leaving one.
  Screens->GetGameObject()->AddComponent<EntryStackUnwinder>()->Unwind(entries);
  EXPECT_EQ(entries.size(), 1u);
  EXPECT_EQ(entries[0].OppositeKind(3).OppositeKind(4).Kind, 2);
}
