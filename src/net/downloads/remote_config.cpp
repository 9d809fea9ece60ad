/*
 * Downloads an archive and merges its contents into the configuration in memory. Run starts
 * LoadRoutine, which builds the address, waits frame by frame for the download and hands over to
 * Finish. Finish reports one of four failures, or merges the tree and completes the step.
 * ClientSettings and EndpointSettings must be loaded before the routine starts, and ConfigRoot
 * before the merge.
 */
#include "net/downloads/remote_config.h"

#include <algorithm>

#include "net/downloads/client_settings.h"
#include "platform/machine/web.h"
#include "services/config/boot_config.h"
#include "services/config/config_repository.h"
#include "services/config/endpoint_settings.h"
#include "services/files/archive_config.h"
#include "services/web/web_download.h"

namespace game {

void RemoteConfigStep::Run() { StartCoroutine(LoadRoutine()); }

std::string RemoteConfigStep::BuildUrl(std::string_view base) const {
  if (!EndpointSettings::Current()) ThrowNullReference("endpoint settings");
  const std::string& endpoint = EndpointSettings::Current()->Tag;  // such as "live@eu-1"; the URL ends before the @
  std::vector<std::string> tags;
  for (auto& provider : GetComponents<IConfigTagProvider>()) tags.push_back(provider->Tag());
  // Sorting makes the address independent of the order of the components: the tags "b" and "a"
  // always end in a/b/config.tar.gz.
  std::sort(tags.begin(), tags.end());
  // Without an @, find returns npos and substr keeps the whole endpoint tag.
  std::string url = std::string(base) + "/" + endpoint.substr(0, endpoint.find('@')) + "/";
  for (const std::string& tag : tags) url += tag + "/";
  return url + "config.tar.gz";
}

Routine RemoteConfigStep::LoadRoutine() {
  if (!ClientSettings::Current()) ThrowNullReference("client settings");
  std::string url = BuildUrl(ClientSettings::Current()->ConfigBaseUrl);
  Log::LoggerForObject(*this).Debug("Downloading the configuration from " + url);
  url = WebDownload::Fresh(url);
  Download = std::make_shared<WebDownload>(WebRequest::Get(url));
  while (!Download->Poll()) co_await NextFrame();
  Finish(url);
}

void RemoteConfigStep::Finish(const std::string& url) {
  if (std::string error = Download->Error(); !error.empty()) {
    float progress = Download->Progress();
    std::string message = FormatText("Cannot download the configuration from {0}: {1}", url, error);
    // A progress of 0.4 means that the transfer broke off midway. Exactly 0 or 1 counts as a
    // failed request.
    return progress > 0 && progress < 1 ? Fail<RemoteConfigInterruptedEvent>(message)
                                        : Fail<RemoteConfigRequestEvent>(message);
  }
  if (Download->Bytes().empty()) {
    return Fail<RemoteConfigEmptyEvent>("The downloaded configuration is empty: " + url);
  }
  try {
    auto tree = ArchiveEntryUtil::LoadTree(Download->Bytes(), AcceptAllConfigFilter::Instance);
    if (!ConfigRoot::Current()) ThrowNullReference("configuration");
    ConfigRoot::Current()->Merge(tree);
    // Makes the injected provider serve the same tree that has just received the merge.
    Cast<ConfigRepository>(*ConfigProvider).Root = ConfigRoot::Current();
  } catch (const std::exception& error) {
    return FailWithException<RemoteConfigUnreadableEvent>(
        FormatText("The configuration from {0} cannot be read: {1}", url, error.what()), std::current_exception());
  }
  Complete();
}

}  // namespace game
