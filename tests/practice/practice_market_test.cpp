// Tests what the player gets for money and battles, using only clicks.

#include <gtest/gtest.h>

#include "account/login/sign_in.h"
#include "account/notices/notice_cards.h"
#include "app/battle_run.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "menus/account/account_page.h"
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/daily/daily_entries.h"
#include "menus/garage/item_slot_screen.h"
#include "menus/navigation/popup_queue.h"
#include "menus/results/best_player_card.h"
#include "menus/rewards/item_grid.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/reward_track.h"
#include "menus/stages/icon_scatter_panel.h"
#include "menus/stages/stage_components.h"
#include "menus/stages/stage_screen.h"
#include "menus/store/store_cards.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/items/module_components.h"
#include "model/items/purchase_events.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/sharing/commands.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/input_field.h"
#include "practice/accounts_file.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"
#include "render/decals/impact_mark.h"
#include "services/config/language_setting.h"
#include "support/expected_errors.h"
#include "tutorial/threshold_trigger.h"
#include "tutorial/tutorial_queries.h"
#include "tutorial/tutorial_setup.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {
namespace {

using test::GameRun;

// Runs the whole game in one process with its practice server. A test either clicks through the
// screens with run or hands an event straight to the server with Say, and then compares what the
// server's entities hold with what the screen shows. GoogleTest builds a new fixture for each
// test, so purchases and balances do not carry over from one test to the next.
class PracticeMarket : public testing::Test {
 protected:
  // Waits until both the menu button and the level display are there, then lets the menu settle
  // before a test clicks. EXPECT is used because the ASSERT macros contain a return that a
  // constructor does not allow, so a failed start is reported and the test body still runs.
  PracticeMarket() {
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(2);
  }

  PracticePlayer& Player() const { return machine.Server.Player(); }
  const PracticeStock& Stock() const { return PracticeStock::Of(Player()); }
  std::int64_t Coins() const { return Player().User().GetComponentOf<PrimaryBalanceComponent>().Amount; }
  // Reads the quantity without checking the pointer, so the owned crate entity must exist even
  // when the player has none left. The test that opens them relies on this when it expects 0.
  std::int64_t Crates() const {
    return Stock().Owned(PracticeStock::Crate)->GetComponentOf<OwnedQuantityComponent>().Quantity;
  }

  // Hands the event to the server as if the game had sent it, without a click. The ids become
  // entities in the given order, which matters for events with two targets such as buyer and item,
  // and each id must already exist for this client. The event is a copy so that callers can pass a
  // temporary.
  template <class E>
  void Say(E event, std::initializer_list<EntityId> targets) {
    std::vector<EntityPointer> entities;
    for (EntityId id : targets) entities.push_back(Player().Client.Get(id).Share());
    Player().Client.OnEvent(event, entities);
  }
  // Waits for the end of a battle before it enters the next one and leaves time afterwards for the
  // results. A failed ASSERT here returns from this helper, not from the test that called it.
  void FightThreeBattles() {
    for (int battle = 0; battle < 3; ++battle) {
      Player().EnterBattle({.VehicleCount = 2, .Length = 1});
      ASSERT_TRUE(run.Until([&] { return !Player().IsInBattle(); }));
      run.Run(4);
    }
  }

  bool IsLedOn() { return Player().User().HasComponentOf<ThresholdComponent>(); }

