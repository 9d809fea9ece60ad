/*
 * Loads the server addresses into the shared current settings and lets a command line switch
 * replace two of them. Load must store the object before it calls ApplyCommandLine, which writes
 * into that object. An exception from either step ends in FailWithException, so an invalid switch
 * fails the step just as unreadable settings do.
 */
#include "services/config/endpoint_settings.h"

#include <algorithm>

#include "services/application/command_line.h"
#include "services/config/config_repository.h"

namespace game {

static PerRun<std::shared_ptr<EndpointSettings>> current;

std::shared_ptr<EndpointSettings>& EndpointSettings::Current() { return current; }

void EndpointSettingsStep::Load() {
  try {
    EndpointSettings::Current() = ConfigProvider->GetConfig(ConfigPaths::Endpoints)->GetObjectOf<EndpointSettings>();
    ApplyCommandLine();
  } catch (const std::exception& error) {
    FailWithException<EndpointSettingsFailedEvent>(
        std::string("The server addresses cannot be loaded: ") + error.what(), std::current_exception());
  }
}

void EndpointSettingsStep::ApplyCommandLine() {
  std::string name;
  if (!CommandLineArgs::OfProcess().TryGetValue(CommandLineKeys::EndpointName, name)) return;
  if (!IsValidName(name)) {
    throw ArgumentError(FormatText("invalid endpoint name \"{0}\" after the switch {1}: use letters, digits and - only",
                                   name, CommandLineKeys::EndpointName));
  }
  // The name "8080" has digits only and selects that port on this machine, while "eu-1" becomes
  // the first part of a host name. An empty name would pass this test too, but IsValidName has
  // refused it.
  const bool isPort = std::all_of(name.begin(), name.end(), [](char c) { return c >= '0' && c <= '9'; });
  std::string base = FormatText(isPort ? "http://127.0.0.1:{0}" : "https://{0}.example.com", name);
  EndpointSettings::Current()->DataUrl = base + "/client-settings.yml";
  EndpointSettings::Current()->StatusUrl = base + "/status.yml";
}

bool EndpointSettingsStep::IsValidName(std::string_view name) {
  return !name.empty() &&
         std::all_of(name.begin(), name.end(), [](char c) { return IsNameChar(static_cast<unsigned char>(c)); });
}

bool EndpointSettingsStep::IsNameChar(char32_t c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-';
}

}  // namespace game
