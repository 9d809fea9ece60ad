/*
 * Builds file names and server addresses for bundles and picks the folder name for the running
 * platform.
 */
#include "content/bundles/bundle_urls.h"

#include "platform/machine/application.h"

namespace game {

std::string BundleUrls::FileName(std::string_view name, std::uint32_t crc) {
  return FormatText("{0}_{1:x8}{2}", name, crc, BundleExtension);
}

std::string BundleUrls::Url(std::string_view base, std::string_view fileName) {
  // Nothing is put between the two parts, so the base must end with its own slash. Backslashes are
  // replaced in the whole address, also in the base.
  return ReplaceAll(FormatText("{0}{1}", base, fileName), "\\", "/");
}

std::string BundlePlatform::Name() {
  switch (RuntimePlatform platform = Application::Platform()) {
    case RuntimePlatform::WebGLPlayer:
      return "webgl";
    case RuntimePlatform::WindowsPlayer:
    case RuntimePlatform::WindowsEditor:
      return "windows";
    case RuntimePlatform::LinuxPlayer:
      return "linux";
    case RuntimePlatform::MacEditor:
    case RuntimePlatform::MacPlayer:
      return "mac";
    case RuntimePlatform::Android:
      return "android";
    default:
      throw InvalidOperationError(FormatText("there are no bundles for {0}", platform));
  }
}

}  // namespace game
