#include "framework/system.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/navigation/question_dialog.h"
#include "menus/settings/resolution_confirm.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/send_on_click.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

/// Whether the game may leave the small window of its first start.
class FirstStartQuestion : public Behaviour, public IComponent {
 public:
  Ref<DialogPopup> Dialog;
  FIELDS(Behaviour, Dialog)
};

class FirstStartSystem : public EntityLookup {
 public:
  FirstStartSystem() { On<&FirstStartSystem::Ask>(); }

  void Ask(HomeScreenShownEvent&, Node&, All<NodeWith<FirstStartQuestion>> question, PopupBackgrounds backgrounds) {
    const bool isInSmallWindow = Object::FindObjectOfType<ResolutionConfirm>(true) != nullptr;
    if (isInSmallWindow && !std::exchange(wasAsked, true)) question->Its->Dialog->Show(AnimatorsOf(backgrounds));
  }

 private:
  bool wasAsked = false;  // in this run; the next one asks again until the answer is yes
};
INSTALL("MenuScreensInstaller.Install", 500, FirstStartSystem);

void BuildFirstStartQuestion(MenuScene& scene) {
  const Ref<DialogPopup> dialog = AddQuestion(*scene.Popups, "FirstStartDialog", "settingsFirstStartQuestion");
  SendOnClick<ScreenHotkeyConfirmResolutionEvent>(*dialog->SecondButton->GetGameObject());
  Ui::Child(*scene.Panels, "FirstStart", [&](GameObject& object) {
    Ui::OwnEntity(object);
    object.AddComponent<FirstStartQuestion>()->Dialog = dialog;
  });
}
MENU_PART(860, BuildFirstStartQuestion);

}  // namespace
}  // namespace game
