#include "menus/store/offer_lists.h"
#include "menus/store/offers/discount_offer.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/offers/offer_contents.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/offers/offer_window.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_carousel.h"
#include "menus/store/store_catalogue.h"
#include "practice/practice_items.h"

namespace game {
namespace {

/// Makes offers cheaper for a while. New players see most of this when they reach a higher level.
class DealsDesk : public PracticeDesk {
 public:
  explicit DealsDesk(PracticePlayer& player) : PracticeDesk(player) {}

  void ShareAccount() override {
    deals = Player.Kept<Deals>();
    OnNewDay();
    ReducePrices();
  }
  void OnNewDay() override {
    AnnouncePromotion();
    ShareForLevel();
  }
  void OnBattleFought(const IdLookupTables&) override { ShareForLevel(); }

 private:
  static constexpr EntityId LargeOffer = 434, Set = 435;
  static constexpr double PromotionDelay = 600, PromotionLength = 3600;  // seconds
  struct Deals {
    double PromotionAt = -PracticeDay::Length;  // seconds of local time: begin of the last promotion
    int SetDay = -1;                            // last day on which the player heard of a set
    RECORD(PromotionAt, SetDay)
  };

  static ComponentPointer EndAt(GameTime end) {
    return Make<OfferEndTime>([=](auto& time) { time.End = end; });
  }

  /// Lowers all prices in money for an hour a day. The store announces it ten minutes before.
  void AnnouncePromotion() {
    const double now = PracticeDay::Start() + Player.Later.Now;
    if (deals->PromotionAt < Today() * PracticeDay::Length) deals->PromotionAt = now + PromotionDelay;
    const double untilBegin = deals->PromotionAt - now, untilEnd = untilBegin + PromotionLength;
    if (untilEnd <= 0 || Player.User().HasComponentOf<OfferQuantity>()) return;
    Client.Add(Player.User(),
               Make<OfferQuantity>([&](auto& promotion) { promotion.Value = Player.Later.In(untilBegin); }));
    Player.Later.After(std::max(untilBegin, 0.0), [=, this] {
      Client.Change<OfferQuantity>(Player.User(), [&](auto& promotion) {
        promotion.Value = Player.Later.In(PromotionLength + std::min(untilBegin, 0.0));
        promotion.PriceFactor = 0.8f, promotion.Active = true;
      });
      Client.Add(Player.User(), Make<StoreExtraComponent>([](auto& extra) { extra.Key = "Money"; }));
    });
    Player.Later.After(untilEnd, [this] { Client.Remove<OfferQuantity, StoreExtraComponent>(Player.User()); });
  }

  /// Adds what the player's level allows. Does nothing for what was already shared today.
  void ShareForLevel() {
    constexpr int levelOfDiscount = 2, levelOfCollection = 3, levelOfSet = 4;
    const int level = Player.Level();
    ServerEntity& today = Client.Get(PracticeStock::OfferOfToday);
    if (level >= levelOfDiscount && !today.HasComponentOf<DiscountFraction>()) {
      Client.Add(today, Make<DiscountFraction>([](auto& discount) { discount.Fraction = 0.25f; }));
      Client.Add(today, Make<DiscountThemeComponent>());
    }
    if (level >= levelOfCollection) AdvertiseCollection();
    if (level >= levelOfSet && !today.HasComponentOf<StoreGroup>()) ShareSet();
    ServerEntity& launcher = Client.Get(PracticeStock::LauncherGun);
    const int needed = PracticeItem::Get(PracticeStock::LauncherGun).Level;
    Client.Mark<NeededValueComponent>(launcher, true, [=](auto& need) { need.Value = needed; });
    Client.Mark<PanelRestrictionComponent>(launcher, level < needed, [](auto& need) { need.ByNumber = true; });
  }

  /// Shows the collection on the home screen, with a list of its contents. Its price falls for the last hour.
  void AdvertiseCollection() {
    ServerEntity* offer = Client.Find(PracticeStock::Collection);
    if (!offer || offer->HasComponentOf<OfferMainItemComponent>()) return;
    Client.Add(*offer, EndAt(Midnight()));
    Client.Add(*offer, Make<OfferMainItemComponent>([this](auto& main) {
      std::tie(main.Item, main.Name, main.Count) = std::tuple(PracticeStock::Crate, Words("Crate"), 1);
    }));
    Player.Later.After(std::max(Player.Later.UntilDay(Today() + 1) - 3600, 0.0), [this] {
      if (ServerEntity* rest = Client.Find(PracticeStock::Collection))
        Client.Add(*rest, Make<DiscountFraction>([](auto& discount) { discount.Fraction = 0.2f; }));
    });
  }

  /// Joins three offers that end at midnight. On each day but the first, their window opens by itself at the first
  /// sign-in, unless the offer of the week has a window at that time.
  void ShareSet() {
    Player.Share(LargeOffer, "offer",
                 {Make<OfferPrice>([](auto& price) { price.Currency = "EUR", price.Amount = 14.99; }),
                  Make<OfferMultipliers>(), Make<OfferAmount>([](auto& gems) { gems.Count = 2000, gems.Bonus = 400; }),
                  Make<OfferDescription>([](auto& shown) { shown.Icon = "gem"; }), EndAt(Midnight())});
    for (EntityId id : {PracticeStock::OfferOfToday, PracticeStock::StarterPack, LargeOffer}) {
      if (ServerEntity* offer = Client.Find(id)) Client.Add(*offer, std::make_shared<StoreGroup>(Set));
    }
    const bool isMidnight = Client.Find(Set) != nullptr;
    const int before = isMidnight ? Today() : std::exchange(deals->SetDay, Today());
    const bool isOtherShown = Client.Get(PracticeStock::OfferOfTheWeek).HasComponentOf<UnannouncedOfferMarker>();
    const bool wasShown = before < 0 || before == Today() || isOtherShown;
    Player.Share(Set, "set",
                 {std::make_shared<StoreGroup>(Set),
                  Make<OfferSetComponent>([=](auto& set) { set.WasShown = wasShown; }), EndAt(Midnight())});
  }

  /// Reduces the prices of crates and of a gun by one percent each hour, until midnight.
  void ReducePrices() {
    constexpr double hour = 3600;
    const double now = PracticeDay::Start() + Player.Later.Now;
    for (EntityId id : {PracticeStock::Crate, PracticeStock::LauncherGun})
      PracticeStock::Of(Player).Reduce(id, static_cast<int>(now / hour) % 24);
    ServerEntity& crate = Client.Get(PracticeStock::Crate);
    Client.Replace(crate, Make<ItemPacksComponent>([&](auto& packs) {
                     for (int size : {5, 10})
                       packs.Prices[size] = size * crate.GetComponentOf<SecondaryPriceComponent>().Price;
                   }));
    Player.Later.After(hour - std::fmod(now, hour) + 1, [this] { ReducePrices(); });
  }

  std::shared_ptr<Deals> deals;
};
PRACTICE_DESK(18, DealsDesk);

}  // namespace
}  // namespace game
