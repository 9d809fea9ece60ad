/*
 * Declares a layout group whose column count follows from the width or from a fixed number of
 * columns or rows.
 */
#pragma once

#include "platform/ui/layout_group.h"

namespace platform {

enum class GridConstraint { Flexible, FixedColumnCount, FixedRowCount };

/// Places its children in cells of equal size, row by row.
class GridLayoutGroup : public LayoutGroup {
  Vector2 cellSize{100, 100}, spacing;
  GridConstraint constraint = GridConstraint::Flexible;
  // Number of columns or rows, depending on the constraint; Flexible ignores it.
  int constraintCount = 2;

 public:
  FIELDS(LayoutGroup, cellSize, spacing, constraint, constraintCount)

  Vector2 CellSize() const { return cellSize; }
  // The setters go through the Set function of the base class instead of assigning the field
  // directly.
  void SetCellSize(const Vector2& value) { Set(cellSize, value); }
  Vector2 Spacing() const { return spacing; }
  void SetSpacing(const Vector2& value) { Set(spacing, value); }
  GridConstraint Constraint() const { return constraint; }  // Flexible: as many columns as fit
  void SetConstraint(GridConstraint value) { Set(constraint, value); }
  int ConstraintCount() const { return constraintCount; }
  // At least 1, because ColumnsIn divides by this count for fixed rows and returns it as the
  // divisor for fixed columns.
  void SetConstraintCount(int value) { Set(constraintCount, std::max(1, value)); }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;

 private:
  int ColumnsIn(float width) const;
};

}  // namespace platform