  // Must stand before run, which is built on it and has to be destroyed first.
  test::PracticeMachine machine;
  GameRun run{machine};
};

TEST_F(PracticeMarket, PlayerCanTakeOnePrizeOfTheCompetition) {
  run.Click("Bar/Players");
  run.Look("prizes-of-competition");
  EXPECT_FALSE(Stock().Owned(PracticeStock::Forest));
  run.Click("PrizeRow (copy)/Choose");
  run.Click("PrizeQuestion/Take");
  run.Run(1);
  EXPECT_TRUE(Stock().Owned(PracticeStock::Forest));
  // The same balance as before the prize, so taking it costs nothing.
  EXPECT_EQ(Coins(), 5000);
  run.Look("prize-of-competition");
  EXPECT_FALSE(GameRun::Shown("PrizeRow (copy)/Choose")) << "the player can take only one prize";
}

TEST_F(PracticeMarket, EarningsPageOpensAllCrates) {
  Player().EnterBattle({.Length = 1});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Result/BestPlayer") != nullptr; }, 6000));
  run.Click("Row/Earnings");
  run.Run(1);
  // More than one crate is needed here, because the next click has to show that a single press
  // opens the whole pile and not just one.
  EXPECT_GT(Crates(), 1);
  run.Click("Container/Open");
  run.Run(1);
  EXPECT_EQ(Crates(), 0);
  EXPECT_TRUE(Stock().Owned(PracticeStock::Forest));
  run.Look("crates-of-earnings");
}

/// Collects all numbers in an entity's components, except times.
struct Figures : FieldVisitor {
  // Grows by one piece per number in the order of the visit, for example " Quantity=4". Texts are
  // left out, which is what allows accounts in two languages to be compared.
  std::string Text;
  void Field(std::string_view name, const FieldKind& kind, void* value) override {
    if (kind.Type == typeid(GameTime) || name == "Duration") return;  // depends on the time of the sign-in
    if (name == "Previous") return;                                   // only the start of an animation
    // Structures are entered before the check for numbers, and their inner fields appear without
    // the name of the outer one. List elements get an empty name, so a list of 1 and 2 becomes "
    // =1 =2" and its order counts.
    if (kind.Fields) return kind.Fields(value, *this);
    if (kind.Element) return kind.Each(value, [&](void*, void* element) { Field("", *kind.Element, element); });
    if (kind.IsNumber) Text += FormatText(" {0}={1}", name, kind.WriteText(value));
  }
};

// Changes the account in many ways, takes a picture of its numbers, and then signs in twice from
// the saved file to compare. The second pass saves an account that was itself loaded, so a loss
// that shows up only after loading and saving again is found too.
TEST_F(PracticeMarket, AccountIsUnchangedAtTheNextSignIn) {
  const std::filesystem::path file = Application::TemporaryPath() / "accounts.json";
  // Opened before the changes, because Save takes no path and has to write to this file.
  AccountsFile::Open(file);
  const ServerClient& client = Player().Client;
  // Maps each entity id to the texts of its components. A set makes the order of the components
  // irrelevant. An entity enters the map with its first compared component, so one without such
  // components is left out.
  const auto all = [&] {
    std::map<EntityId, std::set<std::string>> entities;
    // Ids outside 10 to 999 are not compared. The session must lie outside this range, because it
    // still exists after the sign-out, when the map is expected to be empty.
    for (EntityId id = 10; id < 1000; ++id) {
      const ServerEntity* entity = client.Find(id);
      if (!entity) continue;
      for (const ComponentPointer& component : entity->Components()) {
        if (dynamic_cast<NoticeSeenMarker*>(component.get())) continue;  // added after the first sign-in
        Figures figures;
        // The cast to a reference throws if a component does not describe its fields, so such a
        // component fails the test instead of being skipped silently.
        dynamic_cast<Described&>(*component).VisitFields(figures);
        entities[id].insert(std::string(ClassOf(*component).Name) + figures.Text);
      }
    }
    return entities;
  };
  constexpr EntityId crates = 209, plate = 210, slotOfHull = 303, gift = 470, starterPack = 413, method = 400;
  PurchaseItemEvent purchase;
  purchase.Quantity = 1;
  // The purchase must come first: the next line looks up the owned hull, which does not exist
  // until it is bought.
  Say(purchase, {PracticePlayer::UserId, PracticeStock::MediumHull});
  Say(MountItemEvent(), {PracticeStock::OwnedOf(PracticeStock::MediumHull)});
  Say(OpenContainerEvent(), {crates});
  Say(GridItemSeenEvent(), {720, 721, 722});  // closes the cards with the contents
  Say(SlotMountEvent(), {plate, slotOfHull});
  Say(UpgradePrimaryRequestEvent(), {plate});
  Say(ClaimOfferEvent(), {gift});
  Say(DirectPurchaseEvent(), {method, starterPack});
  Say(PrizeChosenEvent(), {875});
  // The battles have to come before the task reward is requested and before the picture is taken,
  // so that progress, score and rewards from battles are part of the comparison.
  FightThreeBattles();
  Say(EntryViewRequestEvent(), {960});
  Say(RewardTakenEvent(), {970});
  ChooseEntryEvent coinsOfExpedition;
  coinsOfExpedition.EntryId = 1;
  Say(coinsOfExpedition, {986});
  Say(ResultClosedEvent(), {PracticePlayer::UserId});
  EXPECT_FALSE(client.Find(starterPack)) << "the offer can be bought only once";
  EXPECT_GT(client.Get(870).GetComponentOf<ScoresComponent>().Total, 94'100) << "battles add score to the competition";
  // From here on nothing may change the account except signing out and in, or the comparison below
  // loses its meaning.
  const auto before = all();

  for (const std::string_view language : {LanguageSetting::German, LanguageSetting::English}) {
    Say(SignedOutSignal(), {PracticePlayer::SessionId});
    run.Run(1);
    // Stops the test if entities survive the sign-out, since leftovers would match the picture
    // without having been loaded.
    ASSERT_EQ(all().size(), 0u);
    AccountsFile::Save();
    // Empties the accounts in memory, so what the next sign-in finds must come from the file.
    PracticeAccount::All().clear();
    AccountsFile::Open(file);
    // Set before the sign-in, because the texts of the entities are made in the language that the
    // session has at that moment.
    Player().Client.Change<LanguageTagComponent>(Player().Session(), [&](auto& told) { told.Language = language; });
    Player().SignIn("player");
    run.Run(1);
    const auto after = all();
    // A missing entity is compared as an empty set, so the failure names its id instead of ending
    // in an exception from at.
    for (const auto& [id, components] : before)
      EXPECT_EQ(components, after.contains(id) ? after.at(id) : std::set<std::string>()) << id;
    // Catches entities that exist only after the sign-in, which the loop over the earlier ones
    // cannot see.
    EXPECT_EQ(before.size(), after.size());
  }
}

TEST_F(PracticeMarket, BattleEventAfterTheSignOutIsIgnored) {
  Player().SignOut();
  // A battle event can still arrive when its user is gone. It carries no targets here and must
  // pass without an exception.
  EXPECT_NO_THROW(Player().Client.OnEvent(*Make<BattleReadyEvent>(), {}));
}

TEST_F(PracticeMarket, ExchangePaysTheAmountThatTheFormShows) {
  // This is 2^24 + 1, the first whole number that a float cannot hold. It becomes 16,777,216, and
  // at ten coins per gem that pays 167,772,160, while exact integers would give 167,772,170. The
  // expected value below is therefore the rounded one.
  constexpr std::int64_t gems = 16'777'217;
  Player().ChangeBalance({.Gems = gems});
  const std::int64_t before = Coins();
  SpendConfirmedEvent spend;
  spend.Count = gems;
  Say(spend, {Player().User().Id()});
  EXPECT_EQ(Coins() - before, 167'772'160);
}

// Signs out right after the battle, before the menu has had time to handle the result. The first
// turn must give 5200 coins and the second 5400, so the 200 coins of a battle are neither lost nor
// paid again at a later sign-in.
TEST_F(PracticeMarket, UnpaidCoinsArePaidAtTheNextSignIn) {
  for (int turn = 0; turn < 2; ++turn) {
    Player().EnterBattle({.VehicleCount = 2, .Length = 1});
    ASSERT_TRUE(run.Until([&] { return !Player().IsInBattle(); }));
    Player().SignOut();
    Player().SignIn("player");
    EXPECT_EQ(Coins(), 5000 + (turn + 1) * 200);
  }
}

TEST_F(PracticeMarket, SignInElsewhereShowsAnErrorScreen) {
  // Must come before the event that causes the error, which is announced here as expected.
  test::ExpectErrors(1);
  // Send goes from the server to the game, the opposite direction of Say.
  Player().Client.Send(std::make_shared<SessionTakenEvent>(), {&Player().Session()});
  Player().SignOut();  // otherwise the menu would be loaded again
  EXPECT_TRUE(run.Until([] { return GameRun::TextOf("Error/Window/Title") == "Signed in elsewhere"; }, 600));
}

TEST_F(PracticeMarket, TutorialIsOfferedAgainInAnotherLanguage) {
  // Signs the same newcomer in again in the given language and tells whether the first tutorial is
  // among the steps offered. The flag isNew is set for the first call alone, and the later calls
  // return to that account.
  const auto isTaughtIn = [&](std::string_view language, bool isNew = false) {
    Say(SignedOutSignal(), {PracticePlayer::SessionId});
    run.Run(1);
    Player().Client.Change<LanguageTagComponent>(Player().Session(), [&](auto& told) { told.Language = language; });
    Player().SignIn("newcomer", isNew);
    run.Run(1);
    return std::ranges::count(Player().User().GetComponentOf<TutorialStepNamesComponent>().Names, "tutorials/first") >
           0;
  };
  EXPECT_TRUE(isTaughtIn(LanguageSetting::English, true));
  EXPECT_TRUE(isTaughtIn(LanguageSetting::English)) << "the player has not finished the tutorial";
  for (const bool isCompleted : {false, true})  // at the same time, which means that the player leaves the tutorial
    Say(TutorialStepStateEvent(10, 14, isCompleted), {PracticePlayer::UserId});
  // Leaving the tutorial counts for the language in which it was left, so German still offers it
  // on the next line.
  EXPECT_FALSE(isTaughtIn(LanguageSetting::English));
  EXPECT_TRUE(isTaughtIn(LanguageSetting::German));
  FightThreeBattles();
  EXPECT_FALSE(isTaughtIn(LanguageSetting::English)) << "the player already knows the game";
}

TEST_F(PracticeMarket, FinishedTutorialLeadsToTheNextOne) {
  // Signs in again and returns the tutorial that begins, or an empty text. The first tutorial
  // begins by being first in the list. A later one also needs the threshold component on the user,
  // so a listed tutorial that is still waiting gives an empty text.
  const auto taught = [&](bool isNew = false) -> std::string {
    Say(SignedOutSignal(), {PracticePlayer::SessionId});
    run.Run(1);
    Player().SignIn("newcomer", isNew);
    run.Run(1);
    const auto& names = Player().User().GetComponentOf<TutorialStepNamesComponent>().Names;
    const bool begins = !names.empty() && (names.front() == "tutorials/first" || IsLedOn());
    return begins ? names.front() : "";
  };
  // Reports the last step as begun and later as completed. The time between the two events is
  // needed, because both at the same moment would mean that the player leaves the tutorial.
  const auto finish = [&](std::int64_t tutorial, std::int64_t lastStep) {
    Say(TutorialStepStateEvent(tutorial, lastStep, false), {PracticePlayer::UserId});
    run.Run(1);
    Say(TutorialStepStateEvent(tutorial, lastStep, true), {PracticePlayer::UserId});
  };
  EXPECT_EQ(taught(true), "tutorials/first");
  EXPECT_FALSE(IsLedOn());
  // The last step of these tutorials is one above their id, so the first call is finish(40, 41).
  for (const int hint : {40, 50, 60, 70, 80}) finish(hint, hint + 1);
  finish(10, 14);
  EXPECT_EQ(taught(), "tutorials/upgrades");
  finish(20, 26);
  EXPECT_EQ(taught(), "") << "the player has no coins for the next tutorial";
  FightThreeBattles();
  EXPECT_TRUE(IsLedOn()) << "the next tutorial starts without a new sign-in";
  EXPECT_EQ(taught(), "tutorials/store");
  finish(30, 29);
  EXPECT_FALSE(IsLedOn());
  EXPECT_EQ(taught(), "");
}

TEST_F(PracticeMarket, TutorialsGiveTheirRewardsOnce) {
  constexpr EntityId plate = 210;
  const auto crates = [&] {
    return Player().Client.Get(PracticeStock::OwnedCrate).GetComponentOf<OwnedQuantityComponent>().Quantity;
  };
  const auto before = crates();
  TutorialIdEvent rewardStep;
  rewardStep.Id = 15;
  // The same step is reported twice and must bring one crate in total.
  for (int i = 0; i < 2; ++i) Say(rewardStep, {PracticePlayer::UserId});
  EXPECT_EQ(crates(), before + 1);
  // The constant holds the id of the owned module, while Give expects the market item, so MarketOf
  // converts it.
  Player().Desk<PracticeStock>().Give(PracticeStock::MarketOf(plate), 1);
  const auto points = [&] {
    return Player().Client.Get(PracticeStock::DataOf(110)).GetComponentOf<ProgressPointsComponent>().Points;
  };
  // Sets the points to zero first, so that a value above zero can come only from the notice that
  // follows.
  Player().Client.Change<ProgressPointsComponent>(Player().Client.Get(PracticeStock::DataOf(110)),
                                                  [](auto& progress) { progress.Points = 0; });
  Say(TutorialItemNoticeEvent(), {plate});
  EXPECT_GT(points(), 0);
}

TEST_F(PracticeMarket, EachVehicleHasItsOwnNameAndParts) {
  constexpr EntityId scout = PracticeStock::FirstVehicle, guard = scout + 1, plate = 210, slotOfHull = 303;
  ServerClient& client = Player().Client;
  PurchaseItemEvent purchase;
  purchase.Quantity = 1;
  Say(purchase, {PracticePlayer::UserId, PracticeStock::MediumHull});
  // Mounting a vehicle makes it the current one, and the hull and module mounted next go to it.
  // With another order they would end up on the scout.
  Say(MountItemEvent(), {guard});
  EXPECT_EQ(Stock().Vehicle(true).Hull, PracticeStock::Hull);
  Say(MountItemEvent(), {PracticeStock::OwnedOf(PracticeStock::MediumHull)});
  Say(SlotMountEvent(), {plate, slotOfHull});
  // Renames the vehicle with the same kind of command that changes a component from the game, so
  // the name counts as the player's own choice.
  ComponentChangeCommand rename;
  rename.Entity = client.Get(guard).Share();
  rename.Component = Make<ItemDisplayName>([](auto& own) { own.Name = "Forest"; });
  client.OnCommand(rename);

  // The first turn checks the vehicles as they were set up and the second checks them after a
  // sign-in. Both switch from one vehicle to the other and back, by mounting the scout and by
  // clicking the row of the guard.
  for (int turn = 0; turn < 2; ++turn) {
    Say(MountItemEvent(), {scout});
    EXPECT_EQ(Stock().Vehicle(true).Hull, PracticeStock::Hull);
    EXPECT_EQ(Stock().Vehicle(true).Modules.size(), 0u);
    Say(OwnerRowClickedEvent(), {guard});
    EXPECT_EQ(Stock().Vehicle(true).Hull, PracticeStock::MediumHull);
    EXPECT_EQ(Stock().Vehicle(true).Modules.size(), 1u);
    Say(SignedOutSignal(), {PracticePlayer::SessionId});
    client.Change<LanguageTagComponent>(Player().Session(),
                                        [](auto& told) { told.Language = LanguageSetting::German; });
    Player().SignIn("player");
    EXPECT_EQ(client.Get(scout).GetComponentOf<ItemDisplayName>().Name, "Späher");
    const float reload = PracticeItem::Get(PracticeStock::ArcGun).Second;  // not a whole number
    // German writes a decimal comma, so a reload time of 2.5 would read "Nachladen (2,5 s)".
    EXPECT_EQ(client.Get(PracticeStock::ArcGun).GetComponentOf<ItemDetailsComponent>().Entries[1].Label,
              ReplaceAll(FormatText("Nachladen ({0} s)", reload), ".", ","));
    EXPECT_EQ(client.Get(guard).GetComponentOf<ItemDisplayName>().Name, "Forest")
        << "names that the player has chosen are not translated";
    // Reads the hull from the vehicle's own entry, which also works for a vehicle that is not the
    // current one.
    const auto hullOf = [&](EntityId vehicle) {
      return client.Get(vehicle).GetComponentOf<OwnerEntryComponent>().FirstId;
    };
    EXPECT_EQ(hullOf(scout), PracticeStock::OwnedOf(PracticeStock::Hull));
    EXPECT_EQ(hullOf(guard), PracticeStock::OwnedOf(PracticeStock::MediumHull));
  }
}

TEST_F(PracticeMarket, PlayerBuysAndNamesAThirdVehicle) {
  const auto gems = [&] { return Player().User().GetComponentOf<SecondaryBalanceComponent>().Amount; };
  const std::int64_t before = gems();
  run.Click("Bar/Garage");
  // Two steps lead past the two vehicles that the player has to the first slot for sale.
  for (int turn = 0; turn < 2; ++turn) run.Click("Right/Next");
  run.Run(1);
  run.Look("slot-for-sale");
  run.Click("Offer/Buy");
  run.Look("slot-question");
  run.Click("Confirmation/Secondary");
  run.Run(1);
  EXPECT_EQ(gems(), before - 100);
  run.Look("third-vehicle");
  run.Click("Name/Edit");
  GameRun::Shown("Window/Input")->GetComponent<platform::InputField>()->SetText("Badger");
  // Gives the field a frame to take in the new text before the Enter key confirms it.
  run.Frame();
  platform::Type("\r");
  run.Run(1);
  run.Look("named-vehicle");
  const ServerEntity& third = Player().Client.Get(PracticeStock::FirstVehicle + 2);
  EXPECT_EQ(third.GetComponentOf<ItemDisplayName>().Name, "Badger");
  EXPECT_TRUE(third.HasComponentOf<FlaggedMarker>());
  run.Click("Right/Next");
  run.Run(1);
  EXPECT_EQ(GameRun::TextOf("Buy/Price"), "250") << "each slot costs more than the one before";
  run.Look("next-slot");
}

TEST_F(PracticeMarket, FifthLevelBringsAVehicle) {
  run.Click("Bar/Garage");
  for (int turn = 0; turn < 3; ++turn) run.Click("Right/Next");
  run.Run(1);
  EXPECT_EQ(GameRun::TextOf("Offer/Level"), "Opens at level 5");
  run.Look("locked-vehicle");
  ServerEntity& user = Player().User();
  // The component holds the new level and the event announces it to the game. The test does both
  // because it sets the level without earning it.
  Player().Client.Change<LevelComponent>(user, [](auto& level) { level.Level = 5; });
  Player().Client.Send(Make<LevelChangedEvent>(), {&user});
  run.Run(2);
  run.Look("vehicle-of-level");
  EXPECT_FALSE(GameRun::Shown("Offer/Level"));
  const auto slots = GameRun::Shown("VehicleOverview/Vehicles")->GetComponentsInChildren<PagerSlotView>(true);
  // Joins the captions with a comma after each, so one comparison checks names, order and number
  // of slots. The third slot shows its name although this test has not bought it, and the fourth
  // has turned from an offer into a vehicle.
  std::string names;
  for (const auto& slot : slots) names += slot->Caption->Content() + ",";
  EXPECT_EQ(names, "Scout,Guard,Ranger,New vehicle 4,");
}

TEST_F(PracticeMarket, PlayerMarksWallsWithTheMountedSpray) {
  PracticeStock& stock = Player().Desk<PracticeStock>();
  stock.Give(PracticeStock::Star, 1);
  stock.Mount(PracticeStock::Star);
  run.Click("Home/Play");
  using Looks = NodeWith<MarkLookComponent>;
  // Waits for the first mark, and stops the test without one, because the next line reads element
  // 0.
  ASSERT_TRUE(run.Until([] { return !IEngine::NodesOfType<Looks>().empty(); }));
  EXPECT_EQ(IEngine::NodesOfType<Looks>()[0].Its->IconKey, "rank");
}

TEST_F(PracticeMarket, LooksShowTheAmmunitionAndTheShareOfPaints) {
  constexpr const char* share = "Collection/Caption";
  run.Click("Bar/Garage");
  run.Click("Sections/Looks");
  run.Run(1);
  run.Look("paints");
  // One paint of three gives 33%, and two give 66%. The share is cut off and not rounded, as 2/3
  // is 66.7%.
  EXPECT_EQ(GameRun::TextOf(share), "Paints collected: 33%");
  EXPECT_FALSE(GameRun::Shown("ItemPicture/Picture"));
  Player().Desk<PracticeStock>().Give(PracticeStock::Forest, 1);
  run.Run(1);
  EXPECT_EQ(GameRun::TextOf(share), "Paints collected: 66%");
  run.Click("Parts/Weapon");
  run.Click("Lists/Ammunition");
  run.Run(1);
  run.Look("ammunition");
  EXPECT_TRUE(GameRun::Shown("ItemPicture/Picture"));
  // Switches there and back, so that a picture left over from the ammunition list would be noticed
  // among the paints.
  for (const bool isOfPaints : {true, false}) {
    run.Click(isOfPaints ? "Lists/WeaponPaints" : "Lists/Ammunition");
    run.Run(1);
    EXPECT_NE(!!GameRun::Shown("ItemPicture/Picture"), isOfPaints);
  }
}

TEST_F(PracticeMarket, FirstResultShowsTheRightNumberOfCrates) {
  const std::int64_t crates = Crates();
  Player().Client.Get(870).GetComponentOf<ScoresComponent>().Total = 0;  // the end of a competition also brings crates
  Player().EnterBattle({.Length = 60});
  ASSERT_TRUE(run.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; }));
  // The ids of a battle follow from the player's vehicle: the weapon is 100 above it and the
  // enemies are 3 to 5 above it. The test depends on this numbering.
  const EntityId own = IEngine::NodesOfType<test::DrivingNode>()[0].Entity->Id(), weapon = own + 100;
  // Hits the enemies until the battle ends. Targets and weapon are looked up anew in each pass
  // because they can disappear meanwhile, and the short run at the end lets the battle move on,
  // without which the loop would not finish.
  while (Player().IsInBattle()) {
    HitListEvent shot;
    for (EntityId enemy : {own + 3, own + 4, own + 5}) {
      if (ServerEntity* target = Player().Client.Find(enemy)) shot.Hits.emplace_back().Entity = target->Share();
    }
    if (Player().Client.Find(weapon)) Say(shot, {weapon});
    run.Run(0.2f);
  }
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }, 6000));
  run.Click("Row/Earnings");
  run.Run(3);
  EXPECT_GT(Crates(), crates);
  // Compares the sign and one digit, such as "+3", so the gain must stay below ten crates.
  EXPECT_EQ(GameRun::TextOf("Points/Won").substr(0, 2), FormatText("+{0}", Crates() - crates));

  const ServerEntity& destroyed = Player().Client.Get(961);
  // A task has news while its shown progress differs from its current one. Later battles without a
  // destroyed vehicle must bring the two together again.
  const auto hasNews = [&] {
    const auto& task = destroyed.GetComponentOf<EntryProgressComponent>();
    return task.Previous != task.Current;
  };
  EXPECT_TRUE(hasNews());
  run.Click("Buttons/Leave");
  FightThreeBattles();
  EXPECT_FALSE(hasNews()) << "no vehicle was destroyed in the last battles";
}

