/*
 * Guards and applies the settings of an output. Channel setters go through FreeChannels or
 * CustomChannels, which throw before anything is changed, since a builder in use relies on fixed
 * channels. The material and chunk setters store their value first and then call the virtual Apply
 * methods, which read it back.
 */
#include "extras/render/decals/projection/projection_settings.h"

#include "platform/machine/application.h"

namespace game {

REGISTER(MaterialAtlas);

ProjectionChannels& ProjectionOutputBase::FreeChannels(const std::string& what) {
  if (IsInUse()) throw InvalidOperationError("the " + what + " cannot change while a builder uses the output");
  return channels;
}

ProjectionChannels& ProjectionOutputBase::CustomChannels(const std::string& what) {
  // Called for its check only, so a busy output is reported before a wrong preset.
  FreeChannels(what);
  if (preset != ChannelPreset::Custom)
    throw InvalidOperationError("the " + what + " can only change in the custom preset");
  return channels;
}

void ProjectionOutputBase::SetPreset(ChannelPreset value) {
  // Rows follow the order of ChannelPreset and hold the second uv and the tangents.
  // LightmappedBumped is 3 and gives Lightmapping with projected tangents.
  static constexpr std::pair<Uv2Source, TangentSource> presets[] = {{Uv2Source::None, TangentSource::None},
                                                                    {Uv2Source::None, TangentSource::Projected},
                                                                    {Uv2Source::Lightmapping, TangentSource::None},
                                                                    {Uv2Source::Lightmapping, TangentSource::Projected},
                                                                    {Uv2Source::MeshUv, TangentSource::Mesh}};
  FreeChannels("preset");
  preset = value;
  const auto index = static_cast<std::size_t>(value);
  // Custom is 5, past the five rows, so the channels stay as they were and become the starting
  // point for single changes.
  if (index >= std::size(presets)) return;
  // Colours are not part of a preset, so their setting is carried over.
  channels = {UvSource::Projected, presets[index].first, NormalSource::Mesh, presets[index].second, channels.UseColors};
}

static void RequireEditing() {
  if (Application::IsPlaying())
    throw InvalidOperationError("settings for the editor cannot change while the game runs");
}

void ProjectionOutputBase::SetEditOnlyFlag(bool value) {
  RequireEditing();
  editOnlyFlag = value;
}

void ProjectionOutputBase::SetEditOnlyValue(int value) {
  RequireEditing();
  editOnlyValue = value;
}

void ProjectionOutputBase::SetChunksEditable(bool value) {
  chunksEditable = value;
  ApplyHideFlags();
}

void ProjectionOutputBase::SetMaterialSource(ProjectionMaterial value) {
  materialSource = value;
  ApplyMaterial();
}

void ProjectionOutputBase::SetAtlas(const Ref<MaterialAtlas>& value) {
  atlas = value;
  // An atlas that is not the current source is only stored; SetMaterialSource applies it later.
  if (materialSource == ProjectionMaterial::Atlas) ApplyMaterial();
}

void ProjectionOutputBase::SetMaterial(const Ref<Material>& value) {
  material = value;
  if (materialSource == ProjectionMaterial::Own) ApplyMaterial();
}

}  // namespace game
