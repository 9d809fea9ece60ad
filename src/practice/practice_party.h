#pragma once

#include "practice/practice_desk.h"

namespace game {

/// The party of another player, into which the user is invited after his first battle, or one that he leads himself.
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
  bool TakeIn(EntityId other);                                     // false: it is full
  const std::vector<EntityId>& Others() const { return members; }  // in it, beside the user
  EntityId PartyOf(EntityId player) const;                         // 0: he is alone

 private:
  void Join();
  void Open();
  void Leave();
  void BeginBattle();

  static constexpr int Most = 4;

  bool hasInvited = false;
  std::vector<EntityId> members;  // beside the user
};

}  // namespace game
