/*
 * Converts the settings of a paint between three forms: a live VehiclePaint, a PaintValues struct
 * and a YAML document. PaintValues::Of and WriteTo copy the same eight fields in opposite
 * directions, and PaintPreset::Read and ToYaml use the same entry keys, so a new setting has to be
 * added to both halves of each pair. Pictures are only carried as file names; loading them is left
 * to the caller.
 */
#include "devtools/studio/paint_preset.h"

#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "services/config/yaml_text.h"

namespace game {
namespace {

constexpr const char *TopKey = "paint", *ColorKey = "color", *PatternKey = "pattern", *ModeKey = "patternMode",
                     *MaskKey = "mask", *MaskValueKey = "maskValue", *PatternValueKey = "patternValue",
                     *OptionAKey = "optionA", *OptionAValueKey = "optionAValue", *OptionBKey = "optionB",
                     *OptionBValueKey = "optionBValue";
constexpr const char *TiledName = "Tiled", *StretchedName = "Stretched";

// An entry whose Text() is null counts as empty text.
std::string TextOf(const ConfigMap& entries, std::string_view key) {
  const std::string* text = entries.At(key).Text();
  return text ? *text : "";
}

/// Reads a file name. Presets can come from other people, so names with a path are refused.
std::string FileNameOf(const ConfigMap& entries, std::string_view key) {
  std::string name = TextOf(entries, key);
  // Both kinds of slash are refused on each platform, so "sub/a.png" and "sub\a.png" throw. An
  // empty name passes, because it means that the preset has no such picture.
  if (name.find_first_of("/\\") != name.npos) throw FormatError("expected a file name without a path, not " + name);
  return name;
}

// The comparison is exact, and any other text gives None: "None", an empty string and also
// "tiled".
PatternMode ModeNamed(std::string_view name) {
  return name == TiledName ? PatternMode::Tiled : name == StretchedName ? PatternMode::Stretched : PatternMode::None;
}

std::string NameOfMode(PatternMode mode) {
  return mode == PatternMode::Tiled ? TiledName : mode == PatternMode::Stretched ? StretchedName : "None";
}

}  // namespace

// The cast does not check the number: 1 becomes Tiled and 2 becomes Stretched, but 5 stays 5.
// WriteTo would give that 5 back, while ToYaml saves it as "None", which is read as -1.
PaintValues PaintValues::Of(const VehiclePaint& paint) {
  return {.Color = paint.Color,
          .PatternMode = static_cast<game::PatternMode>(paint.IntValue),
          .MaskValue = paint.SecondTextureFloat,
          .PatternValue = paint.Float,
          .OptionAEnabled = paint.HasOptionalFloatA,
          .OptionAValue = paint.OptionalFloatA,
          .OptionBEnabled = paint.HasOptionalFloatB,
          .OptionBValue = paint.OptionalFloatB};
}

// Leaves the textures of the paint as they are. PresetLibrary sets them later, when the pictures
// have arrived.
void PaintValues::WriteTo(VehiclePaint& paint) const {
  paint.Color = Color;
  paint.IntValue = static_cast<int>(PatternMode);
  paint.SecondTextureFloat = MaskValue;
  paint.Float = PatternValue;
  paint.HasOptionalFloatA = OptionAEnabled;
  paint.OptionalFloatA = OptionAValue;
  paint.HasOptionalFloatB = OptionBEnabled;
  paint.OptionalFloatB = OptionBValue;
}

PaintPreset PaintPreset::Read(const ConfigMap& document) {
  // The first entry is used whatever its key is; TopKey matters only for writing.
  if (document.empty() || !document.begin()->second.Map()) throw FormatError("the file does not describe a paint");
  const ConfigMap& entries = *document.begin()->second.Map();
  Color color;
  // ToYaml stores the colour as bare hex digits, so the "#" that the parser expects is put back
  // here.
  ColorUtility::TryParseHtmlString("#" + TextOf(entries, ColorKey), color);
  return {.Values = {.Color = Color32(color),
                     .PatternMode = ModeNamed(TextOf(entries, ModeKey)),
                     .MaskValue = ParseFloat(TextOf(entries, MaskValueKey)),
                     .PatternValue = ParseFloat(TextOf(entries, PatternValueKey)),
                     .OptionAEnabled = ParseBool(TextOf(entries, OptionAKey)),
                     .OptionAValue = ParseFloat(TextOf(entries, OptionAValueKey)),
                     .OptionBEnabled = ParseBool(TextOf(entries, OptionBKey)),
                     .OptionBValue = ParseFloat(TextOf(entries, OptionBValueKey))},
          .PatternFile = FileNameOf(entries, PatternKey),
          .MaskFile = FileNameOf(entries, MaskKey)};
}

// Writes the keys that Read expects, in a map nested under TopKey. The colour is saved as RGB, so
// its alpha is not kept in the file.
std::string PaintPreset::ToYaml() const {
  const auto entries = std::make_shared<ConfigMap>(ConfigMap{{ColorKey, ColorUtility::ToHtmlStringRGB(Values.Color)},
                                                             {PatternKey, PatternFile},
                                                             {ModeKey, NameOfMode(Values.PatternMode)},
                                                             {MaskKey, MaskFile},
                                                             {MaskValueKey, ToText(Values.MaskValue)},
                                                             {PatternValueKey, ToText(Values.PatternValue)},
                                                             {OptionAKey, ToText(Values.OptionAEnabled)},
                                                             {OptionAValueKey, ToText(Values.OptionAValue)},
                                                             {OptionBKey, ToText(Values.OptionBEnabled)},
                                                             {OptionBValueKey, ToText(Values.OptionBValue)}});
  return WriteYaml(std::make_shared<ConfigMap>(ConfigMap{{TopKey, entries}}));
}

}  // namespace game
