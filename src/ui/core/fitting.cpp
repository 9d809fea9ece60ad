/*
 * Small components that adapt interface objects to their surroundings: they dismiss a panel on
 * input, fit a rectangle to its canvas, size grid cells, copy a colour, scale a number and tilt an
 * object towards the pointer. They work independently of each other. Some act on their own in
 * Update or OnGUI, while the others change something only when their Refresh or Apply is called.
 */
#include "ui/core/fitting.h"

#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/boot/engine_access.h"
#include "services/util/input_names.h"
#include "ui/core/math_ext.h"
#include "ui/core/number_text.h"
#include "ui/widgets/animated_focus_panel.h"

namespace game {

void PanelDismissInput::OnGUI() {
  if (!Panel || !Panel->Dismissable) return;
  const GuiEvent* event = GuiEvent::Current();
  if (event->Type == EventType::MouseUp && !IgnoreMouse) return Dismiss();
  // A key press counts only if it also moves this input axis away from 0.
  if (event->Type == EventType::KeyDown && !Mathf::Approximately(Input::GetAxis(InputNames::Names[2]), 0)) Dismiss();
}

void PanelDismissInput::Dismiss() {
  Panel->Hide();
  EngineAccess::SendEventToBoundEntity<PanelDismissedEvent>(Payload);
}

Ref<RectTransform> CanvasFitRect::CanvasRectangle() {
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
  // The size delta equals the size only while the anchors of this object coincide.
  GetRectTransform()->SetSizeDelta({width, size.Height - MarginY});
}

void CanvasFitRect::Update() {
  auto whole = CanvasRectangle();
  if (!whole) return;
  Rect now = whole->Rect();
  // Only a changed canvas rectangle leads to a refresh here. After a change of the margins or
  // KeepWidth, Refresh has to be called directly.
  if (now == lastSeen) return;
  lastSeen = now;
  Refresh();
}

void GridCellFitter::Awake() {
  // A container that is already set takes precedence over the parent.
  if (Container) return;
  auto parent = GetTransform()->Parent();
  if (!parent) ThrowNullReference("parent");
  Container = Ref<RectTransform>(&Cast<RectTransform>(*parent));
}

void GridCellFitter::Refresh() {
  auto grid = GetComponent<GridLayoutGroup>();
  if (!grid || !Container || grid->Constraint() != GridConstraint::FixedColumnCount) return;
  int columns = grid->ConstraintCount();
  // There is one gap fewer than columns. With a width of 325, 3 columns and a spacing of 10, the
  // room is 305 and each cell becomes 101 wide; dropping the fraction keeps the row within the
  // container.
  float room = Container->Rect().Width - static_cast<float>(columns - 1) * grid->Spacing().X;
  grid->SetCellSize({std::trunc(room / static_cast<float>(columns)), grid->CellSize().Y});
}

void GraphicColorGroup::Apply() {
  Color color = GetComponent<Graphic>()->Color();
  for (auto& target : Targets) target->SetColor(color);
}

void ScaledNumberLabel::Awake() {
  text = GetComponent<Text>();
  // The number is read once, before Apply overwrites the text. Repeated calls of Apply therefore
  // do not multiply the factor: 15 with a factor of 0.5 shows 7 each time.
  BaseValue = ParseInt32(text->Content());
}
void ScaledNumberLabel::Apply() {
  text->SetContent(NumberText::FormatInt(TruncToInt32(static_cast<float>(BaseValue) * Factor)));
}

void PointerTilt::Start() {
  camera = GetComponentInParent<Canvas>()->WorldCamera;
  // Starting from the object's own position lets the tilt grow from zero instead of jumping to the
  // pointer.
  smoothed = ScreenPosition();
}

Vector2 PointerTilt::ScreenPosition() const {
  Vector3 place = GetTransform()->Position();
  if (camera) place = camera->WorldToScreenPoint(place);  // without a camera a unit is a pixel
  return {place.X, place.Y};
}

void PointerTilt::Update() {
  if (Follow) {
    FollowPointer();
  } else {
    ReturnToRest();
  }
}

void PointerTilt::FollowPointer() {
  Rect area =
      Area ? Area->Rect() : Rect(0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height()));
  Vector2 own = ScreenPosition();
  Vector3 pointer = Input::MousePosition();
  // Covers a share of the remaining distance per frame: 0.02 seconds at speed 5 gives a tenth. The
  // clamp stops a long frame from overshooting the pointer.
  smoothed += (Vector2(pointer.X, pointer.Y) - smoothed) * Mathf::Clamp01(Time::DeltaTime() * FollowSpeed);
  // The tilt is full at a distance of one area width. At half a width u is 0.5, so 10 degrees of
  // tilt give -5 around the Y axis, and the layers shift against the pointer.
  float u = Mathf::Clamp((smoothed.X - own.X) / area.Width, -1, 1);
  float v = Mathf::Clamp((smoothed.Y - own.Y) / area.Height, -1, 1);
  GetTransform()->SetEulerAngles({v * TiltDegrees, -u * TiltDegrees, 0});
  if (LayerNear) LayerNear->SetAnchoredPosition({-u * NearOffset + 2.6f, -v * NearOffset});
  if (LayerFar) LayerFar->SetAnchoredPosition({-u * FarOffset, -v * FarOffset});
}

void PointerTilt::ReturnToRest() {
  Vector3 angles = GetTransform()->EulerAngles();
  if (angles.Y == 0 && (!Area || angles.X == 0)) return;
  // At ten times the full tilt per second, a fully tilted object is level after about 0.1 seconds.
  float step = Time::DeltaTime() * TiltDegrees * 10;
  GetTransform()->SetEulerAngles(
      {MathExt::MoveTowardsAngle(angles.X, 0, step), MathExt::MoveTowardsAngle(angles.Y, 0, step), 0});
}

}  // namespace game
