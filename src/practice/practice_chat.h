#pragma once

#include "practice/practice_desk.h"

namespace game {

/// Shares the channels of the chat.
class PracticeChat : public PracticeDesk {
 public:
  static PracticeChat& Of(const PracticePlayer& player) { return player.Desk<PracticeChat>(); }

  /// Opens the channel of the user's room or party. `members` returns the ids of all members except the user.
  virtual void Open(std::int32_t type, std::function<std::vector<EntityId>()> members) = 0;
  virtual void Close(std::int32_t type) = 0;
  /// Shows a member's message if the channel of this type is open. `isEarlier`: written before the user came.
  virtual void Tell(std::int32_t type, EntityId member, std::string_view text, bool isEarlier = false) = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
