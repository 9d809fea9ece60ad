/*
 * Turns a fought battle into points, levels, crates, coins and statistics, and shows the result in
 * the menu. The tables of the battle are copied, filled in with what the player gained, and then
 * moved into a component of the user. Coins take a path of their own: they are noted at once, but
 * paid after a delay or when the account is next shared. Open coins and the points towards a crate
 * are kept for the player, and must be loaded with the account before a battle is counted.
 */
#include "menus/results/best_player_card.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/level_rewards.h"
#include "model/battle/battle_search.h"
#include "model/items/item_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/battle_statistics.h"
#include "model/user/user_components.h"
#include "practice/practice_items.h"
#include "practice/practice_party.h"
#include "practice/practice_season.h"

namespace game {
namespace {

/// The rewards for new levels, as the menu shows them.
constexpr LevelReward RewardsOfLevels[] = {{2, PracticeStock::Crate, 1},
                                           {3, PracticeStock::Prism, 1},
                                           {4, PracticeStock::Crate, 2},
                                           {5, PracticeItem::RapidFire, 1},
                                           {6, PracticeStock::HeavyHull, 1}};

/// Gives the rewards of a battle. Each point counts for the player's level, the next crate, the hull and the weapon.
class ResultDesk : public PracticeDesk {
 public:
  explicit ResultDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ResultClosedEvent>([this](auto&, auto&) { TakeBack(); });
    // A new battle can start while the result is still open.
    Answer<BattleReadyEvent>([this](auto&, auto&) { TakeBack(); });
    // If the party has a leading person, the rematch goes through the party; otherwise it starts
    // directly.
    Answer<RematchRequestEvent>([this](auto&, auto&) {
      TakeBack();
      PartyDesk& party = Player.Desk<PartyDesk>();
      party.LeadingPerson() ? party.GetReady(true) : Player.Rematch();
    });
  }

  void ShareAccount() override {
    crate = Player.Kept<CratePoints>();
    wage = Player.Kept<Wage>();
    Pay();  // coins of a battle before the last sign-out
    Client.Add(Player.User(), Player.Kept<SideScoresComponent>());
  }

  void OnBattleFought(const IdLookupTables& fought) override {
    IdLookupTables tables = fought;
    const ResultRecord& own = tables.Find(PracticePlayer::UserId);
    // Noted before Earn can double the points, so a boost doesn't raise the pay: 150 points bring
    // 200 + 150 = 350 coins with or without it.
    wage->Coins += LeastPay + tables.Personal.GainedPoints;
    Player.Later.After(PayDelay, [this] { Pay(); });
    const int level = Player.Level();
    tables.Personal.League = PracticeSeason::Of(Player).Standing();
    tables.Type = tables.Personal.League.StepId != 0;  // battles outside a season are not rated
    Earn(tables.Personal.GainedPoints, tables.Personal);
    Count(own, tables.Personal.Outcome);
    NoteScores(tables);
    // Show moves the tables away, so everything that reads or fills them has to come before it.
    Show(std::move(tables));
    if (Player.Level() > level) RewardLevelsAbove(level);
  }

 private:
  static constexpr int PointsOfCrate = 2000, LeastPay = 200;
  static constexpr double PayDelay = 3;  // seconds; then the menu is visible, and its balance counts up

  // The old result goes first, so that the pay of an earlier battle doesn't stand beside the new
  // result.
  void Show(IdLookupTables tables) {
    TakeBack();
    tables.MapId = PracticeStock::MapId;
    for (auto* side : {&tables.ListA, &tables.ListB, &tables.ListC}) {
      for (ResultRecord& record : *side) record.IconKey = "friend";
    }
    Client.Add(Player.User(), Make<ResultComponent>([&](auto& result) { result.Tables = std::move(tables); }));
  }
  void TakeBack() {
    if (ServerEntity* user = Client.Find(PracticePlayer::UserId))
      Client.Remove<ResultComponent, BattlePayComponent>(*user);
  }

  // The wage is set to 0 before it is paid. If two battles end within the delay, the first call
  // pays for both and the second finds nothing. With the result closed, the balance still grows,
  // but no pay is shown.
  void Pay() {
    const int coins = std::exchange(wage->Coins, 0);
    if (coins == 0) return;
    Player.ChangeBalance({.Coins = coins});
    if (!Player.User().HasComponentOf<ResultComponent>()) return;  // the player has closed the result
    Client.Add(Player.User(), Make<BattlePayComponent>([=](auto& pay) { pay.Coins = coins; }));
  }

  /// Gives the rewards of the levels above `before`. The game shows them after the result.
  void RewardLevelsAbove(int before) {
    Client.Replace(Player.User(), Make<LevelRewardsComponent>([&](auto& rewards) {
                     rewards.Level = Player.Level();
                     rewards.All.assign(std::begin(RewardsOfLevels), std::end(RewardsOfLevels));
                     for (const LevelReward& reward : RewardsOfLevels) {
                       // From level 1 to 3, the entries for 2 and 3 pass, so a jump over several
                       // levels skips no reward. `Gained` takes item and count from what Give
                       // returns, not from the table.
                       if (reward.Level <= before || reward.Level > rewards.Level) continue;
                       const RewardItem got = PracticeStock::Of(Player).Give(reward.Item, reward.Count);
                       rewards.Gained.push_back({reward.Level, got.EntityId, got.Count});
                     }
                   }));
  }

