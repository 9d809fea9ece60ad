#include "extras/menus/lists/entity_row_list.h"

#include "menus/navigation/navigation_world.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/animated_panel.h"

namespace game {
namespace {

class EntityRows : public testing::Test, protected NavigationWorld {
 protected:
  EntityRows() : NavigationWorld({"RowChildResetSystem", "EntityRowListSystem"}) {}
};

TEST_F(EntityRows, PanelGroupStartsWithFirstPage) {
  Ref<AnimatedPanelGroup> group;
  View<RowPagesReset>("Pages", [&](auto&, GameObject& object) {
    group = Ui::Add<AnimatedPanelGroup>(object, "Group");
    for (int i = 0; i < 2; ++i) {
      Ui::Add<AnimatedPanel>(*group->GetGameObject(), "Page", [](AnimatedPanel& page) {
        page.GetGameObject()->AddComponent<CanvasGroup>();
        page.GetGameObject()->AddComponent<Animator>();
      });
    }
    group->CurrentIndex = 1;
  });
  EXPECT_EQ(group->CurrentIndex, 0);
}

TEST_F(EntityRows, RowsAreSortedByKeysBeyond32Bits) {
  for (auto [key, count] : {std::pair<std::int64_t, int>{5'000'000'000, 0}, {7, 1}}) {
    With(Of<RowKeyComponent>(key), RowNameComponent(), RowIconComponent(), Of<RowCountComponent>(count),
         Of<RowDetailComponent>("days", 3));
  }
  auto list = Spawn(EntityRowListPrefab());
  list->SetActive(false);
  list->SetActive(true);
  EXPECT_THAT(Texts("Number"), ElementsAre("#7", "#5000000000"));
  EXPECT_THAT(Texts("Badge"), ElementsAre("+1%"));
  EXPECT_EQ(TextOf("Detail"), "3 days");
}

}  // namespace
}  // namespace game
