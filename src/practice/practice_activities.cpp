/*
 * Runs the daily tasks and the league season of a practice player. A battle advances the shared
 * tasks and adds points; points lift the player through the leagues, and each league reached puts
 * a prize in a waiting set. Progress is written to the saved season as well as to the entities the
 * client sees, so a later sign-in can share it again. Begin has to run before progress is told,
 * since it adds the components that are changed later. A timer that renews itself every day resets
 * tasks and starts the next season.
 */
#include <algorithm>

#include "account/notices/notice_cards.h"
#include "menus/daily/daily_entries.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_track.h"
#include "model/items/item_components.h"
#include "practice/practice_stock.h"
#include "ui/lists/entry_value_event.h"

namespace game {
namespace {

// An entity's id is its start value plus its index, so 961 is task 1 and 972 is the prize of
// league 2. The tasks have room for five ids before they would run into the leagues.
constexpr EntityId FirstTask = 960, FirstLeague = 965, FirstPrize = 970;

struct Task {
  const char *Format, *Plural, *Singular;
  int Goal, Crates;
  // Points to the field of the battle result that is added to the progress.
  std::int32_t ResultRecord::* Counted = nullptr;  // null: the task counts battles
};
// The index is used for the entity id and for the saved state. A further task needs a larger
// `Season::Tasks` array too.
constexpr Task Tasks[] = {{"Play {0} {1}", "battles", "battle", 1, 1},
                          {"Destroy {0} {1}", "vehicles", "vehicle", 3, 2, &ResultRecord::Kills},
                          {"Play {0} {1}", "battles", "battle", 5, 3}};

struct League {
  const char* Name;
  int Points;
  EntityId Prize;
};
// Points have to rise from entry to entry, because OnBattleFought stops at the first league that
// is out of reach. The first needs 0 points, so the first battle already leads into it.
constexpr League Leagues[] = {{"Bronze", 0, PracticeStock::Crate},
                              {"Silver", 5000, PracticeStock::Forest},
                              {"Gold", 20'000, PracticeStock::Crate}};

/// Shares the daily tasks, and a season with a prize for each league. Both begin after the player's first battle.
class ActivityDesk : public PracticeDesk {
 public:
  explicit ActivityDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<EntryViewRequestEvent>([this](auto&, const Targets& targets) {
      // The id comes from the request and may belong to some other entity. Reward and TakePrize
      // test the range of the number.
      if (!targets.empty()) Reward(targets[0]->Id() - FirstTask);
    });
    Answer<RewardTakenEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) TakePrize(targets[0]->Id() - FirstPrize);
    });
  }

  void ShareAccount() override {
    season = Player.Kept<Season>();
    // Before the first battle there is nothing to show.
    if (season->Points < 0) return;
    // Comes before Begin, so that a season which ended while the player was away is replaced
    // before its end is shared. The result is not needed, since the loop below shares the waiting
    // prizes, including a new one.
    BeginNextSeason();
    Begin();
    for (int prize : season->Prizes) SharePrize(prize);
    TellProgress();
  }

  void OnBattleFought(const IdLookupTables& result) override {
    // Begin shares the tasks before Advance looks for them, so the first battle counts towards
    // them as well.
    if (season->Points < 0) {
      season->Points = 0;
      Begin();
    }
    const ResultRecord& own = result.Find(PracticePlayer::UserId);
    for (int i = 0; i < std::ssize(Tasks); ++i) Advance(i, Tasks[i].Counted ? own.*Tasks[i].Counted : 1);
    season->Points += result.Personal.GainedPoints;
    // A loop and not a single test, because one battle can pass several leagues. From 4900 points,
    // a gain of 300 gives 5200 and leads into league 1, whose prize then waits. At the first
    // battle `League` goes from -1 to 0.
    while (season->League + 1 < std::ssize(Leagues) && season->Points >= Leagues[season->League + 1].Points) {
      season->Prizes.insert(++season->League);
      SharePrize(season->League);
    }
    TellProgress();
  }

