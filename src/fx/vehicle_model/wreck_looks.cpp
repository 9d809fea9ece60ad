#include "fx/vehicle_model/wreck_looks.h"

#include "fx/hits/debris.h"
#include "fx/hits/impact_effects.h"
#include "fx/particles/particle_bursts.h"
#include "fx/particles/particle_copies.h"
#include "platform/physics/collider.h"
#include "render/decals/decal_prefabs.h"

namespace game {

/// In good graphics the hull breaks into these.
static Ref<GameObject> Pieces() {
  return GameObject::Prefab("HullPieces", [](GameObject& pieces) {
    const Vector3 size(1, 0.6f, 1.4f);
    for (const Vector3& place : {Vector3(-0.8f, 1, 1.5f), Vector3(0.8f, 1, 1.5f), Vector3(0, 1, 0),
                                 Vector3(-0.8f, 1, -1.5f), Vector3(0.8f, 1, -1.5f)}) {
      pieces.Child("Piece", [&](GameObject& piece) {
        piece.GetTransform()->SetLocalPosition(place);
        piece.AddComponent<Rigidbody>()->SetMass(100);
        piece.AddComponent<BoxCollider>()->Size = size;
        DecalPrefabs::AddBoxLook(piece, size, DecalPrefabs::Stone);
      });
    }
  });
}

void WreckLooks::AddToHull(GameObject& hull, const Ref<Mesh>& shape) {
  hull.AddComponent<DebrisBurst>()->Template = Pieces();
  hull.AddComponent<DebrisShaderComponent>();
  hull.AddComponent<DebrisPushComponent>();
  Ref<MeshBurstSettings> burst = hull.AddComponent<MeshBurstSettings>();
  burst->Mesh = shape;
  burst->Prefab = GameObject::Prefab("HullSplinters", [](GameObject& splinters) {
                    ParticleBursts::Add(splinters, {40, 1.5f, 6, 0.1f, {0.3f, 0.3f, 0.3f}});
                  })->GetComponent<ParticleSystem>();
  Ref<ParticleCopyRequest> fire = hull.AddComponent<ParticleCopyRequest>();
  fire->Parent = hull.GetTransform();
  fire->LocalPositionSource = hull.Child("Fire place")->GetTransform();
  fire->LocalPositionSource->SetLocalPosition({0, 1.5f, -1.5f});
  fire->Source =
      GameObject::Prefab("WreckFire", [](GameObject& flames) {
        ParticleBursts::AddPlume(flames, {12, 0.4f, 0.3f, 0.8f, {1, 0.7f, 0.3f, 0.35f}, true});
        ParticleBursts::AddPlume(*flames.Child("Fire"), {24, 0.9f, 2.2f, 1.2f, {1, 0.42f, 0.1f, 0.4f}, true});
      })->GetComponent<ParticleSystem>();
}

}  // namespace game
