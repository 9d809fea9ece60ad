/*
 * Runs one practice battle from the first guest to the outcome. `Enter` and `Watch` record a visit
 * and show the map; when the client has loaded it, `OnLoaded` admits a fighter or gives a
 * spectator a seat, and the first fighter triggers `Begin`. Delayed steps such as the start,
 * revivals and the end wait in `Later`, and topics are told of each stage. `Quit` fixes a
 * visitor's outcome, which `OutcomeFor` reports, and `Leave` then removes the client. After an
 * exception caught by `Guard`, the battle stands still.
 */
#include "practice/battle/practice_battle.h"

#include <algorithm>

#include "account/notices/entity_card.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/markers/floating_numbers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/spawn_area.h"
#include "content/assets/asset_request.h"
#include "framework/needs/log.h"
#include "fx/particles/particle_copies.h"
#include "fx/vehicle_model/badge_effects.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "model/battle/battle.h"
#include "model/battle/battle_presence.h"
#include "model/battle/player.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/clock/time_sync.h"
#include "practice/battle/practice_deeds.h"
#include "practice/battle/practice_effects.h"
#include "practice/battle/practice_guns.h"
#include "practice/battle/practice_places.h"
#include "practice/battle/practice_score.h"
#include "practice/battle/practice_slots.h"
#include "practice/practice_player.h"
#include "practice/practice_words.h"

