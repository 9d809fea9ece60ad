/*
 * Sizes rectangles after the canvas, a grid container and another rectangle, and checks the
 * results. The grid's container also serves as the source of the follower, so the last part of the
 * test needs the one before it.
 */
#include "ui/layout/rect_followers.h"

#include "extras/ui/layout/grid_cell_fitter.h"
#include "extras/ui/layout/screen_fitting.h"
#include "ui/building/ui_tree.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct FittedRectangles : SmallViews {};

TEST_F(FittedRectangles, RectanglesFollowTheSizeOfTheirSource) {
  auto whole = Make<CanvasFitRect>([](auto& made, auto&) { made.MarginX = 100, made.MarginY = 20; });
  world.Frame();
  const Rect canvas = world.Canvas->GetComponent<RectTransform>()->Rect();
  // Each margin is taken off once in total, not once per side.
  EXPECT_EQ(whole->GetRectTransform()->Rect().Size(), Vector2(canvas.Width - 100, canvas.Height - 20));

  auto grid = Make<GridCellFitter>([](auto& made, GameObject& object) {
    auto cells = object.AddComponent<GridLayoutGroup>();
    cells->SetConstraint(GridConstraint::FixedColumnCount);
    cells->SetConstraintCount(3);
    cells->SetSpacing({10, 0});
    cells->SetCellSize({1, 40});
    made.Container = Ui::Place(*Ui::Child(object, "Container"), {0.5f, 0.5f}, {}, {330, 100});
  });
  grid->Refresh();
  // Two gaps of 10 leave 330 - 20 = 310 for three columns, which gives a whole 103 each, while the
  // height stays 40.
  EXPECT_EQ(grid->GetComponent<GridLayoutGroup>()->CellSize(), Vector2(103, 40));

  auto follower = Make<RectFollower>([&](auto& made, auto&) { made.Source = grid->Container; });
  world.Run(0.1f);
  EXPECT_EQ(follower->GetRectTransform()->Position(), grid->Container->Position());
  EXPECT_EQ(follower->GetRectTransform()->SizeDelta(), grid->Container->SizeDelta());
}

}  // namespace
}  // namespace game
