#include "app/practice/named_components.h"
#include "app/practice/practice_desk.h"

namespace game {
namespace {

/// Channels of the chat.
class ChatDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    Player.Share(500, "channel",
                 NamedComponents().Add("ChannelTypeComponent", {"4"}).Add("NameTextComponent", {"General"}).List);
    Player.Share(501, "channel",
                 NamedComponents().Add("ChannelTypeComponent", {"5"}).Add("NameTextComponent", {"News"}).List);
  }
};
PRACTICE_DESK(6, ChatDesk);

}  // namespace
}  // namespace game
