/*
 * Registers its handlers in the constructor and keeps no state of its own. Probes are echoed to
 * the session, while the commands change the user's points or go through Pay, which limits what is
 * taken to the current balance.
 */
#include "devtools/console/dev_command_events.h"
#include "devtools/performance/latency_probe.h"
#include "model/user/user_components.h"
#include "practice/practice_desk.h"

namespace game {
namespace {

/// Answers latency probes, and the console's commands that change points and money.
class DevToolsDesk : public PracticeDesk {
 public:
  explicit DevToolsDesk(PracticePlayer& player) : PracticeDesk(player) {
    // The sent time goes back unchanged, so the client can measure the round trip with its own
    // clock.
    Answer<LatencyProbeEvent>([this](auto& probe, auto&) {
      Client.Send(Make<LatencyEchoEvent>([&](auto& echo) { echo.SentTime = probe.SentTime; }), {&Player.Session()});
    });
    Answer<DevCommandEvent01>([this](auto& command, auto&) {
      // A negative change can lower the points to 0 at most.
      Client.Change<PointsComponent>(
          Player.User(), [&](auto& own) { own.Points = std::max<std::int64_t>(own.Points + command.Points, 0); });
    });
    Answer<DevCommandEvent02>([this](auto& command, auto&) { Pay(command.Currency, command.Amount); });
    // Widened to 64 bits before the negation, so that the lowest 32-bit amount does not overflow.
    Answer<DevCommandEvent16>([this](auto& command, auto&) { Pay(command.Currency, -std::int64_t{command.Amount}); });
  }

 private:
  void Pay(DevCurrency currency, std::int64_t amount) {
    // Takes at most the money that the player has.
    const IEntity& user = Player.User();
    const std::int64_t coins = user.GetComponentOf<PrimaryBalanceComponent>().Amount,
                       gems = user.GetComponentOf<SecondaryBalanceComponent>().Amount;
    // With 300 coins, an amount of -500 becomes max(-500, -300) = -300. Positive amounts pass
    // unchanged.
    Player.ChangeBalance(currency == DevCurrency::Primary ? PracticeMoney{.Coins = std::max(amount, -coins)}
                                                          : PracticeMoney{.Gems = std::max(amount, -gems)});
  }
};

}  // namespace

PRACTICE_DESK(500, DevToolsDesk);

}  // namespace game
