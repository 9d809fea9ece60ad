/*
 * Builds scattered detail, such as many small copies of prefab meshes, as one merged mesh for each
 * chunk. Build removes the old children, drops faulty prototypes, lets a PrototypePicker supply
 * meshes and then creates a child object per chunk. AppendInstances places, tints and thins the
 * copies while it writes them into the shared mesh builder. Density and the material values are
 * baked in at that time, so changed settings show in the meshes and materials only after another
 * Build.
 */
#include "render/scenery/detail_scatter.h"

#include "platform/graphics/camera.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/renderer.h"
#include "platform/graphics/texture.h"
#include "platform/machine/system_info.h"
#include "render/decals/decal_mesh_builder.h"
#include "render/decals/mesh_data_cache.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(DetailScatter);
REGISTER(ScatterColorSet);

static constexpr int DetailLayer = ObjectLayers::Details;

// Returns the first fault, or an empty text for a valid prototype. The order matters, because each
// check uses what the ones before it found to exist.
static const char* FirstFault(const ScatterPrototype& prototype) {
  if (!prototype.Prefab) return "the prefab is missing";
  Ref<MeshFilter> filter = prototype.Prefab->GetComponent<MeshFilter>();
  if (!filter) return "the prefab has no mesh filter";
  if (!filter->SharedMesh()) return "the mesh filter has no mesh";
  Ref<MeshRenderer> renderer = prototype.Prefab->GetComponent<MeshRenderer>();
  if (!renderer) return "the prefab has no mesh renderer";
  if (!renderer->SharedMaterial()) return "the renderer has no material";
  if (prototype.MinScale == 0) return "the minimum scale is 0";
  if (prototype.MaxScale == 0) return "the maximum scale is 0";
  // Equal scales are accepted and give copies of one fixed size.
  if (prototype.MinScale > prototype.MaxScale) return "the minimum scale is above the maximum scale";
  return "";
}

bool ScatterPrototype::Validate(std::string& reason) const {
  reason = FirstFault(*this);
  return reason.empty();
}

std::string ScatterPrototype::ToString() const {
  return FormatText("{0} (scale {1} to {2})", Prefab ? Prefab->Name() : std::string("<no prefab>"), MinScale, MaxScale);
}

// Puts the copies first and the original meshes after them: with three prototypes, 0 to 2 are
// copies and 3 to 5 originals. It appends, so the picker has to be empty before the call.
void PrototypePicker::Init(const std::vector<ScatterPrototype>& prototypes) {
  if (prototypes.empty()) throw ArgumentError("the list of scatter prototypes is empty");
  Prototypes = prototypes;
  auto meshOf = [](const ScatterPrototype& prototype) {
    return prototype.Prefab->GetComponent<MeshFilter>()->SharedMesh();
  };
  for (const ScatterPrototype& prototype : prototypes) Meshes.push_back(CopyMesh(meshOf(prototype)));
  for (const ScatterPrototype& prototype : prototypes) Meshes.push_back(meshOf(prototype));
}

PrototypePicker::Choice PrototypePicker::Get(int index) const {
  // The remainder leads both halves of the list back to the same prototype: of three, mesh 4
  // belongs to prototype 1.
  return {At(Meshes, index), Prototypes[index % Prototypes.size()]};
}

void PrototypePicker::Dispose() {
  // Covers only the copies, from 2 down to 0 with three prototypes. The originals belong to the
  // prefabs and must survive.
  for (auto i = std::ssize(Meshes) - std::ssize(Prototypes) - 1; i >= 0; --i) Object::DestroyImmediate(Meshes[i]);
  Meshes.clear();
}

Ref<Mesh> PrototypePicker::CopyMesh(const Ref<Mesh>& mesh) {
  Ref<Mesh> copy = New<Mesh>();
  // The vertices go first, since the triangles refer to them by index.
  copy->SetVertices(mesh->Vertices());
  copy->SetTriangles(mesh->Triangles());
  copy->SetBounds(mesh->Bounds());
  copy->SetNormals(mesh->Normals());
  copy->SetUv(mesh->Uv());
  return copy;
}

void DetailScatter::ApplySettings(float cullDistance, float secondDistance, float materialValue, float density) {
  Density = density;
  CullDistance = cullDistance;
  SecondDistance = secondDistance;
  MaterialValue = materialValue;
  ApplyCullDistance();
  ClampToGraphicsMemory();
}

void DetailScatter::ApplyCullDistance() const {
  Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  // Reads the whole array and changes one entry, so the other layers keep their distances.
  std::array<float, 32> distances = camera->LayerCullDistances();
  distances[DetailLayer] = CullDistance;
  camera->SetLayerCullDistances(distances);
}

