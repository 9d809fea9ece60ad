#pragma once

#include "practice/practice_desk.h"

namespace game {

/// Manages the party of the user. It is led by the user, or by another player who invites the user after the first
/// battle.
class PartyDesk : public PracticeDesk {
 public:
  static constexpr EntityId Leader = 910, Party = 911, PartyOfOthers = 912;

  explicit PartyDesk(PracticePlayer& player);
  void ShareAccount() override {
    hasInvited = false;
    members.clear();
  }
  void OnBattleFought(const IdLookupTables&) override;

  void Invite(EntityId asker, const std::string& name);
  bool TakeIn(EntityId other);                                     // false if the party is full
  const std::vector<EntityId>& Others() const { return members; }  // all members except the user
  EntityId PartyOf(EntityId player) const;                         // 0 if the player is in no party

 private:
  void Join();
  void Open();
  void Leave();
  void BeginBattle();

  static constexpr int Most = 4;

  bool hasInvited = false;
  std::vector<EntityId> members;  // all except the user
};

}  // namespace game
