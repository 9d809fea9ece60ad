/*
 * Holds the settings of camera effects as plain records with default values, wrapped in models
 * that add a switch. PlainFxModel joins a record to PostFxModel, so a profile can switch, reset or
 * validate an effect without knowing its settings. The models do no rendering; the effects read
 * them while they run. Settings is public and can be written without a check, since Validate does
 * nothing unless a model overrides it.
 */
#pragma once

#include "framework/framework.h"
#include "platform/graphics/texture.h"

namespace game {

/// The settings of one effect of a camera, and whether it is on.
class PostFxModel {
 public:
  virtual ~PostFxModel() = default;
  bool Enabled() const { return isEnabled; }
  void SetEnabled(bool value) {
    isEnabled = value;
    // Runs on each call with true, even if the model was already on, and after the switch is set.
    // Switching off checks nothing.
    if (value) Validate();
  }
  virtual void Reset() = 0;  // resets the settings, but not the switch
  virtual void Validate() {}

 private:
  // Models start switched off, so a new profile shows no effect until one is switched on.
  bool isEnabled = false;
};

/// A model that consists only of its settings.
template <class Record>
struct PlainFxModel : PostFxModel {
  Record Settings;
  // Returns each field to its initialiser, for example EdgePreset to 2, and empties texture
  // references.
  void Reset() override { Settings = {}; }
};

// Mode selects a single view; the other fields adjust how views are drawn.
struct DebugViewFxSettings {
  enum : int {
    None,
    Depth,
    Normals,
    MotionVectors,
    Occlusion,
    Exposure,
    FocusPlane,
    LogGrading,
    GradingLut,
    CustomLut
  };
  int Mode = None;
  float DepthScale = 1;
  float SourceOpacity = 1;
  float MotionTintOpacity = 0, MotionTintAmplitude = 16;
  float ArrowOpacity = 1;
  int ArrowResolution = 24;  // rows
  float ArrowAmplitude = 64;
};
struct DebugViewFxModel : PlainFxModel<DebugViewFxSettings> {
  bool IsModeActive(int mode) const { return Settings.Mode == mode; }
  // True for Depth, Normals, MotionVectors, Occlusion and FocusPlane. The test works by exclusion,
  // so a newly added mode counts as full-screen until it is listed here. The driver stops the
  // jitter while this is true.
  bool IsFullScreenDebugView() const {
    using View = DebugViewFxSettings;
    return !IsModeActive(View::None) && !IsModeActive(View::Exposure) && !IsModeActive(View::LogGrading) &&
           !IsModeActive(View::GradingLut) && !IsModeActive(View::CustomLut);
  }
};

struct FogSettings {
  bool ExcludeSkybox = true;
};
struct FogFxModel : PlainFxModel<FogSettings> {};

struct AntiAliasFxSettings {
  enum : int { Edge, Temporal };
  // Temporal anti-aliasing runs only if this is Temporal, and also needs support from the device.
  int Method = Edge;
  // Selects a row in both preset tables of the edge pass, which have five rows each.
  int EdgePreset = 2;  // 0 to 4
  // Multiplies offsets from 0 up to but not including 1, so with the default the picture shifts by
  // less than 0.75 pixels.
  float JitterSpread = 0.75f;
  float Sharpness = 0.3f;
  float StillBlend = 0.95f, MovingBlend = 0.85f;  // weights of earlier frames
};
struct AntiAliasFxModel : PlainFxModel<AntiAliasFxSettings> {};

struct OcclusionFxSettings {
  float Strength = 1;
  float Radius = 0.3f;
  int SampleCount = 10;
  bool HalfResolution = true;
  bool IgnoreGBuffer = false;
  bool AmbientOnly = false;
  bool UseDepthTexture = false;  // false uses the texture with depth and normals
};
struct OcclusionFxModel : PlainFxModel<OcclusionFxSettings> {};

struct ReflectionFxSettings {
  int BlendMode = 0;  // 1 adds the reflection
  int Quality = 2;    // 0 calculates at full size, others at half
  float MaxDistance = 100;
  int MaxSteps = 256;
  int StepSize = 3;  // pixels
  float RayWidth = 0.5f;
  float BlurAmount = 1;
  bool ReflectBackfaces = false;
  float Multiplier = 1;
  float FadeDistance = 100;
  float AngleFade = 1, AngleFadePower = 1;
  float ScreenEdgeFade = 0.03f;
};
struct ReflectionFxModel : PlainFxModel<ReflectionFxSettings> {};

struct FocusBlurSettings {
  float FocusDistance = 10;  // metres
  // Focal length divided by this gives the width of the opening: 50 / 5.6 is about 8.9 mm. A
  // smaller number therefore means a stronger blur.
  float Aperture = 5.6f;     // f-number
  float FocalLength = 50;    // millimetres
  bool UseCameraFov = false;
  int KernelSize = 1;  // 0 to 3
};
struct FocusBlurFxModel : PlainFxModel<FocusBlurSettings> {};

struct MotionBlurFxSettings {
  // A full turn is one frame, so 270 degrees stands for an exposure of 270 / 360 = 0.75 of the
  // frame time.
  float ShutterAngle = 270;  // degrees
  int SampleCount = 10;
  float FrameBlending = 0;  // 0 to 1
};
struct MotionBlurFxModel : PlainFxModel<MotionBlurFxSettings> {};

struct ExposureSettings {
  float LowPercent = 45, HighPercent = 95;
  float MinLuminance = -5, MaxLuminance = 1;  // stops
  float KeyValue = 0.25f;
  bool DynamicKeyValue = true;
  int AdaptationType = 0;  // 0 progressive, 1 fixed
  float SpeedUp = 2, SpeedDown = 1;
  int LogMin = -8, LogMax = 4;  // limits of the histogram, in stops
};
struct ExposureFxModel : PlainFxModel<ExposureSettings> {};

struct GlowFxSettings {
  float Intensity = 0.5f;
  float Threshold = 1.1f;  // in gamma space
  float SoftKnee = 0.5f;   // share of the threshold
  float Radius = 4;
  bool AntiFlicker = false;
  Ref<Texture> DirtTexture;
  float DirtIntensity = 3;