// Lowers the stored values, so it has to run after they are assigned. With 1000 megabytes a
// density of 0.8 becomes 0.3, while 0.2 stays; from 1101 to 2100 megabytes the limit is 0.4.
void DetailScatter::ClampToGraphicsMemory() {
  const int megabytes = SystemInfo::GraphicsMemorySize;
  if (megabytes <= 512) {
    CullDistance = Density = 0;
  } else if (megabytes <= 2100) {
    Density = std::min(megabytes <= 1100 ? 0.3f : 0.4f, Density);
  }
}

void DetailScatter::Validate() const {
  ValidateSettings();
  ValidatePrototypes();
}

void DetailScatter::ValidateSettings() const {
  // Throws, so only the first fault is reported and later checks can rely on the earlier ones.
  auto fail = [&](const std::string& fault) { throw ScatterValidationException(Name() + ": " + fault); };
  const ScatterSurfaceSettings& settings = SurfaceSettings;
  if (!settings.Surface) fail("the surface is missing");
  if (settings.SourceObjects.empty()) fail("there are no source objects");
  for (int i = 0; i < std::ssize(settings.SourceObjects); ++i) {
    if (!settings.SourceObjects[i]) fail(FormatText("source object {0} is missing", i));
  }
  if (settings.SampleDensity <= 0) fail(FormatText("the sample density {0} is not above 0", settings.SampleDensity));
  if (settings.ChunkSize <= 0) fail(FormatText("the chunk size {0} is not above 0", settings.ChunkSize));
}

void DetailScatter::ValidatePrototypes() const {
  if (Prototypes.empty()) throw ScatterValidationException(Name() + ": there are no prototypes");
  // Goes from the last to the first, so with several faulty prototypes the last one is named.
  for (auto each = Prototypes.rbegin(); each != Prototypes.rend(); ++each) ValidatePrototype(*each);
}

void DetailScatter::ValidatePrototype(const ScatterPrototype& prototype) const {
  std::string reason;
  if (prototype.Validate(reason)) return;
  throw ScatterValidationException(
      FormatText("{0}: the prototype {1} is not valid: {2}", Name(), prototype.ToString(), reason));
}

// Looks at the prototypes only, not at the surface settings; an empty list is not valid.
bool DetailScatter::IsValid() const {
  try {
    ValidatePrototypes();
    return true;
  } catch (const ScatterValidationException&) {
    return false;
  }
}

void DetailScatter::DestroyChildren() {
  Ref<Transform> place = GetTransform();
  // Runs backwards because each destroyed child leaves the list at once and would shift the ones
  // after it.
  for (int i = place->ChildCount() - 1; i >= 0; --i) DestroyImmediate(place->GetChild(i)->GetGameObject());
}

Matrix4x4 DetailScatter::InstanceMatrix(const ScatterPrototype& prototype, const Vector3& position) {
  // The prefab's own rotation applies first and the random turn after it.
  const Quaternion rotation = RandomYaw() * prototype.Prefab->GetTransform()->Rotation();
  // Scales of 0.5 and 1.5 with a random value of 0.25 give 0.75.
  const float scale = prototype.MinScale + (prototype.MaxScale - prototype.MinScale) * Random::Value();
  return Matrix4x4::TRS(position, rotation, Vector3::One * scale);
}

void DetailScatter::Build() {
  // Comes before the other steps, so a rebuild replaces the old detail instead of adding to it,
  // and a build without chunks leaves none.
  DestroyChildren();
  if (Chunks.empty()) return Debug::LogError(Name() + ": there are no chunks to build", this);
  DropInvalidPrototypes();
  PrototypePicker picker;
  // Destroys the mesh copies on every way out of the function, also after an error.
  ScopeExit dispose([&] { picker.Dispose(); });
  try {
    picker.Init(Prototypes);
    BuildChunks(picker, Chunks);
  } catch (const std::exception& error) {
    Debug::LogError(Name() + ": the detail could not be built: " + DescribeError(error), this);
    // Removes the chunks that were finished before the error, so no partial detail remains.
    DestroyChildren();
  }
}

void DetailScatter::DropInvalidPrototypes() {
  for (auto i = std::ssize(Prototypes) - 1; i >= 0; --i) {
    try {
      ValidatePrototype(Prototypes[i]);
    } catch (const ScatterValidationException& error) {
      Debug::LogError(error.Message(), this);
      // Removes the prototype from the component's own list, not just for this build. The backward
      // loop keeps the indexes still to come valid.
      Prototypes.erase(Prototypes.begin() + i);
    }
  }
}

