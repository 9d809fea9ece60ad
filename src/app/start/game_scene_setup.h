#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"
#include "platform/ui/gui.h"

namespace game {

/// Suits the engine to the machine before play.
class GameSceneSetup : public Behaviour {
 public:
  static constexpr std::string_view QualityPathPrefix = "graphics/quality/", FontPath = "Fonts/Message";

  /// Of the message box in the middle of the screen; none before the start.
  static inline PerRun<std::optional<GuiStyle>> MessageStyle;

  void OnEnable() override { ApplyTextureLimit(); }
  void Start() override;

  static void ApplyTextureLimit();  // for little graphics memory
  static void CreateMessageStyle();
  static void PublishQualityPath();  // as an entity whose configuration is that of the quality level
  static Ref<Texture2D> MakeSolidTexture(const Color& color);
};

/// Decides how many sounds are really mixed.
class AudioVoiceSettings : public Behaviour {
 public:
  int ProcessorThreshold = 2;  // with more processors the quality level decides
  int DefaultRealVoices = 32;
  std::vector<int> RealVoicesByQuality;
  FIELDS(Behaviour, ProcessorThreshold, DefaultRealVoices, RealVoicesByQuality)

  void Start() override { OnStart(); }
  void OnStart();
  void OnFlagged(bool hasDeviceChanged);
  void Apply() const;
};

}  // namespace game