TEST_F(PracticeMarket, RewardThatThePlayerOwnsIsPaidInCoins) {
  PracticeStock& stock = Player().Desk<PracticeStock>();
  // The first reward gives the paint and leaves the coins alone. The second finds it owned and
  // pays 300 coins instead.
  stock.Reward(PracticeStock::Forest, 1);
  EXPECT_EQ(Coins(), 5000);
  stock.Reward(PracticeStock::Forest, 1);
  EXPECT_EQ(Coins(), 5300);
  run.Run(1);
  run.Look("coins-for-a-paint");
  EXPECT_EQ(GameRun::TextOf("RewardRow (copy)/Name"), "Forest: you have it already");
}

TEST_F(PracticeMarket, NextExpeditionMapOpensAfterThreeBattles) {
  constexpr EntityId expedition = 986;
  const auto take = [&](EntityId entry) {
    ChooseEntryEvent choice;
    choice.EntryId = entry;
    Say(choice, {expedition});
  };
  FightThreeBattles();
  for (int map = 0; map < 2; ++map) {
    // Taken before the first choice, so the second check of coins + 200 shows that choosing again
    // on the closed map pays nothing.
    const std::int64_t coins = Coins();
    take(1);
    EXPECT_EQ(Coins(), coins + 200);
    Say(NextStageEvent(), {expedition});
    take(2);
    Say(NextStageEvent(), {expedition});
    take(3);
    Say(NextLayoutEvent(), {expedition});
    take(1);
    EXPECT_EQ(Coins(), coins + 200) << "the next map is still closed";
    // Three more battles open the next map, and the second pass of the loop proves it by being
    // paid for entry 1 again.
    FightThreeBattles();
    Say(NextLayoutEvent(), {expedition});
  }
}

