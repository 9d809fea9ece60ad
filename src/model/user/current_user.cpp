/*
 * Holds the entity of the signed-in user in one shared variable. A system stores the entity when
 * CurrentUserComponent is added and clears it on removal, and the static methods of CurrentUser
 * read it.
 */
#include "model/user/current_user.h"

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "model/user/level_progress.h"
#include "model/user/level_progress_request.h"

namespace game {

REGISTER(CurrentUserComponent);

namespace {

PerRun<std::shared_ptr<IEntity>> user;

class CurrentUserSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  CurrentUserSystem() {
    On<&CurrentUserSystem::Remember>();
    On<&CurrentUserSystem::Forget>();
  }
  void Remember(ComponentAddedEvent&, UserNode& node) { CurrentUser::SetEntity(node.Entity->Share()); }
  void Forget(ComponentRemovedEvent&, UserNode& node) {
    // A late removal must not clear a newer user: if B was stored before A loses its component, B
    // stays.
    if (CurrentUser::Entity().get() == node.Entity) CurrentUser::SetEntity(nullptr);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, CurrentUserSystem);

}  // namespace

std::shared_ptr<IEntity> CurrentUser::Entity() { return *user; }
IEntity& CurrentUser::Required() {
  if (!Entity()) ThrowNullReference("user");
  return *Entity();
}
void CurrentUser::SetEntity(std::shared_ptr<IEntity> entity) { user = std::move(entity); }

// The answer travels in the event itself: it is scheduled on the user's entity, then its Progress
// is read. Required throws before the sign-in.
LevelProgress CurrentUser::Progress() {
  return EventDispatch::ScheduleNew<LevelProgressRequestEvent>(&Required()).Progress;
}

}  // namespace game
