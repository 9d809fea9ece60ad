/*
 * Keeps a streak of days with a battle and pays its coins once for each counted day. The first
 * battle of a day lengthens or restarts the streak and marks the reward as waiting. The player
 * then collects it by viewing the entry, or the first battle on a later day pays it out unasked.
 * What the entry shows is derived from the kept record, so BeginDay can rebuild it after a sign-in
 * or at a new day. ShareAccount loads that record and has to run before the other methods.
 */
#include "menus/daily/daily_entries.h"
#include "practice/practice_season.h"
#include "ui/lists/entry_value_event.h"

namespace game {
namespace {

/// Rewards the first battle of each day. The reward grows with the number of days in a row.
class DayDesk : public PracticeDesk {
 public:
  explicit DayDesk(PracticePlayer& player) : PracticeDesk(player) {
    AnswerAbout<EntryViewRequestEvent>([this](auto&, EntityId entry) {
      if (entry == Entry) Claim();
    });
  }

  void ShareAccount() override {
    days = Player.Kept<Days>();
    OnNewDay();
  }
  void OnNewDay() override {
    // Without a battle so far there is no entry; OnBattleFought shares it after the first one.
    if (days->Length > 0) BeginDay();
  }
  void OnBattleFought(const IdLookupTables&) override {
    if (days->Last == Today()) return MarkSeen();
    const bool isOldWaiting = days->IsWaiting;
    // Pays the uncollected reward before its length is overwritten. The new record is computed in
    // full before the assignment, so LengthToday still reads the old `Last`.
    if (isOldWaiting) Player.ChangeBalance({.Coins = CoinsOf(days->Length)});
    *days = {LengthToday(), Today(), true};
    if (!Client.Find(Entry)) return BeginDay();  // the player's very first battle
    // The entry showed the old reward until now and has to be built anew. Otherwise it already
    // describes today, and just `Current` moves from 0 to 1, while `Previous` stays at 0 until
    // MarkSeen.
    if (isOldWaiting) return ShareEntry(days->Length);
    Client.Change<EntryProgressComponent>(Client.Get(Entry), [](auto& done) { done.Current = done.Maximum; });
    Client.Send(Make<EntryValueEvent>(), {&Client.Get(Entry)});
  }

 private:
  static constexpr EntityId Entry = 945, Clock = 946;
  static constexpr int MostCoins = 500, CoinsOfADay = 100;

  struct Days {
    int Length = 0;          // days in a row, including `Last`
    int Last = -1;           // day of the last battle
    bool IsWaiting = false;  // the reward of the last day was not claimed yet
    RECORD(Length, Last, IsWaiting)
  };

  // After a last battle on day 7 with length 3, day 8 gives 4, but day 9 starts again at 1.
  int LengthToday() const { return days->Last == Today() - 1 ? days->Length + 1 : 1; }
  static int CoinsOf(int day) { return std::min(day * CoinsOfADay, MostCoins); }

  /// Ends the news about the day's first battle, which the game has shown after that battle.
  void MarkSeen() {
    if (ServerEntity* entry = Client.Find(Entry))
      Client.Change<EntryProgressComponent>(*entry, [](auto& done) { done.Previous = done.Current; });
  }

  void BeginDay() {
    // A waiting reward goes first, even an old one. If today's reward was already claimed, neither
    // branch applies and no entry is shared.
    if (days->IsWaiting) {
      ShareEntry(days->Length);
    } else if (days->Last != Today()) {
      ShareEntry(LengthToday());
    }
  }

  void ShareEntry(int day) {
    Player.Share(Clock, "clock", {Make<ClockComponent>([this](auto& clock) { clock.Now = Player.Later.In(0); })});
    const bool canGrow = CoinsOf(day) < MostCoins, isOld = days->IsWaiting && days->Last != Today();
    std::vector<ComponentPointer> entry{
        Make<DailyEntryMarker>(),
        Make<EntryRevealedMarker>(),
        Make<EntryLevelComponent>([=](auto& place) { place.Level = std::min(day, LastRow); }),
        Make<EntryProgressComponent>([this](auto& battles) {
          battles.Maximum = 1;
          battles.Previous = battles.Current = days->IsWaiting;
        }),
        Make<EntryStateComponent>([](auto& state) { state.State = 3; }),  // counts days
        Make<EntryTimeComponent>([=, this](auto& begin) {                 // noon, because clocks are not exact
          // Day 3 puts the begin two and a half days back, so an error of a few hours does not
          // change the count.
          begin.Time = Player.Later.In((0.5 - day) * PracticeDay::Length);
        }),
        Make<EntryTextComponent>([=, this](auto& text) {
          text.Text = Words(canGrow ? "{0} coins, later up to {1}" : "Each day: {0} coins");
        }),
        Make<EntryRangeTableComponent>([](auto& table) {
          for (int row = 1; row <= LastRow; ++row) {
            const int coins = CoinsOf(row);
            table.Rows.push_back({FormatText("{0}-{0}", row), coins, {}});
            table.Rows.back().Items.Add(PracticeStock::Coins, coins);
          }
        }),
        Make<EntryCardData>([=, this](auto& next) {
          next.Amount = 1;
          // An old reward of length 3 from yesterday announces 400 coins for today's battle.
          // Today's own entry of length 3 announces the same 400 for tomorrow.
          next.Value = CoinsOf(isOld ? LengthToday() : day + 1);
          next.TitleFormat = Words(isOld ? "Today, after {count} battle" : "Tomorrow, after {count} battle");
        })};
    if (canGrow)  // first, because the text names the count
      entry.insert(entry.begin(), Make<EntryCountComponent>([](auto& most) { most.Count = MostCoins; }));
    Player.Share(Entry, "reward of the day", std::move(entry));
  }

  void Claim() {
    // Viewing the entry before the battle, or a second time, pays nothing.
    if (!days->IsWaiting) return;
    days->IsWaiting = false;
    Client.Unshare(Entry);
    const int coins = CoinsOf(days->Length);
    Player.ChangeBalance({.Coins = coins});
    TellUser(Make<RewardsReceivedEvent>([=](auto& rewards) { rewards.Items = {{PracticeStock::Coins, coins}}; }));
    // The old reward took the place of today's entry, which follows now.
    if (days->Last != Today()) ShareEntry(LengthToday());
  }

  // The first day that reaches the maximum: 500 / 100 = 5. Longer streaks stay on this row.
  static constexpr int LastRow = MostCoins / CoinsOfADay;
  std::shared_ptr<Days> days;
};
PRACTICE_DESK(13, DayDesk);

}  // namespace
}  // namespace game
