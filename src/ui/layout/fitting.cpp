/*
 * Sizes a rectangle to its canvas and grid cells to their container. CanvasFitRect compares the
 * canvas rectangle each frame and refreshes on a change, so new margins alone need a call to
 * Refresh.
 */
#include "ui/layout/fitting.h"

#include "platform/ui/canvas.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/rect_transform.h"

namespace game {

Ref<RectTransform> CanvasFitRect::CanvasRectangle() {
  // The canvas is cached once found; until then each call searches again.
  if (!canvas) {
    if (auto found = GetComponentInParent<Canvas>()) canvas = found->GetRectTransform();
  }
  return canvas;
}

void CanvasFitRect::Refresh() {
  auto whole = CanvasRectangle();
  if (!whole) return;
  Rect size = whole->Rect();
  float width = KeepWidth ? GetRectTransform()->Rect().Width : size.Width - MarginX;
  GetRectTransform()->SetSizeDelta({width, size.Height - MarginY});
}

void CanvasFitRect::Update() {
  auto whole = CanvasRectangle();
  if (!whole) return;
  Rect now = whole->Rect();
  if (now == lastSeen) return;
  lastSeen = now;
  Refresh();
}

void GridCellFitter::Awake() {
  if (Container) return;
  auto parent = GetTransform()->Parent();
  // Without a set Container the object needs a parent that is a RectTransform.
  if (!parent) ThrowNullReference("parent");
  Container = Ref<RectTransform>(&Cast<RectTransform>(*parent));
}

void GridCellFitter::Refresh() {
  auto grid = GetComponent<GridLayoutGroup>();
  if (!grid || !Container || grid->Constraint() != GridConstraint::FixedColumnCount) return;
  int columns = grid->ConstraintCount();
  // Three columns with spacing 10 in a width of 321 leave 301, so each cell is 100 wide;
  // truncating keeps the row from exceeding the container.
  float room = Container->Rect().Width - static_cast<float>(columns - 1) * grid->Spacing().X;
  grid->SetCellSize({std::trunc(room / static_cast<float>(columns)), grid->CellSize().Y});
}

}  // namespace game
