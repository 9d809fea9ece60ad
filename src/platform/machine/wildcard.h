#pragma once

#include <string_view>

namespace platform {

/// Whether the whole text matches the pattern. `*` stands for any characters, and `?` for one.
bool MatchesWildcard(std::string_view text, std::string_view pattern);

}  // namespace platform
