#pragma once

#include "menus/settings/graphics_device_profile.h"
#include "model/options/game_settings.h"

namespace game {

/// The settings of a quality level.
struct GraphicsPreset {
  struct Shadows {
    int Mode = 0, Resolution = 0, Projection = 1;
    float Distance = 0, NearPlaneOffset = 2;
    int Cascades = 0;
    RECORD(Mode, Resolution, Projection, Distance, NearPlaneOffset, Cascades)

    void Apply() const;  // sets the shadows of the engine
  };
  Shadows Shadow;
  int MasterTextureLimit = 0;
  GraphicsOptions Options;  // the level of an option is also its index in the dropdown

  /// The options that have levels.
  static constexpr std::array Levels{&GraphicsOptions::DecorationLevel,      &GraphicsOptions::DetailLevel,
                                     &GraphicsOptions::PostEffectsLevel,     &GraphicsOptions::SimpleLighting,
                                     &GraphicsOptions::AnisotropicFiltering, &GraphicsOptions::ShadowQuality,
                                     &GraphicsOptions::ParticleQuality,      &GraphicsOptions::TextureQuality,
                                     &GraphicsOptions::EffectLimitLevel,     &GraphicsOptions::VSyncCount};

  static const GraphicsPreset* Of(int qualityLevel);  // returns null for an unknown level
  static int TextureLimitOf(int megabytes) { return megabytes <= 128 ? 3 : megabytes <= 512 ? 2 : 0; }
};

/// Creates the settings at start-up: the stored values, or values that suit the graphics device.
class GraphicsSettingsBootstrap : public Behaviour {
 public:
  static constexpr std::string_view ConfiguredFlagKey = "offerHighestQuality";

  bool StartWindowed = false;
  int MinHeight = 696, MinWidth = 1024;
  std::string ConfigPath = "graphics/start";
  Ref<GraphicsDeviceProfile> DeviceProfile;
  FIELDS(Behaviour, StartWindowed, MinHeight, MinWidth, ConfigPath, DeviceProfile)
  GraphicsOptions Defaults{.GlobalShaderFloat = 0.6f, .VSyncCount = 1};

  static inline Injected<IConfigProvider> ConfigProvider;

  static void Build(GameObject& object);  // also adds the device profile, and the flag that allows display changes

  std::vector<Resolution> BuildResolutionList() const;
  void InsertResolutionSorted(std::vector<Resolution>& list, int width, int height) const;
  static bool ContainsSize(const std::vector<Resolution>& list, int width, int height);
  void RefreshResolutions(GameSettings& settings) const;
  bool ReadConfiguredFlag() const;  // throws FormatError if the value is not a boolean

  void Start() override;
  void OnApplicationQuit() override;

 private:
  void LoadOptions(GameSettings& settings);
};

}  // namespace game
