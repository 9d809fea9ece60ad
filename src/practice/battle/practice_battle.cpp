#include "practice/battle/practice_battle.h"

#include <algorithm>

#include "account/notices/entity_card.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/hud/markers/floating_numbers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/spawn_area.h"
#include "content/assets/asset_request.h"
#include "model/battle/battle.h"
#include "model/battle/battle_presence.h"
#include "model/battle/player.h"
#include "model/items/item_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/clock/server_clock.h"
#include "net/clock/time_sync.h"
#include "practice/battle/practice_deeds.h"
#include "practice/battle/practice_guns.h"
#include "practice/battle/practice_places.h"
#include "practice/battle/practice_score.h"
#include "practice/battle/practice_slots.h"
#include "practice/practice_player.h"
#include "practice/practice_words.h"

namespace game {

GameTime MomentOf(double serverSeconds) {
  return {
      GameTime::SecondsBetween(Injected<IServerClock>()->OffsetMs(), static_cast<std::int64_t>(serverSeconds * 1000))};
}

int& PracticeBattle::VehicleCount() {
  static PerRun<int> count = 6;
  return count;
}

PracticeBattle::PracticeBattle(ServerClient& client, double now, EntityId idsAbove, int battle,
                               const PracticeRules& rules, const PracticeVehicle& own)
    : Client(client),
      Rules(rules),
      Number(battle),
      Level(client.Get(PracticePlayer::UserId).GetComponentOf<LevelComponent>().Level),
      first(idsAbove) {
  Later.Now = now;
  topics = BattleTopic::OpenAll(*this);
  const int count = Rules.VehicleCount > 0 ? Rules.VehicleCount : VehicleCount();
  for (int number = 1; number <= std::max(count, 6); ++number) {
    if (number > 6 || (number - 1) % 3 < count / 2) Introduce(number, own);
  }
  Client.Share(IdOf(1),
               {Make<BattleComponent>(), Make<BattleInfoComponent>([&](auto& info) {
                  info.Mode = Rules.Mode;
                  info.Size = Rules.HasSides() ? count / 2 : count;
                  info.MapName = "Practice ground";
                }),
                Make<BoxesAnnouncedComponent>(), Make<TimeSyncState>(), Make<BattleTimeComponent>([&](auto& time) {
                  time.Left = static_cast<float>(Rules.Length);
                  time.ToStart = static_cast<float>(StartDelay);
                }),
                Make<GravityComponent>([&](auto& gravity) { gravity.Magnitude = Rules.Gravity; }),
                Make<SpawnAreaSettings>([](auto& area) { area.MinimumDistance = 6; })},
               "battle");
  Topic<PracticeScore>().ShareSides();
  ShareMap();
}

PracticeBattle::~PracticeBattle() = default;

void PracticeBattle::ShareMap() {
  const char* scene = Rules.HasSides()     ? "PracticeMap"
                      : Rules.HasOneLife() ? "PracticeMapAtNight"
                                           : "PracticeMapInWinter";
  const auto words = [this](std::string_view text) { return PracticeWords::Translated(Client, text); };
  const std::vector<ComponentPointer> map{
      Make<AssetRequestComponent>([=](auto& map) { map.Reference = std::make_shared<AssetReference>(scene); }),
      Make<SceneRequestComponent>([=](auto& map) { map.ScenePath = scene; }),
      Make<NameTextComponent>([&](auto& name) { name.Text = words("Practice ground"); }),
      Make<NoticeLinesComponent>([&](auto& tips) {
        tips.Lines = {words("Walls give cover."), words("Each hit brings points."),
                      words("Supply crates repair you and recharge your modules."),
                      words("Red barrels burn whoever drives into them.")};
      })};
  Client.Share(IdOf(2), map, "map");
}

PracticeFighter* PracticeBattle::FighterOf(const EntityPointer& entity) {
  const auto found = std::ranges::find_if(fighters, [&](auto& each) { return entity && each.Has(entity->Id()); });
  return found == fighters.end() ? nullptr : &*found;
}

void PracticeBattle::Begin() {
  if (std::exchange(hasBegun, true)) return;
  const GameTime start = MomentOf(Later.Now + StartDelay);
  Client.Add(Entity(), Make<BattleWaitingComponent>());
  Client.Add(Entity(), Make<BattleStartedComponent>([&](auto& battle) { battle.Time = start; }));
  Client.Add(Entity(), Make<TimerStart>());
  Client.Add(Entity(), Make<TimerRunning>([&](auto& timer) { timer.Start.StartedAt = start; }));
  Client.Add(Entity(), Make<TimeLimit>([&](auto& limit) { limit.Seconds = static_cast<int>(Rules.Length); }));
  Client.Send(Make<CountdownAnnouncedEvent>([](auto& start) { start.Seconds = static_cast<int>(StartDelay); }),
              {&Entity()});
  for (const PracticeFighter& fighter : fighters) {
    ShareFighter(fighter);
    Topic<PracticeGuns>().ShareWeapon(fighter);
  }
  for (const auto& topic : topics) topic->OnReady();
  Later.After(StartDelay, [this] { Start(); });
}

void PracticeBattle::Start() {
  Client.Remove<BattleWaitingComponent>(Entity());
  for (const PracticeFighter& fighter : fighters) {
    if (!fighter.IsHere()) continue;
    Client.Add(fighter.VehicleEntity(), Make<ControlEnabledComponent>());
    if (!fighter.IsPerson()) Topic<PracticePlaces>().EndGhost(fighter);
  }
  for (const auto& topic : topics) topic->OnStart();
}

void PracticeBattle::OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets) {
  if (dynamic_cast<BattleReadyEvent*>(&event)) Begin();
  if (dynamic_cast<DialogConfirmedEvent*>(&event)) End(0);  // the player leaves
  for (const auto& topic : topics) topic->OnEvent(event, targets);
}

