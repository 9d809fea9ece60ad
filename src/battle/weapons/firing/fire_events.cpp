/*
 * Turns one shot into three events for the weapon, scheduled so that the strength comes after the
 * search for hits.
 */
#include "battle/weapons/firing/fire_events.h"

#include "framework/entity.h"

namespace game {

REGISTER(BarrelDirectionEvent);
REGISTER(MuzzleIndexEvent);

void FireWeapon(IEntity& weapon, float strength) {
  FireEvent shot;
  weapon.ScheduleEvent(shot);
  FireFollowEvent hits;
  weapon.ScheduleEvent(hits);
  ShotStrengthEvent push;
  push.Scale = strength;
  weapon.ScheduleEvent(push);
}

}  // namespace game
