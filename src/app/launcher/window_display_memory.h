#pragma once

#include <string_view>

namespace game {

/// Opens the window on the display where it was last. Only on Linux: elsewhere the system does it.
struct WindowDisplayMemory {
  static void Restore();
  static void Save();
  static void OnFocusChanged(bool hasFocus);

  static constexpr std::string_view PreferenceKey = "WindowDisplay";
};

}  // namespace game
