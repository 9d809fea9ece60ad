/*
 * Writes the current user's name, level and progress into a menu widget's labels and switches its
 * interactive and inactive objects. A refresh runs on enabling and does nothing while there is no
 * user entity. A small system then supplies the name once that entity has its name component.
 */
#include "menus/account/user_level_view.h"

#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "model/user/user_components.h"
#include "platform/ui/button.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"

namespace game {

void ServiceTextLabel::SetFromService() {
  if (NameText) NameText->SetContent(PartOf<NameTextComponent>(CurrentUser::Required()).Text);
}

void ServiceTextLabel::Refresh() {
  if (!CurrentUser::Entity()) return;
  SetFromService();
  if (!LevelText) return;  // null if the label only shows the name
  LevelProgress progress = CurrentUser::Progress();
  // The labels show the stored level plus one: a Level of 4 reads 5, with 6 as the next level. The
  // next level is blank once InLevel reaches Span, as with 0 of 0.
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

namespace {

/// Fills labels that were created before the user's entity.
class UserLabelSystem : public EntityLookup {
 public:
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
    Has<NameTextComponent> Name;
  };
  UserLabelSystem() { On<&UserLabelSystem::ShowName>(); }

  // Writes the name alone; the level texts and the slider stay as they are.
  void ShowName(ComponentAddedEvent&, UserNode& user, Each<All<NodeWith<ServiceTextLabel>>> label) {
    if (const auto& name = label->Its->NameText) name->SetContent(user.Name->Text);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, UserLabelSystem);

}  // namespace

}  // namespace game
