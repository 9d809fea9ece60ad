/*
 * Carries an invitation from another player through its stages: a question on the user's screen,
 * later a card, and at last an answer. Show starts the question, OnSecond swaps it for a card once
 * its time is over, and the handlers in the constructor turn the user's reaction into a call of
 * Close. `open` is the shared state, and entries leave it through Close.
 */
#include "practice/practice_invitations.h"

#include <algorithm>

#include "account/notices/request_events.h"
#include "menus/play/message_flow.h"
#include "model/user/user_components.h"
#include "practice/practice_players.h"

namespace game {

PRACTICE_DESK(14, InvitationDesk);

InvitationDesk::InvitationDesk(PracticePlayer& player) : PracticeDesk(player) {
  Answer<RequestAnswerEvent>([this](auto& answer, auto&) {
    if (answer.Ids.empty()) return;
    // One player can have a party and a room invitation open together, so the kind must match as
    // well as the asker.
    Close([&](auto& asked) { return asked.Asker == answer.Ids[0] && asked.IsToParty == answer.IsFirstKind; },
          answer.Accepted);
  });
  const auto answerCard = [this](EntityId card, bool isAccepted) {
    Close([=](auto& asked) { return CardOf(asked) == card; }, isAccepted);
  };
  AnswerAbout<ForwardEventA>([=](auto&, EntityId card) { answerCard(card, true); });
  AnswerAbout<ForwardEventB>([=](auto&, EntityId card) { answerCard(card, false); });
  AnswerAbout<ForwardEventC>([this](auto&, EntityId card) {  // the user wants to answer later
    constexpr double pause = 120;                            // seconds
    for (Open& postponed : open) {
      if (CardOf(postponed) != card) continue;
      // The entry stays in `open`, so OnSecond shares the card again after the pause.
      postponed.CardTime = Player.Later.Now + pause;
      Client.Unshare(card);
    }
  });
}

/// Replaces questions by cards, and declines invitations that are no longer open.
void InvitationDesk::OnSecond() {
  for (Open& invitation : open) {
    // The game shows the question after the battle.
    if (invitation.IsQuestion && Player.IsInBattle()) invitation.CardTime = Player.Later.Now + QuestionTime;
    if (invitation.CardTime > Player.Later.Now || Client.Find(CardOf(invitation))) continue;
    // The exchange withdraws the question once. A postponed card that returns finds the flag
    // already false.
    if (std::exchange(invitation.IsQuestion, false)) EndQuestion(invitation.Asker);
    ShowCard(invitation);
  }
  const auto isOver = [](const Open& invitation) { return !invitation.IsOpen(); };
  // Close removes cards but not questions, so questions are withdrawn first, while the entries
  // still exist.
  for (const Open& invitation : open) {
    if (invitation.IsQuestion && isOver(invitation)) EndQuestion(invitation.Asker);
  }
  Close(isOver, false);
}

void InvitationDesk::Show(PracticeInvitation invitation) {
  Close([&](auto& asked) { return CardOf(asked) == CardOf(invitation); }, std::nullopt);
  const auto ask = [&](std::shared_ptr<RequestEvent> request) {
    request->Ids = {invitation.Asker, invitation.Place};
    request->Name = invitation.Name;
    TellUser(request);
  };
  invitation.IsToParty ? ask(Make<InviteEvent>()) : ask(Make<RoomInviteEvent>());
  // Comes after the request was filled, because the move empties the name.
  open.push_back({std::move(invitation), Player.Later.Now + QuestionTime});
}

void InvitationDesk::EndQuestion(EntityId asker) {
  TellUser(Make<RequestWithdrawnEvent>([=](auto& end) { end.Asker = asker; }));
}

void InvitationDesk::ShowCard(const Open& invitation) {
  Player.Share(CardOf(invitation), "invitation",
               {Make<NameTextComponent>([&](auto& asker) { asker.Text = invitation.Name; }),
                Make<MessageNoteComponent>([&](auto& note) {
                  note.Text = Words(invitation.IsToParty ? "Come into my party!" : "Come into my room!");
                })});
}

/// Ends the invitations that are meant. Without an answer, the players who asked are not told.
void InvitationDesk::Close(const std::function<bool(const Open&)>& isMeant, std::optional<bool> answer) {
  // The entries are copied and erased before OnAnswer runs, so a callback may call Show without
  // disturbing this loop.
  std::vector<Open> closed;
  std::ranges::copy_if(open, std::back_inserter(closed), isMeant);
  std::erase_if(open, isMeant);
  for (const Open& invitation : closed) {
    Client.Unshare(CardOf(invitation));
    if (answer) invitation.OnAnswer(*answer);
  }
}

}  // namespace game
