/*
 * Sets the render queue of materials: one path gives the materials found below an object an
 * absolute queue, the other adds an offset to the queue that one object's material already has.
 */
#include "render/decals/render_queue.h"

#include "platform/graphics/light.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

void RenderQueue::SetInChildren(const Ref<GameObject>& root, int queue, bool inactive) {
  for (const Ref<Renderer>& renderer : root->GetComponentsInChildren<Renderer>(inactive)) {
    if (Ref<Material> material = renderer->Material()) material->SetRenderQueue(queue);
  }
}

static void Add(int offset, const Ref<Material>& material) {
  if (material) material->SetRenderQueue(material->RenderQueue() + offset);
}
void RenderQueueOffset::Start() {
  if (Ref<Renderer> renderer = GetComponent<Renderer>()) {
    Add(QueueOffset, renderer->SharedMaterial());
  } else {
    // Without a renderer here, the offset goes to the material of a projector, looked up a tenth
    // of a second later.
    InvokeAfter(0.1f, &RenderQueueOffset::AddToProjector);
  }
}
void RenderQueueOffset::AddToProjector() {
  if (Ref<Projector> projector = GetComponent<Projector>()) Add(QueueOffset, projector->Material);
}

}  // namespace game
