#include "net/clock/time_sync.h"
#include "practice/battle/practice_topic.h"

namespace game {
namespace {

/// Keeps the clocks of the games in step with the server's.
class PracticeClock : public BattleTopic {
 public:
  explicit PracticeClock(PracticeBattle& battle) : BattleTopic(battle) {
    constexpr double interval = 10;  // seconds
    Later.Every(interval, [this] { Ask(); });
    Answer<TimeSyncReplyEvent>([this](auto& reply, auto&) {
      if (reply.Tag != last) return;
      Battle.Speaker->Send(Make<TimeSyncResultEvent>([this](auto& result) { result.ServerTimeMs = Milliseconds(); }),
                           {&Battle.Entity()});
    });
  }

 private:
  void Ask() {
    Stage.Send(Make<TimeSyncRequestEvent>([this](auto& request) {
                 request.ServerTimeMs = Milliseconds();
                 request.Tag = ++last;
               }),
               {&Battle.Entity()});
  }
  std::int64_t Milliseconds() const { return static_cast<std::int64_t>(Later.Now * 1000); }

  std::int32_t last = 0;  // number of the last request
};
BATTLE_TOPIC(160, PracticeClock);

}  // namespace
}  // namespace game
