/*
 * Takes the locale from the first POSIX variable that is not empty, in their order of precedence,
 * and cuts out the region.
 */
#include "platform/machine/locale.h"

#include <cstdlib>

namespace platform {

std::string Locale::Name() {
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* set = std::getenv(variable);
    if (set && *set) return set;
  }
  return {};
}

std::string Locale::Region() {
  const std::string name = Name();
  const auto start = name.find('_');
  if (start == name.npos) return {};
  const auto end = name.find_first_of(".@", start);
  // For "de_DE.UTF-8", start is 2 and end is 5, which gives "DE".
  return name.substr(start + 1, end == name.npos ? end : end - start - 1);
}

}  // namespace platform
