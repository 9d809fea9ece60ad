/*
 * Shares the store's offers, payment methods, banners and gifts, and answers the events that buy
 * or claim them. Most purchases pass through Deliver, which waits a second, checks that a
 * single-use offer has not been sold yet, credits the gems and sends a receipt; level offers,
 * gifts and the exchange of gems for coins have paths of their own. The kept Sold record remembers
 * what was bought, claimed and announced, and decides what is shared at the next sign-in or on a
 * new day. ShareAccount has to load it before anything else here runs.
 */
#include <algorithm>

#include "menus/store/banners.h"
#include "menus/store/currency_exchange.h"
#include "menus/store/offer_lists.h"
#include "menus/store/offers/offer_badges.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_notice.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/offers/store_flags.h"
#include "menus/store/offers/store_indicator.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_catalogue.h"
#include "menus/store/store_options.h"
#include "model/items/item_components.h"
#include "model/items/purchase_events.h"
#include "model/user/user_components.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"
#include "practice/practice_web.h"
#include "ui/looks/entity_picture.h"

namespace game {

namespace {

/// Shares offers and payment methods. Every payment succeeds after a second: card numbers are not checked.
class StoreDesk : public PracticeDesk {
 public:
  explicit StoreDesk(PracticePlayer& player) : PracticeDesk(player) {
    Sell<DirectPurchaseEvent>();
    Sell<PurchaseStartEvent>();
    Sell<ExternalPaymentEvent>();
    Answer<PhonePaymentEvent>(
        [this](PhonePaymentEvent& payment, const Targets& targets) { PayByPhone(payment, targets); });
    Sell<CardPaymentEvent>();
    // Names the amount that Deliver would credit, including the doubling for a first purchase of
    // the collection. Targets without an amount are answered with 0.
    Answer<OfferNoticeShownEvent>([this](auto&, const Targets& targets) {
      const bool isDoubled = Has(targets, Collection) && !sold->HasAny;
      TellUser(Make<OfferAmountEvent>(
          [&](auto& promise) { promise.Amount = TotalOf(targets).value_or(0) * (isDoubled ? 2 : 1); }));
    });
    Answer<UserRegionEvent>([this](UserRegionEvent& chosen, auto&) { ShareRegion(ToLower(chosen.Region)); });
    AnswerAbout<ClaimOfferEvent>([this](auto&, EntityId gift) { GiveGift(gift); });
    Answer<StateOnEvent>(  // the player has seen the news
        [this](auto&, auto&) { Client.Remove<StoreNewsComponent>(Player.User()); });
    Answer<SpendConfirmedEvent>([this](SpendConfirmedEvent& spend, auto&) { Exchange(spend.Count); });
    Answer<OfferRowChosenEvent>([this](auto&, const Targets& targets) { SellLevelOffer(targets); });
  }

  // The order matters in two places. The Sold record comes first, because the offers depend on it,
  // and ShareNews comes before ShareGifts, because TellOfGifts changes the banner that ShareNews
  // shares.
  void ShareAccount() override {
    sold = Player.Kept<Sold>();
    Client.Add(Player.User(),
               Make<CurrencyRateComponent>([](auto& exchange) { exchange.Rate = PracticeStock::CoinsOfGem; }));
    const auto region = Player.Kept<UserRegionComponent>();
    if (!region->Region.empty()) ShareRegion(region->Region);  // otherwise the game sends the region
    Client.Add(Player.User(), Make<RegionNamesComponent>([this](auto& regions) {
                 for (auto [key, name] : Regions) regions.Names[std::string(key)] = Words(name);
               }));
    Player.Share(400, "payment method",
                 {Method("practice", PaymentMethodKinds::Direct, "Practice money"), Make<SpecialOfferMethodMarker>()});
    Player.Share(401, "payment method",
                 {Method(PaymentMethodKinds::Card, PaymentMethodKinds::Card, "Practice card 4111 1111 1111 1111")});
    SharePhones();
    Client.Add(Player.User(), Make<PhonePrefixesComponent>(
                                  [](auto& codes) { codes.Prefixes = {{"de", "49"}, {"fr", "33"}, {"gb", "44"}}; }));
    ShareOffer(410, 0.99, 100, 0);
    ShareOffer(411, 4.99, 600, 50);
    ShareOffersOfToday();
    for (const LevelOffer& offer : LevelOffers) ShareLevelOffer(offer);
    // Shares the reduced offer a second time, now with its end and discount, and without the mark
    // of a purchase from an earlier week.
    BeginWeek(true);
    if (!sold->HasAny) Client.Add(Player.User(), Make<FirstPurchaseMarker>());
    if (!PracticeStock::Of(Player).Owned(SpecialItem().Id)) ShareSpecial();
    ShareNews();
    ShareGifts();
  }
  /// Ends the special when the player owns its item. The item stays in the list of specials until the next sign-in.
  void OnStockChanged() override {
    // The stock also changes for other reasons, so nothing happens unless the special is still
    // shared and its item is now owned.
    if (!Client.Find(Special) || !PracticeStock::Of(Player).Owned(SpecialItem().Id)) return;
    Client.Remove<OfferReference, SlotPairAComponent, SlotPairBComponent>(Client.Get(SpecialItem().Id));
    Client.Unshare(Special);
  }
  // Shares the daily offers again with a new end, and the gifts again without their claimed marks.
  // The weekly offer is renewed only when the week number has changed as well.
  void OnNewDay() override {
    ShareOffersOfToday();
    ShareGifts();
    if (sold->Week != ThisWeek()) BeginWeek(false);
  }

