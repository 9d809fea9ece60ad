#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace game {

// Who is still there in a battle without sides, and how many points he has.

// On the display.
struct StatusView : Behaviour, IComponent {};    // shows while there is an objective
struct StatusNotice : Behaviour, IComponent {};  // goes when the battle begins

/// How many of the participants are left.
struct ParticipantCountComponent : PlainComponent, SharedMarker {
  std::int32_t Present = 0, Score = 0;
  FIELDS(PlainComponent, Present, Score)
};
struct ScoreLimitComponent : PlainComponent, SharedMarker {  // on the battle
  std::int32_t Score = 0;
  FIELDS(PlainComponent, Score)
};

/// To the battle: count the participants anew.
struct ParticipantsChangedEvent : EcsEvent {};
/// From the server, to a player: his ParticipantCountComponent has new values.
struct ParticipantCountChangedEvent : EcsEvent, SharedMarker {};

/// A strip of the display that is wide or narrow.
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