 private:
  struct Season {
    int Points = -1, League = -1;  // -1: the season has not begun
    std::set<int> Prizes;          // leagues whose prize the player has not taken yet
    int Day = 0;                   // day on which the tasks were shared
    int End = 0;                   // first day of the next season
    struct TaskState {
      float Done = 0;
      bool IsRewarded = false;
      RECORD(Done, IsRewarded)
    };
    std::array<TaskState, 3> Tasks;
    RECORD(Points, League, Prizes, Day, End, Tasks)
  };
  static constexpr int SeasonDays = 20;

  int Today() const { return PracticeDay::Of(Player.Later.Now); }

  void Begin() {
    // Only a season without an end gets one; a later sign-in keeps the saved day. Begun on day
    // 100, the season ends with day 119, and day 120 belongs to the next.
    if (season->End == 0) season->End = Today() + SeasonDays;
    ShareTasks();
    Client.Add(Player.User(), Make<TrackProgressComponent>([](auto& track) { track.Level = 1; }));
    ShareEnd();
    for (int i = 0; i < std::ssize(Leagues); ++i) ShareLeague(i);
  }
  void ShareEnd() {
    Client.Add(Player.User(), Make<TrackEndComponent>([&](auto& track) {
                 const double now = Player.Later.Now;
                 track.End = {static_cast<float>(now + PracticeDay::Until(season->End, now))};
               }));
  }
  /// Starts the next season in the lowest league, with that league's prize. Returns false if the current season still
  /// lasts.
  bool BeginNextSeason() {
    // The new season counts from today, not from the old end, so a long absence does not leave
    // several seasons to catch up on. Prizes not yet taken stay in the set, and a waiting prize of
    // the lowest league is not doubled.
    if (Today() < season->End) return false;
    season->Points = season->League = 0;
    season->Prizes.insert(0);
    season->End = Today() + SeasonDays;
    return true;
  }

  void TellProgress() {
    Client.Change<TrackProgressComponent>(Player.User(), [this](auto& track) {
      track.CurrentEntry = FirstLeague + season->League;
      track.Progress = season->Points;
    });
    if (season->League + 1 == std::ssize(Leagues)) TellPlace();
    TellRewards();
  }
  /// Sends the user's place among the players of this server. Only the last league shows it.
  void TellPlace() {
    constexpr int pointsOfALevel = 5000;
    // Others have no points, so their level stands in for them. With 22'000 points, a player of
    // level 5 (25'000) is ahead and one of level 4 (20'000) is not; two players ahead give place
    // 3.
    const auto isAhead = [this](const auto& other) { return other.Level * pointsOfALevel > season->Points; };
    Client.Send(Make<EntryValueEvent>([&](auto& place) {
                  place.Counter = 1 + static_cast<int>(std::ranges::count_if(PracticePlayer::Others, isAhead));
                }),
                {&Client.Get(FirstLeague + season->League)});
  }
  /// Updates the reminder that the menu shows while rewards are waiting.
  void TellRewards() {
    int waiting = static_cast<int>(season->Prizes.size());
    for (int i = 0; i < std::ssize(Tasks); ++i) {
      const auto& [done, isRewarded] = season->Tasks[i];
      // Finished tasks without a reward count as one each, on top of the prizes not yet taken.
      waiting += !isRewarded && done >= static_cast<float>(Tasks[i].Goal);
    }
    ServerEntity& user = Player.User();
    if (user.HasComponentOf<NoticeRewardComponent>() == (waiting > 0)) return;
    waiting > 0 ? Client.Add(user, Make<NoticeRewardComponent>([=](auto& reward) { reward.Count = waiting; }))
                : Client.Remove<NoticeRewardComponent>(user);
  }

