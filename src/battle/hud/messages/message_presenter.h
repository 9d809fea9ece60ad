#pragma once

#include <set>

#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"

namespace game {

/// A panel for several messages of the battle. It is visible while there is at least one request and no block.
class HudMessagePresenter : public Behaviour, public IComponent {
 public:
  using Requires = Needs<CanvasGroup, Animator>;
  // Parameter of the animator, in addition to ShownFlag: the `flag` of the last call that changed `Requests` or
  // `Blocks`.
  static constexpr std::string_view ModeFlag = "Mode";
  using Reasons = std::set<std::string, std::less<>>;

  FIELDS(Behaviour)
  Reasons Requests, Blocks;

  bool IsHidden() const { return Requests.empty() || !Blocks.empty(); }
  void Reapply() { Refresh(true); }
  void AddRequest(std::string_view reason, bool flag);
  void RemoveRequest(std::string_view reason, bool flag);
  void AddBlock(std::string_view reason, bool flag);
  void RemoveBlock(std::string_view reason, bool flag);
  void ClearReasons();
  void Refresh(bool flag);  // updates the animator if it is enabled
  void Initialise();

  void Awake() override { Initialise(); }
  void OnEnable() override { Reapply(); }
};

/// From the server: shows the panel for some seconds.
struct HudAnnouncementEvent : EcsEvent, SharedMarker {
  float Seconds = 0;
  FIELDS(EcsEvent, Seconds)
};
/// From the server: shows the panel with its hint again.
struct HudHintEvent : EcsEvent, SharedMarker {};

// On the same object as the HudMessagePresenter.

struct HintDurationComponent : Behaviour, IComponent {
  int Seconds = 10;
  FIELDS(Behaviour, Seconds)
};
struct HintShownComponent : Behaviour, IComponent {
  bool AlreadyShown = false;
  FIELDS(Behaviour, AlreadyShown)
};
/// On the panel, while the time of the hint runs.
struct HudMessageTimerComponent : PlainComponent {
  ScheduledEvent Timeout;
};
struct HudMessageTimeoutEvent : EcsEvent {};

/// On the panel: the side of the player's vehicle.
struct MessageSideComponent : PlainComponent {
  std::int64_t Side = 0;
  FIELDS(PlainComponent, Side)
};

/// Passes two flags on to the animator of a message panel. Animations and prefabs set the flags.
struct AnimatorFlagsView : Behaviour {
  static constexpr std::string_view SecondFlag = "Highlighted";
  bool FlagA = false, FlagB = false;
  FIELDS(Behaviour, FlagA, FlagB)
  void SetFlagPair(bool first, bool second) { FlagA = first, FlagB = second; }
  void Apply();
  void OnEnable() override { Apply(); }
  void OnDidApplyAnimationProperties() override { Apply(); }
};

}  // namespace game
