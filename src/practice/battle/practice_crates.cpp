/*
 * Runs each supply crate from its countdown to its reward. Every interval, Drop shares a crate;
 * once it has landed, AwaitTaker polls the fighters until one is near enough or the crate is gone.
 * Supply then repairs and strengthens the taker, and for a person also refills the modules and
 * shows the time left. Delayed steps keep the id of a shared object and look it up again, because
 * it can vanish in the meantime. StrongerUntil of the fighter holds the end of the supply, and the
 * reset of the load rate depends on it.
 */
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/messages/notification_queue.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/timers/element_countdown.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/prefab_instance.h"
#include "model/groups.h"
#include "practice/battle/practice_news.h"
#include "practice/battle/practice_objects.h"
#include "practice/battle/practice_slots.h"
#include "render/sweeps/vehicle_sweeps.h"

namespace game {
namespace {

/// Drops supply crates from time to time. The first vehicle that reaches a crate is repaired, and its shots do more
/// damage for a while.
class PracticeCrates : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  // The first countdown has to be started here, because the repeated call only prepares the
  // countdown that follows its own drop.
  void OnStart() override {
    ShowNext();
    Later.Every(Interval, [this] {
      Drop();
      ShowNext();
    });
  }

 private:
  // SupplyTime is used for the damage, the load rate, the effect on the vehicle and the gauge, so
  // that they end together.
  static constexpr float Interval = 40, SupplyTime = 15;         // seconds
  static constexpr float Height = 40, FallSpeed = 5, Reach = 4;  // m, m/s, m

  /// Shows a countdown until the next crate.
  void ShowNext() {
    constexpr int seconds = 15;
    // The wait is 40 - 15 = 25 s, so the countdown runs out just as the interval ends.
    Later.After(Interval - seconds, [this] {
      Battle.Topic<PracticeObjects>().ShareFor(
          seconds,
          {Make<HudElementComponent>([](auto& element) { element.Kind = HudElementKind::Box; }),
           Make<ElementIconComponent>([](auto& icon) { icon.Key = "crate"; }),
           Make<ElementDurationComponent>([](auto& time) { time.Duration = seconds * 1000; }),
           Make<ElementStartComponent>([&](auto& time) { time.Start = Later.In(0); })},
          "next crate");
    });
  }

  void Drop() {
    constexpr Vector3 places[] = {{20, 0, 20}, {-20, 0, -20}, {-20, 0, 20}, {20, 0, -20}};
    constexpr double lifetime = 60;  // seconds
    // Takes the places in turn: the fifth crate, with count 4, comes down at the first place
    // again. A crate may stay for 60 s but the next follows after 40 s, so two can be out at once,
    // at different places.
    const Vector3 place = places[count++ % std::size(places)];
    const GameTime now = Later.In(0);
    const EntityId crate =
        Battle.Topic<PracticeObjects>()
            .Share({Make<ModelKeyComponent>([](auto& model) { model.Key = "Crate"; }),
                    Make<BoxKindKeyComponent>([](auto& kind) { kind.Key = "CrateKind"; }),
                    Make<BoxDropSettings>([](auto& drop) {
                      drop.FallSpeed = FallSpeed;
                      drop.SpinRate = 20;
                      drop.SwingFrequency = 1;
                      drop.SwingAmplitude = 8;
                      drop.AlignSpeed = 30;
                    }),
                    Make<BoxDropTimeComponent>([&](auto& drop) { drop.StartTime = now; }),
                    Make<BoxAppearTimeComponent>([&](auto& growth) { growth.StartTime = now, growth.Duration = 1; }),
                    Make<BoxPositionComponent>([&](auto& start) { start.Position = place + Vector3::Up * Height; }),
                    Make<BoxRotationComponent>()},
                   "crate")
            .Id();
    Battle.Topic<PracticeNews>().Post<BattleNewsComponent>("A supply crate is coming down");
    // The fall takes 40 / 5 = 8 s. Until then nobody can take the crate, not even a vehicle that
    // waits below it.
    Later.After(Height / FallSpeed, [=, this] { AwaitTaker(crate, place); });
    Later.After(lifetime, [=, this] { Battle.Topic<PracticeObjects>().Vanish(crate); });
  }

