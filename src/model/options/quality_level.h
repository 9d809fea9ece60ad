#pragma once

#include "framework/framework.h"

namespace game {

/// A level of graphics quality, with the engine's name and index.
struct QualityLevel {
  std::string_view Name;
  std::int32_t Value = 0;

  static const std::array<QualityLevel, 6> All;  // sorted by value

  static const QualityLevel& FromName(std::string_view name);  // ignores case; throws ArgumentError for an unknown name
  static void ValidateEngineNames();
};

}  // namespace game
