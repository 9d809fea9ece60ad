// Creates the players of a battle, and shares their entities with the client.

#include <algorithm>

#include "account/chat/chat_rows.h"
#include "app/prefabs/vehicle_prefabs.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/messages/name_format.h"
#include "battle/hud/score/battle_outcome.h"
#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/vehicle_model/carried_part.h"
#include "fx/vehicle_model/materials/staged_material.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/user/user_components.h"
#include "practice/battle/practice_bots.h"
#include "practice/battle/practice_guns.h"
#include "practice/battle/practice_places.h"
#include "practice/battle/practice_score.h"
#include "practice/practice_arsenal.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"
#include "render/sweeps/vehicle_sweeps.h"

namespace game {
namespace {

/// Returns the vehicle of a bot. Vehicles get better with the human player's level, and are similar on both sides. The
/// third player of each side has a light gun.
PracticeVehicle VehicleOfAnother(int number, int level, int battle) {
  constexpr EntityId hulls[] = {PracticeStock::Hull, PracticeStock::MediumHull, PracticeStock::HeavyHull,
                                PracticeStock::SiegeHull};
  const int grade = std::clamp<int>(level / 2 - number % 3, 0, std::size(hulls) - 1);
  const int place = number <= 6 ? (number - 1) % 3 : (number - 1) / 2;
  constexpr int collector = 4, levelOfPrism = 3;  // a player with a paint that others can earn
  const EntityId paint = number == collector && level >= levelOfPrism ? PracticeStock::Prism
                         : number % 2 == 0                            ? PracticeStock::HullPaint
                                                                      : PracticeStock::Forest;
  PracticeVehicle vehicle = PracticeStock::VehicleOf(
      hulls[grade], place == 2 ? PracticeStock::Weapon : PracticeGun::ForOther(place + battle + 1, level).Item, paint);
  constexpr EntityId modules[] = {PracticeItem::Mine, PracticeItem::Shield, PracticeItem::Drone};
  if (level > 2) vehicle.OfHull.Item = modules[place % (level > 4 ? 3 : 2)];
  return vehicle;
}

/// Returns 1 or 2. Players 1 to 3 are on side 1, players 4 to 6 on side 2, and all others alternate.
int SideOf(int number) { return number <= 6 ? (number <= 3 ? 1 : 2) : number % 2 == 1 ? 1 : 2; }

}  // namespace

/// Chooses who the bot is. Players whose side is fixed by the rules come first.
int PracticeBattle::ChooseOther(int side, int number) {
  constexpr EntityId first = PracticePlayer::FirstOther;
  for (EntityId id : side == 1 ? Rules.Friends : Rules.Foes) {
    if (chosenOthers.insert(static_cast<int>(id - first)).second) return static_cast<int>(id - first);
  }
  const auto hasSide = [&](int other) {
    return std::ranges::count(Rules.Friends, first + other) + std::ranges::count(Rules.Foes, first + other) > 0;
  };
  int other = number <= 6 ? number - 2 : 0;
  while (hasSide(other) || chosenOthers.contains(other)) ++other;
  chosenOthers.insert(other);
  return other;
}

int PracticeBattle::NextNumber(int side) const {
  const int next = std::max(fighters.back().Number, 6) + 1;
  return Rules.HasSides() && SideOf(next) != side ? next + 1 : next;
}

PracticeFighter& PracticeBattle::Introduce(int number, const PracticeGuest* person) {
  PracticeFighter& fighter =
      fighters.emplace_back(Stage, Later, first, number, Rules.HasSides() ? SideOf(number) : number);
  fighter.Client = person ? &person->Client : nullptr;
  fighter.Appear(Topic<PracticePlaces>().FirstPlaceOf(fighter));
  const PracticeVehicle& vehicle = fighter.Vehicle = person ? person->Vehicle : VehicleOfAnother(number, Level, Number);
  ResultRecord& record = fighter.Result;
  record.ItemIdA = vehicle.Paint, record.ItemIdB = PracticeStock::WeaponPaint;
  record.ItemIdC = vehicle.Hull, record.ItemIdD = vehicle.Gun;
  record.Items = vehicle.Modules;
  if (person) {
    const ServerEntity& user = person->Client.Get(PracticePlayer::UserId);
    record.RecordId = person->IdForOthers;
    record.Name = user.GetComponentOf<NameTextComponent>().Text;
    record.Level = user.GetComponentOf<LevelComponent>().Level;
    return fighter;
  }
  constexpr int names = std::size(PracticePlayer::Others);
  const int other = ChooseOther(fighter.Side, number);
  std::tie(record.Name, record.Level) =
      std::tie(PracticePlayer::Others[other % names].Name, PracticePlayer::Others[other % names].Level);
  if (other < names) {
    record.RecordId = PracticePlayer::FirstOther + other;
  } else {  // a player without a profile, such as "Anvil 2"
    record.Name += FormatText(" {0}", 1 + other / names);
  }
  return fighter;
}

void PracticeBattle::Remove(PracticeFighter& left) {
  left.HasLeft = true;
  chosenOthers.erase(static_cast<int>(left.Result.RecordId - PracticePlayer::FirstOther));
  for (const EntityId part : {left.WeaponId(), left.VehicleId(), left.PlayerId()}) Stage.Unshare(part);
  if (!Rules.HasSides()) Stage.Unshare(SideId(left.Side));
  for (const auto& topic : topics) topic->OnGone(left);
}

/// Takes a fighter out of the battle. A person or, without a client, a bot comes to the same side.
PracticeFighter& PracticeBattle::Replace(PracticeFighter& former, const PracticeGuest* person) {
  Remove(former);
  const int number = NextNumber(former.Side);
  // Share the side first: `Introduce` can throw after adding the fighter, and the score needs each fighter's side.
  if (!Rules.HasSides()) Topic<PracticeScore>().ShareSide(number);
  PracticeFighter& fighter = Introduce(number, person);
  if (!hasStarted) fighter.Appear(former.Movement());
  if (!hasBegun) return fighter;
  if (hasStarted) fighter.Appear(Topic<PracticePlaces>().NextPlaceOf(fighter));
  ShareFighter(fighter);
  if (!hasStarted) return fighter;
  Stage.Add(fighter.VehicleEntity(), Make<ControlEnabledComponent>());
  for (const auto& topic : topics) topic->OnReturn(fighter);
  return fighter;
}

/// Chooses the last bot of the side that the person wants, or of the side with fewer people. Null without a bot.
PracticeFighter* PracticeBattle::BotToReplace(const Visit& visit) {
  const auto rankOf = [&](const PracticeFighter& bot) {
    int people = 0;
    bool isWanted = visit.Rules.Room != 0 && TeamOf(bot.Side) == visit.Rules.Team;
    for (const PracticeFighter& other : fighters) {
      if (!other.IsPerson() || other.Side != bot.Side) continue;
      ++people;
      isWanted |= other.Client == visit.Companion || visits.at(other.Client).Companion == &visit.Guest.Client;
    }
    return std::tuple(isWanted, -people, bot.Number);
  };
  PracticeFighter* best = nullptr;
  for (PracticeFighter& bot : fighters) {
    if (!bot.HasLeft && !bot.IsPerson() && (!best || rankOf(bot) > rankOf(*best))) best = &bot;
  }
  return best;
}

/// Gives a member without a vehicle a player without a side. Everybody sees it, because the chat shows its name.
void PracticeBattle::GiveSeat(PracticeStage::Member& spectator) {
  int number = LastOfAll;
  while (Stage.Find(IdOf(100 + number))) --number;
  spectator.Player = IdOf(100 + number);
  const std::string& name = spectator.Client.Get(PracticePlayer::UserId).GetComponentOf<NameTextComponent>().Text;
  Stage.Share(spectator.Player,
              {std::make_shared<PlayerGroupComponent>(spectator.Player), Make<LocalPlayerComponent>(),
               Make<NameComponent>([&](auto& shown) { shown.Name = name; }), Make<ChatRelationComponent>()},
              "spectator");
}

/// A bot takes over from a person who has left. If each player has one life, the side of the person is lost. The battle
/// ends when nobody else fights.
void PracticeBattle::TakeOver(PracticeFighter& left) {
  const bool goesOn = CountLoading() > 0 || std::ranges::any_of(fighters, &PracticeFighter::IsPerson);
  if (!goesOn) return End();
  const bool isReplaced = !Rules.HasOneLife() || !hasStarted;
  if (isReplaced && NextNumber(left.Side) <= LastNumber) {
    Replace(left, nullptr);
  } else if (left.Result.Deaths == 0 || !Rules.HasOneLife()) {
    Remove(left);
  }
}

PracticeFighter* PracticeBattle::Admit(const ServerClient& client) {
  const Visit& visit = visits.at(&client);
  PracticeFighter* bot = BotToReplace(visit);
  return bot && NextNumber(bot->Side) <= LastNumber ? &Replace(*bot, &visit.Guest) : nullptr;
}

void PracticeBattle::ShareFighter(const PracticeFighter& fighter) {
  const PracticeVehicle& vehicle = fighter.Vehicle;
  const auto player = std::make_shared<PlayerGroupComponent>(fighter.PlayerId());
  const auto side = std::make_shared<TeamGroupComponent>(SideId(fighter.Side));
  const auto team = [&] {
    return Make<TeamComponent>([&](auto& value) { value.Team = static_cast<std::uint8_t>(TeamOf(fighter.Side)); });
  };
  std::vector<ComponentPointer> components{player, side, team()};
  // The human player is shared first, because the colours of all names depend on this component.
  if (fighter.IsPerson()) {
    components.push_back(Make<LocalPlayerComponent>());
    if (hasStarted) components.push_back(Make<LateJoinerMarker>());
  } else {
    components.push_back(Make<BotIdComponent>([&](auto& bot) { bot.Id = fighter.Number; }));
  }
  components.push_back(Make<NameComponent>([&](auto& name) { name.Name = fighter.Result.Name; }));
  components.push_back(
      Make<IconComponent>([&](auto& icon) { icon.Number = 1 + (fighter.Number - 1) % HudNameFormat::IconCount; }));
  Stage.Share(fighter.PlayerId(), components, "player");

  components = {std::make_shared<VehicleGroupComponent>(fighter.VehicleId()),
                player,
                side,
                team(),
                Make<TargetMarkerComponent>(),
                Make<CollidableVehicleComponent>()};
  for (auto& setting : VehicleKinds::Medium()) {
    auto speed = std::dynamic_pointer_cast<SpeedConfigComponent>(setting);
    if (speed) speed->MaxSpeed = vehicle.Speed;
    components.push_back(setting);
  }
  components.push_back(Make<MovementRevisionComponent>([](auto& revision) { revision.Revision = 1; }));
  components.push_back(Make<HealthRangeComponent>([&](auto& range) { range.Value = vehicle.Health; }));
  components.push_back(Make<HealthComponent>([&](auto& health) { health.Value = vehicle.Health; }));
  components.push_back(Make<GhostComponent>());
  components.push_back(Make<SweepWantedMarker>());
  if (IsInWinter() && !hasStarted) components.push_back(Make<MaterialEffectOn>());  // frost until the battle starts
  if (Rules.HasFlags()) {
    components.push_back(Make<PartOwnerLink>(  // only the id is sent
        [&](auto& link) { link.Owner = std::make_shared<ServerEntity>(SideId(fighter.Side)); }));
  }
  components.push_back(Make<SpawnMovementComponent>([&](auto& spawn) { spawn.State = fighter.Movement(); }));
  if (fighter.IsPerson()) {
    components.push_back(Make<DriveInputComponent>());
    components.push_back(Make<VehicleIconsComponent>([&](auto& icons) {
      icons.Vehicle = vehicle.Hull;
      icons.Weapon = vehicle.Gun;
    }));
  } else {
    std::ranges::move(Topic<PracticeBots>().PartsOf(fighter), std::back_inserter(components));
  }
  components.push_back(Make<VehiclePartsComponent>([&](auto& parts) {
    const std::string hull = PracticeStock::ModelOf(vehicle.Hull);
    parts.Body = hull + "Body";
    parts.Hull = hull + PracticeStock::ModelOf(vehicle.Paint) + "Hull";
    parts.TurretView = PracticeStock::ModelOf(vehicle.Gun) + "TurretView";
  }));
  Stage.Share(fighter.VehicleId(), components, "vehicle");
  Topic<PracticeGuns>().ShareWeapon(fighter);
}

}  // namespace game
