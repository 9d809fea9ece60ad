#pragma once

#include "framework/framework.h"
#include "platform/core/color.h"

namespace platform {
class Graphic;
}

namespace game {

struct PaletteEntry {
  platform::Color Color;
  int Id = 0;
  bool OverrideAlpha = false, OverrideRgb = false;  // which channels of the original colour are replaced
  RECORD(Color, Id, OverrideAlpha, OverrideRgb)
};

/// Holds colours with ids.
class ColorPalette : public DataAsset {
 public:
  std::vector<PaletteEntry> Entries;
  FIELDS(DataAsset, Entries)

  void Rebuild();  // call after a change of `Entries`; throws DuplicateKeyError
  void OnLoaded() override { Rebuild(); }
  Color ApplyTo(int id, Color color) const;  // returns `color` for an unknown id
  Color TryGetColor(int id) const;           // channels that are not replaced are NaN

 private:
  OrderedMap<int, PaletteEntry> map;
};

/// Refers to a colour of a palette.
struct PaletteColorRef {
  Ref<ColorPalette> Palette;
  int Id = 0;
  RECORD(Palette, Id)

  platform::Color Resolve(const platform::Color& original) const { return Palette->ApplyTo(Id, original); }
  platform::Color Color() const { return Resolve(platform::Color::White); }
  static platform::Color ColorChecked(const PaletteColorRef& reference) { return reference.Color(); }
};

/// Tints the graphics of its object once, at the start.
class PaletteGraphicTint : public Behaviour {
 public:
  Ref<ColorPalette> Palette;
  int Id = 0;
  bool IncludeChildren = false;
  FIELDS(Behaviour, Palette, Id, IncludeChildren)

  void Apply(const Ref<ColorPalette>& palette);
  void ApplyTo(const Ref<Graphic>& graphic, const Ref<ColorPalette>& palette);
  void Start() override;
};

}  // namespace game
