#pragma once

#include "framework/needs/log.h"

namespace game {

struct MendedNumbers {};  // its logger tells of them

/// Puts a standard value in place of a configured number that is not finite or out of range, with a warning.
template <class T>
void MendNumber(std::string_view name, T& value, std::type_identity_t<T> low, std::type_identity_t<T> high,
                std::type_identity_t<T> standard) {
  if (value >= low && value <= high) return;  // false for NaN
  static ILog& log = Log::LoggerOf<MendedNumbers>();
  log.Format(LogLevel::Warn, "{0} cannot be {1}; {2} is used", name, value, standard);
  value = standard;
}

/// The same for a vector that is not finite or too long: it becomes zero.
inline void MendVector(std::string_view name, Vector3& value, float longest) {
  if (value.Magnitude() <= longest) return;
  Log::LoggerOf<MendedNumbers>().Format(LogLevel::Warn, "{0} cannot be {1}; zero is used", name, value);
  value = Vector3::Zero;
}

}  // namespace game
