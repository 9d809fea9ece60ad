/*
 * Adds the sign-out and quit buttons to the navigation bar, each with a question dialog among the
 * scene's popups. A button does not act by itself: its opener component holds the dialog to show,
 * and the action follows from the dialog.
 */
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/question_dialog.h"
#include "ui/buttons/button_look.h"
#include "ui/buttons/send_on_click.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/menu/menu_scene.h"

namespace game {
namespace {

// `E` is the event tied to the button, so each opener needs an event type of its own.
template <class E>
Ref<GameObject> AddOpener(MenuScene& scene, std::string_view name, std::string_view key, std::string_view icon) {
  return ButtonLook::IconOnly(ButtonLook::Tab(EntityEvents::AddButton<E>(*scene.Bar, name, key)), icon)
      ->GetGameObject();
}

/// Adds the last two buttons of the navigation bar, "Sign out" and "Quit". Both ask for a confirmation.
void BuildLeaveDialogs(MenuScene& scene) {
  const Ref<DialogPopup> signOut = AddQuestion(*scene.Popups, "SignOutDialog", "leaveSignOutQuestion");
  signOut->GetGameObject()->AddComponent<SignOutDialog>();
  auto button = AddOpener<SignOutShowDialogEvent>(scene, "SignOut", "leaveSignOut", "signOut");
  Ui::OwnEntity(*button);
  button->AddComponent<SignOutDialogOpener>()->Dialog = signOut;

  const Ref<DialogPopup> quit = AddQuestion(*scene.Popups, "QuitDialog", "leaveQuitQuestion");
  // Quitting hangs on the dialog's second button; the button in the bar only has the event that
  // shows the dialog.
  SendOnClick<ScreenHotkeyQuitEvent>(*quit->SecondButton->GetGameObject());
  button = AddOpener<ScreenHotkeyShowDialogEvent>(scene, "Quit", "leaveQuit", "quit");
  Ui::OwnEntity(*button);
  button->AddComponent<MenuDialogOpener>()->Dialog = quit;
}
MENU_PART(850, BuildLeaveDialogs);

}  // namespace
}  // namespace game
