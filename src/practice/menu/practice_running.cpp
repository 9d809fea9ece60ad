#include <algorithm>

#include "menus/home/spawned_views.h"
#include "menus/results/result_tables.h"
#include "practice/practice_items.h"
#include "ui/popups/value_notices.h"

namespace game {
namespace {

/// Shares notes for the home screen: the points for the next crate, the active boost, offers that end at midnight, and
/// how many players are online. Begins after the player's first battle.
class RunningDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    crate = Player.Kept<NextCrate>();
    online = 0;
    ShareAll();
  }
  void OnSecond() override { TellOnline(); }
  void OnNewDay() override { ShareAll(); }  // renews the offers
  void OnStockChanged() override { ShareAll(); }
  void OnBattleFought(const IdLookupTables&) override {
    const PersonalResult& earned = Player.User().GetComponentOf<ResultComponent>().Tables.Personal;
    *crate = {earned.ContainerPoints, earned.ContainerLimit};
    ShareAll();
  }

 private:
  static constexpr EntityId Crate = 944, Boost = 948, Offer = 949;

  struct NextCrate {
    int Points = 0, Needed = 0;
    RECORD(Points, Needed)
  };

  void ShareAll() {
    if (crate->Needed == 0) return;
    TellOnline();
    ShareOffer();
    ShareBoost();
    Player.Share(Crate, "next crate",
                 {Make<SpawnedEntryMarker>(), Make<SpawnProgressData>([this](auto& progress) {
                    progress.Done = crate->Points, progress.Total = crate->Needed;
                  }),
                  Make<SpawnAmountData>([this](auto& missing) {
                    missing.Amount = crate->Needed - crate->Points;
                    missing.Item = PracticeStock::Crate;
                  })});
  }

  /// Replaces the number of players when it has changed. The number includes the players of the practice server.
  void TellOnline() {
    const auto isSignedIn = [](const auto& account) { return account->User != nullptr; };
    const auto now = std::ranges::count_if(PracticeAccount::All(), isSignedIn) + std::ssize(PracticePlayer::Others);
    if (crate->Needed == 0 || std::exchange(online, now) == now) return;
    Client.Replace(Player.User(), Make<NoticeValueComponent>([=](auto& count) { count.Value = FormatNumber(now); }));
  }

  void ShareBoost() {
    const PracticeStock& stock = PracticeStock::Of(Player);
    if (!stock.IsMounted(PracticeStock::DoublePoints)) return Client.Unshare(Boost);
    const PracticeItem& item = PracticeItem::Get(PracticeStock::DoublePoints);
    const std::int64_t battles = stock.Owned(item.Id)->GetComponentOf<OwnedQuantityComponent>().Quantity;
    constexpr float never = 0;  // a time in the past has no countdown
    ShareEntry(Boost, item, never, battles, item.Icon);
  }

  void ShareOffer() {
    Client.Unshare(Offer);
    for (const PracticeItem& item : PracticeItem::All()) {
      if (item.Sale != PracticeItem::OnSaleToday || PracticeStock::Of(Player).Owned(item.Id)) continue;
      ShareEntry(Offer, item, Midnight().Seconds - connected,
                 Client.Get(item.Id).GetComponentOf<SecondaryPriceComponent>().Price, "gem");
    }
  }

  void ShareEntry(EntityId id, const PracticeItem& item, float end, std::int64_t amount, const char* icon) {
    Player.Share(id, "running entry",
                 {Make<SpawnedEntryMarker>(), Make<SpawnCountData>([&](auto& entry) {
                    entry.EndTime = end;
                    entry.Name = Words(item.Name);
                  }),
                  Make<SpawnQueryData>([&](auto& shown) { shown.Amount = amount, shown.IconKey = icon; })});
  }

  const float connected = static_cast<float>(Player.Later.Now);  // seconds; the game's own clock began at this time
  std::shared_ptr<NextCrate> crate;
  std::ptrdiff_t online = 0;  // number that the game shows
};
PRACTICE_DESK(19, RunningDesk);

}  // namespace
}  // namespace game
