#pragma once

#include "framework/framework.h"

namespace game {

/// A level of graphics quality, by the name and the index that the engine has for it.
struct QualityLevel {
  std::string_view Name;
  std::int32_t Value = 0;

  static const std::array<QualityLevel, 6> All;  // by their values

  static const QualityLevel& FromName(std::string_view name);  // in any case; ArgumentError
  static void ValidateEngineNames();
};

}  // namespace game
