/*
 * Asks a status address whether the service is open and keeps the code of the answer in Result.
 * Run completes at once if a command line switch or ClientSettingsStep::SkipDownload says so;
 * otherwise it sends the request that Update polls. When an answer has arrived, ReadStatus decodes
 * it and completes the step even for a nonzero code, which it announces with an event. Failed
 * requests and unreadable answers are reported as failures instead.
 */
#include "net/downloads/remote_status_step.h"

#include "net/downloads/client_settings_step.h"
#include "platform/machine/web.h"
#include "services/application/command_line.h"
#include "services/config/endpoint_settings.h"
#include "services/web/web_download.h"

namespace game {

REGISTER(ServiceStatus);

void RemoteStatusStep::Run() {
  const CommandLineArgs arguments = CommandLineArgs::OfProcess();
  if (std::find(arguments.Args.begin(), arguments.Args.end(), SkipSwitch) != arguments.Args.end()) {
    Debug::Log("Status check of the service skipped");
    return Complete();
  }
  if (ClientSettingsStep::SkipDownload()) return Complete();

  if (!EndpointSettings::Current()) ThrowNullReference("endpoint settings");
  // An address on the command line takes precedence over the configured one.
  const std::string url = arguments.GetValueOrDefault(StatusUrlKey, EndpointSettings::Current()->StatusUrl);
  Download = std::make_shared<WebDownload>(WebRequest::Get(WebDownload::Fresh(url), WebRequest::ShortAnswer));
  Download->RetriesLeft = 0;
}

void RemoteStatusStep::Update() {
  // Null if Run has skipped the check, and again once ReadStatus has used the answer.
  if (!Download || !Download->Poll()) return;
  const std::string error = Download->Error();
  if (error.empty()) {
    ReadStatus();
  } else if (Download->StatusCode() > 399) {
    // An error status such as 503 sends the same event type as a nonzero code, but as a failure of
    // the step.
    SendFailure<StatusBlockedEvent>();
  } else {
    Fail<StatusUnreachableEvent>(
        FormatText("Cannot download the status of the service from {0}: {1}", Download->Url(), error));
  }
}

void RemoteStatusStep::ReadStatus() {
  const std::string text(Download->Bytes().begin(), Download->Bytes().end());
  if (text.empty()) return Fail<StatusInvalidEvent>("The status of the service is empty: " + Download->Url());
  try {
    Result = Cast<ServiceStatus>(*Decoder->FromText(text, ClassOf<ServiceStatus>())).Code;
  } catch (const std::exception& error) {
    return Fail<StatusInvalidEvent>(
        FormatText("The service status from {0} cannot be read: {1}\n{2}", Download->Url(), error.what(), text));
  }
  Download = nullptr;  // so that the status is read only once
  if (Result != 0) {   // the start continues; handlers of the event inform the player
    IEngine& engine = EngineService->GetEngine();
    engine.ScheduleEventOfType<StatusBlockedEvent>(engine.CreateEntity("service status"));
  }
  Complete();
}

}  // namespace game
