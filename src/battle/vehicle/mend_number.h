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

}  // namespace game
