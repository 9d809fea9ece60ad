/*
 * Gives the meshes below tagged objects a child with the same mesh and materials that is drawn
 * only into shadow maps, and sets the global limit for shader detail in every update.
 */
#include "extras/render/scenery/tagged_shadow_casters.h"

#include "platform/graphics/graphics.h"
#include "platform/machine/input.h"

namespace game {

void TaggedShadowCasters::CreateShadowTwins() {
  // A renderer below two nested tagged objects is collected once and so gets one twin. Collecting
  // everything first also keeps new twins out of the search.
  OrderedSet<Ref<MeshRenderer>> sources;
  for (const Ref<GameObject>& tagged : GameObject::FindGameObjectsWithTag(CasterTag)) {
    for (const Ref<MeshRenderer>& renderer : tagged->GetComponentsInChildren<MeshRenderer>()) sources.Add(renderer);
  }
  for (const Ref<MeshRenderer>& source : sources) {
    Ref<MeshFilter> filter = source->GetComponent<MeshFilter>();
    // Disabled renderers get no twin, so hidden meshes cast no shadow through one.
    if (!source->Enabled || !filter) continue;
    source->GetGameObject()->Child("Shadow twin", [&](GameObject& twin) {
      twin.AddComponent<MeshFilter>()->SetSharedMesh(filter->SharedMesh());
      Ref<MeshRenderer> renderer = twin.AddComponent<MeshRenderer>();
      renderer->ShadowCastingMode = ShadowCasting::ShadowsOnly;
      renderer->SetSharedMaterials(source->SharedMaterials());
    });
  }
}

void TaggedShadowCasters::UpdateLodKey() {
  if (Input::GetKeyDown(KeyCode::L)) LowLodMode = !*LowLodMode;
  Shader::GlobalMaximumLod = *LowLodMode ? 100 : 500;
}

}  // namespace game
