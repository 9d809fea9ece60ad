/*
 * Drives a strip of item tiles by selection, drag and wheel, and checks which tile is selected,
 * where it stands and what was reported. Movement needs frames to pass, so the tests run the world
 * before they compare.
 */
#include "menus/items/snap_item_selector.h"

#include "menus/items/item_fixture.h"
#include "menus/items/item_tile_view.h"
#include "ui/input/wheel_guard.h"

namespace {

struct Selector : ItemFixture {
  Ref<SnapItemSelector> Strip =
      World.Make({320, 200}, [](GameObject& object) { return SnapItemSelector::Build(object, ItemTilePrefab()); });
  ItemList Items;
  std::string Reported;

  void SetUp() override {
    ItemFixture::SetUp();
    Items = {Item("a"), Item("b"), Item("c")};
    Strip->SelectionChanged = [this](auto& tile) { Reported += tile->Item->Name(); };
    Strip->SetItems(Items);
    // Each test starts with b in the middle and already reported, so the expected reports begin
    // with b.
    Strip->SelectEntity(Items[1], true);
    World.Run(0.2f);
  }
  // Adds the tile's place in the content to the content's own place; 0 means that the tile is
  // centred.
  float Distance() const { return PlaceOf(Strip->Content).X + PlaceOf(Strip->SelectedView()).X; }
};

TEST_F(Selector, SelectedTileMovesToTheMiddleInAFixedTime) {
  EXPECT_EQ(Distance(), 0);
  Strip->SelectEntity(Items[2], false);
  const float way = Distance();
  EXPECT_GT(way, 0);
  World.Run(0.1f);
  EXPECT_NEAR(Distance(), way / 2, 0.01f);
  World.Run(0.15f);
  EXPECT_EQ(Distance(), 0);

  PointerEventData drag;
  // The way is one tile step. Dragging 1.6 steps back from index 2 gives 0.4, which is nearest to
  // index 0, so a is reported.
  drag.Delta = {way * 1.6f, 0};
  Strip->OnBeginDrag(&drag);
  Strip->OnDrag(&drag);
  Strip->OnEndDrag(&drag);
  World.Frame();
  EXPECT_EQ(Reported, "bca");
  EXPECT_FALSE(Strip->Views[2]->Selected);
}

TEST_F(Selector, SelectedTileIsCentredEvenIfAllTilesFit) {
  Strip->GetComponent<RectTransform>()->SetSizeDelta({2000, 200});
  for (const auto& item : {Items[2], Items[0]}) {
    Strip->SelectEntity(item, false);
    World.Run(0.3f);
    EXPECT_EQ(Distance(), 0);
  }
  MoveTo(Strip);
  PressMouse(0);
  World.Run(0.1f);
  MovePointer(Input::MousePosition().X - 20, Input::MousePosition().Y);
  World.Run(0.1f);
  EXPECT_TRUE(Strip->Dragging);
  EXPECT_EQ(Strip->SelectedIndex, 0) << "a drag by a few pixels does not change the selection";
  // The strip is switched off in the middle of a drag and misses the release. It must not stay in
  // the drag, or the next selection would not be centred.
  Strip->GetGameObject()->SetActive(false);
  ReleaseMouse(0);
  World.Run(0.1f);
  Strip->GetGameObject()->SetActive(true);
  Strip->SelectEntity(Items[1], false);
  World.Run(0.3f);
  EXPECT_EQ(Distance(), 0);
}

TEST_F(Selector, WheelSelectsTheNextTileUnlessSuppressed) {
  SetAxis("MouseWheel", 1);
  WheelGuard::SuppressOnce();
  World.Frame();
  EXPECT_EQ(Strip->SelectedIndex, 1);
  // The axis is still turned, so the step follows once the suppressed frame is over. It ends at c,
  // the last tile.
  World.Run(1);
  EXPECT_EQ(Reported, "bc");
}

TEST_F(Selector, OneWheelNotchMovesOneTile) {
  MoveTo(Strip);
  World.Frame();
  for (auto [notch, index] : {std::pair(-1.0f, 2), {1.0f, 1}, {1.0f, 0}}) {
    Scroll(notch);
    World.Run(1);
    EXPECT_EQ(Strip->SelectedIndex, index);
  }
  EXPECT_EQ(Reported, "bcba");
}

TEST_F(Selector, SelectionIsReportedAgainAfterItsItemWasRemoved) {
  Strip->SetItems({Items[0], Items[1]});
  Strip->SelectEntity(Items[0], true);
  World.Frame();
  EXPECT_EQ(Strip->RemoveEntity(Items[0]->Market().Id()), 1);
  EXPECT_FALSE(Strip->HasSelection());
  Strip->SelectEntity(Items[1], true);
  World.Frame();
  EXPECT_EQ(Reported, "bab");
}

}  // namespace
