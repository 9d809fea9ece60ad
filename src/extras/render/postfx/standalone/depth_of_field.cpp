/*
 * Blurs what lies outside the focal range, with two independent effects. ScatterDofFx writes the
 * circle of confusion to the alpha of the source and then either gathers neighbouring samples or
 * collects very bright pixels in a GPU buffer and draws them as bokeh points. QuadBokehDofFx blurs
 * the background and, if wanted, the foreground at reduced sizes, and draws its bokeh with quad
 * meshes. Both need the camera's depth texture and use the source as a work picture, so its
 * content changes during Render. Settings such as the blur width and aspect must be fixed before
 * the blur steps read them.
 */
#include "extras/render/postfx/standalone/depth_of_field.h"

#include "extras/render/postfx/standalone/sprite_meshes.h"

namespace game {
namespace {

const bool hasShaders =
    DefineFxShaders({{"ScatterDof", 22}, {"ScatterBokeh", 3}, {"TieredBlur", 5}, {"TieredDof", 12}, {"QuadBokeh"}});

/// Returns the focal depth from 0 to 1. With an object: its depth / far plane. Without: `distance` as a position
/// between the near plane and the far plane.
float FocalDistance(const Camera& camera, const Ref<Transform>& object, float distance) {
  if (object) return camera.WorldToViewportPoint(object->Position()).Z / camera.FarClipPlane;
  const Transform& place = *camera.GetTransform();
  // Subtracting the near plane makes a distance at that plane give 0. With planes at 0.3 and 1000,
  // a distance of 10 gives 9.7 / 999.7, or about 0.0097.
  const Vector3 point = place.Position() + place.Forward() * (distance - camera.NearClipPlane);
  return camera.WorldToViewportPoint(point).Z / (camera.FarClipPlane - camera.NearClipPlane);
}

// The second component carries the vertical step, while the last one holds the width for either
// direction. Sideways uses the first component instead.
Vector4 Upwards(float width) { return {0, width, 0, width}; }
Vector4 Sideways(float width) { return {width, 0, 0, width}; }

// Only allocates a picture: 0 halvings keep the full size, 2 give a quarter. It has to be drawn
// before it is read.
TemporaryTexture Halved(const Ref<RenderTexture>& picture, int halvings) {
  return TemporaryTexture(FxSize::Of(picture) >> halvings, picture->Format());
}

}  // namespace

bool ScatterDofFx::PrepareResources() {
  ProbeSupport(true);
  MakeMaterials({{MainShader, main}});
  // Without compute support or scattered bokeh, `bokeh` is not made here, and Render falls back to
  // Gather while it is empty.
  if (ComputeSupported && BlurType == ScatteredBokeh) {
    MakeMaterials({{BokehShader, bokeh}});
    CreateBuffers();
  }
  return ReportSupport();
}

void ScatterDofFx::CreateBuffers() {
  if (!drawArguments) {
    // The 16 bytes are four 32-bit integers. DrawBokeh later replaces the first, the number of
    // points.
    drawArguments = New<ComputeBuffer>(1, 16, ComputeBufferType::IndirectArguments);
    drawArguments->SetData<std::int32_t>({0, 1, 0, 0});  // no points yet, one instance
  }
  // Holds up to 90000 points of 28 bytes, about 2.5 MB. The size must match the structure that the
  // shader appends. An existing buffer is kept when resources are prepared again.
  if (!points) points = New<ComputeBuffer>(90000, 28, ComputeBufferType::Append);
}

void ScatterDofFx::OnEnable() {
  BlitFxBase::OnEnable();
  // Adds the flag without removing modes that other effects have asked for.
  OwnCamera()->DepthTextureMode |= DepthTexture::Depth;
}

void ScatterDofFx::OnDisable() { FxGraphicsUtil::DestroyNow(drawArguments, points, main, bokeh); }

void ScatterDofFx::Render(Picture source, Picture destination) {
  Aperture = std::max(Aperture, 0.0f);
  // `blurWidth` is a working copy, reset here each frame, because Gather may double it. The public
  // setting only gets the lower limit.
  blurWidth = MaxBlurSize = std::max(MaxBlurSize, 0.1f);
  FocalSize = Mathf::Clamp(FocalSize, 0, 2);
  main->SetVector("_Curve", {1, FocalSize, Aperture / 10, FocalDistance(*OwnCamera(), FocusObject, FocalLength)});
  if (VisualizeFocus) {
    // Shows the mask with the widened foreground, as Gather uses it, whatever the blur type is.
    WriteCircleOfConfusion(source, true);
    Graphics::Blit(source, destination, main, 16);
  } else if (BlurType == ScatteredBokeh && bokeh) {
    // The scatter methods treat the foreground separately, so it is not widened in the alpha here.
    WriteCircleOfConfusion(source, false);
    HighResolution ? ScatterAtFullSize(source, destination) : ScatterAtHalfSize(source, destination);
  } else {
    Gather(source, destination);
  }
}

void ScatterDofFx::ScatterAtFullSize(Picture source, Picture destination) {
  const TemporaryTexture rest = Halved(source, 0), blurred = Halved(source, 0);
  const TemporaryTexture surroundings = Halved(source, 1), foreground = Halved(source, 1);
  // Uses `foreground` as scratch space, so it must come before the line that fills it with the
  // real foreground.
  BlurSurroundings(source, surroundings, foreground);
  if (NearBlur) Graphics::Blit(source, foreground, main, 4);
  // Without NearBlur the picture `foreground` holds only leftovers from the previous step, so an
  // empty reference is passed instead.
  CollectBokeh(source, rest, surroundings, NearBlur ? Ref<RenderTexture>(foreground) : nullptr);
  // `surroundings` has done its work in CollectBokeh and becomes scratch space here.
  if (NearBlur) AddForeground(foreground, surroundings, rest);
  // `blurred` gets this content first, as pass 21 below then draws into it.
  Graphics::Blit(rest, blurred, main, 20);
  // The source takes the half-finished blur. This is possible because its content has already
  // moved to `rest`.
  BlurAlong(Sideways(blurWidth), rest, source, main, 5);
  BlurAlong(Upwards(blurWidth), source, blurred, main, 21);
  // The points go on top after the blur, so that they keep their sharp shape.
  DrawBokeh(blurred, 2);
  Graphics::Blit(blurred, destination);
}

void ScatterDofFx::ScatterAtHalfSize(Picture source, Picture destination) {
  const TemporaryTexture half = Halved(source, 1), blurred = Halved(source, 1), surroundings = Halved(source, 2);
  source->FilterMode = FilterMode::Bilinear;
  Graphics::Blit(source, half, main, 6);
  BlurSurroundings(half, surroundings, Halved(source, 2));
  // Stays empty without NearBlur, and CollectBokeh and Combine then bind no foreground.
  TemporaryTexture foreground;
  if (NearBlur) foreground = TemporaryTexture::Drawn(source, FxSize::Of(half), source->Format(), main, 4);
  CollectBokeh(half, blurred, surroundings, foreground);
  // `half` can be overwritten here, because CollectBokeh has already moved its content to
  // `blurred`. The next blur reuses it again.
  if (NearBlur) AddForeground(foreground, half, blurred);
  BlurAlong(Sideways(blurWidth), blurred, half, main, 5);
  BlurAlong(Upwards(blurWidth), half, blurred, main, 5);
  DrawBokeh(blurred, 1);
  Combine(source, destination, blurred, foreground, 9);
}

void ScatterDofFx::Gather(Picture source, Picture destination) {
  source->FilterMode = FilterMode::Bilinear;
  // Must precede WriteCircleOfConfusion, which derives the widening of the foreground from this
  // width.
  if (HighResolution) blurWidth *= 2;
  WriteCircleOfConfusion(source, true);
  const int pass = BlurSampleCount == 1 || BlurSampleCount == 2 ? 17 : 11;
  // Draws straight to the destination at full size, while the other way blurs a half-size copy and
  // combines it with the source.
  if (HighResolution) return BlurAlong({0, blurWidth, 0.025f, blurWidth}, source, destination, main, pass);
  main->SetVector(BlurOffsetsId, {0, blurWidth, 0.1f, blurWidth});
  auto blurred = TemporaryTexture::Drawn(source, FxSize::Of(source) >> 1, source->Format(), main, 6);
  blurred.Filter(main, pass);
  Combine(source, destination, blurred, {}, BlurSampleCount == 2 ? 18 : 12);
}

/// Writes the circle of confusion to the alpha of the picture.
void ScatterDofFx::WriteCircleOfConfusion(Picture target, bool dilatesForeground) {
  // Unbinds the texture of an earlier draw, so that the passes below do not read a foreground that
  // no longer applies.
  main->SetTexture("_Foreground", {});
  if (!NearBlur || !dilatesForeground) return Graphics::Blit(target, target, main, 0);
  // The foreground is widened at half size: blurred vertically, then horizontally, by the part of
  // the blur width that ForegroundOverlap sets. It must live until the last blit, which reads it.
  auto foreground = TemporaryTexture::Drawn(target, FxSize::Of(target) / 2, target->Format(), main, 4);
  BlurAlong(Upwards(blurWidth * ForegroundOverlap), foreground, main, 2);
  BlurAlong(Sideways(blurWidth * ForegroundOverlap), foreground, main, 2);
  main->SetTexture("_Foreground", foreground);
  Graphics::Blit(target, target, main, 13);
}

void ScatterDofFx::BlurSurroundings(Picture from, Picture blurred, Picture spare) {
  // Pass 15 brings the picture to the size of `blurred`. Two blurs then go through `spare` and
  // back, so the result is in `blurred` and the old content of `spare` is lost.
  Graphics::Blit(from, blurred, main, 15);
  BlurAlong(Upwards(1.5f), blurred, spare, main, 19);
  BlurAlong(Sideways(1.5f), spare, blurred, main, 19);
}

/// Removes pixels that are much brighter than their surroundings from the picture, and collects them as points.
void ScatterDofFx::CollectBokeh(Picture from, Picture to, Picture surroundings, Picture foreground) {
  bokeh->SetTexture("_Surroundings", surroundings);
  bokeh->SetFloat("_SpawnHeuristic", SpawnHeuristic);
  // The threshold is limited to 0.005 to 4 for the shader only, and the public field keeps its
  // value.
  bokeh->SetVector("_Settings", {BokehScale, BokehIntensity, Mathf::Clamp(BokehThreshold, 0.005f, 4), blurWidth});
  bokeh->SetTexture("_Foreground", foreground);
  // Lets the shader append points while it draws. The slot has to match the one in the shader.
  Graphics::SetRandomWriteTarget(1, points);
  Graphics::Blit(from, to, bokeh, 0);
  // The buffer must be unbound for writing before DrawBokeh reads it.
  Graphics::ClearRandomWriteTargets();
}

void ScatterDofFx::AddForeground(Picture foreground, Picture spare, Picture to) {
  // The blur goes through `spare` and back, so `foreground` ends up blurred and `spare` loses its
  // content.
  BlurAlong(Upwards(blurWidth * ForegroundOverlap), foreground, spare, main, 2);
  BlurAlong(Sideways(blurWidth * ForegroundOverlap), spare, foreground, main, 2);
  Graphics::Blit(foreground, to, main, 3);
}

void ScatterDofFx::DrawBokeh(Picture target, int pass) {
  Graphics::SetRenderTarget(target);
  // Copies the number of collected points into the first draw argument on the graphics card, so
  // the processor does not have to wait and read it back.
  ComputeBuffer::CopyCount(points, drawArguments, 0);
  bokeh->SetBuffer("_Points", points);
  bokeh->SetMainTexture(BokehTexture);
  bokeh->SetVector("_Screen", Vector3(target->TexelSize(), blurWidth));
  Graphics::DrawProceduralIndirect(bokeh, pass, Topology::Points, drawArguments);
}

void ScatterDofFx::Combine(Picture source, Picture destination, Picture blurred, Picture foreground, int pass) {
  main->SetTexture("_Blurred", blurred);
  main->SetTexture("_Foreground", foreground);
  // Converts the width to pixels of the source: with a blurred picture of half the width, the
  // reach is twice the blur width.
  const float reach = static_cast<float>(source->Width()) / blurred->Width() * blurWidth;
  BlurAlong(Vector4::One * reach, source, destination, main, pass);
}

bool QuadBokehDofFx::PrepareResources() {
  ProbeSupport(true);
  MakeMaterials({{BlurShader, blur}, {MainShader, main}});
  // The bokeh material is optional. Without it the effect still runs, and AddBokeh returns at
  // once.
  if (Bokeh && IsUsable(BokehShader)) MakeMaterials({{BokehShader, bokeh}});
  return ReportSupport();
}

void QuadBokehDofFx::OnEnable() {
  BlitFxBase::OnEnable();
  OwnCamera()->DepthTextureMode |= DepthTexture::Depth;
}

void QuadBokehDofFx::OnDisable() { QuadSpriteMeshes::Release(); }

void QuadBokehDofFx::Render(Picture source, Picture destination) {
  Smoothness = std::max(Smoothness, 0.1f);
  // Turns the setting itself off if the shader is not usable, so that Allocate reserves no bokeh
  // pictures.
  Bokeh = Bokeh && IsUsable(BokehShader);
  SetFocus(FxSize::Of(source));
  // Nothing can lie in front of a focal point at the near plane, so the foreground steps are
  // skipped there.
  const bool blursForeground = Quality > 1 && FocalPoint > OwnCamera()->NearClipPlane + Mathf::Epsilon;
  const Tiers tiers = Allocate(FxSize::Of(source), blursForeground);
  source->FilterMode = FilterMode::Bilinear;
  // With a foreground to blur, the finished background goes to an intermediate picture that
  // BlurForeground reads. Otherwise it goes straight to the destination.
  BlurBackground(source, blursForeground ? tiers.Foreground : destination, tiers);
  if (blursForeground) BlurForeground(source, destination, tiers);
}

void QuadBokehDofFx::SetFocus(FxSize size) {
  const Camera& camera = *OwnCamera();
  const float distance = FocalDistance(camera, FocusObject, SimpleMode ? FocalPoint : FocalZDistance);
  // In simple mode both sides of the focus get the same slope: a focal depth of 0.01 and a
  // smoothness of 0.5 give 1 / 0.005 = 200.
  const Vector2 curve = SimpleMode ? Vector2::One / (distance * Smoothness) : Vector2(FocalZStartCurve, FocalZEndCurve);
  widthOverHeight = size.Aspect();
  main->SetFloat("_ForegroundExtrude", ForegroundBlurExtrude);
  main->SetVector("_Curve",
                  {curve.X, curve.Y, FocalSize / (camera.FarClipPlane - camera.NearClipPlane) * 0.5f, distance});
  main->SetVector("_InverseSize", Vector3(Vector2::One / size.AsVector()));
}

QuadBokehDofFx::Tiers QuadBokehDofFx::Allocate(FxSize size, bool blursForeground) const {
  // Resolutions 3 and 4 halve the medium pictures, and 2 and 4 halve the low one once more. The
  // dividers for medium and low are thus 1 and 2 for resolution 2, 2 and 2 for 3, and 2 and 4 for
  // 4.
  const int divider = Resolution == 3 || Resolution == 4 ? 2 : 1;
  const int lowDivider = Resolution == 2 || Resolution == 4 ? divider * 2 : divider;
  Tiers tiers{.Medium = TemporaryTexture(size / divider),
              .Defocus = TemporaryTexture(size / divider),
              .Low = TemporaryTexture(size / lowDivider)};
  // Pictures that are not needed stay empty, so later steps must test the same conditions before
  // using them.
  if (blursForeground) tiers.Foreground = TemporaryTexture(size);
  if (Bokeh) {
    const FxSize small = size / lowDivider / BokehDownsample;
    tiers.Sprites = TemporaryTexture(small, RenderTextureFormat::ARGBHalf);
    tiers.BrightPixels = TemporaryTexture(small, RenderTextureFormat::ARGBHalf);
    FxGraphicsUtil::ClearTarget(tiers.BrightPixels, Color::Clear);
  }
  return tiers;
}

void QuadBokehDofFx::BlurBackground(Picture source, Picture destination, const Tiers& tiers) {
  Graphics::Blit(source, source, main, 3);
  Downsample(source, tiers.Medium);
  // Blurs in place, and the result is the basis for the low tier in both branches below.
  Blur(tiers.Medium, tiers.Medium, 1, 4, MaxBlurSpread);
  if (DrawsBokeh()) {
    // Also copies the medium picture to the low one, which is why this branch has no Downsample.
    PickBrightPixels({BokehContrastThreshold, BokehLuminanceThreshold, 0.95f}, tiers);
    Blur(tiers.Low, tiers.Low, Blurriness, 0, MaxBlurSpread * BokehExtraBlur);
  } else {
    Downsample(tiers.Medium, tiers.Low);
    Blur(tiers.Low, tiers.Low, Blurriness, 0, MaxBlurSpread);
  }
  blur->SetTexture("_TapLow", tiers.Low);
  blur->SetTexture("_TapMedium", tiers.Medium);
  // The blit needs no source, because the pass reads the two pictures bound above.
  Graphics::Blit({}, tiers.Defocus, blur, 3);
  // The sprites are added before the defocused picture is bound, so they are mixed into the
  // background with it.
  if (DrawsBokeh()) AddBokeh(tiers, tiers.Defocus);
  main->SetTexture("_TapLowBackground", tiers.Defocus);
  main->SetTexture("_TapMedium", tiers.Medium);
  Graphics::Blit(source, destination, main, Visualize ? 2 : 0);
}

void QuadBokehDofFx::BlurForeground(Picture source, Picture destination, const Tiers& tiers) {
  // Rebuilds the source from the finished background, so BlurForeground has to run after
  // BlurBackground.
  Graphics::Blit(tiers.Foreground, source, main, 5);
  Downsample(source, tiers.Medium);
  BlurNear(tiers.Medium, tiers.Medium, 1, 2, MaxBlurSpread);
  if (DrawsBokeh()) {
    // Half the contrast threshold of the background lets more foreground pixels become bokeh.
    PickBrightPixels({BokehContrastThreshold * 0.5f, BokehLuminanceThreshold}, tiers);
    BlurNear(tiers.Low, tiers.Low, Blurriness, 1, MaxBlurSpread * BokehExtraBlur);
  } else {
    BlurNear(tiers.Medium, tiers.Low, Blurriness, 1, MaxBlurSpread);
  }
  Graphics::Blit(tiers.Low, tiers.Defocus);
  main->SetTexture("_TapLowForeground", tiers.Defocus);
  Graphics::Blit(source, destination, main, Visualize ? 1 : 4);
  // Foreground sprites go directly onto the finished picture, so this must follow the blit to the
  // destination.
  if (DrawsBokeh()) AddBokeh(tiers, destination);
}

void QuadBokehDofFx::PickBrightPixels(const Vector4& thresholds, const Tiers& tiers) {
  main->SetVector("_Threshold", thresholds);
  Graphics::Blit(tiers.Medium, tiers.BrightPixels, main, 11);
  Graphics::Blit(tiers.Medium, tiers.Low);
}

void QuadBokehDofFx::Downsample(Picture from, Picture to) {
  // Uses the pixel size of the target, which replaces the one that SetFocus stored for the full
  // source.
  main->SetVector("_InverseSize", Vector3(to->TexelSize()));
  Graphics::Blit(from, to, main, 6);
}

/// The first round blurs vertically and horizontally, the second along both diagonals, which gives a hexagon. The third
/// round repeats the first. There are at most three.
void QuadBokehDofFx::Blur(Picture from, Picture to, int rounds, int pass, float spread) {
  const TemporaryTexture between(FxSize::Of(to));
  // The horizontal step is divided by the aspect, so both steps cover the same number of pixels.
  const float x = spread / widthOverHeight * BlurBasePixel, y = spread * BlurBasePixel;
  auto blurPair = [&](Picture start, const Vector4& first, const Vector4& second) {
    // `from` is read completely into `between` before `to` is written, so callers may pass the
    // same picture for both.
    BlurAlong(first, start, between, blur, pass);
    BlurAlong(second, between, to, blur, pass);
  };
  blurPair(from, {0, y}, {x, 0});
  if (rounds > 1) blurPair(to, {x, y}, {x, -y});
  if (rounds > 2) blurPair(to, {0, y}, {x, 0});
}

void QuadBokehDofFx::BlurNear(Picture from, Picture to, int rounds, int pass, float spread) {
  // Binds the picture before the blur, for the passes used on the foreground.
  blur->SetTexture("_TapHigh", from);
  Blur(from, to, rounds, pass, spread);
}

void QuadBokehDofFx::AddBokeh(const Tiers& tiers, Picture to) {
  // The material may be missing even though bokeh is wanted, for example if it was switched on
  // after PrepareResources ran.
  if (!bokeh) return;
  const FxSize size = FxSize::Of(tiers.BrightPixels);
  // The screen is 2 units wide in clip space, so 2 / width is one pixel: about 0.0042 at 480
  // pixels. The second part grows with the blur, and the height is multiplied by the aspect to
  // keep sprites undistorted.
  const float scale = 2.0f / size.Width + BokehScale * MaxBlurSpread * BokehExtraBlur * BlurBasePixel;
  FxGraphicsUtil::ClearTarget(tiers.Sprites, Color::Clear);
  // Each sprite should take the colour of one pixel without mixing in its neighbours. The bilinear
  // filter is restored at the end.
  tiers.BrightPixels->FilterMode = FilterMode::Point;
  bokeh->SetTexture("_Source", tiers.BrightPixels);
  bokeh->SetMainTexture(BokehTexture);
  bokeh->SetVector("_Scale", {scale, scale * size.Aspect(), 0.5f, 0.5f * size.Aspect()});
  bokeh->SetFloat("_Intensity", BokehIntensity);
  // The meshes are requested for the size of the picture with the bright pixels, and all of them
  // are drawn into the cleared sprite picture set as target above.
  for (const Ref<Mesh>& mesh : QuadSpriteMeshes::GetMeshes(size.Width, size.Height)) {
    Graphics::DrawMeshNow(mesh, Matrix4x4::Identity, bokeh, 0);
  }
  Graphics::Blit(tiers.Sprites, to, main, 8);
  tiers.BrightPixels->FilterMode = FilterMode::Bilinear;
}

}  // namespace game
