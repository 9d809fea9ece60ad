/*
 * Leads the player through maps of two stages. Battles are counted until a map opens; then he
 * collects the coins, asks for the next stage, collects the crate and asks for the next map. Each
 * request is checked against the kept map, changes it, and calls Tell, which shares the new state.
 * ShareAccount has to set the map before battles are counted.
 */
#include <algorithm>

#include "menus/stages/stage_components.h"
#include "practice/practice_stock.h"

namespace game {
namespace {

/// Shares maps with two stages: coins in the first, a crate in the second. A new map opens three battles after the last
/// map was finished.
class ExpeditionDesk : public PracticeDesk {
 public:
  explicit ExpeditionDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ChooseEntryEvent>([this](auto& choice, auto&) { Collect(choice.EntryId); });
    Answer<NextStageEvent>([this](auto&, auto&) {
      // The second stage opens only once the coins have been collected.
      if (!IsOpen() || map->Stage != 0 || map->Collected.size() != 1) return;
      map->Stage = 1;
      Tell();
    });
    Answer<NextLayoutEvent>([this](auto&, auto&) {
      // Two collected entries show that the map is done. IsOpen is not asked, because taking the
      // crate has set Battles back to 0. Battles fought since then count for the new map.
      if (!IsOpen() || map->Collected.size() != 2) return;
      *map = {.Finished = map->Finished + 1, .Battles = map->Battles};
      Tell();
    });
  }

  void ShareAccount() override {
    map = Player.Kept<Map>();
    // Once the first crate is taken, Finished and Battles are both 0 until the next step, so only
    // Collected shows that the maps had been opened.
    if (map->Finished > 0 || map->Battles >= Required || !map->Collected.empty()) ShareMaps();
  }

  void OnBattleFought(const IdLookupTables&) override {
    ++map->Battles;
    // Before the first map opens, nothing is shared and battles are only counted; the third one
    // shares the maps. Later battles just update the counter.
    if (Client.Find(Progress)) {
      Tell();
    } else if (map->Battles == Required) {
      ShareMaps();
    }
  }

 private:
  static constexpr EntityId Maps = 985, Progress = 986, Coins = 1, Box = 2;
  static constexpr int Required = 3, CoinCount = 200;

  struct Map {
    int Finished = 0;  // number of earlier maps
    int Battles = 0;   // since the last map was finished
    int Stage = 0;
    std::vector<EntityId> Collected;
    RECORD(Finished, Battles, Stage, Collected)
  };

  void ShareMaps() {
    Player.Share(Maps, "maps", {Make<StageLayouts>([](auto& maps) {
                   maps.First = {{{.EntryId = Coins, .CountA = CoinCount},
                                  {.EntryId = Box, .RefA = IdAmount{PracticeStock::Crate, 1}}},
                                 {0, 1}};
                   maps.Second = maps.First;
                   maps.Required = Required;
                 })});
    // The first component and the counters start with their defaults. Tell fills them and adds the
    // components of the stage.
    Player.Share(Progress, "expedition", {Make<LayoutNumberComponent>(), Make<StageAccessComponent>()});
    Tell();
  }

  // The entity is looked up first: it exists only after ShareAccount has set the map, so the map
  // is not read too early.
  bool IsOpen() const { return Client.Find(Progress) && map->Battles >= Required; }

  /// Shares the current state. The components of the stage are replaced by new ones.
  void Tell() {
    ServerEntity& progress = Client.Get(Progress);
    Client.Change<LayoutNumberComponent>(progress, [this](auto& layout) { layout.Value = map->Finished; });
    Client.Change<StageAccessComponent>(progress, [this](auto& access) {
      access.Counters[std::string(StageAccessComponent::CounterKey)] = map->Battles;
    });
    // The three components come and go together, so one stands for all. Right after ShareMaps
    // there are none to remove.
    if (progress.HasComponentOf<StageComponent>()) {
      Client.Remove<StageTimerComponent>(progress);
      Client.Remove<StageComponent>(progress);
      Client.Remove<CollectedComponent>(progress);
    }
    Client.Add(progress, Make<StageComponent>([&](auto& now) { now.Stage = map->Stage; }));
    Client.Add(progress, Make<CollectedComponent>([&](auto& now) { now.Ids = map->Collected; }));
    Client.Add(progress, Make<StageTimerComponent>([](auto& timer) { timer.DurationMs = 1000; }));
  }

  // Takes only the entry of the current stage, and only once: the crate is refused in stage 0, and
  // so are the coins after they have been collected. The state is changed before the reward is
  // given, so a repeated request gets nothing.
  void Collect(EntityId entry) {
    const bool isNext =
        IsOpen() && entry == (map->Stage == 0 ? Coins : Box) && !std::ranges::count(map->Collected, entry);
    if (!isNext) return;
    map->Collected.push_back(entry);
    // From here on the map counts as closed, and the next one needs three new battles.
    if (entry == Box) map->Battles = 0;
    Tell();
    // The coins need no more than the new balance; only the crate is also announced as a reward of
    // the stage.
    if (entry == Coins) return void(Player.ChangeBalance({.Coins = CoinCount}));
    PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    Client.Send(Make<StageRewardEvent>([=](auto& reward) { reward.Id = entry; }), {&Client.Get(Progress)});
  }

  std::shared_ptr<Map> map;
};
PRACTICE_DESK(17, ExpeditionDesk);

}  // namespace
}  // namespace game
