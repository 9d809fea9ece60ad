#pragma once

#include "practice/practice_desk.h"

namespace game {

/// Another player's invitation into a party or a room.
struct PracticeInvitation {
  EntityId Asker = 0;
  std::string Name;    // of the asker
  EntityId Place = 0;  // id of the party or room
  bool IsToParty = false;
  std::function<bool()> IsOpen = [] { return true; };  // false when the asker has signed out or left the room
  std::function<void(bool isAccepted)> OnAnswer;
};

/// Shows the user invitations of other players. An invitation begins as a question. If the user does not answer the
/// question, a card on the home screen replaces it.
class InvitationDesk : public PracticeDesk {
 public:
  static constexpr double QuestionTime = 18;  // seconds; the game closes its questions a little later

  explicit InvitationDesk(PracticePlayer& player);
  void OnSignOut() override {
    Close([](auto&) { return true; }, false);
  }
  void OnSecond() override;

  void Show(PracticeInvitation invitation);  // replaces an older one of the same player

 private:
  struct Open : PracticeInvitation {
    double CardTime = 0;  // when the card appears, in seconds of the server's time
    bool IsQuestion = true;
  };
  /// Id of the card. Each player can have one invitation into a party and one into a room.
  static EntityId CardOf(const PracticeInvitation& invitation) {
    return invitation.Asker - PracticePlayer::FirstOther + (invitation.IsToParty ? 920 : 931);
  }
  void EndQuestion(EntityId asker);
  void ShowCard(const Open& invitation);
  void Close(const std::function<bool(const Open&)>& isMeant, std::optional<bool> answer);

  std::vector<Open> open;  // not answered yet
};

}  // namespace game
