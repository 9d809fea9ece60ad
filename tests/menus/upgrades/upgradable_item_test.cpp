/*
 * Checks the model behind the upgrade menu without opening its window: the step to the next level,
 * stat values per level, price order, and the systems that turn request components into events or
 * new entities. The tests change entities and read back the view models, the recorded events or
 * the entities that result. Several cases sit just at or beyond a limit, such as the last level or
 * a level past the end of a table.
 */
#include "menus/items/entity_amount_comparer.h"
#include "menus/items/item_use.h"
#include "menus/settings/language_page.h"
#include "menus/upgrades/entity_spawning.h"
#include "menus/upgrades/module_world.h"
#include "menus/upgrades/stats/stat_bars.h"
#include "menus/upgrades/upgrade_costs.h"
#include "menus/upgrades/upgrade_signal.h"

using namespace game;
using namespace test;
using testing::ElementsAre;

namespace {

class Module : public ModuleTest {
 protected:
  Module()
      : ModuleTest({"UpgradeSignalSystem", "ComponentShareSystem", "UnitRecordSenderSystem", "UpgradeSpawnSystem",
                    "RegisterCardTemplate"}) {}
};

TEST_F(Module, ItsNextStepDependsOnOwnershipLevelAndPoints) {
  struct Case {
    int Level;
    std::int64_t Points;
    bool CanUpgrade;
    int Requirement, Primary, Secondary;
  };
  for (Case c : {Case{2, 30, true, 30, 300, 30},
                 {2, 29, false, 30, 300, 30},
                 {4, 1LL << 32, true, 50, 500, 50},
                 {5, 999, false, 0, 0, 0}}) {
    SetLevel(*plate, c.Level);
    SetPoints(*plate, c.Points);
    EXPECT_EQ(plate->CanUpgrade(), c.CanUpgrade) << c.Level;
    EXPECT_THAT((std::array{plate->NextLevelValueA(), plate->NextLevelValueB(), plate->NextLevelValueC()}),
                ElementsAre(c.Requirement, c.Primary, c.Secondary));
  }
  // The records have the indexes 0 to 4, one for each step up, so the last level has none.
  EXPECT_THROW(plate->LevelRecordAt(5), IndexError);

  EXPECT_EQ(shield->NextLevelValueB(), 0);
  EXPECT_EQ(shield->LevelCount(), 5);
  EXPECT_TRUE(shield->HasReachedFirstThreshold());
  // With its linked entities gone, the model answers with false, null or an empty name instead of
  // throwing. A model that was never filled does throw when asked for its kind.
  shield->ProgressEntity = shield->LinkedNameEntity = shield->LinkedObjectEntity = nullptr;
  EXPECT_FALSE(shield->HasReachedFirstThreshold() || shield->CanUpgrade() || shield->LinkedObject());
  EXPECT_EQ(shield->LinkedName(), "");
  EXPECT_THROW(UpgradableItemViewModel().KindCode(), NullReferenceError);
}

TEST(Stats, GrowWithTheLevel) {
  // An interpolated record uses just its first and last value, so the 99 must never show up. Level
  // 1 of 4 gives 10 + 10 * 1 / 4 = 12.5, and level 7 is held at the last value.
  const StatRecord even{.Interpolated = true, .Values = {10, 99, 20}}, listed{.Values = {1, 2, 3}};
  for (auto [level, value] : {std::pair(0, 10.0f), {1, 12.5f}, {4, 20.0f}, {7, 20.0f}})
    EXPECT_EQ(even.ValueAt(level, 4), value);
  // A highest level of 0 must give the first value rather than a division by zero.
  EXPECT_EQ(even.ValueAt(0, 0), 10);
  // A listed record takes the level, capped at the highest level, as its index: level 4 capped at
  // 1 gives the second value. With a cap of 5 the index 4 lies outside the three values.
  EXPECT_EQ(listed.ValueAt(4, 1), 2);
  EXPECT_THROW(listed.ValueAt(4, 5), IndexError);
  EXPECT_FALSE(StatRecord().IsVarying());
}

TEST_F(Module, ARangeHasASecondNumberUnlessThatStartsLower) {
  // The first range gives 10 + 10 * -1 = 0. The second starts at 5, below 10, and is left out.
  EXPECT_EQ((StatRange{"", 10, 20, 5, 50}.Text(-1)), "0");
  // The starts decide, not the results: both begin at 10, so 12.5 is shown although it is below
  // 15.
  EXPECT_EQ((StatRange{"", 10, 20, 10, 15}.Text(0.5f)), "15 - 12.5");
}

TEST(Stats, TheFractionIsThatOfWhatAllSlotsCanBeWorth) {
  SlotLevelTable table;
  table.Rows = {{1, 2, 3, 4, 5}, {7, 10}};
  // Level 7 is capped at the end of its row: 5 + 7 + 7 = 19.
  EXPECT_EQ(StatBarView::Total({{0, 7}, {1, 0}, {1, 0}}, table), 19);
  EXPECT_EQ(StatBarView::Fraction({{0, 4}, {1, 1}}, 2, table), 0.75f);
  // No slots means a division by zero, which yields infinity.
  EXPECT_EQ(StatBarView::Fraction({{0, 0}}, 0, table), INFINITY);
  EXPECT_THROW(StatBarView::Total({{2, 0}}, table), IndexError);
  table.Rows = {{INT32_MAX}};
  EXPECT_EQ(StatBarView::Total({{0, 0}, {0, 0}}, table), -2);
  EXPECT_EQ(StatBarView::Fraction({}, 2, table), -1);
}

TEST_F(Module, ItemsAreOrderedByTheirFirstAmount) {
  IEntity &dear = plate->Market(), &cheap = loader->Market(), &free = shield->Market();
  dear.AddComponentOf<PrimaryPriceComponent>().Price = 50;
  cheap.AddComponentOf<PrimaryPriceComponent>();
  cheap.AddComponentOf<SecondaryPriceComponent>().Price = 5;
  EXPECT_EQ(EntityAmountComparer::Compare(&dear, &cheap), 1);
  EXPECT_EQ(EntityAmountComparer::Compare(&free, &cheap), -1);
  EXPECT_EQ(EntityAmountComparer::Compare(&dear, nullptr), 0);
  plate->Owned().AddComponentOf<OwnedMarker>();
  // The price of 50 sits on the market entity, and the owned plate is given the same amount.
  EXPECT_EQ(EntityAmountComparer::AmountOf(plate->Owned()), 50);
  plate->Owned().AddComponentOf<StackComponent>();
  EXPECT_EQ(EntityAmountComparer::AmountOf(plate->Owned()), std::nullopt);
}

TEST_F(Module, ASpawnedEntityHasTheTemplateOfItsSourceAndThePayload) {
  Engine()
      .CreateEntityWithTemplateType<LanguageCardTemplate>("languages/de")
      .AddComponentOf<SpawnRequestComponent>(
          [](auto& request) { request.Payload = std::make_shared<StackComponent>(); });
  // The payload serves as the search key: the source holds it inside the request, not as a
  // component of its own, so a single entity is found.
  const auto spawned = IEngine::NodesOfType<NodeWith<StackComponent>>();
  ASSERT_EQ(spawned.size(), 1u);
  EXPECT_EQ(spawned[0].Entity->GetComponentOf<LanguageCard>().Code, "de");
}

TEST_F(Module, RequestsOnEntitiesArePassedOn) {
  IEntity& crate = Entity("Crate");
  crate.AddComponentOf<OwnedQuantityComponent>().Quantity = 5;
  crate.AddComponentOf<UseOneRequestComponent>();
  crate.AddComponentOf<UseAllRequestComponent>();
  // The first request stands for one piece, the second for the whole quantity of 5.
  EXPECT_THAT(Requests(), ElementsAre("UnitRecord, Crate, 1", "UnitRecord, Crate, 5"));

  // Drops the earlier events so that the next check sees just those caused by the signal.
  Events.clear();
  crate.AddComponentOf<SignalTargetComponent>([&](auto& signal) { signal.Target = plate->OwnedItem; });
  EXPECT_THAT(Events, ElementsAre("RowSelectedEvent", "ItemSelectedEvent"));

  crate.AddComponentOf<ComponentLinkComponent>([&](auto& link) {
    link.Linked = crate.ShareComponentOf<OwnedQuantityComponent>();
    link.Target = user.Share();
  });
  EXPECT_EQ(user.GetComponentOf<OwnedQuantityComponent>().Quantity, 5);
  // The linked component stays on the target for as long as the link exists, so removing the link
  // takes it away again.
  crate.RemoveComponentOf<ComponentLinkComponent>();
  EXPECT_FALSE(user.HasComponentOf<OwnedQuantityComponent>());
}

}  // namespace
