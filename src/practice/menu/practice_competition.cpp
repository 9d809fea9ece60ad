/*
 * Runs one competition between two sides after another, each up to 100,000 points in total. A
 * battle adds the player's points to the first side and a fixed number to the other; when the
 * limit is reached, the winner is announced, crates are given, and the same entities are shared
 * again with new names and empty scores. `Standing` keeps the last contribution, the open choices
 * and the number of finished competitions, while the scores are kept separately. Choosing a prize
 * uses up one choice, and the prizes disappear with the last one. `ShareAccount` must come before
 * the other calls, since they use the kept standing and the shared competition.
 */
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/reward_window.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"
#include "practice/practice_windows.h"

namespace game {
namespace {

struct Prize {
  EntityId Item;
  int Count;
  const char *Title, *Kind, *Icon;
};
// The index plus `FirstPrize` is the id of the prize's entity, and `Choose` turns the id back into
// the index.
constexpr Prize Prizes[] = {{PracticeStock::Forest, 1, "Forest", "Paint", "paint"},
                            {PracticeStock::Crate, 5, "5 crates", "Crate", "crate"},
                            {PracticeStock::HeavyGun, 1, "Heavy gun", "Weapon", "turret"}};

struct Side {
  const char *Name, *Colour;
};
/// The first side is the player's. The second competition has the second pair, the third has the first pair again.
constexpr Side Sides[][2] = {{{"Blue", "#4DA3FF"}, {"Red", "#FF5A4D"}}, {{"Green", "#7BD66A"}, {"Orange", "#FFA040"}}};

/// Shares a competition of two sides. The player's battles add points to one side, and the player can choose one prize.
/// At 100,000 points the competition ends: the player gets crates, and the next one begins.
class CompetitionDesk : public PracticeDesk {
 public:
  explicit CompetitionDesk(PracticePlayer& player) : PracticeDesk(player) {
    AnswerAbout<PrizeChosenEvent>([this](auto&, EntityId prize) { Choose(prize - FirstPrize); });
  }

  void ShareAccount() override {
    standing = Player.Kept<Standing>([&](Standing& standing) {
      // Fills only a record that is created now: a player who isn't new starts as if a battle had
      // already counted, and so has a side from the start.
      if (!Player.IsNew) standing.LastContribution = 1'240;
    });
    // Turns the old flag into the new count once. The flag is cleared in the same step, so choices
    // earned later are not lost at the next login.
    if (std::exchange(standing->HasPrize, false)) standing->Choices = 0;
    ShareCompetition();
  }
  void OnAccountShared() override { TellContribution(); }
  /// Marks the prizes that the player now owns.
  void OnStockChanged() override {
    for (int i = 0; i < std::ssize(Prizes); ++i) {
      const ServerEntity* prize = Client.Find(FirstPrize + i);
      // An empty price means that the prize was last shared as not owned. The test keeps a prize
      // from being shared again at each later change of stock.
      if (prize && IsOwned(Prizes[i]) && prize->GetComponentOf<CompetitionPrizeComponent>().Price.empty())
        SharePrize(i);
    }
  }
  void OnBattleFought(const IdLookupTables& result) override {
    // Tests whether there was an earlier contribution, not whether it was 0: a first battle
    // without points still fills the value. So the player joins a side, and sees the sides
    // announced, only once.
    if (!std::exchange(standing->LastContribution, result.Personal.GainedPoints)) {
      Client.Add(Player.User(), OwnSide());
      AnnounceSides();
    }
    Client.Change<ScoresComponent>(Client.Get(Competition), [this](ScoresComponent& scores) {
      const std::int64_t own = *standing->LastContribution;
      // With 1,000 points from the player, the total grows by 1,400. From 94,100 it reaches 99,700
      // after four such battles, and the fifth ends the competition at 101,100.
      scores.Scores[Own] += own;
      scores.Scores[Other] += OthersContribution;
      scores.Total += own + OthersContribution;
    });
    if (Scores().Total >= End) EndCompetition();
    // Fetches the entity again, because `EndCompetition` may have replaced it. The events then go
    // to the new competition.
    Client.Send(Make<ScoresChangedEvent>(), {&Client.Get(Competition)});
    TellContribution();
  }

 private:
  // `Other` must follow `Own` directly, since `ShareSides` uses the distance from `Own` as the
  // index of the side.
  static constexpr EntityId Competition = 870, Own = 871, Other = 872, FirstPrize = 874;
  static constexpr std::int64_t End = 100'000;
  static constexpr int OthersContribution = 400;  // points that the other side gets during each of the player's battles

  struct Standing {
    std::optional<std::int64_t> LastContribution;  // empty before the first battle
    int Choices = 1;                               // prizes that the player can still choose
    int Finished = 0;                              // number of earlier competitions
    bool HasPrize = false;                         // only in older files, which have no `Choices`
    RECORD(LastContribution, Choices, Finished, HasPrize)
  };

  const ScoresComponent& Scores() const { return Client.Get(Competition).GetComponentOf<ScoresComponent>(); }
  // A tie counts as a win for the player's side.
  bool HasWon() const { return Scores().Scores.At(Own) >= Scores().Scores.At(Other); }
  int Reward() const { return HasWon() ? 5 : 2; }  // crates
  // Returns a reference to the pair: index 0 is the player's side, 1 the other. Competitions 0 and
  // 2 get Blue and Red, competition 1 gets Green and Orange.
  const Side (&NamesOf(int competition) const)[2] { return Sides[competition % std::size(Sides)]; }
  static ComponentPointer OwnSide() {
    return Make<OwnParticipantLink>([](auto& link) { link.Participant = Own; });
  }

