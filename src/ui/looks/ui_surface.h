#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"

namespace game {

/// Defines the colours of all screens, and gives objects a coloured background.
struct UiSurface {
  // Backgrounds, from the back to the front.
  static constexpr Color Ground = Color32(0x0F, 0x17, 0x20), Surface = Color32(0x1B, 0x28, 0x36),
                         Raised = Color32(0x26, 0x38, 0x4B), Hovered = Color32(0x31, 0x48, 0x5F),
                         Line = Color32(0x3A, 0x50, 0x68);
  static constexpr Color Shade{Ground.R, Ground.G, Ground.B, 0.85f};  // dims the screen behind a window
  static constexpr Color Text = Color32(0xE8, 0xEE, 0xF4), QuietText = Color32(0x9D, 0xB0, 0xC3);
  static constexpr Color Main = Color32(0xF2, 0xA9, 0x3B),
                         TextOnMain = Color32(0x14, 0x10, 0x0A);  // for main buttons and chosen controls
  static constexpr Color Own = Color32(0x7E, 0xD9, 0x57), Friend = Color32(0x4D, 0xA3, 0xFF),
                         Foe = Color32(0xFF, 0x5A, 0x4D);
  static constexpr Color Coins = Color32(0xF5, 0xC5, 0x42), Gems = Color32(0x37, 0xD0, 0xC0),
                         Warning = Color32(0xFF, 0x8A, 0x3D);

  static Ref<Image> Page(GameObject& object);     // opaque background of a page
  static Ref<Image> Window(GameObject& object);   // background of a window, panel or list
  static Ref<Image> Control(GameObject& object);  // background of a control, or of a card on a window
  static void Frame(GameObject& object, const Color& color,
                    float width = 2);  // lines along the edges; the inside is transparent
};

/// Font sizes for a screen height of 1080.
struct TextSize {
  static constexpr float Note = 14, Plain = 18, Button = 22, Title = 32, Figure = 48;
};

/// Distances for a screen height of 1080.
struct Gap {
  static constexpr float Small = 8;    // between buttons or rows
  static constexpr float Inside = 16;  // from the edge of a box to its content
  static constexpr float Groups = 24;
  static constexpr float Edge = 32;  // from the edge of the screen
};

}  // namespace game
