/*
 * Derives the installation's paths from the data path, and passes requests to quit, capture,
 * download or open a page on to the platform.
 */
#include "services/application/app_platform.h"

#include "platform/graphics/screen_capture.h"
#include "platform/machine/application.h"
#include "platform/machine/preferences.h"
#include "platform/machine/web.h"
#include "services/application/process_control.h"

namespace game {

using Path = std::filesystem::path;

// Made absolute first, since a relative path of one part has an empty parent.
Path AppPlatform::InstallDirectory() { return std::filesystem::absolute(Application::DataPath()).parent_path(); }
Path AppPlatform::InstallFolder() { return InstallDirectory() / "content"; }
Path AppPlatform::InstallFolderFile() { return InstallFolder() / "config"; }

Path AppPlatform::CombinePaths(const std::vector<Path>& parts) {
  Path path;
  // An absolute part replaces everything before it: "a" and "/b" give "/b".
  for (const Path& part : parts) path /= part;
  return path;
}

void AppPlatform::QuitWithTrace(bool force) {
  Debug::Log("The game quits. Called from:\n" + Debug::StackTrace());
  // In the editor only the trace is logged, even with `force`.
  if (Application::IsEditor()) return;
  Application::Quit();
  if (!force) return;
  // Saved before the forced exit, which may leave no time for it.
  PlayerPrefs::Save();
  ProcessControl::ForceExit();
}

void AppPlatform::CaptureScreenshot(const Path& file) { ScreenCapture::CaptureScreenshot(file, 1); }

int AppPlatform::GetRequestResult(const WebRequest& request) { return static_cast<int>(request.Result()); }

std::shared_ptr<WebRequest> AppPlatform::CreateTextureDownloadHandler(const std::string& url) {
  return WebRequest::Get(url);
}

void OpenUrlCallback::operator()() const { Application::OpenURL(Url); }

}  // namespace game
