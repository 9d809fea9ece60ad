#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"

namespace game {

class DecalMeshBuilder;
class MeshDataCache;

struct ScatterValidationException : Error {
  using Error::Error;
};

/// A small prefab with one mesh that is strewn over a map.
struct ScatterPrototype {
  Ref<GameObject> Prefab;
  float MinScale = 1, MaxScale = 1;
  RECORD(Prefab, MinScale, MaxScale)

  bool Validate(std::string& reason) const;
  std::string ToString() const;
};

/// A place for one instance, in the space of its chunk.
struct ScatterItem {
  Vector3 Position;
  Vector2 LightmapUv;
  float Reserved = 0;
  RECORD(Position, LightmapUv, Reserved)
};

/// What becomes one mesh.
struct ScatterChunk {
  std::vector<ScatterItem> Items;
  Vector3 Position;
  int LightmapIndex = -1;  // below 0: none
  RECORD(Items, Position, LightmapIndex)
};

/// What the map's author made the chunks from.
struct ScatterSurfaceSettings {
  Ref<Object> Surface;
  std::vector<Ref<Object>> SourceObjects;
  float SampleDensity = 1;  // per square metre
  float ChunkSize = 20;     // metres
  RECORD(Surface, SourceObjects, SampleDensity, ChunkSize)

  float HalfSpacing() const { return 0.5f * std::sqrt(1 / SampleDensity); }
};

/// Beside a DetailScatter: each instance takes one of these as its vertex colour.
class ScatterColorSet : public Behaviour {
 public:
  std::vector<Color> Colors;
  FIELDS(Behaviour, Colors)
};

/// Chooses among the meshes of the prototypes and a copy of each, for the length of one build.
class PrototypePicker {
 public:
  struct Choice {
    Ref<platform::Mesh> Mesh;
    const ScatterPrototype& Prototype;
  };

  std::vector<Ref<Mesh>> Meshes;  // the copies, then the originals
  std::vector<ScatterPrototype> Prototypes;

  void Init(const std::vector<ScatterPrototype>& prototypes);
  Choice Get(int index) const;
  Choice PickRandom() const { return Get(Random::Range(0, static_cast<int>(Meshes.size()))); }
  void Dispose();
  static Ref<Mesh> CopyMesh(const Ref<Mesh>& mesh);
};

/// Grass and pebbles of a map: builds one static mesh from the instances of each chunk.
class DetailScatter : public Behaviour {
 public:
  ScatterSurfaceSettings SurfaceSettings;
  std::vector<ScatterPrototype> Prototypes;
  std::vector<ScatterChunk> Chunks;
  float CullDistance = 200, SecondDistance = 100;  // metres
  float MaterialValue = 15;
  float Density = 1;  // the chance of a group of faces to be kept
  FIELDS(Behaviour, SurfaceSettings, Prototypes, Chunks, CullDistance, SecondDistance, MaterialValue, Density)

  static inline const PropertyId MaterialValueId = "_DetailValue", CullDistanceId = "_CullDistance",
                                 LightmapId = "_Lightmap";

  void Awake() override { ClampToGraphicsMemory(); }
  void Start() override { ApplyCullDistance(); }

  void ApplySettings(float cullDistance, float secondDistance, float materialValue, float density);
  void ApplyCullDistance() const;
  void ClampToGraphicsMemory();
  void Build();  // failures are logged

  // They throw ScatterValidationException.
  void Validate() const;
  void ValidateSettings() const;
  void ValidatePrototypes() const;
  void ValidatePrototype(const ScatterPrototype& prototype) const;

  bool IsValid() const;
  bool CanBuild() const { return !Chunks.empty() && IsValid(); }
  bool HasChildren() const { return GetTransform()->ChildCount() > 0; }
  void DestroyChildren();
  void ClearChunks() { Chunks.clear(); }

  static Quaternion RandomYaw() { return Quaternion::AngleAxis(Random::Value() * 360, Vector3::Up); }
  static Matrix4x4 InstanceMatrix(const ScatterPrototype& prototype, const Vector3& position);

 private:
  void DropInvalidPrototypes();
  void BuildChunks(const PrototypePicker& picker, const std::vector<ScatterChunk>& chunks);
  Ref<Material> CreateChunkMaterial(const Ref<Material>& source, int lightmapIndex) const;
  void AppendInstances(DecalMeshBuilder& builder, MeshDataCache& cache, const PrototypePicker& picker,
                       const std::vector<ScatterItem>& items, const Ref<ScatterColorSet>& colors) const;
};

}  // namespace game
