// What falls into a battle now and then, and what stands there from its beginning.

#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/stat_bonuses.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/prefab_instance.h"
#include "framework/make.h"
#include "model/groups.h"
#include "practice/practice_battle.h"

namespace game {

static constexpr float Height = 40, FallSpeed = 5, Reach = 4;  // m, m/s, m
static constexpr float SupplyTime = 15, CrateTime = 60;        // seconds
static constexpr float HealthOfACrate = 400, SuppliedLoadRate = 2;

/// Whoever drives into it burns, with all who are near. A new one takes its place.
void PracticeBattle::PlaceBarrel(const Vector3& place) {
  constexpr float damage = 250, radius = 7, pause = 45;  // m, seconds
  const EntityId barrel = NextObjectId();
  client.Share(barrel,
               {Make<PrefabKeyComponent>([](auto& look) { look.Key = PrefabKeys::Beacon; }),
                Make<ObjectPositionComponent>([&](auto& stands) { stands.Position = place; }),
                Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 1; }),
                Make<FixedSurfaceComponent>([&](auto& fire) { fire.Surface = {place + Vector3::Up, Vector3::Up}; }),
                Make<AreaRadius>([](auto& fire) { fire.Radius = radius, fire.TargetHeight = 1; })},
               "barrel");
  // The entry in mines stands for the barrel: as long as it exists, AwaitFire takes the barrel as
  // unburnt.
  mines[barrel] = {0, damage};
  AwaitFire(barrel, place, pause);
}
// Looks after each pause whether the barrel is gone. One that burns 10 s after it was placed is
// thus replaced at 45 s, not at once. If somebody is within the room then, it looks again each
// second. PlaceBarrel starts a new wait for the new id, so there is one chain of waits for each
// place.
void PracticeBattle::AwaitFire(EntityId barrel, const Vector3& place, double pause) {
  constexpr float room = 6;  // m
  timeline.After(pause, [=, this] {
    if (mines.contains(barrel)) return AwaitFire(barrel, place, pause);
    IsFree(place, room) ? PlaceBarrel(place) : AwaitFire(barrel, place, 1);
  });
}

/// Nobody gets points for it.
void PracticeBattle::Burn(int victim, float amount) {
  // Somebody already destroyed is passed over, or his loss would be told twice.
  if (!IsAlive(victim)) return;
  // Health stops at 0: with 100 left, a damage of 250 gives 0, not -150.
  const float left = std::max(Vehicle(victim).GetComponentOf<HealthComponent>().Value - amount, 0.0f);
  SetHealth(victim, left);
  if (left > 0) return;
  Destroy(victim);
  TellLoss(victim, Make<ExplosionLossEvent>());
}

void PracticeBattle::DropCrate() {
  constexpr Vector3 places[] = {{20, 0, 20}, {-20, 0, -20}, {-20, 0, 20}, {20, 0, -20}};
  // The places take turns: the fifth crate falls where the first one did.
  const Vector3 place = places[crates++ % std::size(places)];
  const EntityId crate = NextObjectId();
  const GameTime now = MomentOf(timeline.Now);
  client.Share(
      crate,
      {Make<ModelKeyComponent>([](auto& model) { model.Key = "Crate"; }),
       Make<BoxKindKeyComponent>([](auto& kind) { kind.Key = "CrateKind"; }), Make<BoxDropSettings>([](auto& drop) {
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
      "crate");
  Post<BattleNewsComponent>("A supply crate is coming down");
  // The fall takes 40 / 5 = 8 s, and nobody can take the crate before that. The time until it
  // vanishes also runs from the drop, which leaves 52 s on the ground.
  timeline.After(Height / FallSpeed, [=, this] { AwaitTaker(crate, place); });
  timeline.After(CrateTime, [=, this] { Vanish(crate); });
}

/// Whoever drives to it first has it.
void PracticeBattle::AwaitTaker(EntityId crate, const Vector3& place) {
  constexpr double interval = 0.2;
  const ServerEntity* box = client.Find(crate);
  // The crate can still be shared while it is marked as destroyed, so both cases end the polling.
  if (!box || box->HasComponentOf<DestroyedComponent>()) return;
  // If several are within reach at the same look, the first in the list gets it, not the nearest.
  for (const int number : numbers) {
    if (!IsAlive(number) || Vector3::Distance(PositionOf(number), place) > Reach) continue;
    Vanish(crate);
    return TakeCrate(number);
  }
  timeline.After(interval, [=, this] { AwaitTaker(crate, place); });
}

/// It mends him and loads his modules. For a while his shots are stronger, and his modules load faster.
void PracticeBattle::TakeCrate(int number) {
  Heal(number, HealthOfACrate);
  // The end is set anew, not added up: crates taken at 0 s and 10 s make him stronger until 25 s,
  // not 30 s.
  fighters[number].StrongerUntil = timeline.Now + SupplyTime;
  // Bots get only the health and the stronger shots; modules and the display concern the person.
  if (number != Person) return;
  for (const int place : {RepairKit, HullModule, WeaponModule}) RefillSlot(place);
  SetLoadRate(SuppliedLoadRate);
  timeline.After(SupplyTime, [this] {
    // With crates at 0 s and 10 s, the timer at 15 s sees the end at 25 s and leaves the rate
    // alone; the one at 25 s resets it. That one runs right at the end, hence "at least" and not
    // "more than".
    if (timeline.Now >= fighters[Person].StrongerUntil) SetLoadRate(1);  // or there was another one
  });
  const EntityId supply = NextObjectId();
  client.Share(supply,
               {std::make_shared<VehicleGroupComponent>(VehicleId(number)),
                Make<SupplyBonus>([](auto& bonus) { bonus.First = bonus.Second = 1; }),
                Make<RatioComponent>([](auto& left) { left.Value = left.Full = SupplyTime; })},
               "supply");
  ShowSupply(supply);
}

// Each call makes one step and plans the next. From 15 s, 59 steps of 0.25 s leave 0.25 s, and the
// 60th withdraws the entity, so it is shown for 15 s. If the entity is already gone, the chain
// stops.
void PracticeBattle::ShowSupply(EntityId supply) {
  constexpr float interval = 0.25f;
  timeline.After(interval, [=, this] {
    ServerEntity* found = client.Find(supply);
    if (!found) return;
    ServerEntity& shown = *found;
    if (shown.GetComponentOf<RatioComponent>().Value <= interval) return client.Unshare(supply);
    client.Change<RatioComponent>(shown, [](auto& left) { left.Value -= interval; });
    client.Send(Make<RatioChangedEvent>(), {&shown});
    ShowSupply(supply);
  });
}

}  // namespace game