 private:
  static constexpr EntityId StarterPack = PracticeStock::StarterPack, Collection = PracticeStock::Collection;
  static constexpr EntityId Phone = 402, Mobile = 403;  // payment methods
  // Gifts is a base to which the number of gems is added: the gifts of 20 and 50 gems get the ids
  // 440 and 470. New ids must stay clear of these.
  static constexpr EntityId Banner = 415, Special = 416, HullBanner = 417, TrainerBanner = 418, Gifts = 420;
  static constexpr int DaysOfWeek = 7;
  static constexpr const char* StoreNews = "New in the store";
  static constexpr std::pair<std::string_view, std::string_view> Regions[] = {
      // Players from other countries get the first region.
      {"de", "Germany"},
      {"fr", "France"},
      {"gb", "Great Britain"}};
  // What has to outlast a sign-in. A new field must also be named in RECORD, like the others.
  struct Sold {
    bool HasStarterPack = false, HasCollection = false, HasAny = false, WasTold = false;
    std::map<EntityId, int> GiftDays;  // day on which each gift was last taken
    std::set<EntityId> LevelOffers;
    // The initial -1 lets BeginWeek tell a new player from one who returns in a later week.
    int Week = -1;  // last week whose offer the player has seen
    RECORD(HasStarterPack, HasCollection, HasAny, WasTold, GiftDays, LevelOffers, Week)
  };
  struct LevelOffer {
    EntityId Id;
    int Level, Crates;
    double Price;
  };
  // Id, level from which the offer is shown, number of crates, price in EUR. BeginWeek reduces the
  // entry at index 1, so the order of the entries matters.
  static constexpr LevelOffer LevelOffers[] = {
      {430, 1, 15, 0.99}, {PracticeStock::OfferOfTheWeek, 3, 30, 1.99}, {432, 5, 50, 2.99}};

  // Falls back to the first region for an unknown key, so "us" becomes "de". The comparison is
  // exact, which is why the answer to UserRegionEvent turns the key into lower case first.
  void ShareRegion(const std::string& wanted) {
    const bool isKnown = std::ranges::any_of(Regions, [&](auto& region) { return region.first == wanted; });
    const auto own = Player.Kept<UserRegionComponent>();
    own->Region = isKnown ? wanted : Regions[0].first;
    if (!Player.User().HasComponentOf<UserRegionComponent>()) return void(Client.Add(Player.User(), own));
    // The kept component already holds the new region, so the change itself has nothing left to
    // write.
    Client.Change<UserRegionComponent>(Player.User(), [](auto&) {});
  }

  ComponentPointer Method(std::string_view provider, std::string_view kind, std::string_view title) const {
    return Make<PaymentMethodInfo>([&](auto& method) {
      std::tie(method.Provider, method.Kind, method.Title) = std::tuple(provider, kind, Words(title));
    });
  }

  // Separate from ShareAccount because RefuseNumber withdraws both phone methods and calls this to
  // bring them back.
  void SharePhones() {
    Player.Share(Phone, "payment method",
                 {Method("practice", PaymentMethodKinds::FixedPhone, "Practice phone 555 010 0100, up to 5 EUR")});
    Player.Share(Mobile, "payment method",
                 {Method(PaymentMethodKinds::InternationalPhone, PaymentMethodKinds::InternationalPhone,
                         "Practice mobile 49 555 010 0100, up to 5 EUR")});
  }

