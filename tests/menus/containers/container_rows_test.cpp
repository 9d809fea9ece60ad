#include "menus/containers/container_rows.h"

#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/loading_indicator.h"
#include "ui/lists/row_list.h"

using namespace game;

namespace {

using namespace test;

class ContainerRows : public ItemTest {
 protected:
  ContainerRows() : ItemTest({"ContentAmountRowsSystem", "ContentRowsSystem"}) {}

  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(ContainerRows, MarkedAmountsComeFirstAndZeroesAreSkipped) {
  auto list = Add("List")->AddComponent<RowList>();
  for (int i = 0; i < 3; ++i) {
    list->Rows.push_back(Ui::Add<AmountHolder>(*Canvas, "Row", [](AmountHolder& holder) {
      GameObject& row = *holder.GetGameObject();
      Ui::OwnEntity(row);
      holder.Label = Ui::Label(row, "Amount");
      holder.Mark = Ui::Child(row, "Mark");
      row.AddComponent<LoadingIndicator>()->Indicator = Ui::Child(row, "Indicator");
    }));
  }
  IEntity& owner = Entity("List");
  Put<ContentAmountLists>(owner, [](auto& amounts) { amounts.Indicated = {5}, amounts.Marked = {0, 7}; });
  owner.AddComponent(list);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("7", "5"));
  EXPECT_TRUE(list->Rows[0]->GetComponent<AmountHolder>()->Mark->ActiveSelf());
  EXPECT_TRUE(list->Rows[1]->GetComponent<LoadingIndicator>()->IsVisible());
}

TEST_F(ContainerRows, ItemMovesToAnotherContainerWhenItsOwnIsWithdrawn) {
  const Item paint = Sell<CategoryMarker3>("Paint");
  const auto chest = SellContainer("Chest", 10, {paint}), box = SellContainer("Box", 10, {paint});
  ASSERT_EQ(ContainerLinks::SourceOf(paint->Market()), &chest->Market());
  Engine().DeleteEntity(chest->Market());
  EXPECT_EQ(ContainerLinks::SourceOf(paint->Market()), &box->Market());
}

}  // namespace
