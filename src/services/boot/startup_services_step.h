#pragma once

#include "framework/system.h"
#include "services/boot/simple_load_step.h"

namespace game {

class IEngineService;
class IYamlService;
struct CurrentUserComponent;

/// The last step before the modules: the clock, the vector converter, and who is logged in.
class StartupServicesStep : public SimpleLoadStep<CompletesAtOnce> {
 public:
  static inline Injected<IEngineService> EngineService;
  static inline Injected<IYamlService> YamlService;

 private:
  void Run() override;
  void RegisterServices();
  void RegisterSystems();
};

/// Keeps the user's id for the log records.
class UserLogContextSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  UserLogContextSystem();
  void RememberUser(ComponentAddedEvent& event, UserNode& user);
  void ForgetUser(ComponentRemovedEvent& event, UserNode& user);
};

}  // namespace game
