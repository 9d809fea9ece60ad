#include "ui/building/widget_tree.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/ui/image.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"

namespace game {

void WidgetTree::SetX(const Ref<RectTransform>& rect, float x) {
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
  return holder ? holder->Entity : nullptr;
}

void WidgetTree::Lend(const Ref<IComponent>& part, IEntity& entity) {
  const ClassInfo& type = ClassOf(*part);
  if (entity.TryGetComponent(type) == &*part) return;
  if (entity.HasComponent(type)) entity.RemoveComponent(type);
  entity.AddComponent(KeepBehaviour(Ref<Object>(part.Slot()), &*part));
}

void WidgetTree::TakeBack(const Ref<IComponent>& part, IEntity& entity) {
  if (part && entity.IsAlive() && entity.TryGetComponent(ClassOf(*part)) == &*part)
    entity.RemoveComponent(ClassOf(*part));
}

namespace {

/// Scrolls by one entry for each notch of the mouse wheel.
class EntryScroll : public ScrollRect {
 public:
  FIELDS(ScrollRect)

  void OnScroll(PointerEventData* data) override {
    if (ScrollSensitivity != 0) WidgetTree::ScrollByWheel(*this, data, EntryLength());  // 0: the wheel has no effect
  }

 private:
  static constexpr float UsualStep = 100;  // for pages that are not lists

  float LengthOf(const Rect& rect) const { return Vertical ? rect.Height : rect.Width; }
  float EntryLength() const {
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
    view->Content->SetPivot({0, 1});
  });
  return view;
}

void WidgetTree::ScrollByWheel(ScrollRect& view, PointerEventData* data, float step) {
  const Vector2 content = view.Content->Rect().Size();
  const Vector2 room = (view.Viewport ? view.Viewport : view.GetRectTransform())->Rect().Size();
  const bool isAllVisible = (!view.Horizontal || content.X <= room.X) && (!view.Vertical || content.Y <= room.Y);
  if (isAllVisible) return;
  view.ScrollSensitivity = step;
  view.ScrollRect::OnScroll(data);  // not the override, which calls this function
  const Vector2 place = view.NormalizedPosition();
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
    icon->Names.push_back(std::to_string(number));
    icon->Keys.push_back(std::string(prefix) + icon->Names.back());
  }
  return icon;
}

}  // namespace game
