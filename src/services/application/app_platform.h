#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace platform {
class WebRequest;
}

namespace game {

/// Folders of the installation, quitting, and a few other services of the machine.
struct AppPlatform {
  using Path = std::filesystem::path;

  static Path InstallDirectory();   // has the program
  static Path InstallFolder();      // InstallDirectory/content: what the game loads
  static Path InstallFolderFile();  // InstallFolder/config: the configuration
  static Path CombinePaths(const std::vector<Path>& parts);

  static void QuitWithTrace(bool force);  // logs who asks; by force the process ends at once
  static void Quit() { QuitWithTrace(false); }
  static void CaptureScreenshot(const Path& file);

  static int GetRequestResult(const WebRequest& request);  // the code: 1 success, 2 no connection
  static std::shared_ptr<WebRequest> CreateTextureDownloadHandler(const std::string& url);
};

/// Opens a page in the browser when it is called.
struct OpenUrlCallback {
  std::string Url;
  void operator()() const;
};

}  // namespace game
