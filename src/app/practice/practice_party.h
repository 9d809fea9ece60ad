#pragma once

#include "app/practice/practice_desk.h"

namespace game {

/// The party of another player, into which the user is invited after his first battle.
class PartyDesk : public PracticeDesk {
 public:
  static constexpr EntityId Leader = 910, Party = 911;

  explicit PartyDesk(PracticePlayer& player);
  void ShareAccount() override { hasInvited = false; }

  void Invite(EntityId asker, const std::string& name);

 private:
  void InviteLater();
  void Join();
  void Leave();

  bool hasInvited = false;
};

}  // namespace game
