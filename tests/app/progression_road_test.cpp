/*
 * Plays through the stages of a map, the use of a boost and the choice of vehicles by clicks,
 * against a desk that stands in for the server's side. A test first calls one of the desk's
 * opening methods, which registers answers to events and shares the entities they work on. Clicks
 * then send events, the answers change entities, and the test waits for the screen to follow. The
 * desk notes some requests in Heard, and the tests reach it through the static Latest pointer.
 */
#include <gmock/gmock.h>

#include "app/game_run.h"
#include "menus/garage/item_pager.h"
#include "menus/items/container_models.h"
#include "menus/stages/icon_scatter_panel.h"
#include "menus/stages/stage_components.h"
#include "menus/stages/stage_screen.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "platform/machine/testing.h"
#include "practice/practice_desk.h"
#include "practice/practice_stock.h"
#include "support/screen_check.h"
#include "ui/menu/screen_requests.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;

/// Shares a map with two stages, a boost, and slots for vehicles. Tests choose which of them they need.
class ProgressionDesk : public PracticeDesk {
 public:
  // Coins, Box and Half are entry ids inside the map's layout. The other constants are ids of
  // entities.
  static constexpr EntityId Hull = 102, Crate = PracticeStock::Crate, Maps = 920, Progress = 921, Coins = 1, Box = 2,
                            Half = 3;
  static constexpr EntityId HullPart = 922, OwnPart = 923, Boost = 930, OwnBoost = 931, SlotForSale = 940,
                            FirstSlot = 941;
  // Set by the constructor and not owning: it points to the desk built last and is valid only
  // while that desk lives.
  static inline ProgressionDesk* Latest = nullptr;
  std::vector<std::string> Heard;

  explicit ProgressionDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  // Sets up the path Coins, next stage, Half, claim, Box. The answers hold no state of their own;
  // each one tells the stage and the collected entries that belong to its place on this path, so
  // entries taken in another order would give wrong lists.
  void OpenStages() {
    Answer<ChooseEntryEvent>([this](auto& choice, auto&) { Collect(choice.EntryId); });
    Answer<NextStageEvent>([this](auto&, auto&) { Tell(1, {Coins}); });
    // Claiming uses up the part, which Collect shares when Half is chosen.
    Answer<ClaimRewardEvent>([this](auto&, auto&) {
      Client.Unshare(OwnPart);
      Tell(1, {Coins, Half});
    });
    Sell(HullPart, "Half a hull", 0, 0, {Make<ProgressTargetComponent>([](auto& target) {
           target.LinkedItemId = Hull;
           // One part is the whole target, so taking Half once is enough for the claim.
           target.Target = 1;
         })});
    Answer<NextLayoutEvent>([this](auto&, auto&) {
      Client.Unshare(Progress);
      Client.Unshare(Maps);
    });
    Player.Share(Maps, "maps", {Make<StageLayouts>([](auto& maps) {
                   maps.First = {{{.EntryId = Coins, .CountA = 50},
                                  {.EntryId = Half, .RefB = IdAmount{HullPart, 1}},
                                  {.EntryId = Box, .RefA = IdAmount{Crate, 1}}},
                                 {0, 2}};
                   // The counter given to Progress below has the same value, 3.
                   maps.Required = 3;
                 })});
    Player.Share(Progress, "progression", {Make<LayoutNumberComponent>(), Make<StageAccessComponent>([](auto& access) {
                                             access.Counters.Add(std::string(StageAccessComponent::CounterKey), 3);
                                           })});
    // Comes last because Tell looks up the Progress entity, which must already be shared.
    Tell(0, {});
  }

  // Buying shares OwnBoost with quantity 1 and using it removes the entity again, which frees id
  // 931 for the next purchase. OpenSlots answers MountItemEvent too, so a test calls only one of
  // the two methods.
  void SellBoost() {
    Client.Unshare(119);  // removes the market's own boost
    Answer<PurchaseItemEvent>([this](auto& purchase, auto& targets) {
      Heard.push_back(FormatText("buys {0} for {1}", targets.at(1)->Id(), purchase.Price));
      Player.Share(OwnBoost, "boost",
                   Owned({Make<ItemLinkComponent>([](auto& link) { link.MarketId = Boost; }), Make<QuantityMarker>(),
                          Make<OwnedQuantityComponent>([](auto& stock) { stock.Quantity = 1; })}));
    });
    Answer<MountItemEvent>([this](auto&, auto& targets) {
      Heard.push_back(FormatText("uses {0}", targets.at(0)->Id()));
      Client.Unshare(OwnBoost);
    });
    Sell(Boost, "Double points", 100, 0, {Make<BoostMarker>()});
  }

