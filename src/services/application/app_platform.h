#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace platform {
class WebRequest;
}

namespace game {

/// Finds the folders of the installation, quits the game and takes screenshots.
struct AppPlatform {
  using Path = std::filesystem::path;

  static Path InstallDirectory();   // the folder of the program
  static Path InstallFolder();      // InstallDirectory/content: what the game loads
  static Path InstallFolderFile();  // InstallFolder/config: the configuration
  static Path CombinePaths(const std::vector<Path>& parts);

  static void QuitWithTrace(bool force);  // logs the stack trace; with `force`, the process ends immediately
  static void Quit() { QuitWithTrace(false); }
  static void CaptureScreenshot(const Path& file);

  static int GetRequestResult(const WebRequest& request);  // 1 for success, 2 without a connection
  static std::shared_ptr<WebRequest> CreateTextureDownloadHandler(const std::string& url);
};

/// Opens a web page in the browser when called.
struct OpenUrlCallback {
  std::string Url;
  void operator()() const;
};

}  // namespace game
