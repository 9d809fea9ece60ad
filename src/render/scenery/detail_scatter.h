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

/// A small prefab with one mesh, of which a map has many instances.
struct ScatterPrototype {
  Ref<GameObject> Prefab;
  float MinScale = 1, MaxScale = 1;
  RECORD(Prefab, MinScale, MaxScale)

  bool Validate(std::string& reason) const;
  std::string ToString() const;
};

/// One instance, in the space of its chunk.
struct ScatterItem {
  Vector3 Position;
  Vector2 LightmapUv;
  float Reserved = 0;
  RECORD(Position, LightmapUv, Reserved)
};

/// Instances that are combined into one mesh.
struct ScatterChunk {
  std::vector<ScatterItem> Items;
  Vector3 Position;
  int LightmapIndex = -1;  // -1 if there is none
  RECORD(Items, Position, LightmapIndex)
};

/// The settings from which the map's author generated the chunks.
struct ScatterSurfaceSettings {
  Ref<Object> Surface;
  std::vector<Ref<Object>> SourceObjects;
  float SampleDensity = 1;  // per square metre
  float ChunkSize = 20;     // metres
  RECORD(Surface, SourceObjects, SampleDensity, ChunkSize)

  float HalfSpacing() const { return 0.5f * std::sqrt(1 / SampleDensity); }
};

/// Next to a DetailScatter: each instance gets one of these colours as its vertex colour.
class ScatterColorSet : public Behaviour {
 public:
  std::vector<Color> Colors;
  FIELDS(Behaviour, Colors)
};

/// Chooses among the meshes of the prototypes and their copies during one build.
class PrototypePicker {
 public:
  struct Choice {
    Ref<platform::Mesh> Mesh;
    const ScatterPrototype& Prototype;
  };

  std::vector<Ref<Mesh>> Meshes;  // a copy of each prototype's mesh, then the original meshes
  std::vector<ScatterPrototype> Prototypes;

  void Init(const std::vector<ScatterPrototype>& prototypes);
  Choice Get(int index) const;
  Choice PickRandom() const { return Get(Random::Range(0, static_cast<int>(Meshes.size()))); }
  void Dispose();
  static Ref<Mesh> CopyMesh(const Ref<Mesh>& mesh);
};

/// Grass and pebbles of a map. Builds one static mesh from the instances of each chunk.
class DetailScatter : public Behaviour {
 public:
  ScatterSurfaceSettings SurfaceSettings;
  std::vector<ScatterPrototype> Prototypes;
  std::vector<ScatterChunk> Chunks;
  float CullDistance = 200, SecondDistance = 100;  // metres
  float MaterialValue = 15;
  float Density = 1;  // probability that a group of faces is kept
  FIELDS(Behaviour, SurfaceSettings, Prototypes, Chunks, CullDistance, SecondDistance, MaterialValue, Density)

  static inline const PropertyId MaterialValueId = "_DetailValue", CullDistanceId = "_CullDistance",
                                 LightmapId = "_Lightmap";

  void Awake() override { ClampToGraphicsMemory(); }
  void Start() override { ApplyCullDistance(); }

  void ApplySettings(float cullDistance, float secondDistance, float materialValue, float density);
  void ApplyCullDistance() const;
  void ClampToGraphicsMemory();
  void Build();  // logs exceptions

  // Throw ScatterValidationException.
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
