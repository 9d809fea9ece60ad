#include "render/decals/render_queue.h"

#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

void RenderQueue::SetInChildren(const Ref<GameObject>& root, int queue, bool inactive) {
  for (const Ref<Renderer>& renderer : root->GetComponentsInChildren<Renderer>(inactive)) {
    if (Ref<Material> material = renderer->Material()) material->SetRenderQueue(queue);
  }
}

}  // namespace game
