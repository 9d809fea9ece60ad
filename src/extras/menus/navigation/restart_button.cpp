/*
 * Connects a click on the button of the same object to a restart.
 */
#include "extras/menus/navigation/restart_button.h"

#include "platform/ui/button.h"
#include "services/application/relauncher.h"

namespace game {

void StaticActionButton::Awake() {
  GetComponent<Button>()->OnClick.AddListener([] { Relauncher::Restart(); });
}

}  // namespace game