  // Returns the entity so that callers can attach an end time or badges. The OfferAmount set here
  // is also what TotalOf reads at the sale, so it decides how many gems the player gets.
  ServerEntity& ShareOffer(EntityId id, double price, std::int64_t count, std::int64_t bonus) {
    return Player.Share(
        id, "offer",
        {Make<OfferPrice>([=](auto& money) { std::tie(money.Currency, money.Amount) = std::pair("EUR", price); }),
         Make<OfferMultipliers>(),
         Make<OfferAmount>([=](auto& amount) { std::tie(amount.Count, amount.Bonus) = std::pair(count, bonus); }),
         Make<OfferDescription>([](auto& shown) { shown.Icon = "gem"; })});
  }

  /// Shares the offers that end at midnight.
  void ShareOffersOfToday() {
    // One end time serves both the offer of the day and the starter pack. It is made anew on each
    // call, which moves the end to the next midnight.
    const auto end = Make<OfferEndTime>([this](auto& time) { time.End = Midnight(); });
    Client.Add(ShareOffer(PracticeStock::OfferOfToday, 9.99, 1300, 200), end);
    if (!sold->HasStarterPack) ShareSpecialOffer(end);
    if (!sold->HasCollection) ShareCollection();
  }

  // The pack can be bought once, and Deliver withdraws it after the sale. The 25 percent are only
  // a badge: the price of 2.99 is not calculated from them.
  void ShareSpecialOffer(const std::shared_ptr<OfferEndTime>& end) {
    ServerEntity& offer = ShareOffer(StarterPack, 2.99, 500, 0);
    Client.Change<OfferDescription>(offer, [this](auto& shown) {
      std::tie(shown.Icon, shown.Title, shown.Text) = std::tuple("gem", Words("Starter pack"), Words("500 gems, once"));
    });
    Client.Add(offer, end);
    Client.Add(offer, Make<OfferBadgeNumber>());
    Client.Add(offer, Make<OfferBadges>([](auto& badges) { badges.Percent = 25, badges.Highlighted = true; }));
    Client.Add(offer, Make<SpecialOfferMarker>());
  }

  /// Offers gems and a crate. A player who has never bought anything gets twice the gems.
  void ShareCollection() {
    Player.Share(
        Collection, "bundle",
        {Make<OfferPrice>([](auto& price) { std::tie(price.Currency, price.Amount) = std::pair("EUR", 3.99); }),
         Make<OfferAmount>([](auto& gems) { gems.Count = 550; }),
         Make<OfferDescription>([this](auto& shown) { shown.Icon = "crate", shown.Title = Words("Crate with gems"); }),
         Make<OfferContents>([](auto& goods) { goods.Ids = {PracticeStock::Crate}; }), Make<SortOrderComponent>(),
         Make<FirstPurchaseMarker>(), Make<OfferTimerComponent>([this](auto& timer) {
           // This is a remaining time and not a moment like OfferEndTime, so it has to be
           // calculated at the time of sharing.
           timer.Duration = static_cast<float>(Player.Later.UntilDay(Today() + 1));
         })});
  }

  /// Shares an offer that the garage shows from its level on. Each can be bought once.
  void ShareLevelOffer(const LevelOffer& offer) {
    constexpr int aboveAll = 100;
    ServerEntity& shared =
        Player.Share(offer.Id, "offer of crates",
                     {Make<OfferLevelWindow>([&](auto& window) { window.From = offer.Level, window.To = aboveAll; }),
                      Make<OfferContent>([&](auto& content) { content.Items.Add(PracticeStock::Crate, offer.Crates); }),
                      Make<OfferTitle>([this](auto& title) { title.Name = Words("Crates"); }),
                      Make<OfferSortKey>([&](auto& key) { key.Order = offer.Level; }),
                      Make<OfferPrice>([&](auto& price) { price.Currency = "EUR", price.Amount = offer.Price; })});
    // Sharing starts without the mark, so an earlier purchase has to be marked again.
    if (sold->LevelOffers.contains(offer.Id)) Client.Add(shared, Make<OfferBoughtMarker>());
  }
  // The crates come at once, without the pause and the receipt of the other sales. The purchase
  // still counts as the first one, so the collection is no longer doubled afterwards.
  void SellLevelOffer(const Targets& targets) {
    for (const LevelOffer& offer : LevelOffers) {
      // The insertion doubles as the check: it fails for an offer that was already bought, so a
      // repeated event brings no second set of crates. It must stay behind the test of the
      // targets, or offers that were not chosen would be recorded as bought.
      if (!Has(targets, offer.Id) || !sold->LevelOffers.insert(offer.Id).second) continue;
      CountPurchase();
      Client.Add(Client.Get(offer.Id), Make<OfferBoughtMarker>());
      PracticeStock::Of(Player).Reward(PracticeStock::Crate, offer.Crates);
    }
  }

