/*
 * Holds the settings of each quality level and creates the game settings at start-up.
 * GraphicsSettingsBootstrap::Start detects the device, then loads the quality level, the
 * resolutions and the options, with values that suit the device as defaults. The presets are
 * reached through GraphicsPreset::Of, whose null result stands for a level without a preset. At
 * the end either ResolutionConfirm takes over or the resolution is applied at once.
 */
#include "menus/settings/graphics_presets.h"

#include <algorithm>

#include "framework/needs/config.h"
#include "menus/settings/resolution_confirm.h"
#include "platform/machine/quality.h"
#include "services/scene/scene_flag.h"

namespace game {
namespace {

// clang-format off
constexpr GraphicsPreset presets[] = {
    {{0, 0, 1, 0, 2, 0}, 1,
     {.DetailParamB = 15, .SimpleLighting = 1, .VSyncCount = 1}},
    {{0, 0, 1, 0, 2, 0}, 1,
     {.DetailParamB = 15, .VSyncCount = 1, .ParticleQuality = 1}},
    {{2, 1, 1, 70, 2, 0}, 0,
     {.DecorationLevel = 1, .DecorationObjects = true, .DecorationShadows = true,
      .DetailLevel = 1, .DetailParamB = 15,
      .VSyncCount = 1, .ShadowQuality = 1, .TextureQuality = 1, .ParticleQuality = 2}},
    {{2, 2, 1, 100, 2, 0}, 0,
     {.DecorationLevel = 2, .DecorationObjects = true, .DecorationShadows = true,
      .DetailLevel = 2, .DetailDistance = 80, .DetailParamA = 65, .DetailParamB = 15, .DetailParamC = 0.4f,
      .AnisotropicFiltering = 1, .EffectLimitLevel = 1,
      .VSyncCount = 1, .ShadowQuality = 2, .TextureQuality = 1, .ParticleQuality = 3}},
    {{2, 2, 1, 100, 2, 2}, 0,
     {.DecorationLevel = 3, .DecorationObjects = true, .DecorationShadows = true,
      .DetailLevel = 3, .DetailDistance = 100, .DetailParamA = 65, .DetailParamB = 15, .DetailParamC = 0.65f,
      .DetailShadows = true, .PostEffectsLevel = 1, .AnisotropicFiltering = 2, .EffectLimitLevel = 2,
      .VSyncCount = 1, .ShadowQuality = 3, .TextureQuality = 1, .ParticleQuality = 4}},
    {{2, 3, 1, 500, 2, 4}, 0,
     {.DecorationLevel = 4, .DecorationObjects = true, .DecorationShadows = true,
      .DetailLevel = 4, .DetailDistance = 200, .DetailParamA = 90, .DetailParamB = 15, .DetailParamC = 0.8f,
      .DetailShadows = true, .PostEffectsLevel = 1, .AnisotropicFiltering = 2, .EffectLimitLevel = 3,
      .VSyncCount = 1, .ShadowQuality = 4, .TextureQuality = 1, .ParticleQuality = 5}}};
// clang-format on

}  // namespace

// The position in the table is the quality level: 0 to 5 give a preset, -1 and 6 give null. The
// table is static, so the pointer stays valid.
const GraphicsPreset* GraphicsPreset::Of(int qualityLevel) {
  return qualityLevel >= 0 && qualityLevel < std::ssize(presets) ? &presets[qualityLevel] : nullptr;
}

void GraphicsPreset::Shadows::Apply() const {
  QualitySettings::Shadows = Mode;
  QualitySettings::ShadowResolution = Resolution;
  QualitySettings::ShadowProjection = Projection;
  QualitySettings::ShadowDistance = Distance;
  QualitySettings::ShadowNearPlaneOffset = NearPlaneOffset;
  QualitySettings::ShadowCascades = Cascades;
}

void GraphicsSettingsBootstrap::Build(GameObject& object) {
  object.AddComponent<SceneFlag>();
  object.AddComponent<GraphicsSettingsBootstrap>()->DeviceProfile = object.AddComponent<GraphicsDeviceProfile>();
}

// Detect must come first, because the quality level, the default resolution and the options are
// chosen by its result, and the instance must be set before GameSettings::Existing is used.
void GraphicsSettingsBootstrap::Start() {
  QualityLevel::ValidateEngineNames();
  DeviceProfile->Detect();
  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings& settings = GameSettings::Existing();
  settings.StartWindowed = StartWindowed;
  settings.LoadQualityLevel(DeviceProfile->DetectedLevel(), ReadConfiguredFlag());
  RefreshResolutions(settings);
  LoadOptions(settings);
  GameSettings::ApplyTargetFrameRate();
  if (GameSettings::NeedsResolutionConfirm()) {
    GetGameObject()->AddComponent<ResolutionConfirm>()->Start();
  } else {
    settings.ApplyResolution();
  }
}

void GraphicsSettingsBootstrap::OnApplicationQuit() {
  // The application may quit before Start has created the settings.
  if (*GameSettings::Instance) GameSettings::Existing().KeepWindowMode();
}

// Without a preset for the detected level, the levels fall back to Defaults, where VSyncCount is
// 1. GlobalShaderFloat uses 0.6 from Defaults either way, since the presets don't set it.
void GraphicsSettingsBootstrap::LoadOptions(GameSettings& settings) {
  const GraphicsPreset* preset = GraphicsPreset::Of(DeviceProfile->DetectedLevel().Value);
  settings.LoadGlobalShaderFloat(Defaults.GlobalShaderFloat);
  for (auto option : GraphicsPreset::Levels) settings.Load(option, (preset ? preset->Options : Defaults).*option);
}

bool GraphicsSettingsBootstrap::ReadConfiguredFlag() const {
  return ParseBool(ConfigProvider->GetConfig(ConfigPath)->GetString(ConfiguredFlagKey));
}

void GraphicsSettingsBootstrap::RefreshResolutions(GameSettings& settings) const {
  const std::vector<Resolution> offered = BuildResolutionList();
  settings.LoadResolution(offered, DeviceProfile->DefaultResolution(offered));
}

// Compares the size alone, so modes that differ in their other fields count as one entry, and
// BuildResolutionList keeps the first.
bool GraphicsSettingsBootstrap::ContainsSize(const std::vector<Resolution>& list, int width, int height) {
  return std::ranges::any_of(list,
                             [=](const Resolution& size) { return size.Width == width && size.Height == height; });
}

std::vector<Resolution> GraphicsSettingsBootstrap::BuildResolutionList() const {
  std::vector<Resolution> list;
  for (const Resolution& mode : Screen::Resolutions()) {
    if (mode.Width >= MinWidth && mode.Height >= MinHeight && !ContainsSize(list, mode.Width, mode.Height))
      list.push_back(mode);
  }
  // The system size and the size of the window's display may be absent from the modes, so both are
  // added if they are large enough.
  InsertResolutionSorted(list, Display::SystemWidth(), Display::SystemHeight());
  const DisplayInfo display = Screen::MainWindowDisplayInfo();
  InsertResolutionSorted(list, display.Width, display.Height);
  // Callers get at least one entry, 1024 x 696 with the initial limits.
  if (list.empty()) list.push_back({MinWidth, MinHeight, 0, 0});
  return list;
}

void GraphicsSettingsBootstrap::InsertResolutionSorted(std::vector<Resolution>& list, int width, int height) const {
  if (width < MinWidth || height < MinHeight || ContainsSize(list, width, height)) return;
  // Searches from the back for the last smaller size, by width and then by height; base() is the
  // place right after it, or the front if there is none. With 1280 x 720 and 1920 x 1080 in the
  // list, 1600 x 900 goes between them. This expects a list in ascending order.
  auto lastSmaller = std::find_if(list.rbegin(), list.rend(), [=](const Resolution& size) {
    return std::pair(size.Width, size.Height) < std::pair(width, height);
  });
  list.insert(lastSmaller.base(), {width, height, 0, 0});
}

}  // namespace game
