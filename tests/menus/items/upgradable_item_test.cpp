/*
 * Tests the upgrade rules of an item model and the arithmetic behind its displayed stats. The
 * fixture supplies the items plate and shield, whose level and points are set before the model is
 * asked for its next step; the stat tests work on plain values without a world.
 */
#include "menus/items/upgradable_item.h"

#include "menus/upgrades/module_world.h"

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

TEST_F(Module, TheNextLevelDependsOnOwnershipLevelAndPoints) {
  struct Case {
    int Level;
    std::int64_t Points;
    bool CanUpgrade;
    int Requirement, Primary, Secondary;
  };
  for (Case c : {Case{2, 30, true, 30, 300, 30},
                 {2, 29, false, 30, 300, 30},
                 {4, 1LL << 32, true, 50, 500, 50},
                 {5, 999, false, 0, 0, 0},
                 {7, 999, false, 0, 0, 0},  // the server has removed levels
                 {-3, 10, true, 10, 100, 10}}) {
    SetLevel(*plate, c.Level);
    SetPoints(*plate, c.Points);
    EXPECT_EQ(plate->CanUpgrade(), c.CanUpgrade) << c.Level;
    EXPECT_THAT((std::array{plate->NextLevelValueA(), plate->NextLevelValueB(), plate->NextLevelValueC()}),
                ElementsAre(c.Requirement, c.Primary, c.Secondary));
  }
  EXPECT_THROW(plate->LevelRecordAt(5), IndexError);

  EXPECT_EQ(shield->NextLevelValueB(), 0);
  EXPECT_EQ(shield->LevelCount(), 5);
  EXPECT_TRUE(shield->HasReachedFirstThreshold());
  // Without these links the queries must still answer with false, zero or empty text instead of
  // throwing.
  shield->ProgressEntity = shield->LinkedNameEntity = shield->LinkedObjectEntity = nullptr;
  EXPECT_FALSE(shield->HasReachedFirstThreshold() || shield->CanUpgrade() || shield->LinkedObject());
  EXPECT_EQ(shield->LinkedName(), "");
  EXPECT_THROW(UpgradableItemViewModel().KindCode(), NullReferenceError);
}

TEST(Stats, ValuesGrowWithTheLevel) {
  const StatRecord even{.Interpolated = true, .Values = {10, 99, 20}}, listed{.Values = {1, 2, 3}};
  // An interpolated record uses only its ends, so 99 is ignored: level 1 of 4 gives 10 + (20 - 10)
  // / 4 = 12.5, and level 7 stays at 20.
  for (auto [level, value] : {std::pair(0, 10.0f), {1, 12.5f}, {4, 20.0f}, {7, 20.0f}})
    EXPECT_EQ(even.ValueAt(level, 4), value);
  // A top level of 0 would make the share 0 / 0; the first value is expected instead.
  EXPECT_EQ(even.ValueAt(0, 0), 10);
  EXPECT_EQ(listed.ValueAt(4, 1), 2);
  EXPECT_THROW(listed.ValueAt(4, 5), IndexError);
  EXPECT_FALSE(StatRecord().IsVarying());
}

TEST_F(Module, ASecondRangeIsHiddenIfItStartsBelowTheFirst) {
  // The first range extends below its start: 10 + (20 - 10) * -1 = 0.
  EXPECT_EQ((StatRange{"", 10, 20, 5, 50}.Text(-1)), "0");
  EXPECT_EQ((StatRange{"", 10, 20, 10, 15}.Text(0.5f)), "15 - 12.5");
}

}  // namespace
