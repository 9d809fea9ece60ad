/*
 * Builds common widgets in code: placed or stretched rectangles, labels, buttons and a vertical
 * scroll view. The builders rest on one another: a button is a placed child with a label stretched
 * over it, and all of them get their rectangle from one helper.
 */
#include "ui/widgets/widget_prefabs.h"

#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/mesh_text.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_rect.h"

namespace game {
namespace {

// Reuses the rectangle that is already there, so Stretch and the Place inside it change the same
// component.
Ref<RectTransform> Rectangle(GameObject& object) {
  auto rect = object.GetComponent<RectTransform>();
  return rect ? rect : object.AddComponent<RectTransform>();
}

}  // namespace

Ref<RectTransform> WidgetPrefabs::Place(GameObject& object, const Vector2& position, const Vector2& size) {
  auto rect = Rectangle(object);
  rect->SetAnchoredPosition(position);
  rect->SetSizeDelta(size);
  return rect;
}

Ref<RectTransform> WidgetPrefabs::Stretch(GameObject& object) {
  auto rect = Rectangle(object);
  rect->SetAnchorMin({0, 0});
  rect->SetAnchorMax({1, 1});
  // With the anchors in the parent's corners, the size is a difference from the parent's size, so
  // zero means equally large.
  return Place(object, {}, {});
}

Ref<MeshText> WidgetPrefabs::AddLabel(GameObject& parent, std::string name, std::string_view text) {
  Ref<MeshText> label;
  parent.Child(std::move(name), [&](GameObject& object) {
    Stretch(object);
    label = object.AddComponent<MeshText>();
    label->RaycastTarget = false;
    label->SetAlignment(TextAnchor::MiddleLeft);
    label->SetContent(text);
  });
  return label;
}

Ref<Button> WidgetPrefabs::AddButton(GameObject& parent, std::string name, std::string_view caption,
                                     const Vector2& position, const Vector2& size) {
  Ref<Button> button;
  parent.Child(std::move(name), [&](GameObject& object) {
    Place(object, position, size);
    object.AddComponent<Image>();
    button = object.AddComponent<Button>();
    // Replaces the left alignment that AddLabel has set.
    AddLabel(object, "Caption", caption)->SetAlignment(TextAnchor::MiddleCenter);
  });
  return button;
}

Ref<ScrollRect> WidgetPrefabs::BuildScrollView(GameObject& object) {
  object.AddComponent<Image>();
  object.AddComponent<Mask>();
  auto view = object.AddComponent<ScrollRect>();
  view->Horizontal = false;
  view->ScrollSensitivity = 30;
  // The object is its own viewport, so its mask cuts off the content that reaches beyond it.
  view->Viewport = Rectangle(object);
  object.Child("Content", [&](GameObject& content) {
    view->Content = Rectangle(content);
    view->Content->SetAnchorMin({0, 1});
    view->Content->SetAnchorMax({0, 1});
    view->Content->SetPivot({0, 1});
    // The anchors coincide, so this is the real size. The width is read once: the object needs its
    // own size before the call. The height stays 0 until something sets it.
    Place(content, {}, {view->Viewport->Rect().Width, 0});
  });
  return view;
}

}  // namespace game
