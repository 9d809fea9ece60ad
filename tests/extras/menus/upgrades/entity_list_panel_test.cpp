/*
 * Checks that adding an EntityListComponent to an entity fills the stats panel with the names of
 * the listed items.
 */
#include "extras/menus/upgrades/entity_list_panel.h"

#include "menus/upgrades/module_world.h"
#include "menus/upgrades/stats/item_stats_panel.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class EntityListPanel : public ModuleTest {
 protected:
  EntityListPanel() : ModuleTest({"EntityListPanelSystem"}) {}
};

TEST_F(EntityListPanel, PanelNamesTheItemsOfAList) {
  const auto panel = Make([](GameObject& object) { return Ui::OwnEntity(object), ItemStatsPanel::Build(object); });
  loader->Market().AddComponentOf<SlotRewardComponent>().IsForWeapon = true;
  loader->Market().AddComponentOf<SlotFlagComponent>().Flag = true;
  // Three entities give only two names, because the user entity yields no text. The loader appears
  // as its slot reward, not under an item name.
  Entity("List").AddComponentOf<EntityListComponent>(
      [&](auto& list) { list.Entities = {plate->MarketEntity(), user.Share(), loader->MarketEntity()}; });
  EXPECT_THAT(ShownTexts(panel), ElementsAre("New items", "", "Plate", "Active weapon slot"));
}

}  // namespace
