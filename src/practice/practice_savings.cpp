/*
 * Runs a pot of cells for the user and two other members, and turns full shares into crates. The
 * saved battle count decides when it opens: the members are shared at the second battle, or
 * together with the account once that battle has been fought. Battles, purchases and gifts change
 * the amounts through one method, which keeps them in range and updates the notice. Each of these
 * three paths then checks whether a crate is due.
 */
#include <algorithm>

#include "account/notices/request_notices.h"
#include "menus/results/result_tables.h"
#include "menus/savings/savings_group.h"
#include "model/user/user_components.h"
#include "practice/practice_stock.h"
#include "practice/practice_web.h"
#include "ui/buttons/link_opener.h"
#include "ui/lists/entry_value_event.h"

namespace game {
namespace {

/// Shares a savings group of three players, from the user's second battle on. When all have enough cells, the user gets
/// a crate.
class SavingsDesk : public PracticeDesk {
 public:
  explicit SavingsDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<PoolGiveEvent>([this](auto& gift, auto&) { Give(gift.Member); });
    AnswerAbout<PurchaseItemSecondaryEvent>([this](auto&, EntityId item) {
      if (item == Offer) Sell();
    });
  }

  void ShareAccount() override {
    group = Player.Kept<Group>();
    if (group->Battles >= 2) Found();
  }

  void OnBattleFought(const IdLookupTables& result) override {
    if (++group->Battles < 2) return;
    // The members have to be shared before Save can change their amounts. With a higher count,
    // ShareAccount has already done this.
    if (group->Battles == 2) Found();
    // Only whole cells count, but a battle brings at least one: 1700 points give 1700 / 500 = 3
    // cells, and 300 points give 1.
    const int earned = std::max(result.Personal.GainedPoints / PointsOfACell, 1);
    for (EntityId id : Members) Save(id, id == PracticePlayer::UserId ? earned : 3);
    PayOut();
  }

 private:
  // The user has to stay last, because Found uses the same index for this list and for
  // PracticePlayer::Others.
  static constexpr EntityId Members[] = {980, 981, PracticePlayer::UserId};
  static constexpr EntityId Offer = 982;
  static constexpr int Goal = 10, Most = 50, PointsOfACell = 500;
  static constexpr int OfferedCells = 5, GemsOfACell = 4;
  struct Group {
    int Battles = 0;
    RECORD(Battles)
  };

  void Found() {
    for (int i = 0; i < std::ssize(Members); ++i) {
      const EntityId id = Members[i];
      if (id != PracticePlayer::UserId) {
        Player.Share(id, "saver",
                     {Make<NameTextComponent>([=](auto& name) { name.Text = PracticePlayer::Others[i].Name; })});
      }
      ServerEntity& member = Client.Get(id);
      Client.Add(member, std::make_shared<PoolGroupComponent>(id));
      Client.Add(member, Player.Kept<OwnAmountComponent>({}, id));
      Client.Add(member, Make<GoalComponent>([](auto& goal) { goal.Amount = Goal; }));
      Client.Add(member, Make<PoolMemberComponent>());
      Client.Add(member, Make<PoolRateComponent>([](auto& rate) { rate.Multiplier = GemsOfACell; }));
    }
    Client.Add(Player.User(), Make<PoolRangeComponent>([](auto& range) { range.Most = Most; }));
    Player.Share(Offer, "cells", {Make<PoolOfferComponent>([](auto& offer) {
                   offer.Quantity = OfferedCells;
                   offer.Price = OfferedCells * GemsOfACell;
                 })});
    ShowProgress();
  }

  /// Writes the user's cells on the notice about savings, if the notice is visible.
  void ShowProgress() {
    constexpr EntityId noticeId = 952;  // shared by NoticeDesk
    ServerEntity* notice = Client.Find(noticeId);
    if (!notice) return;
    Client.Replace(*notice, Make<NoticeCaptionComponent>([this](auto& caption) {
      caption.Format = Words("{0} of {1} cells");
      caption.First = FormatNumber(AmountOf(PracticePlayer::UserId));
      caption.Second = FormatNumber(Goal);
    }));
    const std::string page = PracticeWeb::AddressOf("savings");
    Client.Mark<LinkComponent>(*notice, !page.empty(), [&](auto& link) { link.Url = page; });
  }

  void Sell() {
    constexpr int price = OfferedCells * GemsOfACell;
    // The limit is checked before the payment, so a purchase that doesn't fit costs nothing: 45
    // cells leave room for 5 more, 46 don't.
    if (AmountOf(PracticePlayer::UserId) + OfferedCells > Most || !Player.ChangeBalance({.Gems = -price})) return;
    Save(PracticePlayer::UserId, OfferedCells);
    PayOut();
  }

  void Save(EntityId id, std::int64_t cells) {
    ServerEntity& member = Client.Get(id);
    Client.Change<OwnAmountComponent>(
        member, [=](auto& own) { own.Amount = std::clamp<std::int64_t>(own.Amount + cells, 0, Most); });
    Client.Send(Make<EntryValueEvent>(), {&member});
    if (id == PracticePlayer::UserId) ShowProgress();
  }

  std::int64_t AmountOf(EntityId id) const { return Client.Get(id).GetComponentOf<OwnAmountComponent>().Amount; }

  void Give(EntityId member) {
    if (group->Battles < 2 || member == PracticePlayer::UserId || !std::ranges::count(Members, member)) return;
    // Gives no more than the member lacks and no more than the user has above the goal. If the
    // member has 6 cells and the user 13, min(4, 3) = 3 cells move, which leaves the user with 10.
    const std::int64_t cells = std::min(Goal - AmountOf(member), AmountOf(PracticePlayer::UserId) - Goal);
    if (cells <= 0) return;
    Save(PracticePlayer::UserId, -cells);
    Save(member, cells);
    PayOut();
  }

  void PayOut() {
    if (std::ranges::any_of(Members, [&](EntityId id) { return AmountOf(id) < Goal; })) return;
    // What exceeds the goal stays for the next crate: 12 cells become 2. One call pays one crate,
    // even if everybody has enough for two.
    for (EntityId id : Members) Save(id, -Goal);
    PracticeStock::Of(Player).Reward(PracticeStock::Crate, 1);
  }

  std::shared_ptr<Group> group;
};
PRACTICE_DESK(16, SavingsDesk);

}  // namespace
}  // namespace game
