#include "app/practice/practice_desk.h"
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"

namespace game {
namespace {

/// A competition of two sides, with prizes for the user to choose from.
class CompetitionDesk : public PracticeDesk {
 public:
  explicit CompetitionDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<PrizeChosenEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) Client.Unshare(targets[0]->Id());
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
    SharePrize(1, "Forest", "Paint", "500", "paint");
    SharePrize(2, "5 crates", "Container", "800", "crate");
    SharePrize(3, "Heavy gun", "Weapon", "2,000", "turret");
  }
  void OnAccountShared() override {
    Client.Send(Make<ContributionEvent>([](auto& brought) {
                  brought.Amount = 1'240;
                  brought.Source = "Your last battle";
                }),
                {&Client.Get(Competition)});
  }

 private:
  static constexpr EntityId Competition = 870, Blue = 871, Red = 872, FirstPrize = 873;

  void ShareSide(EntityId id, const char* name, const char* colour) {
    Player.Share(id, "side", {Make<ParticipantInfoComponent>([&](auto& side) {
                   side.IconKey = "shield";
                   side.Name = name;
                   side.ColourHtml = colour;
                 })});
  }
  void SharePrize(int order, const char* title, const char* kind, const char* price, const char* icon) {
    Player.Share(FirstPrize + order, "prize", {Make<CompetitionPrizeComponent>([&](auto& prize) {
                   prize.Order = order;
                   prize.Title = title;
                   prize.Description = kind;
                   prize.Price = price;
                   prize.IconKey = icon;
                 })});
  }
};
PRACTICE_DESK(14, CompetitionDesk);

}  // namespace
}  // namespace game
