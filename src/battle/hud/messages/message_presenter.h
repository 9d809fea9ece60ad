#pragma once

#include <set>

#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"

namespace game {

/// The panel that several messages of the battle share: it shows while somebody asks for it and nobody forbids it.
class HudMessagePresenter : public Behaviour, public IComponent {
 public:
  using Requires = Needs<CanvasGroup, Animator>;
  static constexpr std::string_view ModeFlag = "Mode";  // beside ShownFlag; the flag of the latest change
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
  void Refresh(bool flag);  // tells the animator, unless that rests
  void Initialise();

  void Awake() override { Initialise(); }
  void OnEnable() override { Reapply(); }
};

/// The server asks for the panel for some seconds.
struct HudAnnouncementEvent : EcsEvent, SharedMarker {
  float Seconds = 0;
  FIELDS(EcsEvent, Seconds)
};
/// The server shows the hint once more.
struct HudHintEvent : EcsEvent, SharedMarker {};

// Beside the presenter.

struct HintDurationComponent : Behaviour, IComponent {
  int Seconds = 10;
  FIELDS(Behaviour, Seconds)
};
struct HintShownComponent : Behaviour, IComponent {
  bool AlreadyShown = false;
  FIELDS(Behaviour, AlreadyShown)
};
/// While the hint's time runs.
struct HudMessageTimerComponent : PlainComponent {
  ScheduledEvent Timeout;
};
struct HudMessageTimeoutEvent : EcsEvent {};

/// Whose messages the panel shows: the side of the own vehicle.
struct MessageSideComponent : PlainComponent {
  std::int64_t Side = 0;
  FIELDS(PlainComponent, Side)
};

/// Two flags that clips and prefabs set, passed on to the animator of such a panel.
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
