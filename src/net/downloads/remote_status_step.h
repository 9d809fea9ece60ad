#pragma once

#include "framework/needs/config.h"
#include "services/boot/load_step.h"

namespace game {

/// The document at the status address.
struct ServiceStatus : Described {
  int Code = 0;  // every code except 0 means that the service is closed
  FIELDS(Described, Code)
};

struct StatusBlockedEvent : EcsEvent {};
struct StatusInvalidEvent : EcsEvent {};
struct StatusUnreachableEvent : EcsEvent {};

/// Checks whether the service is open before the game connects.
class RemoteStatusStep : public LoadStep {
 public:
  static constexpr std::string_view SkipSwitch = "-no-status-check";
  static constexpr std::string_view StatusUrlKey = "-status-url";  // followed by =http://...

  void Update() override;
  FIELDS(LoadStep)
  int Result = 0;

  static inline Injected<IYamlService> Decoder;

 protected:
  void Run() override;

 private:
  void ReadStatus();
};

}  // namespace game
