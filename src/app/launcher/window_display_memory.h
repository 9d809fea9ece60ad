#pragma once

#include <string_view>

namespace game {

/// Opens the window on the display that showed it last. Only needed on Linux, because other systems do that themselves.
struct WindowDisplayMemory {
  static void Restore();
  static void Save();
  static void OnFocusChanged(bool hasFocus);

  static constexpr std::string_view PreferenceKey = "WindowDisplay";
};

}  // namespace game
