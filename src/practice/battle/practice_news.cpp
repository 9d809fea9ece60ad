#include "practice/battle/practice_news.h"

#include "account/chat/battle_chat.h"
#include "account/chat/chat_rows.h"
#include "battle/hud/messages/battle_messages.h"
#include "practice/battle/practice_objects.h"

namespace game {

BATTLE_TOPIC(10, PracticeNews);

PracticeNews::PracticeNews(PracticeBattle& battle) : BattleTopic(battle) {
  Answer<BattleChatPostEvent>([this](auto& post, auto&) {
    const PracticeStage::Member* author = Stage.MemberOf(*Battle.Speaker);
    if (!author || author->Player == 0) return;
    Stage.Send(Make<BattleChatMessageEvent>([&](auto& message) {
                 message.Text = post.Text;
                 message.Sender = author->Player;
               }),
               {&Battle.Entity()});
  });
}

void PracticeNews::OnStart() {
  Later.After(1, [this] {  // the client clears the feed when the battle starts
    if (Rules.HasFlags()) Post<BattleHintText>("Bring their flag to yours three times to win");
    if (Rules.HasPoints()) Post<BattleHintText>("Hold control points: the first side with 100 points wins");
    if (Rules.HasOneLife()) Post<BattleHintText>("You have one life: the last one wins");
    if (Rules.Mode == BattleModeKind::FreeForAll) Post<BattleHintText>("Free for all: the first with ten kills wins");
  });
}

void PracticeNews::Show(EntityId player, ComponentPointer news) {
  constexpr double time = 5;  // seconds
  Battle.Topic<PracticeObjects>().ShareFor(time, {std::move(news)}, "news", player);
}

}  // namespace game