  void Earn(int score, PersonalResult& earned) {
    // The score is tested first, so a battle without points uses up no boost.
    const int points = score > 0 && UseUpBoost() ? 2 * score : score;
    earned.GainedPoints = earned.GainedContainerPoints = earned.GainedItemPoints = points;
    earned.Points = Advance(points);
    earned.Hull = Train(PracticeStock::Hull, earned.GainedItemPoints);
    earned.Weapon = Train(PracticeStock::Weapon, earned.GainedItemPoints);
    earned.ContainerId = PracticeStock::Crate;
    earned.ContainerLimit = PointsOfCrate;
    crate->Now += earned.GainedContainerPoints;
    // Whole crates are given and the rest is carried over: 1900 + 2300 = 4200 points give 2 crates
    // and leave 200.
    if (crate->Now >= PointsOfCrate) PracticeStock::Of(Player).Give(PracticeStock::Crate, crate->Now / PointsOfCrate);
    earned.ContainerPoints = crate->Now %= PointsOfCrate;
  }

  bool UseUpBoost() {
    if (!PracticeStock::Of(Player).IsMounted(PracticeStock::DoublePoints)) return false;
    PracticeStock::Of(Player).UseUp(PracticeStock::DoublePoints);
    return true;
  }

  // `points` comes in as the gain and becomes the new total, which is returned. `levels[level]` is
  // the threshold of the level after the current one: with thresholds of 0, 100 and 300, a total
  // of 350 lifts level 1 to 3, where the table ends. Points go on growing at the last level.
  int Advance(int points) {
    ServerEntity& user = Player.User();
    const auto& levels = user.GetComponentOf<LevelTableComponent>().Thresholds;
    int level = Player.Level();
    Client.Change<PointsComponent>(user, [&](auto& own) { points = static_cast<int>(own.Points += points); });
    if (level >= std::ssize(levels) || points < levels[level]) return points;
    while (level < std::ssize(levels) && points >= levels[level]) ++level;
    // The level is stored in three components, which must change together before the event is
    // sent.
    Client.Change<LevelComponent>(user, [&](auto& own) { own.Level = level; });
    Client.Change<UserProgressComponent>(user, [&](auto& own) { own.Value = level; });
    Client.Change<SourceLevelComponent>(user, [&](auto& own) { own.Value = level; });
    Client.Send(Make<LevelChangedEvent>(), {&user});
    return points;
  }

  // `Current` holds the points still missing for the next level, so the total is worked out
  // backwards. If a level took 1000 points, level 2 with 300 missing would mean 1700; 500 more
  // make 2200, which is level 3 with 800 missing, between 2000 and 3000. Without a mounted item
  // the result is empty.
  ItemProgressResult Train(EntityId kind, int points) {
    constexpr int size = PracticeStock::PointsOfLevel;
    ServerEntity* item = PracticeStock::Of(Player).Owned(PracticeStock::Of(Player).MountedInsteadOf(kind));
    if (!item) return {};
    const int before = item->GetComponentOf<LevelComponent>().Level;
    const int total = before * size - item->GetComponentOf<ProgressComponent>().Current + points;
    const int level = 1 + total / size;
    Client.Change<LevelComponent>(*item, [=](auto& own) { own.Level = level; });
    Client.Change<ProgressComponent>(*item, [=](auto& progress) { progress.Current = size - total % size; });
    return {.Level = level, .Start = (level - 1) * size, .End = level * size, .Points = total};
  }

  // An outcome other than 0 or 1 counts as a battle, but neither as a victory nor as a defeat.
  void Count(const ResultRecord& own, std::uint8_t outcome) {
    Client.Change<NamedStatisticsComponent>(Player.User(), [&](NamedStatisticsComponent& statistics) {
      ++statistics.Values["battles"];
      if (outcome == 0) ++statistics.Values[std::string(NamedStatisticsComponent::Victories)];
      if (outcome == 1) ++statistics.Values[std::string(NamedStatisticsComponent::Defeats)];
      statistics.Values[std::string(NamedStatisticsComponent::Kills)] += own.Kills;
      statistics.Values[std::string(NamedStatisticsComponent::Deaths)] += own.Deaths;
    });
  }

  // Maps profiles to scores for `ListA` and `ListB`; `ListC` is left out. Each battle replaces the
  // scores of the one before.
  void NoteScores(const IdLookupTables& tables) {
    const auto scoresOf = [](const std::vector<ResultRecord>& side) {
      OrderedMap<EntityId, std::int64_t> scores;
      for (const ResultRecord& record : side) {
        if (record.RecordId != 0) scores[record.RecordId] = record.Priority;  // 0: a bot without a profile
      }
      return scores;
    };
    Client.Change<SideScoresComponent>(Player.User(), [&](auto& scores) {
      scores.First = scoresOf(tables.ListA);
      scores.Second = scoresOf(tables.ListB);
    });
  }

  // Points towards the next crate; Earn leaves less than 2000 here.
  struct CratePoints {
    int Now = 0;
    RECORD(Now)
  };
  std::shared_ptr<CratePoints> crate;
  // Kept with the account, so that coins survive a sign-out during the delay.
  struct Wage {
    int Coins = 0;  // not paid yet
    RECORD(Coins)
  };
  std::shared_ptr<Wage> wage;
};
PRACTICE_DESK(11, ResultDesk);

}  // namespace
}  // namespace game
