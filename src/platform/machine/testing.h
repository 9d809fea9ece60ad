#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/machine/application.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"

namespace platform {

/// Called once by every test program. Afterwards each Runtime has its own folders and preferences, which are deleted
/// with it. Web addresses are recorded and not opened. Web requests only reach this machine and the answers of
/// `Web().Answer`.
void UseScratchFolders();

// Data of the machine

struct ApplicationTable {
  std::vector<std::string> Arguments;
  RuntimePlatform Platform = RuntimePlatform::LinuxPlayer;
  bool IsEditor = false, IsPlaying = true, IsMobile = false;
  std::string ProductName = "game", BuildGuid = "00000000000000000000000000000000";
  platform::SystemLanguage SystemLanguage = platform::SystemLanguage::English;
  int TargetFrameRate = -1;
  /// In a test, an empty path becomes a folder of the run when `Application` is first asked for the path.
  std::filesystem::path DataPath, TemporaryPath, ConsoleLogPath, LocalDataPath, RoamingDataPath;
};
ApplicationTable& ApplicationData();

struct ScreenTable {
  int Width = 1920, Height = 1080;
  FullScreenMode Mode = FullScreenMode::Windowed;
  bool IsMaximized = false;
  std::vector<Resolution> Resolutions{{1024, 768}, {1280, 720}, {1920, 1080}};
  std::vector<DisplayInfo> Displays{{"Display 1", 1920, 1080}};
  std::size_t Display = 0;  // index of the display with the window
  float Dpi = 96, Scale = 1;
};
ScreenTable& ScreenData();

// Input of the player, which takes effect in the next frame

void Press(KeyCode key);
void Press(KeyCode key, KeyCode letter);  // for a keyboard with another letter on this key
void Repeat(KeyCode key);                 // for a key that is held
void Repeat(KeyCode key, KeyCode letter);
void SetLabels(std::map<KeyCode, std::string> labels);  // of keys whose text differs from an English keyboard
void Release(KeyCode key);
void ReleaseLater(KeyCode key);                    // releases the key in the frame after the next
void Tap(KeyCode key);                             // presses the key in the next frame and releases it one frame later
void Type(std::string_view text);                  // presses the keys that write this text, as in "42\r"
void Write(std::string_view text);                 // adds the text without pressing keys
void PressButton(std::string_view name);           // pressed for one frame
void SetAxis(std::string_view name, float value);  // stays until the next SetAxis
void MovePointer(float x, float y);
void MovePointerBy(Vector2 delta);  // moves the mouse while the pointer is locked in its place
void PressMouse(int button);
void ReleaseMouse(int button);
void Scroll(float delta);
void Scroll(Vector2 delta);
void Touch(int index, Vector2 position);
void ReleaseTouch(int index);
void Focus(bool hasFocus);  // losing the focus releases all keys
void Resize(int width, int height);

// Web requests

/// Describes the answer that a test gives instead of a server.
struct WebAnswer {
  int Code = 200;  // 0: no connection
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::string Body = {};
  std::size_t PieceSize = 0;    // bytes per frame; 0: all at once
  int Frames = 1;               // until the first data arrive
  std::int64_t FailAfter = -1;  // bytes until the connection breaks; -1: never
};
struct SentRequest {
  std::string Method, Url, Body;
  std::vector<std::pair<std::string, std::string>> Headers;
};
struct WebHooks {
  void Answer(std::string pattern, WebAnswer answer);  // `pattern` can have * and ?; the latest matching answer is used
  void Block();                                        // all other requests fail, even on this machine
  void SetPatience(float seconds);                     // how long `Wait` accepts a silent server
  const std::vector<SentRequest>& Requests() const;
};
WebHooks Web();

// Calls that were recorded in this run

std::vector<std::string>& WrittenLines();     // from Application::WriteLine
std::vector<std::string>& OpenedAddresses();  // from Application::OpenURL and OpenOwnFile
std::vector<std::string>& RefusedAddresses();
int QuitRequests();
struct ResolutionCall {
  int Width, Height;
  FullScreenMode Mode;
  int RefreshRate;
  bool operator==(const ResolutionCall&) const = default;
};
std::vector<ResolutionCall>& ResolutionCalls();

}  // namespace platform
