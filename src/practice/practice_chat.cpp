#include "account/chat/chat_commands.h"
#include "account/chat/chat_message.h"
#include "menus/players/friend_popup.h"
#include "menus/players/target_popup.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"
#include "practice/practice_players.h"

namespace game {

namespace {

/// Shares the channels of the chat, and passes messages on to other players. Where nobody hears a message, the trainer
/// repeats it. In a private channel, a made-up player does.
class ChatDesk : public PracticeDesk {
 public:
  static constexpr EntityId TrainerId = 11, GeneralId = 500, NewsId = PracticePlayer::NewsChannel,
                            TalkWithTrainer = 509, FirstDirect = 510;
  static constexpr char TrainerName[] = "Trainer";

  explicit ChatDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ChatPost>([this](ChatPost& post, const Targets& channel) {
      const EntityId id = At(channel, 0)->Id();
      Say(id, PracticePlayer::UserId, Player.Account->Name, post.Text);
      const OtherPlayer* partner = PracticeOthers::Of(Player).Find(id - FirstDirect + PracticePlayer::FirstOther);
      if (partner && partner->Account) return Whisper(*partner, post.Text);
      if (id == GeneralId && TellEveryone(post.Text)) return;
      if (partner && !partner->IsOnline) return;
      const EntityId sender = partner ? partner->Id : TrainerId;
      const std::string name = partner ? partner->Name : TrainerName;
      Player.Later.After(1, [=, this, text = post.Text] { Say(id, sender, name, text); });
    });
    Answer<EntryMessageEvent>([this](auto&, const Targets& targets) {
      if (!targets.empty()) OpenTalk(PracticeOthers::Of(Player).Find(targets[0]->Id()));
    });
    Answer<DirectChannelLookup>([this](auto& lookup, auto&) {
      EqualsIgnoreCase(lookup.Name, TrainerName) ? TalkToTrainer()
                                                 : OpenTalk(PracticeOthers::Of(Player).Named(lookup.Name));
    });
    Answer<TargetLookupEvent>([this](auto& question, auto&) {
      if (question.TargetId == TrainerId) TellAboutTrainer();
    });
    Answer<ChatBlockEvent>([this](auto& command, const Targets& channel) { SetBlocked(command.Text, true, channel); });
    Answer<ChatUnblockEvent>(
        [this](auto& command, const Targets& channel) { SetBlocked(command.Text, false, channel); });
    // RoomDesk sends the invitation; this desk only reports unknown names.
    Answer<ChatInviteEvent>([this](auto& command, const Targets& channel) {
      const OtherPlayer* other = PracticeOthers::Of(Player).Named(command.Text);
      if (!other || !other->IsOnline) SayNobody(channel);
    });
  }

  void ShareAccount() override {
    ShareChannel(GeneralId, ChannelTypes::General, "General");
    ShareChannel(NewsId, ChannelTypes::News, "News");
    Player.Later.After(0, [this] {
      Recall(GeneralId, TrainerName, Words("Who wants a battle?"));
      Recall(GeneralId, PracticePlayer::Others[0].Name, Words("In a minute"));
      Say(NewsId, 0, "", Words("Welcome"));
    });
  }

 private:
  void ShareChannel(EntityId id, std::int32_t type, std::string name) {
    Player.Share(id, std::move(name), {Make<ChannelTypeComponent>([=](auto& channel) { channel.Type = type; })});
  }

  void OpenTalk(const OtherPlayer* partner) {
    if (!partner) return;
    const EntityId channel = TalkWith(partner->Id);
    if (!Client.Find(channel)) {
      PracticeOthers::Of(Player).Share(partner->Id);
      OpenWhenShared(channel);
      ShareTalk(channel, partner->Id);
    }
    if (!partner->Account) Say(channel, partner->Id, partner->Name, Words(partner->IsOnline ? "Hello!" : "I am away"));
  }
  static EntityId TalkWith(EntityId partner) { return FirstDirect + partner - PracticePlayer::FirstOther; }

