#pragma once

#include "platform/core/engine_event.h"
#include "platform/core/object.h"

namespace platform {

enum class FontStyle { Normal, Bold, Italic, BoldAndItalic };

/// Row by row. Also how a layout group aligns its children.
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

/// A typeface by name. All have the letters of the `Typeface`; one shows them equally wide.
class Font : public Object {
 public:
  static constexpr std::string_view Monospace = "Monospace";
  FIELDS(Object)
  static Ref<Font> FromSystem(const std::string& name);
  static EngineEvent<Ref<Font>>& TextureRebuilt();  // its letters moved inside of its texture
};

}  // namespace platform