void PracticeBattle::OnCommand(INetCommand& command) {
  for (const auto& topic : topics) topic->OnCommand(command);
}

void PracticeBattle::SetHealth(PracticeFighter& fighter, float health) {
  ServerEntity& vehicle = fighter.VehicleEntity();
  Client.Change<HealthComponent>(vehicle, [=](HealthComponent& value) { value.Value = health; });
  Client.Send(Make<HealthChangedEvent>(), {&vehicle});
  if (fighter.IsPerson()) Topic<PracticeSlots>().Block();
}

void PracticeBattle::Heal(PracticeFighter& fighter, float health) {
  const float before = fighter.VehicleEntity().GetComponentOf<HealthComponent>().Value;
  SetHealth(fighter, std::min(fighter.Vehicle.Health, before + health));
}

void PracticeBattle::Damage(PracticeFighter& victim, PracticeFighter& shooter, float amount) {
  constexpr float supplyStrength = 1.25f;
  if (!victim.IsAlive() || !shooter.IsHere()) return;
  const bool isFriend = victim.Side == shooter.Side;
  if (isFriend && !Rules.HurtsFriends) return;
  ServerEntity& vehicle = victim.VehicleEntity();
  const float before = vehicle.GetComponentOf<HealthComponent>().Value;
  if (Later.Now < shooter.StrongerUntil) amount *= supplyStrength;
  const float damage = std::min(before, std::round(amount * (1 - victim.Vehicle.Protection)));
  SetHealth(victim, before - damage);
  if (shooter.IsPerson()) {
    Client.Send(Make<FloatingNumberEvent>([&](auto& number) { number.Value = static_cast<std::int32_t>(damage); }),
                {&vehicle});
  }
  if (!isFriend) Topic<PracticeDeeds>().CountHit(victim, shooter, damage);
  if (damage < before) return;
  if (!isFriend) Topic<PracticeDeeds>().CountDestruction(victim, shooter);
  Destroy(victim, Make<PlayerKilledEvent>([&](auto& killed) {
            killed.Receiver = shooter.PlayerEntity().Share();
            killed.Entity = vehicle.Share();
          }));
}

void PracticeBattle::Burn(PracticeFighter& victim, float amount) {
  if (!victim.IsAlive()) return;
  const float left = std::max(victim.VehicleEntity().GetComponentOf<HealthComponent>().Value - amount, 0.0f);
  SetHealth(victim, left);
  if (left == 0) Destroy(victim, Make<ExplosionLossEvent>());
}

void PracticeBattle::Lose(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news) {
  SetHealth(victim, 0);
  Destroy(victim, news);
}

void PracticeBattle::Destroy(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news) {
  ++victim.Result.Deaths;
  for (const auto& topic : topics) topic->BeforeLoss(victim);
  Client.Remove<ControlEnabledComponent>(victim.VehicleEntity());
  Client.Add(victim.VehicleEntity(), Make<DestroyedComponent>());
  for (const auto& topic : topics) topic->OnLoss(victim);
  if (!Rules.HasOneLife()) ReviveLater(victim);
  Client.Send(news, {&victim.PlayerEntity()});
}

void PracticeBattle::ReviveLater(PracticeFighter& victim) {
  Later.After(WreckTime, [this, &victim, life = ++victim.Life] {
    if (life != victim.Life || victim.IsAlive()) return;
    victim.IsHere() ? Revive(victim) : ReviveLater(victim);
  });
}

void PracticeBattle::Revive(PracticeFighter& victim) {
  ServerEntity& vehicle = victim.VehicleEntity();
  Client.Change<HealthComponent>(vehicle, [&](HealthComponent& health) { health.Value = victim.Vehicle.Health; });
  Client.Remove<DestroyedComponent>(vehicle);
  Client.Change<MovementRevisionComponent>(vehicle, [](MovementRevisionComponent& movement) { ++movement.Revision; });
  Topic<PracticePlaces>().Return(victim);
  Client.Add(vehicle, Make<ControlEnabledComponent>());
  Client.Send(Make<HealthChangedEvent>(), {&vehicle});
  for (const auto& topic : topics) topic->OnReturn(victim);
}

void PracticeBattle::EndAfter(double pause) {
  isDecided = true;
  Later.After(pause, [this] { End(TimeToLook); });
}

void PracticeBattle::End(double secondsToLook) {
  const auto hasOutcome = [this] { return Entity().HasComponentOf<OutcomeRecord>(); };
  isLeft = secondsToLook == 0 && !isDecided && !hasOutcome();
  Later.Clear();
  const PracticeScore& score = Topic<PracticeScore>();
  result = score.SumUp();
  for (const PracticeFighter& fighter : fighters) {
    if (fighter.IsAlive()) Client.Remove<ControlEnabledComponent>(fighter.VehicleEntity());
  }
  Topic<PracticeSlots>().Block();
  if (!hasOutcome()) {  // the outcome already exists if the player leaves while looking at it
    score.HonourWinner();
    Client.Add(Entity(), Make<OutcomeRecord>([&](auto& outcome) {
                 outcome.State = static_cast<std::uint8_t>(Rules.Mode);
                 outcome.Detail = OutcomeDetail{score.Winner()};
               }));
  }
  Later.After(secondsToLook, [this] { UnshareAll(); });
}

void PracticeBattle::UnshareAll() {
  Later.Clear();                                                         // delayed calls use these entities
  for (EntityId id = first + 999; id > first; --id) Client.Unshare(id);  // removes the battle itself last
  isOver = true;
}

}  // namespace game
