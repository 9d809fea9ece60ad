/*
 * Runs a competition of two sides in the lobby. ShareAccount shares both sides, the scores and,
 * until the player has chosen one, the prizes; it also sets the kept standing, which the later
 * calls use without a check. Each battle then adds the player's points to Blue and a fixed number
 * to Red. A chosen prize goes through Choose, which withdraws the offers before it hands out the
 * reward. Events that can bring the player an item lead to MarkOwned, which offers coins in place
 * of a prize he has got in the meantime.
 */
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/item_reward_panel.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"

namespace game {
namespace {

struct Prize {
  EntityId Item;
  int Count;
  const char *Title, *Kind, *Icon;
};
// The index of a row is the prize's number: row 1, the five crates, is shared as entity 874 + 1 =
// 875 and has the order 1. Choose turns the id back into the index.
constexpr Prize Prizes[] = {{PracticeStock::Forest, 1, "Forest", "Paint", "paint"},
                            {PracticeStock::Crate, 5, "5 crates", "Crate", "crate"},
                            {PracticeStock::HeavyGun, 1, "Heavy gun", "Weapon", "turret"}};

/// Shares a competition of two sides. The player's battles add points to one side, and the player can choose one prize.
class CompetitionDesk : public PracticeDesk {
 public:
  explicit CompetitionDesk(PracticePlayer& player) : PracticeDesk(player) {
    // The first target is the chosen prize. Its id less FirstPrize gives the row, so 876 becomes
    // 2; ids of other entities give numbers that Choose turns down.
    Answer<PrizeChosenEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) Choose(targets[0]->Id() - FirstPrize);
    });
    Answer<PurchaseItemEvent>([this](auto&, auto&) { MarkOwned(); });
    Answer<PurchaseItemSecondaryEvent>([this](auto&, auto&) { MarkOwned(); });
    Answer<OpenContainerEvent>([this](auto&, auto&) { MarkOwned(); });
    Answer<RewardTakenEvent>([this](auto&, auto&) { MarkOwned(); });
  }

  void ShareAccount() override {
    // A player who is not new starts with a last contribution, so he reads "Your last battle"; for
    // a new one the value stays empty.
    standing = Player.Kept<Standing>([&](Standing& standing) {
      if (!Player.IsNew) standing.LastContribution = 1'240;
    });
    ShareSide(Blue, "Blue", "#4DA3FF");
    ShareSide(Red, "Red", "#FF5A4D");
    Player.Share(Competition, "competition",
                 {Player.Kept<ScoresComponent>([](auto& scores) {
                    // The total is the sum of both sides: 48,200 + 45,900 = 94,100. OnBattleFought
                    // keeps it so by adding both gains to it.
                    scores.Total = 94'100;
                    scores.Scores = {{Blue, 48'200}, {Red, 45'900}};
                  }),
                  Make<OwnParticipantLink>([](auto& link) { link.Participant = Blue; }),
                  Make<MembershipComponent>([](auto& member) { member.Kind = MembershipComponent::Member; })});
    // After a choice no prize is shared at later sign-ins. Choose needs the shared entity, so this
    // also rules out a second choice.
    for (int i = 0; i < std::ssize(Prizes) && !standing->HasPrize; ++i) SharePrize(i);
  }
  void OnAccountShared() override { TellContribution(); }
  // Stores the contribution first, because both the change of the scores and TellContribution read
  // it from there. After a first battle with 250 points Blue has 48,450, Red 46,300, and the total
  // is 94,750.
  void OnBattleFought(const IdLookupTables& result) override {
    standing->LastContribution = result.Personal.GainedPoints;
    Client.Change<ScoresComponent>(Client.Get(Competition), [this](ScoresComponent& scores) {
      const std::int64_t own = *standing->LastContribution;
      scores.Scores[Blue] += own;
      scores.Scores[Red] += OthersContribution;
      scores.Total += own + OthersContribution;
    });
    Client.Send(Make<ScoresChangedEvent>(), {&Client.Get(Competition)});
    TellContribution();
  }

 private:
  // The prizes take the ids from FirstPrize on, one for each row of Prizes, so the ids behind it
  // have to stay free.
  static constexpr EntityId Competition = 870, Blue = 871, Red = 872, FirstPrize = 874;
  static constexpr int OthersContribution = 400;  // points that the other side gets during each of the player's battles

  struct Standing {
    std::optional<std::int64_t> LastContribution;  // empty before the first battle
    bool HasPrize = false;
    RECORD(LastContribution, HasPrize)
  };

  // Only an empty contribution counts as no battle. A battle that brought 0 points is still named
  // as the last one.
  void TellContribution() {
    Client.Send(Make<ContributionEvent>([this](auto& brought) {
                  brought.Amount = standing->LastContribution.value_or(0);
                  brought.Source = Words(standing->LastContribution ? "Your last battle" : "No battle yet");
                }),
                {&Client.Get(Competition)});
  }

  void ShareSide(EntityId id, const char* name, const char* colour) {
    Player.Share(id, "side", {Make<ParticipantInfoComponent>([&](auto& side) {
                   side.IconKey = "shield";
                   side.Name = Words(name);
                   side.ColourHtml = colour;
                 })});
  }
  /// Whether the player already owns the prize and would get its price in coins instead.
  bool IsOwned(const Prize& prize) const {
    // Containers can be owned many times, so the crates are not turned into coins.
    return PracticeItem::Get(prize.Item).Kind != PracticeItem::Container && PracticeStock::Of(Player).Owned(prize.Item);
  }
  // An empty price shows that a prize has not been marked yet, so each is shared again only once.
  // Prizes withdrawn after a choice are not found and do not come back.
  void MarkOwned() {
    for (int i = 0; i < std::ssize(Prizes); ++i) {
      const ServerEntity* prize = Client.Find(FirstPrize + i);
      if (prize && IsOwned(Prizes[i]) && prize->GetComponentOf<CompetitionPrizeComponent>().Price.empty())
        SharePrize(i);
    }
  }
  // Serves the first offer as well as the update from MarkOwned. The price has to stay empty while
  // the prize is not owned, since MarkOwned goes by it.
  void SharePrize(int number) {
    const Prize& offered = Prizes[number];
    const bool isOwned = IsOwned(offered);
    Player.Share(FirstPrize + number, "prize", {Make<CompetitionPrizeComponent>([&](auto& prize) {
                   prize.Order = number;
                   prize.Title = Words(offered.Title);
                   prize.Description = Words(isOwned ? "You have it: coins instead" : offered.Kind);
                   if (isOwned) prize.Price = FormatNumber(PracticeItem::Get(offered.Item).Price);
                   prize.IconKey = offered.Icon;
                 })});
  }
  void Choose(EntityId number) {
    // The range is checked first: a number outside it would read past Prizes, and its id could
    // belong to another entity.
    if (number < 0 || number >= std::ssize(Prizes) || !Client.Find(FirstPrize + number)) return;
    // The choice is recorded and the offers are gone before the reward is given, so neither a
    // repeated request nor a call of MarkOwned finds a prize any more.
    standing->HasPrize = true;
    for (int i = 0; i < std::ssize(Prizes); ++i) Client.Unshare(FirstPrize + i);
    PracticeStock::Of(Player).Reward(Prizes[number].Item, Prizes[number].Count);
  }

  std::shared_ptr<Standing> standing;
};
PRACTICE_DESK(14, CompetitionDesk);

}  // namespace
}  // namespace game
