#include "menus/navigation/menu_flow.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/animation/clips.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/popups/dialog_popup.h"

namespace game {
namespace {

Ref<DialogPopup> AddQuestion(GameObject& parent, std::string_view name, std::string_view key) {
  Ref<DialogPopup> dialog;
  Ui::Hidden(parent, name, [&](GameObject& window) {
    Ui::Place(window, {0.5f, 0.5f}, {0, 0}, {600, 240});
    Ui::OwnEntity(window);
    UiSurface::Window(window);
    window.AddComponent<VerticalLayoutGroup>();
    window.AddComponent<CanvasGroup>();
    window.AddComponent<Animator>()->Controller = PopupClips(&DialogPopup::FinishHide);
    dialog = window.AddComponent<DialogPopup>();
    dialog->MessageText = Ui::Label(window, "Question", key);
    Ui::Row(window, "Answers", [&](GameObject& row) {
      dialog->FirstButton = Ui::AddButton(row, "No", "leaveNo");
      dialog->SecondButton = Ui::AddButton(row, "Yes", "leaveYes");
    });
  });
  return dialog;
}

/// The last two buttons of the bar: both ask before they act.
void BuildLeaveDialogs(MenuScene& scene) {
  const Ref<DialogPopup> signOut = AddQuestion(*scene.Popups, "SignOutDialog", "leaveSignOutQuestion");
  signOut->GetGameObject()->AddComponent<SignOutDialog>();
  auto button = EntityEvents::AddButton<SignOutShowDialogEvent>(*scene.Bar, "SignOut", "leaveSignOut")->GetGameObject();
  Ui::OwnEntity(*button);
  button->AddComponent<SignOutDialogOpener>()->Dialog = signOut;

  const Ref<DialogPopup> quit = AddQuestion(*scene.Popups, "QuitDialog", "leaveQuitQuestion");
  auto trigger = quit->GetGameObject()->AddComponent<EntityEventTrigger<ScreenHotkeyQuitEvent>>();
  quit->SecondButton->OnClick.Wire(trigger, &EntityEventTrigger<ScreenHotkeyQuitEvent>::Send);
  button = EntityEvents::AddButton<ScreenHotkeyShowDialogEvent>(*scene.Bar, "Quit", "leaveQuit")->GetGameObject();
  Ui::OwnEntity(*button);
  button->AddComponent<MenuDialogOpener>()->Dialog = quit;
}
MENU_PART(850, BuildLeaveDialogs);

}  // namespace
}  // namespace game
