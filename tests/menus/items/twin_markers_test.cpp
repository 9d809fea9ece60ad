/*
 * Ties a view with two labels to an item entity and checks which label is visible as the owned
 * quantity, a marker component and the entity itself change. The first label stands for a quantity
 * of zero, gives way while FlaggedMarker is present, and both labels go dark once the entity is
 * deleted.
 */
#include "menus/items/twin_markers.h"

#include "menus/items/item_world.h"
#include "ui/building/ui_tree.h"
#include "ui/layout/object_pair.h"

using namespace game;

namespace {

using namespace test;

class TwinMarkers : public ItemTest {
 protected:
  TwinMarkers() : ItemTest({"TwinMarkerSystem"}) {}

  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(TwinMarkers, FirstMarkerIsShownForAUsedUpItem) {
  for (std::int64_t quantity : {0, 1}) {
    auto view = Add("View")->AddComponent<DualMarkerView>();
    view->FirstMarker = Label();
    view->SecondMarker = Label();
    IEntity& item = Own(Sell<CategoryMarker3>("Paint"), quantity);
    item.AddComponent(view);
    EXPECT_EQ(IsActive(view->FirstMarker), quantity == 0);
    // Ends on 0 so that the label is visible before the mounted check; ending on 1 would let that
    // check pass without the marker doing anything.
    for (std::int64_t now : {1, 0}) {
      item.GetComponentOf<OwnedQuantityComponent>().Quantity = now;
      Engine().ScheduleEventOfType<ItemCountChangedEvent>(item);
      EXPECT_EQ(IsActive(view->FirstMarker), now == 0);
    }
    item.AddComponentOf<FlaggedMarker>();
    EXPECT_FALSE(IsActive(view->FirstMarker)) << "the item is mounted";
    item.RemoveComponentOf<FlaggedMarker>();
    EXPECT_TRUE(IsActive(view->FirstMarker));
    Engine().DeleteEntity(item);
    EXPECT_FALSE(IsActive(view->FirstMarker) || IsActive(view->SecondMarker));
  }
}

}  // namespace
