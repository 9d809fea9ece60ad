/*
 * Fits graphics and sound to the computer. At its start, the setup creates the message style,
 * publishes the quality level as the path of a new entity, and limits the texture size by the
 * graphics memory; the limit is applied again at each enabling. The audio component sets the
 * number of real voices at its start and again when the audio device changes.
 */
#include "app/start/game_scene_setup.h"

#include "framework/engine/engine.h"
#include "framework/entities/template_registry.h"
#include "framework/install.h"
#include "framework/template.h"
#include "menus/settings/graphics_presets.h"
#include "model/options/game_settings.h"
#include "platform/audio/audio_settings.h"
#include "platform/machine/quality.h"
#include "platform/machine/system_info.h"

namespace game {
namespace {

struct QualityLevelTemplate : IEntityTemplate {
  TemplateId Id{0x7E02};
};

void RegisterQualityLevelTemplate(IEngineService& engine) { engine.Templates().Register<QualityLevelTemplate>(); }

}  // namespace

// The list must run before `PublishQualityPath` creates an entity from this template.
INSTALL("GameSceneSetup.RegisterTemplates", 500, RegisterQualityLevelTemplate);

void GameSceneSetup::Start() {
  CreateMessageStyle();
  PublishQualityPath();
  ApplyTextureLimit();
}

void GameSceneSetup::ApplyTextureLimit() {
  const int limit = GraphicsPreset::TextureLimitOf(SystemInfo::GraphicsMemorySize);
  // Without a positive limit, the current setting stays as it is.
  if (limit > 0) QualitySettings::MasterTextureLimit = limit;
}

void GameSceneSetup::CreateMessageStyle() {
  MessageStyle = GuiStyle{.TextColor = {255, 255, 255, 0.7f},
                          .Background = MakeSolidTexture({0, 0, 0, 0.4f}),
                          .Alignment = TextAnchor::UpperLeft,
                          .Font = Resources::Load<Font>(std::string(FontPath)),
                          .FontSize = 30,
                          .Padding = {.Left = 20, .Right = 5, .Top = 5, .Bottom = 5}};
}

void GameSceneSetup::PublishQualityPath() {
  const std::vector<std::string> names = QualitySettings::Names();
  // A level named "Very High" becomes "veryhigh", which gives the path
  // "graphics/quality/veryhigh".
  const std::string name = ToLower(ReplaceAll(At(names, QualitySettings::GetQualityLevel()), " ", ""));
  Injected<IEngineService>()->GetEngine().CreateEntityWithTemplateType<QualityLevelTemplate>(
      std::string(QualityPathPrefix) + name);
}

Ref<Texture2D> GameSceneSetup::MakeSolidTexture(const Color& color) {
  // One pixel is enough, because the background has a single colour.
  Ref<Texture2D> texture = New<Texture2D>(1, 1);
  texture->SetPixel(0, 0, color);
  texture->Apply();
  return texture;
}

void AudioVoiceSettings::OnStart() {
  AudioSettings::Changed().AddListener(this, &AudioVoiceSettings::OnFlagged);
  Apply();
}

void AudioVoiceSettings::OnFlagged(bool hasDeviceChanged) {
  if (hasDeviceChanged) Apply();
}

void AudioVoiceSettings::Apply() const {
  // Starts from the current configuration, so that the reset changes nothing but the number of
  // voices.
  AudioConfiguration configuration = AudioSettings::GetConfiguration();
  // With the default threshold of 2, a computer with 2 processors gets 32 voices. With 4
  // processors, the entry of the quality level counts, so the list needs one for each level.
  configuration.NumRealVoices = *SystemInfo::ProcessorCount > ProcessorThreshold
                                    ? At(RealVoicesByQuality, GameSettings::Existing().QualityLevelIndex)
                                    : DefaultRealVoices;
  AudioSettings::Reset(configuration);
}

}  // namespace game
