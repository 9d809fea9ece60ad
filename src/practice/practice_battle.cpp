/*
 * Runs a practice battle by playing the server's part towards the client: it shares entities,
 * sends events and answers what the client reports. The constructor prepares fighters, battle and
 * map; Begin shares the vehicles once the client is ready, and Start hands over control after the
 * countdown. From then on OnEvent and OnCommand bring in movements, hits and blocked spawns, while
 * the timeline drives bots, revivals, crates and the end. A fighter's number ties everything
 * together: it is the index into fighters and also part of the ids of its entities. End clears the
 * timeline, sums up the result and finally has all entities of the battle withdrawn.
 */
#include "practice/practice_battle.h"

#include <algorithm>

#include "account/chat/battle_chat.h"
#include "account/chat/chat_rows.h"
#include "account/notices/entity_card.h"
#include "battle/hud/confirm_dialog.h"
#include "battle/hud/markers/floating_numbers.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/score/score_feed.h"
#include "battle/hud/slots/slot_use.h"
#include "battle/hud/timers/countdowns.h"
#include "battle/vehicle/contacts/zone_exit.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/shot_power.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/battle_progress.h"
#include "battle/world/bots/bot_brain.h"
#include "battle/world/boxes/dropped_box.h"
#include "battle/world/player.h"
#include "battle/world/spawn_area.h"
#include "content/assets/asset_request.h"
#include "framework/make.h"
#include "fx/badge_effects.h"
#include "model/battle/battle.h"
#include "model/battle/battle_presence.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/items/item_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "net/clock/server_clock.h"
#include "net/clock/time_sync.h"
#include "practice/practice_arsenal.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"
#include "practice/practice_words.h"