  // Checks once, then schedules itself again, so each crate has a single chain of checks. The
  // chain ends when the crate is taken, gone or marked as destroyed. If two vehicles are within
  // reach at the same check, the one that comes first in the list of fighters gets the crate.
  void AwaitTaker(EntityId crate, const Vector3& place) {
    constexpr double interval = 0.2;  // seconds
    const ServerEntity* box = Stage.Find(crate);
    if (!box || box->HasComponentOf<DestroyedComponent>()) return;
    for (PracticeFighter& fighter : Battle.Fighters()) {
      if (!fighter.IsAlive() || Vector3::Distance(fighter.Position(), place) > Reach) continue;
      Battle.Topic<PracticeObjects>().Vanish(crate);
      return Supply(fighter);
    }
    // The capture copies `place`, although it is a reference here, so the later call does not
    // depend on a variable of the caller.
    Later.After(interval, [=, this] { AwaitTaker(crate, place); });
  }

  void Supply(PracticeFighter& fighter) {
    constexpr float health = 400;
    Battle.Heal(fighter, health);
    // A second crate restarts the 15 s and does not add to them.
    fighter.StrongerUntil = Later.Now + SupplyTime;
    Battle.Topic<PracticeObjects>().ShareFor(
        SupplyTime,
        {std::make_shared<VehicleGroupComponent>(fighter.VehicleId()),
         Make<SweepLengthComponent>([](auto& sweep) { sweep.Milliseconds = static_cast<int>(SupplyTime * 1000); })},
        "strength");
    if (!fighter.IsPerson()) return;
    SupplyModules(fighter);
    constexpr int repairKit = 0, boost = 2;  // codes of the texts
    for (const int code : {repairKit, boost})
      Tell(fighter, Make<NotificationEvent>([=](auto& found) { found.Code = code; }));
  }

  /// Recharges a person's modules. For a while, they also recharge faster.
  void SupplyModules(const PracticeFighter& person) {
    constexpr float loadRate = 2;
    PracticeSlots& slots = Battle.Topic<PracticeSlots>();
    slots.Refill(person);
    slots.SetLoadRate(person, loadRate);
    // With crates taken at 100 s and 110 s, StrongerUntil is 125. The call at 115 s then leaves
    // the rate alone, and the one at 125 s resets it.
    Later.After(SupplyTime, [this, &slots, &person] {
      if (Later.Now >= person.StrongerUntil) slots.SetLoadRate(person, 1);  // no other crate was taken meanwhile
    });
    const ServerEntity& supply = Battle.Topic<PracticeObjects>().Share(
        {std::make_shared<VehicleGroupComponent>(person.VehicleId()),
         Make<RatioComponent>([](auto& left) { left.Value = left.Full = SupplyTime; })},
        "supply", person.PlayerId());
    ShowSupply(supply.Id());
  }

  // Counts the gauge down in steps of 0.25 s, each of which schedules the next. From 15 s, 59
  // steps leave 0.25, and the 60th call removes the gauge, exactly when the time is up.
  void ShowSupply(EntityId supply) {
    constexpr float interval = 0.25f;  // seconds
    Later.After(interval, [=, this] {
      ServerEntity* shown = Stage.Find(supply);
      if (!shown) return;
      if (shown->GetComponentOf<RatioComponent>().Value <= interval) return Stage.Unshare(supply);
      Stage.Change<RatioComponent>(*shown, [](auto& left) { left.Value -= interval; });
      Stage.Send(Make<RatioChangedEvent>(), {shown});
      ShowSupply(supply);
    });
  }

  int count = 0;  // number of crates so far
};
BATTLE_TOPIC(140, PracticeCrates);

}  // namespace
}  // namespace game
