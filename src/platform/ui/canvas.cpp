/*
 * Finds the canvas an object belongs to, and fits root canvases to the screen or to a camera.
 * `Place` computes pose and scale for a root only; an inner canvas copies the root's settings, so
 * it gets a new scale factor only if the root was placed before it. When a canvas awakes or is
 * destroyed, the registered graphics below it look for their nearest canvas again.
 */
#include "platform/ui/canvas.h"

#include <cmath>

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas_update.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace platform {

// Disabled canvases are found too; only one that is being destroyed is passed over.
Ref<Canvas> Canvas::NearestTo(const GameObject& object) {
  for (Ref<Transform> place = object.GetTransform(); place; place = place->Parent()) {
    for (Component* component : place->GetGameObject()->Components()) {
      if (!component->Class().Is(ClassOf<Canvas>())) continue;
      auto& canvas = static_cast<Canvas&>(*component);
      if (!canvas.isLeaving) return canvas;
    }
  }
  return nullptr;
}

Ref<Canvas> Canvas::RootCanvas() const {
  Ref<Canvas> root = const_cast<Canvas*>(this);
  // Continues above the canvas just found, because `NearestTo` would return that same canvas for
  // its own object.
  for (Ref<Transform> above = GetTransform()->Parent(); above; above = root->GetTransform()->Parent()) {
    Ref<Canvas> next = NearestTo(*above->GetGameObject());
    if (!next) break;
    root = next;
  }
  return root;
}

// Climbs until a canvas overrides or has no outer one: below a root of order 5 and an overriding
// canvas of order 7, a plain canvas gets 7.
int Canvas::DrawnSortingOrder() const {
  Ref<Transform> above = GetTransform()->Parent();
  Ref<Canvas> outer = above && !OverrideSorting ? NearestTo(*above->GetGameObject()) : nullptr;
  return outer ? outer->DrawnSortingOrder() : SortingOrder;
}

Ref<Camera> Canvas::EventCamera() const {
  if (RenderMode == platform::RenderMode::ScreenSpaceOverlay) return nullptr;
  // In camera mode this can be null, and `PixelRect` and `Place` then work as for an overlay.
  if (WorldCamera || RenderMode == platform::RenderMode::ScreenSpaceCamera) return WorldCamera;
  return Camera::Main();
}

Rect Canvas::PixelRect() const {
  if (Ref<Camera> camera = EventCamera()) return camera->PixelRect();
  return {0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
}

void Canvas::Place() {
  Ref<Canvas> root = RootCanvas();
  if (root != this) {
    RenderMode = root->RenderMode;
    WorldCamera = root->WorldCamera;
    PlaneDistance = root->PlaneDistance;
    ScaleFactor = root->ScaleFactor;
    ReferencePixelsPerUnit = root->ReferencePixelsPerUnit;
    return;
  }
  if (std::exchange(placedMode, RenderMode) != RenderMode) CanvasUpdate::OrderChanged();
  if (RenderMode == platform::RenderMode::WorldSpace) return;

  Rect pixels = PixelRect();
  if (auto scaler = GetComponent<CanvasScaler>(); scaler && scaler->IsActive()) {
    ScaleFactor = scaler->FactorFor(pixels.Size());
  }
  Vector3 position = pixels.Center();
  Quaternion rotation = Quaternion::Identity;
  float unitsPerPixel = 1;
  if (Ref<Camera> camera = EventCamera()) {
    constexpr float halfDegree = 3.14159265f / 360;
    // Height of the view in world units. A field of view of 60 degrees at distance 100 gives 2 *
    // 100 * tan(30°), about 115.5.
    float height = camera->Orthographic ? 2 * camera->OrthographicSize
                                        : 2 * PlaneDistance * std::tan(camera->FieldOfView * halfDegree);
    unitsPerPixel = height / pixels.Height;
    rotation = camera->GetTransform()->Rotation();
    position = camera->GetTransform()->Position() + rotation * Vector3::Forward * PlaneDistance;
  }
  // A factor of zero or less would break the division below.
  float scale = ScaleFactor > 0 ? ScaleFactor : 1;
  Ref<RectTransform> rect = GetRectTransform();
  rect->SetPivot({0.5f, 0.5f});
  // Size is divided by the scale that `localScale` multiplies back, so the canvas still fills the
  // view: 1920 pixels at factor 2 are 960 units.
  rect->SetSizeDelta(pixels.Size() / scale);
  Vector3 localScale = Vector3::One * (scale * unitsPerPixel);
  if (rect->LocalScale() != localScale) rect->SetLocalScale(localScale);
  if (rect->Position() != position || rect->Rotation() != rotation) rect->SetPose(position, rotation);
}

void Canvas::Awake() { RehomeGraphics(); }

void Canvas::OnEnable() {
  CanvasUpdate::Add(*this);
  Place();
}

void Canvas::OnDisable() {
  CanvasUpdate::Remove(*this);
  for (auto& graphic : GetComponentsInChildren<Graphic>()) graphic->depth = -1;
}

void Canvas::OnDestroy() {
  // Must come before `RehomeGraphics`, or `NearestTo` would hand the graphics back to this canvas.
  isLeaving = true;
  RehomeGraphics();
}

void Canvas::RehomeGraphics() {
  for (auto& graphic : GetComponentsInChildren<Graphic>()) {
    if (graphic->isRegistered) graphic->JoinCanvas(NearestTo(*graphic->GetGameObject()));
  }
}

void Canvas::ForceUpdateCanvases() {
  CanvasUpdate::PlaceCanvases();
  CanvasUpdate::Run();
}

}  // namespace platform
