/*
 * Checks a designer's lookup table and hands it to the composite material, or draws it in a corner
 * for inspection.
 */
#include "render/postfx/stack/custom_lut.h"

namespace game {
namespace {

namespace Ids {
const PropertyId Table = "_CustomLut", Settings = "_CustomLutSettings";
}

}  // namespace

bool CustomLutFx::Active() const {
  const Ref<Texture>& table = Settings().LookupTexture;
  // Requires a width of the height squared, such as 256 x 16; the null check must precede the
  // size.
  return PostFxEffect::Active() && table && Settings().Contribution > 0 &&
         table->Height() == TruncToInt32(std::sqrt(table->Width()));
}

void CustomLutFx::Prepare(Material& material) {
  const Ref<Texture>& table = Settings().LookupTexture;
  material.EnableKeyword("CUSTOM_LUT");
  material.SetTexture(Ids::Table, table);
  material.SetVector(Ids::Settings, {{table->TexelSize(), table->Height() - 1.0f}, Settings().Contribution});
}

void CustomLutFx::DrawOnScreen() const {
  if (Settings().LookupTexture) Context().DrawInCorner(Settings().LookupTexture);
}

}  // namespace game
