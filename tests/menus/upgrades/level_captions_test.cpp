/*
 * Checks the texts that explain a module's next level, in the info view and in the tooltip.
 */
#include "menus/upgrades/level_captions.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class ModuleInfo : public ModuleTest {
 protected:
  template <class T>
  Ref<T> Copy() {
    return Object::Instantiate(T::Prefab(), Canvas->GetTransform())->template GetComponent<T>();
  }
};

TEST_F(ModuleInfo, TheInfoShowsThePointsForTheNextLevel) {
  const auto info = Copy<UpgradeInfoView>();
  SetLevel(*plate, 3);
  info->SetContent(plate);
  // Levels are stored from 0 and shown from 1, so 3 reads "Level 4". 30 of 40 points fill the bar
  // to 0.75.
  EXPECT_THAT(ShownTexts(info), ElementsAre("Plate (Level 4)", "About Plate", "Points: 30 / 40"));
  EXPECT_EQ(info->ProgressBar->FillAmount(), 0.75f);
  EXPECT_THROW(info->Show(*hull), ArgumentError);
}

TEST_F(ModuleInfo, TheTooltipComparesOnlyStatsThatTheNextLevelChanges) {
  auto textsAt = [&](int level) {
    const auto tooltip = Copy<UpgradeTooltipView>();
    tooltip->Show(UpgradeTooltipContent{"N", "D", level, 5, *plate->LinkedObject()});
    return ShownTexts(tooltip);
  };
  // The range differs in the next level and gets two values with an arrow, while the weight stays
  // at 7 t and is shown once.
  EXPECT_THAT(textsAt(2),
              ElementsAre("N", "Level 3", "D", "Level 3", "Level 4", "Range", "14 m", "→", "16 m", "Weight", "7 t"));
  EXPECT_THAT(textsAt(5), ElementsAre("N", "Level 6", "D", "Range", "20 m", "Weight", "7 t"));
  EXPECT_THAT(textsAt(-1), ElementsAre("N", "D", "Range", "10 m", "Weight", "7 t"));
  EXPECT_THROW(Copy<UpgradeTooltipView>()->Show("text"), NullReferenceError);
}

}  // namespace
