/*
 * Runs the chat of one player: shows him what he writes, and decides who hears it or who answers.
 * A post goes through Say to his own client, counts towards silencing, and then takes the first
 * way that fits: room or party, the player of another account, everybody in the general channel,
 * or a made-up answer a second later. The id of a channel alone decides this way, because ids are
 * computed from group types and partners. Messages for other people are handed to the ChatDesk of
 * their own player, which sends them to that client. ShareAccount starts the state afresh, and a
 * room or party must be opened before Tell can reach it.
 */
#include "practice/practice_chat.h"

#include <algorithm>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_commands.h"
#include "account/chat/chat_message.h"
#include "menus/players/target_popup.h"
#include "model/items/reward_components.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_players.h"

namespace game {

namespace {

/// Shares the channels of the chat, and passes messages on to other players. Where nobody hears a message, the trainer
/// repeats it; in a room or party, a made-up member answers. In a private channel, a made-up player repeats it.
class ChatDesk : public PracticeChat {
 public:
  // Direct channels count up from 510, and a room or party has 500 plus its type. A type must
  // therefore stay below 9, or its channel would run into the talk with the trainer at 509.
  static constexpr EntityId TrainerId = 11, GeneralId = 500, NewsId = PracticePlayer::NewsChannel,
                            TalkWithTrainer = 509, FirstDirect = 510;
  static constexpr char TrainerName[] = "Trainer";

  explicit ChatDesk(PracticePlayer& player) : PracticeChat(player) {
    Answer<ChatPost>([this](ChatPost& post, const Targets& channel) {
      if (channel.empty() || !channel[0]->HasComponentOf<ChannelTypeComponent>()) return;
      const EntityId id = channel[0]->Id();
      // A silenced user's post ends here, before the echo, so he does not see it either.
      if (Player.User().HasComponentOf<SilencedMarker>()) return;
      // The echo comes before the count. The post that brings on the silence is thus still shown,
      // and still passed on below.
      Say(id, PracticePlayer::UserId, Player.Account->Name, post.Text);
      NotePost();
      if (groups.contains(id)) return TellGroup(id, post.Text);
      // This reverses TalkWith: channel 512 leads to the player with the id FirstOther + 2. For an
      // id that belongs to no player, partner is null and the trainer takes over.
      const OtherPlayer* partner = PracticeOthers::Of(Player).Find(id - FirstDirect + PracticePlayer::FirstOther);
      if (partner && partner->Account) return Whisper(*partner, post.Text);
      // TellEveryone returns false when nobody else is signed in; then the trainer repeats the
      // message.
      if (id == GeneralId && TellEveryone(post.Text)) return;
      // Players with an account have left through Whisper by now, so this keeps made-up players
      // quiet who are away.
      if (partner && !partner->IsOnline) return;
      const EntityId sender = partner ? partner->Id : TrainerId;
      const std::string name = partner ? partner->Name : TrainerName;
      // The lambda runs after this handler has returned, so it takes copies of the sender, the
      // name and the text.
      Player.Later.After(1, [=, this, text = post.Text] { Say(id, sender, name, text); });
    });
    // Posts in battle count together with those in the channels: three here and three there within
    // ten seconds silence the user.
    Answer<BattleChatPostEvent>([this](auto&, auto&) { NotePost(); });  // the battle passes the message on
    AnswerAbout<EntryMessageEvent>(
        [this](auto&, EntityId player) { OpenTalk(PracticeOthers::Of(Player).Find(player)); });
    Answer<DirectChannelLookup>([this](auto& lookup, auto&) {
      if (EqualsIgnoreCase(lookup.Name, TrainerName)) return TalkToTrainer();
      const OtherPlayer* partner = PracticeOthers::Of(Player).Named(lookup.Name);
      // The lookup is handled without a channel, so an unknown name is reported in the news.
      partner ? OpenTalk(partner) : SayNobody(NewsId);
    });
    Answer<TargetLookupEvent>([this](auto& question, auto&) {
      if (question.TargetId == TrainerId) TellAboutTrainer();
    });
    Answer<ChatBlockEvent>([this](auto& command, const Targets& channel) { SetBlocked(command.Text, true, channel); });
    Answer<ChatUnblockEvent>(
        [this](auto& command, const Targets& channel) { SetBlocked(command.Text, false, channel); });
    // RoomDesk sends the invitation; this desk only reports unknown names.
    Answer<ChatInviteEvent>([this](auto& command, const Targets& channel) {
      // Somebody who is known but not online is reported in the same way as an unknown name.
      const OtherPlayer* other = PracticeOthers::Of(Player).Named(command.Text);
      if ((!other || !other->IsOnline) && !channel.empty()) SayNobody(channel[0]->Id());
    });
  }

