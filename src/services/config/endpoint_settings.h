#pragma once

#include "framework/needs/config.h"
#include "services/boot/load_step.h"

namespace game {

/// Holds the addresses of the servers.
struct EndpointSettings : Described {
  std::string DataUrl;    // address of the client settings
  std::string StatusUrl;  // address of the service status
  std::string Tag;        // "1.2@eu-1": the installed version and the endpoint; for logs and addresses
  FIELDS(Described, DataUrl, StatusUrl, Tag)

  static std::shared_ptr<EndpointSettings>& Current();  // null until the settings are loaded
};

struct EndpointSettingsFailedEvent : EcsEvent {};

/// Reads the addresses from the configuration. The switch `-endpoint=eu-1` overrides them.
class EndpointSettingsStep : public LoadStep {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  void Load();
  static void ApplyCommandLine();  // throws ArgumentError for an invalid endpoint name
  static bool IsValidName(std::string_view name);
  static bool IsNameChar(char32_t character);  // letters, digits and '-', all ASCII

 protected:
  void Run() override { Load(); }
  bool EndsWithRun() const override { return true; }
};

}  // namespace game
