#pragma once

#include <array>

#include "platform/core/geometry.h"
#include "platform/core/transform.h"

namespace platform {

class Camera;
class UIBehaviour;

/// Places an object of the user interface: a rectangle that is anchored to the parent's rectangle.
///
/// The anchors are points of the parent's rectangle, as fractions of its size. `SizeDelta` is the size of the rectangle
/// minus the distance of its anchors. `AnchoredPosition` leads from the anchors to the pivot. Offsets and the local
/// position are calculated from the same values, so changing one changes the others. Changing an anchor moves the
/// rectangle, because `AnchoredPosition` and `SizeDelta` stay the same.
class RectTransform final : public Transform {
 public:
  enum class Axis { Horizontal, Vertical };
  enum class Edge { Left, Right, Top, Bottom };

  RectTransform();

  Vector2 AnchorMin() const { return anchorMin; }
  void SetAnchorMin(const Vector2& value);
  Vector2 AnchorMax() const { return anchorMax; }
  void SetAnchorMax(const Vector2& value);
  Vector2 Pivot() const { return pivot; }  // as a fraction of the rectangle's size
  void SetPivot(const Vector2& value);
  Vector2 AnchoredPosition() const { return anchoredPosition; }
  void SetAnchoredPosition(const Vector2& value);
  Vector3 AnchoredPosition3D() const;
  void SetAnchoredPosition3D(const Vector3& value);
  Vector2 SizeDelta() const { return sizeDelta; }
  void SetSizeDelta(const Vector2& value);
  Vector2 OffsetMin() const;  // from the lower left anchor to the lower left corner
  void SetOffsetMin(const Vector2& value);
  Vector2 OffsetMax() const;
  void SetOffsetMax(const Vector2& value);

  platform::Rect Rect() const;  // in the rectangle's own space: X is -pivot * width
  void SetSizeWithCurrentAnchors(Axis axis, float size);
  void SetInsetAndSizeFromParentEdge(Edge edge, float inset, float size);
  std::array<Vector3, 4> GetWorldCorners() const;              // bottom left, top left, top right, bottom right
  static std::uint32_t Changes() { return rectangleChanges; }  // increases with each change of any rectangle

 protected:
  void PlaceLocally() const override;
  void LocallyPlaced() override;
  void ParentChanged() override;
  void ChildrenChanged() override;
  void CopyPlaceFrom(const Transform& source) override;
  void Activated() override { TellParent(); }
  void Deactivated() override { TellParent(); }

 private:
  Vector2 Size() const;
  Vector2 ParentSize() const;
  Vector2 AnchorPoint() const;  // point from which `AnchoredPosition` is measured, in the parent's space
  template <class T>
  void Write(T& field, const T& value);
  void SetPlace(const Vector2& position, const Vector2& size);
  void Changed();  // notifies all behaviours here and below whose size has changed
  void FindResized(std::vector<Ref<UIBehaviour>>& behaviours);
  void TellParent();

  Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vector2 anchoredPosition, sizeDelta{100, 100};
  Vector2 reportedSize{100, 100};  // size that the behaviours were last told
};

struct RectTransformUtility {
  /// Finds where the ray through a screen point meets the plane of a rectangle, in the rectangle's space. Without a
  /// camera, the point is a world position. If the ray misses the plane, returns false, and `localPoint` is (0, 0).
  static bool ScreenPointToLocalPointInRectangle(const Ref<RectTransform>& rect, const Vector2& screenPoint,
                                                 const Ref<Camera>& camera, Vector2& localPoint);
  static bool RectangleContainsScreenPoint(const Ref<RectTransform>& rect, const Vector2& screenPoint,
                                           const Ref<Camera>& camera = {});
};

}  // namespace platform
