/*
 * Gives the player three daily tasks and a season of points with three leagues, and keeps the
 * state of both in one `Season` record. Battles and opened crates advance the tasks, battles also
 * add season points, and events from the game collect finished tasks and waiting prizes. The
 * record and the entities shared with the game change together, and whatever alters the waiting
 * rewards ends in `TellRewards`, which counts them again. `ShareAccount` has to run first, because
 * it sets the record that the other methods read. Tasks and leagues appear only once the first
 * battle has been fought.
 */
#include <algorithm>

#include "account/notices/notice_cards.h"
#include "menus/daily/daily_entries.h"
#include "menus/results/battle_earnings.h"
#include "menus/results/next_step_preview.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_track.h"
#include "model/items/item_components.h"
#include "model/items/reward_components.h"
#include "model/user/battle_statistics.h"
#include "practice/practice_items.h"
#include "practice/practice_season.h"
#include "practice/practice_windows.h"
#include "ui/lists/entry_value_event.h"

namespace game {
namespace {

// Tasks use the ids 960 to 962, leagues 965 to 967, and prizes count up from 970. The ranges must
// not overlap, because an id minus its base gives the number of a league or prize. A sixth task
// would already collide with the first league.
constexpr EntityId FirstTask = 960, FirstLeague = 965, FirstPrize = 970;
constexpr EntityId NextTask = 955;  // of tasks that replace unfinished ones at midnight

// `Counted` selects the field of the player's battle result that a battle adds to the task. With
// `Kills`, a battle with 2 destroyed vehicles moves "Destroy 3 vehicles" from 0 to 2.
struct Task {
  const char *Format, *Plural, *Singular;
  int Goal, Crates;                                // `Crates` are the reward
  std::int32_t ResultRecord::* Counted = nullptr;  // null: the task counts battles
};
// The index is the task's number everywhere below. `Season::Tasks` and `taskIds` have three places
// as well, so another row needs both arrays to grow.
constexpr Task Tasks[] = {{"Play {0} {1}", "battles", "battle", 1, 1},
                          {"Destroy {0} {1}", "vehicles", "vehicle", 3, 2, &ResultRecord::Kills},
                          {"Play {0} {1}", "battles", "battle", 5, 3}};
constexpr Task CrateTask = {"Open {0} {1}", "crates", "crate", 1, 1};  // the first task of each second day

// Indexed by league, in ascending order. The first limit is 0, so the first battle reaches league
// 0 even if it brings no points.
constexpr int PointsOfLeagues[] = {0, 5000, 20'000};
constexpr int LastLeague = std::size(PointsOfLeagues) - 1;

/// Shares the daily tasks, and a season with a prize for each league. Both begin after the player's first battle.
class ActivityDesk : public PracticeSeason {
 public:
  explicit ActivityDesk(PracticePlayer& player) : PracticeSeason(player) {
    // Looking at a task is also how its reward is collected: `Reward` decides whether the task is
    // finished.
    AnswerAbout<EntryViewRequestEvent>([this](auto&, EntityId task) { Reward(NumberOf(task)); });
    Answer<EntryRelayEvent>([this](auto&, const Targets& targets) {
      for (const EntityPointer& target : targets) MarkKnown(NumberOf(target->Id()));
    });
    AnswerAbout<RewardTakenEvent>([this](auto&, EntityId prize) { TakePrize(prize - FirstPrize); });
  }

  void ShareAccount() override {
    season = Player.Kept<Season>();
    // Older files have no number.
    season->Number = std::max(season->Number, static_cast<int>(std::ssize(season->Finished)) + 1);
    standing = {};
    taskIds = {FirstTask, FirstTask + 1, FirstTask + 2};
    if (!HasBegun()) return;
    // A season that ran out while the player was away has to be replaced before `Begin` shares its
    // end. `TellProgress` comes last, since it changes components that `Begin` adds and may need
    // the entity of the top league.
    BeginNextSeason();
    Begin();
    for (int prize : season->Prizes) SharePrize(prize);
    TellProgress();
  }

  void OnNewDay() override {
    if (!HasBegun()) return;
    // Tasks are replaced before `TellProgress` counts the waiting rewards, so rewards of
    // yesterday's tasks, which are handed over here, are no longer counted.
    ShareTasks();
    const bool isNewSeason = BeginNextSeason();
    if (isNewSeason) SharePrize(0);
    TellProgress();
    if (isNewSeason) ShareEnd();
  }

  void OnBattleFought(const IdLookupTables& result) override {
    // Has to be read before `Points` becomes 0, because that is what makes the season count as
    // begun. The first battle starts the season but leaves `standing` empty and opens no league
    // window.
    const bool isRated = HasBegun();
    if (!isRated) {
      season->Points = 0;
      Begin();
    }
    const ResultRecord& own = result.Find(PracticePlayer::UserId);
    // Runs after `Begin`, since `Advance` ignores tasks that are not shared. The crate task
    // advances by 0 here: no event is sent, but its previous value catches up with the current
    // one.
    for (int i = 0; i < std::ssize(Tasks); ++i) {
      const Task& task = TaskOf(i);
      Advance(i, &task == &CrateTask ? 0 : task.Counted ? own.*task.Counted : 1);
    }
    const int before = season->League;
    season->Points += result.Personal.GainedPoints;
    // A loop, because one battle can pass several limits, and each league passed leaves its own
    // prize. From 4,900 points, a gain of 200 gives 5,100 and league 1. In the first battle the
    // league rises from -1 to 0 here, which brings the first prize.
    while (season->League < LastLeague && season->Points >= PointsOfLeagues[season->League + 1]) {
      KeepPrize(++season->League);
      SharePrize(season->League);
    }
    TellProgress();
    standing = {};
    if (!isRated) return;
    standing = {.StepId = FirstLeague + season->League,
                .PreviousStepId = FirstLeague + before,
                .Value = static_cast<double>(season->Points),
                .Gained = static_cast<double>(result.Personal.GainedPoints),
                .Place = Place()};
    // After a jump over several leagues only the highest one gets a window.
    if (season->League > before) Celebrate(season->League);
  }

  LeagueResult Standing() const override { return standing; }
  void OnCratesOpened(int count) override {
    // Compares addresses, which works because `TaskOf` returns a reference to the constant itself.
    // Returning a copy would make this test fail every day.
    if (!HasBegun() || &TaskOf(0) != &CrateTask) return;
    Advance(0, count);
    TellRewards();
  }
  bool HasBegun() const override { return season->Points >= 0; }
  int Number() const override { return season->Number; }
  std::span<const int> Finished() const override { return season->Finished; }
  void Offer(int prize) override {
    // A prize that already waits is not added twice and nothing is given in its place, unlike in
    // `KeepPrize`. The number is used unchecked as an index into `Prizes`.
    if (!season->Prizes.insert(prize).second) return;
    SharePrize(prize);
    TellRewards();
  }

 private:
  // `Points` also tells whether the season has begun, so any value below 0 would hide tasks and
  // leagues again. `Tasks` holds only progress; the texts and goals come from the constants
  // through `TaskOf`.
  struct Season {
    int Points = -1, League = -1;  // -1: the season has not begun
    std::set<int> Prizes;          // prizes that the player has not taken yet
    int Day = 0;                   // day on which the tasks were shared
    int End = 0;                   // first day of the next season
    int Number = 1;
    struct TaskState {
      float Done = 0;
      bool IsRewarded = false;
      bool IsKnown = false;  // the player has looked at the task
      bool CountsCrates = false;
      RECORD(Done, IsRewarded, IsKnown, CountsCrates)
    };
    std::array<TaskState, 3> Tasks;
    std::vector<int> Finished;  // the leagues in which the last seasons ended
    RECORD(Points, League, Prizes, Day, End, Number, Tasks, Finished)
  };
  static constexpr int SeasonDays = 20, MostFinished = 6;

  // Runs at each login after the first battle as well as in that battle, so the end is set only if
  // there is none. Otherwise each login would prolong the season by 20 days.
  void Begin() {
    if (season->End == 0) season->End = Today() + SeasonDays;
    ShareTasks();
    Client.Add(Player.User(), Make<TrackProgressComponent>());
    ShareEnd();
    for (int i = 0; i <= LastLeague; ++i) ShareLeague(i);
    Client.Add(Player.User(), Make<RatingComponent>([](auto& rating) { rating.IconKey = "rank"; }));
  }
  void ShareEnd() {
    Client.Replace(Player.User(), Make<TrackEndComponent>([this](auto& track) { track.End = BeginOf(season->End); }));
  }
  /// Starts the next season in the lowest league, with that league's prize. Returns false if the current season still
  /// lasts.
  bool BeginNextSeason() {
    // `End` is the first day outside the season: a season begun on day 100 has the end 120, and
    // day 119 still belongs to it. The next one counts from today, so an absence of 50 days
    // finishes one season, not two.
    if (Today() < season->End) return false;
    // The oldest entry makes room, so at most six stay, in order of time. `Number` goes on
    // counting regardless.
    if (std::ssize(season->Finished) == MostFinished) season->Finished.erase(season->Finished.begin());
    season->Finished.push_back(std::max(season->League, 0));
    season->Points = season->League = 0;
    ++season->Number;
    KeepPrize(0);
    season->End = Today() + SeasonDays;
    return true;
  }

  /// Lets the prize of a league wait for the player. If the last season's prize still waits, the player gets that one.
  void KeepPrize(int league) {
    // The set can hold a league only once. If the player leaves a prize from last season untouched
    // and reaches that league again, the item goes straight into the stock and the waiting entry
    // stays for the new one.
    if (!season->Prizes.insert(league).second)
      PracticeStock::Of(Player).Give(Prizes[league].Item, Prizes[league].Count);
  }

  void TellProgress() {
    ServerEntity& user = Player.User();
    Client.Change<TrackProgressComponent>(user, [this](auto& track) {
      track.CurrentEntry = FirstLeague + season->League;
      track.Progress = season->Points;
      track.Level = season->Number;
    });
    Client.Change<RatingComponent>(user, [this](auto& rating) {
      rating.Rating = season->Points;
      rating.Place = Place();
    });
    const bool isTop = season->League == LastLeague;
    // The event goes to the entity of the last league, so the leagues must be shared by now.
    if (isTop) TellPlace();
    Client.Mark<TopRatedMarker>(user, isTop);
    TellRewards();
  }
  /// Returns the user's place among the players of this server.
  int Place() const {
    constexpr int pointsOfALevel = 5000;
    // Other players have only a level, which is turned into points. With 12,000 points, a player
    // of level 3 (15,000) is ahead and one of level 2 (10,000) is not. Equal points don't count as
    // ahead, so the user gets the better place in a tie.
    const auto isAhead = [this](const auto& other) { return other.Level * pointsOfALevel > season->Points; };
    return 1 + static_cast<int>(std::ranges::count_if(PracticePlayer::Others, isAhead));
  }
  void TellPlace() {  // only the last league shows the place
    Client.Send(Make<EntryValueEvent>([this](auto& place) { place.Counter = Place(); }),
                {&Client.Get(FirstLeague + season->League)});
  }
  /// Opens a window about a new league. The highest league also brings coins and crates at once.
  void Celebrate(int league) {
    constexpr int coins = 500, crates = 3;
    const bool isTop = league == LastLeague;
    // Coins and crates are booked here and not inside the window's function, so the player has
    // them even if the window has not opened yet.
    if (isTop) {
      Player.ChangeBalance({.Coins = coins});
      PracticeStock::Of(Player).Give(PracticeStock::Crate, crates);
    }
    // Captures `league` and `isTop` by value, because the function may run after this method has
    // returned.
    PracticeWindows::Of(Player).Await([=, this] {
      if (!isTop) {
        Client.Add(Player.User(), Make<RewardPopupHeader>([&](auto& header) {
                     header.IconKey = "rank";
                     header.Title = Words(Leagues[league]);
                     header.Subtitle = Words("You have reached a new league. Its prize waits on the home screen.");
                   }));
      }
      Client.Add(Player.User(), Make<RewardPopupData>([&](auto& rewards) {
                   rewards.Items.Add(Prizes[league].Item, Prizes[league].Count);
                   rewards.Item = FirstLeague + league;
                   rewards.SecondItems.Add(PracticeStock::Coins, coins);
                   rewards.SecondItems.Add(PracticeStock::Crate, crates);
                 }));
    });
  }
  /// Updates the reminder that the menu shows while rewards are waiting.
  void TellRewards() {
    // Two waiting prizes and one finished task give 3. The number is counted afresh each time, so
    // a caller only has to change the record first.
    int waiting = static_cast<int>(season->Prizes.size());
    for (int i = 0; i < std::ssize(Tasks); ++i) waiting += HasReward(i);
    Client.Mark<NoticeRewardComponent>(Player.User(), waiting > 0, [=](auto& reward) { reward.Count = waiting; });
  }

  bool HasReward(int number) const {  // the task is finished, but its reward not taken
    const auto& task = season->Tasks[number];
    // `Advance` stops at the goal, so a finished task has exactly that value.
    return !task.IsRewarded && task.Done >= static_cast<float>(TaskOf(number).Goal);
  }
  const Task& TaskOf(int number) const { return season->Tasks[number].CountsCrates ? CrateTask : Tasks[number]; }
  int NumberOf(EntityId task) const {
    // An unknown id gives 3, which is no valid index. `Reward` and `MarkKnown` check for it before
    // they touch an array.
    return static_cast<int>(std::ranges::find(taskIds, task) - taskIds.begin());  // the count of tasks if unknown
  }
  void MarkKnown(int number) {
    if (number >= std::ssize(Tasks)) return;
    // The record keeps the mark too, so that `ShareTask` can add it again at the next login.
    season->Tasks[number].IsKnown = true;
    if (ServerEntity* task = Client.Find(taskIds[number])) Client.Mark<EntryHighlightMarker>(*task, true);
  }
  /// Shares the tasks. A new day replaces them, and gives the rewards that the player has not taken yet.
  void ShareTasks() {
    const int today = Today();
    // Stores today and compares the day stored before, so a second call on the same day replaces
    // nothing.
    const bool isNewDay = std::exchange(season->Day, today) != today;
    for (int i = 0; i < std::ssize(Tasks); ++i) {
      auto& task = season->Tasks[i];
      if (isNewDay) {
        // Must come before the reset below, which clears the progress and may change which task
        // `TaskOf` returns.
        if (HasReward(i)) PracticeStock::Of(Player).Give(PracticeStock::Crate, TaskOf(i).Crates);
        // Every other field returns to its default. On day 7 the first task asks for a crate, on
        // day 8 for a battle again; the other two stay the same.
        task = {.CountsCrates = i == 0 && today % 2 == 1};
        Replace(i);
      }
      // Covers the tasks that `Replace` skipped because no old entity was there, as at login or
      // after the reward was taken. A task rewarded today stays away until tomorrow.
      if (!task.IsRewarded && !Client.Find(taskIds[i])) ShareTask(i);
    }
  }
  /// Shares a new task next to the old one. The game shows the new task in the place of the old one, which it deletes.
  void Replace(int number) {
    const EntityId old = taskIds[number];
    if (!Client.Find(old)) return;
    // Each number switches between two ids, so the old and new entity can exist side by side for a
    // moment. Task 1 goes from 961 to 956, and the next day back to 961.
    taskIds[number] = (old < FirstTask ? FirstTask : NextTask) + number;
    ShareTask(number);
    // The marker has to arrive while the old entity still exists, so removing the entity comes
    // last.
    Client.Add(Client.Get(old), Make<EntryReplacedMarker>());
    Client.Unshare(old);
  }
  void ShareTask(int number) {
    const Task& task = TaskOf(number);
    const auto& state = season->Tasks[number];
    std::vector<ComponentPointer> components{
        Make<DailyEntryMarker>(),
        Make<EntryLevelComponent>([&](auto& place) { place.Level = TopPlace - number; }),  // the highest is first
        Make<EntryProgressComponent>([&](auto& done) {
          done.Previous = done.Current = state.Done;
          done.Maximum = static_cast<float>(task.Goal);
        }),
        Make<EntryPluralComponent>([&](auto& text) {
          text.Format = Words(task.Format), text.Forms = {Words(task.Plural), Words(task.Singular)};
        }),
        Make<EntryRewardItemsComponent>(
            [&](auto& reward) { reward.Items.emplace().Add(PracticeStock::Crate, task.Crates); })};
    if (state.IsKnown) components.push_back(Make<EntryHighlightMarker>());
    Player.Share(taskIds[number], "task of the day", std::move(components));
  }
  // Adds to the shared progress and copies the result into the record. With 2 of 3 done, a count
  // of 2 gives a previous value of 2 and a current value of 3, as the rest is cut off. A task
  // whose reward was taken has no entity and is left alone.
  void Advance(int number, int count) {
    ServerEntity* task = Client.Find(taskIds[number]);
    if (!task) return;
    Client.Change<EntryProgressComponent>(*task, [=, this](auto& done) {
      done.Previous = done.Current;
      done.Current = std::min(done.Current + static_cast<float>(count), done.Maximum);
      season->Tasks[number].Done = done.Current;
    });
    if (count > 0) Client.Send(Make<EntryValueEvent>(), {task});
  }
  void Reward(int number) {
    const ServerEntity* task = number < std::ssize(Tasks) ? Client.Find(taskIds[number]) : nullptr;
    if (!task) return;
    const auto& done = task->GetComponentOf<EntryProgressComponent>();
    if (done.Current < done.Maximum) return ShareTask(number);  // unfinished
    // Flag and entity are settled before the crates are given. A repeated request then finds no
    // entity and ends above, so the reward can't be collected twice.
    season->Tasks[number].IsRewarded = true;
    Client.Unshare(taskIds[number]);
    TellRewards();
    PracticeStock::Of(Player).Reward(PracticeStock::Crate, TaskOf(number).Crates);
  }

  void ShareLeague(int order) {
    const Prize& prize = Prizes[order];
    std::vector<ComponentPointer> components{
        Make<ItemTextComponent>([&](auto& text) { text.Name = text.Description = Words(Leagues[order]); }),
        Make<ItemIconComponent>([](auto& icon) { icon.Key = "rank"; }), Make<TrackEntryComponent>([&](auto& entry) {
          entry.Order = order;
          entry.Threshold = PointsOfLeagues[order];
          entry.RewardId = prize.Item;
        }),
        Make<StepLevelComponent>([&](auto& step) { step.Level = order, step.Value = PointsOfLeagues[order]; }),
        Make<StepRewardComponent>([&](auto& reward) { reward.Reward = Words(PracticeItem::Get(prize.Item).Name); })};
    if (order == LastLeague) components.push_back(Make<FinalStepMarker>());
    Player.Share(FirstLeague + order, "league", std::move(components));
  }
  void SharePrize(int number) {
    const Prize& prize = Prizes[number];
    std::vector<ComponentPointer> components{
        Make<RewardItemComponent>([&](auto& reward) { reward.Item = prize.Item; })};
    // A boost is counted in battles and a module prize in points; other prizes show no such value.
    const bool isBoost = prize.Item == PracticeStock::DoublePoints;
    if (isBoost || IsModule(prize)) {
      components.push_back(Make<RewardValueComponent>([&](auto& worth) {
        worth.Count = prize.Count;
        worth.First = Words(isBoost ? "battles" : "points");
      }));
    }
    if (!isBoost && prize.Count > 1) {
      // The list repeats the same id once per piece: a count of 3 gives three equal entries.
      components.push_back(Make<RewardPiecesComponent>(
          [&](auto& brought) { brought.Pieces.assign(prize.Count, PracticeStock::OwnedOf(prize.Item)); }));
    }
    if (IsModule(prize)) {
      components.push_back(Make<RewardUpgradeComponent>([&](auto& module) {
        const ServerEntity& data = Client.Get(PracticeStock::DataOf(prize.Item));
        module.Collected = static_cast<int>(data.GetComponentOf<ProgressPointsComponent>().Points);
      }));
    }
    Player.Share(FirstPrize + number, "prize", std::move(components));
  }
  void TakePrize(EntityId number) {
    // The number comes from an event, so it is checked against the table. The entity exists only
    // while the prize waits, so asking a second time gives nothing.
    if (number < 0 || number >= std::ssize(Prizes) || !Client.Find(FirstPrize + number)) return;
    season->Prizes.erase(static_cast<int>(number));
    Client.Unshare(FirstPrize + number);
    TellRewards();
    // A module prize adds points to the module's data entity instead of putting an item into the
    // stock.
    if (IsModule(Prizes[number])) return GivePoints(Prizes[number]);
    PracticeStock::Of(Player).Reward(Prizes[number].Item, Prizes[number].Count);
  }
  static bool IsModule(const Prize& prize) { return PracticeItem::Get(prize.Item).Kind == PracticeItem::Module; }
  void GivePoints(const Prize& prize) {
    const EntityId data = PracticeStock::DataOf(prize.Item);
    Client.Change<ProgressPointsComponent>(Client.Get(data), [&](auto& progress) { progress.Points += prize.Count; });
    // The points are changed directly on the entity, so the change in stock has to be announced
    // here.
    Player.NoteStockChange();
    TellUser(Make<RewardsReceivedEvent>([&](auto& rewards) { rewards.Items = {{data, prize.Count}}; }));
  }

  static constexpr int TopPlace = 1000;  // of the first task; other daily rewards have lower places
  // Current id of each task, which `Replace` switches. It isn't part of the record and starts
  // again from 960 at login.
  std::array<EntityId, 3> taskIds{};
  // Outcome of the last battle for `Standing`; empty after login and after the first battle.
  LeagueResult standing;
  std::shared_ptr<Season> season;
};
PRACTICE_DESK(10, ActivityDesk);  // before the result of a battle, which shows the league

}  // namespace
}  // namespace game
