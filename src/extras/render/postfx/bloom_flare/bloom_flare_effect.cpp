/*
 * Draws bloom with optional streaks, star glare, colour ramp, lens texture and starburst over a
 * camera's picture. Render filters the picture, shrinks and blurs it in a chain of levels, derives
 * the flares from the chosen level and mixes everything in one pass of the composite material. A
 * Work object carries the frame's pictures from step to step; once a stage sets its Shown member
 * for the debug view, the remaining steps are skipped. The history texture is kept between frames
 * and blended into the first level. Awake has to create both materials before anything can be
 * rendered.
 */
#include "extras/render/postfx/bloom_flare/bloom_flare_effect.h"

#include "platform/machine/system_info.h"

namespace game {
namespace {

using Shared = BloomFlareShared;

/// The final material has a pass for each number of levels and each sum of these flags.
enum CompositePart : int { ByItsSwitches = -1, WithStarburst = 1, WithLens = 2, WithGlare = 4, WithRamp = 8 };
// The flags 1, 2, 4 and 8 have sums from 0 to 15.
constexpr int CompositeVariants = 16;

const bool hasShader = DefineFxShaders({{"BloomFlare", 34}});
const std::string compositeShader = Shader::Define({.Name = FxShaderName("BloomFlareComposite"),
                                                    .Passes = BloomFlareEffect::MostLevels * CompositeVariants,
                                                    .Tags = {{Shared::TagName, Shared::TagValue}}});

}  // namespace

void BloomFlareEffect::SetHdr(bool value) {
  // Reacts only to a real change, because the picture format depends on this switch and the old
  // history would not fit.
  if (std::exchange(Hdr, value) != value) ReleaseHistory();
}

void BloomFlareEffect::SetHistory(bool value) {
  // Dropping the texture ensures that switching the history on again does not blend in an outdated
  // picture.
  if (std::exchange(History, value) != value) ReleaseHistory();
}

void BloomFlareEffect::Awake() {
  isUnsupported = *SystemInfo::GraphicsDeviceType == GraphicsDeviceType::None;
  if (isUnsupported) return Shared::Log("no graphics device", 2);
  if (HistoryCurve.Length() == 0) HistoryCurve = AnimationCurve{{0, 0}, {1, 0.999f}};
  effect = MakeMaterial("BloomFlare");
  composite = MakeMaterial("BloomFlareComposite");
  if (composite) AdoptComposite();
  GetComponent<Camera>()->DepthTextureMode |= DepthTexture::Depth;
  GradientRamp.CreateRamp();
}

// Without the shader, the whole game object is switched off and the result is null, which Awake
// and OnRenderImage check for.
Ref<Material> BloomFlareEffect::MakeMaterial(std::string_view shader) {
  if (Ref<Shader> found = FxShader(shader)) return FxGraphicsUtil::NewMaterial(found, FxHideFlags::NotSaved);
  Shared::Log("missing shader " + FxShaderName(shader), 2);
  GetGameObject()->SetActive(false);
  return {};
}

void BloomFlareEffect::AdoptComposite() {
  // The tag states that the shader supports the highest number of levels; otherwise MaxLevels
  // keeps its value.
  if (composite->GetTag(Shared::TagName) == Shared::TagValue) {
    MaxLevels = MostLevels;
  } else if (Verbose) {
    Shared::Log("the composite shader does not declare support for six levels", 1);
  }
  // Textures set on the component take precedence over those of the material.
  if (!LensTexture) LensTexture = composite->GetTexture(ids.Lens);
  if (!StarburstTexture) StarburstTexture = composite->GetTexture(ids.Starburst);
}

void BloomFlareEffect::OnDestroy() {
  LineStreaks.ReleaseLines();
  StarGlare.ReleaseAll();
  GradientRamp.DestroyRamp();
  ReleaseHistory();
  FxGraphicsUtil::DestroyNow(effect, composite);
}

void BloomFlareEffect::OnRenderImage(const Picture& source, const Picture& destination) {
  if (isUnsupported) return;
  if (!effect || !composite) return Graphics::Blit(source, destination);
  // Runs on each way out of Render, so the early returns for debug views need no release of their
  // own.
  ScopeExit release(Shared::ReleaseAll);
  Render(source, destination);
}

void BloomFlareEffect::Render(const Picture& source, const Picture& destination) {
  PrepareMaterials();
  Work work{.Bloom = Prefilter(source)};
  if (DebugView == Prefiltered) return Graphics::Blit(work.Bloom, destination, effect, 33);
  // Passes a copy of the handle, because BuildDownChain replaces work.Bloom and still has to
  // release the prefiltered picture afterwards.
  if (Levels >= 1) BuildDownChain(Picture(work.Bloom), work);
  if (!work.Shown) RunStages(work);
  if (work.Shown) return Graphics::Blit(work.Shown, destination);
  BindLevels(work);
  Finish(source, destination, work);
}

/// Returns the heading in radians, negative while the camera's right side points forwards in the world.
float BloomFlareEffect::Heading() const {
  const Vector3 right = GetTransform()->Right();
  // The x component of a unit vector is the cosine of the angle. Rounding can push it slightly
  // past 1, where acos has no result. A right side of (0, 0, 1) gives minus half of pi.
  const float angle = std::acos(Mathf::Clamp(right.X, -1, 1));
  return right.Z > 0 ? -angle : angle;
}

void BloomFlareEffect::PrepareMaterials() {
  Shared::Format = Hdr ? RenderTextureFormat::DefaultHDR : RenderTextureFormat::Default;
  if (!Hdr) RangeVector.Y = 1 / RangeVector.X;
  for (const Ref<Material>& material : {effect, composite}) {
    Shared::SetKeyword(material, Shared::HdrKeyword, Hdr);
    if (!Hdr) material->SetVector(ids.Range, RangeVector);
  }
  // StageInput may have left the second threshold in the materials in the last frame, so the first
  // one is restored before Prefilter.
  UseThreshold(Threshold);
}

void BloomFlareEffect::UseThreshold(float value) {
  ThresholdVector.Y = value;
  effect->SetVector(ids.Threshold, ThresholdVector);
  composite->SetVector(ids.Threshold, ThresholdVector);
}

// Stores the picture for Render to display if its view is selected, and tells the caller whether
// to stop.
bool BloomFlareEffect::Shows(View view, const Picture& picture, Work& work) const {
  if (DebugView == view) work.Shown = picture;
  return DebugView == view;
}

BloomFlareEffect::Picture BloomFlareEffect::Prefilter(const Picture& source) const {
  // A source of 1920 by 1080 becomes 960 by 540 in mode 1 and 480 by 270 in mode 2. Other modes
  // keep its size.
  Picture bright = Shared::GetTemporary(FxSize::Of(source) / (DownScaleMode == 1 ? 2 : DownScaleMode == 2 ? 4 : 1));
  if (PrefilterMask) effect->SetTexture(ids.Mask, PrefilterMask);
  Graphics::Blit(source, bright, effect, PrefilterMask ? 1 : 0);
  return bright;
}

void BloomFlareEffect::BuildDownChain(const Picture& prefiltered, Work& work) {
  for (int i = 0; i < Levels; ++i) {
    // A copy rather than a reference, since emplace_back can move the elements of the list.
    const Picture larger = i == 0 ? prefiltered : work.Down.back();
    const FxSize size = work.InputSizes.emplace_back(FxSize::Of(larger));
    // Adding 1 before halving rounds up: 135 becomes 68, and 1 stays 1 instead of vanishing. The
    // size before halving is kept, because BuildUpChain has to return to it.
    const Picture level = work.Down.emplace_back(Shared::GetTemporary(FxSize{size.Width + 1, size.Height + 1} / 2));
    const int iterations = At(LevelIterations, i);
    // The history is normally blended in by the last blur iteration. If the first level has none,
    // drawing that level has to do it.
    const bool remembersAtOnce = i == 0 && History && iterations == 0;
    i == 0 ? DrawFirstLevel(larger, level, remembersAtOnce) : Graphics::Blit(larger, level, effect, 9);
    BlurLevel(level, iterations, LevelSpreads[i], i == 0);
    if (History && (remembersAtOnce || iterations > 0) && Shows(Remembered, level, work)) return;
  }
  // Limited, because the number of levels can decrease after ChosenLevel was set.
  work.Bloom = work.Down[std::clamp(ChosenLevel, 0, Levels - 1)];
  Shared::Release(prefiltered);
}

void BloomFlareEffect::DrawFirstLevel(const Picture& prefiltered, const Picture& level, bool withHistory) {
  // Passes 10 and 11 work without history, 12 and 13 with it; the second of each pair is for
  // skipped upsampling. In the first frame BindHistory finds no texture, so the plain pass runs
  // and RefreshHistory then creates one.
  const int pass = withHistory && BindHistory() ? 12 : 10;
  Graphics::Blit(prefiltered, level, effect, SkipUpSampling ? pass + 1 : pass);
  if (withHistory) RefreshHistory(level);
}

void BloomFlareEffect::BlurLevel(const Picture& texture, int iterations, float spread, bool firstLevel) {
  if (iterations <= 0) return;
  effect->SetFloat(ids.BlurSpread, spread);
  const Picture between = Shared::GetTemporary(FxSize::Of(texture));
  for (int i = 0; i < iterations; ++i) {
    // Blending once, in the last iteration, makes the stored picture the finished level.
    const bool withHistory = firstLevel && History && i == iterations - 1;
    between->DiscardContents();
    Graphics::Blit(texture, between, effect, 14);
    // Its contents have just been read into `between` and are about to be overwritten, so the
    // graphics device need not preserve them.
    texture->DiscardContents();
    Graphics::Blit(between, texture, effect, withHistory && BindHistory() ? 16 : 15);
    if (withHistory) RefreshHistory(texture);
  }
  Shared::Release(between);
}

void BloomFlareEffect::RunStages(Work& work) {
  const Picture input = StageInput(work);
  if (work.Shown) return;
  // The bloom view omits ramp and glare, but still shows early streaks, as these are drawn into
  // the bloom itself.
  if (GradientRamp.Enabled && DebugView != Bloom) {
    work.Ramp = GradientRamp.Render(effect, input);
    BlurLevel(work.Ramp, GradientRamp.BlurIterations, 1, false);
    if (Shows(Ramped, work.Ramp, work)) return;
  }
  if (StarGlare.Enabled && DebugView != Bloom) {
    work.Glare = Shared::GetTemporary(FxSize::Of(work.Bloom));
    StarGlare.Render(effect, input, work.Glare, Heading());
    if (Shows(Glared, work.Glare, work)) return;
  }
  // The input is either the bloom, which BindLevels still needs, or a copy that has served its
  // purpose.
  if (input != work.Bloom) Shared::Release(input);
  // Without a chain nothing has blurred the bloom yet. This changes it in place, so it waits until
  // the flares have read it.
  if (work.Down.empty()) BlurLevel(work.Bloom, LevelIterations[0], LevelSpreads[0], false);
}

/// Returns the input of the flares. Early streaks change the bloom itself; the second threshold and late streaks change
/// only a copy.
BloomFlareEffect::Picture BloomFlareEffect::StageInput(Work& work) {
  if (LineStreaks.Enabled && LineStreaks.Early) {
    LineStreaks.Render(work.Bloom, effect);
    if (Shows(Streaked, work.Bloom, work)) return {};
  }
  const bool streaksLate = LineStreaks.Enabled && !LineStreaks.Early;
  if (!SecondThresholdOn && !streaksLate) return work.Bloom;

  const Picture copy = Shared::GetTemporary(FxSize::Of(work.Bloom));
  if (SecondThresholdOn) {
    UseThreshold(SecondThreshold);
    Graphics::Blit(work.Bloom, copy, effect, 0);
    if (Shows(Rethresholded, copy, work)) return {};
  } else {
    Graphics::Blit(work.Bloom, copy);
  }
  if (streaksLate) {
    LineStreaks.Render(copy, effect);
    // The result can be ignored, because RunStages checks work.Shown right after this method.
    Shows(Streaked, copy, work);
  }
  return copy;
}

/// Returns each level at twice its size, combined with all smaller levels, in the order of the levels.
std::vector<BloomFlareEffect::Picture> BloomFlareEffect::BuildUpChain(const Work& work) const {
  std::vector<Picture> up(work.Down.size());
  // Runs from the smallest level to the largest, as each one reads the result of the next smaller.
  // The test comes before the decrement, so the unsigned index stops at 0 without wrapping.
  for (std::size_t level = up.size(); level-- > 0;) {
    const bool isSmallest = level + 1 == up.size();
    up[level] = Shared::GetTemporary(work.InputSizes[level]);
    if (!isSmallest) effect->SetTexture(ids.Auxiliary[0], up[level + 1]);
    Graphics::Blit(work.Down[level], up[level], effect, isSmallest ? 17 : 18);
  }
  return up;
}

void BloomFlareEffect::BindLevels(const Work& work) {
  const bool hasChain = !work.Down.empty();
  const std::vector<Picture> levels = !hasChain        ? std::vector{work.Bloom}
                                      : SkipUpSampling ? work.Down
                                                       : BuildUpChain(work);
  for (std::size_t level = 0; level < levels.size(); ++level) {
    // The settings are listed from the smallest level, the textures from the largest: with four
    // levels, texture 0 uses element 3 and texture 3 uses element 0.
    const std::size_t fromSmallest = levels.size() - 1 - level;
    composite->SetTexture(ids.Levels[level], levels[level]);
    composite->SetFloat(ids.LevelWeights[level], hasChain ? LevelWeights[fromSmallest] : 1);
    composite->SetFloat(ids.LevelParametersA[level], LevelParametersA[fromSmallest]);
    composite->SetFloat(ids.LevelParametersB[level], LevelParametersB[fromSmallest]);
  }
}

void BloomFlareEffect::Finish(const Picture& source, const Picture& destination, const Work& work) const {
  if (DebugView == Bloom) return Composite(0, 1, source, destination, 0);
  if (GradientRamp.Enabled) composite->SetTexture(ids.RampResult, work.Ramp);
  if (StarGlare.Enabled) composite->SetTexture(ids.Glare, work.Glare);
  if (LensOn) {
    composite->SetTexture(ids.Lens, LensTexture);
    composite->SetFloat(ids.LensIntensity, LensIntensity);
    if (DebugView == Lens) return Composite(0, 0, source, destination, WithLens);
  }
  if (StarburstOn) {
    composite->SetMatrix(ids.StarburstRotation, Matrix4x4::Rotate(Quaternion::Euler(0, 0, Heading() * Mathf::Rad2Deg)));
    composite->SetFloat(ids.StarburstIntensity, StarburstIntensity);
    composite->SetTexture(ids.Starburst, StarburstTexture);
    if (DebugView == Starburst) return Composite(0, 0, source, destination, WithStarburst);
  }
  if (!ExternalTarget) return Composite(1, 1, source, destination, ByItsSwitches);
  // The external target receives the effect without the source, while the camera's own picture
  // passes through unchanged.
  ExternalTarget->DiscardContents();
  Composite(0, 1, source, ExternalTarget, ByItsSwitches);
  Graphics::Blit(source, destination);
}

void BloomFlareEffect::Composite(float sourceMix, float bloomMix, const Picture& from, const Picture& to,
                                 int flags) const {
  if (flags == ByItsSwitches) {
    flags = GradientRamp.Enabled * WithRamp + StarGlare.Enabled * WithGlare + LensOn * WithLens +
            StarburstOn * WithStarburst;
  }
  composite->SetFloat(ids.SourceMix, sourceMix);
  composite->SetFloat(ids.BloomMix, bloomMix);
  // The passes form blocks of 16, one for each number of levels; zero levels share the block of
  // one. Three levels with lens and ramp use pass 2 * 16 + 2 + 8 = 42.
  Graphics::Blit(from, to, composite, (std::max(Levels, 1) - 1) * CompositeVariants + flags);
}

bool BloomFlareEffect::BindHistory() const {
  if (!history) return false;
  effect->SetFloat(ids.HistoryBlend, HistoryCurve.Evaluate(HistoryCurveTime));
  // BuildUpChain uses the same texture slot, so the history is bound again right before each use.
  effect->SetTexture(ids.Auxiliary[0], history);
  return true;
}

void BloomFlareEffect::RefreshHistory(const Picture& level) {
  // A changed picture size or format makes the old texture useless, so it is replaced before the
  // copy.
  if (!history || history->Format() != level->Format() || FxSize::Of(history) != FxSize::Of(level))
    CreateHistory(level);
  history->DiscardContents();
  Graphics::Blit(level, history);
}

void BloomFlareEffect::CreateHistory(const Picture& like) {
  ReleaseHistory();
  history = New<RenderTexture>(like->Width(), like->Height(), 0, like->Format(), Shared::ReadWrite);
  history->WrapMode = WrapMode::Clamp;
  history->Create();
}

void BloomFlareEffect::ReleaseHistory() {
  if (!history) return;
  // The last blit may have left this texture as the active target, so it is detached before its
  // release.
  RenderTexture::SetActive({});
  history->Release();
  FxGraphicsUtil::DestroyNow(history);
}

}  // namespace game