  /// Reduces one of the level offers for a week. In the next week, the player can buy this offer again. A window
  /// announces it at a sign-in, but does not interrupt a player who is in the menu at midnight.
  void BeginWeek(bool isSignIn) {
    constexpr const LevelOffer& reduced = LevelOffers[1];
    // A week is new only if an earlier one was recorded. On the very first sign-in the old value
    // is -1, and on a second sign-in in the same week both values are equal, so neither erases a
    // purchase or announces the offer.
    const int before = std::exchange(sold->Week, ThisWeek());
    const bool isNew = before >= 0 && before != sold->Week;
    if (isNew) sold->LevelOffers.erase(reduced.Id);
    // Comes after the erasure, because ShareLevelOffer marks the offer as bought if its id is
    // still in the set.
    ShareLevelOffer(reduced);
    ServerEntity& offer = Client.Get(reduced.Id);
    // The end is the first day of the next week. On day 20003 the week is 2857, so the offer ends
    // when day 2858 * 7 = 20006 begins.
    Client.Add(offer, Make<OfferEndTime>([this](auto& time) { time.End = BeginOf((sold->Week + 1) * DaysOfWeek); }));
    Client.Add(offer, Make<DiscountFraction>([](auto& discount) { discount.Fraction = 0.3f; }));
    if (isNew && isSignIn && Player.Level() >= reduced.Level) Client.Add(offer, Make<UnannouncedOfferMarker>());
  }
  // Weeks change on day numbers divisible by 7, whatever weekday that is.
  int ThisWeek() const { return Today() / DaysOfWeek; }

  // The special is the first item with a usual price above 0. The list must contain at least one
  // such item, because the result of the search is dereferenced directly.
  static const PracticeItem& SpecialItem() {
    return *std::ranges::find_if(PracticeItem::All(), [](auto& item) { return item.UsualPrice > 0; });
  }
  /// Offers a special for money, too.
  void ShareSpecial() {
    Player.Share(
        Special, "offer",
        {Make<OfferPrice>([](auto& price) { price.Currency = "EUR", price.Amount = 2.49; }),
         Make<OfferDescription>(
             [this](auto& shown) { shown.Icon = SpecialItem().Icon, shown.Title = Words(SpecialItem().Name); }),
         Make<TitledOfferMarker>(), Make<OfferItemCounts>([](auto& goods) { goods.Counts.Add(SpecialItem().Id, 1); })});
    // Links the item's own entry to the offer for money. OnStockChanged removes this link when the
    // item is owned.
    Client.Add(Client.Get(SpecialItem().Id), Make<OfferReference>([](auto& reference) { reference.Offer = Special; }));
  }
  // Ownership is checked here, after the pause, because the player may have obtained the item in
  // the meantime. The offer is not withdrawn here but in OnStockChanged.
  void SellSpecial() {
    if (PracticeStock::Of(Player).Owned(SpecialItem().Id)) return SendRefusal();
    CountPurchase();
    SendReceipt();  // first, so that the reward appears above the receipt
    PracticeStock::Of(Player).Reward(SpecialItem().Id, 1);
  }

