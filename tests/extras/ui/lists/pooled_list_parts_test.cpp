/*
 * Runs the systems of a pooled list on a list with one header, a row prefab and one part prefab.
 * Entities join the group of the list's owner and get a marker, and the systems answer with rows.
 * Deleting a member takes its row away again, which the tests check by counting the views below
 * the list.
 */
#include "extras/ui/lists/pooled_list_parts.h"

#include "ui/lists/pooled_list.h"
#include "ui/widget_world.h"

namespace {

// The members build on each other in this order: the list uses World and Part, and Owner is looked
// up from the finished list.
struct PooledListParts : testing::Test {
  WidgetWorld World{{"PooledListSystem", "PooledRowSystem", "PooledPlaceSystem", "PooledListLookSystem"}};
  Ref<GameObject> Part = GameObject::Prefab("Part", [](GameObject& object) { Ui::Fill(object); });
  Ref<PooledChildList> List = World.Make<PooledChildList>([&](PooledChildList& list, GameObject& object) {
    // The header lives among the rows but is no row, and SeveralMembersToggle below switches it.
    list.KeepChild = Ui::Child(object, "Header")->GetTransform();
    list.ItemPrefab = GameObject::Prefab("Row", [](GameObject& row) {
                        Ui::OwnEntity(row);
                        auto view = row.AddComponent<PooledItemView>();
                        view->TintGraphic = row.AddComponent<Image>();
                        view->IndexText = Ui::Label(row, "Index");
                        view->Container = Ui::Child(row, "Parts")->GetTransform();
                      })->GetComponent<PooledItemView>();
    object.AddComponent<PrefabList>();
    object.AddComponent<PooledListBinding>()->SubViewPrefabs = {Part};
    object.AddComponent<SeveralMembersToggle>()->Target = list.KeepChild->GetGameObject();
    Ui::OwnEntity(object);
  });
  IEntity& Owner = *WidgetTree::EntityAround(*List);

  std::vector<Ref<PooledItemView>> Rows() const { return List->GetComponentsInChildren<PooledItemView>(); }
  template <class Marker>
  IEntity& Join() {
    IEntity& member = World.Entity("member");
    member.JoinGroup<PooledListGroupComponent>(Owner);
    member.AddComponentOf<Marker>();
    return member;
  }
};

TEST_F(PooledListParts, APlaceMarkerGetsARowWithoutAnEntity) {
  // This member joins before the owner has its own group, so the list must pick it up when the
  // group is added.
  Join<ListPlaceMarker>();
  Owner.AddOwnGroup<PooledListGroupComponent>();
  EXPECT_EQ(World.Count("ListFilledEvent"), 1);
  IEntity& second = Join<ListPlaceMarker>();
  World.Frame();
  EXPECT_EQ(Rows().size(), 2u);
  EXPECT_EQ(PlaceOf(Rows()[1]).Y, -142);
  World.Engine().DeleteEntity(second);
  // The row goes as soon as its member is deleted, without another frame.
  EXPECT_EQ(Rows().size(), 1u);
  // The remaining row holds one copy of the single part prefab.
  EXPECT_EQ(Rows()[0]->Container->ChildCount(), 1);
}

TEST_F(PooledListParts, RowsOfSeveralMembersHaveAHeaderAndTheColourOfTheList) {
  Owner.AddComponentOf<ListColourComponent>([](auto& colour) { colour.Colour = Color::Red; });
  Owner.AddOwnGroup<PooledListGroupComponent>();
  Owner.AddComponentOf<ListCapacityComponent>([](auto& capacity) { capacity.Count = 2; });
  Join<ListMemberMarker>();
  // One member is not several, so the header stays hidden until the second joins and hides again
  // when that one is deleted.
  EXPECT_FALSE(IsShown(List->KeepChild));
  EXPECT_EQ(Rows().at(0)->TintGraphic->Color(), Color::Red);
  IEntity& second = Join<ListMemberMarker>();
  EXPECT_TRUE(IsShown(List->KeepChild));
  World.Engine().DeleteEntity(second);
  EXPECT_FALSE(IsShown(List->KeepChild));
}

}  // namespace
