#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/rooms/battle_room_settings.h"
#include "platform/ui/text.h"
#include "services/math/int_range.h"
#include "ui/text/localization.h"

namespace platform {
class RectTransform;
}  // namespace platform

namespace game {

class DualTextLabel;
class TextReveal;
class ToggleRowView;

// A row in a list of rooms. The first click shows details, the second one chooses the room.

// On the entity of a row.
struct EchoTextComponent : PlainComponent, SharedMarker {  // the room's name
  std::string Text;
  BattleModeKind Kind = {};
  FIELDS(PlainComponent, Text, Kind)
};
struct EchoDelayComponent : PlainComponent, SharedMarker {  // seconds until the row hides its details again
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
struct EchoRangeComponent : PlainComponent, SharedMarker {  // the levels that the room allows
  IntRange Range;
  bool IsNotAbove = true, IsNotBelow = true;  // whether the user's level is not above `Range`, and not below it
  FIELDS(PlainComponent, Range, IsNotAbove, IsNotBelow)
};

// To the entity of a row.
struct EchoRememberedEvent : EcsEvent {};  // after the first click
struct EchoMatchedEvent : EcsEvent {};     // after the second click
struct EchoExpiredEvent : EcsEvent {};     // when the delay after the first click is over

class EchoRow : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Frame, Hint, Chosen, Running, Warning;
  Ref<DualTextLabel> Name;
  Ref<TextReveal> Levels;
  Ref<ToggleRowView> WarningText;
  LocalizedKey LevelsKey{"roomLevels"}, TooHighKey{"roomLevelTooHigh"}, TooLowKey{"roomLevelTooLow"};
  FIELDS(Behaviour, Frame, Hint, Chosen, Running, Warning, Name, Levels, WarningText, LevelsKey, TooHighKey, TooLowKey)

  static Ref<EchoRow> Build(GameObject& object);
};

/// Details that open next to a selected row.
class AnchoredPart : public Behaviour, public IComponent {
 public:
  Ref<RectTransform> Rect;
  Ref<GameObject> Part;
  FIELDS(Behaviour, Rect, Part)
};

}  // namespace game
