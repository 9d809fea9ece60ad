/*
 * Checks how a grid lays out a batch of item entities in rows, passes them on one by one and
 * confirms the batch. Items are collected while a block entity exists and placed once it is
 * deleted. A placed batch is closed: later items wait until its entities are gone.
 */
#include "menus/rewards/item_grid.h"

#include "menus/items/item_fixture.h"
#include "ui/animation/animator_resetter.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/back_override.h"

namespace {

struct CardBatch : ItemFixture {
  CardBatch() : ItemFixture({"ItemGridSystem"}) {}
};

TEST_F(CardBatch, GridPlacesBatchInOrderAndConfirmsOnce) {
  auto grid = World.Make<ItemGrid>([](ItemGrid& made, GameObject& object) {
    made.Rows = {Ui::Row(object, "Upper"), Ui::Row(object, "Lower")};
    // The limit equals the four items added below, so the grid presses Confirm by itself.
    made.FullCount = made.AutoSubmitCount = 4;
    made.PartialObject = made.FilledObjectA = made.FilledObjectB = Ui::Child(object, "Decoration");
    made.ConfirmButton = Ui::AddButton(object, "Confirm")->GetGameObject();
    Ui::OwnEntity(object);
  });
  int confirmed = 0;
  grid->ConfirmButton->GetComponent<Button>()->OnClick.AddListener([&] { ++confirmed; });
  auto card = Ui::Prefab<GridCard>("GridCard", [](GridCard& made, GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    made.Label = Ui::Label(object, "Name");
    made.Resetter = object.AddComponent<AnimatorResetter>();
    made.Resetter->Animator = object.AddComponent<Animator>();
  });
  IEntity& block = World.Entity("block");
  block.AddComponentOf<GridBlockComponent>();
  auto addItem = [&](const char* name, int kind, float time) -> IEntity& {
    IEntity& item = Item(name)->Market();
    item.AddComponentOf<GridItemOrder>([&](auto& order) { order.Kind = kind, order.Time = time; });
    item.AddComponentOf<GridItemTiming>().Stagger = 0.2f;
    // Items take their card from this prefab, so it has to outlive the adding of items.
    item.AddComponentOf<GridItemSource>([&](auto& source) { source.Prefab = card->GetGameObject(); });
    return item;
  };
  std::vector<IEntity*> items;
  // A higher kind comes first and an earlier time breaks ties: a has kind 2, b and c share kind 1
  // with times 1 and 2, and d has kind 0.
  for (auto [name, kind, time] : {std::tuple("c", 1, 2.0f), {"d", 0, 0.0f}, {"a", 2, 5.0f}, {"b", 1, 1.0f}})
    items.push_back(&addItem(name, kind, time));
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid), IsEmpty());
  World.Engine().DeleteEntity(block);
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid->Rows[0]), ElementsAre("a", "b"));
  EXPECT_THAT(TextsIn(grid->Rows[1]), ElementsAre("c", "d"));

  // The stagger of 0.2 seconds has let two of the four cards through by now; the next two seconds
  // cover the rest.
  World.Run(0.35f);
  EXPECT_EQ(World.Count("GridRelayEvent"), 2);
  World.Run(2);
  EXPECT_EQ(confirmed, 1);
  // The index counts from 0, so 9 is the last of ten items and falls into the lower row.
  EXPECT_EQ(grid->RowIndexFor(9, 10), 1);

  items.push_back(&addItem("e", 1, 0));
  World.Frames(3);
  // Deletes c, the first item added. Three cards of the batch remain, and e still has to wait.
  World.Engine().DeleteEntity(*items[0]);
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid->Rows[0]), ElementsAre("a", "b")) << "the new item waits until the grid is empty";
  for (int i : {1, 2, 3}) World.Engine().DeleteEntity(*items[i]);
  World.Frames(3);
  EXPECT_THAT(TextsIn(grid->Rows[0]), ElementsAre("e"));
}

TEST_F(CardBatch, BackActionConfirmsSingleItem) {
  const auto grid = World.Make({1920, 1080}, &ItemGrid::Build);
  IEntity& item = Item("a")->Market();
  item.AddComponentOf<GridItemOrder>();
  item.AddComponentOf<GridItemTiming>().UseSingleParent = true;
  item.AddComponentOf<GridItemMarker>();
  World.Frames(3);
  EXPECT_TRUE(grid->PartialObject->ActiveSelf() && grid->FilledObjectA->ActiveSelf());
  // While an item is on display the grid holds the back action, and running it marks the item as
  // seen. Deleting the item releases it.
  EXPECT_TRUE(BackOverride::Run());
  EXPECT_EQ(World.Count("GridItemSeenEvent"), 1);
  World.Engine().DeleteEntity(item);
  World.Frames(3);
  EXPECT_FALSE(BackOverride::IsTaken());
}

}  // namespace
