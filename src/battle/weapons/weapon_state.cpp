/*
 * Registers the components and events of weapons with the framework: state, firing events, trigger
 * holds and settings. Apart from that it only defines how a TimestampedComponent gets its creation
 * time.
 */
#include "battle/weapons/weapon_state.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/projectiles/projectile_events.h"
#include "battle/weapons/targeting/target_exclusions.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/needs/clock.h"

namespace game {

REGISTER(WeaponKindComponent);
REGISTER(WeaponReadiness);
REGISTER(WeaponGaugeValue);
REGISTER(WeaponGaugeLimit);
REGISTER(PublishedAimPoint);

REGISTER(BarrelDirectionEvent);
REGISTER(MuzzleIndexEvent);
REGISTER(ProjectileHitListEvent);

REGISTER(HoldLevels);
REGISTER(ShotHold);
REGISTER(ReleasePoint);
REGISTER(TimedHold);
REGISTER(FireBlocked);
REGISTER(FireNoticesEnabled);

REGISTER(BarrelShotSettings);
REGISTER(AimSettings);
REGISTER(ConeAimSettings);
REGISTER(DirectedShotSettings);
REGISTER(RayFanSettings);
REGISTER(TwoSidedFanSettings);
REGISTER(ConeFanSettings);
REGISTER(PierceFalloff);
REGISTER(TargetSelectionSettings);
REGISTER(AutoTargetingSettings);
REGISTER(TargetExclusions);
REGISTER(ImpactStrength);
REGISTER(ImpactRange);
REGISTER(FalloffSettings);
// RangeFalloff inherits its fields from FalloffSettings and adds none, but it is a type of its
// own, so it has its own registration.
REGISTER(RangeFalloff);
REGISTER(PierceAttenuation);
REGISTER(AreaRadius);
REGISTER(SplashSettings);
REGISTER(RecoilStrength);
REGISTER(ProjectileSettings);
REGISTER(ProjectileWeaponValue);
REGISTER(ShotCooldownSettings);
REGISTER(ReadinessSettings);
REGISTER(ShotDelay);
REGISTER(ElevationDrive);

// Whole milliseconds since the level was loaded, with the fraction cut off: 12.3456 s gives 12345.
// Stamps from before and after a level load can't be compared.
TimestampedComponent::TimestampedComponent() : CreatedMs(TruncToInt32(FrameClock::TimeSinceLevelLoad() * 1000)) {}

}  // namespace game