  // Threshold stays in gamma space, so it is converted on each read. The setter converts back, and
  // a value set through it is returned the same apart from rounding.
  float ThresholdLinear() const { return Mathf::GammaToLinear(Threshold); }
  void SetThresholdLinear(float value) { Threshold = Mathf::LinearToGamma(value); }
};
struct GlowFxModel : PlainFxModel<GlowFxSettings> {};

struct CustomLutFxSettings {
  // For example, a strip 32 pixels high is 32 * 32 = 1024 pixels wide.
  Ref<Texture> LookupTexture;  // a strip whose width is the square of its height
  float Contribution = 1;
};
struct CustomLutFxModel : PlainFxModel<CustomLutFxSettings> {};

struct FringeFxSettings {
  Ref<Texture> SpectrumTexture;
  float Intensity = 0.1f;
};
struct FringeFxModel : PlainFxModel<FringeFxSettings> {};

struct GrainSettings {
  bool Colored = true;
  float Intensity = 0.5f;
  float Size = 1;
  float LuminanceContribution = 0.8f;
};
struct GrainFxModel : PlainFxModel<GrainSettings> {};

struct VignetteFxSettings {
  enum : int { Procedural, Masked };
  int Mode = Procedural;
  // The type is qualified because the member has the same name and would hide it.
  platform::Color Color = platform::Color::Black;
  Vector2 Center = {0.5f, 0.5f};
  float Intensity = 0.45f, Smoothness = 0.2f, Roundness = 1;
  Ref<Texture> Mask;
  float Opacity = 1;
  bool Rounded = false;
};
struct VignetteFxModel : PlainFxModel<VignetteFxSettings> {};

// Empty, so that dithering fits PlainFxModel although it has nothing but its switch.
struct DitherSettings {};
struct DitherFxModel : PlainFxModel<DitherSettings> {};

}  // namespace game
