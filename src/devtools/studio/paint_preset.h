#pragma once

#include "framework/needs/config.h"

namespace game {

class VehiclePaint;

enum class PatternMode { None = -1, Tiled = 1, Stretched = 2 };

/// The numbers of a paint that the studio edits.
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

/// What the file in a preset's folder says.
struct PaintPreset {
  static constexpr std::string_view FileName = "preset.yml";

  PaintValues Values;
  std::string PatternFile, MaskFile;  // beside it; empty for none

  static PaintPreset Read(const ConfigMap& document);  // throws for a damaged one
  std::string ToYaml() const;
};

}  // namespace game
