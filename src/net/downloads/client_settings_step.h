#pragma once

#include "framework/needs/config.h"
#include "services/boot/load_step.h"

namespace game {

struct ClientSettingsInvalidEvent : EcsEvent {};      // an empty answer, or one that cannot be read
struct ClientSettingsRefusedEvent : EcsEvent {};      // the server has answered with an error
struct ClientSettingsUnreachableEvent : EcsEvent {};  // no answer

/// Fetches what the server tells a client at start.
class ClientSettingsStep : public LoadStep {
 public:
  static bool& SkipDownload();  // the settings of this program are there already: a later scene needs no new ones
  static std::string BuildUrl();
  void Update() override;

  static inline Injected<IYamlService> Deserializer;

 protected:
  void Run() override;

 private:
  void Read();
};

}  // namespace game