  /// Advertises the store: on its button, on its pages, on the home screen, and once in a window.
  void ShareNews() {
    // In seconds, so the window comes half an hour after the sign-in.
    constexpr float timeUntilNotice = 1800;
    ServerEntity& user = Player.User();
    Client.Add(user, Make<StoreLevelComponent>([](auto& level) { level.Required = "1"; }));
    Client.Add(user, Make<StoreNewsComponent>());
    Client.Add(
        user, Make<PromotionTextsComponent>([](auto& promotion) {
          promotion.Texts.Tables = {{{"en", "Here you pay with play money"}, {"de", "Hier zahlst du mit Spielgeld"}}};
        }));
    Player.Share(Banner, "banner",
                 {Make<StoreModeComponent>(), Make<BannerFrontQuotaMarker>(), Make<BannerHolder>([this](auto& banner) {
                    banner.Data.Title = Words(StoreNews);
                    banner.Data.TextKey = Words("Texts/StoreNews");  // a text for each language
                    AddPicture(banner.Data);
                    banner.Data.ClickAction = "store";
                  }),
                  Make<PictureKeyComponent>([](auto& badge) { badge.Key = "Pictures/Gift"; })});
    Player.Share(TrainerBanner, "banner", {Make<BannerHolder>([this](auto& banner) {
                   banner.Data.Title = Words("Questions? Talk to the trainer");
                   AddPicture(banner.Data);
                   banner.Data.ClickAction = "chat:/talk Trainer";
                 })});
    Player.Share(HullBanner, "banner", {Make<BannerHolder>([this](auto& banner) {
                   banner.Data.Title = Words("Stronger hulls");
                   banner.Data.ImageKey = "Pictures/SiegeHull";
                   banner.Data.ClickAction = "kind:hull";
                 })});
    Player.Later.After(timeUntilNotice, [this] {
      // The flag is set only when the time is up, so a shorter visit does not use up the single
      // announcement.
      if (std::exchange(sold->WasTold, true)) return;
      // Chosen now and not at the sign-in, because the starter pack may have been sold and
      // withdrawn since then.
      const EntityId best = sold->HasStarterPack ? PracticeStock::OfferOfToday : StarterPack;
      Client.Add(Client.Get(best), Make<OfferNoticeComponent>());
    });
  }

  /// The game downloads the picture from the practice server, or takes it from its own content.
  static void AddPicture(BannerData& banner) {
    banner.ImageUrl = PracticeWeb::PictureAddress();
    if (banner.ImageUrl.empty()) banner.ImageKey = "Pictures/PracticeGround";
  }

  // A gift can be taken once a day. Days are compared for equality, so an entry from an earlier
  // day has no effect and needs no clean-up.
  void ShareGifts() {
    for (int gems : {50, 20}) {
      const EntityId id = Gifts + gems;
      ServerEntity& gift =
          Player.Share(id, "gift", {Make<GiftCountsComponent>([=](auto& gift) { gift.First = gems; })});
      const auto taken = sold->GiftDays.find(id);
      if (taken != sold->GiftDays.end() && taken->second == Today()) MarkAsTaken(gift, gems);
    }
    TellOfGifts();
  }
  void MarkAsTaken(ServerEntity& gift, int gems) {
    Client.Add(gift, Make<ClaimedMarker>([=](auto& claimed) { claimed.Count = gems; }));
  }
  /// Shows on the store's button and banner whether a gift is waiting.
  void TellOfGifts() {
    // These amounts must match those in ShareGifts, since each gift is looked up by its id. The
    // banner must be shared by now, too.
    const bool isWaiting = std::ranges::any_of(std::array{50, 20}, [this](int gems) {
      return !Client.Get(Gifts + gems).template HasComponentOf<ClaimedMarker>();
    });
    ServerEntity& user = Player.User();
    // The icon on the user records what was shown last, so the banner changes only when the answer
    // does. At a sign-in with both gifts taken there is no icon yet, and the title from ShareNews
    // stays.
    if (user.HasComponentOf<StoreIconComponent>() == isWaiting) return;
    ServerEntity& banner = Client.Get(Banner);
    Client.Change<BannerHolder>(
        banner, [=, this](auto& shown) { shown.Data.Title = Words(isWaiting ? "Free gems in the store" : StoreNews); });
    Client.Send(Make<BannerChangedEvent>(), {&banner});
    if (!isWaiting) return Client.Remove<StoreIconComponent>(user);
    Client.Add(user, Make<StoreIconComponent>([](auto& icon) { icon.Key = "gift"; }));
  }
  // The id comes from the event and may belong to another entity, so only an unclaimed entity with
  // gift counts is accepted. The mark has to be set before TellOfGifts, which looks for gifts
  // without it.
  void GiveGift(EntityId id) {
    ServerEntity* gift = Client.Find(id);
    if (!gift || !gift->HasComponentOf<GiftCountsComponent>() || gift->HasComponentOf<ClaimedMarker>()) return;
    const int gems = gift->GetComponentOf<GiftCountsComponent>().First;
    Player.ChangeBalance({.Gems = gems});
    sold->GiftDays[id] = Today();
    MarkAsTaken(*gift, gems);
    TellOfGifts();
  }

  template <class E>
  void Sell() {
    Answer<E>([this](E&, const Targets& targets) { Deliver(targets); });
  }

  // Uses the first target that has an amount. No value means that no offer of gems is among the
  // targets, which Deliver treats as a refusal.
  static std::optional<std::int64_t> TotalOf(const Targets& targets) {
    for (const auto& target : targets) {
      if (target->HasComponentOf<OfferAmount>()) return target->GetComponentOf<OfferAmount>().Total();
    }
    return std::nullopt;
  }

