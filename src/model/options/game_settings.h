#pragma once

#include "model/options/quality_level.h"
#include "platform/machine/screen.h"

namespace game {

/// Keys of the preferences. They must not change between versions.
struct SettingsKeys {
  static constexpr std::string_view SettingsVersionKey = "graphics.version";
  static constexpr std::string_view QualityLevelKey = "graphics.qualityLevel";
  static constexpr std::string_view QualityLevelMarkerKey = "graphics.qualityLevelMarker";
  static constexpr std::string_view DecorationLevelKey = "graphics.decorationLevel";
  static constexpr std::string_view DecorationExtraKey = "graphics.decorationExtraOff";
  static constexpr std::string_view DecorationObjectsKey = "graphics.decorationObjectsOff";
  static constexpr std::string_view DecorationShadowsKey = "graphics.decorationShadowsOff";
  static constexpr std::string_view DetailLevelKey = "graphics.detailLevel";
  static constexpr std::string_view DetailDistanceKey = "graphics.detailDistance";
  static constexpr std::string_view DetailParamAKey = "graphics.detailParamA";
  static constexpr std::string_view DetailParamBKey = "graphics.detailParamB";
  static constexpr std::string_view DetailParamCKey = "graphics.detailParamC";
  static constexpr std::string_view DetailShadowsKey = "graphics.detailShadowsOff";
  static constexpr std::string_view GlobalShaderFloatKey = "graphics.saturation";
  static constexpr std::string_view SimpleLightingKey = "graphics.simpleLighting";
  static constexpr std::string_view PostEffectsLevelKey = "graphics.postEffectsLevel";
  static constexpr std::string_view AnisotropicFilteringKey = "graphics.anisotropicFiltering";
  static constexpr std::string_view EffectLimitLevelKey = "graphics.effectLimitLevel";
  static constexpr std::string_view VSyncCountKey = "graphics.vSyncCount";
  static constexpr std::string_view ShadowQualityKey = "graphics.shadowQuality";
  static constexpr std::string_view TextureQualityKey = "graphics.textureQuality";
  static constexpr std::string_view ParticleQualityKey = "graphics.particleQuality";
  static constexpr std::string_view ResolutionWidthKey = "display.width";
  static constexpr std::string_view ResolutionHeightKey = "display.height";
  // Size to which the player has resized the window.
  static constexpr std::string_view WindowWidthKey = "display.windowWidth";
  static constexpr std::string_view WindowHeightKey = "display.windowHeight";
  static constexpr std::string_view MaximizedKey = "display.maximized";
  static constexpr std::string_view ResolutionConfirmedKey = "display.confirmed";
  static constexpr std::string_view PendingWindowedKey = "display.pendingWindowed";
  static constexpr std::string_view TargetFrameRateKey = "display.targetFrameRate";
};

/// Options with a default value for each quality level.
struct GraphicsOptions {
  int DecorationLevel = 0;
  bool DecorationExtra = false, DecorationObjects = false, DecorationShadows = false;
  int DetailLevel = 0;
  float DetailDistance = 0;  // values up to 0.1 show no details
  float DetailParamA = 0, DetailParamB = 0, DetailParamC = 0;
  bool DetailShadows = false;
  float GlobalShaderFloat = 0;
  int SimpleLighting = 0;  // 1 disables lights per pixel
  int PostEffectsLevel = 0;
  int AnisotropicFiltering = 0;
  int EffectLimitLevel = 0;
  int VSyncCount = 0;
  int ShadowQuality = 0;
  int TextureQuality = 0;
  int ParticleQuality = 0;
};

/// The player's choices for graphics and display. All code can read the fields. `Set` changes and stores an option:
/// `settings.Set(&GameSettings::ShadowQuality, 2);`
class GameSettings : public GraphicsOptions {
 public:
  static constexpr std::string_view GlobalShaderFloatProperty = "_GlobalSaturation";
  static constexpr int NoFrameRateLimit = -1;

  static inline PerRun<std::shared_ptr<GameSettings>> Instance;  // null until the settings are read during start-up
  static GameSettings& Existing();                               // throws NullReferenceError while `Instance` is null

  int Version = 333;
  int QualityLevelIndex = 0;
  QualityLevel DetectedQuality;
  bool ConfiguredFlag = false;  // whether the highest level is available
  GraphicsOptions Preset;       // values of the recommended quality level
  bool CustomGraphics = false;  // uses the player's own choices, not those of the quality level
  bool CustomEffect1 = false, CustomEffect2 = false, CustomEffect3 = false, CustomEffect4 = false,
       CustomEffect5 = false;
  platform::Resolution Resolution{0, 0, 0, 0}, DefaultResolution{0, 0, 0, 0};
  std::vector<platform::Resolution> AvailableResolutions;
  bool StartWindowed = false, Windowed = false;

  void Set(int GraphicsOptions::* option, int value);
  void Set(float GraphicsOptions::* option, float value);
  void Set(bool GraphicsOptions::* option, bool value);
  template <class T>
  void SetWithPreset(T GraphicsOptions::* option, T value, T preset) {
    Preset.*option = preset;
    Set(option, value);
  }
  // Reads the stored value or the default. Stores it in the preset as well.
  void Load(int GraphicsOptions::* option, int fallback);
  void LoadGlobalShaderFloat(float fallback);
  void EnableDecorationExtra() { Set(&GameSettings::DecorationExtra, true); }
  void EnableDecorationExtraWithPreset(bool preset) { SetWithPreset(&GameSettings::DecorationExtra, true, preset); }
  void SetGlobalShaderFloat(float value);  // also passes it to the shaders
  void SetGlobalShaderFloatWithPreset(float value, float preset);

  void SetQualityLevelIndex(int level);  // only stores the level; GraphicsQualitySystem applies it
  void LoadQualityLevel(const QualityLevel& detected, bool configuredFlag);
  static void CheckVersion(int version);  // resets most options if the version has changed

  void LoadResolution(std::vector<platform::Resolution> available, const platform::Resolution& fallback);
  void SetResolution(const platform::Resolution& value);
  int IndexOfResolution(int width, int height) const;  // index in the available resolutions, or -1
  const platform::Resolution& NearestResolution(int width, int height) const;
  void ApplyResolution() const;
  static void SetResolutionAndMode(int width, int height, bool windowed);  // does not change the fields
  static void SetFullScreen(bool windowed) { Screen::SetFullScreen(!windowed); }
  void StorePendingWindowed() const;
  void KeepWindowMode();  // stores the mode for the next start, because the engine does not
  static bool NeedsResolutionConfirm();

  static int TargetFrameRate();
  static void SetTargetFrameRate(int value);
  static void ApplyTargetFrameRate();
  static bool IsVSyncOff();

 private:
  bool LoadWindowed(bool isResolutionStored) const;
};

}  // namespace game
