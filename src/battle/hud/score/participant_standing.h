#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

// Battles without sides: how many participants are left, and their scores.

// On the battle display.
struct StatusView : Behaviour, IComponent {  // the strip with the player's standing
  Ref<GameObject> PlaceCaption;
  FIELDS(Behaviour, PlaceCaption)
};
struct StatusNotice : Behaviour, IComponent {};  // hidden when the battle starts

/// On a participant. `Present` is the number of participants left or the participant's place, depending on the rules.
struct ParticipantCountComponent : PlainComponent, SharedMarker {
  std::int32_t Present = 0, Score = 0;
  FIELDS(PlainComponent, Present, Score)
};
struct ScoreLimitComponent : PlainComponent, SharedMarker {  // on the battle
  std::int32_t Score = 0;
  FIELDS(PlainComponent, Score)
};

/// To the battle: counts the participants again.
struct ParticipantsChangedEvent : EcsEvent {};
/// To a player, from the server: the player's ParticipantCountComponent has new values.
struct ParticipantCountChangedEvent : EcsEvent, SharedMarker {};

/// A strip of the display with a wide and a narrow layout.
class HudLayoutPresets : public Behaviour, public IComponent {
 public:
  Ref<LayoutElement> SizeTarget;
  Ref<RectTransform> RightPart, LeftPart;
  Ref<Text> NumberText;
  FIELDS(Behaviour, SizeTarget, RightPart, LeftPart, NumberText)

  void ApplyWide() { Apply(391, -76, 0); }
  void ApplyNarrow() { Apply(130.6f, -37, 20); }
  void SetNumber(int number) { NumberText->SetContent(platform::ToText(number)); }

 private:
  void Apply(float size, float height, float overhang);
};

}  // namespace game
