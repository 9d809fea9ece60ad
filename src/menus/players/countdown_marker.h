#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/text.h"
#include "services/loop/game_time.h"
#include "ui/text/localization.h"

namespace game {

/// On the user: another player waits for his answer until a moment.
struct CountdownSourceComponent : PlainComponent, SharedMarker {
  GameTime EndTime;
  EntityId OtherEntityId = 0;
  std::uint8_t Value = 0;  // how many others take part
  FIELDS(PlainComponent, EndTime, OtherEntityId, Value)
};
struct CountdownShownMarker : PlainComponent {};
struct CountdownAltComponent : PlainComponent, SharedMarker {};  // the server shows it in another way

/// Beside the marker's view.
class CountdownTextComponent : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view Placeholder = "[seconds]";

  LocalizedKey Template;  // {0} the other player, {1} the value
  FIELDS(Behaviour, Template)
  std::string Text;
  std::optional<std::int32_t> LastSeconds;
  bool HasExpired = false;
};

// To the source.
struct CountdownRequestEvent : EcsEvent {};
struct CountdownMarkerRefreshEvent : EcsEvent {};
struct CountdownExpiredEvent : EcsEvent, SharedMarker {};
struct CountdownAcceptedEvent : EcsEvent, SharedMarker {};
struct CountdownClosedEvent : EcsEvent {};

void BuildCountdownMarker(GameObject& parent);

}  // namespace game
