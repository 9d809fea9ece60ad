/*
 * Puts one gun behind each side's flag and lets it hurt enemies that come near. The visible gun is
 * only an entity, shared when the battle is ready. The damage comes from a timer that begins with
 * the battle and chooses a victim by the fighters' positions. Both use the same place and reach,
 * so what players see agrees with what hurts them.
 */
#include "app/maps/practice_map.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/body_pose_shot.h"
#include "battle/weapons/targeting/target_watch.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/ground_point.h"
#include "model/groups.h"
#include "practice/battle/practice_modules.h"
#include "practice/battle/practice_objects.h"

namespace game {
namespace {

/// Guards each flag with a gun that shoots at the nearest enemy.
class PracticeGuards : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  void OnReady() override {
    if (!Rules.HasFlags()) return;
    for (const int side : {1, 2}) {
      Battle.Topic<PracticeObjects>().Share(
          {std::make_shared<TeamGroupComponent>(Battle.SideId(side)),
           Make<VehiclePartsComponent>([](auto& parts) { parts.Body = "GuardGun"; }),
           Make<ObjectPositionComponent>([&](auto& stands) { stands.Position = PlaceOf(side); }), Make<WatchTiming>(),
           Make<BodyPoseShotSettings>([](auto& gun) { gun.Range = Reach, gun.FirstAimValue = 0.5f; }),
           Make<AutoTargetingSettings>([](auto& search) { search.Period = 0.5f; })},
          "guard");
    }
  }
  void OnStart() override {
    if (!Rules.HasFlags()) return;
    Later.Every(1, [this] {
      for (const int side : {1, 2}) Shoot(side);
    });
  }

 private:
  static constexpr float Reach = 25, Damage = 30;  // `Reach` in metres

  // This is about 12.2 m from the flag's home at (15, 0, 55), so a reach of 25 m covers the flag
  // and the ground around it.
  Vector3 PlaceOf(int side) const { return Vector3(25, 0, 62) * Battle.SignOfBase(side); }  // behind the flag

  void Shoot(int side) {
    PracticeFighter* target = nullptr;
    const Vector3 from = PlaceOf(side);
    const auto distance = [&](const PracticeFighter& fighter) { return Vector3::Distance(from, fighter.Position()); };
    for (PracticeFighter& fighter : Battle.Fighters()) {
      if (fighter.Side == side || !fighter.IsAlive() || distance(fighter) > Reach) continue;
      if (PracticeWalls::StandBetween(from, fighter.Position())) continue;
      if (Battle.Topic<PracticeModules>().IsShielded(from, fighter.Position())) continue;
      // Only a strictly nearer enemy replaces the target, so the earlier fighter wins a tie.
      if (!target || distance(fighter) < distance(*target)) target = &fighter;
    }
    if (target) Battle.Burn(*target, Damage);
  }
};
BATTLE_TOPIC(75, PracticeGuards);

}  // namespace
}  // namespace game
