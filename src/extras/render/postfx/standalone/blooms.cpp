/*
 * Draws four bloom effects, in which the bright parts of the picture are blurred at a reduced size
 * and then combined with the full picture. QualityBloomFx and FlareBloomFx share the format
 * choice, the flare colours and the final blend through FlareBloomBase, and both must call
 * DecideFormat before anything reads `HdrInUse`. They pass a few quarter-size pictures back and
 * forth, so what a picture holds changes from step to step and the order of the steps matters.
 * QuickBloomFx manages with one material and one small picture, while MipGlowEffect hands six
 * blurred copies of falling size to its last draw.
 */
#include "extras/render/postfx/standalone/blooms.h"

#include "platform/machine/system_info.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

// The call runs as the initializer of this constant, during static initialisation, so nobody has
// to call it explicitly.
const bool hasShaders = DefineFxShaders({{"GhostFlares"},
                                         {"BloomBlend", 11},
                                         {"BrightPass", 2},
                                         {"BlurAndFlares", 5},
                                         {"FlareVignette"},
                                         {"Add"},
                                         {"Streaks", 4},
                                         {"QuickBloom", 6},
                                         {"MipGlow", 5}});

/// Draws into a target whose old content the graphics card can discard.
void Overwrite(const Ref<Texture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material, int pass) {
  // After this the old pixels are undefined, so it suits only passes that write the whole target
  // and do not blend with it.
  to->DiscardContents();
  Graphics::Blit(from, to, material, pass);
}

/// Draws from a source, whose content the graphics card can then discard.
void UseUp(const Ref<RenderTexture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material,
           int pass = AllPasses) {
  Graphics::Blit(from, to, material, pass);
  // The discard has to follow the blit that reads the picture. From here on `from` must be drawn
  // again before it can be read.
  from->DiscardContents();
}

void BlitOverBlack(const Ref<Texture>& from, const Ref<RenderTexture>& to, const Ref<Material>& material = {},
                   int pass = AllPasses) {
  // A blending pass, or one that leaves pixels untouched, then starts from black instead of from
  // what an earlier step left in the target.
  FxGraphicsUtil::ClearTarget(to, Color::Black);
  Graphics::Blit(from, to, material, pass);
}

}  // namespace

Format FlareBloomBase::DecideFormat(const Ref<RenderTexture>& source) {
  // Mode 0 follows the camera: the source must already be ARGBHalf and the camera must allow HDR.
  // Mode 1 asks for HDR whatever the source is.
  const bool isWanted = HdrMode == 1 || (HdrMode == 0 && source->Format() == Format::ARGBHalf && OwnCamera()->AllowHdr);
  // Even mode 1 falls back to the default format without support for HDR textures. The result is
  // kept because Compose and FlareBloomFx::BrightFilter read it later in the same frame.
  HdrInUse = isWanted && HdrTexturesSupported;
  return HdrInUse ? Format::ARGBHalf : Format::Default;
}

void FlareBloomBase::BlendFlares(const Ref<Texture>& from, const Ref<RenderTexture>& to) const {
  // The four tints are scaled on each call, so a changed FlareIntensity takes effect on the next
  // frame and the public colours keep their values.
  FlareMaterial->SetColor("_ColorA", FlareColorA * FlareIntensity);
  FlareMaterial->SetColor("_ColorB", FlareColorB * FlareIntensity);
  FlareMaterial->SetColor("_ColorC", FlareColorC * FlareIntensity);
  FlareMaterial->SetColor("_ColorD", FlareColorD * FlareIntensity);
  Graphics::Blit(from, to, FlareMaterial);
}

void FlareBloomBase::Compose(const Ref<Texture>& bloom, const Ref<Texture>& source,
                             const Ref<RenderTexture>& destination) const {
  // The flare steps of QualityBloomFx leave 1 in this property (see AddTo), so it must be set
  // again right before the last blit.
  BlendMaterial->SetFloat("_Intensity", BloomIntensity);
  // MaskFlares and Vignette bind the flare mask to the same property. Without this line the bloom
  // could be combined with the mask instead of the camera picture.
  BlendMaterial->SetTexture("_Colors", source);
  // HDR forces pass 1, and BlendPass counts only without HDR.
  Graphics::Blit(bloom, destination, BlendMaterial, HdrInUse ? 1 : BlendPass);
}

