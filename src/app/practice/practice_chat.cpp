#include "account/chat/chat_commands.h"
#include "account/chat/chat_message.h"
#include "app/practice/practice_desk.h"
#include "model/user/block_list.h"
#include "model/user/user_components.h"

namespace game {

namespace {

/// Channels of the chat. The trainer repeats whatever is said.
class ChatDesk : public PracticeDesk {
 public:
  static constexpr EntityId TrainerId = 11, GeneralId = 500, NewsId = 501;
  static constexpr char TrainerName[] = "Trainer";

  explicit ChatDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<ChatPost>([this](ChatPost& post, const Targets& channel) {
      const EntityId id = At(channel, 0)->Id();
      Say(id, PracticePlayer::UserId, Player.Account->Name, post.Text);
      Player.Later.After(1, [this, id, text = post.Text] { Say(id, TrainerId, TrainerName, text); });
    });
    Answer<ChatBlockEvent>([this](ChatBlockEvent& command, const Targets&) { SetBlocked(command.Text, true); });
    Answer<ChatUnblockEvent>([this](ChatUnblockEvent& command, const Targets&) { SetBlocked(command.Text, false); });
  }

  void ShareAccount() override {
    ShareChannel(GeneralId, ChannelTypes::General, "General");
    ShareChannel(NewsId, ChannelTypes::News, "News");
    Player.Later.After(0, [this] { Say(NewsId, 0, "", "Welcome"); });
  }

 private:
  void ShareChannel(EntityId id, std::int32_t type, std::string name) {
    Player.Share(id, std::move(name), {Make<ChannelTypeComponent>([=](auto& channel) { channel.Type = type; })});
  }

  void SetBlocked(std::string_view name, bool isBlocked) {
    if (name != TrainerName) return;  // there is nobody else
    Client.Change<BlockListComponent>(
        Player.User(), [=](auto& list) { isBlocked ? list.Ids.Add(TrainerId) : list.Ids.Remove(TrainerId); });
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
