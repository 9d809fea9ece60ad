// What the player gets for his money and his battles, by clicks alone.

#include <gtest/gtest.h>

#include "account/login/sign_in.h"
#include "app/game_run.h"
#include "app/practice/practice_stock.h"
#include "menus/account/account_page.h"
#include "menus/competitions/participant_panels.h"
#include "menus/daily/daily_entries.h"
#include "menus/results/best_player_card.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/stages/stage_components.h"
#include "menus/store/payment/purchase_events.h"
#include "menus/store/store_cards.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/user_components.h"
#include "services/application/language_setting.h"

namespace game {
namespace {

using test::GameRun;

class PracticeMarket : public testing::Test {
 protected:
  // ASSERT macros cannot be used in a constructor, so if the home page never shows, the failure is
  // noted and the test body still runs.
  PracticeMarket() {
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(2);
  }

  PracticePlayer& Player() const { return machine.Server.Player(); }
  const PracticeStock& Stock() const { return PracticeStock::Of(Player()); }
  std::int64_t Coins() const { return Player().User().GetComponentOf<PrimaryBalanceComponent>().Amount; }
  // Needs a crate entity in the player's stock, as the result of Owned is dereferenced unchecked.
  // Opening all crates must therefore leave the entity there with quantity 0.
  std::int64_t Crates() const {
    return Stock().Owned(PracticeStock::Crate)->GetComponentOf<OwnedQuantityComponent>().Quantity;
  }

