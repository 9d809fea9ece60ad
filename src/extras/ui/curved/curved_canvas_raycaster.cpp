/*
 * Turns the current pointer, whether mouse, gaze or custom ray, into a ray, finds where it meets
 * the colliders of the bent surface, and undoes the bend to get the matching point on the flat
 * canvas. Raycast writes that point into the event data as a screen position, so that the base
 * class can test the graphics as if the canvas were flat. It also keeps the list of hovered
 * objects and sets a flag, both of which Update reads to time the click made by gazing. Awake must
 * run first, because the other steps use the canvas, its camera and its settings.
 */
#include "extras/ui/curved/curved_canvas_raycaster.h"

#include "extras/ui/curved/curved_canvas.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/gizmos.h"
#include "platform/physics/collider.h"
#include "platform/physics/physics.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/selectable.h"

namespace game {

using ControlMethods = WorldUiInputModule::ControlMethods;

// A null graphic fails the first test, so the result of GetComponent can be passed in unchecked.
static bool IsPointable(const Ref<Graphic>& graphic) {
  return graphic && graphic->Depth() != -1 && graphic->RaycastTarget;
}

void CurvedCanvasRaycaster::Awake() {
  canvas = GetComponent<Canvas>();
  settings = GetComponent<CurvedCanvas>();
  if (!canvas->WorldCamera) canvas->WorldCamera = Camera::Main();
}

// Sets selects to true for the gaze and the custom rays, which makes Raycast update the selection
// itself, and to false for the screen and virtual pointers. A control method outside the switch
// gives an empty ray and no selection.
Ray CurvedCanvasRaycaster::PointerRay(const PointerEventData& data, bool& selects) const {
  auto module = WorldUiInputModule::Instance();
  auto camera = canvas->WorldCamera;
  auto ahead = [&] { return Ray{camera->GetTransform()->Position(), camera->GetTransform()->Forward().Normalized()}; };
  selects = true;
  switch (module->ControlMethod) {
    case ControlMethods::ScreenPointer:
      selects = false;
      return camera->ScreenPointToRay({data.Position.X, data.Position.Y, 0});
    case ControlMethods::VirtualPointer: {
      selects = false;
      Vector2 pointer = module->PointerPosition();
      Vector3 origin = camera->GetTransform()->Position();
      // The virtual pointer is a point on the flat canvas. It is bent into the world first, so the
      // ray from the camera goes through the place where that point is seen.
      return {origin, (settings->CanvasToCurvedWorld({pointer.X, pointer.Y, 0}) - origin).Normalized()};
    }
    case ControlMethods::CustomRay:
    case ControlMethods::CustomRayWithDelta:
    case ControlMethods::CustomRayAlternate:
      return module->CustomRay;
    case ControlMethods::Unavailable:
      Debug::LogError(Name() + " does not support this control method; using the camera's direction");
      return ahead();
    case ControlMethods::CameraGaze:
      return ahead();
  }
  selects = false;
  return {};
}

void CurvedCanvasRaycaster::Raycast(PointerEventData& data, std::vector<RaycastResult>& results) {
  if (!settings->RaycastEnabled) return;
  if (!canvas->WorldCamera) Debug::LogWarning("The canvas " + Name() + " has no camera", this);
  bool selects;
  Ray ray = PointerRay(data, selects);
  if (selects) UpdateSelection(data);

  PointerEventData copy = data;
  // Copying the event data copies just the pointer to the hovered list, so the list is cloned to
  // keep changes made through the copy out of the original.
  if (copy.Hovered) copy.Hovered = std::make_shared<std::vector<Ref<GameObject>>>(*copy.Hovered);
  // With StrictHits the converted position is written to the caller's event data and stays there
  // after this call. Otherwise it goes to the copy, and the caller's positions remain as they
  // were.
  PointerEventData& asked = StrictHits ? data : copy;
  if (settings->Angle() != 0 && settings->Enabled()) {
    Vector2 position = data.Position;
    if (!Hit(ray, position, false)) return;
    pointerUpdated = true;
    // A press that has not moved must move along with the converted position, or the conversion
    // would look like a drag. If both are (400, 300) and the hit is at (420, 310), both become
    // (420, 310). The comparison has to come before Position is overwritten.
    if (asked.PressPosition == asked.Position) asked.PressPosition = position;
    asked.Position = position;
    if (WorldUiInputModule::Instance()->ControlMethod == ControlMethods::CustomRayWithDelta) {
      // The movement is measured between converted positions, so it follows the flat canvas and
      // not the ray.
      asked.Delta = position - lastPosition;
      lastPosition = position;
    }
  }
  objectsUnderPointer = data.Hovered;
  GraphicRaycaster::Raycast(asked, results);
}

// A mask of -1 has all bits set and so includes all layers. Layer 5 alone gives 1 << 5, which is
// 32.
int CurvedCanvasRaycaster::HitLayerMask() const { return settings->OwnLayerOnly ? 1 << GetGameObject()->Layer : -1; }

// Mesh colliders and the box of a ring sit on the canvas object itself, while the boxes of a
// cylinder are direct children of the container.
bool CurvedCanvasRaycaster::IsSurface(const GameObject& hit) const {
  return GetGameObject() == &hit ||
         (colliderContainer && hit.GetTransform()->Parent() == colliderContainer->GetTransform());
}

// Casts the ray, takes the hit into the canvas's local space and flattens it there. The position
// is zeroed first, so each early return leaves it at zero. The range check on the shape relies on
// Cylinder and VerticalCylinder being the first and last values of the enum.
bool CurvedCanvasRaycaster::Hit(const Ray& ray, Vector2& position, bool canvasSpace) const {
  position = {};
  if (settings->Shape() < CurveShape::Cylinder || settings->Shape() > CurveShape::VerticalCylinder) return false;
  if (DebugDraw) Gizmos::DrawLine(ray.Origin, ray.Origin + ray.Direction * 1000, Color::Red);
  RaycastHit hit;
  if (!Physics::Raycast(ray, hit, Physics::Endless, HitLayerMask())) return false;
  if (StrictHits && !IsSurface(*hit.Collider->GetGameObject())) return false;
  if (DebugDraw) Gizmos::DrawLine(hit.Point, hit.Point + Vector3(0, 10, 0), Color::Green);

  position = FlatPosition(GetTransform()->InverseTransformPoint(hit.Point));
  if (canvasSpace) return true;
  // The flat point is put back into the world at depth 0 and projected by the camera, because the
  // tests on graphics take screen positions.
  Vector3 screen = canvas->WorldCamera->WorldToScreenPoint(GetTransform()->TransformPoint({position.X, position.Y, 0}));
  position = {screen.X, screen.Y};
  return true;
}

// Measures how far the hit is turned around the axis of the cylinder and maps that angle linearly
// to the width or height. With an angle of 90 and a width of 1000, a turn of 22.5 lies halfway
// between 0 and 45 and gives x = 250. For a negative angle, half is negative too, which reverses
// the range.
Vector2 CurvedCanvasRaycaster::FlatPosition(const Vector3& local) const {
  const Vector2 size = GetRectTransform()->Rect().Size();
  const float angle = static_cast<float>(settings->Angle()), half = angle / 2;
  const Vector3 way = (local + Vector3(0, 0, settings->ComputeRadius())).Normalized();  // from the axis of the cylinder
  const Vector3 middle{0, 0, angle < 0 ? -1.0f : 1.0f};
  switch (settings->Shape()) {
    case CurveShape::Cylinder: {
      float turn = Vector3::SignedAngle(middle, {way.X, 0, way.Z}, Vector3::Up);
      return {CurveMath::Remap(turn, -half, half, -size.X / 2, size.X / 2), local.Y};
    }
    case CurveShape::VerticalCylinder: {
      float turn = Vector3::SignedAngle(middle, {0, way.Y, way.Z}, Vector3::Left);
      return {local.X, CurveMath::Remap(turn, -half, half, -size.Y / 2, size.Y / 2)};
    }
    case CurveShape::Ring:
      return FlatOnRing(local);
    case CurveShape::Sphere:
      return FlatOnSphere(local);
  }
  return {};
}

Vector2 CurvedCanvasRaycaster::FlatOnRing(const Vector3& local) const {
  const Vector2 half = GetRectTransform()->Rect().Size() / 2;
  const float angle = static_cast<float>(settings->Angle());
  float turn = Vector3::SignedAngle(Vector3::Up, Vector3(local.X, local.Y, 0).Normalized(), {0, 0, -1});
  // The signed angle jumps from -180 to 180 halfway round, so a positive turn is read as that turn
  // minus 360. On a full ring with half.X = 500, a turn of -90 gives x = -250 and a turn of 90
  // counts as -270 and gives x = 250.
  float x = turn < 0 ? CurveMath::Remap(turn, 0, -angle, -half.X, half.X)
                     : CurveMath::Remap(turn, 360, 360 - angle, -half.X, half.X);
  // The distance from the centre becomes the height on the canvas. A diameter of 1000 and a fill
  // of 0.5 give radii of 250 and 500, so a hit at 375 lands at y = 0. The inner edge is the bottom
  // of the canvas unless the ring is flipped.
  float outer = static_cast<float>(settings->RingOuterDiameter()) / 2, inner = (1 - settings->RingFill()) * outer;
  float edge = settings->RingFlipped() ? half.Y : -half.Y;
  return {x, CurveMath::Remap(local.Magnitude(), inner, outer, edge, -edge)};
}

Vector2 CurvedCanvasRaycaster::FlatOnSphere(const Vector3& local) const {
  const Vector2 size = GetRectTransform()->Rect().Size(), half = size / 2;
  const float angle = static_cast<float>(settings->Angle()), side = angle > 0 ? 1.0f : -1.0f;
  const Vector3 centre{0, 0, settings->KeepProportions() ? -settings->ComputeRadius() : 0};
  // Here level is the direction without its vertical part. The turn is measured from the middle to
  // level and the height from level to the full direction, so the two angles are independent. The
  // sign of the bend is already in side, which is why the ranges below use absolute values.
  const Vector3 way = (local - centre).Normalized(), level{way.X, 0, way.Z};
  float turn = Vector3::SignedAngle({0, 0, side}, level, {0, side, 0});
  float height = Vector3::SignedAngle(level, way, Vector3::Cross(way, Vector3::Up).Normalized());
  float across = std::fabs(angle / 2), up = std::fabs(settings->SphereVerticalAngle(size) / 2);
  return {CurveMath::Remap(turn, -across, across, -half.X, half.X), CurveMath::Remap(height, -up, up, -half.Y, half.Y)};
}

std::vector<Ref<GameObject>> CurvedCanvasRaycaster::ObjectsHitByRay(const Ray& ray) const {
  Vector2 position;
  if (!Hit(ray, position, false)) return {};
  auto camera = EventCamera();
  std::vector<Ref<Graphic>> hit;
  for (auto& graphic : GraphicRegistry::GraphicsFor(canvas)) {
    if (IsPointable(graphic) &&
        RectTransformUtility::RectangleContainsScreenPoint(graphic->GetRectTransform(), position, camera) &&
        graphic->Raycast(position, camera)) {
      hit.push_back(graphic);
    }
  }
  // A greater depth is drawn later and so lies in front. Graphics of equal depth keep the order of
  // the registry.
  std::stable_sort(hit.begin(), hit.end(), [](auto& a, auto& b) { return a->Depth() > b->Depth(); });
  std::vector<Ref<GameObject>> objects;
  for (auto& graphic : hit) objects.push_back(graphic->GetGameObject());
  return objects;
}

std::vector<Ref<GameObject>> CurvedCanvasRaycaster::ObjectsAtScreenPosition(const Vector2& position,
                                                                            const Ref<Camera>& camera) const {
  return ObjectsHitByRay((camera ? camera : canvas->WorldCamera)->ScreenPointToRay({position.X, position.Y, 0}));
}

// Returns a copy without the null references, so Click can go through it while the handlers change
// what is hovered.
std::vector<Ref<GameObject>> CurvedCanvasRaycaster::ObjectsUnderPointer() const {
  std::vector<Ref<GameObject>> objects;
  if (objectsUnderPointer) {
    std::copy_if(objectsUnderPointer->begin(), objectsUnderPointer->end(), std::back_inserter(objects),
                 [](auto& object) { return static_cast<bool>(object); });
  }
  return objects;
}

void CurvedCanvasRaycaster::Click() {
  for (auto& object : ObjectsUnderPointer()) {
    PointerEventData data(EventSystem::Current());
    // An earlier handler in this loop may have destroyed the object, so it is tested again. Each
    // object gets fresh event data, and nothing one handler sets reaches the next.
    if (object) ExecuteEvents::Execute<IPointerClickHandler>(object, &data);
  }
}

/// Selects the control under a pointer that is not a mouse. If the pointer is the gaze, also starts drags.
void CurvedCanvasRaycaster::UpdateSelection(PointerEventData& data) {
  auto system = EventSystem::Current();
  auto hovered = data.Hovered ? *data.Hovered : std::vector<Ref<GameObject>>();
  auto selected = system->CurrentSelectedGameObject();
  if (selected && std::find(hovered.begin(), hovered.end(), selected) == hovered.end()) {
    system->SetSelectedGameObject(nullptr);
  }
  for (auto& object : hovered) {
    if (!object || !object->GetComponent<Selectable>() || !IsPointable(object->GetComponent<Graphic>())) continue;
    if (system->CurrentSelectedGameObject() != object) system->SetSelectedGameObject(object);
    // The first suitable object wins, so at most one control is selected.
    break;
  }
  if (WorldUiInputModule::Instance()->ControlMethod != ControlMethods::CameraGaze) return;
  if (data.Delta == Vector2() || !data.PointerDrag || data.Dragging) return;
  float threshold = static_cast<float>(system->PixelDragThreshold);
  if (!ShouldStartDrag(data.PressPosition, data.Position, threshold, data.UseDragThreshold)) return;
  ExecuteEvents::Execute<IBeginDragHandler>(data.PointerDrag, &data);
  // Keeps the next call from starting the same drag again.
  data.Dragging = true;
}

bool CurvedCanvasRaycaster::ShouldStartDrag(const Vector2& pressed, const Vector2& now, float threshold,
                                            bool useThreshold) {
  // Compares squares to avoid a root. With a threshold of 10, a move of (6, 8) gives 100 >= 100
  // and starts the drag.
  return !useThreshold || (pressed - now).SqrMagnitude() >= threshold * threshold;
}

void CurvedCanvasRaycaster::ResetGazeTimer() {
  gazeStart = Time::Now();
  gazeClicked = false;
}

void CurvedCanvasRaycaster::Update() {
  // Raycast sets the flag on a hit and it is consumed here. Without a new hit the list is cleared,
  // which makes ProcessGaze restart the timer when the pointer returns.
  if (!std::exchange(pointerUpdated, false)) {  // the pointer is not on this canvas
    gazePrevious.clear();
    return ResetGazeTimer();
  }
  auto module = WorldUiInputModule::Instance();
  if (module->ControlMethod != ControlMethods::CameraGaze || !module->GazeClickEnabled) return;
  ProcessGaze();
  // The old current list becomes the previous one. ProcessGaze runs before this shift, so it
  // compares the lists of the two preceding updates.
  gazePrevious = std::exchange(gazeCurrent, SelectablesUnderPointer());
  auto progress = module->GazeProgressImage;
  if (!progress) return;
  if (progress->Type() != ImageType::Filled) progress->SetType(ImageType::Filled);
  // With a start at 10, a delay of 0.5 and a duration of 2, the image is half full at 11.5 and
  // full at 12.5, when the click falls due. During the delay the value is negative.
  progress->SetFillAmount((Time::Now() - gazeStart - module->GazeFillDelay()) / module->GazeFillDuration());
}

std::vector<Ref<GameObject>> CurvedCanvasRaycaster::SelectablesUnderPointer() const {
  auto objects = ObjectsUnderPointer();
  // Plain graphics do not count for the timer, so passing from a button's background to its label
  // does not restart it.
  std::erase_if(objects, [](auto& object) { return !object->template GetComponent<Selectable>(); });
  return objects;
}

// Restarts the timer while the gaze rests on no control or the controls change. Otherwise it
// clicks once when delay and duration have passed, and gazeClicked blocks further clicks until the
// next reset.
void CurvedCanvasRaycaster::ProcessGaze() {
  auto module = WorldUiInputModule::Instance();
  if (gazePrevious.empty() || gazeCurrent != gazePrevious) {
    ResetGazeTimer();
  } else if (!gazeClicked && Time::Now() > gazeStart + module->GazeFillDuration() + module->GazeFillDelay()) {
    Click();
    gazeClicked = true;
  }
}

}  // namespace game
