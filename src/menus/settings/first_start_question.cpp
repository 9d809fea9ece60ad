/*
 * Asks once per run, when the home screen appears and a ResolutionConfirm object exists, whether
 * the game may leave its small window. The builder creates the dialog and stores it in a
 * FirstStartQuestion, where the system finds it. The second button sends an event that Confirm
 * handles, while the first calls KeepWindow directly. Both ways end in ResolutionConfirm::Apply,
 * so the answers differ only in the settings that KeepWindow writes before it.
 */
#include "framework/system.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/popup_backgrounds.h"
#include "menus/navigation/question_dialog.h"
#include "menus/settings/resolution_confirm.h"
#include "model/options/game_settings.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/send_on_click.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"

namespace game {
namespace {

/// Asks whether the game may leave the small window of its first start.
class FirstStartQuestion : public Behaviour, public IComponent {
 public:
  Ref<DialogPopup> Dialog;
  FIELDS(Behaviour, Dialog)

  /// Handles the answer "No": keeps the window, also at the next start.
  void KeepWindow() {
    GameSettings& settings = GameSettings::Existing();
    // The window can have a size that is not offered, so the nearest offered resolution is stored
    // instead.
    settings.SetResolution(settings.NearestResolution(Screen::Width(), Screen::Height()));
    settings.Windowed = true;
    ResolutionConfirm::Apply();
  }
};

class FirstStartSystem : public EntityLookup {
 public:
  FirstStartSystem() {
    On<&FirstStartSystem::Ask>();
    On<&FirstStartSystem::Confirm>();
  }

  void Ask(HomeScreenShownEvent&, Node&, All<NodeWith<FirstStartQuestion>> question, PopupBackgrounds backgrounds) {
    const bool isInSmallWindow = Object::FindObjectOfType<ResolutionConfirm>(true) != nullptr;
    // The order of the two conditions matters: wasAsked is set only if the small window is there,
    // so a home screen shown without it does not use up the question.
    if (isInSmallWindow && !std::exchange(wasAsked, true)) question->Its->Dialog->Show(AnimatorsOf(backgrounds));
  }
  void Confirm(ScreenHotkeyConfirmResolutionEvent&, Node&) { ResolutionConfirm::Apply(); }

 private:
  bool wasAsked = false;  // since the game started; without an answer, the next start asks again
};
INSTALL("MenuScreensInstaller.Install", 500, FirstStartSystem);

void BuildFirstStartQuestion(MenuScene& scene) {
  const Ref<DialogPopup> dialog = AddQuestion(*scene.Popups, "FirstStartDialog", "settingsFirstStartQuestion");
  SendOnClick<ScreenHotkeyConfirmResolutionEvent>(*dialog->SecondButton->GetGameObject());
  Ui::Child(*scene.Panels, "FirstStart", [&](GameObject& object) {
    Ui::OwnEntity(object);
    const auto question = object.AddComponent<FirstStartQuestion>();
    question->Dialog = dialog;
    dialog->FirstButton->OnClick.Wire(question, &FirstStartQuestion::KeepWindow);
  });
}
MENU_PART(860, BuildFirstStartQuestion);

}  // namespace
}  // namespace game