TEST_F(PracticeMarket, PiecesOfTheExpeditionBecomeAPaint) {
  FightThreeBattles();
  run.Run(1);
  // Starts with most of the pieces, so that one walk through the map is enough to complete the
  // paint.
  Player().Client.Change<OwnedQuantityComponent>(Player().Client.Get(989), [](auto& pieces) { pieces.Quantity = 4; });
  // Chooses an icon on the map and confirms with the given button. The screen is fetched anew on
  // each call, because the test leaves it and comes back.
  const auto take = [&](int icon, const char* button) {
    run.Run(1);
    Click(GameRun::Shown("Stages/Screen")->GetComponent<StageScreen>()->Map->Icons.at(icon)->ChosenToggle);
    run.Click(button);
    run.Run(1);
  };
  for (const char* button : {"Buttons/Leave", "Content/Close", "StageTile/Open", "Intro/Body/Close"}) {
    run.Click(button);
    run.Run(1);
  }
  take(0, "Side/Choose");
  run.Click("NextStage");
  take(1, "Side/TakeContainer");
  // Leaves the map between two stages and returns, so the progress must survive closing the
  // screen.
  run.Click("Bar/Home");
  run.Click("StageTile/Open");
  run.Click("NextStage");
  run.Run(1);
  // Does the steps of take by hand, because the picture has to be made between choosing and
  // confirming.
  Click(GameRun::Shown("Stages/Screen")->GetComponent<StageScreen>()->Map->Icons.at(2)->ChosenToggle);
  run.Run(1);
  run.Look("last-piece");
  run.Click("Side/Choose");
  run.Run(1);
  run.Look("all-pieces");
  EXPECT_FALSE(Stock().Owned(PracticeStock::Prism));
  run.Click("Side/Claim");
  run.Run(1);
  run.Look("paint-of-pieces");
  EXPECT_TRUE(Stock().Owned(PracticeStock::Prism));
  EXPECT_EQ(Player().Client.Get(989).GetComponentOf<OwnedQuantityComponent>().Quantity, 0);
}

