#include "menus/players/friend_popup.h"
#include "practice/practice_players.h"

namespace game {
namespace {

/// Lets the user watch the battles of other players.
class WatchDesk : public PracticeDesk {
 public:
  explicit WatchDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<EntryWatchEvent>([this](auto&, const Targets& targets) {
      const OtherPlayer* other = targets.empty() ? nullptr : PracticeOthers::Of(Player).Find(targets[0]->Id());
      if (other && other->User()) Player.Watch(*other->User());
    });
  }
};
PRACTICE_DESK(20, WatchDesk);

}  // namespace
}  // namespace game