namespace game {
namespace {

constexpr int DestructionPoints = 100, AssistPoints = 50;
constexpr float DamageOfAPoint = 10, SupplyStrength = 1.25f;
constexpr double StartDelay = 5, GhostTime = 2, LeadInterval = 0.5, ModuleInterval = 15, CrateInterval = 40;  // seconds

/// The others' vehicles grow with the person's level; both sides have the same ones. The last of each has a plain gun.
PracticeVehicle VehicleOfAnother(int number, int level, int battle) {
  // Ordered by strength, since a higher grade picks a later one.
  constexpr EntityId hulls[] = {PracticeStock::Hull, PracticeStock::MediumHull, PracticeStock::HeavyHull,
                                PracticeStock::SiegeHull};
  // Half the level is lowered by the remainder of the number, so one level brings different hulls.
  // At level 6, number 3 gets grade 3 - 0 = 3, number 4 gets 3 - 1 = 2 and number 5 gets 3 - 2 =
  // 1. The clamp keeps low and high levels inside the array.
  const int grade = std::clamp<int>(level / 2 - number % 3, 0, std::size(hulls) - 1);
  // Up to 6, numbers three apart share a place (1 and 4 have 0); above that, neighbours do (7 and
  // 8 have 3). Equal places lead to equal guns and modules.
  const int place = number <= 6 ? (number - 1) % 3 : (number - 1) / 2;
  PracticeVehicle vehicle = PracticeStock::VehicleOf(
      hulls[grade], place == 2 ? PracticeStock::Weapon : PracticeGun::ForOther(place + battle + 1, level).Item,
      number % 2 == 0 ? PracticeStock::HullPaint : PracticeStock::Forest);
  if (level > 2) vehicle.OfHull.Module = place % 2 == 0 ? PracticeItem::Mine : PracticeItem::Shield;
  return vehicle;
}

}  // namespace

// Turns seconds on the server's clock into a moment on the client's, by way of the offset that the
// clock synchronisation maintains. Times written into components need this, or the client's
// countdowns would be off by that offset.
GameTime MomentOf(double serverSeconds) {
  return {
      GameTime::SecondsBetween(Injected<IServerClock>()->OffsetMs(), static_cast<std::int64_t>(serverSeconds * 1000))};
}

// Returned by reference so that callers can change it. It counts only when the rules name no
// number of vehicles.
int& PracticeBattle::VehicleCount() {
  static PerRun<int> count = 6;
  return count;
}

PracticeBattle::Role PracticeBattle::RoleOf(int number) {
  // Numbers start at 1, so the first entry is a filler that keeps the index equal to the number.
  static constexpr Role roles[] = {{}, {1}, {1, 4}, {1, 6}, {2, 3}, {2, 2}, {2, 3}};
  if (number < std::ssize(roles)) return roles[number];
  return number % 2 == 1 ? Role{1, 4} : Role{2, 2};
}

// The user's entity must already be shared with the client, because the level is read from it here
// and the name in Introduce. Nothing moves yet: the vehicles follow in Begin.
PracticeBattle::PracticeBattle(ServerClient& client, double now, EntityId idsAbove, int battle,
                               const PracticeRules& rules, const PracticeVehicle& own)
    : client(client),
      first(idsAbove),
      battle(battle),
      rules(rules),
      level(client.Get(PracticePlayer::UserId).GetComponentOf<LevelComponent>().Level) {
  // Set before anything is scheduled, as the delays count from it.
  timeline.Now = now;
  const int count = rules.VehicleCount > 0 ? rules.VehicleCount : VehicleCount();
  for (int number = 1; number <= std::max(count, 6); ++number) {
    // Numbers 1 to 3 and 4 to 6 are two groups of three, and a small battle takes the same share
    // of both. A count of 2 keeps 1 and 4; a count of 4 keeps 1, 2, 4 and 5. The count must be at
    // least 2, since the list may not be empty below.
    if (number > 6 || (number - 1) % 3 < count / 2) numbers.push_back(number);
  }
  // The list ascends, so its last number is the greatest. Gaps stay as unused entries: with 1 and
  // 4 there are five entries, and the number can serve as index.
  fighters.resize(static_cast<std::size_t>(numbers.back()) + 1);
  for (int number : numbers) Introduce(number, own);
  client.Share(
      first + 1,
      {Make<BattleComponent>(), Make<BattleInfoComponent>([&](auto& info) {
         // Flags are asked about first, so a battle that has both flags and sides is announced as
         // one for flags.
         info.Mode = HasFlags() ? PresenceMode::Flags : HasSides() ? PresenceMode::Teams : PresenceMode::Deathmatch;
         info.Size = HasSides() ? count / 2 : count;
         info.MapName = "Practice ground";
       }),
       Make<BoxesAnnouncedComponent>(), Make<TimeSyncState>(), Make<BattleTimeComponent>([&](auto& time) {
         time.Left = static_cast<float>(rules.Length);
         time.ToStart = static_cast<float>(StartDelay);
       }),
       Make<GravityComponent>([&](auto& gravity) { gravity.Magnitude = rules.Gravity; }),
       Make<SpawnAreaSettings>([](auto& area) { area.MinimumDistance = 6; })},
      "battle");
  ShareGoal();
  const char* scene = HasSides() ? "PracticeMap" : HasOneLife() ? "PracticeMapAtNight" : "PracticeMapInWinter";
  const std::vector<ComponentPointer> map{
      Make<AssetRequestComponent>([=](auto& map) { map.Reference = std::make_shared<AssetReference>(scene); }),
      Make<SceneRequestComponent>([=](auto& map) { map.ScenePath = scene; }),
      Make<NameTextComponent>([](auto& name) { name.Text = "Practice ground"; }),
      Make<NoticeLinesComponent>([](auto& tips) {
        tips.Lines = {"Walls give cover.", "Each hit brings points.",
                      "Supply crates repair you and recharge your modules.",
                      "Red barrels burn whoever drives into them."};
      })};
  PracticeWords::Translate(client, map);
  client.Share(first + 2, map, "map");
  // Runs from the moment of construction, so that the clocks can agree before the first times are
  // shown.
  timeline.Every(10, [this] { SyncClocks(); });
}

// Finds out which of the other players takes this number, as an offset from the id of the first
// one. Those named in the rules for the number's side come first, in their order. The set of
// chosen ones prevents anybody from appearing twice.
int PracticeBattle::ChooseOther(int number) {
  constexpr EntityId first = PracticePlayer::FirstOther;
  for (EntityId id : SideOf(number) == 1 ? rules.Friends : rules.Foes) {
    if (chosenOthers.insert(static_cast<int>(id - first)).second) return static_cast<int>(id - first);
  }
  const auto hasSide = [&](int other) {
    // Whoever the rules name for either side is kept for that side and not used as a filler.
    return std::ranges::count(rules.Friends, first + other) + std::ranges::count(rules.Foes, first + other) > 0;
  };
  // With no names in the rules, numbers 2, 3 and 4 get 0, 1 and 2. If 0 is named for some side,
  // number 2 goes on to 1, and number 3 finds that taken and gets 2. The result may lie beyond the
  // known players; Introduce then makes up a name.
  int other = number - 2;
  while (hasSide(other) || chosenOthers.contains(other)) ++other;
  chosenOthers.insert(other);
  return other;
}

// Fills in what is known of a fighter before any entity exists: first place, vehicle and the
// record for the final table. ShareFighter and ShareWeapon come later, in Begin.
void PracticeBattle::Introduce(int number, const PracticeVehicle& own) {
  ResultRecord& record = fighters[number].Result;
  const int other = number == Person ? -1 : ChooseOther(number);
  fighters[number].Spawn = FirstPlace(number);
  const PracticeVehicle& vehicle = fighters[number].Vehicle =
      number == Person ? own : VehicleOfAnother(number, level, battle);
  record.ItemIdA = vehicle.Paint, record.ItemIdB = PracticeStock::WeaponPaint;
  record.ItemIdC = vehicle.Hull, record.ItemIdD = vehicle.Gun;
  record.Items = vehicle.Modules;
  if (number == Person) {
    record.RecordId = PracticePlayer::UserId;
    record.Name = client.Get(PracticePlayer::UserId).GetComponentOf<NameTextComponent>().Text;
    record.Level = level;
  } else if (other < std::ssize(PracticePlayer::Others)) {
    record.RecordId = PracticePlayer::FirstOther + other;
    std::tie(record.Name, record.Level) =
        std::tie(PracticePlayer::Others[other].Name, PracticePlayer::Others[other].Level);
  } else {
    // No known player is left for this number, so the record gets no id of a user.
    record.Name = FormatText("Player {0}", number);
  }
}

// Ids from 101 to 399 above the battle's first carry the fighter's number in their last two
// digits: 204 above it means number 4. Anything else gives 0, also a number that does not take
// part, and callers treat 0 as nobody. Numbers must therefore stay below 100.
int PracticeBattle::NumberOf(const IEntity& entity) const {
  const EntityId id = entity.Id() - first;
  return id > 100 && id < 400 && std::ranges::count(numbers, id % 100) ? static_cast<int>(id % 100) : 0;
}

// Whether all entities of the fighter and the components that the rest of the code reads are
// there. Most methods look up components without asking again, so this check has to come before
// them. A wreck is here, too.
bool PracticeBattle::IsHere(int number) const {
  const ServerEntity* vehicle = client.Find(VehicleId(number));
  return client.Find(PlayerId(number)) && client.Find(WeaponId(number)) && vehicle &&
         vehicle->HasComponentOf<HealthComponent>() && vehicle->HasComponentOf<MovementRevisionComponent>() &&
         (!IsBot(number) || vehicle->HasComponentOf<BotDestination>());
}

// Having control is what marks a living fighter. Hence nobody can be damaged before Start grants
// it or after End takes it away. Zero is allowed and means nobody.
bool PracticeBattle::IsAlive(int number) const {
  return number > 0 && IsHere(number) && Vehicle(number).HasComponentOf<ControlEnabledComponent>();
}

void PracticeBattle::SyncClocks() {
  client.Send(Make<TimeSyncRequestEvent>([&](auto& request) {
                request.ServerTimeMs = Milliseconds();
                // The reply repeats this number, and OnEvent accepts the latest one only. A late
                // reply to an older request would otherwise be answered with a time that does not
                // belong to it.
                request.Tag = ++lastSync;
              }),
              {&Battle()});
}

void PracticeBattle::Begin() {
  // The client may report more than once that it is ready; a second run would share everything
  // again and set the timers twice.
  if (begin > 0) return;
  begin = timeline.Now;
  client.Add(Battle(), Make<BattleWaitingComponent>());
  // The client is told the moment of the start in advance, and the timeline calls Start after the
  // same delay, so both sides let the battle begin together.
  client.Add(Battle(), Make<BattleStartedComponent>([&](auto& start) { start.Time = MomentOf(begin + StartDelay); }));
  client.Add(Battle(), Make<TimerStart>());
  client.Add(Battle(), Make<TimerRunning>([&](auto& timer) { timer.Start.StartedAt = MomentOf(begin + StartDelay); }));
  client.Add(Battle(), Make<TimeLimit>([&](auto& limit) { limit.Seconds = static_cast<int>(rules.Length); }));
  client.Send(Make<CountdownAnnouncedEvent>([](auto& start) { start.Seconds = static_cast<int>(StartDelay); }),
              {&Battle()});
  for (int number : numbers) {
    ShareFighter(number);
    ShareWeapon(number);
  }
  ShareSlots();
  ShareMark();
  if (HasFlags()) ShareFlags();
  if (HasPoints()) SharePoints();
  if (!HasSides()) UpdateStanding();
  for (const Vector3& place : {Vector3(37, 0, 5), Vector3(-37, 0, -5)}) PlaceBarrel(place);  // beside walls
  timeline.After(StartDelay, [this] { Start(); });
  // Counted from now, so the countdown does not shorten the battle.
  timeline.After(StartDelay + rules.Length, [this] { EndWhenTimeIsUp(); });
}

void PracticeBattle::Start() {
  client.Remove<BattleWaitingComponent>(Battle());
  for (int number : numbers) {
    // Whoever is not complete gets no control and so does not count as alive.
    if (!IsHere(number)) continue;
    client.Add(Vehicle(number), Make<ControlEnabledComponent>());
    // The person's own vehicle stays a ghost until the client reports that it has left the zone.
    if (number != Person) EndGhost(number);
    RewardSurvival(number);
  }
  TellRules();
  // The first crate falls one interval from now, just as the repeated task below does it. Later
  // announcements follow each drop.
  ShowNextCrate(CrateInterval);
  timeline.Every(LeadInterval, [this] { KeepBotsApart(); });
  timeline.Every(1, [this] { EndOverturned(); });
  if (HasOneLife()) timeline.Every(1, [this] { CountSeconds(); });
  if (!HasSides()) timeline.Every(1, [this] { UpdateStanding(); });  // deeds change places, too
  timeline.Every(ModuleInterval, [this] { UseModulesOfOthers(); });
  timeline.Every(CrateInterval, [this] {
    DropCrate();
    ShowNextCrate(CrateInterval);
  });
}

void PracticeBattle::OnEvent(EcsEvent& event, const std::vector<EntityPointer>& targets) {
  // Events for the whole battle have no fighter among their targets and get 0. They are handled
  // first; the branches after the check for 0 may rely on a valid number.
  const int number = targets.empty() ? 0 : NumberOf(*targets.front());
  if (dynamic_cast<BattleReadyEvent*>(&event)) {
    Begin();
  } else if (dynamic_cast<SlotUseRequest*>(&event)) {
    if (!targets.empty()) UseSlot(static_cast<int>(targets.front()->Id() - SlotId(0)));
  } else if (dynamic_cast<DialogConfirmedEvent*>(&event)) {
    End(0);  // the person leaves
  } else if (auto* post = dynamic_cast<BattleChatPostEvent*>(&event)) {
    client.Send(Make<BattleChatMessageEvent>([&](auto& message) {
                  message.Text = post->Text;
                  message.Sender = PlayerId(Person);
                }),
                {&Battle()});
  } else if (auto* reply = dynamic_cast<TimeSyncReplyEvent*>(&event); reply && reply->Tag == lastSync) {
    client.Send(Make<TimeSyncResultEvent>([&](auto& result) { result.ServerTimeMs = Milliseconds(); }), {&Battle()});
  } else if (auto* blast = dynamic_cast<SplashResultEvent*>(&event)) {
    if (!targets.empty()) ExplodeAt(*targets.front(), blast->SplashHits);
  } else if (number == 0) {
    return;
  } else if (auto* movement = dynamic_cast<MovementSendEvent*>(&event)) {
    if (movement->Packet.State) {
      // State, time and axis are stored together, because PresentPlaceOf works out from all three
      // where the vehicle is by now. A packet without a state leaves the last known one in place.
      fighters[number].Movement = movement->Packet.State;
      fighters[number].MovedAt = timeline.Now;
      fighters[number].MoveAxis = movement->Packet.MoveAxis;
    }
    if (rules.DestroysAtBorder) DestroyAtBorder(number);
  } else if (auto* hits = dynamic_cast<HitListEvent*>(&event)) {
    // Only weapons with this component scale their damage with the reported factor, which is held
    // between 0 and 1. Others hit with full strength.
    const bool isOfItsPower = client.Get(WeaponId(number)).HasComponentOf<ShotPower>();
    OnHits(number, hits->Hits, isOfItsPower ? Mathf::Clamp01(hits->Factor) : 1);
  } else if (auto* shell = dynamic_cast<ProjectileHitListEvent*>(&event)) {
    OnHits(number, shell->Hits);
  } else if (dynamic_cast<BarrelDirectionEvent*>(&event)) {
    OnShot(number);
  } else if (dynamic_cast<ZoneExitEvent*>(&event)) {
    EndGhost(number);
  }
}

void PracticeBattle::OnCommand(INetCommand& command) {
  if (auto* add = dynamic_cast<ComponentAddCommand*>(&command)) {
    const int number = NumberOf(*add->Entity);
    // The client adds this component when the place for a vehicle is taken. Spawn then tries
    // another place.
    if (number == 0 || !dynamic_cast<SpawnAreaBlocked*>(add->Component.get())) return;
    Spawn(number);
  } else if (auto* change = dynamic_cast<ComponentChangeCommand*>(&command)) {
    auto* combat = dynamic_cast<BotCombat*>(change->Component.get());
    // Something stands between the bot and its target, so it looks for another one.
    if (combat && combat->LineOfFireBlocked) ChooseTarget(NumberOf(*change->Entity));
  }
}

MovementState PracticeBattle::FirstPlace(int number) const {
  const float back = BackOf(SideOf(number));
  MovementState state;
  if (number <= 6) {
    // Three places 30 m apart at x = -30, 0 and 30; the number of the battle shifts who gets
    // which. In battle 1, number 1 gets (0 + 1) % 3 = 1 and stands at x = 0.
    state.Position = {-30.0f + 30 * ((number - 1 + battle) % 3), 1, back * 60};
  } else {
    // Numbers 7 and 8 share place 0 and are kept apart by their sides. Nine places 20 m apart form
    // a row, so number 25 with place 9 opens the second row. After 18 places they repeat.
    const int place = (number - 7) / 2 % 18;
    state.Position = {-80.0f + 20 * (place % 9), 1, back * (place < 9 ? 75 : 90)};
  }
  // Everybody faces the middle of the map.
  state.Orientation = Quaternion::Euler(0, back < 0 ? 0 : 180, 0);
  return state;
}

/// Far from all enemies, and not where somebody stands.
std::vector<Vector3> PracticeBattle::SafePlaces(int number) const {
  constexpr float room = 8;  // m
  std::vector<std::pair<float, Vector3>> places;
  for (const float x : {-80, -40, 0, 40, 80}) {
    for (const float z : {-80, 80}) {
      if (HasFlags() && z * BackOf(SideOf(number)) < 0) continue;  // there is their flag
      const Vector3 place(x, 1, z);
      // Stands for a place without enemies, as it exceeds any distance on the map.
      float distance = 1000;
      for (int other : numbers) {
        if (other == number || !IsHere(other)) continue;
        const float toOther = Vector3::Distance(place, PositionOf(other));
        // Wrecks and friends block a place as well. Since the minimum below cannot raise the 0
        // again, the place sorts last, yet it stays in the list. So the list is not empty, even
        // when all places are taken.
        if (toOther < room) distance = 0;
        if (SideOf(other) != SideOf(number) && IsAlive(other)) distance = std::min(distance, toOther);
      }
      places.emplace_back(distance, place);
    }
  }
  std::ranges::stable_sort(places, std::greater(), &std::pair<float, Vector3>::first);
  std::vector<Vector3> best;
  for (const auto& [distance, place] : places) best.push_back(place);
  return best;
}

/// Nobody stands there.
bool PracticeBattle::IsFree(const Vector3& place, float room) const {
  // Uses the estimated present places, as reports from the client may be some moments old. Wrecks
  // do not count here.
  return std::ranges::none_of(
      numbers, [&](int each) { return IsAlive(each) && Vector3::Distance(PresentPlaceOf(each), place) < room; });
}

void PracticeBattle::Spawn(int number) {
  Fighter& fighter = fighters[number];
  const std::vector<Vector3> places = SafePlaces(number);
  // The old position is void from here on; PositionOf falls back to the new spawn until the client
  // reports again.
  fighter.Movement.reset();
  // The first try takes the safest place and each further one the next in the list. After the last
  // it starts over: with ten places, the eleventh try takes the first again. Revive sets the
  // counter back.
  fighter.Spawn.Position = places[fighter.SpawnTries++ % places.size()];
  fighter.Spawn.Orientation = Quaternion::LookRotation({-fighter.Spawn.Position.X, 0, -fighter.Spawn.Position.Z});
  ServerEntity& vehicle = Vehicle(number);
  if (vehicle.HasComponentOf<SpawnMovementComponent>()) client.Remove<SpawnMovementComponent>(vehicle);
  client.Add(vehicle, Make<SpawnMovementComponent>([&](auto& spawn) { spawn.State = fighter.Spawn; }));
}

void PracticeBattle::EndGhost(int number) {
  if (IsHere(number) && Vehicle(number).HasComponentOf<GhostComponent>())
    client.Remove<GhostComponent>(Vehicle(number));
}

// Changes the value and tells the client, but destroys nobody: who sets 0 must call Destroy as
// well.
void PracticeBattle::SetHealth(int number, float health) {
  client.Change<HealthComponent>(Vehicle(number), [=](HealthComponent& value) { value.Value = health; });
  client.Send(Make<HealthChangedEvent>(), {&Vehicle(number)});
  if (number == Person) BlockRepairs();
}

void PracticeBattle::Damage(int victim, int shooter, float amount) {
  if (!IsAlive(victim) || !IsHere(shooter)) return;
  const bool isFriend = SideOf(victim) == SideOf(shooter);
  if (isFriend && !rules.HurtsFriends) return;
  ServerEntity& vehicle = Vehicle(victim);
  const float before = vehicle.GetComponentOf<HealthComponent>().Value;
  if (timeline.Now < fighters[shooter].StrongerUntil) amount *= SupplyStrength;
  // Protection is a share that is taken off, and no more is dealt than is left. A hit of 100 with
  // a stronger supply makes 125; a protection of 0.2 leaves 100; a vehicle with 60 left loses 60,
  // and only these 60 count for points.
  const float damage = std::min(before, std::round(amount * (1 - VehicleOf(victim).Protection)));
  SetHealth(victim, before - damage);
  if (shooter == Person) {
    client.Send(Make<FloatingNumberEvent>([&](auto& number) { number.Value = static_cast<std::int32_t>(damage); }),
                {&vehicle});
  }
  if (!isFriend) {
    fighters[shooter].Result.Damage += static_cast<std::int32_t>(damage);
    fighters[victim].Attackers.insert(shooter);
    // Fractions are dropped: 47 damage brings 4 points.
    Reward<HitScoreEvent>(shooter, static_cast<int>(damage / DamageOfAPoint));
  }
  if (damage < before) return;
  // Must come before Destroy, which clears the list of attackers that the assists are paid from.
  // Destroying a friend brings neither points nor a streak.
  if (!isFriend) CountDestruction(victim, shooter);
  Destroy(victim);
  client.Send(Make<PlayerKilledEvent>([&](auto& killed) {
                killed.Receiver = client.Get(PlayerId(shooter)).Share();
                killed.Entity = vehicle.Share();
              }),
              {&client.Get(PlayerId(victim))});
}

// Checked with each movement report when the rules ask for it. Nobody is credited, but the loss
// counts as a death.
void PracticeBattle::DestroyAtBorder(int victim) {
  constexpr float border = 96;  // m from the middle: there the longest hull touches the wall, which is 100 m away
  if (!IsAlive(victim)) return;
  const Vector3 place = PositionOf(victim);
  // The border is a square, so the larger of both distances decides: (95, 95) is still inside,
  // (96, 0) is not.
  if (std::max(std::abs(place.X), std::abs(place.Z)) < border) return;
  SetHealth(victim, 0);
  Destroy(victim);
  TellLoss(victim, Make<CollisionLossEvent>());
}

void PracticeBattle::CountDestruction(int victim, int shooter) {
  Fighter &lost = fighters[victim], &won = fighters[shooter];
  ++won.Result.Kills;
  // Streak runs in the present life and is raised within this line; the record keeps the longest
  // one.
  won.Result.Streak = std::max(won.Result.Streak, ++won.Streak);
  ShowBadge(shooter, won.Streak);
  TellStreak(shooter);
  if (!HasOneLife()) TellLeader();
  Reward<DestructionScoreEvent>(shooter, DestructionPoints, [&](auto& award) { award.Name = lost.Result.Name; });
  // Everybody else who damaged the victim in this life gets the full assist, no matter how much
  // damage it was.
  for (int helper : lost.Attackers) {
    if (helper == shooter) continue;
    ++fighters[helper].Result.Assists;
    Reward<AssistScoreEvent>(helper, AssistPoints);
  }
  if (rules.Mode == BattleModeKind::Teams || rules.Mode == BattleModeKind::FreeForAll) AddPoint(SideOf(shooter));
}

/// Above whoever has destroyed several in one life. His own machine ends it.
void PracticeBattle::ShowBadge(int number, int streak) {
  constexpr int first = 2, last = 6, pictures = last - first + 1;
  ServerEntity& vehicle = Vehicle(number);
  // A badge that is still showing is not replaced, so a destruction that follows quickly may go
  // without one. A streak of 2 gives badge 1, and from 6 on it stays at 5.
  if (streak < first || vehicle.HasComponentOf<BadgeValueComponent>()) return;
  client.Add(vehicle,
             Make<BadgeValueComponent>([=](auto& badge) { badge.BadgeValue = std::min(streak - 1, pictures); }));
}

void PracticeBattle::Destroy(int victim) {
  ++fighters[victim].Result.Deaths;
  fighters[victim].Streak = 0;
  fighters[victim].Attackers.clear();
  for (const int side : {1, 2}) {
    if (flags[side].Carrier == victim) DropFlag(side);  // first, or its news would hide that he returns soon
  }
  ServerEntity& vehicle = Vehicle(victim);
  client.Remove<ControlEnabledComponent>(vehicle);
  client.Add(vehicle, Make<DestroyedComponent>());
  // Comes after control is removed, because ChooseTarget skips only those who are not alive;
  // before that, the bots could pick the victim again.
  for (int bot : numbers) {
    if (TargetOf(bot) == victim) ChooseTarget(bot);
  }
  HasOneLife() ? RuleOut(victim) : ReviveLater(victim);
}

void PracticeBattle::ReviveLater(int victim) {
  // The lambda keeps the count of lives as it was when scheduled. If another revival is scheduled
  // meanwhile, the count moves on from 3 to 4, say, and the older timer does nothing. A vehicle
  // that is not complete yet waits for another round.
  timeline.After(WreckTime, [=, this, life = ++fighters[victim].Life] {
    if (life != fighters[victim].Life || IsAlive(victim)) return;
    IsHere(victim) ? Revive(victim) : ReviveLater(victim);
  });
}

// Control returns only after the vehicle has its health and its new place, so it does not count as
// alive at the old one.
void PracticeBattle::Revive(int victim) {
  ServerEntity& vehicle = Vehicle(victim);
  client.Change<HealthComponent>(vehicle, [&](HealthComponent& health) { health.Value = VehicleOf(victim).Health; });
  client.Remove<DestroyedComponent>(vehicle);
  client.Change<MovementRevisionComponent>(vehicle, [](MovementRevisionComponent& movement) { ++movement.Revision; });
  // It may have been destroyed while still a ghost.
  if (!vehicle.HasComponentOf<GhostComponent>()) client.Add(vehicle, Make<GhostComponent>());
  fighters[victim].SpawnTries = 0;
  Spawn(victim);
  client.Add(vehicle, Make<ControlEnabledComponent>());
  client.Send(Make<HealthChangedEvent>(), {&vehicle});
  RewardSurvival(victim);
  if (victim == Person) {
    client.Send(Make<ScoreClearedEvent>(), {&client.Get(PlayerId(Person))});  // it is that of a life
    BlockRepairs();
  }
  if (victim != Person) timeline.After(GhostTime, [=, this] { EndGhost(victim); });
}

// Never goes above the full health of the vehicle. The vehicle must be there, as its health is
// read without a check.
void PracticeBattle::Heal(int number, float health) {
  const float before = Vehicle(number).GetComponentOf<HealthComponent>().Value;
  SetHealth(number, std::min(VehicleOf(number).Health, before + health));
}

/// The person gets some time to find the keys, unless nobody else is there.
int PracticeBattle::FirstTarget(int bot) const {
  const int target = RoleOf(bot).Target;
  // In a battle of two only numbers 1 and 4 exist, so the target of 4 from the table is missing
  // and it goes for the person.
  return std::ranges::count(numbers, target) > 0 ? target : Person;
}

int PracticeBattle::TargetOf(int bot) const {
  if (!IsBot(bot) || !IsHere(bot)) return 0;
  const BotDestination& destination = Vehicle(bot).GetComponentOf<BotDestination>();
  return destination.TargetEntity ? NumberOf(**destination.TargetEntity) : 0;
}

/// The nearest enemy whom nobody else hunts, and after one that it cannot hit another one.
void PracticeBattle::ChooseTarget(int bot) {
  if (!IsBot(bot) || !IsHere(bot)) return;
  const auto distanceTo = [&](int enemy) {
    // Added to the distance as a handicap, not as a ban. A hunted enemy 30 m away counts as 130,
    // so a free one at 90 m is preferred; but if the free one is 150 m away, the hunted one wins.
    // The present target is kept only if there is no other living enemy.
    constexpr float ofHunted = 100, ofLast = 1000;  // more than it is
    float distance = Vector3::Distance(PositionOf(bot), PositionOf(enemy));
    if (std::ranges::any_of(numbers, [&](int other) { return other != bot && TargetOf(other) == enemy; }))
      distance += ofHunted;
    return distance + (TargetOf(bot) == enemy ? ofLast : 0);
  };
  int target = 0;
  for (int enemy : numbers) {
    if (SideOf(enemy) == SideOf(bot) || !IsAlive(enemy)) continue;
    if (target == 0 || distanceTo(enemy) < distanceTo(target)) target = enemy;
  }
  // With no enemy alive, the old target stays until a later choice.
  if (target == 0) return;
  client.Change<BotDestination>(Vehicle(bot),
                                [&](BotDestination& value) { value.TargetEntity = Vehicle(target).Share(); });
}

/// A bot follows its target until it would run into it. Who stands in front of it goes on around it after a while.
void PracticeBattle::KeepBotsApart() {
  for (int bot : numbers) {
    if (!IsBot(bot) || !IsAlive(bot)) continue;
    if (HasFlags() && RunsForFlags(bot)) {
      LeadRunner(bot);
      continue;
    }
    if (RunsForPoints(bot)) {
      LeadToPoint(bot);
      continue;
    }
    if (HasFlags()) HuntCarrier(bot);
    const BotDestination& destination = Vehicle(bot).GetComponentOf<BotDestination>();
    const int target = TargetOf(bot);
    const bool isFar = target == 0 || Vector3::Distance(PositionOf(bot), PositionOf(target)) >
                                          PracticeGun::Of(VehicleOf(bot).Gun).Near;
    // Comes before the decision, because it may send the bot on a detour. Then FollowEntity is off
    // and the bot has to drive although its target is near.
    LeadOn(bot);
    const bool shouldDrive = isFar || !destination.FollowEntity;
    // Avoids sending a change twice a second when nothing is different.
    if (shouldDrive == destination.Active) continue;
    client.Change<BotDestination>(Vehicle(bot), [=](BotDestination& value) { value.Active = shouldDrive; });
  }
}

/// Bots know no way around others, and none from a wall behind them: who stands too long first drives ahead.
void PracticeBattle::LeadOn(int bot) {
  constexpr float patience = 2.5f, detour = 3;  // seconds
  Fighter& fighter = fighters[bot];
  const Vector3 place = PositionOf(bot);
  // Rest is where the bot was when it last counted as moving. Small movements within 2 m do not
  // count, so a bot that shakes against a wall is still seen as stuck. One that has stopped near
  // its target is led away, too.
  if (Vector3::Distance(place, fighter.Rest) > 2) fighter.Rest = place, fighter.RestSince = timeline.Now;
  if (!fighter.Movement || timeline.Now - fighter.RestSince < patience) return;
  fighter.RestSince = timeline.Now;
  const auto lead = [=, this](bool follows, const Vector3& point) {
    client.Change<BotDestination>(Vehicle(bot),
                                  [&](auto& value) { value.FollowEntity = follows, value.Point = point; });
  };
  // A point 7 m to the side and 8 m ahead, seen from the bot, so that it passes what is in front
  // of it.
  lead(false, place + fighter.Movement->Orientation * Vector3(7, 0, 8));
  timeline.After(detour, [=, this] {
    if (IsHere(bot)) lead(true, {});
  });
}

Vector3 PracticeBattle::PositionOf(int number) const {
  return fighters[number].Movement ? fighters[number].Movement->Position : fighters[number].Spawn.Position;
}

// Estimates where a vehicle is now from its last report, as way = velocity * time + half the
// acceleration * time squared. The more it nears its top speed, the less it accelerates.
Vector3 PracticeBattle::PresentPlaceOf(int number) const {
  const Fighter& fighter = fighters[number];
  if (!fighter.Movement) return PositionOf(number);
  constexpr float untold = 5;  // metres; whoever has gone farther says so
  const auto& limits = Vehicle(number).GetComponentOf<SpeedConfigComponent>();
  const Vector3 velocity = fighter.Movement->Velocity;
  const float speed = velocity.Magnitude();
  float seconds = static_cast<float>(timeline.Now - fighter.MovedAt);
  Vector3 acceleration = HeadingOf(number) * Vector3::Forward * (fighter.MoveAxis * limits.Acceleration);
  acceleration = acceleration * Mathf::Clamp01(1 - speed / limits.MaxSpeed);
  if (fighter.MoveAxis == 0) {  // it rolls to a halt
    // Braking ends at standstill; without this limit the formula would let the vehicle roll back.
    // At 4 m/s and 4 m/s² it stops after 1 s, having gone (4 - 2) * 1 = 2 m, however old the
    // report is.
    seconds = std::min(seconds, speed / limits.Acceleration);
    acceleration = velocity.Normalized() * -limits.Acceleration;
  }
  const Vector3 way = (velocity + acceleration * (seconds / 2)) * seconds;
  return PositionOf(number) + way.Normalized() * std::min(way.Magnitude(), untold);
}

// Leaves out pitch and roll, so that a vehicle on a slope is not thought to accelerate into the
// ground or the air.
Quaternion PracticeBattle::HeadingOf(int number) const {
  const Fighter& fighter = fighters[number];
  const MovementState& place = fighter.Movement ? *fighter.Movement : fighter.Spawn;
  return Quaternion::Euler(0, place.Orientation.EulerAngles().Y, 0);
}

IdLookupTables PracticeBattle::SumUp() const {
  IdLookupTables tables;
  tables.Mode = rules.Mode;
  tables.KindCode = static_cast<std::uint8_t>(tables.Mode);
  tables.Personal.GainedPoints = fighters[Person].Result.Priority;
  // Without sides there are no two scores to compare, so the table is built in another way.
  if (!HasSides()) {
    SumUpStanding(tables);
    return tables;
  }
  const int own = Score(1), others = Score(2);
  tables.OwnSide = 2;  // his is the first list
  tables.ScoreA = others, tables.ScoreB = own;
  // 0 is a victory, 1 a defeat and 2 a draw.
  tables.Personal.Outcome = own > others ? 0 : own < others ? 1 : 2;
  for (int number : numbers) {
    (SideOf(number) == 1 ? tables.ListA : tables.ListB).push_back(fighters[number].Result);
  }
  for (auto* side : {&tables.ListA, &tables.ListB}) {
    // Highest first; equal ones keep the order of their numbers.
    std::ranges::stable_sort(*side, std::greater(), &ResultRecord::Priority);
  }
  return tables;
}

// Also runs a second time when the person leaves while looking at the result. The outcome is then
// not added again, and clearing the timeline replaces the pending withdrawal with an immediate
// one.
void PracticeBattle::End(double secondsToLook) {
  // Asked before the outcome is added below, or leaving early could not be told from leaving after
  // the end.
  isLeft = secondsToLook == 0 && !isDecided && !Battle().HasComponentOf<OutcomeRecord>();
  timeline.Clear();
  // Has to happen while the entities are still shared, as the scores are read from them.
  result = SumUp();
  for (int number : numbers) {
    if (IsAlive(number)) client.Remove<ControlEnabledComponent>(Vehicle(number));
  }
  if (!Battle().HasComponentOf<OutcomeRecord>()) {  // the person may leave while he looks at it
    if (!HasSides()) HonourWinner();
    client.Add(Battle(), Make<OutcomeRecord>([&](auto& outcome) {
                 outcome.State = static_cast<std::uint8_t>(rules.Mode);
                 outcome.Detail = OutcomeDetail{Winner()};
               }));
  }
  timeline.After(secondsToLook, [this] { UnshareAll(); });
}

int PracticeBattle::Score(int side) const {
  return client.Get(SideId(side)).GetComponentOf<TeamScoreComponent>().Score;
}

void PracticeBattle::UnshareAll() {
  timeline.Clear();                                                      // what waits is about these entities
  // Covers the whole range of ids that belongs to this battle, whether or not each is in use.
  for (EntityId id = first + 999; id > first; --id) client.Unshare(id);  // the battle last
  isOver = true;
}

}  // namespace game
