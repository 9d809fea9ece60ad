#include <algorithm>

#include "app/practice/practice_stock.h"
#include "menus/stages/stage_components.h"
#include "model/user/user_components.h"

namespace game {
namespace {

/// A map of two stages, which opens with the third battle: coins lie on the first, and a crate on the second.
class ExpeditionDesk : public PracticeDesk {
 public:
  explicit ExpeditionDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ChooseEntryEvent>([this](auto& choice, auto&) { Collect(choice.EntryId); });
    Answer<NextStageEvent>([this](auto&, auto&) {
      if (IsOpen() && stage == 0 && collected.size() == 1) Tell(1);
    });
    Answer<NextLayoutEvent>([this](auto&, auto&) {
      if (IsOpen() && collected.size() == 2) Begin(++finished);
    });
  }

  void ShareAccount() override { battles = finished = 0; }

  void OnBattleFought(const IdLookupTables&) override {
    if (++battles != Required) return;
    Player.Share(Maps, "maps", {Make<StageLayouts>([](auto& maps) {
                   maps.First = {{{.EntryId = Coins, .CountA = CoinCount},
                                  {.EntryId = Box, .RefA = IdAmount{PracticeStock::Crate, 1}}},
                                 {0, 1}};
                   maps.Second = maps.First;
                   maps.Required = Required;
                 })});
    Begin(0);
  }

 private:
  static constexpr EntityId Maps = 985, Progress = 986, Coins = 1, Box = 2;
  static constexpr int Required = 3, CoinCount = 200;

  bool IsOpen() const { return Client.Find(Progress) != nullptr; }

  void Begin(int number) {
    Player.Share(Progress, "expedition",
                 {Make<LayoutNumberComponent>([=](auto& layout) { layout.Value = number; }),
                  Make<StageAccessComponent>([this](auto& access) {
                    access.Counters.Add(std::string(StageAccessComponent::CounterKey), battles);
                  })});
    collected.clear();
    Tell(0);
  }

  /// These components go, and come anew. Nothing takes time here.
  void Tell(int next) {
    stage = next;
    ServerEntity& progress = Client.Get(Progress);
    if (progress.HasComponentOf<StageComponent>()) {
      Client.Remove<StageTimerComponent>(progress);
      Client.Remove<StageComponent>(progress);
      Client.Remove<CollectedComponent>(progress);
    }
    Client.Add(progress, Make<StageComponent>([&](auto& now) { now.Stage = stage; }));
    Client.Add(progress, Make<CollectedComponent>([&](auto& now) { now.Ids = collected; }));
    Client.Add(progress, Make<StageTimerComponent>([](auto& timer) { timer.DurationMs = 1000; }));
  }

  void Collect(EntityId entry) {
    const bool isNext = IsOpen() && entry == (stage == 0 ? Coins : Box) && !std::ranges::count(collected, entry);
    if (!isNext) return;
    collected.push_back(entry);
    Tell(stage);
    if (entry == Coins) {
      Client.Change<PrimaryBalanceComponent>(Player.User(), [](auto& balance) { balance.Amount += CoinCount; });
      return Client.Send(Make<BalanceChangedEvent>(), {&Player.User()});
    }
    PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    Client.Send(Make<StageRewardEvent>([=](auto& reward) { reward.Id = entry; }), {&Client.Get(Progress)});
  }

  int battles = 0, finished = 0, stage = 0;
  std::vector<EntityId> collected;
};
PRACTICE_DESK(17, ExpeditionDesk);

}  // namespace
}  // namespace game
