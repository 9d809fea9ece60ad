#pragma once

#include "platform/core/engine_event.h"
#include "platform/core/object.h"

namespace platform {

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

/// Aligns a text, or the children of a layout group. The values go row by row from the upper left.
enum class TextAnchor {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

/// Represents a font by its name. All fonts have the letters of `Typeface`, but `Monospace` has equal widths.
class Font : public Object {
 public:
  static constexpr std::string_view Monospace = "Monospace";
  FIELDS(Object)
  static Ref<Font> FromSystem(const std::string& name);
  static EngineEvent<Ref<Font>>& TextureRebuilt();  // called when letters have moved inside the font's texture
};

}  // namespace platform
