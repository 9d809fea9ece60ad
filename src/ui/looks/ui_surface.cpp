/*
 * Adds an image in a fixed colour as the background of an object, or builds a frame from four thin
 * images, one child for each edge. All of them go through the same helper, which adds the image
 * and colours it.
 */
#include "ui/looks/ui_surface.h"

#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"

namespace game {
namespace {

Ref<Image> Add(GameObject& object, const Color& color) {
  const Ref<Image> surface = object.AddComponent<Image>();
  surface->SetColor(color);
  return surface;
}

}  // namespace

Ref<Image> UiSurface::Page(GameObject& object) { return Add(object, Ground); }
Ref<Image> UiSurface::Window(GameObject& object) { return Add(object, Surface); }
Ref<Image> UiSurface::Control(GameObject& object) { return Add(object, Raised); }

void UiSurface::Frame(GameObject& object, const Color& color, float width) {
  using Edge = RectTransform::Edge;
  for (auto [name, edge] :
       {std::pair{"Left", Edge::Left}, {"Right", Edge::Right}, {"Top", Edge::Top}, {"Bottom", Edge::Bottom}}) {
    object.Child(name, [&](GameObject& side) {
      const auto line = Add(side, color);
      // Clicks pass through the line to what is behind it.
      line->RaycastTarget = false;
      // Stretches the line over the whole object first. The inset then replaces this along one
      // axis only: for the left edge and width 2, the line is 2 wide and as high as the object.
      line->GetRectTransform()->SetAnchorMin({0, 0});
      line->GetRectTransform()->SetAnchorMax({1, 1});
      line->GetRectTransform()->SetSizeDelta({0, 0});
      line->GetRectTransform()->SetInsetAndSizeFromParentEdge(edge, 0, width);
      // A layout group on the object would otherwise arrange the lines like content.
      side.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    });
  }
}

}  // namespace game
