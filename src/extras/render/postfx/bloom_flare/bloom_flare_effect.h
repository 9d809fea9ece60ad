#pragma once

#include "extras/render/postfx/bloom_flare/flare_stages.h"
#include "extras/render/postfx/bloom_flare/star_glare.h"
#include "platform/graphics/camera_listener.h"

namespace game {

/// Bloom in up to six sizes, with streaks, glare, coloured flares, a dirty lens and a starburst.
class BloomFlareEffect : public Behaviour, public ImageEffect {
 public:
  static constexpr int MostLevels = 6;
  /// What is shown: the result, or an intermediate picture for debugging.
  enum View : int { Result, Bloom, Prefiltered, Rethresholded, Remembered, Streaked, Ramped, Glared, Lens, Starburst };
  template <class T>
  using ByLevel = std::array<T, MostLevels>;

  Ref<Texture> PrefilterMask;
  Ref<RenderTexture> ExternalTarget;  // if set, gets only the bloom, and the picture stays unchanged
  bool Verbose = true;
  int MaxLevels = MostLevels;
  int DebugView = Result;
  bool Hdr = false;
  Vector4 RangeVector = {500, 1};  // x: brightness that white has in textures without HDR
  float Threshold = 0.53f;
  Vector4 ThresholdVector = {0.8f, 1, 1, 1};  // y: the threshold that is used
  bool History = false;                       // blends the largest level with its last frame
  float HistoryCurveTime = 0.05f;
  int Levels = MostLevels;
  AnimationCurve HistoryCurve;
  bool SecondThresholdOn = false;  // applied before the flares
  float SecondThreshold = 0.05f;
  BloomGradientRamp GradientRamp;
  bool LensOn = true;
  float LensIntensity = 2;
  Ref<Texture> LensTexture;
  bool StarburstOn = true;
  Ref<Texture> StarburstTexture;
  float StarburstIntensity = 2;
  BloomStarGlare StarGlare;
  BloomLineStreaks LineStreaks;
  ByLevel<float> LevelWeights = {0.1f, 0.12f, 0.15f, 0.18f, 0.2f, 0.25f};  // starting with the smallest level
  ByLevel<float> LevelSpreads = {1, 1, 1.25f, 1.5f, 1.75f, 2};             // starting with the largest level
  ByLevel<int> LevelIterations = {1, 1, 1, 1, 1, 1};                       // starting with the largest level
  // Shares in the lens texture, starting with the smallest level.
  ByLevel<float> LevelParametersA = {0.6f, 0.5f, 0.4f, 0.3f, 0.2f, 0.1f};
  // Shares in the starburst, starting with the smallest level.
  ByLevel<float> LevelParametersB = {0.3f, 0.3f, 0.2f, 0.2f, 0.1f, 0.1f};
  int ChosenLevel = 0;  // level that the flares are made from
  bool SkipUpSampling = false;
  int DownScaleMode = 0;  // 1 starts at half the size, 2 at a quarter
  FIELDS(Behaviour, PrefilterMask, ExternalTarget, Verbose, MaxLevels, DebugView, Hdr, RangeVector, Threshold,
         ThresholdVector, History, HistoryCurveTime, Levels, HistoryCurve, SecondThresholdOn, SecondThreshold,
         GradientRamp, LensOn, LensIntensity, LensTexture, StarburstOn, StarburstTexture, StarburstIntensity, StarGlare,
         LineStreaks, LevelWeights, LevelSpreads, LevelIterations, LevelParametersA, LevelParametersB, ChosenLevel,
         SkipUpSampling, DownScaleMode)

  // Change settings safely while the effect runs.
  void SetHdr(bool value);
  void SetPrecision(int value) { SetHdr(value == 1); }
  void SetHistory(bool value);
  void SetLevels(int value) { Levels = Mathf::Clamp(value, 1, MaxLevels); }
  void SetChosenLevel(int value) { ChosenLevel = Mathf::Clamp(value, 0, Levels - 1); }
  void SetRange(float value) { RangeVector.X = std::max(value, 0.0f); }
  void SetIntensity(float value) { ThresholdVector.X = std::max(value, 0.0f); }
  void SetScale(float value) { ThresholdVector.W = std::max(value, 0.0f); }
  void SetThreshold(float value) { Threshold = std::max(value, 0.0f); }
  void SetSecondThreshold(float value) { SecondThreshold = std::max(value, 0.0f); }
  void SetLensIntensity(float value) { LensIntensity = std::max(value, 0.0f); }
  void SetStarburstIntensity(float value) { StarburstIntensity = std::max(value, 0.0f); }

  void Awake() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void OnDestroy() override;

 private:
  using Picture = Ref<RenderTexture>;
  /// The intermediate pictures of one frame.
  struct Work {
    std::vector<Picture> Down;  // the levels, from the largest to the smallest
    std::vector<FxSize> InputSizes;
    Picture Bloom, Ramp, Glare;
    Picture Shown;  // set by a debug view, which ends the frame
  };

  Ref<Material> MakeMaterial(std::string_view shader);
  void AdoptComposite();
  void Render(const Picture& source, const Picture& destination);
  float Heading() const;
  void PrepareMaterials();
  void UseThreshold(float value);
  bool Shows(View view, const Picture& picture, Work& work) const;

  Picture Prefilter(const Picture& source) const;
  void BuildDownChain(const Picture& prefiltered, Work& work);
  void DrawFirstLevel(const Picture& prefiltered, const Picture& level, bool withHistory);
  void BlurLevel(const Picture& texture, int iterations, float spread, bool firstLevel);
  void RunStages(Work& work);
  Picture StageInput(Work& work);
  std::vector<Picture> BuildUpChain(const Work& work) const;
  void BindLevels(const Work& work);
  void Finish(const Picture& source, const Picture& destination, const Work& work) const;
  void Composite(float sourceMix, float bloomMix, const Picture& from, const Picture& to, int flags) const;

  bool BindHistory() const;  // returns false if there is no last frame
  void RefreshHistory(const Picture& level);
  void CreateHistory(const Picture& like);
  void ReleaseHistory();

  const BloomFlareIds& ids = BloomFlareShared::InitPropertyIds();
  Ref<Material> effect, composite;
  Picture history;
  bool isUnsupported = false;
};

/// The name under which cameras in scenes have the effect.
class BloomFlare : public BloomFlareEffect {};

}  // namespace game
