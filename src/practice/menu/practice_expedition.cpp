/*
 * Runs a repeating sequence of maps on top of one kept record, which the client's events and the
 * battles move forward. Collect takes the entry of the current stage, the next-stage event
 * advances, and the last entry sets the battle count back so that the next map has to wait. Each
 * change of the record is followed by Tell, which copies it to the shared progress entity.
 * ShareMaps has to share the pieces and that entity first, because Tell and AddPieces look them
 * up.
 */
#include <algorithm>

#include "menus/items/container_models.h"
#include "menus/stages/stage_components.h"
#include "model/items/item_components.h"
#include "practice/practice_items.h"

namespace game {
namespace {

/// Shares maps with three stages: coins in the first, a crate in the second, and a piece of a paint in the third. The
/// player exchanges five pieces for the paint. A new map opens three battles after the last map was finished.
class ExpeditionDesk : public PracticeDesk {
 public:
  explicit ExpeditionDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ChooseEntryEvent>([this](auto& choice, auto&) { Collect(choice.EntryId); });
    Answer<NextStageEvent>([this](auto&, auto&) {
      // The entry of the current stage must be collected first: at stage 0 that means one
      // collected entry, at stage 1 two. A finished map is refused, so `Stage` never exceeds 2 and
      // stays a valid index into `Entries`.
      if (!IsOpen() || IsFinished() || std::ssize(map->Collected) != map->Stage + 1) return;
      ++map->Stage;
      Tell();
    });
    Answer<NextLayoutEvent>([this](auto&, auto&) {
      // IsOpen makes the player wait for the battles after the last map. A full set of pieces has
      // to be exchanged first, so the count does not grow past five. The new map keeps its battles
      // and therefore is open at once.
      if (!IsOpen() || !IsFinished() || HasAllPieces()) return;
      *map = {.Finished = map->Finished + 1, .Battles = map->Battles};
      Tell();
    });
    Answer<ClaimRewardEvent>([this](auto& claim, auto&) {
      // Checked here and not trusted from the request: without five pieces nothing is exchanged.
      if (claim.ItemId == Piece && HasAllPieces()) ExchangePieces();
    });
  }

  void ShareAccount() override {
    map = Player.Kept<Map>();
    // The last condition covers a player who has finished the first map. `Finished` is still 0
    // then and `Battles` was set back to 0, but the collected entries show that the maps were
    // open.
    if (map->Finished > 0 || map->Battles >= Required || !map->Collected.empty()) ShareMaps();
  }

  void OnBattleFought(const IdLookupTables&) override {
    ++map->Battles;
    if (Client.Find(Progress)) {
      // Once shared, the maps stay visible between two maps, and the client sees the battle count
      // rise.
      Tell();
    } else if (map->Battles == Required) {
      ShareMaps();
    }
  }

 private:
  static constexpr EntityId Maps = 985, Progress = 986, Piece = 988, OwnedPieces = 989;
  static constexpr EntityId Coins = 1, Box = 2, Part = 3, Entries[] = {Coins, Box, Part};  // of a map, in this order
  static constexpr int Required = 3, CoinCount = 200, PiecesOfPaint = 5;

  struct Map {
    int Finished = 0;  // number of earlier maps
    int Battles = 0;   // since the last map was finished
    // Index into `Entries`, from 0 to 2.
    int Stage = 0;
    std::vector<EntityId> Collected;
    RECORD(Finished, Battles, Stage, Collected)
  };

