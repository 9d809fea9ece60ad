/*
 * Matches from left to right and returns only to the last star, so it needs no recursion.
 */
#include "platform/machine/wildcard.h"

namespace platform {

bool MatchesWildcard(std::string_view text, std::string_view pattern) {
  std::size_t at = 0, next = 0, star = pattern.npos, starAt = 0;
  while (at < text.size()) {
    if (next < pattern.size() && pattern[next] == '*') {
      star = next++;
      starAt = at;
    } else if (next < pattern.size() && (pattern[next] == '?' || pattern[next] == text[at])) {
      ++at, ++next;
    } else if (star != pattern.npos) {  // lets the last star match one more character
      next = star + 1;
      at = ++starAt;
    } else {
      return false;
    }
  }
  // Stars left over may match nothing: "ab" fits "ab**", but not "ab*c".
  return pattern.find_first_not_of('*', next) == pattern.npos;
}

}  // namespace platform
