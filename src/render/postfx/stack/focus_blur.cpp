/*
 * Simulates a thin lens: it computes a blur circle for each pixel, blurs the picture at half size,
 * and hands both results to the composite material. When temporal blending is active, the circles
 * are first mixed with those of the last frame, which the effect keeps in a texture of its own. In
 * the focus view, the composite gets just the lens values and a keyword.
 */
#include "render/postfx/stack/focus_blur.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

constexpr float FilmHeight = 0.024f;  // metres

const bool hasShader = DefineFxShaders({{"FocusBlur", 8}});

namespace Ids {
const PropertyId Blurred = "_FocusBlurred", CompositeCoc = "_FocusCoc", Lens = "_FocusLens";
const PropertyId Distance = "_Distance", Coefficient = "_Coefficient", MaxCoc = "_MaxCoc";
const PropertyId InverseMaxCoc = "_InverseMaxCoc", InverseAspect = "_InverseAspect", Coc = "_Coc";
const PropertyId Temporal = "_Temporal";
}  // namespace Ids

}  // namespace

bool FocusBlurFx::Active() const { return PostFxEffect::Active() && FxGraphicsUtil::Supports(Format::ARGBHalf); }

float FocusBlurFx::FocalLength() const {
  if (!Settings().UseCameraFov) return Settings().FocalLength / 1000;
  // Half the film height over the tangent of half the viewing angle: 60 degrees give 0.012 /
  // 0.577, about 0.021 metres.
  return FilmHeight / 2 / std::tan(Context().Camera->FieldOfView * Mathf::Deg2Rad * 0.5f);
}

float FocusBlurFx::MaxCocRadius(int height) const {
  // A share of the picture's height. Kernel size 2 at 1080 lines gives 14 / 1080, about 0.013; at
  // 200 lines, 0.07 is cut to 0.05.
  return std::min((static_cast<float>(Settings().KernelSize) * 4 + 6) / static_cast<float>(height), 0.05f);
}

bool FocusBlurFx::HistoryMatches(FxSize size) const {
  return cocHistory && cocHistory->IsCreated() && FxSize::Of(cocHistory) == size;
}

void FocusBlurFx::Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite, bool temporalActive,
                          Vector2 jitter, float blending) {
  FxTextureCache& textures = *Context().Textures;
  const FxSize size = Context().Size();
  Ref<Material> material = Context().MaterialOf("FocusBlur");
  const Vector4 lens = SetLens(*material, FxSize::Of(source));

  const Format cocFormat = FxGraphicsUtil::FirstSupported({Format::R8, Format::RHalf});
  Ref<RenderTexture> coc = textures.Get(size, 0, cocFormat, RenderTextureReadWrite::Linear);
  Graphics::Blit({}, coc, material, 0);
  if (temporalActive) coc = Steadied(coc, material, jitter, blending);

  Ref<RenderTexture> blurred = textures.Get(size / 2, 0, Format::ARGBHalf);
  material->SetTexture(Ids::Coc, coc);
  Graphics::Blit(source, blurred, material, 2);
  Ref<RenderTexture> bokeh = textures.Get(size / 2, 0, Format::ARGBHalf);
  // Passes 3 to 6 belong to the kernel sizes 0 to 3, between the prefilter in pass 2 and the final
  // blur in pass 7.
  Graphics::Blit(blurred, bokeh, material, Settings().KernelSize + 3);
  Graphics::Blit(bokeh, blurred, material, 7);

  composite->SetVector(Ids::Lens, lens);
  if (Context().ShowsView(DebugViewFxSettings::FocusPlane)) {
    composite->EnableKeyword("FOCUS_VIEW");
    Context().Interrupt();
  } else {
    composite->SetTexture(Ids::Blurred, blurred);
    composite->SetTexture(Ids::CompositeCoc, coc);
    composite->EnableKeyword("FOCUS_BLUR");
  }
  // Only this texture is finished with; the composite material may still refer to the other two.
  textures.Release(bokeh);
}

/// Gives the material the values of the lens. Returns the focus distance, the blur coefficient and the largest radius.
Vector4 FocusBlurFx::SetLens(Material& material, FxSize size) const {
  const float f = FocalLength(), distance = std::max(Settings().FocusDistance, f);
  // For a focal length of 0.05, a distance of 10 and an aperture of 5.6, this is 0.0025 / 2.675,
  // about 0.00093.
  const float coefficient = f * f / ((distance - f) * Settings().Aperture * FilmHeight * 2);
  const float maxCoc = MaxCocRadius(size.Height);
  material.SetFloat(Ids::Distance, distance);
  material.SetFloat(Ids::Coefficient, coefficient);
  material.SetFloat(Ids::MaxCoc, maxCoc);
  material.SetFloat(Ids::InverseMaxCoc, 1 / maxCoc);
  material.SetFloat(Ids::InverseAspect, 1 / size.Aspect());
  return {distance, coefficient, maxCoc};
}

/// Blends the blur circles with the last frame's circles, because the jitter makes the depth vary.
Ref<RenderTexture> FocusBlurFx::Steadied(const Ref<RenderTexture>& coc, const Ref<Material>& material, Vector2 jitter,
                                         float blending) {
  material->SetTexture(Ids::Coc, coc);
  // Without a history of the same size, a weight of 0 keeps old circles out of the result.
  material->SetVector(Ids::Temporal, Vector3(jitter, HistoryMatches(Context().Size()) ? blending : 0));
  TemporaryTexture filtered(Context().Size(), coc->Format(), RenderTextureReadWrite::Linear);
  Graphics::Blit(cocHistory, filtered, material, 1);
  // The input goes back to the cache only after the blit has read it. The caller continues with
  // the history texture, which this effect owns and must not release to the cache.
  Context().Textures->Release(coc);
  cocHistory = std::move(filtered);
  return cocHistory;
}

}  // namespace game
