#pragma once

#include "framework/framework.h"
#include "platform/graphics/renderer.h"
#include "platform/machine/input.h"

namespace game {

/// Draws lines in the world. A duration of 0 is one frame.
struct DebugLines {
  static void Line(const Vector3& start, const Vector3& end, const Color& color = Color::White, float duration = 0,
                   bool depthTest = true);
  static void Ray(const Vector3& origin, const Vector3& direction, const Color& color = Color::White,
                  float duration = 0, bool depthTest = true);
};

/// A rotated box. Before the rotation, its near side is at -z.
struct DebugBox {
  Vector3 Corner0, Corner1, Corner2, Corner3;  // from the centre to the near corners
  Vector3 Center;

  DebugBox(const Vector3& center, const Vector3& halfExtents);
  DebugBox(const Vector3& center, const Vector3& halfExtents, const Quaternion& rotation);

  void Rotate(const Quaternion& rotation);
  void SetCenter(const Vector3& center) { Center = center; }

  Vector3 NearTopLeft() const { return Center + Corner0; }
  Vector3 NearTopRight() const { return Center + Corner1; }
  Vector3 NearBottomLeft() const { return Center + Corner2; }
  Vector3 NearBottomRight() const { return Center + Corner3; }
  Vector3 FarBottomRight() const { return Center + NegatedCorner0(); }
  Vector3 FarBottomLeft() const { return Center + NegatedCorner1(); }
  Vector3 FarTopRight() const { return Center + NegatedCorner2(); }
  Vector3 FarTopLeft() const { return Center + NegatedCorner3(); }
  Vector3 NegatedCorner0() const { return -Corner0; }
  Vector3 NegatedCorner1() const { return -Corner1; }
  Vector3 NegatedCorner2() const { return -Corner2; }
  Vector3 NegatedCorner3() const { return -Corner3; }
};

/// Draws boxes, and boxes that are moved along a direction, for one frame.
struct DebugShapes {
  static void DrawBox(const DebugBox& box, const Color& color);
  static void DrawBox(const Vector3& center, const Vector3& halfExtents, const Quaternion& rotation,
                      const Color& color);
  static void DrawBoxCast(const Vector3& origin, const Vector3& halfExtents, const Quaternion& rotation,
                          const Vector3& direction, float distance, const Color& color);
  static void DrawBoxCastEnd(const Vector3& origin, const Vector3& halfExtents, const Quaternion& rotation,
                             const Vector3& direction, float distance, const Color& color);
  static Vector3 PointAlong(const Vector3& origin, const Vector3& direction, float distance);
  static Vector3 RotateAroundPivot(const Vector3& point, const Vector3& pivot, const Quaternion& rotation);
};

/// Hides and shows all renderers on its object and below with a key.
class RendererToggleKey : public Behaviour {
 public:
  KeyCode Key = KeyCode::None;
  FIELDS(Behaviour, Key)

  std::vector<Ref<Renderer>> Renderers;  // renderers that the key has hidden
  bool Hidden = false;

  void Update() override;
  void Hide();
  void Show();
};

}  // namespace game
