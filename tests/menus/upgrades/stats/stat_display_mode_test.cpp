#include "menus/upgrades/stats/stat_display_mode.h"

#include "menus/upgrades/module_world.h"
#include "menus/upgrades/stats/item_stats_panel.h"
#include "menus/upgrades/stats/stat_display_mode_system.h"

using namespace game;
using namespace test;
namespace {

class StatDetails : public ModuleTest {
 protected:
  StatDetails() : ModuleTest({}) {}

  template <class T>
  Ref<T> Copy() {
    return Object::Instantiate(T::Prefab(), Canvas->GetTransform())->template GetComponent<T>();
  }
  Ref<ItemStatsPanel> StatsPanel() {
    return Make([](GameObject& object) { return Ui::OwnEntity(object), ItemStatsPanel::Build(object); });
  }
};

TEST_F(StatDetails, StatsLoseTheirDetailsInTheSimpleMode) {
  const auto label = Make([](GameObject& object) {
    return StatDisplayModeSystem::BuildSwitch(object), object.GetComponent<StatValueLabel>();
  });
  label->SetText("120 (100 + 20) hp");
  EXPECT_EQ(TextOf("Stat"), "120 (100 + 20) hp");
  ClickOn("Details");
  EXPECT_EQ(TextOf("Stat"), "120 hp");
  PlayerPrefs::SetInt(StatDisplayModeSystem::StatDisplayModeKey, 7);
  ClickOn("Details");
  EXPECT_TRUE(label->Detailed);
  ClickOn("Simple");
  EXPECT_FALSE(StatDisplayModeSystem::IsDetailed());
  EXPECT_EQ(Find("Details")->GetComponent<Image>()->Color(), Color::Gray);
}

}  // namespace
