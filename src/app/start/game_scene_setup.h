#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"
#include "platform/ui/gui.h"

namespace game {

/// Adapts the game's settings to the computer before the game starts.
class GameSceneSetup : public Behaviour {
 public:
  static constexpr std::string_view QualityPathPrefix = "graphics/quality/", FontPath = "Fonts/Message";

  /// The style of the message box in the middle of the screen. Empty before the start.
  static inline PerRun<std::optional<GuiStyle>> MessageStyle;

  void OnEnable() override { ApplyTextureLimit(); }
  void Start() override;

  static void ApplyTextureLimit();  // if the graphics card has little memory
  static void CreateMessageStyle();
  static void PublishQualityPath();  // creates an entity that is configured by the quality level
  static Ref<Texture2D> MakeSolidTexture(const Color& color);
};

/// Limits how many sounds are mixed at the same time.
class AudioVoiceSettings : public Behaviour {
 public:
  int ProcessorThreshold = 2;  // with more processors, the limit depends on the quality level
  int DefaultRealVoices = 32;
  std::vector<int> RealVoicesByQuality;
  FIELDS(Behaviour, ProcessorThreshold, DefaultRealVoices, RealVoicesByQuality)

  void Start() override { OnStart(); }
  void OnStart();
  void OnFlagged(bool hasDeviceChanged);
  void Apply() const;
};

}  // namespace game
