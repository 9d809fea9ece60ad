/*
 * Describes a line by its positions, widths and colours. The position count has to be set before
 * SetPositions, which fills only entries that exist. UseWorldSpace tells in which space the
 * positions are, and so which matrix the bounds need.
 */
#pragma once

#include "platform/core/color.h"
#include "platform/graphics/renderer.h"

namespace platform {

/// Shows a strip along its positions.
class LineRenderer final : public Renderer {
 public:
  float StartWidth = 1, EndWidth = 1, WidthMultiplier = 1;
  Color StartColor = Color::White, EndColor = Color::White;
  bool UseWorldSpace = true;

  int PositionCount() const { return static_cast<int>(positions.size()); }
  void SetPositionCount(int count);
  Vector3 GetPosition(int index) const { return At(positions, index); }
  void SetPosition(int index, const Vector3& position) { At(positions, index) = position; }
  void SetPositions(const std::vector<Vector3>& values);  // ignores values beyond the count

  // The type is qualified because the method Bounds hides its name inside the class.
  platform::Bounds LocalBounds() const override;
  platform::Bounds Bounds() const override;

  void VisitFields(FieldVisitor& visitor) override {
    Renderer::VisitFields(visitor);
    // Keep the names in the same order as the arguments after them.
    visitor.Each("StartWidth, EndWidth, WidthMultiplier, StartColor, EndColor, UseWorldSpace, Positions", StartWidth,
                 EndWidth, WidthMultiplier, StartColor, EndColor, UseWorldSpace, positions);
  }

 private:
  platform::Bounds BoundsOf(const Matrix4x4& matrix) const;
  std::vector<Vector3> positions;
};

}  // namespace platform
