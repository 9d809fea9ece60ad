/*
 * Looks up colour overrides by id in a map built from the entry list and applies them channel by
 * channel to a given colour, which the tint component reads from a graphic and writes back.
 */
#include "ui/looks/color_palette.h"

#include "platform/machine/application.h"
#include "platform/ui/graphic.h"

namespace game {

void ColorPalette::Rebuild() {
  map.clear();
  for (const PaletteEntry& entry : Entries) map.Add(entry.Id, entry);
}

Color ColorPalette::ApplyTo(int id, Color color) const {
  const PaletteEntry* entry = map.Find(id);
  if (!entry) return color;
  if (entry->OverrideRgb) color = {entry->Color.R, entry->Color.G, entry->Color.B, color.A};
  if (entry->OverrideAlpha) color.A = entry->Color.A;
  return color;
}

Color ColorPalette::TryGetColor(int id) const {
  // NaN marks what no entry replaced: one that overrides only alpha, with 0.5, yields NaN, NaN,
  // NaN, 0.5.
  constexpr float None = std::numeric_limits<float>::quiet_NaN();
  return ApplyTo(id, {None, None, None, None});
}

void PaletteGraphicTint::Start() {
  Apply(Palette);
  // Only this component goes; its object and the tinted graphics stay.
  if (Application::IsPlaying()) Destroy(this);
}

void PaletteGraphicTint::Apply(const Ref<ColorPalette>& palette) {
  if (!IncludeChildren) return ApplyTo(GetComponent<Graphic>(), palette);
  for (auto& graphic : GetComponentsInChildren<Graphic>()) ApplyTo(graphic, palette);
}

void PaletteGraphicTint::ApplyTo(const Ref<Graphic>& graphic, const Ref<ColorPalette>& palette) {
  graphic->SetColor(palette->ApplyTo(Id, graphic->Color()));
}

}  // namespace game