TEST_F(PracticeMarket, ContentsOfSeveralCratesAppearCardByCard) {
  // Counts cards by their opacity, since a card can exist in the scene before it has faded in.
  const auto visible = [] {
    int cards = 0;
    for (const auto& card : Object::FindObjectsOfType<GridCard>())
      cards += card->GetComponent<platform::CanvasGroup>()->Alpha > 0;
    return cards;
  };
  run.Click("Bar/Store");
  run.Click("Tabs/Containers");
  run.Click("Owned/Open");
  // Catches the moment with exactly one visible card. If the cards appeared together, the count
  // would jump past 1 and this wait would fail.
  EXPECT_TRUE(run.Until([&] { return visible() == 1; }, 60));
  run.Run(2);
  run.Look("cards-of-crates");
  EXPECT_EQ(visible(), 3);
  run.Click("Batch/Close");
  run.Run(1);
  EXPECT_EQ(visible(), 0);
  EXPECT_EQ(GameRun::TextOf("Offer/Count"), "0 crates");
  run.Look("after-cards");
}

TEST_F(PracticeMarket, NewDayBringsNewTasksAndGifts) {
  constexpr EntityId task = 960, gift = 470;
  Player().EnterBattle({.VehicleCount = 2, .Length = 1});
  ASSERT_TRUE(run.Until([&] { return !Player().IsInBattle(); }));
  const ServerClient& client = Player().Client;
  Say(EntryViewRequestEvent(), {task});
  Say(ClaimOfferEvent(), {gift});
  EXPECT_FALSE(client.Find(task));
  EXPECT_TRUE(client.Get(gift).HasComponentOf<ClaimedMarker>());
  // A full day and one second crosses midnight whatever the time of day was.
  machine.Now += 24 * 3600 + 1;
  run.Run(1);
  ASSERT_TRUE(client.Find(task));
  EXPECT_EQ(client.Get(task).GetComponentOf<EntryProgressComponent>().Current, 0);
  EXPECT_FALSE(client.Get(gift).HasComponentOf<ClaimedMarker>());

  // Gives the whole days left, with the rest cut off. The first run lets the server notice a
  // changed clock. On the second day of a season of 20 days, 18 and a fraction remain, which gives
  // 18. The first day of the next season gives 19.
  const auto daysOfSeason = [&] {
    run.Run(1);
    const float end = Player().User().GetComponentOf<TrackEndComponent>().End.Seconds;
    return static_cast<int>((end - machine.Now) / PracticeDay::Length);
  };
  const auto signInAnew = [&] {
    Player().SignOut();
    Player().SignIn("player");
  };
  signInAnew();
  EXPECT_EQ(daysOfSeason(), 18);
  machine.Now += 18 * PracticeDay::Length;
  EXPECT_EQ(daysOfSeason(), 0);
  machine.Now += PracticeDay::Length;
  EXPECT_EQ(daysOfSeason(), 19) << "the next season begins while the player is signed in";
  // Moves on by one full season, so the same 19 days must remain, this time after a new sign-in.
  machine.Now += 20 * PracticeDay::Length;
  signInAnew();
  EXPECT_EQ(daysOfSeason(), 19) << "the next season begins with a sign-in";
}

