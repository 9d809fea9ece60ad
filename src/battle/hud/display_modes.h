#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/ui/canvas_group.h"

namespace game {

struct HudTeamValues;

/// Which of the groups below are visible. 0: all, 1: all except HudOptionalGroup, 2: only HudFadedGroup, 3: only
/// `First` and `Second` of HudObjectGroup, 4: none.
struct HudDisplayModeComponent : PlainComponent {
  int Mode = 0;
  FIELDS(PlainComponent, Mode)
};
struct HudDisplayModeEvent : EcsEvent {
  int Mode = 0;
  FIELDS(EcsEvent, Mode)
};

/// On the entity with the current mode: objects that the modes hide.
struct HudObjectGroup : Behaviour, IComponent {
  Ref<GameObject> First, Second, Third;
  FIELDS(Behaviour, First, Second, Third)
};
struct HudFadedGroup : Behaviour, IComponent {  // visible in the modes 0 to 2; `Object` only in 0 and 1
  using Requires = Needs<CanvasGroup>;
  Ref<GameObject> Object;
  FIELDS(Behaviour, Object)
};
struct HudOptionalGroup : Behaviour, IComponent {
  using Requires = Needs<CanvasGroup>;
  FIELDS(Behaviour)
};

/// Shows and hides its object together with the scores of the sides, which are elsewhere on the battle display.
class HudScoresCompanion : public Behaviour {
 public:
  using Requires = Needs<CanvasGroup>;
  FIELDS(Behaviour)

  void LateUpdate() override;

 private:
  Ref<HudTeamValues> scores;
};

struct HudDisplayModes {
  static int NextMode(int mode) { return mode == 4 ? 0 : mode + 1; }
  static void SetGroupVisible(const Component& group, bool isVisible);  // uses the group's CanvasGroup
  static void SetObjectActive(GameObject& object, bool isActive) { object.SetActive(isActive); }
  static void SetAlpha(CanvasGroup& group, bool isVisible);
};

}  // namespace game
