/*
 * Registers shared services and then runs the installer list of the basic systems. One of these
 * systems is defined here: it copies the user's entity id and name to the log context, which is
 * shared by the whole program, and clears both when the user's component is removed.
 */
#include "app/start/startup_services_step.h"

#include "battle/weapons/hits/hit_list_codec.h"
#include "battle/weapons/hits/hit_snapshot.h"
#include "framework/system.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "net/protocol/protocol.h"
#include "net/protocol/vector3_codec.h"
#include "services/config/vector3_converter.h"
#include "services/logging/layout.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

/// Adds the user's id and name to the log records.
class UserLogContextSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  // Separate from `UserNode`, so that the id reaches the log even while the user has no name yet.
  struct NamedUserNode : UserNode {
    Has<NameTextComponent> Name;
  };
  UserLogContextSystem();
  void RememberUser(ComponentAddedEvent& event, UserNode& user);
  void RememberName(ComponentAddedEvent& event, NamedUserNode& user);
  void ForgetUser(ComponentRemovedEvent& event, UserNode& user);
};

}  // namespace

void StartupServicesStep::Run() {
  // Comes first, so that the systems find the clock, the codecs and the converter in place.
  RegisterServices();
  RegisterSystems();
}

void StartupServicesStep::RegisterServices() {
  // Registered under the interface, so that users of the clock do not depend on the engine's
  // implementation.
  ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  Protocol->RegisterCodec<Vector3>(std::make_unique<Vector3Codec>());
  Protocol->RegisterCodec<std::vector<HitSnapshot>>(std::make_unique<HitListCodec>());
  YamlService->RegisterTypeConverter(std::make_shared<Vector3YamlConverter>());
}

void StartupServicesStep::RegisterSystems() { Installers::Run("StartupServicesStep.RegisterSystems", *EngineService); }

UserLogContextSystem::UserLogContextSystem() {
  On<&UserLogContextSystem::RememberUser>();
  On<&UserLogContextSystem::RememberName>();
  On<&UserLogContextSystem::ForgetUser>();
}
// The name must match the one in `RegisterSystems`, or no installer runs this line and the log
// records lack the user.
INSTALL("StartupServicesStep.RegisterSystems", 1, UserLogContextSystem);

void UserLogContextSystem::RememberUser(ComponentAddedEvent&, UserNode& user) {
  LogContext::UserEntityId = user.Entity->Id();
}

void UserLogContextSystem::RememberName(ComponentAddedEvent&, NamedUserNode& user) {
  LogContext::UserText = user.Name->Text;
}

void UserLogContextSystem::ForgetUser(ComponentRemovedEvent&, UserNode&) {
  // Resets both values, so that records written after the user is gone do not carry the old id or
  // name.
  LogContext::UserEntityId = 0;
  LogContext::UserText->clear();
}

}  // namespace game
