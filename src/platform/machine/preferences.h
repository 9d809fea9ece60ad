#pragma once

#include <string>
#include <string_view>

namespace platform {

/// Stores small values between runs. A new value can be read at once. It is written to the file at the end of the
/// frame, by `Save`, and when the game quits. For a value of another type, the getters return the default.
struct PlayerPrefs {
  static bool HasKey(std::string_view key);
  static int GetInt(std::string_view key, int fallback = 0);
  static void SetInt(std::string_view key, int value);
  static float GetFloat(std::string_view key, float fallback = 0);
  static void SetFloat(std::string_view key, float value);
  static std::string GetString(std::string_view key, std::string_view fallback = "");
  static void SetString(std::string_view key, std::string_view value);
  static void DeleteKey(std::string_view key);
  static void DeleteAll();
  static void Save();
};

}  // namespace platform
