#include "extras/menus/lists/row_list_panel.h"

#include "menus/navigation/navigation_world.h"
#include "ui/menu/back_override.h"

namespace game {
namespace {

class RowLists : public testing::Test, protected NavigationWorld {
 protected:
  RowLists() : NavigationWorld({"RowListSystem"}) {}
};

TEST_F(RowLists, ServerOpensPanelAndAddsRows) {
  Make({800, 600}, &RowListPanel::Build);
  Send(Of<RowListEvent>("Best", std::vector<RowListRecord>{{"Ann", 3, 10, "new"}}), User);
  EXPECT_EQ(TextOf("RowList/Title") + " " + TextOf("TextRow"), "Best Ann: 3 / 10 (new)");
  Pass(0.5f);
  Send(Of<RowListEvent>("Worst", std::vector<RowListRecord>{{"Eve", 0, 10, "new"}}), User);
  EXPECT_THAT(Texts("TextRow"), testing::ElementsAre("Ann: 3 / 10 (new)", "Eve: 0 / 10 (new)"))
      << "the second list is added to the first";
  EXPECT_TRUE(BackOverride::Run()) << "the back key closes the list, and not the screen";
  Pass(0.5f);
  EXPECT_FALSE(Shown("RowList") || BackOverride::IsTaken());
  Send(Of<RowListEvent>("Next", std::vector<RowListRecord>{{"Bob", 1, 10, "new"}}), User);
  Frames(2);
  EXPECT_THAT(Texts("TextRow"), testing::ElementsAre("Bob: 1 / 10 (new)")) << "the closed list has lost its rows";
}

}  // namespace
}  // namespace game
