#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/engine_event.h"
#include "platform/core/fields.h"

namespace platform {

enum class RuntimePlatform {
  MacEditor = 0,
  MacPlayer = 1,
  WindowsPlayer = 2,
  WindowsEditor = 7,
  Android = 11,
  LinuxPlayer = 13,
  WebGLPlayer = 17
};
NAMES(RuntimePlatform, MacEditor, MacPlayer, WindowsPlayer, WindowsEditor, Android, LinuxPlayer, WebGLPlayer)

enum class SystemLanguage {
  Chinese = 6,
  English = 10,
  German = 15,
  Hungarian = 18,
  Italian = 21,
  Polish = 27,
  Portuguese = 28,
  Russian = 30,
  Spanish = 34,
  Turkish = 37,
  Ukrainian = 38,
  ChineseSimplified = 40,
  ChineseTraditional = 41,
  Unknown = 42
};
NAMES(SystemLanguage, Chinese, English, German, Hungarian, Italian, Polish, Portuguese, Russian, Spanish, Turkish,
      Ukrainian, ChineseSimplified, ChineseTraditional, Unknown)

/// Gives access to the running program and its folders.
struct Application {
  static const std::vector<std::string>& Arguments();  // the first argument is the program's path
  static RuntimePlatform Platform();
  static bool IsEditor();
  static bool IsPlaying();
  static bool IsMobile();
  static std::string ProductName();
  static std::string BuildGuid();
  static platform::SystemLanguage SystemLanguage();
  static int TargetFrameRate();  // -1: chosen by the platform
  static void SetTargetFrameRate(int framesPerSecond);

  static std::filesystem::path DataPath();  // its parent is the installation folder
  static std::filesystem::path StreamingAssetsPath();
  static std::filesystem::path TemporaryPath();
  static std::filesystem::path ConsoleLogPath();
  static std::filesystem::path LocalDataPath();    // for this user on this machine
  static std::filesystem::path RoamingDataPath();  // for this user on all machines

  static void OpenURL(std::string_view address);               // ignores all but absolute http and https addresses
  static void OpenOwnFile(const std::filesystem::path& file);  // only for files that the game has written
  static void WriteLine(std::string_view text);                // writes to the standard output

  static void Quit(int exitCode = 0);  // quits after the current frame
  static EngineEvent<>& Quitting();
  static EngineEvent<bool>& FocusChanged();
};

}  // namespace platform
