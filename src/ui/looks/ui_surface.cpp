#include "ui/looks/ui_surface.h"

namespace game {
namespace {

Ref<Image> Add(GameObject& object, const Color& color) {
  const Ref<Image> surface = object.AddComponent<Image>();
  surface->SetColor(color);
  return surface;
}

}  // namespace

Ref<Image> UiSurface::Window(GameObject& object) { return Add(object, {0.06f, 0.08f, 0.11f, 0.95f}); }
Ref<Image> UiSurface::Control(GameObject& object) { return Add(object, {0.16f, 0.22f, 0.3f, 1}); }

}  // namespace game
