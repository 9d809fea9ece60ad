#pragma once

#include "framework/needs/config.h"

namespace game {

class VehiclePaint;

enum class PatternMode { None = -1, Tiled = 1, Stretched = 2 };

/// Holds the settings of a paint that the studio edits.
struct PaintValues {
  Color32 Color;
  game::PatternMode PatternMode = game::PatternMode::None;
  float MaskValue = 0, PatternValue = 0;
  bool OptionAEnabled = false;
  float OptionAValue = 0;
  bool OptionBEnabled = false;
  float OptionBValue = 0;

  static PaintValues Of(const VehiclePaint& paint);
  void WriteTo(VehiclePaint& paint) const;
};

/// Holds the contents of a preset's file.
struct PaintPreset {
  static constexpr std::string_view FileName = "preset.yml";

  PaintValues Values;
  std::string PatternFile, MaskFile;  // files in the preset's folder; empty if not used

  static PaintPreset Read(const ConfigMap& document);  // throws for an invalid document
  std::string ToYaml() const;
};

}  // namespace game
