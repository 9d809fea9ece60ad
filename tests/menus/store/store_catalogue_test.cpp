/*
 * Checks the list of offers in the store: which rows exist, their order, the prices and what a
 * click on a row does. Offers are made as entities before or after the view is built, and the rows
 * are read back as text. A change to the set of offers is checked after World.Run(0.1f), because
 * the list is not expected to follow within the same call. Two tests go further, to the payment
 * screens and to a purchase through the desktop client.
 */
#include "menus/store/store_catalogue.h"

#include "account/login/steam_session.h"
#include "menus/store/payment/payment_test.h"
#include "menus/store/store_options.h"
#include "ui/building/control_look.h"

using namespace game;
using testing::HasSubstr;

namespace {

class Catalogue : public test::PaymentScreensTest {};

}  // namespace

TEST_F(Catalogue, CatalogueCreatesOnlyVisibleRowsAndOpensOffers) {
  IEntity& cheap = Offer(1, 10);
  for (double price : {9, 5}) Offer(price, 10);
  // The bundle with order 2 is made first and has no contents. The one with order 1 must still
  // come before it, so creation order does not decide.
  for (int order : {2, 1}) {
    IEntity& bundle = Offer(order);
    const std::vector<EntityId> goods{Item("Otto").Id(), 999, User.Id()};  // the last two ids are not items
    Give<OfferContents>(bundle, order == 1 ? goods : std::vector<EntityId>());
    Give<SortOrderComponent>(bundle, order);
  }
  const auto view = Add([](GameObject& screen) {
    const Ref<StoreCatalogueView> built = StoreCatalogueView::Build(screen);
    Ui::Place(*built->GetGameObject(), {0.5f, 0.5f}, {}, {600, 200});
    return built;
  });
  const Ref<RectTransform> content = Shown("Catalogue/Content")->GetComponent<RectTransform>();
  // The height is 560 and counts five entries, three offers and two bundles, although only three
  // rows exist before the list is scrolled.
  EXPECT_EQ(content->Rect().Height, 74 * 5 + 200 - 10);
  EXPECT_EQ(Listed("Catalogue/Content"), "10 ◆ for 1 EUR|10 ◆ for 5 EUR|10 ◆ for 9 EUR");
  content->SetAnchoredPosition({0, 250});
  World.Frame();
  EXPECT_THAT(Listed("Catalogue/Content"), testing::StartsWith("for 1 EUR|+ "));
  EXPECT_THAT(Listed("Catalogue/Content"), HasSubstr("Otto"));
  Offer(20, 10);
  World.Run(0.1f);
  EXPECT_EQ(content->AnchoredPosition().Y, 250) << "the list would jump under the pointer";

  // Back at the top, child 0 is the row of the cheapest offer again.
  content->SetAnchoredPosition({0, 0});
  ClickChild("Catalogue/Content", 0);
  EXPECT_TRUE(cheap.HasComponentOf<OfferChosenComponent>());
  EXPECT_EQ(Last<StoreActionEvent>().Action, StoreAction::OfferChosen);
}

TEST_F(Catalogue, CatalogueAndPaymentFollowAPromotion) {
  CardMethod();
  IEntity& offer = Offer(10, 10);
  Choose(offer);
  ClickChild("Methods/List", 0);
  Add(&StoreCatalogueView::Build);
  // The factor 0.5 turns 10 EUR into 5 EUR and the factor 1.0 leaves the amount at 10. The receipt
  // was opened before the promotion and must follow it too.
  Give<OfferQuantity>(User, In(60), 0.5f, 1.0f, true);
  World.Run(0.1f);
  EXPECT_EQ(TextOf("Receipt/Price/Text") + "|" + Listed("Catalogue/Content"), "5 EUR|10 ◆ for 5 EUR");
  EXPECT_EQ(Screens->CardPage->GetComponent<CardPaymentView>()->Prices->ExtraText->Content(), "Text");
}

