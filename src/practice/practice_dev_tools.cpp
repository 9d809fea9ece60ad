/*
 * Echoes latency probes and lets console commands change a signed-in player's points and two
 * balances. The commands for money go through Pay, which picks the balance and reports the change;
 * the one for points calls Raise directly. Raise does the change itself on the user's entity.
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
    Answer<LatencyProbeEvent>([this](auto& probe, auto&) {
      // The time goes back as it came, so the sender can measure the round trip with its own
      // clock.
      Client.Send(Make<LatencyEchoEvent>([&](auto& echo) { echo.SentTime = probe.SentTime; }), {&Player.Session()});
    });
    Answer<DevCommandEvent01>([this](auto& command, auto&) { Raise(&PointsComponent::Points, command.Points); });
    Answer<DevCommandEvent02>([this](auto& command, auto&) { Pay(command.Currency, command.Amount); });
    // Widened before the minus sign, so that the lowest value of a narrower type can be negated
    // too.
    Answer<DevCommandEvent16>([this](auto& command, auto&) { Pay(command.Currency, -std::int64_t{command.Amount}); });
  }

 private:
  void Pay(DevCurrency currency, std::int64_t amount) {
    if (!Player.IsSignedIn()) return;
    if (currency == DevCurrency::Primary) Raise(&PrimaryBalanceComponent::Amount, amount);
    if (currency == DevCurrency::Secondary) Raise(&SecondaryBalanceComponent::Amount, amount);
    Client.Send(Make<BalanceChangedEvent>(), {&Player.User()});
  }

  // The pointer to the field also tells the component's type. The result does not fall below 0: 30
  // less 50 gives 0.
  template <class T>
  void Raise(std::int64_t T::* field, std::int64_t amount) {
    if (!Player.IsSignedIn()) return;
    Client.Change<T>(Player.User(),
                     [&](T& component) { component.*field = std::max<std::int64_t>(component.*field + amount, 0); });
  }
};

}  // namespace

PRACTICE_DESK(500, DevToolsDesk);

}  // namespace game
