#include "app/practice/practice_stock.h"
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "model/items/item_events.h"

namespace game {
namespace {

struct Prize {
  EntityId Item;
  int Count, Price;
  const char *Title, *Kind, *Icon;
};
constexpr Prize Prizes[] = {{PracticeStock::Forest, 1, 500, "Forest", "Paint", "paint"},
                            {PracticeStock::Crate, 5, 800, "5 crates", "Container", "crate"},
                            {PracticeStock::HeavyGun, 1, 2000, "Heavy gun", "Weapon", "turret"}};

/// A competition of two sides, with prizes for the user to choose from.
class CompetitionDesk : public PracticeDesk {
 public:
  explicit CompetitionDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<PrizeChosenEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) Sell(targets[0]->Id() - FirstPrize);
    });
  }

  void ShareAccount() override {
    ShareSide(Blue, "Blue", "#4DA3FF");
    ShareSide(Red, "Red", "#FF5A4D");
    Player.Share(Competition, "competition",
                 {Make<ScoresComponent>([](auto& scores) {
                    scores.Total = 94'100;
                    scores.Scores = {{Blue, 48'200}, {Red, 45'900}};
                  }),
                  Make<OwnParticipantLink>([](auto& link) { link.Participant = Blue; }),
                  Make<MembershipComponent>([](auto& member) { member.Kind = MembershipComponent::Member; })});
    for (int i = 0; i < std::ssize(Prizes); ++i) SharePrize(i, Prizes[i]);
  }
  void OnAccountShared() override {
    Client.Send(Make<ContributionEvent>([](auto& brought) {
                  brought.Amount = 1'240;
                  brought.Source = "Your last battle";
                }),
                {&Client.Get(Competition)});
  }

 private:
  static constexpr EntityId Competition = 870, Blue = 871, Red = 872, FirstPrize = 874;

  void ShareSide(EntityId id, const char* name, const char* colour) {
    Player.Share(id, "side", {Make<ParticipantInfoComponent>([&](auto& side) {
                   side.IconKey = "shield";
                   side.Name = name;
                   side.ColourHtml = colour;
                 })});
  }
  void SharePrize(int number, const Prize& offered) {
    Player.Share(FirstPrize + number, "prize", {Make<CompetitionPrizeComponent>([&](auto& prize) {
                   prize.Order = number;
                   prize.Title = offered.Title;
                   prize.Description = offered.Kind;
                   prize.Price = FormatNumber(offered.Price, "#,##0");
                   prize.IconKey = offered.Icon;
                 })});
  }
  /// What he cannot pay, or has, stays there.
  void Sell(EntityId number) {
    if (number < 0 || number >= std::ssize(Prizes) || !Client.Find(FirstPrize + number)) return;
    const Prize& chosen = Prizes[number];
    if (!PracticeStock::Of(Player).Buy(chosen.Item, chosen.Count, chosen.Price)) return;
    Client.Unshare(FirstPrize + number);
    Client.Send(Make<RewardsReceivedEvent>([&](auto& got) {
                  got.Items = {{chosen.Item, chosen.Count}};
                }),
                {&Player.User()});
  }
};
PRACTICE_DESK(14, CompetitionDesk);

}  // namespace
}  // namespace game