QualityBloomFx::QualityBloomFx() {
  // FlareIntensity keeps the 0 of the base class, so Render draws no flares until it is raised.
  BlurSpread = StreakWidth = 2.5f;
  BloomIntensity = 0.5f;
}

bool QualityBloomFx::PrepareResources() {
  return Prepare(false, {{BlendShader, BlendMaterial},
                         {FlareShader, FlareMaterial},
                         {BlurShader, BlurMaterial},
                         {BrightPassShader, BrightPassMaterial}});
}

// `quarter` first holds the reduced picture, then serves BlurBloom as the sum of its iterations,
// and finally is the scratch picture of the flare step. Nothing may rely on its earlier content
// after each of these calls.
void QualityBloomFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const Format format = DecideFormat(source);
  const FxSize size = FxSize::Of(source);
  const TemporaryTexture quarter = Quartered(source, format);
  // For a source of 1920 x 1080 this is 480 x 270.
  TemporaryTexture bloom(size / 4, format);
  // The product is a Color, which selects the overload with a threshold for each channel (pass 1).
  // With white and 0.5, each colour channel gets the threshold 0.5.
  BrightFilter(ThresholdColor * BloomThreshold, quarter, bloom);
  BlurBloom(bloom, quarter, size.Aspect());
  // Flares are made from the blurred bloom and drawn back into it, so they must come after
  // BlurBloom and before Compose. Each mode except Ghosts goes to AddStreaks, which handles
  // GhostsAndStreaks itself.
  if (FlareIntensity > Mathf::Epsilon)
    FlareMode == Ghosts ? AddGhosts(bloom, quarter) : AddStreaks(bloom, quarter, size.Aspect());
  // Enlarges the bloom to half size in a step of its own, so that the final blit only has to
  // stretch it by two instead of by four.
  if (Quality > 0) bloom = TemporaryTexture::Drawn(bloom, size / 2, format);
  Compose(bloom, source, destination);
}

TemporaryTexture QualityBloomFx::Quartered(const Ref<RenderTexture>& source, Format format) const {
  const FxSize size = FxSize::Of(source);
  TemporaryTexture picture;
  // High quality filters with pass 2 on both steps, from full to half and from half to quarter
  // size. Fast quality makes a plain half-size copy and leaves the second halving to the last
  // draw.
  if (Quality > 0) {
    picture = TemporaryTexture::Drawn(source, size / 2, format, BlendMaterial, 2);
    picture = TemporaryTexture::Drawn(picture, size / 4, format, BlendMaterial, 2);
  } else {
    picture = TemporaryTexture::Drawn(source, size / 2, format);
  }
  // Both ways end in pass 6 at quarter size. At high quality the input already has that size, so
  // here the pass does not scale.
  return TemporaryTexture::Drawn(picture, size / 4, format, BlendMaterial, 6);
}

/// At high quality, the bloom is the sum of all blur iterations.
void QualityBloomFx::BlurBloom(TemporaryTexture& bloom, const Ref<RenderTexture>& sum, float aspect) {
  // Writes the limit back to the public field. At least one iteration is needed at high quality,
  // because the first one replaces the old content of `sum`.
  BloomBlurIterations = std::clamp(BloomBlurIterations, 1, 10);
  for (int i = 0; i < BloomBlurIterations; ++i) {
    // The blur widens by a quarter of BlurSpread each time: with 2.5 the spreads are 2.5, 3.125,
    // 3.75 and so on. Each iteration blurs the result of the previous one further.
    BlurBothWays((1 + 0.25f * i) * BlurSpread, aspect, bloom, BlurMaterial, 4);
    // `sum` still holds the reduced picture from Render, so the first iteration must clear and
    // replace it. Later iterations are drawn on top with pass 10.
    if (Quality > 0) i == 0 ? BlitOverBlack(bloom, sum) : Graphics::Blit(bloom, sum, BlendMaterial, 10);
  }
  // The caller goes on with `bloom`, so the sum is brought back there. At fast quality `bloom`
  // already holds the last blur.
  if (Quality > 0) BlitOverBlack(sum, bloom, BlendMaterial, 6);
}

