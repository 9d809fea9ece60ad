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

/// Called once by every test program: from then on each Runtime has empty folders and preferences of its own, which go
/// with it; addresses are noted instead of opened; the web is this machine and what `Web().Answer` says.
void UseScratchFolders();

// What the machine answers

struct ApplicationTable {
  std::vector<std::string> Arguments;
  RuntimePlatform Platform = RuntimePlatform::LinuxPlayer;
  bool IsEditor = false, IsPlaying = true, IsMobile = false;
  std::string ProductName = "game", BuildGuid = "00000000000000000000000000000000";
  platform::SystemLanguage SystemLanguage = platform::SystemLanguage::English;
  int TargetFrameRate = -1;
  /// In a test those left empty are folders of the run's own, made when `Application` is asked for them.
  std::filesystem::path DataPath, TemporaryPath, ConsoleLogPath, LocalDataPath, RoamingDataPath;
};
ApplicationTable& ApplicationData();

struct ScreenTable {
  int Width = 1920, Height = 1080;
  FullScreenMode Mode = FullScreenMode::Windowed;
  bool IsMaximized = false;
  std::vector<Resolution> Resolutions{{1024, 768}, {1280, 720}, {1920, 1080}};
  std::vector<DisplayInfo> Displays{{"Display 1", 1920, 1080}};
  std::size_t Display = 0;  // where the window stands
  float Dpi = 96, Scale = 1;
};
ScreenTable& ScreenData();

// What a person does; it counts from the next frame on

void Press(KeyCode key);
void Press(KeyCode key, KeyCode letter);  // on a keyboard that has another letter there
void Repeat(KeyCode key);                 // of a key that is held
void Repeat(KeyCode key, KeyCode letter);
void SetLabels(std::map<KeyCode, std::string> labels);  // of keys that show another sign than the English ones
void Release(KeyCode key);
void ReleaseLater(KeyCode key);                    // in the frame after the next
void Tap(KeyCode key);                             // down in the next frame, up in the one after
void Type(std::string_view text);                  // with the keys that it takes: "42\r"
void Write(std::string_view text);                 // without keys
void PressButton(std::string_view name);           // for one frame
void SetAxis(std::string_view name, float value);  // until it is set again
void MovePointer(float x, float y);
void MovePointerBy(Vector2 delta);  // while it is locked: it stays where it is
void PressMouse(int button);
void ReleaseMouse(int button);
void Scroll(float delta);
void Scroll(Vector2 delta);
void Touch(int index, Vector2 position);
void ReleaseTouch(int index);
void Focus(bool hasFocus);  // without it, nothing stays pressed
void Resize(int width, int height);

// The web

/// What a test answers in place of a server.
struct WebAnswer {
  int Code = 200;  // 0: no connection
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::string Body = {};
  std::size_t PieceSize = 0;    // bytes per frame; 0: all at once
  int Frames = 1;               // until the first piece
  std::int64_t FailAfter = -1;  // the connection breaks after so many bytes
};
struct SentRequest {
  std::string Method, Url, Body;
  std::vector<std::pair<std::string, std::string>> Headers;
};
struct WebHooks {
  void Answer(std::string pattern, WebAnswer answer);  // of the address, with * and ?; the latest that fits counts
  void Block();                                        // unanswered addresses fail, those of this machine too
  void SetPatience(float seconds);                     // of Wait, with a silent server
  const std::vector<SentRequest>& Requests() const;
};
WebHooks Web();

// What the machine was told in this run

std::vector<std::string>& WrittenLines();     // Application::WriteLine
std::vector<std::string>& OpenedAddresses();  // Application::OpenURL and OpenOwnFile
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
