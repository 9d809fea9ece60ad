/*
 * Silences the log during loading and then sets it up from a document in the streaming assets. The
 * reset step empties the root appenders; the configuration step waits for the document and passes
 * its text to Log::ConfigureWith, except in the editor, where Run loads nothing.
 */
#include "services/logging/log_steps.h"

#include "framework/needs/log.h"
#include "platform/machine/application.h"
#include "platform/machine/web.h"
#include "services/config/config_repository.h"

namespace game {

void LogResetStep::Run() { Log::ResetRoot(); }

void LogConfigStep::Run() {
  if (!Application::IsEditor()) Load();
}

void LogConfigStep::Load() {
  std::string url = ConfigPaths::EnsureUrlScheme(Application::StreamingAssetsPath().string() + "/" +
                                                 std::string(ConfigPaths::LoggingFile));
  // Messages here bypass Log, which has no appenders after LogResetStep and would drop them.
  Application::WriteLine("Reading the logging configuration: " + url);
  auto request = WebRequest::Get(url);
  request->Send();
  request->Wait();
  if (!request->Error().empty()) {
    return platform::Debug::LogError(
        FormatText("Nothing will be logged: {0} cannot be read: {1}", url, request->Error()));
  }
  for (const std::string& problem : Log::ConfigureWith(request->Text())) {
    platform::Debug::LogWarning(url + ": " + problem);
  }
}

}  // namespace game