  // Must stay above run, which is built from it and has to be destroyed before it.
  test::PracticeMachine machine;
  GameRun run{machine};
};

TEST_F(PracticeMarket, OnePrizeOfTheCompetitionIsHandedOutForNothing) {
  run.Click("Bar/Players");
  run.Look("prizes-of-competition");
  EXPECT_FALSE(Stock().Owned(PracticeStock::Forest));
  run.Click("PrizeRow (copy)/Choose");
  run.Run(1);
  EXPECT_TRUE(Stock().Owned(PracticeStock::Forest));
  // The balance is still the starting 5000, so the prize cost nothing.
  EXPECT_EQ(Coins(), 5000);
  run.Look("prize-of-competition");
  EXPECT_FALSE(GameRun::Shown("PrizeRow (copy)/Choose")) << "the others are gone";
}

TEST_F(PracticeMarket, TheEarningsOpenAllCrates) {
  Player().EnterBattle({.Length = 1});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Result/BestPlayer") != nullptr; }, 6000));
  run.Click("Content/Close");  // the tasks of the day
  run.Click("Row/Earnings");
  run.Run(1);
  // The battle has to bring more than one crate, otherwise a single opening could not show that
  // Open empties the whole stock.
  EXPECT_GT(Crates(), 1);
  run.Click("Container/Open");
  run.Run(1);
  EXPECT_EQ(Crates(), 0);
  EXPECT_TRUE(Stock().Owned(PracticeStock::Forest));
  run.Look("crates-of-earnings");
}

/// All numbers of what an entity consists of, but no moments.
struct Figures : FieldVisitor {
  std::string Text;
  void Field(std::string_view name, const FieldKind& kind, void* value) override {
    if (kind.Type == typeid(GameTime) || name == "Previous") return;  // a bar moves from there
    if (kind.Fields) return kind.Fields(value, *this);
    // Elements are visited under an empty name, so a list of the numbers 1 and 2 adds " =1 =2".
    if (kind.Element) return kind.Each(value, [&](void*, void* element) { Field("", *kind.Element, element); });
    if (kind.IsNumber) Text += FormatText(" {0}={1}", name, kind.WriteText(value));
  }
};

TEST_F(PracticeMarket, AnAccountIsTheSameAtItsNextSignInAlsoInAnotherLanguage) {
  ServerClient& client = Player().Client;
  // Hands an event straight to the server's client, without a click. The targets are looked up at
  // the moment of the call, so an entity has to exist before an event can name it.
  const auto say = [&]<class E>(E event, std::initializer_list<EntityId> targets) {
    std::vector<EntityPointer> entities;
    for (EntityId id : targets) entities.push_back(client.Get(id).Share());
    client.OnEvent(event, entities);
  };
  // Takes a snapshot of the entities with ids 10 to 999: for each id, the class name and figures
  // of its components. A set is used so that the order of the components does not matter.
  const auto all = [&] {
    std::map<EntityId, std::set<std::string>> entities;
    for (EntityId id = 10; id < 1000; ++id) {
      const ServerEntity* entity = client.Find(id);
      if (!entity) continue;
      for (const ComponentPointer& component : entity->Components()) {
        Figures figures;
        // The cast to a reference throws if a component is not Described, so such a component
        // cannot slip through uncompared.
        dynamic_cast<Described&>(*component).VisitFields(figures);
        entities[id].insert(std::string(ClassOf(*component).Name) + figures.Text);
      }
    }
    return entities;
  };
  constexpr EntityId crates = 209, plate = 210, slotOfHull = 303, gift = 470, starterPack = 413, method = 400;
  PurchaseItemEvent purchase;
  purchase.Quantity = 1;
  // The purchase comes before the mounting, which looks up the player's own hull by its id.
  say(purchase, {PracticePlayer::UserId, PracticeStock::MediumHull});
  say(MountItemEvent(), {PracticeStock::OwnedOf(PracticeStock::MediumHull)});
  say(OpenContainerEvent(), {crates});
  say(SlotMountEvent(), {plate, slotOfHull});
  say(UpgradePrimaryRequestEvent(), {plate});
  say(ClaimOfferEvent(), {gift});
  say(DirectPurchaseEvent(), {method, starterPack});
  say(PrizeChosenEvent(), {875});
  for (int battle = 0; battle < 3; ++battle) {
    Player().EnterBattle({.VehicleCount = 2, .Length = 1});
    // The next battle, and the snapshot after the last one, must wait until the player has left
    // this one.
    ASSERT_TRUE(run.Until([&] { return !Player().IsInBattle(); }));
    run.Run(4);
  }
  say(EntryViewRequestEvent(), {960});
  say(RewardTakenEvent(), {970});
  say(ChooseEntryEvent(), {986});
  say(ResultClosedEvent(), {PracticePlayer::UserId});
  const auto before = all();

  // Both rounds are compared with the same snapshot, so a difference that builds up over several
  // sign-ins shows as well.
  for (const std::string_view language : {LanguageSetting::German, LanguageSetting::English}) {
    say(SignedOutSignal(), {PracticePlayer::SessionId});
    run.Run(1);
    ASSERT_EQ(all().size(), 0u);
    // The session is still there after the sign-out, although the snapshot is empty. The language
    // is changed on it before SignIn, so that the account is built anew in that language.
    client.Change<LanguageTagComponent>(Player().Session(), [&](auto& told) { told.Language = language; });
    Player().SignIn("player");
    run.Run(1);
    const auto after = all();
    // An id that is gone afterwards counts as an empty set, so the failure names it instead of
    // at() throwing.
    for (const auto& [id, components] : before)
      EXPECT_EQ(components, after.contains(id) ? after.at(id) : std::set<std::string>()) << id;
    // The loop only visits ids from before; the sizes reveal entities that have been added.
    EXPECT_EQ(before.size(), after.size());
  }
}

TEST(PracticeWords, ReachAGermanPlayerInGerman) {
  test::PracticeMachine machine;
  GameRun run{machine};
  // Set before the wait for the home page, so the pages looked at below come after the change.
  LanguageSetting::Set(LanguageSetting::German);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  run.Run(2);
  run.Look("german-home");
  run.Click("Bar/Garage");
  run.Run(1);
  EXPECT_EQ(GameRun::TextOf("HullSummary/Title"), "Leichte Wanne");
  run.Click("Sections/Weapons");
  run.Look("german-weapons");
  machine.Server.Player().EnterBattle({.Length = 1});
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("EntryView (copy)/Claim") != nullptr; }, 6000));
  run.Run(1);
  run.Look("german-tasks");
}

}  // namespace
}  // namespace game