TEST(PracticeItems, UnknownItemIdThrows) {
  EXPECT_EQ(PracticeItem::Get(PracticeItem::Drone).Icon, std::string("drone"));
  EXPECT_THROW(PracticeItem::Get(7), KeyNotFoundError);
}

// Does not use the fixture, because the language has to be set before the home screen is loaded,
// and the fixture waits for that screen in its constructor.
TEST(PracticeWords, GermanPlayerGetsGermanTexts) {
  test::PracticeMachine machine;
  GameRun run{machine};
  LanguageSetting::Set(LanguageSetting::German);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  run.Run(2);
  run.Look("german-home");
  EXPECT_NE(GameRun::TextOf("Last/Preview").find("Willkommen"), std::string::npos);
  EXPECT_EQ(machine.Server.Player().Client.Get(413).GetComponentOf<OfferDescription>().Title, "Starterpaket");
  run.Click("Bar/Garage");
  run.Run(1);
  EXPECT_EQ(GameRun::TextOf("HullSummary/Title"), "Leichte Wanne");
  run.Click("Sections/Weapons");
  run.Look("german-weapons");
  machine.Server.Player().EnterBattle({.Length = 1});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }, 6000));
  run.Click("Buttons/Leave");
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("EntryView (copy)/Claim") != nullptr; }));
  run.Run(1);
  run.Look("german-tasks");
}

}  // namespace
}  // namespace game
