#pragma once

#include "platform/graphics/render_texture.h"
#include "render/postfx/post_fx_models.h"

namespace game {

/// A curve of the grading, which may be empty, and may run round the circle of hues.
class GradingCurve {
 public:
  GradingCurve(AnimationCurve curve, float zeroValue, bool loop, Vector2 bounds)
      : Curve(std::move(curve)), Loop(loop), ZeroValue(zeroValue), Range(bounds.Magnitude()) {}
  static std::shared_ptr<GradingCurve> Identity();
  static std::shared_ptr<GradingCurve> Flat(bool loop);

  AnimationCurve Curve;
  bool Loop;
  float ZeroValue;  // without keys
  float Range;
  std::optional<AnimationCurve> LoopingCurve;  // with a key of the neighbouring rounds at each end

  void Cache();  // before a looping one is evaluated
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

/// The colour of a wheel is its direction, its alpha the amount. Both sets always count.
struct ColorWheelsSettings {
  int Mode = 1;
  Color Slope, Power, Offset;
  Color Lift, Gamma, Gain;
};

/// Copies share their curves.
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

/// The grading of a profile, with the table that was baked from it.
class GradingFxModel : public PostFxModel {
 public:
  bool IsDirty = false;  // changed since the last bake
  Ref<RenderTexture> BakedLut;

  const GradingSettings& Settings() const { return settings; }
  void SetSettingsAndValidate(const GradingSettings& value);
  void Reset() override { SetSettingsAndValidate({}); }
  void Validate() override { IsDirty = true; }

  void StopSharing();  // of a copied model: it gets curves of its own, and will bake its own table

 private:
  GradingSettings settings;
};

}  // namespace game
