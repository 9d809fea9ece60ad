/*
 * Finds the markers on and below a root, inactive ones included, and switches off their targets or
 * moves their own materials to another render queue.
 */
#include "render/scenery/render_markers.h"

#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

void RenderMarkerUtil::DisableMarked(const Ref<Component>& root) {
  for (const Ref<RenderMarker>& marker : root->GetComponentsInChildren<RenderMarker>(true)) {
    marker->Target->SetEnabled(false);
  }
}

void RenderMarkerUtil::SetMarkedRenderQueue(const Ref<Component>& root) {
  for (const Ref<RenderMarker>& marker : root->GetComponentsInChildren<RenderMarker>(true)) {
    Ref<Renderer> look = marker->GetComponent<Renderer>();
    if (!look) continue;
    for (const Ref<Material>& material : look->Materials()) material->SetRenderQueue(MarkedQueue);
  }
}

void RenderMarkerUtil::SetMarkerValue(const Ref<Component>& root, int value) {
  // The root itself must carry the settings, because the result is used unchecked.
  root->GetComponent<RenderMarkerSettings>()->Value = value;
}

}  // namespace game
