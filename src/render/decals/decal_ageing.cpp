/*
 * Turns finished decal meshes into scene objects and removes them when there are too many, when
 * they expire or on request. Append makes room first, then writes the tint and the end of life
 * into the mesh and puts an entry at the back of the list. Several kinds can share that list, so
 * the count limit looks at one kind, while removal and renumbering walk through the entries of all
 * kinds.
 */
#include "render/decals/decal_ageing.h"

#include <algorithm>

#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/renderer.h"

namespace game {

DecalObjectList::DecalObjectList(Ref<GameObject> parent, int maxCount, float lifetimeScale, DecalEntries& entries)
    : MaxCount(std::min(500, maxCount)), LifetimeScale(lifetimeScale), Parent(std::move(parent)), Entries(entries) {}

int DecalObjectList::Count() const {
  return static_cast<int>(std::ranges::count(Entries, EvictKind(), &DecalEntry::Kind));
}

DecalEntry& DecalObjectList::Append(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint,
                                    float lifetime) {
  // The object outlives the end time in the vertex colours by this margin. With a lifetime of 20
  // and a scale of 1, a decal added at time 100 expires at 122.
  constexpr float fadeSeconds = 2;
  EvictOldest();
  const float life = lifetime * LifetimeScale;
  SetVertexColors(*mesh, tint, life);
  return Entries.emplace_back(CreateDecalObject(mesh, material, life + Time::Now() + fadeSeconds));
}

void DecalObjectList::EvictOldest() {
  auto oldest = std::ranges::find(Entries, EvictKind(), &DecalEntry::Kind);
  // This runs before the new entry is added, so a kind can reach MaxCount + 1. With a limit of
  // 100, the 101st decal removes nothing and the 102nd removes the oldest.
  if (oldest == Entries.end() || Count() <= MaxCount) return;
  Object::Destroy(oldest->Object);
  Entries.erase(oldest);
}

/// Stores the end of the decal's life in the alpha, where the shader reads it.
void DecalObjectList::SetVertexColors(Mesh& mesh, Color tint, float life) {
  // The alpha of the given tint is lost. At 30 seconds after the level load, a life of 20 gives 50
  // * 0.0001 = 0.005.
  tint.A = (Time::TimeSinceLevelLoad() + life) * 0.0001f;
  mesh.SetColors(std::vector(mesh.VertexCount(), tint));
}

DecalEntry DecalObjectList::CreateDecalObject(const Ref<Mesh>& mesh, const Ref<Material>& material,
                                              float expiry) const {
  // Each decal needs its own material, because the render queue is set per entry.
  Ref<Material> copy = New<Material>(material);
  Ref<GameObject> object = GameObject::Create(ObjectName());
  object->AddComponent<MeshFilter>()->SetMesh(mesh);
  Ref<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
  renderer->SetMaterial(copy);
  renderer->ShadowCastingMode = ShadowCasting::Off;
  renderer->ReceiveShadows = true;
  renderer->LightProbeUsage = 0;
  object->GetTransform()->SetParent(Parent->GetTransform());
  object->GetTransform()->SetPose(Vector3::Zero, Quaternion::Identity);
  return {object, copy, expiry, EvictKind()};
}

void DecalObjectList::RemoveAndRenumber(const std::function<bool(const DecalEntry&)>& isDone) {
  int queue = FirstQueue;
  for (auto entry = Entries.begin(); entry != Entries.end();) {
    entry->Material->SetRenderQueue(queue++);
    if (isDone(*entry)) {
      Object::Destroy(entry->Object);
      entry = Entries.erase(entry);
    } else {
      ++entry;
    }
  }
}

void DecalAgeing::Add(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint, float lifetime) {
  Append(mesh, material, tint, lifetime);
  Update();
}

void DecalAgeing::Update() {
  RemoveAndRenumber([](const DecalEntry& entry) { return Time::Now() > entry.Expiry; });
}

Ref<GameObject> ImpactMarkAgeing::Add(const Ref<Mesh>& mesh, const Ref<Material>& material, const Color& tint,
                                      float lifetime) {
  const DecalEntry& entry = Append(mesh, material, tint, lifetime);
  // The new entry is the last one, so its index is the size minus 1: the third entry gets 2202.
  entry.Material->SetRenderQueue(FirstQueue + static_cast<int>(Entries.size()) - 1);
  return entry.Object;
}

void ImpactMarkAgeing::Remove(const Ref<GameObject>& target) {
  RemoveAndRenumber([&](const DecalEntry& entry) { return !entry.Object || entry.Object == target; });
}

}  // namespace game
