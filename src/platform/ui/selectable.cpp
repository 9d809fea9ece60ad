/*
 * Keeps a list of the enabled controls and moves the selection between them, while the event
 * system holds the selection itself. A left press selects a control, and FindOn looks for its
 * neighbour in a direction: explicit links are returned as they are, and the other modes score the
 * listed controls by direction and distance. A control that is disabled or stops being
 * interactable gives up the selection.
 */
#include "platform/ui/selectable.h"

#include <algorithm>

#include "platform/core/per_run.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/control_lock.h"
#include "platform/ui/event_system.h"
#include "platform/ui/pointer_reach.h"
#include "platform/ui/rect_transform.h"

namespace platform {

static PerRun<std::vector<Ref<Selectable>>> selectables;  // all enabled selectables

static void Deselect(const Selectable& widget) {
  Ref<EventSystem> system = EventSystem::Current();
  if (system && system->CurrentSelectedGameObject() == widget.GetGameObject()) system->SetSelectedGameObject(nullptr);
}

void Selectable::OnEnable() { selectables->push_back(this); }

void Selectable::OnDisable() {
  std::erase(*selectables, Ref<Selectable>(this));
  Deselect(*this);
}

void Selectable::SetInteractable(bool value) {
  if (std::exchange(interactable, value) == value) return;
  if (!interactable) Deselect(*this);
}

bool Selectable::IsInteractable() const {
  if (!interactable) return false;
  const auto locks = GetComponents<IControlLock>();
  // A single lock on the object is enough to block the control, whatever its canvas groups allow.
  return std::ranges::none_of(locks, [](const auto& lock) { return lock->IsLocked(); }) &&
         CanvasGroup::IsInteractable(*GetGameObject());
}

void Selectable::Select() {
  if (Ref<EventSystem> system = EventSystem::Current()) system->SetSelectedGameObject(GetGameObject());
}

void Selectable::OnPointerDown(PointerEventData* data) {
  if (data && data->Button != PointerButton::Left) return;
  if (IsInteractable() && navigation.Mode != NavigationMode::None) Select();
}

void Selectable::OnMove(AxisEventData* data) {
  if (!data) return;
  Ref<Selectable> next;
  switch (data->MoveDir) {
    case MoveDirection::Up:
      next = FindSelectableOnUp();
      break;
    case MoveDirection::Down:
      next = FindSelectableOnDown();
      break;
    case MoveDirection::Left:
      next = FindSelectableOnLeft();
      break;
    case MoveDirection::Right:
      next = FindSelectableOnRight();
      break;
    case MoveDirection::None:
      break;
  }
  // Explicit links come back unfiltered, so an inactive target is rejected here.
  if (next && next->IsActive()) next->Select();
}

namespace {

Vector2 MiddleOf(const Selectable& widget) {
  Ref<RectTransform> rect = widget.GetRectTransform();
  return static_cast<Vector2>(rect->TransformPoint(rect->Rect().Center()));
}

/// Returns the middle of the widget's edge in this direction. From the middle of the widget, a control above it could
/// be nearer than the next one in its row.
Vector2 EdgeOf(const Selectable& widget, const Vector2& way) {
  Ref<RectTransform> rect = widget.GetRectTransform();
  const Vector2 size = rect->Rect().Size(), middle = rect->Rect().Center();
  // Only the axis of `way` contributes: a width of 80 and a way of (1, 0) lead 40 to the right of
  // the middle.
  return static_cast<Vector2>(rect->TransformPoint(middle + Vector2{way.X * size.X / 2, way.Y * size.Y / 2}));
}

}  // namespace

Ref<Selectable> Selectable::FindOn(MoveDirection direction) const {
  bool isVertical = direction == MoveDirection::Up || direction == MoveDirection::Down;
  switch (navigation.Mode) {
    case NavigationMode::None:
      return nullptr;
    case NavigationMode::Explicit:
      return direction == MoveDirection::Up     ? navigation.Up
             : direction == MoveDirection::Down ? navigation.Down
             : direction == MoveDirection::Left ? navigation.Left
                                                : navigation.Right;
    case NavigationMode::Horizontal:
      if (isVertical) return nullptr;
      break;
    case NavigationMode::Vertical:
      if (!isVertical) return nullptr;
      break;
    case NavigationMode::Automatic:
      break;
  }
  Vector2 way = direction == MoveDirection::Up     ? Vector2::Up
                : direction == MoveDirection::Down ? Vector2::Down
                : direction == MoveDirection::Left ? Vector2::Left
                                                   : Vector2::Right;
  const Vector2 middle = MiddleOf(*this), edge = EdgeOf(*this, way);
  Ref<Selectable> nearest, farthestBehind;
  // Starts at 0 and only falls, so just the controls behind the starting point can become the
  // target for wrapping.
  float farthest = 0;
  std::pair best(false, 0.0f);
  for (auto& other : *selectables) {
    if (other == this || !other->IsInteractable() || other->navigation.Mode == NavigationMode::None) continue;
    const bool isInside = other->GetTransform()->IsChildOf(GetTransform());  // such as a button in a row
    // Controls inside this one are measured from its middle, because they would lie behind its
    // edge.
    Vector2 between = MiddleOf(*other) - (isInside ? middle : edge);
    float ahead = Vector2::Dot(way, between);
    // Highest for a control that is near and straight ahead.
    const std::pair score(isInside, ahead / between.SqrMagnitude());
    // The raycast comes last, so it runs only for a control that would win. If both points
    // coincide, the score is not a number, but `ahead` is 0 and ends the test first.
    if (ahead > 0 && score > best && PointerReach::Includes(*other->GetGameObject())) {
      best = score;
      nearest = other;
    } else if (ahead < farthest) {
      farthest = ahead;
      farthestBehind = other;
    }
  }
  // Wrapping leads to the far end in the opposite direction, as from the last control of a row to
  // the first.
  return nearest || !navigation.Wrap ? nearest : farthestBehind;
}

}  // namespace platform
