/*
 * Fills upgrade cards for owned and unowned modules and compares the name, level and points they
 * show.
 */
#include "menus/upgrades/upgrade_item_view.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class ModuleCards : public ModuleTest {
 protected:
  template <class T>
  Ref<T> Copy() {
    return Object::Instantiate(T::Prefab(), Canvas->GetTransform())->template GetComponent<T>();
  }
};

TEST_F(ModuleCards, ACardCountsLevelsFromOneIfTheModuleIsOwned) {
  const auto card = Copy<UpgradeItemView>();
  // OwnLevel makes the card read the module's own level. Levels are stored from 0, so 2 is shown
  // as 3.
  card->Show(plate->Market().Id(), UpgradeItemView::OwnLevel, true, true);
  EXPECT_THAT(ShownTexts(card), ElementsAre("Plate", "Level", "3", "Points: 30 / 30"));
  card->Show(loader->Market().Id(), 3, false, false);
  EXPECT_THAT(ShownTexts(card), ElementsAre("", "Level", "4", ""));
  // The card shows no name here, but its object is still named after the module.
  EXPECT_EQ(card->Name(), "Loader");
  SetPoints(*shield, 4);
  card->Show(shield->Market().Id(), UpgradeItemView::OwnLevel, true, true);
  card->ShowPreview("gift", 12);
  // The preview amount replaces the name. An unowned module has level 0.
  EXPECT_THAT(ShownTexts(card), ElementsAre("12", "Level", "0", "Points: 4 / 30"));
  EXPECT_THROW(card->Show(hull->Market().Id(), 0, true, true), NullReferenceError);
}

}  // namespace
