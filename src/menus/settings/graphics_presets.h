#pragma once

#include "menus/settings/graphics_device_profile.h"
#include "model/options/game_settings.h"

namespace game {

/// What a quality level means.
struct GraphicsPreset {
  struct Shadows {
    int Mode = 0, Resolution = 0, Projection = 1;
    float Distance = 0, NearPlaneOffset = 2;
    int Cascades = 0;
    RECORD(Mode, Resolution, Projection, Distance, NearPlaneOffset, Cascades)

    void Apply() const;  // to the engine
  };
  Shadows Shadow;
  int MasterTextureLimit = 0;
  GraphicsOptions Options;  // a level of an option is its index in the dropdown as well

  /// The options with such a level.
  static constexpr std::array Levels{&GraphicsOptions::DecorationLevel,      &GraphicsOptions::DetailLevel,
                                     &GraphicsOptions::PostEffectsLevel,     &GraphicsOptions::SimpleLighting,
                                     &GraphicsOptions::AnisotropicFiltering, &GraphicsOptions::ShadowQuality,
                                     &GraphicsOptions::ParticleQuality,      &GraphicsOptions::TextureQuality,
                                     &GraphicsOptions::EffectLimitLevel,     &GraphicsOptions::VSyncCount};

  static const GraphicsPreset* Of(int qualityLevel);  // none for an unknown one
  static int TextureLimitOf(int megabytes) { return megabytes <= 128 ? 3 : megabytes <= 512 ? 2 : 0; }
};

/// Makes the settings at start-up: what is stored, else what suits the graphics device.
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

  static void Build(GameObject& object);  // with the profile, and the flag that allows changes of the display

  std::vector<Resolution> BuildResolutionList() const;
  void InsertResolutionSorted(std::vector<Resolution>& list, int width, int height) const;
  static bool ContainsSize(const std::vector<Resolution>& list, int width, int height);
  void RefreshResolutions(GameSettings& settings) const;
  bool ReadConfiguredFlag() const;  // FormatError

  void Start() override;
  void OnApplicationQuit() override;

 private:
  void LoadOptions(GameSettings& settings);
};

}  // namespace game
