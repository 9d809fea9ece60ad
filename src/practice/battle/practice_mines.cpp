/*
 * Keeps one table of armed explosives, keyed by entity id, for both the mines of players and the
 * barrels of the map. A splash report takes the entry out of the table before it deals damage, and
 * the entity itself vanishes a moment later. The end of a mine's lifetime and the removal of an
 * owner's mines go through Remove, which does nothing for a mine that has already exploded.
 * Barrels have no owner and are watched by a timer that looks into the same table.
 */
#include "practice/battle/practice_mines.h"

#include "app/maps/practice_map.h"
#include "battle/teams/team_relations.h"
#include "battle/weapons/firing/body_pose_shot.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/targeting/target_watch.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "model/groups.h"
#include "practice/battle/practice_objects.h"
#include "practice/battle/practice_places.h"

namespace game {

BATTLE_TOPIC(120, PracticeMines);

PracticeMines::PracticeMines(PracticeBattle& battle) : BattleTopic(battle) {
  Answer<SplashResultEvent>([this](auto& blast, auto& targets) {
    // The end iterator covers both an empty target list and an entity that is not in the table, so
    // splash reports of guns and modules stop at the next line.
    const auto found = targets.empty() ? mines.end() : mines.find(targets.front()->Id());
    if (found == mines.end()) return;
    // Copies the entry, because the erase makes `found` invalid. A second report about the same
    // object then finds nothing and deals no damage.
    const auto [id, mine] = *found;
    mines.erase(found);
    for (const HitSnapshot& hit : blast.SplashHits) {
      PracticeFighter* victim = Battle.FighterOf(hit.Entity);
      if (victim) mine.Owner ? Battle.Damage(*victim, *mine.Owner, mine.Damage) : Battle.Burn(*victim, mine.Damage);
    }
    constexpr double delay = 0.3;  // seconds until the other games have seen the contact, and show the explosion
    Later.After(delay, [this, id] { Battle.Topic<PracticeObjects>().Vanish(id); });
  });
}

void PracticeMines::OnReady() {
  for (const Vector3& place : {Vector3(37, 0, 5), Vector3(-37, 0, -5)}) PlaceBarrel(place);  // next to walls
}

void PracticeMines::AddBlast(std::vector<ComponentPointer>& components, float radius, float impulse) {
  components.push_back(Make<AreaRadius>([=](auto& area) { area.Radius = radius, area.TargetHeight = 1; }));
  components.push_back(Make<ImpactStrength>([=](auto& impact) { impact.Impulse = impulse; }));
  // The inner radius is half the outer one: a mine with a radius of 8 gets 4 and 8.
  components.push_back(
      Make<SplashSettings>([=](auto& splash) { splash.MaxRadius = radius, splash.MinRadius = radius / 2; }));
}

/// Lays a mine behind the owner's vehicle, or closer if there is a wall. The mine does not hurt its owner.
void PracticeMines::Lay(PracticeFighter& owner, float bonus) {
  constexpr float behind = 6, halfWidth = 0.5f;  // m
  constexpr float bestBonus = 0.2f, damage = 350;
  constexpr double lifetime = 60;  // seconds
  const Vector3 back = owner.Heading() * -Vector3::Forward;
  // Looks for room up to the far edge of the mine, at 6.5 m, and takes half its width off the
  // result. If a wall leaves 3 m, the middle of the mine lies at 2.5 m.
  const float room = PracticeWalls::RoomBefore(owner.Position(), back, behind + halfWidth) - halfWidth;
  std::vector<ComponentPointer> components{
      std::make_shared<VehicleGroupComponent>(owner.VehicleId()),
      std::make_shared<TeamGroupComponent>(Battle.SideId(owner.Side)),
      Make<PrefabKeyComponent>([](auto& look) { look.Key = PrefabKeys::Mine; }),
      Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 2; }),
      Make<ObjectPositionComponent>([&](auto& place) { place.Position = owner.Position() + back * room; }),
      Make<WatchTiming>(),
      Make<ActivationDelay>([](auto& fuse) { fuse.Delay = 0.5f; }),  // the owner can set it off with a key
      Make<BodyPoseShotSettings>([](auto& watch) { watch.Range = 15; }),
      Make<ContactLinkComponent>([&](auto& link) { link.Entity = owner.VehicleEntity().Share(); })};
  if (bonus >= bestBonus)
    components.push_back(Make<PrefabStyleComponent>([](auto& look) { look.Style.Name = PrefabKeys::StyleText; }));
  AddBlast(components, 8, 8);
  const EntityId mine = Battle.Topic<PracticeObjects>().Share(std::move(components), "mine").Id();
  // A bonus of 0.2 gives 350 * 1.2 = 420 damage. The entry points to the owner, so it must not
  // outlive the fighter; OnGone sees to that.
  mines[mine] = {&owner, damage * (1 + bonus)};
  Later.After(lifetime, [this, mine] { Remove(mine); });
}

void PracticeMines::RemoveThoseOf(const PracticeFighter& owner) {
  // Walks over a copy, since Remove erases from `mines` while the loop runs.
  for (const auto& [id, mine] : std::map(mines)) {
    if (mine.Owner == &owner) Remove(id);
  }
}

void PracticeMines::Remove(EntityId mine) {
  if (mines.erase(mine) > 0) Battle.Topic<PracticeObjects>().Vanish(mine);
}

/// Places a barrel. If a vehicle touches it, the barrel burns all vehicles nearby. A new barrel appears later.
void PracticeMines::PlaceBarrel(const Vector3& place) {
  constexpr float damage = 250, radius = 7, pause = 45;  // `radius` in metres, `pause` in seconds
  const ServerEntity& barrel = Battle.Topic<PracticeObjects>().Share(
      {Make<PrefabKeyComponent>([](auto& look) { look.Key = PrefabKeys::Beacon; }),
       Make<ObjectPositionComponent>([&](auto& stands) { stands.Position = place; }),
       Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 1; }),
       Make<FixedSurfaceComponent>([&](auto& fire) { fire.Surface = {place + Vector3::Up, Vector3::Up}; }),
       Make<AreaRadius>([](auto& fire) { fire.Radius = radius, fire.TargetHeight = 1; })},
      "barrel");
  mines[barrel.Id()] = {nullptr, damage};
  ReplaceBarrel(barrel.Id(), place, pause);
}

void PracticeMines::ReplaceBarrel(EntityId barrel, const Vector3& place, double pause) {
  constexpr float room = 6;  // m
  // Polls the table, at first every 45 seconds after the placing: a barrel that explodes after 50
  // seconds is replaced after 90 at the earliest. Once it is gone, an occupied place is tried
  // again every second. The lambda holds a copy of `place`, as the reference may be dead by then.
  Later.After(pause, [=, this] {
    if (mines.contains(barrel)) return ReplaceBarrel(barrel, place, pause);
    Battle.Topic<PracticePlaces>().IsFree(place, room) ? PlaceBarrel(place) : ReplaceBarrel(barrel, place, 1);
  });
}

}  // namespace game
