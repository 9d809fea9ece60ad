#pragma once

#include "platform/ui/maskable_graphic.h"
#include "ui/looks/color_palette.h"

namespace platform {
class Sprite;
}

namespace game {

/// A bar of segments with a frame from a sprite with borders. One segment can be wider and partly filled.
class SlicedSegmentBar : public MaskableGraphic {
 public:
  float SegmentSpacing = 2;  // pixels
  int SegmentCount = 30;
  int CurrentIndex = 0;
  int FullCount = 0;  // number of full segments at the start
  float CurrentWidthFactor = 30;
  float CurrentFill = 1;
  Ref<platform::Sprite> Sprite;
  PaletteColorRef ColourFull, ColourCurrent, ColourEmpty, FrameColour;
  FIELDS(MaskableGraphic, SegmentSpacing, SegmentCount, CurrentIndex, FullCount, CurrentWidthFactor, CurrentFill,
         Sprite, ColourFull, ColourCurrent, ColourEmpty, FrameColour)

  Ref<Texture> MainTexture() const override;
  float PixelsPerUnit() const;
  void UpdateMaterial() override;
  void OnPopulateMesh(VertexHelper& mesh) override;
};

}  // namespace game
