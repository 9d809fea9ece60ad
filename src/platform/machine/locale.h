#pragma once

#include <string>

namespace platform {

/// Reads the user's language and country from the environment.
struct Locale {
  static std::string Name();    // as in "de_DE.UTF-8"; empty if not set
  static std::string Region();  // as in "DE"; empty if not set
};

}  // namespace platform
