#pragma once

#include "framework/framework.h"

namespace game {

/// Formats numbers for the player's language.
struct NumberText {
  static constexpr std::string_view WholeFormat = "N0", FractionFormat = "N2";

  static std::string FormatInt(std::int32_t value);
  static std::string FormatLong(std::int64_t value);
  static std::string FormatDouble(double value);
};

}  // namespace game
