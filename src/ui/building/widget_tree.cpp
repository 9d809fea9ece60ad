/*
 * Moves and sizes rects, lends behaviours to entities as components, and builds scroll views and
 * icons. A view from BuildScrollView carries an EntryScroll. Its OnScroll measures the entries of
 * Content and passes their length to ScrollByWheel, which stores it as the sensitivity and then
 * runs the scrolling of the base class. Arrow keys take another path: TakeMove looks for the next
 * control, scrolls it into view and then selects it. Lend and TakeBack form a pair that compares
 * instances, not just classes.
 */
#include "ui/building/widget_tree.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/move_capture.h"
#include "platform/ui/pointer_reach.h"
#include "platform/ui/scroll_rect.h"
#include "platform/ui/selectable.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

void WidgetTree::SetX(const Ref<RectTransform>& rect, float x) {
  // Writes only on a difference, so a repeated call with the same value leaves the rect untouched.
  if (rect->AnchoredPosition().X != x) rect->SetAnchoredPosition({x, rect->AnchoredPosition().Y});
}

void WidgetTree::SetY(const Ref<RectTransform>& rect, float y) {
  if (rect->AnchoredPosition().Y != y) rect->SetAnchoredPosition({rect->AnchoredPosition().X, y});
}

void WidgetTree::SetZ(const Ref<RectTransform>& rect, float z) {
  Vector2 place = rect->AnchoredPosition();
  rect->SetAnchoredPosition3D({place.X, place.Y, z});
}

void WidgetTree::SetHeight(const Ref<RectTransform>& rect, float height) {
  if (rect->SizeDelta().Y != height) rect->SetSizeDelta({rect->SizeDelta().X, height});
}

std::shared_ptr<IEntity> WidgetTree::EntityAround(const Component& component) {
  auto holder = component.GetComponentInParent<EntityBehaviour>();
  // Null has two causes: there is no EntityBehaviour above, or the nearest one has no entity. The
  // search does not go on to a higher one.
  return holder ? holder->Entity : nullptr;
}

void WidgetTree::Lend(const Ref<IComponent>& part, IEntity& entity) {
  const ClassInfo& type = ClassOf(*part);
  // The same instance is already lent, so a second call changes nothing. Another instance of the
  // class is removed first, to make room for this one.
  if (entity.TryGetComponent(type) == &*part) return;
  if (entity.HasComponent(type)) entity.RemoveComponent(type);
  entity.AddComponent(KeepBehaviour(Ref<Object>(part.Slot()), &*part));
}

void WidgetTree::TakeBack(const Ref<IComponent>& part, IEntity& entity) {
  // Compares the instance, so a part that was replaced by a later Lend does not remove its
  // successor.
  if (part && entity.IsAlive() && entity.TryGetComponent(ClassOf(*part)) == &*part)
    entity.RemoveComponent(ClassOf(*part));
}

namespace {

/// Scrolls by one entry for each notch of the mouse wheel. An arrow key also reaches controls that are scrolled out of
/// view.
class EntryScroll : public ScrollRect, public IMoveCapture {
 public:
  FIELDS(ScrollRect)

  bool TakeMove(MoveDirection direction) override {
    const bool isVertical = direction == MoveDirection::Up || direction == MoveDirection::Down;
    const Ref<GameObject> selected = EventSystem::Current()->CurrentSelectedGameObject();
    // The move is left alone if the view does not scroll along this axis or the selected control
    // is out of the pointer's reach.
    if (!(isVertical ? Vertical : Horizontal) || !PointerReach::Includes(*selected)) return false;
    const Ref<Selectable> next = NextTo(*selected, direction);
    // ScrollTo comes before Select and also decides the result: if the control is already in view,
    // nothing is selected here and the move counts as not taken.
    if (!next || !ScrollTo(PlaceOf(*next), isVertical)) return false;
    next->Select();
    return true;
  }

  void OnScroll(PointerEventData* data) override {
    if (ScrollSensitivity != 0) WidgetTree::ScrollByWheel(*this, data, EntryLength());  // 0: the wheel has no effect
  }

 private:
  static constexpr float UsualStep = 100;  // for pages that are not lists

