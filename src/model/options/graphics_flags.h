#pragma once

#include "framework/component.h"

namespace game {

/// The switches of the graphics page. On the entity of the options.
struct GraphicsFlags : PlainComponent {
  bool Custom = false;  // uses the player's own choices, not those of the quality level
  bool Occlusion = false, Glow = false, Fringe = false, Grain = false, Vignette = false;
  bool ShowFrameRate = false;
  FIELDS(PlainComponent, Custom, Occlusion, Glow, Fringe, Grain, Vignette, ShowFrameRate)

  static constexpr std::array All{&GraphicsFlags::Custom,       &GraphicsFlags::Occlusion, &GraphicsFlags::Glow,
                                  &GraphicsFlags::Fringe,       &GraphicsFlags::Grain,     &GraphicsFlags::Vignette,
                                  &GraphicsFlags::ShowFrameRate};
  bool& At(int index) { return this->*platform::At(All, index); }
};

/// Keys of the switches in the preferences. The seventh is no longer used. The eighth keeps its value when a new
/// version resets the settings.
inline constexpr std::array<std::string_view, 8> GraphicsFlagsKeys{
    "graphics.custom", "graphics.occlusion", "graphics.glow",       "graphics.fringe",
    "graphics.grain",  "graphics.vignette",  "graphics.sharpening", "graphics.showFrameRate"};

}  // namespace game
