#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "ui/text/localization.h"

namespace game {

/// The status line of the battle. Plays an animation when its text changes.
class HudStatusLabel : public Behaviour {
 public:
  static constexpr std::string_view ChangeTrigger = "Change";
  FIELDS(Behaviour)
  std::optional<std::string> CurrentText;

  void SetText(std::string_view text);
  void Clear();
};

// On the battle display: texts of the status line, which the prefab sets. There is one for each state of the battle,
// and one for a destroyed vehicle.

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

/// On the battle display: the scores of both sides.
struct HudTeamValues : Behaviour, IComponent {
  Ref<platform::Text> First, Second;
  FIELDS(Behaviour, First, Second)
};

/// On any entity, from the server: a text for the status line.
struct StatusTextComponent : PlainComponent, SharedMarker {
  std::string Text;
  FIELDS(PlainComponent, Text)
};

}  // namespace game