TEST_F(Catalogue, DesktopClientTakesThePaymentOnceThereIsATicket) {
  struct Client : ISteamClient {
    bool IsSteamRunning() override { return true; }
    void RunCallbacks() override {}
    void Shutdown() override {}
    void SetWarningMessageHook(std::function<void(std::string_view)>) override {}
    // Writes 1 into the first byte and returns the same 1, since an assignment yields the assigned
    // value.
    std::uint32_t GetAuthSessionTicket(std::span<std::uint8_t> buffer) override { return buffer[0] = 1; }
    std::uint64_t GetSteamID() override { return 1; }
    std::string GetPersonaName() override { return "Otto"; }
  };
  SteamManager::Instance()->Adopt(std::make_shared<Client>());
  IEntity& offer = Offer(1, 10);
  Add(&StoreCatalogueView::Build);
  for (const char* ticket : {"", "01"}) {
    SteamTicketBehaviour::TicketText() = ticket;
    // Clears what was sent earlier, so that the names counted below come from this click alone.
    TakeSent();
    ClickChild("Catalogue/Content", 0);
    EXPECT_EQ(TakeNames().size(), *ticket ? 2u : 1u);
  }
  // Both clicks together give one purchase, the one made with the ticket "01".
  EXPECT_EQ(World.Count("ClientPurchaseEvent"), 1);
  EXPECT_FALSE(offer.HasComponentOf<OfferChosenComponent>());
}

TEST_F(Catalogue, TheCatalogueFollowsTheOffersAndNamesTheRegion) {
  Give<RegionNamesComponent>(User, OrderedMap<std::string, std::string>{{"de", "Germany"}, {"uk", "Britain"}});
  Give<UserRegionComponent>(User, "uk");
  IEntity& first = Offer(1, 10);
  Add(&StoreCatalogueView::Build);
  Add(&RegionNameLabel::Build);
  EXPECT_EQ(TextOf("RegionName"), "Britain");
  Offer(2, 20);
  World.Run(0.1f);
  EXPECT_EQ(Listed("Catalogue/Content"), "10 ◆ for 1 EUR|20 ◆ for 2 EUR");
  World.Engine().DeleteEntity(first);
  // Without a count this offer has no OfferAmount, so it stays out of the list until the component
  // is given below.
  IEntity& late = Offer(3);
  World.Run(0.1f);
  EXPECT_EQ(Listed("Catalogue/Content"), "20 ◆ for 2 EUR");
  Give<OfferAmount>(late, 30);
  World.Run(0.1f);
  EXPECT_EQ(Listed("Catalogue/Content"), "20 ◆ for 2 EUR|30 ◆ for 3 EUR");
}

TEST_F(Catalogue, ChosenOfferStaysMarkedWhenOthersChange) {
  // Returns the texts of the marked rows as a list, so a lost mark and a second mark both show up
  // as a wrong length.
  const auto chosen = [] {
    std::vector<std::string> rows;
    for (const Ref<Transform>& row : Shown("Catalogue/Content")->GetTransform()->Children()) {
      if (row->GetComponent<ControlLook>()->IsChosen) rows.push_back(row->GetComponentInChildren<Text>()->Content());
    }
    return rows;
  };
  const auto is = [](const char* offer) { return testing::ElementsAre(HasSubstr(offer)); };
  for (double price : {1, 2, 3}) Offer(price, 10);
  Add(&StoreCatalogueView::Build);
  ClickChild("Catalogue/Content", 0);
  World.Run(0.1f);
  EXPECT_THAT(chosen(), is("1 EUR"));
  ClickChild("Catalogue/Content", 1);
  World.Run(0.1f);
  EXPECT_THAT(chosen(), is("2 EUR"));
  // At 0.5 EUR this offer goes to the top and moves the chosen row from index 1 to 2. The mark
  // must stay with the offer and not with the index.
  Offer(0.5, 10);
  World.Run(0.1f);
  EXPECT_THAT(chosen(), is("2 EUR"));
  IEntity& bundle = Offer(7);
  Give<OfferContents>(bundle);
  Give<SortOrderComponent>(bundle);
  World.Run(0.1f);
  // The offers for 0.5, 1, 2 and 3 EUR come first, which puts the bundle at index 4.
  ClickChild("Catalogue/Content", 4);
  // The check stands before each new offer, so the one after the loop is needed to cover the last
  // offer.
  for (double price : {4, 5}) {
    EXPECT_THAT(chosen(), is("7 EUR"));
    Offer(price, 10);
    World.Run(0.1f);
  }
  EXPECT_THAT(chosen(), is("7 EUR"));
}