void DetailScatter::BuildChunks(const PrototypePicker& picker, const std::vector<ScatterChunk>& chunks) {
  // The first prototype supplies the material and shadow settings for all chunks, so the others
  // should suit the same material.
  const Ref<MeshRenderer> model = Prototypes.front().Prefab->GetComponent<MeshRenderer>();
  const Ref<ScatterColorSet> colors = GetComponent<ScatterColorSet>();
  DecalMeshBuilder builder;
  MeshDataCache cache;
  std::map<int, Ref<Material>> materials;  // by lightmap index
  for (const ScatterChunk& chunk : chunks) {
    Ref<Material>& material = materials[chunk.LightmapIndex];
    // Chunks with the same lightmap share one material, created when the index first appears.
    if (!material) material = CreateChunkMaterial(model->SharedMaterial(), chunk.LightmapIndex);
    AppendInstances(builder, cache, picker, chunk.Items, colors);
    Ref<Mesh> mesh = New<Mesh>();
    builder.ToMesh(*mesh, false);

    Ref<GameObject> object = GameObject::Create("Detail chunk");
    object->Layer = DetailLayer;
    object->AddComponent<MeshFilter>()->SetSharedMesh(mesh);
    Ref<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
    renderer->SetSharedMaterial(material);
    renderer->ReceiveShadows = model->ReceiveShadows;
    renderer->ShadowCastingMode = model->ShadowCastingMode;
    renderer->LightProbeUsage = 0;
    object->GetTransform()->SetParent(GetTransform());
    // Moves the whole mesh, so the item positions inside it count from the chunk's position.
    object->GetTransform()->SetPosition(chunk.Position);
    object->IsStatic = true;
  }
}

Ref<Material> DetailScatter::CreateChunkMaterial(const Ref<Material>& source, int lightmapIndex) const {
  Ref<Material> material = New<Material>(source);
  material->SetFloat(MaterialValueId, MaterialValue);
  material->SetFloat(CullDistanceId, CullDistance);
  // A negative index means no lightmap and keeps what the copied material has.
  if (lightmapIndex >= 0) material->SetTexture(LightmapId, At(LightmapSettings::Lightmaps(), lightmapIndex).Color);
  return material;
}

/// Faces with the same direction are kept or removed together, so that thinned detail keeps its shape.
static int FaceGroup(const Vector3& normal) {
  // Cuts each part to tenths, so nearly equal normals meet in one group. Different directions can
  // meet too: (1, 0, 0) and (0, 1, 0) both give 10.
  return TruncToInt32(normal.X * 10) ^ TruncToInt32(normal.Y * 10) ^ TruncToInt32(normal.Z * 10);
}

void DetailScatter::AppendInstances(DecalMeshBuilder& builder, MeshDataCache& cache, const PrototypePicker& picker,
                                    const std::vector<ScatterItem>& items, const Ref<ScatterColorSet>& colors) const {
  builder.Clear();
  std::unordered_map<int, float> draws;  // random numbers by face group
  for (const ScatterItem& item : items) {
    const PrototypePicker::Choice choice = picker.PickRandom();
    const std::vector<int>& triangles = cache.Triangles(choice.Mesh);
    const std::vector<Vector3>&positions = cache.Vertices(choice.Mesh), &normals = cache.Normals(choice.Mesh);
    const std::vector<Vector2>& uvs = cache.Uvs(choice.Mesh);
    const Matrix4x4 matrix = InstanceMatrix(choice.Prototype, item.Position);
    // Vertex indexes start over with each item, so the mapping of the previous copy must not carry
    // over.
    builder.ClearRemap();
    const Color color =
        colors ? At(colors->Colors, Random::Range(0, static_cast<int>(colors->Colors.size()))) : Color::White;
    // New random numbers for each item make the copies lose different faces.
    draws.clear();

    auto add = [&](int index) {
      const DecalVertex vertex{matrix.MultiplyPoint3x4(positions[index]), matrix.MultiplyVector(normals[index])};
      return builder.AddVertexUv2Color(index, vertex, At(uvs, index), item.LightmapUv, color);
    };
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
      auto [draw, isNew] = draws.try_emplace(FaceGroup(At(normals, triangles[i])));
      if (isNew) draw->second = Random::Value();
      // One draw decides for the whole group: at a density of 0.3 a group that drew 0.25 stays and
      // one that drew 0.5 is left out. The normal of a triangle's first corner selects its group.
      if (draw->second > Density) continue;
      // Separate declarations fix the order in which the corners are added, which function
      // arguments would not.
      const int a = add(triangles[i]), b = add(triangles[i + 1]), c = add(triangles[i + 2]);
      builder.AddTriangle(a, b, c);
    }
  }
}

}  // namespace game
