/*
 * Handles the server's reply to a text that the user has entered: success becomes two events on
 * the user's entity, failure resets the form.
 */
#include "extras/menus/store/input_request_form.h"

#include "account/login/form_reply.h"
#include "extras/ui/animation/animated_focus_panel.h"
#include "framework/system.h"
#include "model/user/current_user.h"
#include "platform/ui/input_field.h"

namespace game {
namespace {

class InputResultSystem : public EntityLookup {
 public:
  struct FormNode : Node {
    Has<InputRequestForm> Form;
    Has<AnimatedFocusPanel> Panel;
  };

  InputResultSystem() { On<&InputResultSystem::OnResult>(); }

  void OnResult(FormReplyEvent& reply, NodeWith<CurrentUserComponent>& user, Each<All<FormNode>> form) {
    if (reply.Success) {
      ScheduleEventOfTypeOnNode<InputRequestAcceptedEvent>(user);
      // Sent on success only; a refused text ends with neither of the two events.
      ScheduleEventOfTypeOnNode<InputRequestFinishedEvent>(user);
    } else {
      // Emptied along with hiding, so the refused text is gone when the panel is opened again.
      form->Form->Field->SetText("");
      form->Panel->Hide();
    }
  }
};
INSTALL("MenuScreensInstaller.Install", 500, InputResultSystem);

}  // namespace
}  // namespace game
