#pragma once

#include <array>

#include "platform/core/geometry.h"
#include "platform/core/transform.h"

namespace platform {

class Camera;
class UIBehaviour;

/// The place of an object of the user interface: a rectangle that hangs on its parent's.
///
/// The anchors are points of the parent's rectangle, in fractions of its size. `SizeDelta` is how much larger the
/// rectangle is than the distance of its anchors, `AnchoredPosition` the way from the anchors to the pivot. Offsets and
/// the local position are other views of the same values: a write to one shows in all. A changed anchor keeps
/// `AnchoredPosition` and `SizeDelta`, and so moves the rectangle.
class RectTransform final : public Transform {
 public:
  enum class Axis { Horizontal, Vertical };
  enum class Edge { Left, Right, Top, Bottom };

  RectTransform();

  Vector2 AnchorMin() const { return anchorMin; }
  void SetAnchorMin(const Vector2& value);
  Vector2 AnchorMax() const { return anchorMax; }
  void SetAnchorMax(const Vector2& value);
  Vector2 Pivot() const { return pivot; }  // in fractions of its own size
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

  platform::Rect Rect() const;  // in its own space: X is -pivot * width
  void SetSizeWithCurrentAnchors(Axis axis, float size);
  void SetInsetAndSizeFromParentEdge(Edge edge, float inset, float size);
  std::array<Vector3, 4> GetWorldCorners() const;              // bottom left, top left, top right, bottom right
  static std::uint32_t Changes() { return rectangleChanges; }  // the same number: no rectangle has changed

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
  Vector2 AnchorPoint() const;  // where its pivot is anchored, in the parent's space
  template <class T>
  void Write(T& field, const T& value);
  void SetPlace(const Vector2& position, const Vector2& size);
  void Changed();  // tells the behaviours here and below whose sizes changed
  void FindResized(std::vector<Ref<UIBehaviour>>& behaviours);
  void TellParent();

  Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vector2 anchoredPosition, sizeDelta{100, 100};
  Vector2 reportedSize{100, 100};  // the one that behaviours know
};

struct RectTransformUtility {
  /// Where the ray through a point of the screen meets the plane of a rectangle, in the rectangle's space. Without a
  /// camera the point is a world position. False, and (0, 0), when the ray misses the plane.
  static bool ScreenPointToLocalPointInRectangle(const Ref<RectTransform>& rect, const Vector2& screenPoint,
                                                 const Ref<Camera>& camera, Vector2& localPoint);
  static bool RectangleContainsScreenPoint(const Ref<RectTransform>& rect, const Vector2& screenPoint,
                                           const Ref<Camera>& camera = {});
};

}  // namespace platform
