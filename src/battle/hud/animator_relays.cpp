/*
 * Copies the two flags of AnimatorFlagsView to the animator of its object, and fires a label's
 * relay when its HUD text changes.
 */
#include "battle/hud/animator_relays.h"

#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/message_presenter.h"
#include "framework/system.h"
#include "ui/animation/clips.h"

namespace game {

void AnimatorFlagsView::Apply() {
  auto animator = GetComponent<Animator>();
  // FlagB alone sets the mode. FlagA sets both other flags, so they can't differ.
  animator->SetBool(HudMessagePresenter::ModeFlag, FlagB);
  animator->SetBool(SecondFlag, FlagA);
  animator->SetBool(ShownFlag, FlagA);
}

namespace {

class LabelAnimationSystem : public EntityLookup {
 public:
  struct RelayNode : Node {
    Has<AnimatorTriggerRelay> Relay;
  };
  LabelAnimationSystem() { On<&LabelAnimationSystem::AnimateLabel>(); }
  void AnimateLabel(HudLabelChangedEvent&, RelayNode& label) { label.Relay->Fire(); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, LabelAnimationSystem);

}  // namespace game