  static bool Has(const Targets& targets, EntityId offer) {
    return std::ranges::any_of(targets, [=](auto& target) { return target->Id() == offer; });
  }

  void Deliver(const Targets& targets) {
    // Tested before the total, because the special carries no OfferAmount and would be refused
    // below.
    if (Has(targets, Special)) return Player.Later.After(1, [this] { SellSpecial(); });
    const auto total = TotalOf(targets);
    if (!total) return Refuse();
    const bool isStarterPack = Has(targets, StarterPack), isCollection = Has(targets, Collection);
    // The total and the two flags are copied, so the delayed function does not depend on the
    // targets, which may be withdrawn by then.
    Player.Later.After(1, [=, this] {
      // Checked after the pause and not before it: if the player pays twice within a second, the
      // first payment sets the flag and the second is refused.
      if (isStarterPack && std::exchange(sold->HasStarterPack, true)) return SendRefusal();
      if (isStarterPack) Client.Unshare(StarterPack);
      if (isCollection && std::exchange(sold->HasCollection, true)) return SendRefusal();
      if (isCollection) Client.Unshare(Collection);
      // Comes after the refusals, so that a refused payment does not use up the advantage of the
      // first purchase.
      const bool isFirst = CountPurchase();
      Player.ChangeBalance({.Gems = isCollection && isFirst ? 2 * *total : *total});
      SendReceipt();
      if (isCollection) PracticeStock::Of(Player).Reward(PracticeStock::Crate, 1);
    });
  }
  /// Accepts only the practice number, so that players type no real one. A phone cannot pay large amounts.
  void PayByPhone(const PhonePaymentEvent& payment, const Targets& targets) {
    constexpr double most = 5;  // EUR
    // Only the end of the number is compared, so it is accepted with a country prefix or without
    // one.
    if (!payment.Number.ends_with("5550100100")) return Player.Later.After(1, [this] { RefuseNumber(); });
    // One target with a price of at most 5 EUR is enough, and targets without a price are passed
    // over. An offer for 4.99 passes, one for 9.99 is refused, and that refusal does not count as
    // a wrong number.
    const bool isCheap = std::ranges::any_of(targets, [](auto& target) {
      const auto* price = target->template TryGetComponentOf<OfferPrice>();
      return price && price->Amount <= most;
    });
    isCheap ? Deliver(targets) : Refuse();
  }
  /// After three wrong numbers, phones cannot pay for a minute.
  void RefuseNumber() {
    constexpr int mostWrong = 3;
    constexpr double pause = 60;  // seconds
    TellUser(Make<PhoneRetryEvent>());
    // The count is not reset by a correct number or by the pause, so the methods disappear at the
    // third, sixth and ninth wrong number.
    if (++wrongNumbers % mostWrong != 0) return;
    for (EntityId method : {Phone, Mobile}) Client.Unshare(method);
    Player.Later.After(pause, [this] { SharePhones(); });
  }
  /// Returns whether this is the player's first purchase.
  bool CountPurchase() {
    if (std::exchange(sold->HasAny, true)) return false;
    Client.Remove<FirstPurchaseMarker>(Player.User());
    return true;
  }
  void SendReceipt() {
    TellUser(Make<PurchaseDoneEvent>([this](auto& done) { done.Code = FormatText("P-{0:000}", ++receipts); }));
  }

  void Refuse() {
    Player.Later.After(1, [this] { SendRefusal(); });
  }
  void SendRefusal() {
    TellUser(Make<PurchaseFailedEvent>([](auto& failed) { failed.Code = 1; }));
  }

  void Exchange(std::int64_t spent) {
    // A count of zero, a negative one, which would turn gems out of coins, or one beyond the
    // balance is ignored without an answer to the game.
    if (spent < 1 || spent > Player.User().GetComponentOf<SecondaryBalanceComponent>().Amount) return;
    // Rounded like the amount in the form, although `float` loses digits of large amounts.
    const std::int64_t coins = TruncToInt64(static_cast<float>(spent) * PracticeStock::CoinsOfGem);
    Player.ChangeBalance({.Coins = coins, .Gems = -spent});
  }

  // Both start at zero with each new desk and are not kept like the Sold record.
  int receipts = 0, wrongNumbers = 0;
  std::shared_ptr<Sold> sold;
};
PRACTICE_DESK(5, StoreDesk);

}  // namespace

}  // namespace game