  void ShareAccount() override {
    groups.clear();
    posts.clear();
    ShareChannel(GeneralId, ChannelTypes::General, "General");
    ShareChannel(NewsId, ChannelTypes::News, "News");
    // Recall reads the type from the channel's entity, so these lines must come after both
    // channels are shared.
    Player.Later.After(0, [this] {
      Recall(GeneralId, TrainerName, Words("Who wants a battle?"));
      Recall(GeneralId, PracticePlayer::Others[0].Name, Words("In a minute"));
      Say(NewsId, 0, "", Words(Welcome));
    });
  }

  // Members come as a function and not as a list. It is called anew for each message, so people
  // can come and go without this desk being told. The type makes the id, so there is at most one
  // open group of each type.
  void Open(std::int32_t type, std::function<std::vector<EntityId>()> members) override {
    ShareChannel(GroupId(type), type, type == ChannelTypes::Room ? "Room" : "Party");
    groups[GroupId(type)] = std::move(members);
  }
  // Once the entry is gone, MembersOf finds nobody, so an answer that is still waiting in
  // TellGroup is not sent.
  void Close(std::int32_t type) override {
    Client.Unshare(GroupId(type));
    groups.erase(GroupId(type));
  }
  void Tell(std::int32_t type, EntityId member, std::string_view text, bool isEarlier) override {
    const OtherPlayer* sender = PracticeOthers::Of(Player).Find(member);
    // An entry in groups means that Open has shared the channel. Recall needs this, because it
    // gets the channel without checking for it.
    if (!sender || !groups.contains(GroupId(type))) return;
    isEarlier ? Recall(GroupId(type), sender->Name, Words(text))
              : Say(GroupId(type), sender->Id, sender->Name, Words(text));
  }

 private:
  static constexpr char Welcome[] =
      "Welcome!\n/talk Anvil: write to a player\n/join General: open a channel\n/clear: remove all lines";
  // The sixth post within PostsTime brings the silence, so five are free.
  static constexpr int MostPosts = 6;
  static constexpr double PostsTime = 10, SilenceTime = 30;  // seconds

  static EntityId GroupId(std::int32_t type) { return GeneralId + type; }

  /// Silences the user after many messages in a short time.
  void NotePost() {
    // Posts in battle come here unchecked even during a silence. Without this line they could
    // start a second one that overlaps the first.
    if (Player.User().HasComponentOf<SilencedMarker>()) return;
    // The window slides. After posts at 0, 2, 4, 6 and 8 seconds, one at 9 makes six and silences;
    // one at 11 first drops that of 0 and makes five.
    std::erase_if(posts, [this](double time) { return time < Player.Later.Now - PostsTime; });
    posts.push_back(Player.Later.Now);
    if (std::ssize(posts) < MostPosts) return;
    posts.clear();
    Client.Add(Player.User(), Make<SilencedMarker>());
    Player.Later.After(SilenceTime, [this] { Client.Remove<SilencedMarker>(Player.User()); });
  }

  // A closed or unknown channel gives an empty list, so callers need not check for it.
  std::vector<EntityId> MembersOf(EntityId channel) const {
    const auto group = groups.find(channel);
    return group == groups.end() ? std::vector<EntityId>() : group->second();
  }
  /// Sends a message to the other players of a room or party. If all of them are made up, one answers.
  void TellGroup(EntityId channel, const std::string& text) {
    bool isHeard = false;
    for (EntityId member : MembersOf(channel)) {
      const OtherPlayer* other = PracticeOthers::Of(Player).Find(member);
      const PracticePlayer* user = other ? other->User() : nullptr;
      // Group ids are the same for every player, so the receiver's desk finds its own channel
      // under this id. If he does not have it open, Say drops the message.
      if (user) TellPerson(*user, channel, text);
      isHeard |= user != nullptr;
    }
    if (isHeard) return;
    Player.Later.After(1, [this, channel] {
      // The members are asked again, because the group may have changed or closed in the meantime.
      const std::vector<EntityId> members = MembersOf(channel);
      constexpr const char* answers[] = {"All right", "In a minute", "Good luck!"};
      const char* answer = answers[answered++ % std::size(answers)];
      // Taking away GeneralId turns the channel back into its type, which Tell expects. The first
      // member gives the answer.
      if (!members.empty()) Tell(static_cast<std::int32_t>(channel - GeneralId), members[0], answer, false);
    });
  }

