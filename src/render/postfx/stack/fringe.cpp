/*
 * Gives the composite material what it needs to separate colours: a strength and a spectrum
 * texture. The texture comes from the settings or, if none is set there, from a strip of three
 * pixels that is built on first use and then reused.
 */
#include "render/postfx/stack/fringe.h"

namespace game {
namespace {

namespace Ids {
const PropertyId Amount = "_FringeAmount", Spectrum = "_FringeSpectrum";
}

}  // namespace

void FringeFx::Prepare(Material& material) {
  material.EnableKeyword("FRINGE");
  // An Intensity of 1 reaches the shader as 0.03.
  material.SetFloat(Ids::Amount, Settings().Intensity * 0.03f);
  material.SetTexture(Ids::Spectrum, Settings().SpectrumTexture ? Settings().SpectrumTexture : OwnSpectrum());
}

Ref<Texture> FringeFx::OwnSpectrum() {
  if (ownSpectrum) return ownSpectrum;
  ownSpectrum = New<Texture2D>(3, 1, TextureFormat::RGB24, false);
  ownSpectrum->SetName("Fringe spectrum");
  ownSpectrum->WrapMode = WrapMode::Clamp;
  ownSpectrum->AnisoLevel = 0;
  ownSpectrum->HideFlags = FxHideFlags::NotSaved;
  ownSpectrum->SetPixels(std::array{Color::Red, Color::Green, Color::Blue});
  ownSpectrum->Apply();
  return ownSpectrum;
}

}  // namespace game
