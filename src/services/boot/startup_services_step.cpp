/*
 * Registers the engine's clock and a YAML converter for vectors, then runs the installers listed
 * under "StartupServicesStep.RegisterSystems". One of them is the system defined here: it copies
 * the id of the user's entity to LogContext when a CurrentUserComponent is added, and resets it
 * when the component is removed.
 */
#include "services/boot/startup_services_step.h"

#include "account/current_user.h"
#include "framework/engine/engine.h"
#include "framework/system.h"
#include "services/config/vector3_converter.h"
#include "services/logging/layout.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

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

}  // namespace

void StartupServicesStep::Run() {
  RegisterServices();
  RegisterSystems();
}

void StartupServicesStep::RegisterServices() {
  ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  YamlService->RegisterTypeConverter(std::make_shared<Vector3YamlConverter>());
}

void StartupServicesStep::RegisterSystems() { Installers::Run("StartupServicesStep.RegisterSystems", *EngineService); }

UserLogContextSystem::UserLogContextSystem() {
  On<&UserLogContextSystem::RememberUser>();
  On<&UserLogContextSystem::ForgetUser>();
}
// The name must match the text passed to Installers::Run above; otherwise the system would not be
// in the list that the step runs.
INSTALL("StartupServicesStep.RegisterSystems", 1, UserLogContextSystem);

void UserLogContextSystem::RememberUser(ComponentAddedEvent&, UserNode& user) {
  LogContext::UserEntityId = user.Entity->Id();
}

// Resets the id whichever user is removed, without comparing it to the remembered one.
void UserLogContextSystem::ForgetUser(ComponentRemovedEvent&, UserNode&) { LogContext::UserEntityId = 0; }

}  // namespace game