  /// Rewards the player, and starts the next competition. Two windows tell who has won, and who the next sides are.
  void EndCompetition() {
    // Built before anything is reset. The winner, the reward and the names depend on the scores
    // and on `Finished`, which both change below, possibly before the window opens.
    const auto result = Make<RewardListComponent>([this](auto& rewards) {
      rewards.Texts.Title =
          FormatText(Words("Side {0} has won"), Words(NamesOf(standing->Finished)[HasWon() ? 0 : 1].Name));
      rewards.Texts.Subtitle = Words("The competition is over");
      rewards.Texts.IconKey = "shield";
      rewards.LineWithoutBonus = Words(HasWon() ? "Your side gets" : "Your side still gets");
      rewards.Items.Add(PracticeStock::Crate, Reward());
    });
    PracticeWindows::Of(Player).Await([=, this] { Client.Add(Player.User(), result); });
    AnnounceSides();
    // Has to stay above the reset, because `Reward` compares the scores: 5 crates for a win, 2 for
    // a defeat. Afterwards both sides would have 0, which counts as a win.
    PracticeStock::Of(Player).Give(PracticeStock::Crate, Reward());
    // An unused choice is carried over, so a player who has not chosen yet can now choose two
    // prizes.
    ++standing->Choices;
    ++standing->Finished;
    // `ShareCompetition` adds the link again, since there is a last contribution by now.
    Client.Remove<OwnParticipantLink>(Player.User());
    Client.Unshare(Competition);
    auto scores = KeptScores();
    // Points above the limit are dropped; the next competition starts at 0 for both sides.
    scores->Total = 0;
    scores->Scores = {{Own, 0}, {Other, 0}};
    ShareCompetition();
  }

  void AnnounceSides() {
    PracticeWindows::Of(Player).Await([this] {
      Client.Add(Player.User(), Make<ParticipantRewardsComponent>([&](auto& next) {
                   next.Texts.Title = Words("A new competition");
                   // The name is looked up when this function runs, not when it is handed over, so
                   // that it follows a change of `Finished` in between.
                   next.Texts.Subtitle =
                       FormatText(Words("You fight for side {0}"), Words(NamesOf(standing->Finished)[0].Name));
                   next.Texts.IconKey = "shield";
                   next.Participants = {Own, Other};
                 }));
    });
  }

  void TellContribution() {
    Client.Send(Make<ContributionEvent>([this](auto& brought) {
                  brought.Amount = standing->LastContribution.value_or(0);
                  brought.Source = Words(standing->LastContribution ? "Your last battle" : "No battle yet");
                }),
                {&Client.Get(Competition)});
  }

  std::shared_ptr<ScoresComponent> KeptScores() {
    return Player.Kept<ScoresComponent>([](auto& scores) {
      // Starting scores of a record that is created now. The total must equal the sum of both
      // sides, as here 48,200 + 45,900.
      scores.Total = 94'100;
      scores.Scores = {{Own, 48'200}, {Other, 45'900}};
    });
  }
  void ShareCompetition() {
    // The sides come first, because the links and the scores refer to their ids.
    ShareSides();
    if (standing->LastContribution) Client.Add(Player.User(), OwnSide());
    Player.Share(Competition, "competition", {KeptScores(), OwnSide(), Make<MembershipComponent>([](auto& member) {
                                                member.Kind = MembershipComponent::Member;
                                              })});
    if (standing->Choices > 0) SharePrizes();
  }
  void ShareSides() {
    for (EntityId id : {Own, Other}) {
      const Side& side = NamesOf(standing->Finished)[id - Own];
      Player.Share(id, "side", {Make<ParticipantInfoComponent>([&](auto& info) {
                     info.IconKey = "shield";
                     info.Name = Words(side.Name);
                     info.ColourHtml = side.Colour;
                   })});
    }
  }
  /// Whether the player already owns the prize and would get its price in coins instead.
  bool IsOwned(const Prize& prize) const {
    // Crates can be held in any number, so they never count as owned and never turn into coins.
    return PracticeItem::Get(prize.Item).Kind != PracticeItem::Container && PracticeStock::Of(Player).Owned(prize.Item);
  }
  void SharePrizes() {
    for (int i = 0; i < std::ssize(Prizes); ++i) SharePrize(i);
  }
  void SharePrize(int number) {
    const Prize& offered = Prizes[number];
    const bool isOwned = IsOwned(offered);
    Player.Share(FirstPrize + number, "prize", {Make<CompetitionPrizeComponent>([&](auto& prize) {
                   prize.Order = number;
                   prize.Title = Words(offered.Title);
                   prize.Description = Words(isOwned ? "You have it: coins instead" : offered.Kind);
                   // The price stays empty unless the player owns the item, and `OnStockChanged`
                   // relies on that.
                   if (isOwned) prize.Price = FormatNumber(PracticeItem::Get(offered.Item).Price);
                   prize.IconKey = offered.Icon;
                 })});
  }
  void Choose(EntityId number) {
    // Prizes are shared only while a choice is left, so requiring the entity also keeps `Choices`
    // from falling below 0.
    if (number < 0 || number >= std::ssize(Prizes) || !Client.Find(FirstPrize + number)) return;
    if (--standing->Choices == 0) {
      // Removed before the reward is given: `OnStockChanged` shares a prize again only if it still
      // finds the entity, so none of them comes back.
      for (int i = 0; i < std::ssize(Prizes); ++i) Client.Unshare(FirstPrize + i);
    }
    PracticeStock::Of(Player).Reward(Prizes[number].Item, Prizes[number].Count);
  }

  std::shared_ptr<Standing> standing;
};
PRACTICE_DESK(14, CompetitionDesk);

}  // namespace
}  // namespace game
