/*
 * Holds the settings of a bent canvas and converts its flat points to the bent surface. A changed
 * setting or canvas size leads to Rebuild, which updates the radius, flags the warps, makes the
 * graphics renew their vertices and, while playing, has the raycaster renew its colliders. The
 * point functions combine the saved size with the cached radius, so the two must change together.
 * Clicks and object queries are passed on to the raycaster on the same object.
 */
#include "extras/ui/curved/curved_canvas.h"

#include "extras/ui/curved/curved_canvas_raycaster.h"
#include "extras/ui/curved/curved_graphic_warp.h"
#include "extras/ui/curved/curved_input_caret.h"
#include "extras/ui/curved/curved_text_mesh_warp.h"
#include "platform/machine/application.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input_field.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"
#include "ui/building/component_util.h"

namespace game {

constexpr int UiLayer = 5;

void CurvedCanvas::SetAngle(int value) {
  if (value != angle) Rebuild(value);
}

void CurvedCanvas::SetBuildColliders(bool value) {
  if (value == buildColliders) return;
  buildColliders = value;
  auto raycaster = GetComponent<CurvedCanvasRaycaster>();
  if (Application::IsPlaying() && raycaster) raycaster->RebuildColliders();
}

void CurvedCanvas::Rebuild(int newAngle) {
  // An angle of 0 would mean an infinite radius, as ComputeRadius divides by the angle or its
  // sine, so 1 degree stands in for flat.
  angle = newAngle == 0 ? 1 : newAngle;
  radius = ComputeRadius();
  MarkWarpsDirty(true);
  for (auto& graphic : GetComponentsInChildren<Graphic>()) graphic->SetVerticesDirty();
  auto raycaster = GetComponent<CurvedCanvasRaycaster>();
  if (Application::IsPlaying() && raycaster) raycaster->RebuildColliders();
}

// Only sets a flag on each warp, TessellationRequired or CurvingRequired; Rebuild asks for the new
// vertices separately.
void CurvedCanvas::MarkWarpsDirty(bool tessellate) {
  for (auto& warp : GetComponentsInChildren<CurvedGraphicWarp>()) {
    (tessellate ? warp->TessellationRequired : warp->CurvingRequired) = true;
  }
}

void CurvedCanvas::RefreshChildGraphics() {
  for (auto& graphic : GetComponentsInChildren<Graphic>()) graphic->SetAllDirty();
}

// Can be called again after children were added: graphics, fields and texts that already have
// their component are skipped. The argument true includes inactive objects.
void CurvedCanvas::AddWarpComponentsTo(const GameObject& root) {
  for (auto& graphic : root.GetComponentsInChildren<Graphic>(true)) {
    if (graphic->GetComponent<CurvedGraphicWarp>()) continue;
    graphic->GetGameObject()->AddComponent<CurvedGraphicWarp>();
    graphic->SetAllDirty();
  }
  for (auto& field : root.GetComponentsInChildren<InputField>(true)) ComponentUtil::GetOrAddOn<CurvedInputCaret>(field);
  for (auto& text : root.GetComponentsInChildren<MeshText>(true)) {
    if (text->GetComponent<CurvedTextMeshWarp>()) continue;
    text->GetGameObject()->AddComponent<CurvedTextMeshWarp>();
    text->SetAllDirty();
  }
}

Vector2 CurvedCanvas::CurrentSize() const { return GetRectTransform()->Rect().Size(); }

void CurvedCanvas::Awake() {
  if (OwnLayerOnly && GetGameObject()->Layer == 0) GetGameObject()->Layer = UiLayer;
  // Saved here so that the first Update does not take the initial size for a change.
  savedSize = CurrentSize();
}
void CurvedCanvas::Start() { radius = ComputeRadius(); }
void CurvedCanvas::OnEnable() { RefreshChildGraphics(); }
void CurvedCanvas::OnDisable() { RefreshChildGraphics(); }

void CurvedCanvas::Update() {
  // The size is compared in each Update because the radius and the pieces of the graphics depend
  // on it. Passing the current angle rebuilds everything without changing the setting.
  if (Vector2 size = CurrentSize(); size != savedSize) {
    savedSize = size;
    Rebuild(angle);
  }
  if (savedSize.X == 0 || savedSize.Y == 0) Debug::LogError("The curved canvas " + Name() + " has no size", this);
}

float CurvedCanvas::Radius() const {
  // Callers may ask before Start has run, so the radius is calculated on first use; 0 means not
  // calculated yet.
  if (radius == 0) radius = ComputeRadius();
  return radius;
}

float CurvedCanvas::ComputeRadius() const {
  if (angle == 0) return 0;
  Vector2 size = CurrentSize();
  if (keepProportions) {  // the width becomes the length of the arc
    float length = shape == CurveShape::VerticalCylinder ? size.Y : size.X;
    // A width of 1000 at 90 degrees is a quarter of the circle, so the radius is about 637. A
    // negative angle gives a negative radius, which bends the canvas the other way.
    return length / (static_cast<float>(angle) / 360 * 2 * Mathf::Pi);
  }
  float bend = static_cast<float>(std::clamp(angle, -180, 180));  // the width becomes the chord
  // A width of 1000 at 90 degrees gives 500 / sin(45), about 707. The clamp stops at a half
  // circle, where the radius is 500; a chord cannot span more than the diameter.
  return size.X / 2 / std::sin(bend / 2 * CurveMath::DegreesToRadians);
}

float CurvedCanvas::SphereVerticalAngle(const Vector2& size) const {
  // With kept proportions, a canvas of 1000 by 500 at 90 degrees covers 45 degrees vertically.
  return keepProportions ? size.Y / size.X * static_cast<float>(angle) : static_cast<float>(verticalAngle);
}

CurvedSurface CurvedCanvas::Surface(const Vector2& size, float surfaceRadius) const {
  // An outer diameter of 1000 with a fill of 0.5 gives radii from 250 to 500.
  float outer = static_cast<float>(ringOuterDiameter) / 2;
  return {.Angle = static_cast<float>(angle),
          .Radius = surfaceRadius,
          .Size = size,
          .VerticalAngle = SphereVerticalAngle(size),
          .InnerRadius = (1 - ringFill) * outer,
          .OuterRadius = outer,
          .RingFlipped = ringFlipped,
          .KeepProportions = keepProportions};
}

Vector3 CurvedCanvas::CylinderPoint(const Vector3& point) const {
  return Surface(savedSize, Radius()).OnCylinder(point);
}
Vector3 CurvedCanvas::VerticalCylinderPoint(const Vector3& point) const {
  return Surface(savedSize, Radius()).OnVerticalCylinder(point);
}
Vector3 CurvedCanvas::RingPoint(const Vector3& point) const { return Surface(savedSize, Radius()).OnRing(point); }

Vector3 CurvedCanvas::SpherePoint(const Vector3& point) const {
  CurvedSurface surface = Surface(savedSize, Radius());
  if (keepProportions) {
    float distance = angle > 0 ? surface.Radius - point.Z : surface.Radius + point.Z;
    // Passing the distance as the centre too moves the middle of the canvas back to the origin.
    return surface.OnSphere(point, distance, distance);
  }
  // Here the sphere lies around the canvas's origin with half the width as its radius. A vertical
  // angle of 0 leaves no surface, so all points fall on the origin.
  return verticalAngle == 0 ? Vector3::Zero : surface.OnSphere(point, savedSize.X / 2 + point.Z, 0);
}

Vector3 CurvedCanvas::CanvasToCurvedLocal(const Vector3& point) const {
  switch (shape) {
    case CurveShape::Cylinder:
      return CylinderPoint(point);
    case CurveShape::Ring:
      return RingPoint(point);
    case CurveShape::Sphere:
      return SpherePoint(point);
    case CurveShape::VerticalCylinder:
      return VerticalCylinderPoint(point);
  }
  return Vector3::Zero;
}

Vector3 CurvedCanvas::CanvasToCurvedWorld(const Vector3& point) const {
  Vector3 bent = CanvasToCurvedLocal(point);
  // A canvas with no width makes the cylinder formula divide by 0, and X is then not a number.
  return std::isfinite(bent.X) ? GetTransform()->TransformPoint(bent) : Vector3::Zero;
}

// Points from the axis or centre of the shape to the bent point. With kept proportions the centre
// lies at Z = -Radius, hence the added radius; a ring stays flat, so one direction serves all its
// points.
Vector3 CurvedCanvas::CurvedNormal(const Vector3& point) const {
  Vector3 bent = CanvasToCurvedLocal(point), normal;
  switch (shape) {
    case CurveShape::Cylinder:
      normal = {bent.X, 0, bent.Z + Radius()};
      break;
    case CurveShape::VerticalCylinder:
      normal = {0, bent.Y, bent.Z + Radius()};
      break;
    case CurveShape::Ring:
      return -GetTransform()->Forward();
    case CurveShape::Sphere:
      normal = keepProportions ? Vector3(bent.X, bent.Y, bent.Z + Radius()) : bent;
      break;
    default:
      break;
  }
  // MultiplyVector leaves out the translation, as a direction needs.
  return GetTransform()->LocalToWorldMatrix().MultiplyVector(normal).Normalized();
}

Vector2 CurvedCanvas::TessellationSize(bool ignoreQuality) const {
  const Vector2 whole = CurrentSize();
  Vector2 size = whole;
  if (angle != 0 || (!keepProportions && verticalAngle != 0)) {
    // At 90 degrees this gives 24 * 90 / 360 = 6 segments.
    const float segments = SegmentsPerTurn * static_cast<float>(std::abs(angle)) / 360;
    if (shape == CurveShape::Sphere) {
      size.X = std::fmin(whole.X / 4, whole.X / (segments * 0.5f));
      if (keepProportions) {
        size.Y = whole.Y * size.X / whole.X;
      } else if (verticalAngle != 0) {
        size.Y = whole.Y / (SegmentsPerTurn * static_cast<float>(std::abs(verticalAngle)) / 180 * 0.5f);
      } else {
        size.Y = 10000;
      }
    } else if (shape == CurveShape::Cylinder || shape == CurveShape::Ring || shape == CurveShape::VerticalCylinder) {
      // At least four pieces each way, even for small angles. With 6 segments, 1000 by 500 gives
      // pieces of about 167 by 83; at 10 degrees the quarter, 250 by 125, is the smaller one.
      size = {std::fmin(whole.X / 4, whole.X / segments), std::fmin(whole.Y / 4, whole.Y / segments)};
    }
  }
  // The lower limit prevents a division by 0. A quality of 2 halves the size of the pieces.
  return ignoreQuality ? size : size / Mathf::Clamp(quality, 0.01f, 10);
}

bool CurvedCanvas::RaycastToCanvasSpace(const Ray& ray, Vector2& position) const {
  return GetComponent<CurvedCanvasRaycaster>()->Hit(ray, position, true);
}
void CurvedCanvas::Click() {
  if (auto raycaster = GetComponent<CurvedCanvasRaycaster>()) raycaster->Click();
}
// Without a raycaster nothing can be hit, so this and the two queries below return an empty list.
std::vector<Ref<GameObject>> CurvedCanvas::ObjectsUnderPointer() const {
  auto raycaster = GetComponent<CurvedCanvasRaycaster>();
  return raycaster ? raycaster->ObjectsUnderPointer() : std::vector<Ref<GameObject>>();
}
std::vector<Ref<GameObject>> CurvedCanvas::ObjectsAtScreenPosition(const Vector2& position,
                                                                   const Ref<Camera>& camera) const {
  auto raycaster = GetComponent<CurvedCanvasRaycaster>();
  return raycaster ? raycaster->ObjectsAtScreenPosition(position, camera) : std::vector<Ref<GameObject>>();
}
std::vector<Ref<GameObject>> CurvedCanvas::ObjectsHitByRay(const Ray& ray) const {
  auto raycaster = GetComponent<CurvedCanvasRaycaster>();
  return raycaster ? raycaster->ObjectsHitByRay(ray) : std::vector<Ref<GameObject>>();
}

WorldUiInputModule::ControlMethods CurvedCanvas::ControlMethod() {
  return WorldUiInputModule::Instance()->ControlMethod;
}
// The setting belongs to the shared input module, so it applies to every canvas and not just to
// one.
void CurvedCanvas::SetControlMethod(WorldUiInputModule::ControlMethods value) {
  WorldUiInputModule::Instance()->ControlMethod = value;
}

}  // namespace game
