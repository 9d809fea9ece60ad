#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/core/curves.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// To both parts of a MaterialBlinkEffect, when they have stopped blinking.
struct BlinkEndedEvent : EcsEvent {};

/// Lets two parts of a model blink. The pulses alternate between two curves, with equal pauses between them.
class MaterialBlinkEffect : public Behaviour {
 public:
  Color PresetColor;
  float TotalDuration = 1, PulseDuration = 1;  // seconds
  AnimationCurve CurveA, CurveB;
  Vector2 TextureScale = {5, 5};
  Ref<Texture> PresetTexture;
  FIELDS(Behaviour, PresetColor, TotalDuration, PulseDuration, CurveA, CurveB, TextureScale, PresetTexture)

  static inline const PropertyId ColorId = "_BlinkColor", TextureId = "_BlinkTexture", LevelId = "_BlinkLevel",
                                 AngleId = "_BlinkAngle";

  struct Part {
    std::shared_ptr<IEntity> Entity;
    Ref<platform::Renderer> Renderer;
    Ref<platform::Transform> Transform = {};  // its heading rotates the pattern
  };
  Part NodeA, NodeB;
  float Timer = 0, PauseDuration = 0;  // seconds
  int PulseCount = 0, PulsesLeft = 0, PausesLeft = 0;
  bool InPause = false, UseCurveA = false;

  void Init(Part nodeA, Part nodeB);
  void Begin(const Ref<Shader>& shader);
  void Update() override;
  void Finish();
  void ResetTimer();
  void RestartCounts();
  void SetLevelOnBoth(float value);
  static void SetLevel(const Part& part, float value);
  static void SetLevelWithYaw(const Part& part, float value);

 private:
  void ApplyPreset(const Part& part) const;
  static void SetShader(const Ref<Shader>& shader, const Part& part);
};

}  // namespace game
