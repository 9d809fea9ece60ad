/*
 * Walks the renderers below this object once and gives those with a lightmap and a mesh filter a
 * copy that shares their mesh and materials. The copies hang under one common root, and each takes
 * the world pose of its source.
 */
#include "render/shadows/shadow_caster_copies.h"

#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"

namespace game {

REGISTER(ShadowCasterCopies);

int ShadowCasterCopies::CreateCopies() {
  // The list is taken before the root exists, so the loop does not visit the copies that it makes.
  const std::vector<Ref<Renderer>> renderers = GetComponentsInChildren<Renderer>();
  Ref<GameObject> root = CreateRoot();
  for (const Ref<Renderer>& source : renderers) {
    Ref<MeshFilter> filter = source->GetComponent<MeshFilter>();
    if (source->LightmapIndex < 0 || !filter) continue;
    Ref<GameObject> copy = CreateCopyObject(*source, *root);
    copy->AddComponent<MeshFilter>()->SetSharedMesh(filter->SharedMesh());
    Ref<MeshRenderer> renderer = copy->AddComponent<MeshRenderer>();
    renderer->SetSharedMaterials(source->SharedMaterials());
    renderer->ShadowCastingMode = ShadowCasting::ShadowsOnly;
    renderer->ReceiveShadows = false;
    renderer->ReflectionProbeUsage = renderer->LightProbeUsage = 0;
  }
  return static_cast<int>(renderers.size());
}

Ref<GameObject> ShadowCasterCopies::CreateRoot() {
  Ref<GameObject> root = GetGameObject()->Child("Shadow casters");
  root->GetTransform()->SetPose(Vector3::Zero, Quaternion::Identity);
  return root;
}

Ref<GameObject> ShadowCasterCopies::CreateCopyObject(const Renderer& source, GameObject& parent) {
  Ref<GameObject> copy = parent.Child(source.Name() + " (shadow)");
  Ref<Transform> place = source.GetTransform();
  copy->GetTransform()->SetPose(place->Position(), place->Rotation());
  // The world scale becomes a local scale, which matches the source only while the root has a
  // world scale of one.
  copy->GetTransform()->SetLocalScale(place->LossyScale());
  return copy;
}

}  // namespace game
