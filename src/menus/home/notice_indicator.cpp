#include "menus/home/notice_indicator.h"

#include "account/notices/notice_cards.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

struct IndicatorCheckEvent : EcsEvent {};

/// Updates the indicator one frame after a change, because removed notices are still found in the frame of their
/// removal.
class FrameMarkedIndicatorSystem : public EntityLookup {
 public:
  static constexpr float CheckDelay = 3;  // seconds

  using IndicatorNode = NodeWith<NoticeIndicator>;
  using RewardNode = NodeWith<NoticeRewardComponent>;

  FrameMarkedIndicatorSystem() {
    On<&FrameMarkedIndicatorSystem::Mark>();
    On<&FrameMarkedIndicatorSystem::Refresh>();
    On<&FrameMarkedIndicatorSystem::Flash>();
  }

  void Mark(AnyOf<When<ComponentAddedEvent, RewardNode>, When<ComponentRemovedEvent, RewardNode>,
                  When<LobbyReadyEvent, UserEntity>, When<IndicatorCheckEvent, IndicatorNode>,
                  When<ComponentAddedEvent, IndicatorNode>>) {
    MarkedFrame = Time::FrameCount() + 1;
  }
  void Refresh(FrameEvent&, IndicatorNode& indicator) {
    if (Time::FrameCount() == MarkedFrame) SetIndicator(indicator, !NodesOfType<RewardNode>().empty());
  }
  /// Turns the indicator on, because a new level can bring notices. Checks for rewards after a delay.
  void Flash(LevelChangedEvent&, UserEntity&, All<IndicatorNode> indicator) {
    SetIndicator(*indicator, true);
    NewEventOfType<IndicatorCheckEvent>().AttachNode(*indicator).ScheduleDelayed(CheckDelay);
  }

 private:
  static void SetIndicator(const IndicatorNode& indicator, bool isOn) {
    indicator.Its->Animator->SetBool(ShownFlag, isOn);
  }

  std::int32_t MarkedFrame = -1;
};
INSTALL("MenuScreensInstaller.Install", 500, FrameMarkedIndicatorSystem);

}  // namespace
}  // namespace game
