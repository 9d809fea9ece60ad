#pragma once

#include <string>
#include <string_view>

namespace platform {

/// Small values that outlive the program. Writes are visible at once and reach the file at the end of the frame, at
/// `Save` and at quit. A value of another type reads as the default.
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