// Works by drawing back and forth between `streaks` and `spare`. After the two opening passes,
// each group of draws starts and ends so that the newest result is in `streaks`, which the last
// line adds to the bloom.
void QualityBloomFx::AddStreaks(const Ref<RenderTexture>& bloom, const Ref<RenderTexture>& streaks,
                                float aspect) const {
  const TemporaryTexture spare(FxSize::Of(bloom), bloom->Format());
  // A rotation of 0 gives (1, 0), which is horizontal, and a quarter turn gives (0, 1), which is
  // vertical.
  const Vector4 direction(std::cos(StreakRotation), std::sin(StreakRotation));
  BlurMaterial->SetVector(BlurOffsetsId, direction);
  BlurMaterial->SetVector("_Threshold", {FlareThreshold, 1});
  BlurMaterial->SetColor("_Tint", StreakTint());
  BlurMaterial->SetFloat("_Saturation", FlareSaturation);
  Overwrite(bloom, streaks, BlurMaterial, 2);
  Overwrite(streaks, spare, BlurMaterial, 3);

  // Offsets are in texture coordinates, where the same number covers more pixels across a wide
  // picture. With a width of 2.5 and an aspect of 16:9, the factor is about 1.41 times
  // BlurBasePixel.
  const Vector4 step = direction * (StreakWidth / aspect * BlurBasePixel);
  auto stretch = [&](float factor, const Ref<RenderTexture>& from, const Ref<RenderTexture>& to) {
    BlurMaterial->SetFloat("_StretchWidth", StreakWidth * factor);
    Overwrite(from, to, BlurMaterial, 1);
  };
  // Replaces the plain direction that passes 2 and 3 used. The three stretch draws all read this
  // step.
  BlurMaterial->SetVector(BlurOffsetsId, step);
  // The width doubles with each draw: a StreakWidth of 2.5 gives 2.5, 5 and 10. An odd number of
  // draws starting from `spare` leaves the result in `streaks`.
  stretch(1, spare, streaks);
  stretch(2, streaks, spare);
  stretch(4, spare, streaks);
  for (int i = 0; i < StreakBlurIterations; ++i) {
    // Each iteration blurs twice along the streak with a doubled step, and the pair of draws
    // brings the result back to `streaks`. With no iterations the stretched picture is used as it
    // is.
    BlurMaterial->SetVector(BlurOffsetsId, step * 2);
    Overwrite(streaks, spare, BlurMaterial, 4);
    Overwrite(spare, streaks, BlurMaterial, 4);
  }
  // Only GhostsAndStreaks gets here with another mode than Streaks when called from Render. The
  // ghosts are then made from the masked streaks instead of from the bloom.
  if (FlareMode != Streaks) {
    MaskFlares(streaks, spare);
    BlendFlares(spare, streaks);
  }
  AddTo(1, streaks, bloom);
}

void QualityBloomFx::AddGhosts(const Ref<RenderTexture>& bloom, const Ref<RenderTexture>& spare) const {
  // A third picture is needed because the bloom must survive as the target of BlendFlares, while
  // `spare` takes the vertical blur.
  const TemporaryTexture ghosts(FxSize::Of(bloom), bloom->Format());
  BrightFilter(FlareThreshold, bloom, ghosts);
  if (Quality > 0) {
    // The offset is 1.5 pixels of the picture: at a height of 270 it is 1.5 / 270, or about
    // 0.0056. The horizontal one below uses the width in the same way.
    BlurMaterial->SetVector(BlurOffsetsId, {0, 1.5f / spare->Height()});
    BlitOverBlack(ghosts, spare, BlurMaterial, 4);
    BlurMaterial->SetVector(BlurOffsetsId, {1.5f / spare->Width(), 0});
    BlitOverBlack(spare, ghosts, BlurMaterial, 4);
  }
  // Works in place. Without a flare mask this call changes nothing.
  MaskFlares(ghosts, ghosts);
  BlendFlares(ghosts, bloom);
}

