/*
 * Fetches a text document during the start and turns it into the shared ClientSettings. Run sends
 * the request, Update polls it and sorts the outcome into refused, unreachable or received, and
 * Read parses the text and completes the step. RemoteConfigStep needs the result, so this step has
 * to finish before that one.
 */
#include "net/downloads/client_settings_step.h"

#include "net/downloads/client_settings.h"
#include "platform/machine/web.h"
#include "services/config/endpoint_settings.h"
#include "services/web/web_download.h"

namespace game {

REGISTER(ClientSettings);

bool& ClientSettingsStep::SkipDownload() {
  static PerRun<bool> skip;
  return skip;
}

std::string ClientSettingsStep::BuildUrl() {
  if (!EndpointSettings::Current()) ThrowNullReference("endpoint settings");
  return WebDownload::Fresh(EndpointSettings::Current()->DataUrl);
}

void ClientSettingsStep::Run() {
  if (SkipDownload()) return Complete();
  Download = std::make_shared<WebDownload>(WebRequest::Get(BuildUrl(), WebRequest::ShortAnswer));
  Download->RetriesLeft = 0;
}

void ClientSettingsStep::Update() {
  // Download stays null when Run has skipped the request.
  if (!Download || !Download->Poll()) return;
  const std::string error = Download->Error();
  if (error.empty()) {
    Read();
  } else if (Download->StatusCode() > 399) {
    SendFailure<ClientSettingsRefusedEvent>();
  } else {
    Fail<ClientSettingsUnreachableEvent>(
        FormatText("Cannot download the client settings from {0}: {1}", Download->Url(), error));
  }
}

void ClientSettingsStep::Read() {
  std::string text(Download->Bytes().begin(), Download->Bytes().end());
  // The UTF-8 byte order mark goes before the check for emptiness, so a document with nothing but
  // the mark counts as empty.
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  if (text.empty())
    return Fail<ClientSettingsInvalidEvent>("The downloaded client settings are empty: " + Download->Url());
  try {
    ClientSettings::Current() =
        std::dynamic_pointer_cast<ClientSettings>(Deserializer->FromText(text, ClassOf<ClientSettings>()));
    // The cast gives null for a document of another type. Throwing here leads to the handler
    // below, so Complete is reached only with settings in place.
    if (!ClientSettings::Current()) throw FormatError("the document is empty");
  } catch (const std::exception& error) {
    return FailWithException<ClientSettingsInvalidEvent>(
        FormatText("The client settings from {0} cannot be read: {1}", Download->Url(), error.what()),
        std::current_exception());
  }
  Complete();
}

}  // namespace game
