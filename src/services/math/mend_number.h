#pragma once

#include "framework/needs/log.h"

namespace game {

struct MendedNumbers {};  // names the logger of the warnings

/// Replaces a configured number by a standard value if it is not finite or out of range, and logs a warning.
template <class T>
void MendNumber(std::string_view name, T& value, std::type_identity_t<T> low, std::type_identity_t<T> high,
                std::type_identity_t<T> standard) {
  if (value >= low && value <= high) return;  // false for NaN
  static ILog& log = Log::LoggerOf<MendedNumbers>();
  log.Format(LogLevel::Warn, "Invalid value for {0}: {1}. Using {2} instead", name, value, standard);
  value = standard;
}

/// Replaces a vector by zero if it is not finite or too long, and logs a warning.
inline void MendVector(std::string_view name, Vector3& value, float longest) {
  if (value.Magnitude() <= longest) return;
  Log::LoggerOf<MendedNumbers>().Format(LogLevel::Warn, "Invalid value for {0}: {1}. Using zero instead", name, value);
  value = Vector3::Zero;
}

}  // namespace game
