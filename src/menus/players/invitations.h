#pragma once

#include "account/notices/request_events.h"
#include "menus/players/entry_list_panel.h"

namespace game {

class CountdownBar;
class LocalizedStateLabel;

/// On the row of a player who can be invited: the button, and the countdown of the invitation.
struct InvitationView : Behaviour, IComponent {
  Ref<LocalizedStateLabel> Button;
  Ref<CountdownBar> Countdown;
  FIELDS(Behaviour, Button, Countdown)
};

/// Asks the user to confirm an invitation to a beginner or to a player in a battle.
class InvitationQuestion : public EntryListPanel {
 public:
  static constexpr int HighestBeginnerLevel = 3;
  FIELDS(EntryListPanel)
  EntityId Player = 0;

  static Ref<InvitationQuestion> Build(GameObject& parent);  // returns a closed window with its own entity
};

struct InvitationWantedEvent : EcsEvent {};   // to the player whom the user wants to invite
struct InvitationConfirmEvent : EcsEvent {};  // to the `InvitationQuestion`: the user has confirmed

/// To a player: asks whether the user's invitation to this player can still be answered.
struct InvitationQuery : EcsEvent {
  bool IsWaiting = false;
};

/// To the user: the countdown of an invitation has ended.
struct InvitationExpiredEvent : EcsEvent {
  EntityId Player = 0;
  std::int64_t At = 0;  // local time of the invitation, in ticks of 100 ns
};

/// To no particular entity: the user has invited the player with this id.
struct PlayerInvitedEvent : EcsEvent {
  EntityId Id = 0;
};

}  // namespace game