void QualityBloomFx::AddTo(float intensity, const Ref<Texture>& from, const Ref<RenderTexture>& to) const {
  // This material also serves Compose, which therefore sets its own intensity afterwards.
  BlendMaterial->SetFloat("_Intensity", intensity);
  Graphics::Blit(from, to, BlendMaterial, 9);
}

void QualityBloomFx::BrightFilter(float threshold, const Ref<Texture>& from, const Ref<RenderTexture>& to) const {
  // The same threshold goes into each component, and pass 0 is used instead of the pass 1 of the
  // Color overload.
  BrightPassMaterial->SetVector("_Threshold", Vector4::One * threshold);
  Graphics::Blit(from, to, BrightPassMaterial, 0);
}

void QualityBloomFx::BrightFilter(const Color& threshold, const Ref<Texture>& from,
                                  const Ref<RenderTexture>& to) const {
  BrightPassMaterial->SetColor("_Threshold", threshold);
  Graphics::Blit(from, to, BrightPassMaterial, 1);
}

void QualityBloomFx::MaskFlares(const Ref<RenderTexture>& from, const Ref<RenderTexture>& to) const {
  if (FlareMask) {
    BlendMaterial->SetTexture("_Colors", FlareMask);
    // In place, the picture is only the target and no source is given, so that it is not read and
    // written in one draw. Between two pictures, pass 3 takes the first as its source.
    from == to ? Graphics::Blit({}, to, BlendMaterial, 7) : Graphics::Blit(from, to, BlendMaterial, 3);
  } else if (from != to) {
    BlitOverBlack(from, to);
  }
}

FlareBloomFx::FlareBloomFx() {
  BlurSpread = 1.5f;
  StreakWidth = 3.5f;
  BloomIntensity = FlareIntensity = 1;
}

bool FlareBloomFx::PrepareResources() {
  return Prepare(false, {{BlendShader, BlendMaterial},
                         {FlareShader, FlareMaterial},
                         {VignetteShader, vignette},
                         {BlurShader, blur},
                         {AddShader, add},
                         {StreakShader, streak},
                         {BrightPassShader, BrightPassMaterial}});
}

// The three pictures take turns as input and output. First and Second are scratch pictures, and
// Bloom carries the result to Compose. Flares are off unless LensFlares is set.
void FlareBloomFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  const Format format = DecideFormat(source);
  const FxSize size = FxSize::Of(source);
  const Pictures pictures{TemporaryTexture(size / 4, format), TemporaryTexture(size / 4, format),
                          TemporaryTexture(size / 4, format), size.Aspect()};
  // Reduces in two steps, from full to half and from half to quarter size, with the same filter
  // pass for both.
  Graphics::Blit(TemporaryTexture::Drawn(source, size / 2, format, BlendMaterial, 2), pictures.Bloom, BlendMaterial, 2);
  BrightFilter(BloomThreshold, MaskWeight, pictures.Bloom, pictures.First);
  // The bright parts are now in `First`, and BlurBloom redraws `Bloom` from them.
  pictures.Bloom->DiscardContents();
  BlurBloom(pictures);
  if (LensFlares) {
    FlareMode == Ghosts ? AddGhosts(pictures) : AddStreaks(pictures);
    pictures.First->DiscardContents();
  }
  Compose(pictures.Bloom, source, destination);
}

