#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// A text with a placeholder for a number.
struct HudNumberLabel : Behaviour, IComponent {
  Ref<platform::Text> Text;
  LocalizedKey Key;
  FIELDS(Behaviour, Text, Key)
};
/// From the server: the new number for all number labels.
struct HudLabelEvent : EcsEvent, SharedMarker {
  int Argument = 0;
  FIELDS(EcsEvent, Argument)
};
struct HudLabelChangedEvent : EcsEvent {};

/// Next to a number label: plays an animation when the number has changed.
struct AnimatorTriggerRelay : Behaviour, IComponent {
  static constexpr std::string_view Trigger = "Changed";
  Ref<platform::Animator> Animator;
  FIELDS(Behaviour, Animator)
  void Fire() { Animator->SetTrigger(Trigger); }
};

}  // namespace game