  /// Shares the tasks. A new day resets them, except finished tasks whose reward was not taken yet.
  void ShareTasks() {
    const int today = Today();
    // Stores today and compares the old value in one step, so a second sign-in on the same day
    // resets nothing.
    const bool isNewDay = std::exchange(season->Day, today) != today;
    for (int i = 0; i < std::ssize(Tasks); ++i) {
      auto& [done, isRewarded] = season->Tasks[i];
      // With a goal of 3, a task at 2 goes back to 0, while one at 3 keeps its progress until the
      // reward is taken.
      if (isNewDay && (isRewarded || done < static_cast<float>(Tasks[i].Goal))) season->Tasks[i] = {};
      // The names are references into the season, so they show the values after a reset: a task
      // rewarded yesterday is shared again.
      if (!isRewarded) ShareTask(FirstTask + i, Tasks[i], done);
    }
    // BeginDay calls this method again, which sets the timer for the following day.
    Player.Later.After(PracticeDay::Until(today + 1, Player.Later.Now), [this] { BeginDay(); });
  }
  void BeginDay() {
    ShareTasks();
    const bool isNewSeason = BeginNextSeason();
    if (isNewSeason) SharePrize(0);
    TellProgress();
    if (!isNewSeason) return;
    // The old end is taken away before ShareEnd adds the component with the new one.
    Client.Remove<TrackEndComponent>(Player.User());
    ShareEnd();
  }
  void ShareTask(EntityId id, const Task& task, float progress) {
    Player.Share(id, "task of the day",
                 {Make<DailyEntryMarker>(),
                  Make<EntryLevelComponent>(  // the list begins with the highest level
                      [&](auto& place) { place.Level = static_cast<int>(FirstTask - id); }),
                  Make<EntryProgressComponent>([&](auto& done) {
                    done.Previous = done.Current = progress;
                    done.Maximum = static_cast<float>(task.Goal);
                  }),
                  Make<EntryPluralComponent>([&](auto& text) {
                    text.Format = Words(task.Format), text.Forms = {Words(task.Plural), Words(task.Singular)};
                  }),
                  Make<EntryRewardItemsComponent>(
                      [&](auto& reward) { reward.Items.emplace().Add(PracticeStock::Crate, task.Crates); })});
  }
  void Advance(int number, int count) {
    ServerEntity* task = Client.Find(FirstTask + number);
    // A task whose reward was taken is no longer shared and does not advance until it is reset.
    if (!task) return;
    Client.Change<EntryProgressComponent>(*task, [=, this](auto& done) {
      done.Previous = done.Current;
      // Stops at the goal: 2 of 3 with 4 more gives 3. `Previous` keeps the 2, so the client knows
      // both ends of the step.
      done.Current = std::min(done.Current + static_cast<float>(count), done.Maximum);
      season->Tasks[number].Done = done.Current;
    });
    if (count > 0) Client.Send(Make<EntryValueEvent>(), {task});
  }
  void Reward(EntityId number) {
    // Also null for a task already rewarded, since it was unshared, so a repeated request gives no
    // second reward.
    const ServerEntity* task = number >= 0 && number < std::ssize(Tasks) ? Client.Find(FirstTask + number) : nullptr;
    if (!task) return;
    const auto& done = task->GetComponentOf<EntryProgressComponent>();
    if (done.Current < done.Maximum) return ShareTask(FirstTask + number, Tasks[number], done.Current);  // unfinished
    // Set before TellRewards, which would otherwise still count this task as waiting.
    season->Tasks[number].IsRewarded = true;
    Client.Unshare(FirstTask + number);
    TellRewards();
    PracticeStock::Of(Player).Reward(PracticeStock::Crate, Tasks[number].Crates);
  }

  void ShareLeague(int order) {
    const League& shown = Leagues[order];
    Player.Share(
        FirstLeague + order, "league",
        {Make<ItemTextComponent>([&](auto& text) { text.Name = text.Description = Words(shown.Name); }),
         Make<ItemIconComponent>([](auto& icon) { icon.Key = "rank"; }), Make<TrackEntryComponent>([&](auto& entry) {
           entry.Order = order;
           entry.Threshold = shown.Points;
           entry.RewardId = shown.Prize;
         })});
  }
  void SharePrize(int league) {
    Player.Share(FirstPrize + league, "prize",
                 {Make<RewardItemComponent>([&](auto& prize) { prize.Item = Leagues[league].Prize; })});
  }
  void TakePrize(EntityId number) {
    // The prize entity exists only while the prize waits, so a second request ends here.
    if (number < 0 || number >= std::ssize(Leagues) || !Client.Find(FirstPrize + number)) return;
    season->Prizes.erase(static_cast<int>(number));
    Client.Unshare(FirstPrize + number);
    TellRewards();
    PracticeStock::Of(Player).Reward(Leagues[number].Prize, 1);
  }

  std::shared_ptr<Season> season;
};
PRACTICE_DESK(13, ActivityDesk);

}  // namespace
}  // namespace game
