#pragma once

#include "platform/graphics/property_values.h"

namespace game {

/// Shader properties of vehicle materials, which all their effects use.
struct PaintShaderIds {
  using Id = platform::PropertyId;

  static inline const Id PatternTexture = "_PaintPattern";
  static inline const Id SecondTexture = "_PaintSecond";
  static inline const Id PaintColor = "_PaintColor";
  static inline const Id PaintFloat = "_PaintFloat";
  static inline const Id SecondTextureFloat = "_PaintSecondFloat";
  // The value -1 switches these two numbers off.
  static inline const Id OptionalFloatA = "_PaintOptionalA", OptionalFloatB = "_PaintOptionalB";
  static inline const Id SecondTextureOn = "_PaintSecondOn";
  static inline const Id PaintIntValue = "_PaintInt";
  static inline const Id FadeProgress = "_FadeProgress";
  static inline const Id TrackScroll = "_TrackScroll";
  static inline const Id EffectFloat = "_EffectFloat";  // strength of a material effect, 0 to 1
  static inline const Id ExtraColor = "_PaintExtraColor";
  static inline const Id ExtraFloat = "_PaintExtra";

  static constexpr const char* PaintKeyword = "PAINT";
};

}  // namespace game
