#pragma once

#include "platform/graphics/render_texture.h"
#include "render/postfx/post_fx_models.h"

namespace game {

/// A curve for colour grading. It can be empty, and a curve over hues can loop.
class GradingCurve {
 public:
  GradingCurve(AnimationCurve curve, float zeroValue, bool loop, Vector2 bounds)
      : Curve(std::move(curve)), Loop(loop), ZeroValue(zeroValue), Range(bounds.Magnitude()) {}
  static std::shared_ptr<GradingCurve> Identity();
  static std::shared_ptr<GradingCurve> Flat(bool loop);

  AnimationCurve Curve;
  bool Loop;
  float ZeroValue;  // value of a curve without keys
  float Range;
  std::optional<AnimationCurve> LoopingCurve;  // the curve with an additional key from the next cycle at each end

  void Cache();  // call it before a looping curve is evaluated
  float Evaluate(float t) const;
};

struct ToneMapSettings {
  enum : int { None, Filmic, Neutral };
  int ToneMapper = Neutral;
  float NeutralBlackIn = 0.02f, NeutralWhiteIn = 10;
  float NeutralBlackOut = 0, NeutralWhiteOut = 10;
  float NeutralWhiteLevel = 5.3f, NeutralWhiteClip = 10;
};

struct BasicGradingSettings {
  float PostExposure = 0;  // stops
  float Temperature = 0, Tint = 0;
  float HueShift = 0;  // degrees
  float Saturation = 1, Contrast = 1;
};

struct ChannelMixerSettings {
  Vector3 Red = {1, 0, 0}, Green = {0, 1, 0}, Blue = {0, 0, 1};
  int EditingChannel = 0;
};

/// The colour of a wheel is the direction of the change, its alpha the strength. All six wheels are always applied.
struct ColorWheelsSettings {
  int Mode = 1;
  Color Slope, Power, Offset;
  Color Lift, Gamma, Gain;
};

/// Copies share the same curves.
struct GradingCurvesSettings {
  using Shared = std::shared_ptr<GradingCurve>;
  Shared Master = GradingCurve::Identity(), Red = GradingCurve::Identity();
  Shared Green = GradingCurve::Identity(), Blue = GradingCurve::Identity();
  Shared HueVsHue = GradingCurve::Flat(true), HueVsSat = GradingCurve::Flat(true);
  Shared SatVsSat = GradingCurve::Flat(false), LumVsSat = GradingCurve::Flat(false);
  float EditingPosition = 0;
  int EditingCurve = 1;
};

struct GradingSettings {
  ToneMapSettings ToneMap;
  BasicGradingSettings Basic;
  ChannelMixerSettings ChannelMixer;
  ColorWheelsSettings ColorWheels;
  GradingCurvesSettings Curves;
};

/// The colour grading of a profile, with its baked lookup table.
class GradingFxModel : public PostFxModel {
 public:
  bool IsDirty = false;  // whether the settings have changed since the last bake
  Ref<RenderTexture> BakedLut;

  const GradingSettings& Settings() const { return settings; }
  void SetSettingsAndValidate(const GradingSettings& value);
  void Reset() override { SetSettingsAndValidate({}); }
  void Validate() override { IsDirty = true; }

  void StopSharing();  // gives a copied model its own curves and its own table

 private:
  GradingSettings settings;
};

}  // namespace game
