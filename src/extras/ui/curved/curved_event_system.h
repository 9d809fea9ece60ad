#pragma once

#include "framework/framework.h"
#include "platform/ui/event_system.h"

namespace game {

/// Also works while the window has no focus, because a headset shows the game in another window.
class CurvedEventSystem : public EventSystem {
 public:
  FIELDS(EventSystem)
  static PerRun<Ref<CurvedEventSystem>> Instance;
  void Awake() override;
  void OnApplicationFocus(bool) override { EventSystem::OnApplicationFocus(true); }
};

}  // namespace game
