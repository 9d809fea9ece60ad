#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// The status line of the battle. Moves when its text changes.
class HudStatusLabel : public Behaviour {
 public:
  static constexpr std::string_view ChangeTrigger = "Change";
  FIELDS(Behaviour)
  std::optional<std::string> CurrentText;

  void SetText(std::string_view text);
  void Clear();
};

// On the display; the texts come with its prefab.

/// What the status line says while the battle has not begun, and when it has.
struct HudWaitingStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
struct HudFightStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
struct HudEndedStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
struct HudDestroyedStatus : Behaviour, IComponent {
  LocalizedKey Text;
  FIELDS(Behaviour, Text)
};
/// The scores of both sides.
struct HudTeamValues : Behaviour, IComponent {
  Ref<platform::Text> First, Second;
  FIELDS(Behaviour, First, Second)
};

/// What the status line says now. Shared with anything.
struct StatusTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

}  // namespace game