  /// Sends a message to all other players who are signed in. Returns false if there are none.
  bool TellEveryone(const std::string& text) {
    bool isHeard = false;
    for (const auto& account : PracticeAccount::All()) {
      if (!account->User || account->User == &Player) continue;
      account->User->Desk<ChatDesk>().Say(GeneralId, Player.Account->IdForOthers(), Player.Account->Name, text);
      isHeard = true;
    }
    return isHeard;
  }
  /// Sends a private message to the player of another account.
  void Whisper(const OtherPlayer& partner, const std::string& text) {
    if (!partner.User()) return Say(TalkWith(partner.Id), 0, "", Words("This player is not online"));
    if (!partner.HasBlocked(Player)) partner.User()->Desk<ChatDesk>().Hear(*Player.Account, text);
  }
  void Hear(PracticeAccount& sender, const std::string& text) {
    const EntityId id = sender.IdForOthers(), channel = TalkWith(id);
    if (!Client.Find(channel)) {
      PracticeOthers::Of(Player).Share(id);
      ShareTalk(channel, id);
    }
    Say(channel, id, sender.Name, text);
  }
  void TalkToTrainer() {
    if (!Client.Find(TalkWithTrainer)) {
      Player.Share(TrainerId, "trainer", {Make<NameTextComponent>([](auto& name) { name.Text = TrainerName; })});
      OpenWhenShared(TalkWithTrainer);
      ShareTalk(TalkWithTrainer, TrainerId);
    }
    Say(TalkWithTrainer, TrainerId, TrainerName, Words("Hello!"));
  }
  /// Shows the talk in the chat window at once, because the user wants to write.
  void OpenWhenShared(EntityId channel) {
    ServerEntity& user = Player.User();
    if (!user.HasComponentOf<OpenChannelsComponent>()) Client.Add(user, Make<OpenChannelsComponent>());
    Client.Change<OpenChannelsComponent>(user, [=](auto& shown) { shown.Ids.push_back(channel); });
  }
  void ShareTalk(EntityId channel, EntityId partner) {
    Player.Share(
        channel, "talk",
        {Make<ChannelTypeComponent>([](auto& kind) { kind.Type = ChannelTypes::Direct; }),
         Make<ChannelMembersComponent>([&](auto& talk) { talk.Members = {PracticePlayer::UserId, partner}; })});
  }

  void TellAboutTrainer() {
    const bool isBlocked = Player.User().GetComponentOf<BlockListComponent>().Ids.Contains(TrainerId);
    Client.Send(Make<TargetLookupAnswer>([=](auto& answer) {
                  answer.TargetId = TrainerId;
                  answer.CopyText = TrainerName;
                  answer.Alternate = isBlocked;
                  answer.HideOption = true;  // the trainer cannot become a friend
                }),
                {&Player.User()});
  }
  void SetBlocked(std::string_view name, bool isBlocked, const Targets& channel) {
    const OtherPlayer* other = PracticeOthers::Of(Player).Named(name);
    if (!other && !EqualsIgnoreCase(name, TrainerName)) return SayNobody(channel);
    const EntityId id = other ? other->Id : TrainerId;
    Client.Change<BlockListComponent>(Player.User(),
                                      [=](auto& list) { isBlocked ? list.Ids.Add(id) : list.Ids.Remove(id); });
  }
  void SayNobody(const Targets& channel) {
    if (!channel.empty()) Say(channel[0]->Id(), 0, "", Words("Nobody of this name is here"));
  }

  /// Sends a message that was written before the player signed in.
  void Recall(EntityId channel, const std::string& name, const std::string& text) {
    const auto earlier = Make<ChatHistoryEvent>();
    earlier->Message = {.SenderName = name, .Text = text, .ChannelType = ChannelTypes::General, .ChannelId = channel};
    Client.Send(earlier, {&Client.Get(channel)});
  }

  void Say(EntityId channel, EntityId sender, const std::string& name, const std::string& text) {
    if (!Client.Find(channel)) return;
    const auto message = Make<ChatMessageReceived>();
    message->Text = text;
    message->IsSystem = sender == 0;
    message->SenderName = name;
    message->SenderId = sender;
    Client.Send(message, {&Client.Get(channel)});
  }
};
PRACTICE_DESK(6, ChatDesk);

}  // namespace

}  // namespace game
