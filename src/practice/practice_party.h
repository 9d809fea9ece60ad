#pragma once

#include "practice/practice_desk.h"

namespace game {

/// The members of a party. The desks of all people in the party share this object.
struct PracticeParty {
  struct Member {
    EntityId Id = 0;                                     // in the menus of the other members
    std::shared_ptr<PracticeAccount> Account = nullptr;  // null for a made-up player
    bool IsReady = false;                                // follows the leader into battles without a question

    PracticePlayer* User() const { return Account ? Account->User : nullptr; }  // null if made up or signed out
  };
  std::vector<Member> Members;  // the leader first

  explicit PracticeParty(const Member& leader) : Members{leader} {}
};

/// Manages the party of the user. Its leader is the user, the player of another account, or a made-up player who
/// invites the user after the first battle.
class PartyDesk : public PracticeDesk {
 public:
  static constexpr EntityId Leader = PracticePlayer::FirstOther, Party = 911, PartyOfOthers = 912;
  static constexpr EntityId FirstMode = 610;  // id of the first battle mode that the menu offers

  explicit PartyDesk(PracticePlayer& player);
  void ShareAccount() override;
  void OnSignOut() override { Leave(); }
  void OnSecond() override;
  void OnBattleFought(const IdLookupTables&) override;

  void Invite(EntityId asker, const std::string& name);  // into the party of a made-up player
  bool TakeIn(EntityId other);                           // false if the party is full
  std::vector<EntityId> Others() const;                  // all members except the user
  /// Returns the rules of a battle in which the made-up members fight on the side of the user.
  PracticeRules Together(PracticeRules rules) const;
  std::vector<EntityId> MadeUpOthers() const;
  EntityId PartyOf(EntityId player) const;  // 0 if the player is in no party
  PracticePlayer* LeadingPerson() const;    // null without a party, or if the user or a made-up player leads it
  /// Begins the party's battle. If another person leads, only promises to follow.
  void GetReady(bool isReady);
  /// Proposes a battle mode to the leader. Returns false if the user does not follow another person.
  bool Propose(EntityId mode);

 private:
  using Member = PracticeParty::Member;

  void Join();
  void Enter(std::shared_ptr<PracticeParty> other);
  void Leave();
  static void ShowToAll(const PracticeParty& party);
  void Show();
  void Open();
  void Close();
  void Welcome(const Member& member);
  void Dismiss(EntityId other);
  void ShowLeader();

  void SetReady(bool isReady);  // for the leader's next battle
  void BeginBattle();
  void CallToBattle(double delay);
  void EndCall();
  void FollowLeader();
  void AskForMode();
  void Hear(EntityId member, EntityId mode);

  bool IsOwn(const Member& member) const { return member.Account == Player.Account; }
  bool Leads() const { return party && IsOwn(party->Members[0]); }

  static constexpr int Most = 4;

  std::shared_ptr<PracticeParty> party;  // null without a party
  std::vector<EntityId> shown;           // members that the game knows, except the user
  bool hasInvited = false;
  bool isCalled = false;  // the leader's current battle was offered to the user
  EntityId proposed = 0;  // battle mode that waits for the user's answer
  int proposals = 0;
};

}  // namespace game
