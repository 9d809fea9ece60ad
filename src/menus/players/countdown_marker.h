#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

/// On the user: an invitation from another player, which expires at `EndTime`.
struct CountdownSourceComponent : PlainComponent, SharedMarker {
  GameTime EndTime;
  EntityId OtherEntityId = 0;
  std::uint8_t Value = 0;  // number of other players, shown in the text
  FIELDS(PlainComponent, EndTime, OtherEntityId, Value)
};
struct CountdownShownMarker : PlainComponent {};
/// On the user: the client does not show invitations.
struct CountdownAltComponent : PlainComponent, SharedMarker {};

/// The text of the invitation, on the same object as the `EntityMarkerView` that shows it.
class CountdownTextComponent : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view Placeholder = "[seconds]";

  LocalizedKey Template;  // {0} is the other player's name, {1} the number of other players
  FIELDS(Behaviour, Template)
  std::string Text;
  std::optional<std::int32_t> LastSeconds;
  bool HasExpired = false;
};

// To the entity with the `CountdownSourceComponent`.
struct CountdownRequestEvent : EcsEvent {};
struct CountdownMarkerRefreshEvent : EcsEvent {};
struct CountdownExpiredEvent : EcsEvent, SharedMarker {};
struct CountdownAcceptedEvent : EcsEvent, SharedMarker {};
struct CountdownClosedEvent : EcsEvent {};

void BuildCountdownMarker(GameObject& parent);

}  // namespace game
