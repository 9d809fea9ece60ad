#pragma once

#include "framework/framework.h"
#include "platform/ui/event_system.h"

namespace game {

/// Goes on while the window has lost the focus: who wears a headset looks at another one.
class CurvedEventSystem : public EventSystem {
 public:
  FIELDS(EventSystem)
  static PerRun<Ref<CurvedEventSystem>> Instance;
  void Awake() override;
  void OnApplicationFocus(bool) override { EventSystem::OnApplicationFocus(true); }
};

}  // namespace game
