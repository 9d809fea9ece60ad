#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// Properties of the shaders BloomFlare and BloomFlareComposite.
struct BloomFlareIds {
  using List = std::vector<PropertyId>;
  static List Numbered(const std::string& prefix, int count);

  PropertyId Range = "_Range", Threshold = "_Threshold";  // used by BloomFlare and BloomFlareComposite

  PropertyId Mask = "_Mask", BlurSpread = "_BlurSpread", HistoryBlend = "_HistoryBlend", Streak = "_Streak";
  List Auxiliary = Numbered("_Auxiliary", 8), Taps = Numbered("_Tap", 16);
  List GlareWeights = Numbered("_GlareWeights", 4), GlareOffsets = Numbered("_GlareOffsets", 4);
  PropertyId Ramp = "_Ramp", RampColorA = "_RampColorA", RampColorB = "_RampColorB";
  PropertyId RampFloatA = "_RampFloatA", RampFloatB = "_RampFloatB";

  PropertyId BloomMix = "_BloomMix", SourceMix = "_SourceMix";  // this and all below: used by the final pass
  List Levels = Numbered("_Level", 6), LevelWeights = Numbered("_LevelWeight", 8);
  List LevelParametersA = Numbered("_LevelA", 8), LevelParametersB = Numbered("_LevelB", 8);
  PropertyId Lens = "_Lens", LensIntensity = "_LensIntensity", RampResult = "_RampResult", Glare = "_Glare";
  PropertyId Starburst = "_Starburst", StarburstRotation = "_StarburstRotation";
  PropertyId StarburstIntensity = "_StarburstIntensity";
};

/// Functions of the effect and its stages, mainly for the temporary textures of a frame.
struct BloomFlareShared {
  static inline const std::string HdrKeyword = "BLOOM_HDR", TagName = "BloomLevels", TagValue = "Six";
  static constexpr auto ReadWrite = RenderTextureReadWrite::SRGB;
  static inline PerRun<RenderTextureFormat> Format = RenderTextureFormat::DefaultHDR;

  static const BloomFlareIds& InitPropertyIds();  // looks up the ids at the first call

  static Ref<RenderTexture> GetTemporary(FxSize size);
  static void Release(const Ref<RenderTexture>& texture);  // ignores textures that `GetTemporary` did not create
  static void ReleaseAll();

  static void SetKeyword(const Ref<Material>& material, const std::string& keyword, bool on);
  static void Log(std::string_view text, int level);  // 0 information, 1 warning, 2 error
  static Gradient Spectrum();                         // white, blue, green, yellow, red
};

struct BloomFlareVersion {
  int Major = 1, Minor = 1, Patch = 2;

  static BloomFlareVersion Current() { return {}; }
  static std::string CurrentText() { return Current().ToText(); }
  bool IsCurrent() const { return *this == Current(); }
  int Number() const { return 100 * Major + 10 * Minor + Patch; }
  std::string ToText() const { return FormatText("{0}.{1}.{2} (release)", Major, Minor, Patch); }
  bool operator==(const BloomFlareVersion&) const = default;
};

}  // namespace game