  void TellPerson(const PracticePlayer& person, EntityId channel, const std::string& text) const {
    // The sender goes by his id for others. UserId would mean the receiver himself there, and his
    // Say would not show the message in battle.
    person.Guard(
        [&] { person.Desk<ChatDesk>().Say(channel, Player.Account->IdForOthers(), Player.Account->Name, text); });
  }

  void ShareChannel(EntityId id, std::int32_t type, std::string name) {
    Player.Share(id, std::move(name), {Make<ChannelTypeComponent>([=](auto& channel) { channel.Type = type; })});
  }

  void OpenTalk(const OtherPlayer* partner) {
    // Callers pass on what a search has found, so null is usual here.
    if (!partner) return;
    const EntityId channel = TalkWith(partner->Id);
    if (!Client.Find(channel)) {
      PracticeOthers::Of(Player).Share(partner->Id);
      // The id is put into the list of open channels first, so it is already there when the
      // channel itself arrives.
      OpenWhenShared(channel);
      ShareTalk(channel, partner->Id);
    }
    // Made-up players greet each time the talk is opened; the player of an account speaks for
    // himself.
    if (!partner->Account) Say(channel, partner->Id, partner->Name, Words(partner->IsOnline ? "Hello!" : "I am away"));
  }
  static EntityId TalkWith(EntityId partner) { return FirstDirect + partner - PracticePlayer::FirstOther; }

  /// Sends a message to all other players who are signed in. Returns false if there are none.
  bool TellEveryone(const std::string& text) {
    bool isHeard = false;
    for (const auto& account : PracticeAccount::All()) {
      // Accounts without a player now, and this player himself, do not count as listeners.
      if (!account->User || account->User == &Player) continue;
      TellPerson(*account->User, GeneralId, text);
      isHeard = true;
    }
    return isHeard;
  }
  /// Sends a private message to the player of another account.
  void Whisper(const OtherPlayer& partner, const std::string& text) {
    // Without a player who is signed in, the writer gets a system line in his own talk. If the
    // partner has blocked him, the message is dropped and he is told nothing.
    const PracticePlayer* user = partner.User();
    if (!user) return Say(TalkWith(partner.Id), 0, "", Words("This player is not online"));
    if (!partner.HasBlocked(Player)) user->Guard([&] { user->Desk<ChatDesk>().Hear(*Player.Account, text); });
  }
  // Runs at the desk of the receiver, so Client and Player are his. The channel is computed from
  // the sender's id and so differs from the one the sender writes in. Unlike OpenTalk, this does
  // not put the talk among the open channels, since the receiver has not asked for it.
  void Hear(PracticeAccount& sender, const std::string& text) {
    const EntityId id = sender.IdForOthers(), channel = TalkWith(id);
    if (!Client.Find(channel)) {
      PracticeOthers::Of(Player).Share(id);
      ShareTalk(channel, id);
    }
    Say(channel, id, sender.Name, text);
  }
  void TalkToTrainer() {
    // Entity and channel are shared the first time; later calls just repeat the greeting.
    if (!Client.Find(TalkWithTrainer)) {
      Player.Share(TrainerId, "trainer", {Make<NameTextComponent>([](auto& name) { name.Text = TrainerName; })});
      OpenWhenShared(TalkWithTrainer);
      ShareTalk(TalkWithTrainer, TrainerId);
    }
    Say(TalkWithTrainer, TrainerId, TrainerName, Words("Hello!"));
    // After the game has opened the chat: a chat that opens later takes the Escape key from the rules.
    Player.Later.After(0.2, [this] {
      // Asked after the delay and not before it, because a battle may have begun meanwhile.
      if (!Player.IsInBattle()) Client.Mark<TextPopupData>(Player.User(), true);
    });
  }
  /// Shows the talk in the chat window at once, because the user wants to write.
  void OpenWhenShared(EntityId channel) {
    ServerEntity& user = Player.User();
    // Marking comes first, so that there is a component whose list the next line can extend.
    Client.Mark<OpenChannelsComponent>(user, true);
    Client.Change<OpenChannelsComponent>(user, [=](auto& shown) { shown.Ids.push_back(channel); });
  }
  // The members are given as ids, so callers share the partner's entity before this call.
  void ShareTalk(EntityId channel, EntityId partner) {
    Player.Share(
        channel, "talk",
        {Make<ChannelTypeComponent>([](auto& kind) { kind.Type = ChannelTypes::Direct; }),
         Make<ChannelMembersComponent>([&](auto& talk) { talk.Members = {PracticePlayer::UserId, partner}; })});
  }

