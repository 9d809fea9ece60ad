/*
 * Puts the number from a HudLabelEvent into the number labels, then sends a second event to each
 * label so that its animation starts after the text has been set.
 */
#include "battle/hud/messages/number_label.h"

#include "framework/system.h"

namespace game {

REGISTER(HudLabelEvent);

namespace {

/// Writes new numbers into the labels.
class LabelAnimationSystem : public EntityLookup {
 public:
  struct LabelNode : Node {
    Has<HudNumberLabel> Label;
  };
  struct RelayNode : Node {
    Has<AnimatorTriggerRelay> Relay;
  };
  LabelAnimationSystem() {
    On<&LabelAnimationSystem::FillLabel>();
    On<&LabelAnimationSystem::AnimateLabel>();
  }
  void FillLabel(HudLabelEvent& event, Node&, Each<All<LabelNode>> label) {
    label->Label->Text->SetContent(FormatText(label->Label->Key.Text(), event.Argument));
    // The event goes to the label's own entity, so a label without an AnimatorTriggerRelay gets
    // its new text but no animation.
    ScheduleEventOfTypeOnNode<HudLabelChangedEvent>(*label);
  }
  void AnimateLabel(HudLabelChangedEvent&, RelayNode& label) { label.Relay->Fire(); }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, LabelAnimationSystem);

}  // namespace game
