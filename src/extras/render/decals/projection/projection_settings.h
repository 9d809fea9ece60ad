#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

class ProjectedMeshLists;

/// The part of a texture that a projection shows.
struct UvRegion {
  std::string Name = "Region";
  Vector2 Min, Max = Vector2::One;
  RECORD(Name, Min, Max)

  Vector2 Size() const { return Max - Min; }
};

/// A material with its texture regions, which several outputs can share.
class MaterialAtlas : public DataAsset {
 public:
  Ref<platform::Material> Material;
  Ref<Object> AuxReference;
  std::vector<UvRegion> UvRegions, Uv2Regions;
  FIELDS(DataAsset, Material, AuxReference, UvRegions, Uv2Regions)
};

// The source of each channel. `Wrapped` continues the picture down steep surfaces.
enum class UvSource : std::int32_t { Projected, MeshUv, MeshUv2, Wrapped };
NAMES(UvSource, Projected, MeshUv, MeshUv2, Wrapped)
enum class Uv2Source : std::int32_t { None, Projected, MeshUv, MeshUv2, Lightmapping, Wrapped };
NAMES(Uv2Source, None, Projected, MeshUv, MeshUv2, Lightmapping, Wrapped)
enum class NormalSource : std::int32_t { None, Mesh };
NAMES(NormalSource, None, Mesh)
enum class TangentSource : std::int32_t { None, Projected, Mesh };
NAMES(TangentSource, None, Projected, Mesh)
enum class ChannelPreset : std::int32_t { Diffuse, Bumped, Lightmapped, LightmappedBumped, BumpedSurface, Custom };
NAMES(ChannelPreset, Diffuse, Bumped, Lightmapped, LightmappedBumped, BumpedSurface, Custom)
enum class ProjectionMaterial : std::int32_t { Own, Atlas };
NAMES(ProjectionMaterial, Own, Atlas)

/// The vertex channels of projected meshes.
struct ProjectionChannels {
  UvSource UvMode = UvSource::Projected;
  Uv2Source Uv2Mode = Uv2Source::None;
  NormalSource NormalsMode = NormalSource::Mesh;
  TangentSource TangentMode = TangentSource::None;
  bool UseColors = false;
  RECORD(UvMode, Uv2Mode, NormalsMode, TangentMode, UseColors)

  bool GeneratesUv() const { return UvMode == UvSource::Projected || UvMode == UvSource::Wrapped; }
  bool GeneratesUv2() const { return Uv2Mode == Uv2Source::Projected || Uv2Mode == Uv2Source::Wrapped; }
  bool GeneratesTangents() const { return TangentMode == TangentSource::Projected; }
  bool CopiesUv() const { return UvMode == UvSource::MeshUv || UvMode == UvSource::MeshUv2; }
  bool CopiesUv2() const { return Uv2Mode == Uv2Source::MeshUv || Uv2Mode == Uv2Source::MeshUv2; }
  bool CopiesTangents() const { return TangentMode == TangentSource::Mesh; }
  bool HasNormals() const { return NormalsMode != NormalSource::None; }
  bool HasTangents() const { return TangentMode != TangentSource::None; }
};

/// Shows the mesh of a builder, whose vertices are in the local space of this object. Changes that are not allowed
/// throw InvalidOperationError.
class ProjectionOutputBase : public Behaviour {
 public:
  Color TintColor = Color::White;
  std::vector<UvRegion> UvRegions, Uv2Regions;
  std::string Label = "Projections";
  FIELDS(Behaviour, TintColor, UvRegions, Uv2Regions, Label, preset, channels, editOnlyFlag, editOnlyValue,
         chunksEditable, materialSource, atlas, material)

  const ProjectedMeshLists* Builder = nullptr;  // set while the builder has entries
  bool NeedsRebuild = false;

  // Channels cannot be changed while the output is in use. Single modes can be set only with the custom preset.
  bool IsInUse() const { return Builder != nullptr; }
  const ProjectionChannels& Channels() const { return channels; }
  ChannelPreset Preset() const { return preset; }
  void SetPreset(ChannelPreset value);
  void SetUvMode(UvSource value) { CustomChannels("uv").UvMode = value; }
  void SetUv2Mode(Uv2Source value) { CustomChannels("second uv").Uv2Mode = value; }
  void SetNormalsMode(NormalSource value) { CustomChannels("normals").NormalsMode = value; }
  void SetTangentMode(TangentSource value) { CustomChannels("tangents").TangentMode = value; }
  void SetUseColors(bool value) { FreeChannels("colours").UseColors = value; }

  bool EditOnlyFlag() const { return editOnlyFlag; }
  void SetEditOnlyFlag(bool value);
  int EditOnlyValue() const { return editOnlyValue; }
  void SetEditOnlyValue(int value);

  // Changes of the settings below are applied to the chunks immediately.
  bool ChunksEditable() const { return chunksEditable; }
  void SetChunksEditable(bool value);
  ProjectionMaterial MaterialSource() const { return materialSource; }
  void SetMaterialSource(ProjectionMaterial value);
  const Ref<MaterialAtlas>& Atlas() const { return atlas; }
  void SetAtlas(const Ref<MaterialAtlas>& value);
  const Ref<Material>& GetMaterial() const { return material; }
  void SetMaterial(const Ref<Material>& value);

  // Return the output's own regions or those of the atlas; null if the atlas is missing.
  const std::vector<UvRegion>* GetUvRegions() const { return Effective(UvRegions, &MaterialAtlas::UvRegions); }
  const std::vector<UvRegion>* GetUv2Regions() const { return Effective(Uv2Regions, &MaterialAtlas::Uv2Regions); }
  const Ref<Material>* EffectiveMaterial() const { return Effective(material, &MaterialAtlas::Material); }

  void ClearRebuildRequest() { NeedsRebuild = false; }
  virtual void RequestRebuild() { NeedsRebuild = true; }
  virtual void ApplyMaterial() = 0;
  virtual void ApplyHideFlags() = 0;

 private:
  ProjectionChannels& FreeChannels(const std::string& what);
  ProjectionChannels& CustomChannels(const std::string& what);
  template <class T>
  const T* Effective(const T& own, T MaterialAtlas::* shared) const {
    if (materialSource == ProjectionMaterial::Own) return &own;
    return materialSource == ProjectionMaterial::Atlas && atlas ? &(*atlas.*shared) : nullptr;
  }

  ChannelPreset preset = ChannelPreset::Diffuse;
  ProjectionChannels channels;
  bool editOnlyFlag = false;
  int editOnlyValue = 0;
  bool chunksEditable = false;
  ProjectionMaterial materialSource = ProjectionMaterial::Own;
  Ref<MaterialAtlas> atlas;
  Ref<Material> material;
};

}  // namespace game
