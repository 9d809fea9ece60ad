#pragma once

#include "platform/ui/layout_group.h"
#include "ui/looks/ui_surface.h"

namespace game {

/// Places its children next to each other with their preferred widths. Starts a new line when the row is full.
class WrappingRow : public platform::LayoutGroup {
 public:
  float Spacing = Gap::Inside;
  FIELDS(LayoutGroup, Spacing)

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  void SetLayoutHorizontal() override { PlaceChildren(0); }
  void SetLayoutVertical() override { PlaceChildren(1); }

 private:
  struct Cell {
    Ref<RectTransform> Child;
    Vector2 Place, Size;
  };
  std::vector<Cell> Arrange() const;
  void PlaceChildren(int axis);
};

}  // namespace game
