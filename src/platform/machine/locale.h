#pragma once

#include <string>

namespace platform {

/// What the environment says of this person's language and country: "de_DE.UTF-8".
struct Locale {
  static std::string Name();    // empty: nothing
  static std::string Region();  // "DE"; empty when none is named
};

}  // namespace platform
