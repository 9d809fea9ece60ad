/*
 * Fetches the description of the newest build as one boot step and publishes it through
 * BuildInfo::Current. Begin forms the address from the client settings, which must be loaded by
 * then, and starts the download. Update polls it and ends the step with Complete or with an event
 * that tells an interrupted, failed, empty or unreadable answer apart.
 */
#include "app/launcher/build_info_loader.h"

#include "app/launcher/build_info.h"
#include "content/bundles/bundle_urls.h"
#include "net/downloads/build_info_events.h"
#include "net/downloads/client_settings.h"
#include "net/downloads/client_settings_step.h"
#include "platform/machine/application.h"
#include "platform/machine/web.h"
#include "services/web/web_download.h"

namespace game {

void BuildInfoLoader::Begin() {
  // A skipped download still completes the step, but leaves BuildInfo::Current as it was.
  if (ClientSettingsStep::SkipDownload()) return Complete();
  if (!ClientSettings::Current()) ThrowNullReference("client settings");
  std::string url = ReplaceAll(ClientSettings::Current()->BuildInfoUrl, "{data}", Application::DataPath().string());
  url = ReplaceAll(url, "{platform}", BundlePlatform::Name());
  Download = std::make_shared<WebDownload>(WebRequest::Get(url, WebRequest::ShortAnswer));
}

void BuildInfoLoader::Update() {
  if (!Download || !Download->Poll()) return;
  if (std::string error = Download->Error(); !error.empty()) return FailDownload(error);
  if (Download->Bytes().empty())
    return Fail<BuildInfoEmptyEvent>("The information about the newest build is empty: " + Download->Url());
  try {
    Read();
  } catch (const std::exception& error) {
    return FailWithException<BuildInfoUnreadableEvent>(
        FormatText("Cannot read the information about the newest build from {0}: {1}", Download->Url(), error.what()),
        std::current_exception());
  }
  Complete();
}

void BuildInfoLoader::Read() {
  std::string text(Download->Bytes().begin(), Download->Bytes().end());
  // The cast gives null for an empty result and also for an object of another type. The throw
  // below then reaches the catch in Update, and the slot keeps its earlier value.
  auto info = std::dynamic_pointer_cast<BuildInfo>(Deserializer->FromText(text, ClassOf<BuildInfo>()));
  if (!info) throw FormatError("the document is empty");
  BuildInfo::Current() = std::move(info);
}

void BuildInfoLoader::FailDownload(const std::string& error) {
  std::string message =
      FormatText("Cannot download the information about the newest build from {0}: {1}", Download->Url(), error);
  float progress = Download->Progress();
  // Progress strictly between 0 and 1 means that a part had arrived: 0.4 reports an interruption,
  // while 0 and 1 report a plain failure.
  progress > 0 && progress < 1 ? Fail<BuildInfoInterruptedEvent>(message) : Fail<BuildInfoFailedEvent>(message);
}

}  // namespace game
