#pragma once

#include "render/postfx/fx_graphics.h"

namespace game {

/// The properties of the two shaders of the bloom and flare effect.
struct BloomFlareIds {
  using List = std::vector<PropertyId>;
  static List Numbered(const std::string& prefix, int count);

  PropertyId Range = "_Range", Threshold = "_Threshold";  // of both

  PropertyId Mask = "_Mask", BlurSpread = "_BlurSpread", HistoryBlend = "_HistoryBlend", Streak = "_Streak";
  List Auxiliary = Numbered("_Auxiliary", 8), Taps = Numbered("_Tap", 16);
  List GlareWeights = Numbered("_GlareWeights", 4), GlareOffsets = Numbered("_GlareOffsets", 4);
  PropertyId Ramp = "_Ramp", RampColorA = "_RampColorA", RampColorB = "_RampColorB";
  PropertyId RampFloatA = "_RampFloatA", RampFloatB = "_RampFloatB";

  PropertyId BloomMix = "_BloomMix", SourceMix = "_SourceMix";  // of the composite, like all below
  List Levels = Numbered("_Level", 6), LevelWeights = Numbered("_LevelWeight", 8);
  List LevelParametersA = Numbered("_LevelA", 8), LevelParametersB = Numbered("_LevelB", 8);
  PropertyId Lens = "_Lens", LensIntensity = "_LensIntensity", RampResult = "_RampResult", Glare = "_Glare";
  PropertyId Starburst = "_Starburst", StarburstRotation = "_StarburstRotation";
  PropertyId StarburstIntensity = "_StarburstIntensity";
};

/// What the effect and its stages share; above all the temporary textures of a frame.
struct BloomFlareShared {
  static inline const std::string HdrKeyword = "BLOOM_HDR", TagName = "BloomLevels", TagValue = "Six";
  static constexpr auto ReadWrite = RenderTextureReadWrite::SRGB;
  static inline PerRun<RenderTextureFormat> Format = RenderTextureFormat::DefaultHDR;

  static const BloomFlareIds& InitPropertyIds();  // once; answers with them

  static Ref<RenderTexture> GetTemporary(FxSize size);
  static void Release(const Ref<RenderTexture>& texture);  // nothing for one that is not from here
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