namespace game {

int& PracticeBattle::VehicleCount() {
  static PerRun<int> count = 6;
  return count;
}

// A count of 0 in the rules means the common setting, which is 6 at first.
static int CountIn(const PracticeRules& rules) {
  return rules.VehicleCount > 0 ? rules.VehicleCount : PracticeBattle::VehicleCount();
}

PracticeBattle::PracticeBattle(const PracticeGuest& founder, double now, EntityId idsAbove, int battle,
                               const PracticeRules& rules)
    : Rules(rules),
      Number(battle),
      Level(founder.Client.Get(PracticePlayer::UserId).GetComponentOf<LevelComponent>().Level),
      first(idsAbove) {
  // The topics receive this battle while it is still being built, so its clock and sides are set
  // before they open.
  Later.Now = now;
  Stage.HasSides = Rules.HasSides();
  topics = BattleTopic::OpenAll(*this);
  const int count = CountIn(Rules);
  for (int number = 1; number <= std::max(count, 6); ++number) {
    // Up to number 6, the numbers form two groups of three, thinned out equally: 4 vehicles keep
    // 1, 2, 4 and 5, and 2 vehicles keep 1 and 4. Higher numbers are all used. The founder gives
    // number 1 its player.
    if (number > 6 || (number - 1) % 3 < count / 2) Introduce(number, number == 1 ? &founder : nullptr);
  }
  Stage.Share(IdOf(1),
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
  // Comes last, because `Show` needs the battle entity and the sides shared above.
  Enter(founder, rules);
}

PracticeBattle::~PracticeBattle() = default;

// Runs a step and turns an exception into the end of the battle. The delayed steps are dropped,
// further guarded steps and messages do nothing, and `OutcomeFor` reports a left battle to
// visitors who have no outcome yet.
void PracticeBattle::Guard(const std::function<void()>& action) {
  if (hasFailed) return;
  try {
    action();
  } catch (const std::exception& error) {
    Log::LoggerOf<PracticeBattle>().Error(FormatText("Battle ended after an exception: {0}", DescribeError(error)));
    hasFailed = true;
    Later.Clear();
  }
}

bool PracticeBattle::HasPlaceFor(const PracticeRules& rules) const {
  constexpr double least = 30;  // seconds that a new player can still fight
  // Two sets of rules match when these values are equal. `CountIn` makes a count of 0 equal to the
  // same number given explicitly.
  const auto kindOf = [](const PracticeRules& each) {
    return std::tuple(each.Mode, each.Room, CountIn(each), each.Length, each.Gravity, each.HurtsFriends,
                      each.DestroysAtBorder, each.CountsModules);
  };
  const auto isBot = [](const PracticeFighter& each) { return !each.HasLeft && !each.IsPerson(); };
  // With one life, newcomers are refused once the fight has started. Otherwise a battle of 300
  // seconds closes 270 seconds after its start.
  const bool isTooLate = hasFailed || HasOutcome() || isDecided || (hasStarted && Rules.HasOneLife()) ||
                         (hasBegun && Later.Now > startedAt + Rules.Length - least);
  // A newcomer replaces a bot, and each person who is still loading will need one too. With 3 bots
  // and 2 people loading there is room for one more; with 2 bots there is none.
  return kindOf(rules) == kindOf(Rules) && !isTooLate && NextNumber(2) <= LastNumber &&
         std::ranges::count_if(fighters, isBot) > CountLoading();
}

// Counts visitors who came to fight but have no fighter yet, because `Admit` runs when their map
// is loaded.
int PracticeBattle::CountLoading() const {
  return static_cast<int>(std::ranges::count_if(visits, [this](const auto& visit) {
    return !visit.second.Watches &&
           std::ranges::find(fighters, visit.first, &PracticeFighter::Client) == fighters.end();
  }));
}

/// The person fights as soon as the map is loaded.
void PracticeBattle::Enter(const PracticeGuest& person, const PracticeRules& rules, const ServerClient* companion) {
  Show(visits.emplace(&person.Client, Visit{person, rules, companion}).first->second);
}

// Spectators are limited to the count of numbers above `LastNumber` up to `LastOfAll`.
bool PracticeBattle::CanBeWatched() const {
  return !hasFailed && !HasOutcome() &&
         std::ranges::count_if(visits, [](auto& visit) { return visit.second.Watches; }) < LastOfAll - LastNumber;
}

void PracticeBattle::Watch(const PracticeGuest& person, const ServerClient& companion) {
  // The last value marks the visit as watching, which keeps `OnLoaded` from admitting this client
  // as a fighter.
  Show(visits.emplace(&person.Client, Visit{person, Rules, &companion, true}).first->second);
}

/// Shows the battle, its sides and the map. Everything else follows when the map is loaded.
void PracticeBattle::Show(const Visit& visit) {
  ServerClient& client = visit.Guest.Client;
  PracticeStage::Member& member = Stage.Join(client);
  Stage.ShowTo(member, IdOf(1));
  for (const PracticeFighter& fighter : fighters) {
    if (!fighter.HasLeft) Stage.ShowTo(member, SideId(fighter.Side));
  }
  ShareMap(client);
}

/// The map belongs to the client's own world, because its texts are in the language of the client.
void PracticeBattle::ShareMap(ServerClient& client) const {
  // Sides are tested first, so winter matters only in battles without sides.
  const char* scene = Rules.HasSides() ? "PracticeMap" : IsInWinter() ? "PracticeMapInWinter" : "PracticeMapAtNight";
  const auto words = [&](std::string_view text) { return PracticeWords::Translated(client, text); };
  client.Share(
      IdOf(2),
      {Make<AssetRequestComponent>([=](auto& map) { map.Reference = std::make_shared<AssetReference>(scene); }),
       Make<SceneRequestComponent>([=](auto& map) { map.ScenePath = scene; }),
       Make<NameTextComponent>([&](auto& name) { name.Text = words("Practice ground"); }),
       Make<NoticeLinesComponent>([&](auto& tips) {
         tips.Lines = {words("Walls give cover."), words("Each hit brings points."),
                       words("Supply crates repair you and recharge your modules."),
                       words("Red barrels burn whoever drives into them.")};
       })},
      "map");
}

// Returns a pointer into the deque, or null. Adding fighters at either end of a deque does not
// move the others, so such pointers stay valid.
template <class Wanted>
static PracticeFighter* FindIn(std::deque<PracticeFighter>& fighters, Wanted&& isWanted) {
  const auto found = std::ranges::find_if(fighters, isWanted);
  return found == fighters.end() ? nullptr : &*found;
}

PracticeFighter* PracticeBattle::FighterOf(const EntityPointer& entity) {
  return FindIn(fighters, [&](auto& each) { return entity && each.Has(entity->Id()); });
}
PracticeFighter* PracticeBattle::FighterOf(const ServerClient& client) {
  return FindIn(fighters, [&](auto& each) { return each.Client == &client; });
}
// Goes further than `FighterOf`: it also finds the fighter for an entity that merely belongs to
// the group of the vehicle. Null has no owner.
PracticeFighter* PracticeBattle::OwnerOf(const EntityPointer& entity) {
  const auto* group = entity ? entity->TryGetComponentOf<VehicleGroupComponent>() : nullptr;
  return FindIn(fighters, [&](auto& each) {
    return entity && (each.Has(entity->Id()) || (group && group->Key == each.VehicleId()));
  });
}

int PracticeBattle::CountPlayers() const {
  return static_cast<int>(std::ranges::count(fighters, false, &PracticeFighter::HasLeft));
}

bool PracticeBattle::HasPerson(int side) const {
  return std::ranges::any_of(fighters, [=](auto& each) { return each.IsPerson() && each.Side == side; });
}

/// A client has loaded the map. The first person who can fight begins the battle. A person who comes later replaces a
/// bot.
void PracticeBattle::OnLoaded(ServerClient& client) {
  PracticeStage::Member* member = Stage.MemberOf(client);
  // Ignores a client that is not on the stage, and a repeated message from one that already knows
  // the battle.
  if (!member || member->KnowsBattle) return;
  PracticeFighter* person = FighterOf(client);
  if (!person && !visits.at(&client).Watches && !HasOutcome()) person = Admit(client);
  person ? void(member->Player = person->PlayerId()) : GiveSeat(*member);
  // Must precede `ShowAllTo`, or the newcomer would see vehicles at outdated places.
  UpdateMovement();
  if (!person) ShowCompanion(*member);
  Stage.ShowAllTo(*member);
  if (!person) return;  // a spectator waits until a person can fight
  // For the first fighter, this calls `OnReady` on all topics before any of them gets `OnJoin`.
  // For later ones it does nothing.
  Begin();
  for (const auto& topic : topics) topic->OnJoin(*person);
}

/// Shows a spectator the vehicle of the companion first, because the camera begins there.
void PracticeBattle::ShowCompanion(PracticeStage::Member& spectator) {
  const ServerClient* companion = visits.at(&spectator.Client).Companion;
  const auto watched = std::ranges::find(fighters, companion, &PracticeFighter::Client);
  // The null check is needed although the search came first: fighters without a client have a null
  // `Client` too, so a missing companion could match one of them.
  if (!companion || watched == fighters.end() || !watched->IsHere()) return;
  Stage.ShowTo(spectator, spectator.Player);  // colours depend on the own player
  Stage.ShowTo(spectator, watched->VehicleId());
}

/// Lets later members see the vehicles where they are now.
void PracticeBattle::UpdateMovement() {
  for (const PracticeFighter& fighter : fighters) {
    if (fighter.IsHere() && fighter.VehicleEntity().HasComponentOf<SpawnMovementComponent>())
      fighter.VehicleEntity().ReplaceComponent(std::make_shared<SpawnMovementComponent>(fighter.Latest()));
  }
}

void PracticeBattle::Begin() {
  // Makes sure that the countdown and the timer are set up once, however many people join.
  if (std::exchange(hasBegun, true)) return;
  // Lies in the future until the countdown is over, so the length of the battle counts from the
  // start of the fight.
  startedAt = Later.Now + StartDelay;
  const GameTime start = Later.In(StartDelay);
  Stage.Add(Entity(), Make<BattleWaitingComponent>());
  Stage.Add(Entity(), Make<BattleStartedComponent>([&](auto& battle) { battle.Time = start; }));
  Stage.Add(Entity(), Make<TimerStart>());
  Stage.Add(Entity(), Make<TimerRunning>([&](auto& timer) { timer.Start.StartedAt = start; }));
  Stage.Add(Entity(), Make<TimeLimit>([&](auto& limit) { limit.Seconds = static_cast<int>(Rules.Length); }));
  Stage.Send(Make<CountdownAnnouncedEvent>([](auto& start) { start.Seconds = static_cast<int>(StartDelay); }),
             {&Entity()});
  // The fighters are shared before `OnReady`, so the topics can count on them there.
  for (const PracticeFighter& fighter : fighters) {
    if (!fighter.HasLeft) ShareFighter(fighter);
  }
  for (const auto& topic : topics) topic->OnReady();
  Later.After(StartDelay, [this] { Start(); });
}

void PracticeBattle::Start() {
  hasStarted = true;
  Stage.Remove<BattleWaitingComponent>(Entity());
  for (const PracticeFighter& fighter : fighters) {
    if (!fighter.IsHere()) continue;
    if (IsInWinter()) Stage.Remove<MaterialEffectOn>(fighter.VehicleEntity());
    Stage.Add(fighter.VehicleEntity(), Make<ControlEnabledComponent>());
    // Bots stop being ghosts as soon as the fight starts; for people this loop leaves that state
    // alone.
    if (!fighter.IsPerson()) Topic<PracticePlaces>().EndGhost(fighter);
  }
  for (const auto& topic : topics) topic->OnStart();
}

// Decides whether a client may send a message about the given entities. Entities without an owner
// are open to everyone, a person's to that person, and a bot's to the client that drives the bots.
// One refused target is enough to refuse a whole event.
bool PracticeBattle::Allows(const ServerClient& from, INetCommand& command) {
  const auto mayMean = [&](const EntityPointer& entity) {
    const PracticeFighter* owner = OwnerOf(entity);
    return !owner || (owner->IsPerson() ? owner->Client == &from : Stage.DrivesBots(from));
  };
  const auto* about = dynamic_cast<const EntityComponentCommand*>(&command);
  if (about && &SubjectOf(*about) == &ClassOf<BadgeValueComponent>()) return true;  // each game removes it in the end
  const auto* event = dynamic_cast<const SendEventCommand*>(&command);
  if ((!about || mayMean(about->Entity)) && (!event || std::ranges::all_of(event->Entities, mayMean))) return true;
  Log::LoggerOf<PracticeBattle>().Warn(
      FormatText("Message about the vehicle of another player ignored: {0}", command.ToText()));
  return false;
}

void PracticeBattle::OnEvent(ServerClient& from, EcsEvent& event, const std::vector<EntityPointer>& targets) {
  if (hasFailed) return;
  // Set before any handler runs, because topics are not given the sender with the message.
  Speaker = &from;
  if (dynamic_cast<BattleReadyEvent*>(&event)) OnLoaded(from);
  if (dynamic_cast<DialogConfirmedEvent*>(&event)) Quit(from);
  for (const auto& topic : topics) topic->OnEvent(event, targets);
}

void PracticeBattle::OnCommand(ServerClient& from, INetCommand& command) {
  if (hasFailed) return;
  Speaker = &from;
  for (const auto& topic : topics) topic->OnCommand(command);
}

// Stores the value first, so that the event and `Block` find the new health. It does not destroy
// the vehicle at 0; callers such as `Damage` and `Burn` do that themselves.
void PracticeBattle::SetHealth(PracticeFighter& fighter, float health) {
  ServerEntity& vehicle = fighter.VehicleEntity();
  Stage.Change<HealthComponent>(vehicle, [=](HealthComponent& value) { value.Value = health; });
  Stage.Send(Make<HealthChangedEvent>(), {&vehicle});
  Topic<PracticeSlots>().Block(fighter);
}

void PracticeBattle::Heal(PracticeFighter& fighter, float health) {
  const float before = fighter.VehicleEntity().GetComponentOf<HealthComponent>().Value;
  // Stops at the full health of the vehicle: 900 + 200 gives 1000 if that is the maximum.
  SetHealth(fighter, std::min(fighter.Vehicle.Health, before + health));
}

void PracticeBattle::Damage(PracticeFighter& victim, PracticeFighter& shooter, float amount) {
  constexpr float supplyStrength = 1.25f;
  // The shooter only has to be here, not alive, so a shot still counts after its shooter was
  // destroyed. The player and weapon entities are needed below.
  if (!victim.IsAlive() || !shooter.IsHere()) return;
  const bool isFriend = victim.Side == shooter.Side;
  if (isFriend && !Rules.HurtsFriends) return;
  ServerEntity& vehicle = victim.VehicleEntity();
  const float before = vehicle.GetComponentOf<HealthComponent>().Value;
  if (Later.Now < shooter.StrongerUntil) amount *= supplyStrength;
  // With an amount of 100, a stronger shooter and a protection of 0.2, the result is 100 * 1.25 *
  // 0.8 = 100. If only 60 health is left, the damage is 60, so health does not go below 0 and the
  // reported numbers show the real loss.
  const float damage = std::min(before, std::round(amount * (1 - victim.Vehicle.Protection)));
  SetHealth(victim, before - damage);
  if (shooter.IsPerson()) {
    Stage.SendTo(shooter.PlayerId(),
                 Make<FloatingNumberEvent>([&](auto& number) { number.Value = static_cast<std::int32_t>(damage); }),
                 {&vehicle});
    Stage.SendTo(shooter.PlayerId(), Make<AmountIncrementEvent>([&](auto& hit) { hit.Value = damage; }),
                 {&shooter.WeaponEntity()});
  }
  if (!isFriend) Topic<PracticeDeeds>().CountHit(victim, shooter, damage);
  // The damage is capped at the former health, so the vehicle is destroyed exactly when both are
  // equal. Hits on friends can destroy too, but are not counted as deeds.
  if (damage < before) return;
  if (!isFriend) Topic<PracticeDeeds>().CountDestruction(victim, shooter);
  Destroy(victim, Make<PlayerKilledEvent>([&](auto& killed) {
            killed.Receiver = shooter.PlayerEntity().Share();
            killed.Entity = vehicle.Share();
          }));
}

void PracticeBattle::Burn(PracticeFighter& victim, float amount) {
  if (!victim.IsAlive()) return;
  constexpr float burning = 3;  // seconds
  // Fire ignores the protection of the vehicle. The limit yields exactly 0, which the comparison
  // below relies on: 20 health and an amount of 25 leave 0, not -5.
  const float left = std::max(victim.VehicleEntity().GetComponentOf<HealthComponent>().Value - amount, 0.0f);
  SetHealth(victim, left);
  Topic<PracticeEffects>().Show(victim, Make<ClockedParticleCopy>([](auto& fire) { fire.Duration = burning; }),
                                burning);
  if (left == 0) Destroy(victim, Make<ExplosionLossEvent>());
}

void PracticeBattle::Lose(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news) {
  SetHealth(victim, 0);
  Destroy(victim, news);
}

// Expects that the caller has already set the health to 0. Topics get `BeforeLoss` while the
// vehicle still has its controls and lacks the destroyed mark, and `OnLoss` after both have
// changed. The news goes out last.
void PracticeBattle::Destroy(PracticeFighter& victim, const std::shared_ptr<EcsEvent>& news) {
  ++victim.Result.Deaths;
  for (const auto& topic : topics) topic->BeforeLoss(victim);
  Stage.Remove<ControlEnabledComponent>(victim.VehicleEntity());
  Stage.Add(victim.VehicleEntity(), Make<DestroyedComponent>());
  for (const auto& topic : topics) topic->OnLoss(victim);
  if (!Rules.HasOneLife()) ReviveLater(victim);
  Stage.Send(news, {&victim.PlayerEntity()});
}

void PracticeBattle::ReviveLater(PracticeFighter& victim) {
  // The raised `Life` identifies this wait. If it was 3, the step remembers 4, and once another
  // step raises it to 5, the old one does nothing. So a fighter is not revived twice for one loss.
  Later.After(WreckTime, [this, &victim, life = ++victim.Life] {
    if (life != victim.Life || victim.IsAlive()) return;
    // A fighter who is not here at that moment is tried again after another `WreckTime`.
    victim.IsHere() ? Revive(victim) : ReviveLater(victim);
  });
}

void PracticeBattle::Revive(PracticeFighter& victim) {
  ServerEntity& vehicle = victim.VehicleEntity();
  // Restores the health before the destroyed mark goes, so the vehicle does not come back with 0.
  // The event follows only when the vehicle is back in place and has its controls.
  Stage.Change<HealthComponent>(vehicle, [&](HealthComponent& health) { health.Value = victim.Vehicle.Health; });
  Stage.Remove<DestroyedComponent>(vehicle);
  Stage.Change<MovementRevisionComponent>(vehicle, [](MovementRevisionComponent& movement) { ++movement.Revision; });
  Topic<PracticePlaces>().Return(victim);
  Stage.Add(vehicle, Make<ControlEnabledComponent>());
  Stage.Send(Make<HealthChangedEvent>(), {&vehicle});
  for (const auto& topic : topics) topic->OnReturn(victim);
}

void PracticeBattle::EndAfter(double pause) {
  // Closes the battle to newcomers during the pause, and lets fighters who quit in it avoid being
  // marked as having left.
  isDecided = true;
  Later.After(pause, [this] { End(); });
}

bool PracticeBattle::HasOutcome() const { return Entity().HasComponentOf<OutcomeRecord>(); }

void PracticeBattle::End() {
  // Drops pending revivals and other delayed steps, so that nothing changes the battle after its
  // end. The step scheduled below must therefore come later.
  Later.Clear();
  const PracticeScore& score = Topic<PracticeScore>();
  for (const PracticeFighter& fighter : fighters) {
    // Summed up before `OutcomeRecord` exists, because `Quit` keeps the stored result once there
    // is an outcome.
    if (fighter.IsPerson()) visits.at(fighter.Client).Result = score.SumUp(fighter);
    if (fighter.IsAlive()) Stage.Remove<ControlEnabledComponent>(fighter.VehicleEntity());
  }
  for (const PracticeFighter& fighter : fighters) Topic<PracticeSlots>().Block(fighter);
  score.HonourWinner();
  Stage.Add(Entity(), Make<OutcomeRecord>([&](auto& outcome) {
              outcome.State = static_cast<std::uint8_t>(Rules.Mode);
              outcome.Detail = OutcomeDetail{score.Winner()};
            }));
  Later.After(TimeToLook, [this] {
    // Visitors who have quit before keep their first outcome, because `Quit` returns early for
    // them.
    for (auto& [client, visit] : visits) Quit(*client);
  });
}

void PracticeBattle::Quit(const ServerClient& client) {
  Guard([&] {
    // The client must still have a visit. Otherwise `at` throws, and `Guard` would end the battle
    // for everyone.
    Visit& visit = visits.at(&client);
    const PracticeFighter* fighter = FighterOf(client);
    if (visit.Outcome) return;
    if (fighter && !HasOutcome()) visit.Result = Topic<PracticeScore>().SumUp(*fighter);
    const bool hasLost = fighter && Rules.HasOneLife() && fighter->Result.Deaths > 0;
    // Spectators count as having left whenever they quit. A fighter does so only while the battle
    // is undecided, and not after losing the single life of a battle with one life.
    const bool isLeft = !fighter || (!isDecided && !HasOutcome() && !hasLost);
    const ServerEntity* player = fighter ? Stage.Find(fighter->PlayerId()) : nullptr;  // null if `Admit` has failed
    // Leaving is a defeat only if the battle carries the marker for it and the player did not join
    // late.
    const bool isDefeat = isLeft && player && Entity().HasComponentOf<LeavingCountsMarker>() &&
                          !player->HasComponentOf<LateJoinerMarker>();
    visit.Outcome = {.IsLeft = isLeft, .IsDefeat = isDefeat, .Result = visit.Result};
  });
}

const PracticeOutcome* PracticeBattle::OutcomeFor(const ServerClient& client) const {
  static const PracticeOutcome failed{.IsLeft = true};
  const auto& outcome = visits.at(&client).Outcome;
  // The visitor's own outcome takes precedence over a failure of the battle. Null means that the
  // visit goes on.
  return outcome ? &*outcome : hasFailed ? &failed : nullptr;
}

void PracticeBattle::Leave(ServerClient& client) {
  PracticeFighter* person = FighterOf(client);
  const PracticeStage::Member* member = Stage.MemberOf(client);
  // Read before the stage forgets the member. The seat of a spectator is removed below, while a
  // fighter's player entity is left for `TakeOver`; 0 means that there is no seat.
  const EntityId spectator = member && !person ? member->Player : 0;
  visits.erase(&client);
  Stage.Leave(client);
  Stage.Unshare(spectator);
  // Goes downwards through the ids of this battle: if `first` is 5000, from 5999 to 5001.
  for (EntityId id = first + 999; id > first; --id) client.Forget(id);  // removes the battle itself last
  // Cleared before `TakeOver`, so the fighter no longer refers to a client that has gone.
  if (person) person->Client = nullptr;
  // Nobody needs a replacement for the fighter if no visitor remains or the outcome is already
  // known.
  if (!person || visits.empty() || HasOutcome()) return;
  Guard([&] { TakeOver(*person); });
}

}  // namespace game
