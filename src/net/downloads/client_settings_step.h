#pragma once

#include "framework/needs/config.h"
#include "services/boot/load_step.h"

namespace game {

struct ClientSettingsInvalidEvent : EcsEvent {};      // the answer is empty or damaged
struct ClientSettingsRefusedEvent : EcsEvent {};      // the server answered with an error
struct ClientSettingsUnreachableEvent : EcsEvent {};  // the server did not answer

/// Downloads the client settings.
class ClientSettingsStep : public LoadStep {
 public:
  static bool& SkipDownload();  // true if an earlier scene has already loaded the settings
  static std::string BuildUrl();
  void Update() override;

  static inline Injected<IYamlService> Deserializer;

 protected:
  void Run() override;

 private:
  void Read();
};

}  // namespace game
