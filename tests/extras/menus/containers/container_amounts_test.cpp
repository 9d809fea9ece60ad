/*
 * Checks the rows that list a container's amounts and the hint that it has contents. Marked
 * amounts fill the first rows and indicated ones follow, with zeroes left out; rows that aren't
 * needed show no text.
 */
#include "extras/menus/containers/container_amounts.h"

#include "extras/ui/lists/row_list.h"
#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/loading_indicator.h"

using namespace game;

namespace {

using namespace test;

class ContainerAmounts : public ItemTest {
 protected:
  ContainerAmounts() : ItemTest({"ContentAmountRowsSystem", "ContentRowsSystem", "ContentsHintSystem"}) {}
};

TEST_F(ContainerAmounts, MarkedAmountsComeFirstAndZeroesAreSkipped) {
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
  // The 0 is skipped, so 7 takes the first row with the mark and 5 the second with the indicator,
  // which leaves the third of the rows unused.
  Put<ContentAmountLists>(owner, [](auto& amounts) { amounts.Indicated = {5}, amounts.Marked = {0, 7}; });
  owner.AddComponent(list);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("7", "5"));
  EXPECT_TRUE(list->Rows[0]->GetComponent<AmountHolder>()->Mark->ActiveSelf());
  EXPECT_TRUE(list->Rows[1]->GetComponent<LoadingIndicator>()->IsVisible());
}

TEST_F(ContainerAmounts, HintIsVisibleIfTheContainerHasContents) {
  const auto box = SellContainer("Box", 10, {Sell<CategoryMarker3>("Paint")});
  const auto isHinted = [&] {
    // A new view is built on each call, so the second check doesn't rely on an existing hint
    // noticing that the contents were removed.
    const auto view = Make([&](GameObject& object) {
      object.AddComponent<ContentsHintView>()->ContainerId = Id(box);
      Ui::Hidden(object, "Hint")->AddComponent<ContentsHint>();
      return Ui::OwnEntity(object), object.GetComponent<ContentsHintView>();
    });
    // The hint starts hidden, so the search has to include inactive children.
    return view->GetComponentInChildren<ContentsHint>(true)->GetGameObject()->ActiveSelf();
  };
  EXPECT_TRUE(isHinted());
  box->Market().RemoveComponentOf<ContainerContentsComponent>();
  EXPECT_FALSE(isHinted());
}

}  // namespace
