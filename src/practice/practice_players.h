#pragma once

#include "practice/practice_desk.h"

namespace game {

struct OtherPlayer {
  enum Relations { None, Friend, Asking, Asked };

  EntityId Id = 0;
  Relations ToUser = None;
  bool IsOnline = false;
  int Companions = 0;  // players in the current battle; 0 outside a battle
  RECORD(Id, ToUser, IsOnline, Companions)
  const char* Name = "";
  int Level = 0;
};

/// Gives other desks access to the other players.
class PracticeOthers : public PracticeDesk {
 public:
  static PracticeOthers& Of(const PracticePlayer& player) { return player.Desk<PracticeOthers>(); }

  virtual const OtherPlayer* Find(EntityId id) const = 0;
  virtual const OtherPlayer* Named(std::string_view name) const = 0;
  virtual void Share(EntityId id) = 0;  // until `Unshare` was called as often as `Share`
  virtual void Unshare(EntityId id) = 0;
  /// Marks the user's invitation of this player as open or answered.
  virtual void NoteInvitation(EntityId id, bool isOpen) = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