  void OpenSlots() {
    for (EntityId own : {160, 161, 170, 171}) Client.Unshare(own);  // the player's vehicles, and the other slots
    Answer<MountItemEvent>([this](auto&, auto& targets) {
      Heard.push_back(FormatText("mounts {0}", targets.at(0)->Id()));
      Mount(targets[0]->Id());
    });
    // The new slot has the fixed id 943, so this answer serves one purchase per test.
    Answer<PurchaseItemSecondaryEvent>([this](auto& purchase, auto& targets) {
      Heard.push_back(FormatText("buys {0} for {1} gems", targets.at(1)->Id(), purchase.Price));
      AddSlot(FirstSlot + 2, "Third");
    });
    AddSlot(FirstSlot, "Scout");
    AddSlot(FirstSlot + 1, "Brawler");
    // Mount looks up both slots, so they are added first. Starting on 942 leaves 941 as the
    // previous vehicle for the test to go back to.
    Mount(FirstSlot + 1);
    // Two slots are owned at the start, so buying one reaches the limit of 3 and the offer has to
    // disappear.
    Sell(SlotForSale, "Slot", 0, 70,
         {Make<CapacityLimited>(), Make<Capacity>([](auto& capacity) { capacity.Limit = 3; })});
  }
  std::string NameOf(EntityId slot) { return Client.Get(slot).GetComponentOf<ItemDisplayName>().Name; }

 private:
  using Components = std::vector<ComponentPointer>;

  /// Removes the components of the last stage, and adds new ones. The time of the stage is already up.
  void Tell(int stage, std::vector<EntityId> collected) {
    ServerEntity& progress = Client.Get(Progress);
    // The three components come and go together, so the presence of StageComponent stands for all
    // of them. The first call finds none and only adds.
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
    // Only Half leaves an item behind here: the owned part that the claim later removes.
    if (entry == Half) {
      Player.Share(OwnPart, "part",
                   Owned({Make<ItemLinkComponent>([](auto& link) { link.MarketId = HullPart; }), Make<QuantityMarker>(),
                          Make<OwnedQuantityComponent>([](auto& stock) { stock.Quantity = 1; })}));
    }
    // The list holds everything collected so far, not just the new entry: Half gives stage 1 with
    // {1, 3}, Box gives stage 1 with {1, 3, 2}.
    entry == Coins ? Tell(0, {Coins}) : entry == Half ? Tell(1, {Coins, Half}) : Tell(1, {Coins, Half, Box});
    if (entry == Box)
      Client.Send(Make<StageRewardEvent>([](auto& reward) { reward.Id = Box; }), {&Client.Get(Progress)});
  }

  // Puts an item on the market with the parts that all items here share, then appends the
  // components that make it a certain kind. The description is the same for each item, and the
  // boost test expects it in the tooltip.
  void Sell(EntityId id, const char* name, int price, int secondaryPrice, Components kind) {
    Components components{Make<ItemTextComponent>([&](auto& text) {
                            text.Name = name;
                            text.Description = "Points count twice.";
                          }),
                          Make<ItemIconComponent>([](auto& icon) { icon.Key = "prize"; }),
                          Make<PrimaryPriceComponent>([&](auto& cost) { cost.Price = price; }),
                          Make<SecondaryPriceComponent>([&](auto& cost) { cost.Price = secondaryPrice; }),
                          Make<LinkableComponent>()};
    components.insert(components.end(), kind.begin(), kind.end());
    Player.Share(id, "market item", components);
  }
  // Adds what makes an entity the player's own: the player's group in front, the holder and the
  // owned mark at the end. It works on its own copy of the list.
  static Components Owned(Components components) {
    components.insert(components.begin(), std::make_shared<PlayerGroupComponent>(PracticePlayer::UserId));
    components.push_back(Make<ItemHolder>([](auto& holder) { holder.UserId = PracticePlayer::UserId; }));
    components.push_back(Make<OwnedMarker>());
    return components;
  }
  // Takes the mark from both starting slots before setting it, so at most one of these two is
  // marked. Mounting the marked slot again removes the mark and adds it anew.
  void Mount(EntityId slot) {
    for (EntityId other : {FirstSlot, FirstSlot + 1}) {
      if (Client.Get(other).HasComponentOf<FlaggedMarker>()) Client.Remove<FlaggedMarker>(Client.Get(other));
    }
    Client.Add(Client.Get(slot), Make<FlaggedMarker>());
  }
  void AddSlot(EntityId id, const char* name) {
    Player.Share(id, "slot", Owned({Make<ItemDisplayName>([&](auto& display) { display.Name = name; })}));
  }
};
PRACTICE_DESK(95, ProgressionDesk);

