/*
 * Loads the installed configuration into the repository and then applies the one setting that
 * downloads need. A missing folder or an exception ends the step with BootConfigFailedEvent;
 * otherwise the step completes itself.
 */
#include "services/config/boot_config.h"

#include "platform/machine/files.h"
#include "services/application/app_platform.h"
#include "services/config/config_repository.h"
#include "services/web/web_download.h"

namespace game {

void BootConfig::Load() {
  auto folder = AppPlatform::InstallFolderFile();
  Debug::Log(FormatText("Reading the configuration from {0}", folder.string()));
  if (!Directory::Exists(folder)) {
    return Fail<BootConfigFailedEvent>(FormatText("The configuration folder {0} does not exist", folder.string()));
  }
  try {
    auto& repository = Cast<ConfigRepository>(*ConfigProvider);
    ConfigScanner scanner;
    // Root must be set before CollectTags runs, so that tag providers can already look up the
    // configuration without variants.
    repository.Root = scanner.Load(folder, ConfigFileFilter());
    // The same scanner is used again, because it keeps the folder listing and the parsed files of
    // the first load.
    repository.Root = ConfigRoot::Current() = scanner.Load(folder, ConfigFileFilter(CollectTags()));
    ReadIntSetting();
    Complete();
  } catch (const std::exception& error) {
    FailWithException<BootConfigFailedEvent>(
        FormatText("The configuration in {0} cannot be used: {1}", folder.string(), error.what()),
        std::current_exception());
  }
}

std::optional<std::vector<std::string>> BootConfig::CollectTags() const {
  std::vector<std::string> tags;
  for (auto& provider : GetComponents<IConfigTagProvider>()) tags.push_back(provider->Tag());
  return tags.empty() ? std::nullopt : std::optional(tags);
}

// Catches its own errors, so a missing document or key is logged and keeps the current timeout
// instead of failing the start-up. The text "30" becomes 30.0 seconds.
void BootConfig::ReadIntSetting() {
  try {
    auto downloads = ConfigProvider->GetConfig(ConfigPaths::Downloads);
    WebDownload::SetDefaultStallTimeout(static_cast<float>(ParseInt32(downloads->GetString("stallTimeout"))));
  } catch (const std::exception& error) {
    Log::LoggerForObject(*this).Error(FormatText("The stall timeout of downloads stays at {0} seconds: {1}",
                                                 WebDownload::DefaultStallTimeout(), error.what()),
                                      std::current_exception());
  }
}

}  // namespace game
