#pragma once

#include "practice/practice_desk.h"

namespace game {

/// Another player, as the user's menu shows them: the player of another account, or a made-up player.
struct OtherPlayer {
  EntityId Id = 0;
  std::string Name;
  int Level = 0;
  bool IsOnline = false;
  int Fighters = 0;                                    // players in the current battle; 0 outside a battle
  double BattleStart = 0;                              // in seconds of the server's time; only for made-up players
  bool CanBeWatched = false;                           // whether the user can watch the battle
  std::shared_ptr<PracticeAccount> Account = nullptr;  // null for a made-up player

  bool operator==(const OtherPlayer&) const = default;

  PracticePlayer* User() const { return Account ? Account->User : nullptr; }  // null for a player who is signed out
  bool HasBlocked(const PracticePlayer& user) const;                          // a made-up player blocks nobody
};

/// Gives other desks access to the other players.
class PracticeOthers : public PracticeDesk {
 public:
  static PracticeOthers& Of(const PracticePlayer& player) { return player.Desk<PracticeOthers>(); }

  // Return null for an unknown player. The pointer is valid until the next call.
  virtual const OtherPlayer* Find(EntityId id) = 0;
  virtual const OtherPlayer* Named(std::string_view name) = 0;
  virtual bool IsFriend(EntityId id) const = 0;
  virtual void Share(EntityId id) = 0;  // until `Unshare` was called as often as `Share`
  virtual void Unshare(EntityId id) = 0;
  /// Marks the user's invitation of this player as open or answered.
  virtual void NoteInvitation(EntityId id, bool isOpen) = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
