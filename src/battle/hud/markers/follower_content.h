#pragma once

#include "framework/component.h"
#include "framework/injected.h"
#include "platform/ui/canvas_group.h"
#include "services/loop/game_time.h"
#include "ui/gauges/clamped_fill_bar.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class EntityBehaviour;

/// A bar on a marker. It can fill up over some seconds, and can be moved in front of or behind the other bars.
class HudLayerFader : public ClampedFillBar {
 public:
  using Requires = Needs<CanvasGroup>;
  static inline Injected<ITimeSource> Clock;
  FIELDS(ClampedFillBar)

  float Value() const { return isRunning ? pendingValue : Fill(); }
  void SetValue(float value);  // if the bar is filling up, the value appears afterwards
  void SendToBack();
  void BringToFront();
  void StartTimed(float seconds);

  void Awake() override;
  void Update() override;

 private:
  float pendingValue = 0, progress = 0, duration = 0;
  bool isRunning = false;
  Ref<CanvasGroup> group;
  float wakeAlpha = 1;
};

/// The name and the health of a vehicle on its marker.
struct FollowerContent : Behaviour, IComponent {
  Ref<Text> PlayerName;
  Ref<HudLayerFader> Health;
  FIELDS(Behaviour, PlayerName, Health)
};

Ref<EntityBehaviour> FollowerContentPrefab();

}  // namespace game
