/*
 * Takes three rows from a pooled list and checks them before layout is switched on, after it and
 * once all are released. The rows are looked up anew for each check, because the layout can change
 * their order.
 */
#include "ui/lists/pooled_list.h"

#include "ui/widget_world.h"

namespace {

TEST(PooledList, RowsWithoutASlotFollowThoseWithASlot) {
  WidgetWorld world;
  Ref<PooledChildList> list = world.Make<PooledChildList>([&](PooledChildList& list, GameObject& object) {
    list.KeepChild = Ui::Child(object, "Header")->GetTransform();
    list.ItemPrefab = GameObject::Prefab("Row", [](GameObject& row) {
                        Ui::Fill(row);
                        auto view = row.AddComponent<PooledItemView>();
                        view->IndexText = Ui::Label(row, "Index");
                      })->GetComponent<PooledItemView>();
  });
  const auto rows = [&] { return list->GetComponentsInChildren<PooledItemView>(); };
  const auto places = [&] {
    world.Frame();
    std::vector<float> places;
    for (auto& row : rows()) places.push_back(PlaceOf(row).Y);
    return places;
  };
  auto animator = list->GetGameObject()->AddComponent<Animator>();
  for (int i = 0; i < 3; ++i) list->Acquire();
  // Only the third row gets an index, and after the layout the row listed first shows it.
  rows()[2]->SetIndex(1);
  EXPECT_THAT(places(), ElementsAre(0, 0, 0));
  animator->SetBool(PooledChildList::LayoutFlag, true);
  // The first row lies one step of 71 below the top, and each further row one step more.
  EXPECT_THAT(places(), ElementsAre(-71, -142, -213));
  EXPECT_EQ(rows()[0]->IndexText->Content(), "1");
  EXPECT_EQ(WidgetTree::RectOf(list)->Rect().Height, 279);
  list->ReleaseAll();
  // The release spares KeepChild, which is not a pooled row.
  EXPECT_THAT(list->GetTransform()->Children(), ElementsAre(list->KeepChild));
}

}  // namespace