  /// Shares the piece as an item that leads to the paint, and the number of pieces that the player has.
  void SharePieces() {
    const PracticeItem& paint = PracticeItem::Get(PracticeStock::Prism);
    Player.Share(Piece, "piece of a paint",
                 {Make<ItemTextComponent>([&](auto& text) { text.Name = Words(paint.Name); }),
                  Make<ItemIconComponent>([&](auto& icon) { icon.Key = paint.Icon; }),
                  Make<ProgressTargetComponent>([&](auto& target) {
                    target.LinkedItemId = paint.Id;
                    target.Target = PiecesOfPaint;
                  })});
    Player.Share(OwnedPieces, "pieces of a paint",
                 {Make<ItemLinkComponent>([](auto& link) { link.MarketId = Piece; }),
                  Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; }),
                  Make<QuantityMarker>(), Player.Kept<OwnedQuantityComponent>({}, OwnedPieces), Make<OwnedMarker>()});
  }
  bool HasAllPieces() const {
    const ServerEntity* pieces = Client.Find(OwnedPieces);
    // False as well before the pieces are shared, so a claim that comes too early does nothing.
    return pieces && pieces->GetComponentOf<OwnedQuantityComponent>().Quantity >= PiecesOfPaint;
  }
  void AddPieces(int change) {
    Client.Change<OwnedQuantityComponent>(Client.Get(OwnedPieces), [=](auto& count) { count.Quantity += change; });
  }
  void ExchangePieces() {
    // Takes the pieces before giving the paint, so a repeated claim finds too few and is refused.
    AddPieces(-PiecesOfPaint);
    Tell();
    PracticeStock::Of(Player).Reward(PracticeStock::Prism, 1);
  }

  void ShareMaps() {
    SharePieces();
    Player.Share(Maps, "maps", {Make<StageLayouts>([](auto& maps) {
                   maps.First = {{{.EntryId = Coins, .CountA = CoinCount},
                                  {.EntryId = Box, .RefA = IdAmount{PracticeStock::Crate, 1}},
                                  {.EntryId = Part, .RefB = IdAmount{Piece, 1}}},
                                 {0, 1, 2}};
                   maps.Second = maps.First;
                   maps.Required = Required;
                 })});
    // These two components must exist from the start, since Tell changes them in place. It adds
    // the others itself.
    Player.Share(Progress, "expedition", {Make<LayoutNumberComponent>(), Make<StageAccessComponent>()});
    Tell();
  }

  bool IsFinished() const { return map->Collected.size() == std::size(Entries); }
  // False again right after a map is finished, because Collect sets the battles to 0, and true
  // after three more battles.
  bool IsOpen() const { return Client.Find(Progress) && map->Battles >= Required; }

  /// Shares the current state. The components of the stage are replaced by new ones.
  void Tell() {
    ServerEntity& progress = Client.Get(Progress);
    Client.Change<LayoutNumberComponent>(progress, [this](auto& layout) { layout.Value = map->Finished; });
    Client.Change<StageAccessComponent>(progress, [this](auto& access) {
      access.Counters[std::string(StageAccessComponent::CounterKey)] = map->Battles;
    });
    // Absent at the first call. The three components are added and removed together, so checking
    // for one is enough.
    if (progress.HasComponentOf<StageComponent>()) {
      Client.Remove<StageTimerComponent>(progress);
      Client.Remove<StageComponent>(progress);
      Client.Remove<CollectedComponent>(progress);
    }
    Client.Add(progress, Make<StageComponent>([&](auto& now) { now.Stage = map->Stage; }));
    Client.Add(progress, Make<CollectedComponent>([&](auto& now) { now.Ids = map->Collected; }));
    Client.Add(progress, Make<StageTimerComponent>([](auto& timer) { timer.DurationMs = 1000; }));
  }

  void Collect(EntityId entry) {
    // Rejects an entry of another stage and a second choice of the same entry, which would
    // otherwise pay twice.
    const bool isNext = IsOpen() && entry == Entries[map->Stage] && !std::ranges::count(map->Collected, entry);
    if (!isNext) return;
    map->Collected.push_back(entry);
    if (entry == Part) {
      // Starts the wait for the next map. `Stage` and `Collected` stay until the player asks for
      // that map, so this one still counts as finished.
      map->Battles = 0;
      AddPieces(1);
    }
    Tell();
    // The record is already updated here, so the reward cannot be collected again. The piece was
    // added above; coins and the crate follow now.
    if (entry == Coins) Player.ChangeBalance({.Coins = CoinCount});
    if (entry != Box) return;
    PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    Client.Send(Make<StageRewardEvent>([=](auto& reward) { reward.Id = entry; }), {&Client.Get(Progress)});
  }

  std::shared_ptr<Map> map;
};
PRACTICE_DESK(17, ExpeditionDesk);

}  // namespace
}  // namespace game
