#pragma once

#include "framework/needs/config.h"
#include "services/boot/load_step.h"

namespace game {

/// Which servers the game talks to.
struct EndpointSettings : Described {
  std::string DataUrl;    // of the client settings
  std::string StatusUrl;  // of the service status
  std::string Tag;        // "1.2@eu-1": the installed version and the endpoint; for logs and addresses
  FIELDS(Described, DataUrl, StatusUrl, Tag)

  static std::shared_ptr<EndpointSettings>& Current();  // none until they are loaded
};

struct EndpointSettingsFailedEvent : EcsEvent {};

/// Reads the settings; the switch `-endpoint=eu-1` replaces their addresses.
class EndpointSettingsStep : public LoadStep {
 public:
  static inline Injected<IConfigProvider> ConfigProvider;

  void Load();
  static void ApplyCommandLine();  // ArgumentError for a name with other characters
  static bool IsValidName(std::string_view name);
  static bool IsNameChar(char32_t character);  // letters, digits and '-', all ASCII

 protected:
  void Run() override { Load(); }
  bool EndsWithRun() const override { return true; }
};

}  // namespace game
