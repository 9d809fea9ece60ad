/*
 * Registers the weapon settings and keeps their numbers within limits. The Mend methods hand their
 * fields to MendNumber with a lower bound, an upper bound and a last number that lies within both.
 * Ranges and angles go through two shared helpers, so that their limits stay the same in all
 * settings that use them.
 */
#include "battle/weapons/weapon_settings.h"

#include "services/math/mend_number.h"

namespace game {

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
REGISTER(ImpactStrength);
REGISTER(ImpactRange);
REGISTER(FalloffSettings);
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

namespace {

// The limit holds for one side, so the two counts of a two-sided fan can add up to 128.
constexpr int MostRays = 64;  // on each side of a fan

void MendRange(float& range) { MendNumber("the range of a weapon", range, 0, 10000, 0); }
void MendAngle(std::string_view name, float& angle) { MendNumber(name, angle, 0, 180, 0); }

}  // namespace

void BarrelShotSettings::Mend() {
  MendRange(Range);
  MendNumber("a weapon's BarrelFraction", BarrelFraction, 0, 1, 0);
}
void AimSettings::Mend() {
  MendRange(Range);
  MendAngle("a weapon's MaxUp", MaxUp);
  MendAngle("a weapon's MaxDown", MaxDown);
}
void ConeAimSettings::Mend() {
  MendRange(Range);
  MendAngle("a weapon's MaxUp", MaxUp);
  MendAngle("a weapon's MaxDown", MaxDown);
  MendAngle("a weapon's HalfWidth", HalfWidth);
}
void DirectedShotSettings::Mend() { MendRange(Range); }

void RayFanSettings::Mend() {
  MendAngle("the Angle of a ray fan", Angle);
  MendNumber("the Count of a ray fan", Count, 0, MostRays, 0);
  // Count and Rows are limited separately, so their product can still reach 64 * 16 = 1024.
  MendNumber("the Rows of a ray fan", Rows, 0, 16, 1);
}
void TwoSidedFanSettings::Mend() {
  MendAngle("a weapon's FirstAngle", FirstAngle);
  MendAngle("a weapon's SecondAngle", SecondAngle);
  MendNumber("a weapon's FirstCount", FirstCount, 0, MostRays, 0);
  MendNumber("a weapon's SecondCount", SecondCount, 0, MostRays, 0);
}
// The lower bound is above zero, so that a cone keeps some density: 0.01 means one ray per 100
// degrees, 10 means one per tenth of a degree.
void ConeFanSettings::Mend() { MendNumber("a weapon's RaysPerDegree", RaysPerDegree, 0.01f, 10, 1); }
void RingSettings::Mend() {
  MendNumber("the Radius of a ray ring", Radius, 0, 100, 0);
  MendNumber("the Count of a ray ring", Count, 0, MostRays, 0);
}

void ProjectileSettings::Mend() {
  MendNumber("a weapon's StandOff", StandOff, 0, 100, 0);
  // Unlike StandOff, Speed has a lower bound above zero, so that a projectile cannot stand still.
  MendNumber("a weapon's Speed", Speed, 1, 10000, 100);
}
void ElevationDrive::Mend() {
  MendNumber("a weapon's MaxSpeed", MaxSpeed, 0, 720, 30);
  MendNumber("a weapon's Acceleration", Acceleration, 0, 10000, 60);
}

}  // namespace game
