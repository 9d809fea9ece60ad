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
    Close([&](auto& asked) { return asked.Asker == answer.Ids[0] && asked.IsToParty == answer.IsFirstKind; },
          answer.Accepted);
  });
  const auto answerCard = [this](const Targets& targets, bool isAccepted) {
    if (!targets.empty()) Close([&](auto& asked) { return CardOf(asked) == targets[0]->Id(); }, isAccepted);
  };
  Answer<ForwardEventA>([=](auto&, const Targets& targets) { answerCard(targets, true); });
  Answer<ForwardEventB>([=](auto&, const Targets& targets) { answerCard(targets, false); });
  Answer<ForwardEventC>([this](auto&, const Targets& targets) {  // the user wants to answer later
    constexpr double pause = 120;                                // seconds
    for (Open& postponed : open) {
      if (targets.empty() || CardOf(postponed) != targets[0]->Id()) continue;
      postponed.CardTime = Player.Later.Now + pause;
      Client.Unshare(CardOf(postponed));
    }
  });
}

void InvitationDesk::ShareAccount() {
  open.clear();
  Player.Later.Every(1, [this] { Watch(); });
}

/// Replaces questions by cards, and ends the invitations of players who have signed out.
void InvitationDesk::Watch() {
  for (Open& invitation : open) {
    // The game shows the question after the battle.
    if (invitation.IsQuestion && Player.IsInBattle()) invitation.CardTime = Player.Later.Now + QuestionTime;
    if (invitation.CardTime > Player.Later.Now || Client.Find(CardOf(invitation))) continue;
    if (std::exchange(invitation.IsQuestion, false)) EndQuestion(invitation.Asker);
    ShowCard(invitation);
  }
  for (const Open& invitation : std::vector(open)) {
    const OtherPlayer* asker = PracticeOthers::Of(Player).Find(invitation.Asker);
    if (asker && !asker->IsOnline) Withdraw(invitation.Asker);
  }
}

void InvitationDesk::Show(PracticeInvitation invitation) {
  Close([&](auto& asked) { return CardOf(asked) == CardOf(invitation); }, std::nullopt);
  const auto ask = [&](std::shared_ptr<RequestEvent> request) {
    request->Ids = {invitation.Asker, invitation.Place};
    request->Name = invitation.Name;
    Client.Send(request, {&Player.User()});
  };
  invitation.IsToParty ? ask(Make<InviteEvent>()) : ask(Make<RoomInviteEvent>());
  open.push_back({std::move(invitation), Player.Later.Now + QuestionTime});
}

void InvitationDesk::EndQuestion(EntityId asker) {
  Client.Send(Make<RequestWithdrawnEvent>([=](auto& end) { end.Asker = asker; }), {&Player.User()});
}

void InvitationDesk::Withdraw(EntityId asker) {
  if (std::ranges::count(open, asker, &Open::Asker) > 0) EndQuestion(asker);
  Close([=](auto& asked) { return asked.Asker == asker; }, std::nullopt);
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
  std::vector<Open> closed;
  std::ranges::copy_if(open, std::back_inserter(closed), isMeant);
  std::erase_if(open, isMeant);
  for (const Open& invitation : closed) {
    Client.Unshare(CardOf(invitation));
    if (answer) invitation.OnAnswer(*answer);
  }
}

}  // namespace game
