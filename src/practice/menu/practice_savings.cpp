/*
 * Runs savings rounds in which the user and two players from PracticePlayer::Others collect cells
 * towards a goal of 10 each. Cells come from battles, from a purchase or as a gift from the user;
 * these paths change the amounts through Save and then let PayOut decide whether the round is
 * over. Begin shares the members and the offer, and End withdraws them and schedules the next
 * Begin after a pause. The shared offer doubles as the sign that a round is running, so code that
 * touches the other members checks IsComplete first.
 */
#include <algorithm>

#include "account/notices/request_notices.h"
#include "menus/results/result_tables.h"
#include "menus/savings/savings_group.h"
#include "model/items/entity_looks.h"
#include "model/user/user_components.h"
#include "practice/practice_stock.h"
#include "practice/practice_web.h"
#include "ui/buttons/link_opener.h"
#include "ui/lists/entry_value_event.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

/// Shares a savings group of three players, from the user's second battle on. When all have enough cells, the user gets
/// a crate, and the next group begins with other players.
class SavingsDesk : public PracticeDesk {
 public:
  explicit SavingsDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<PoolGiveEvent>([this](auto& gift, auto&) { Give(gift.Member); });
    AnswerAbout<PurchaseItemSecondaryEvent>([this](auto&, EntityId item) {
      if (item == Offer) Sell();
    });
  }

  // The limit of 2 matches OnBattleFought, so a sign-in shares a round only if one had already
  // begun.
  void ShareAccount() override {
    group = Player.Kept<Group>();
    if (group->Battles >= 2) Begin();
  }

  // The user gets one cell for 500 points, but at least one: 1700 points bring 3 cells, 200 points
  // bring 1. Begin has to come before Save, which changes the component that AddMember attaches.
  // During the pause between rounds only the user saves, because the other members are not shared
  // then.
  void OnBattleFought(const IdLookupTables& result) override {
    if (++group->Battles < 2) return;
    if (group->Battles == 2) Begin();
    Save(PracticePlayer::UserId, std::max(result.Personal.GainedPoints / PointsOfACell, 1));
    if (!IsComplete()) return;
    for (EntityId id : Savers) Save(id, 3);
    PayOut();
  }

 private:
  static constexpr EntityId Savers[] = {980, 981};  // the other members
  static constexpr EntityId Offer = 982;
  static constexpr int Goal = 10, Most = 50, PointsOfACell = 500;
  static constexpr int OfferedCells = 5, GemsOfACell = 4;
  static constexpr double PauseBetweenGroups = 3;  // seconds
  struct Group {
    int Battles = 0;
    int Number = 0;  // of earlier groups
    RECORD(Battles, Number)
  };

  void Begin() {
    for (int i = 0; i < std::ssize(Savers); ++i) {
      // Each round moves on by two names and wraps at the end of the list: round 0 takes entries 0
      // and 1, round 3 takes 6 and 7, modulo the list's length.
      const std::size_t saver = (2 * group->Number + i) % std::size(PracticePlayer::Others);
      AddMember(Player.Share(Savers[i], "saver", {Make<NameTextComponent>([=](auto& name) {
                               name.Text = PracticePlayer::Others[saver].Name;
                             })}));
    }
    // End leaves the user's member components in place, so they are added once, while the other
    // two members are shared anew for each round.
    if (!Player.User().HasComponentOf<PoolMemberComponent>()) AddMember(Player.User());
    Client.Add(Player.User(), Make<PoolRangeComponent>([](auto& range) { range.Most = Most; }));
    Player.Share(Offer, "cells", {Make<PoolOfferComponent>([](auto& offer) {
                   offer.Quantity = OfferedCells;
                   offer.Price = OfferedCells * GemsOfACell;
                 })});
    ShowOwnCells();
  }
  void AddMember(ServerEntity& member) {
    Client.Add(member, std::make_shared<PoolGroupComponent>(member.Id()));
    Client.Add(member, Player.Kept<OwnAmountComponent>({}, member.Id()));
    Client.Add(member, Make<GoalComponent>([](auto& goal) { goal.Amount = Goal; }));
    Client.Add(member, Make<PoolMemberComponent>());
    Client.Add(member, Make<PoolRateComponent>([](auto& rate) { rate.Multiplier = GemsOfACell; }));
  }

  /// Ends the group. The user keeps the cells that are left, and waits for other players.
  void End() {
    // The next round uses the same ids for other players, who would otherwise start with the old
    // cells.
    for (EntityId id : Savers) {
      Client.Unshare(id);
      Player.Kept<OwnAmountComponent>({}, id)->Amount = 0;
    }
    // From here on IsComplete returns false, so sales and gifts are ignored until Begin shares the
    // offer again.
    Client.Unshare(Offer);
    Client.Remove<PoolRangeComponent>(Player.User());
    ++group->Number;
    Player.Later.After(PauseBetweenGroups, [this] { Begin(); });
  }
  // Returns whether a round is running, that is, whether the offer is shared. It says nothing
  // about the goals, which PayOut checks.
  bool IsComplete() const { return Client.Find(Offer) != nullptr; }

  void ShowOwnCells() {
    // A purchase must fit as a whole: with 45 cells it is still possible, with 46 it is not.
    const bool isFull = AmountOf(PracticePlayer::UserId) + OfferedCells > Most;
    Client.Mark<PoolClosedMarker>(Player.User(), isFull);  // the user cannot buy more
    ShowProgress();
  }

  /// Writes the user's cells on the notice about savings, if the notice is visible. The line and the icon are green
  /// when the user has enough cells.
  void ShowProgress() {
    constexpr EntityId noticeId = 952;  // shared by NoticeDesk
    ServerEntity* notice = Client.Find(noticeId);
    if (!notice) return;
    Client.Replace(*notice, Make<NoticeCaptionComponent>([this](auto& caption) {
      caption.Format = Words("{0} of {1} cells");
      caption.First = FormatNumber(AmountOf(PracticePlayer::UserId));
      caption.Second = FormatNumber(Goal);
    }));
    const bool isReady = AmountOf(PracticePlayer::UserId) >= Goal;
    Client.Mark<SecondLookMarker>(*notice, isReady);
    Client.Mark<MarkedIconMarker>(*notice, isReady);
    Client.Mark<ActiveIconMarker>(*notice, isReady);
    Client.Replace(*notice, Make<IconKeyComponent>([](auto& icon) { icon.Key = "savings"; }));
    Client.Replace(*notice, Make<TextColoursComponent>([](auto& colours) {
      std::tie(colours.ColourA, colours.ColourB) = std::tuple(UiSurface::Text, UiSurface::Own);
    }));
    const std::string page = PracticeWeb::AddressOf("savings");
    Client.Mark<LinkComponent>(*notice, !page.empty(), [&](auto& link) { link.Url = page; });
  }

  void Sell() {
    constexpr int price = OfferedCells * GemsOfACell;
    // The balance comes last in the condition, so no gems are taken when the round is paused or
    // the cells do not fit. Five cells cost 20 gems.
    if (!IsComplete() || AmountOf(PracticePlayer::UserId) + OfferedCells > Most ||
        !Player.ChangeBalance({.Gems = -price}))
      return;
    Save(PracticePlayer::UserId, OfferedCells);
    PayOut();
  }

  // Takes cells away when the count is negative. The amount stays within 0 and 50, so a gain
  // beyond that is lost: 48 and 5 make 50.
  void Save(EntityId id, std::int64_t cells) {
    ServerEntity& member = Client.Get(id);
    Client.Change<OwnAmountComponent>(
        member, [=](auto& own) { own.Amount = std::clamp<std::int64_t>(own.Amount + cells, 0, Most); });
    Client.Send(Make<EntryValueEvent>(), {&member});
    if (id == PracticePlayer::UserId) ShowOwnCells();
  }

  std::int64_t AmountOf(EntityId id) const { return Client.Get(id).GetComponentOf<OwnAmountComponent>().Amount; }

  // Gives what the member lacks, but only from the cells the user has beyond the goal. With 14
  // cells and a member at 8, min(2, 4) moves 2 cells; with 10 cells or fewer, the user gives
  // nothing.
  void Give(EntityId member) {
    if (!IsComplete() || !std::ranges::count(Savers, member)) return;
    const std::int64_t cells = std::min(Goal - AmountOf(member), AmountOf(PracticePlayer::UserId) - Goal);
    if (cells <= 0) return;
    Save(PracticePlayer::UserId, -cells);
    Save(member, cells);
    PayOut();
  }

  // Call this only while a round is running, because it reads the amounts of the other members.
  // The user pays 10 cells and keeps the rest: 13 cells leave 3 for the next round.
  void PayOut() {
    const auto isMissing = [&](EntityId id) { return AmountOf(id) < Goal; };
    if (isMissing(PracticePlayer::UserId) || std::ranges::any_of(Savers, isMissing)) return;
    Save(PracticePlayer::UserId, -Goal);
    PracticeStock::Of(Player).Reward(PracticeStock::Crate, 1);
    End();
  }

  std::shared_ptr<Group> group;
};
PRACTICE_DESK(16, SavingsDesk);

}  // namespace
}  // namespace game