  /// Returns the place of a control in the space of the viewport.
  Rect PlaceOf(const Component& control) const {
    const auto corners = control.GetComponent<RectTransform>()->GetWorldCorners();
    // Corner 0 is the lower left and corner 2 the upper right, so the two give the whole
    // rectangle.
    const Vector3 low = Viewport->InverseTransformPoint(corners[0]), high = Viewport->InverseTransformPoint(corners[2]);
    return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
  }
  /// Returns the nearest control in this direction, in view or not.
  Ref<Selectable> NextTo(const GameObject& selected, MoveDirection direction) const {
    const Vector2 way = direction == MoveDirection::Up     ? Vector2::Up
                        : direction == MoveDirection::Down ? Vector2::Down
                        : direction == MoveDirection::Left ? Vector2::Left
                                                           : Vector2::Right;
    const Vector2 from = PlaceOf(*selected.GetTransform()).Center();
    Ref<Selectable> nearest;
    float best = 0;
    for (const auto& control : Content->GetComponentsInChildren<Selectable>()) {
      if (control->GetGameObject() == &selected || !control->IsInteractable()) continue;
      if (control->Navigation().Mode == NavigationMode::None) continue;
      const Vector2 between = PlaceOf(*control).Center() - from;
      // The score favours controls that are near and straight ahead. For a move up, a control 100
      // above scores 100 / 10000 = 0.01, while one 100 above and 100 to the side scores 100 /
      // 20000 = 0.005. Two equal centres give `ahead` = 0 and are skipped below, so their 0 / 0 is
      // never used.
      const float ahead = Vector2::Dot(way, between), score = ahead / between.SqrMagnitude();
      if (ahead <= 0 || score <= best) continue;
      best = score;
      nearest = control;
    }
    return nearest;
  }
  /// Returns false if the place is already in view.
  bool ScrollTo(const Rect& place, bool isVertical) {
    const Rect view = Viewport->Rect();
    const float above = isVertical ? place.YMax() - view.YMax() : place.XMax() - view.XMax(),
                below = isVertical ? view.YMin() - place.YMin() : view.XMin() - place.XMin(),
                hidden = isVertical ? Content->Rect().Height - view.Height : Content->Rect().Width - view.Width;
    // If the control sticks out at both ends, the upper or right end wins.
    const float way = above > 0 ? above : below > 0 ? -below : 0;
    if (std::fabs(way) < 1 || hidden <= 0) return false;
    const float before = isVertical ? VerticalNormalizedPosition() : HorizontalNormalizedPosition(),
                after = Mathf::Clamp01(before + way / hidden);
    isVertical ? SetVerticalNormalizedPosition(after) : SetHorizontalNormalizedPosition(after);
    return true;
  }

  float LengthOf(const Rect& rect) const { return Vertical ? rect.Height : rect.Width; }
  float EntryLength() const {
    // A child longer than half the view does not count as an entry, since a notch of that length
    // would skip too much. In a view of 600, children of 80, 120 and 900 give 120. Without a
    // usable child the step is 100, or half the view if that is less.
    const float most = LengthOf(Viewport->Rect()) / 2;
    float longest = 0;
    for (const Ref<Transform>& child : Content->Children()) {
      const auto entry = child->GetComponent<RectTransform>();
      const float length = entry && child->GetGameObject()->ActiveSelf() ? LengthOf(entry->Rect()) : 0;
      if (length <= most) longest = std::max(longest, length);
    }
    return longest > 0 ? longest : std::min(UsualStep, most);
  }
};

}  // namespace

Ref<ScrollRect> WidgetTree::BuildScrollView(GameObject& object) {
  UiSurface::Window(object);
  object.AddComponent<Mask>();
  const Ref<ScrollRect> view = object.AddComponent<EntryScroll>();
  view->Horizontal = false;
  view->Viewport = view->GetRectTransform();
  object.Child("Content", [&](GameObject& content) {
    view->Content = Ui::Place(content, {0, 1}, {}, {});
    view->Content->SetAnchorMax({1, 1});  // always as wide as the view
    // With the pivot at the top, the content grows downwards when its height changes.
    view->Content->SetPivot({0, 1});
  });
  return view;
}

void WidgetTree::ScrollByWheel(ScrollRect& view, PointerEventData* data, float step) {
  const Vector2 content = view.Content->Rect().Size();
  const Vector2 room = (view.Viewport ? view.Viewport : view.GetRectTransform())->Rect().Size();
  // An axis that does not scroll counts as visible, however long the content is.
  const bool isAllVisible = (!view.Horizontal || content.X <= room.X) && (!view.Vertical || content.Y <= room.Y);
  if (isAllVisible) return;
  view.ScrollSensitivity = step;
  view.ScrollRect::OnScroll(data);  // not the override, which calls this function
  const Vector2 place = view.NormalizedPosition();
  // The base class may move the content past its end; this brings it back at once.
  view.SetNormalizedPosition({Mathf::Clamp01(place.X), Mathf::Clamp01(place.Y)});
}

Ref<SpriteByKeyImage> WidgetTree::Sign(GameObject& parent, std::string_view name, std::string_view key,
                                       const Color& color) {
  auto icon = Ui::Icon(parent, name);
  icon->Key = key;
  icon->GetComponent<Image>()->SetColor(color);
  return icon;
}

Ref<SpriteByKeyImage> WidgetTree::NumberedIcon(GameObject& parent, std::string_view name, std::string_view prefix,
                                               int last) {
  auto icon = Ui::Icon(parent, name);
  for (int number = 0; number <= last; ++number) {
    // Names and Keys grow together, so equal indices belong to the same sprite. The prefix "rank_"
    // and a `last` of 10 give 11 entries, from "0" with "rank_0" to "10" with "rank_10". A
    // negative `last` leaves both lists as they were.
    icon->Names.push_back(std::to_string(number));
    icon->Keys.push_back(std::string(prefix) + icon->Names.back());
  }
  return icon;
}

}  // namespace game
