#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Bakes the colour grading into a table of 32 x 32 x 32 colours when it changes. The last pass only reads the table.
class GradingFx : public EffectWithModel<GradingFxModel, PostFxCompositeEffect> {
 public:
  void Prepare(Material& material) override;
  void OnDisable() override { FxGraphicsUtil::DestroyLater(curveTexture, OwnModel().BakedLut); }
  void DrawDebugView() const;

  static float StandardIlluminantY(float x);
  static Vector3 ChromaticityToLms(float x, float y);
  static Vector3 WhiteBalance(float temperature, float tint);

  static Color NormalizeColor(const Color& wheel);  // scales the channels so that their mean is 1
  static Vector3 ClampVector(const Vector3& vector, float min, float max);
  static Vector3 LiftParams(const Color& wheel);
  static Vector3 GammaParams(const Color& wheel);
  static Vector3 GainParams(const Color& wheel);
  static Vector3 SlopeParams(const Color& wheel);
  static Vector3 PowerParams(const Color& wheel);
  static Vector3 OffsetParams(const Color& wheel);
  static std::array<Vector3, 3> LinearWheelsParams(const ColorWheelsSettings& wheels);  // returns lift, gamma, gain
  static std::array<Vector3, 3> LogWheelsParams(const ColorWheelsSettings& wheels);     // returns slope, power, offset

 private:
  static bool IsLutValid(const Ref<RenderTexture>& texture);
  void BakeLut();
  Ref<Texture2D> BakeCurves();

  Ref<Texture2D> curveTexture;
};

}  // namespace game
