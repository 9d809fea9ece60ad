/*
 * Keeps the entity of the signed-in person in one shared place and shows that person's name and
 * level. The system sets it when the user component appears and clears it when the component goes;
 * the label reads it whenever it is enabled or refreshed.
 */
#include "ui/core/user_level_view.h"

#include "account/current_user.h"
#include "account/user_components.h"
#include "framework/engine/event_dispatch.h"
#include "menus/panels/level_progress_request.h"
#include "platform/ui/button.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"

namespace game {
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
    // Another user may have been remembered since, and must not be cleared by the departure of an
    // older one.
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

LevelProgress CurrentUser::Progress() {
  if (!*user) ThrowNullReference("current user");
  // The answer is read as soon as the event was scheduled, so its handler must fill it in during
  // this call.
  return EventDispatch::ScheduleNew<LevelProgressRequestEvent>(user->get()).Progress;
}

void ServiceTextLabel::SetFromService() {
  if (!*user) ThrowNullReference("current user");
  NameText->SetContent((*user)->GetComponentOf<NameTextComponent>().Text);
}

void ServiceTextLabel::Refresh() {
  // The label may be enabled before the sign-in; it then keeps its texts, whereas SetFromService
  // would throw.
  if (!*user) return;
  SetFromService();
  LevelProgress progress = CurrentUser::Progress();
  // Levels count from 0 but are shown from 1: level 4 reads 5, and the next one 6. With the span
  // filled, no next level is named.
  LevelText->SetContent(FormatNumber(progress.Level + 1));
  NextLevelText->SetContent(progress.InLevel < progress.Span ? FormatNumber(progress.Level + 2) : "");
  ProgressSlider->SetValue(progress.Fraction());
  ProgressText->SetContent(FormatText(ProgressTemplate.Text(), progress.InLevel, progress.Span));
}

void ServiceTextLabel::SetInteractable(bool value) {
  InteractiveObject->GetComponent<Button>()->SetInteractable(value);
}
void ServiceTextLabel::SetActiveState(bool value) {
  InteractiveObject->SetActive(value);
  InactiveObject->SetActive(!value);
}

}  // namespace game
