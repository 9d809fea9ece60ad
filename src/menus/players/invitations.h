#pragma once

#include "account/notices/request_events.h"
#include "menus/players/entry_list_panel.h"

namespace game {

class CountdownBar;
class LocalizedStateLabel;

/// On the row of a player who can be invited: the button, and the time that he has to answer.
struct InvitationView : Behaviour, IComponent {
  Ref<LocalizedStateLabel> Button;
  Ref<CountdownBar> Countdown;
  FIELDS(Behaviour, Button, Countdown)
};

/// Asks before a beginner, or somebody in a battle, is invited.
class InvitationQuestion : public EntryListPanel {
 public:
  static constexpr int HighestBeginnerLevel = 3;
  FIELDS(EntryListPanel)
  EntityId Player = 0;

  static Ref<InvitationQuestion> Build(GameObject& parent);  // closed, with an entity of its own
};

struct InvitationWantedEvent : EcsEvent {};   // to the player
struct InvitationConfirmEvent : EcsEvent {};  // the button of the question

/// To nobody in particular: an invitation is on its way.
struct PlayerInvitedEvent : EcsEvent {
  EntityId Id = 0;
};

}  // namespace game
