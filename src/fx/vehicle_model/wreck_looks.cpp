/*
 * Equips a hull with what it needs to look destroyed: pieces that break off, splinters in the
 * shape of the hull, and a fire. AddToHull starts none of this; it fills components with prefabs
 * and settings for use when the vehicle is destroyed. The pieces are built from the hull's
 * measurements, while splinters and fire have fixed sizes.
 */
#include "fx/vehicle_model/wreck_looks.h"

#include "fx/hits/impact_effects.h"
#include "fx/particles/particle_bursts.h"
#include "fx/particles/particle_copies.h"
#include "fx/vehicle_model/debris.h"
#include "fx/vehicle_model/vehicle_shapes.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/shader.h"
#include "platform/physics/collider.h"
#include "render/decals/decal_prefabs.h"

namespace game {

// Joins the submeshes into one triangle list, because the renderer of the wreck gets a single
// material. Submeshes with 6 and 3 indices become one list of 9. The mesh passed in is itself
// changed, not a copy.
static Ref<Mesh> InOnePart(const Ref<Mesh>& mesh) {
  std::vector<int> all;
  for (const SubMesh& part : mesh->Data().SubMeshes) all.insert(all.end(), part.Indices.begin(), part.Indices.end());
  mesh->SetTriangles(all);
  return mesh;
}

/// At good quality, the hull breaks into these pieces: the rest of the hull, and the plates that it loses.
static Ref<GameObject> Pieces(const HullKind& kind) {
  // The name contains the kind, since the mesh and the places of the plates differ from hull to
  // hull.
  return GameObject::Prefab(FormatText("{0}HullPieces", kind.Name), [&](GameObject& pieces) {
    pieces.Child("Rest", [&](GameObject& rest) {
      rest.AddComponent<MeshFilter>()->SetSharedMesh(InOnePart(VehicleShapes::Hull(kind)));
      rest.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(DecalPrefabs::SceneryShader)));
    });
    const Vector3 size(0.6f, 0.08f, 0.9f);
    for (const Vector3& side : {Vector3(-1, 0, 1), Vector3(1, 0, 1), Vector3(-1, 0, -1), Vector3(1, 0, -1)}) {
      pieces.Child("Plate", [&](GameObject& plate) {
        // Puts one plate near each corner, at roof height and 0.4 m outside the hull. With a width
        // of 3 and a length of 6, x is ±1.9 and z is ±1.5.
        plate.GetTransform()->SetLocalPosition(Vector3::Scale(side, {kind.Width / 2 + 0.4f, 0, kind.Length / 4}) +
                                               Vector3::Up * kind.Height);
        plate.AddComponent<Rigidbody>()->SetMass(100);
        plate.AddComponent<BoxCollider>()->Size = size;
        DecalPrefabs::AddBoxLook(plate, size, DecalPrefabs::Stone);
      });
    }
  });
}

void WreckLooks::AddToHull(GameObject& hull, const HullKind& kind, const Ref<Mesh>& shape) {
  hull.AddComponent<DebrisBurst>()->Template = Pieces(kind);
  hull.AddComponent<DebrisShaderComponent>();
  hull.AddComponent<DebrisPushComponent>();
  Ref<MeshBurstSettings> burst = hull.AddComponent<MeshBurstSettings>();
  // The splinters use the shape given by the caller, whereas Pieces asks VehicleShapes for its own
  // mesh.
  burst->Mesh = shape;
  burst->Prefab = GameObject::Prefab("HullSplinters", [](GameObject& splinters) {
                    ParticleBursts::Add(splinters, {40, 1.5f, 6, 0.1f, {0.3f, 0.3f, 0.3f}});
                  })->GetComponent<ParticleSystem>();
  Ref<ParticleCopyRequest> fire = hull.AddComponent<ParticleCopyRequest>();
  fire->Parent = hull.GetTransform();
  // An empty child marks the place of the fire, 1.5 m up and 1.5 m behind the hull's origin, so it
  // moves and turns with the hull.
  fire->LocalPositionSource = hull.Child("Fire place")->GetTransform();
  fire->LocalPositionSource->SetLocalPosition({0, 1.5f, -1.5f});
  fire->Source =
      GameObject::Prefab("WreckFire", [](GameObject& flames) {
        ParticleBursts::AddPlume(flames, {12, 0.4f, 0.3f, 0.8f, {1, 0.7f, 0.3f, 0.35f}, true});
        ParticleBursts::AddPlume(*flames.Child("Fire"), {24, 0.9f, 2.2f, 1.2f, {1, 0.42f, 0.1f, 0.4f}, true});
      })->GetComponent<ParticleSystem>();
}

}  // namespace game