class ProgressionRoad : public testing::Test {
 protected:
  ProgressionRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }
  // Waits until the path is shown, or hidden if shown is false, and returns false if that does not
  // happen within the limit. A path already in the wanted state succeeds.
  bool Shows(std::string_view path, bool shown = true) {
    return game.Until([&] { return static_cast<bool>(GameRun::Shown(path)) == shown; }, 300);
  }
  // Takes the notes and leaves the list empty, so each check sees only what was asked since the
  // one before.
  static std::vector<std::string> Heard() { return std::exchange(ProgressionDesk::Latest->Heard, {}); }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(ProgressionRoad, ExpeditionMapIsCollectedInStages) {
  EXPECT_FALSE(GameRun::Shown("StageTile/Open"));
  ProgressionDesk::Latest->OpenStages();
  ASSERT_TRUE(Shows("StageTile/Open"));
  // This refers to the component itself, and Tell replaces that component at the first choice. The
  // reference must not be used after the first take.
  auto& timer = EntityLookup::GetEntityById(ProgressionDesk::Progress).GetComponentOf<StageTimerComponent>();
  timer.DurationMs = 200'000;
  // An end in the future replaces the expired time from Tell, so that the screen can be looked at
  // while the stage is running.
  timer.EndTime = GameTime::Now() + 95;
  game.Click("StageTile/Open");
  game.Click("Intro/Body/Close");
  game.Look("expedition-under-way");
  // The stage is over from now on, before the first entry is chosen.
  timer.EndTime = GameTime::Now();
  // The icon is a position in the map's list, not an entry id: 0 is Coins, 1 is Half and 2 is Box.
  // The screen must be open, as its pointer is used unchecked.
  auto take = [&](int icon, const char* button) {
    game.Run(1);
    EXPECT_THAT(test::ScreenFaults(), testing::IsEmpty());
    Click(GameRun::Shown("Stages/Screen")->GetComponent<StageScreen>()->Map->Icons.at(icon)->ChosenToggle);
    game.Click(button);
    game.Run(1);
  };
  take(0, "Side/Choose");
  // The desk answers with stage 1 and keeps Coins as collected, which the next choice builds on.
  game.Click("NextStage");
  take(1, "Side/Choose");
  game.Click("Side/Claim");
  game.Run(1);
  take(2, "Side/TakeContainer");
  EXPECT_FALSE(GameRun::Shown("Stages/Screen"));
  EXPECT_TRUE(GameRun::Shown("Offer/Count")) << "the page of the crate opens";

  game.Click("Bar/Home");
  game.Click("StageTile/Open");
  // The desk answers by removing both the progress and the maps, so the screen and the tile that
  // opened it must go.
  game.Click("NextMap");
  EXPECT_TRUE(Shows("Stages/Screen", false) && Shows("StageTile/Open", false));
}

TEST_F(ProgressionRoad, UsedBoostCanBeBoughtAgain) {
  ProgressionDesk::Latest->SellBoost();
  // The ASSERT leaves only this lambda, so the test itself goes on after a missing card.
  auto doubleClick = [&] {
    ASSERT_TRUE(Shows("ItemCard (copy)"));
    game.Run(0.5f);
    Click(GameRun::Shown("ItemCard (copy)"), 0, 2);
    game.Run(0.5f);
  };
  game.Click("Bar/Garage");
  game.Click("Sections/Boosts");
  ASSERT_TRUE(Shows("ItemCard (copy)/Price"));
  EXPECT_EQ(GameRun::TextOf("ItemCard (copy)/Price"), "100");
  platform::MoveTo(GameRun::Shown("ItemCard (copy)"));
  game.Run(2);
  EXPECT_EQ(GameRun::TextOf("Tooltip/View"), "Points count twice.");
  game.Click("ItemCard (copy)");
  // Takes the pointer off the card, where it had brought up the tooltip.
  platform::MoveTo(GameRun::Shown("Side/Close"));
  game.Click("Side/BuyPrimary");
  game.Click("Confirmation/Primary");
  game.Run(1);
  EXPECT_TRUE(Shows("ItemCard (copy)/Own/Owned")) << "the list shows the new boost";
  // The first double click finds the owned boost and uses it up. The second one below finds none
  // left and leads to the purchase question instead.
  doubleClick();
  EXPECT_THAT(Heard(), ElementsAre("buys 930 for 100", "uses 931"));
  doubleClick();
  EXPECT_EQ(GameRun::TextOf("Confirmation/Text"), "Buy the boost Double points?") << "a used boost can be bought again";
}

TEST_F(ProgressionRoad, PlayerChoosesRenamesAndBuysVehicles) {
  ProgressionDesk& server = *ProgressionDesk::Latest;
  server.OpenSlots();
  game.Click("Bar/Garage");
  game.Click("Left/Previous");
  EXPECT_THAT(Heard(), ElementsAre("mounts 941"));
  game.Click("Name/Edit");
  game.Look("renaming");
  // The carriage return stands for the Enter key, which ends the renaming.
  Type("Fox\r");
  game.Run(0.5f);
  // Reads the name from the desk's entity rather than the screen, so the new name must have
  // reached the server's side.
  EXPECT_THAT(server.NameOf(ProgressionDesk::FirstSlot), testing::HasSubstr("Fox"));
  // From 941 the first step mounts 942 and the second reaches the offer, which mounts nothing.
  // That is why a single mount is heard below.
  for (int i = 0; i < 2; ++i) game.Click("Right/Next");
  game.Click("Vehicles/Offer/Buy");
  game.Click("Confirmation/Secondary");
  game.Run(1);
  EXPECT_THAT(Heard(), ElementsAre("mounts 942", "buys 940 for 70 gems"));
  // Three owned slots make 3 entries; an offer still in the list would make 4.
  EXPECT_EQ(GameRun::Shown("VehicleOverview/Vehicles")->GetComponent<ItemPager>()->EntryCount(), 3)
      << "no more vehicles are for sale";
}

}  // namespace
}  // namespace game
