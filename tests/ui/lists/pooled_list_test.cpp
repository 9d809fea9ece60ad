#include "ui/lists/pooled_list.h"

#include "menus/lists/pooled_list_members.h"
#include "model/battle/team.h"
#include "model/user/current_user.h"
#include "ui/widget_world.h"

namespace {

struct PooledList : testing::Test {
  WidgetWorld World{{"PooledListSystem", "PooledRowSystem", "PooledRowLookSystem", "PooledPlaceSystem"}};
  Ref<GameObject> Part = GameObject::Prefab("Part", [](GameObject& object) {
    Ui::Fill(object);
    object.AddComponent<EntityBehaviour>();
  });
  Ref<PooledChildList> List = World.Make<PooledChildList>([&](PooledChildList& list, GameObject& object) {
    list.KeepChild = Ui::Child(object, "Header")->GetTransform();
    list.ItemPrefab = GameObject::Prefab("Row", [](GameObject& row) {
                        Ui::OwnEntity(row);
                        row.AddComponent<RowColours>();
                        auto view = row.AddComponent<PooledItemView>();
                        view->TintGraphic = row.AddComponent<Image>();
                        view->IndexText = Ui::Label(row, "Index");
                        view->Container = Ui::Child(row, "Parts")->GetTransform();
                      })->GetComponent<PooledItemView>();
    object.AddComponent<PrefabList>()->Prefabs = {Part};
    object.AddComponent<PooledListBinding>()->SubViewPrefabs = {Part};
    object.AddComponent<SeveralMembersToggle>()->Target = list.KeepChild->GetGameObject();
    Ui::OwnEntity(object);
  });
  IEntity& Owner = *WidgetTree::EntityAround(*List);

  std::vector<Ref<PooledItemView>> Rows() const { return List->GetComponentsInChildren<PooledItemView>(); }
  std::vector<float> Places() {
    World.Frame();
    std::vector<float> places;
    for (auto& row : Rows()) places.push_back(PlaceOf(row).Y);
    return places;
  }
  template <class Marker>
  IEntity& Join(std::uint8_t team = 1) {
    IEntity& member = World.Entity("member");
    member.AddComponentOf<TeamComponent>().Team = team;
    member.JoinGroup<PooledListGroupComponent>(Owner);
    member.AddComponentOf<Marker>();
    return member;
  }
};

TEST_F(PooledList, RowsWithoutASlotFollowThoseWithASlot) {
  auto animator = List->GetGameObject()->AddComponent<Animator>();
  for (int i = 0; i < 3; ++i) List->Acquire();
  Rows()[2]->SetIndex(1);
  EXPECT_THAT(Places(), ElementsAre(0, 0, 0));
  animator->SetBool(PooledChildList::LayoutFlag, true);
  EXPECT_THAT(Places(), ElementsAre(-71, -142, -213));
  EXPECT_EQ(Rows()[0]->IndexText->Content(), "1");
  EXPECT_EQ(WidgetTree::RectOf(List)->Rect().Height, 279);
  List->ReleaseAll();
  EXPECT_THAT(List->GetTransform()->Children(), ElementsAre(List->KeepChild));
}

TEST_F(PooledList, ARemovedMembersRowIsReused) {
  Owner.AddComponentOf<TeamComponent>().Team = 1;
  IEntity& first = Join<ListMemberMarker>();
  first.AddComponentOf<CurrentUserComponent>();
  first.AddComponentOf<ListDimmedMarker>();
  Owner.AddOwnGroup<PooledListGroupComponent>();
  EXPECT_FALSE(IsShown(List->KeepChild));
  Owner.AddComponentOf<ListCapacityComponent>([](auto& capacity) { capacity.Count = 2; });
  Join<ListMemberMarker>(2);
  ASSERT_EQ(Rows().size(), 1u);
  auto row = Rows()[0];
  EXPECT_EQ(row->TintGraphic->Color(), Color::Yellow);
  EXPECT_EQ(row->GetComponent<CanvasGroup>()->Alpha, 0.4f);
  EXPECT_TRUE(IsShown(List->KeepChild));

  first.AddComponentOf<ListIndexComponent>([](auto& index) { index.Index = 3; });
  EXPECT_THAT(Places(), ElementsAre(-213));
  World.Engine().DeleteEntity(first);
  EXPECT_FALSE(IsShown(List->KeepChild));
  Join<ListMemberMarker>();
  EXPECT_THAT(Rows(), ElementsAre(row));
  EXPECT_THAT(Places(), ElementsAre(-71));
  EXPECT_EQ(row->GetComponent<CanvasGroup>()->Alpha, 1);
  EXPECT_EQ(row->SubViews.At(Part)->GetComponent<EntityBehaviour>()->Entity, WidgetTree::EntityAround(*row));
}

TEST_F(PooledList, APlaceMarkerGetsARowWithoutAnEntity) {
  Join<ListPlaceMarker>();
  Owner.AddOwnGroup<PooledListGroupComponent>();
  EXPECT_EQ(World.Count("ListFilledEvent"), 1);
  IEntity& second = Join<ListPlaceMarker>();
  EXPECT_THAT(Places(), ElementsAre(-71, -142));
  World.Engine().DeleteEntity(second);
  EXPECT_THAT(Places(), ElementsAre(-71));
  EXPECT_EQ(Rows()[0]->Container->ChildCount(), 1);
}

}  // namespace
