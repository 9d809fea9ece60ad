#include "ui/looks/ui_surface.h"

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

}  // namespace game
