/*
 * Brings texts to the people in a battle: chat, hints, reminders of keys and announcements. Chat
 * and announcements are sent member by member, because the choice of readers or the language
 * depends on each of them, while Show shares an entity that lasts a few seconds. People who are
 * present at the start get their hint and welcome from OnStart. Those who come later get them from
 * OnJoin, and `hasStarted` tells the two cases apart.
 */
#include "practice/battle/practice_news.h"

#include <algorithm>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_rows.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/messages/number_label.h"
#include "model/user/block_list.h"
#include "practice/battle/practice_objects.h"
#include "practice/practice_player.h"

namespace game {

BATTLE_TOPIC(10, PracticeNews);

// Marks the channel that OnJoin creates for each person. Posts to it stay on the author's side,
// while the channel from OnReady keeps the default mode.
static constexpr std::uint8_t ChannelOfSide = 1;

PracticeNews::PracticeNews(PracticeBattle& battle) : BattleTopic(battle) {
  Answer<BattleChatPostEvent>([this](auto& post, auto& targets) {
    // A post without a target, or to an entity that is no channel, counts as a message to all.
    const auto* channel = targets.empty() ? nullptr : targets[0]->template TryGetComponentOf<ChatChannelType>();
    Chat(post.Text, channel && channel->Mode == ChannelOfSide);
  });
}

/// Sends a message to all people in the battle, or to those on the author's side. Blocked players are not heard.
void PracticeNews::Chat(const std::string& text, bool isForSide) {
  const PracticeStage::Member* author = Stage.MemberOf(*Battle.Speaker);
  if (!author || author->Player == 0) return;
  // The refusal goes to the author alone, as a system message in the author's language, and nobody
  // else learns of the attempt.
  if (author->Client.Get(PracticePlayer::UserId).HasComponentOf<SilencedMarker>()) {
    const auto refusal = Make<BattleChatMessageEvent>([&](auto& message) {
      message.Text = PracticeWords::Translated(author->Client, "You cannot write at the moment.");
      message.IsSystem = true;
    });
    return author->Client.Send(refusal, {&Battle.Entity()});
  }
  const auto message = Make<BattleChatMessageEvent>([&](auto& message) {
    message.Text = text;
    message.Sender = author->Player;
    message.IsGroup = isForSide;
  });
  // Null if the author has no fighter. A message to the side then reaches nobody, since `isOnSide`
  // is false for every reader.
  const PracticeFighter* speaker = Battle.FighterOf(*Battle.Speaker);
  // Block lists are searched for this id, which is obtained separately from the player id sent as
  // the author.
  const EntityId id = Battle.IdForOthers(*Battle.Speaker);
  for (const PracticeStage::Member& member : Stage.Members()) {
    const PracticeFighter* reader = Battle.FighterOf(member.Client);
    const bool isOnSide = speaker && reader && reader->Side == speaker->Side;
    const auto* blocked = member.Client.Get(PracticePlayer::UserId).TryGetComponentOf<BlockListComponent>();
    // The message is addressed to the battle entity, so members who do not know the battle yet are
    // left out.
    if (member.KnowsBattle && (!isForSide || isOnSide) && !(blocked && blocked->Ids.Contains(id)))
      member.Client.Send(message, {&Battle.Entity()});
  }
  if (isForSide && speaker) AnswerPrivately(*speaker);
}

/// Lets a made-up player answer if no other person is on the side. Only the person reads the answer.
void PracticeNews::AnswerPrivately(const PracticeFighter& person) {
  const auto& fighters = std::as_const(Battle).Fighters();
  const auto isOther = [&](auto& each) { return each.IsPerson() && &each != &person && each.Side == person.Side; };
  if (std::ranges::any_of(fighters, isOther)) return;
  const auto mate = std::ranges::find_if(
      fighters, [&](auto& fighter) { return !fighter.IsPerson() && fighter.IsAlive() && fighter.Side == person.Side; });
  if (mate == fighters.end()) return;
  // Takes ids instead of references, because both fighters may change or leave within the two
  // seconds. If the person is gone by then, the answer is dropped.
  Later.After(2, [this, sender = mate->PlayerId(), addressee = person.PlayerId()] {
    const PracticeStage::Member* reader = Stage.MemberOf(addressee);
    if (!reader) return;
    const auto answer = Make<BattleChatMessageEvent>();
    answer->Text = PracticeWords::Translated(reader->Client, "All right");
    answer->Sender = sender;
    answer->Addressee = addressee;
    reader->Client.Send(answer, {&Battle.Entity()});
  });
}

void PracticeNews::OnReady() {
  if (Rules.HasSides()) Battle.Topic<PracticeObjects>().Share({Make<ChatChannelType>()}, "chat of all");
}

void PracticeNews::OnStart() {
  hasStarted = true;
  Later.After(1, [this] {  // the client clears the feed when the battle starts
    if (!Hint().empty()) Post<BattleHintText>(Hint());
  });
  for (const PracticeFighter& fighter : Battle.Fighters()) {
    if (fighter.IsPerson()) Welcome(fighter);
  }
}

void PracticeNews::OnJoin(PracticeFighter& person) {
  if (Rules.HasSides()) {
    constexpr int place = 35;  // id in the battle
    Battle.Topic<PracticeObjects>().ShareOwn(
        person, place, {Make<ChatChannelType>([](auto& channel) { channel.Mode = ChannelOfSide; })}, "chat of a side");
  }
  // Before the start only the channel is set up, as OnStart will welcome everyone who is present.
  if (!hasStarted) return;
  if (Rules.HasSides()) Stage.Send(Make<SideNoticeEvent>(), {&person.PlayerEntity()});
  if (!Hint().empty()) PostTo<BattleHintText>(person, Hint());
  Welcome(person);
}

// The first matching rule wins, so a battle with flags or points gets its own text although it may
// have sides. Plain battles of sides have no hint, and the callers skip the empty text.
std::string_view PracticeNews::Hint() const {
  if (Rules.HasFlags()) return "Bring their flag to yours three times to win";
  if (Rules.HasPoints()) return "Hold control points: the first side with 100 points wins";
  if (Rules.HasOneLife()) return "You have one life: the last one wins";
  return Rules.HasSides() ? "" : "Free for all: the first with ten kills wins";
}

void PracticeNews::Welcome(const PracticeFighter& person) {
  const int round = Battle.WishesOf(person).Round;
  // The round is shown from the second one on; in the first, only the reminder of the keys
  // follows.
  if (round > 1) Tell(person, Make<HudLabelEvent>([=](auto& label) { label.Argument = round; }));
  RemindOfKeys(person);
}

/// Shows the keys to a person whose vehicle still stands where it started.
void PracticeNews::RemindOfKeys(const PracticeFighter& person) {
  constexpr double pause = 15;                    // seconds
  constexpr float timeToRead = 10, movement = 2;  // seconds, metres
  // Remembers the place at the time of the call and compares it 15 seconds later. A person who is
  // 1.5 m away by then sees the keys, one who is 2 m away does not. The fighter is held by
  // reference and has to outlive the pause.
  Later.After(pause, [this, &person, place = person.Position()] {
    if (person.Life == 0 && person.IsAlive() && Vector3::Distance(person.Position(), place) < movement)
      Tell(person, Make<HudAnnouncementEvent>([](auto& hint) { hint.Seconds = timeToRead; }));
  });
}

/// Shows the keys again after a person's first loss.
void PracticeNews::OnLoss(PracticeFighter& victim) {
  // Relies on the count already including this loss, so that 1 means the first. With a single life
  // there is no next attempt for which the keys would help.
  if (victim.Result.Deaths == 1 && !Rules.HasOneLife()) Tell(victim, Make<HudHintEvent>());
}

void PracticeNews::Announce(std::string_view text) {
  for (const PracticeStage::Member& member : Stage.Members()) {
    if (!member.KnowsBattle) continue;
    // Builds a new event for each member, since the text depends on the language of the client.
    // Chat can send one shared message because it leaves the author's words as they are.
    const auto news = Make<HudTextAnnouncementEvent>();
    news->Text = PracticeWords::Translated(member.Client, text);
    member.Client.Send(news, {&Battle.Entity()});
  }
}

void PracticeNews::Show(EntityId player, ComponentPointer news) {
  constexpr double time = 5;  // seconds
  // ShareFor ends the news after five seconds, so callers have nothing to remove.
  Battle.Topic<PracticeObjects>().ShareFor(time, {std::move(news)}, "news", player);
}

}  // namespace game