/// Blurs the bloom. The picture that was blurred only vertically is left in `Second`, as the input of the streaks.
void FlareBloomFx::BlurBloom(const Pictures& pictures) {
  const auto& [bloom, bright, upwards, aspect] = pictures;
  // At least one iteration must run, since Render has discarded `Bloom` and only this loop fills
  // it again.
  BloomBlurIterations = std::max(BloomBlurIterations, 1);
  for (int i = 0; i < BloomBlurIterations; ++i) {
    // Half of BlurSpread is added each time: 1.5 gives 1.5, then 2.25, then 3.
    const float spread = (1 + 0.5f * i) * BlurSpread;
    // From the second iteration on, `upwards` holds the previous vertical blur, which is no longer
    // needed.
    if (i > 0) upwards->DiscardContents();
    blur->SetVector(BlurOffsetsId, {0, spread * BlurBasePixel});
    // The first iteration reads the bright parts, later ones the bloom so far. UseUp discards that
    // input, which is refilled below if it was the bloom.
    UseUp(i == 0 ? bright : bloom, upwards, blur);
    BlurAlong({spread / aspect * BlurBasePixel, 0}, upwards, bloom, blur);
  }
}

void FlareBloomFx::AddGhosts(const Pictures& pictures) const {
  // The vertical blur that BlurBloom left here is input for streaks only, so the ghosts can reuse
  // the picture.
  pictures.Second->DiscardContents();
  // A mask weight of 0 replaces the MaskWeight that the bloom itself uses.
  BrightFilter(FlareThreshold, 0, pictures.Bloom, pictures.Second);
  Vignette(0.975f, pictures.Second, pictures.First);
  pictures.Second->DiscardContents();
  BlendFlares(pictures.First, pictures.Bloom);
}

void FlareBloomFx::AddStreaks(const Pictures& pictures) const {
  const auto& [bloom, streaks, spare, aspect] = pictures;
  // The second value rescales what lies above the threshold: 0.3 gives 1 / 0.7, or about 1.43.
  streak->SetVector("_Threshold", {FlareThreshold, 1 / (1 - FlareThreshold)});
  streak->SetColor("_Tint", StreakTint());
  // `spare` is the `Second` picture with the vertical blur from BlurBloom, so that method must
  // have run before.
  UseUp(spare, streaks, streak, 2);
  UseUp(streaks, spare, streak, 3);

  auto stretch = [&](float factor, const Ref<RenderTexture>& from, const Ref<RenderTexture>& to) {
    streak->SetFloat("_StretchWidth", StreakWidth * factor);
    UseUp(from, to, streak, 1);
  };
  streak->SetVector(BlurOffsetsId, {BlurSpread / aspect * BlurBasePixel, 0});
  // The widths are one, two and four times StreakWidth, so 3.5 gives 3.5, 7 and 14. UseUp discards
  // each input, and the result ends in `streaks`.
  stretch(1, spare, streaks);
  stretch(2, streaks, spare);
  stretch(4, spare, streaks);
  for (int i = 0; i < StreakBlurIterations; ++i) {
    blur->SetVector(BlurOffsetsId, {2 * StreakWidth / aspect * BlurBasePixel, 0});
    UseUp(streaks, spare, blur);
    UseUp(spare, streaks, blur);
  }
  if (FlareMode == GhostsAndStreaks) {
    // The vignette goes to `spare`, as its input is needed again as the target of the ghosts.
    Vignette(1, streaks, spare);
    BlendFlares(spare, streaks);
    spare->DiscardContents();
  }
  add->SetFloat("_Intensity", 1);
  Graphics::Blit(streaks, bloom, add);
}

void FlareBloomFx::BrightFilter(float threshold, float maskWeight, const Ref<Texture>& from,
                                const Ref<RenderTexture>& to) const {
  // Without HDR the range above the threshold is stretched back to full: 0.5 gives a factor of 2,
  // so 0.75 becomes (0.75 - 0.5) * 2 = 0.5 if the shader subtracts first. With HDR the factor
  // stays 1.
  BrightPassMaterial->SetVector("_Threshold", {threshold, HdrInUse ? 1 : 1 / (1 - threshold)});
  BrightPassMaterial->SetFloat("_MaskWeight", maskWeight);
  Graphics::Blit(from, to, BrightPassMaterial);
}

void FlareBloomFx::Vignette(float amount, const Ref<Texture>& from, const Ref<RenderTexture>& to) const {
  // A flare mask replaces the computed vignette, and `amount` is then ignored.
  if (FlareMask) {
    BlendMaterial->SetTexture("_Colors", FlareMask);
    Graphics::Blit(from, to, BlendMaterial, 3);
  } else {
    vignette->SetFloat("_Amount", amount);
    Graphics::Blit(from, to, vignette);
  }
}

void QuickBloomFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // At a quarter of the size one pixel covers twice as much of the screen as at half size, so
  // halving the spread keeps the blur about equally wide.
  const float spread = Resolution == 0 ? BlurSize * 0.5f : BlurSize;
  const int firstPass = BlurType == 0 ? 2 : 4;
  Material->SetVector("_Settings", {spread, 0, Threshold, Intensity});
  source->FilterMode = FilterMode::Bilinear;
  auto bloom =
      TemporaryTexture::Drawn(source, FxSize::Of(source) / (Resolution == 0 ? 4 : 2), source->Format(), Material, 1);
  // Each iteration widens the spread by 1 and runs a pair of passes: 2 and 3 for BlurType 0,
  // otherwise 4 and 5. With no iterations the bloom stays unblurred.
  for (int i = 0; i < BlurIterations; ++i) {
    Material->SetVector("_Settings", {spread + i, 0, Threshold, Intensity});
    bloom.Filter(Material, firstPass);
    bloom.Filter(Material, firstPass + 1);
  }
  Material->SetTexture("_Bloom", bloom);
  Graphics::Blit(source, destination, Material, 0);
}

void MipGlowEffect::Start() {
  if (!IsUsable(Shader)) return SetEnabled(false);
  LazyMaterial(Shader, material);
  // OnRenderImage copies the picture unchanged while this is false, which is also the state before
  // Start.
  Supported = *SystemInfo::SupportsImageEffects && *SystemInfo::SupportsRenderTextures &&
              FxGraphicsUtil::Supports(Format::ARGBHalf);
}

void MipGlowEffect::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  constexpr std::array spreadScales{0.5f, 0.5f, 0.75f, 1.0f, 1.0f, 1.0f};
  if (!Supported) return Graphics::Blit(source, destination);
  // expm1 is e^x - 1, so 0 gives exactly no glow and the default 0.05 gives about 0.0513.
  LazyMaterial(Shader, material)->SetFloat("_GlowIntensity", std::expm1(GlowIntensity));
  material->SetFloat("_LensIntensity", std::expm1(LensIntensity));
  source->FilterMode = FilterMode::Bilinear;
  const auto picture = TemporaryTexture::Drawn(source, FxSize::Of(source), source->Format(), material, 4);
  TemporaryTexture level;
  // Keeps all six glows alive until the last blit, which reads them through the material.
  std::array<TemporaryTexture, spreadScales.size()> glows;
  for (std::size_t i = 0; i < glows.size(); ++i) {
    const Ref<RenderTexture>& larger = i == 0 ? picture : level;
    // Halves the previous unblurred level, so the sizes run from 1/2 down to 1/64. The blurred
    // copy is kept apart and does not feed the next level.
    level = TemporaryTexture::Drawn(larger, FxSize::Of(larger) / 2, source->Format(), material, 1);
    glows[i] = Blurred(level, spreadScales[i]);
    material->SetTexture("_Glow" + std::to_string(i), glows[i]);
  }
  material->SetTexture("_Lens", LensTexture);
  Graphics::Blit(picture, destination, material, 0);
}

TemporaryTexture MipGlowEffect::Blurred(const Ref<RenderTexture>& level, float scale) const {
  TemporaryTexture glow;
  for (int round = 0; round < 2; ++round) {
    // With a Spread of 4 and a scale of 0.5, the two rounds use (2 + 0) * 0.5 = 1 and (2 + 1) *
    // 0.5 = 1.5.
    material->SetFloat("_Spread", (Spread * 0.5f + round) * scale);
    // Only the first round reads `level`, which stays unchanged because the caller reduces it
    // further.
    glow = TemporaryTexture::Drawn(round == 0 ? level : glow, FxSize::Of(level), level->Format(), material, 2);
    glow.Filter(material, 3);
  }
  return glow;
}

}  // namespace game