  void TellAboutTrainer() {
    // This is the list that SetBlocked changes, so the answer follows the latest block or unblock.
    const bool isBlocked = Player.User().GetComponentOf<BlockListComponent>().Ids.Contains(TrainerId);
    TellUser(Make<TargetLookupAnswer>([=](auto& answer) {
      answer.TargetId = TrainerId;
      answer.CopyText = TrainerName;
      answer.Alternate = isBlocked;
      answer.HideOption = true;  // the trainer cannot become a friend
    }));
  }
  void SetBlocked(std::string_view name, bool isBlocked, const Targets& channel) {
    const OtherPlayer* other = PracticeOthers::Of(Player).Named(name);
    if (!other && !EqualsIgnoreCase(name, TrainerName)) {
      // Without a channel there is no place for the note, and the command ends silently.
      if (!channel.empty()) SayNobody(channel[0]->Id());
      return;
    }
    const EntityId id = other ? other->Id : TrainerId;
    Client.Change<BlockListComponent>(Player.User(),
                                      [=](auto& list) { isBlocked ? list.Ids.Add(id) : list.Ids.Remove(id); });
  }
  void SayNobody(EntityId channel) { Say(channel, 0, "", Words("Nobody of this name is here")); }

  /// Sends a message that was written before the player signed in.
  void Recall(EntityId channel, const std::string& name, const std::string& text) {
    // Goes out as history, with a name but without a sender's id, and never reaches the battle
    // display as Say can. The channel must already be shared.
    const auto earlier = Make<ChatHistoryEvent>();
    const std::int32_t type = Client.Get(channel).GetComponentOf<ChannelTypeComponent>().Type;
    earlier->Message = {.SenderName = name, .Text = text, .ChannelType = type, .ChannelId = channel};
    Client.Send(earlier, {&Client.Get(channel)});
  }

  void Say(EntityId channel, EntityId sender, const std::string& name, const std::string& text) {
    // Other desks call this without knowing which channels this player has, so a missing one is no
    // error.
    if (!Client.Find(channel)) return;
    const auto message = Make<ChatMessageReceived>();
    message->Text = text;
    // Sender 0 stands for the system. Such lines, like the user's own, are kept out of the battle
    // below.
    message->IsSystem = sender == 0;
    message->SenderName = name;
    message->SenderId = sender;
    Client.Send(message, {&Client.Get(channel)});
    if (Player.IsInBattle() && sender != 0 && sender != PracticePlayer::UserId) TellInBattle(channel, name, text);
  }
  /// Shows a message of a friend or of the party to a user who fights, as a line and as the preview of the chat.
  void TellInBattle(EntityId channel, const std::string& name, const std::string& text) {
    const std::int32_t type = Client.Get(channel).GetComponentOf<ChannelTypeComponent>().Type;
    if (type != ChannelTypes::Direct && type != ChannelTypes::Party) return;
    // The same message is sent twice, differing just in IsPreview: first as the line, then as the
    // preview.
    for (const bool isPreview : {false, true}) {
      const auto line = Make<ChatLineEvent>();
      line->Message = {.SenderName = name, .Text = text, .ChannelType = type, .ChannelId = channel};
      line->IsPreview = isPreview;
      // Battle() is used without a check here; Say has asked IsInBattle before.
      Client.Send(line, {&Player.Battle()->Entity()});
    }
  }

  std::map<EntityId, std::function<std::vector<EntityId>()>> groups;  // members by the id of their channel
  // Times are those of Later.Now, added in rising order, and emptied when a silence begins.
  std::vector<double> posts;                                          // times of the user's latest messages
  // Counts on across groups and sign-ins, so the three answers take turns: the fourth is the first
  // again.
  std::size_t answered = 0;
};
PRACTICE_DESK(6, ChatDesk);

}  // namespace

}  // namespace game
