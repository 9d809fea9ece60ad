/*
 * Finds the vertical angles at which targets stand in front of a gun, and spends rays only there.
 * On a `ConeSectorRequest`, each permitted target becomes a sphere, and the sphere becomes a
 * sector clipped to the limits of the gun. On a `ConeFanEvent`, sectors are cut back where nearer
 * ones hide them, and an odd number of rays goes through each that remains. The two handlers share
 * no state: sectors travel inside the events.
 */
#include "battle/weapons/targeting/cone_targeting.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/targeting/target_exclusions.h"
#include "battle/weapons/weapon_settings.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

ConeTargeting::Frame::Frame(const BarrelPose& barrel)
    : Origin(barrel.AxisPoint()), Forward(barrel.Forward()), Left(barrel.Left()), Up(barrel.Up()) {}

void ConeTargeting::SectorOf(const Frame& gun, const Sphere& target, const ConeSettings& settings,
                             std::vector<ConeSector>& sectors, float elevationMargin, float sideMargin) {
  const Vector3 way = target.Centre - gun.Origin;
  const float distance = way.Magnitude();
  // Inside the sphere the quotient below would exceed 1, for which `asin` has no result.
  if (distance > settings.Range || distance < target.Radius) return;
  // Half of the angle that the sphere covers: radius 3 at distance 6 gives asin(0.5) = 30 degrees.
  const float half = std::asin(target.Radius / distance) * Mathf::Rad2Deg;
  const float ahead = Vector3::Dot(way, gun.Forward);
  const float side = std::atan2(Vector3::Dot(way, gun.Left), ahead) * Mathf::Rad2Deg;
  // Adding `half` keeps targets whose centre is outside the cone but whose edge reaches into it.
  if (std::fabs(side) > half + sideMargin + settings.HalfWidth) return;
  const float elevation = std::atan2(Vector3::Dot(way, gun.Up), ahead) * Mathf::Rad2Deg;
  // `MaxDown` is a positive amount, hence the sign. With no margin, elevation 5, half 30,
  // `MaxDown` 10 and `MaxUp` 20, the range -25 to 35 becomes -10 to 20. A target wholly beyond a
  // limit ends with `high` below `low` and is dropped.
  const float low = std::max(elevation - half - elevationMargin, -settings.MaxDown);
  const float high = std::min(elevation + half + elevationMargin, settings.MaxUp);
  if (high > low) sectors.push_back({low, high, distance});
}

/// Removes the part of the farther sector that the nearer sector hides.
static void Trim(ConeSector& farther, const ConeSector& nearer, float gap) {
  const float low = nearer.Min - gap, high = nearer.Max + gap;
  const auto isHidden = [&](float angle) { return angle >= low && angle <= high; };
  const bool hidesMin = isHidden(farther.Min), hidesMax = isHidden(farther.Max);
  if (hidesMin && hidesMax) {
    // Zero width marks the sector as empty, which makes `MergeSectors` erase it.
    farther.Min = farther.Max = 0;
  } else if (hidesMin) {
    farther.Min = high;
  } else if (hidesMax) {
    farther.Max = low;
  }
}

void ConeTargeting::MergeSectors(std::vector<ConeSector>& sectors, float gap) {
  for (std::size_t q = 0; q + 1 < sectors.size();) {
    bool isGone = false;
    for (std::size_t r = q + 1; r < sectors.size() && !isGone;) {
      ConeSector &one = sectors[q], &other = sectors[r];
      // At equal distances the later sector is trimmed.
      one.Distance > other.Distance ? Trim(one, other, gap) : Trim(other, one, gap);
      if (other.IsEmpty()) {
        sectors.erase(sectors.begin() + r);
        // `r` stays, since erasing has moved the next sector into its place; the same holds for
        // `q` below.
        continue;
      }
      isGone = one.IsEmpty();
      ++r;
    }
    isGone ? void(sectors.erase(sectors.begin() + q)) : void(++q);
  }
}

// Needs an odd `count` to stay inside the sector. For -2 to 4 degrees and 5 rays, the centre is 1
// and the step 1.5, so the angles are 1, 2.5, -0.5, 4 and -2.
void ConeTargeting::FanThroughSectors(TargetingData& data, const Vector3& axis, const ConeSector& sector, int count) {
  const float centre = (sector.Min + sector.Max) / 2;
  const float step = count > 1 ? sector.Width() / static_cast<float>(count - 1) : 0;
  for (int i = 0; i < count; ++i) {
    const float steps = static_cast<float>((i + 1) / 2);
    const float angle = i % 2 == 1 ? centre + steps * step : centre - steps * step;
    CombatMath::CastRay(data.Origin, Quaternion::AngleAxis(angle, axis) * data.Direction, std::fabs(angle), data);
  }
}

namespace {

class ConeTargetingSystem : public CombatMath {
 public:
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct FanNode : Node {
    Has<ConeFanSettings> Fan;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct TargetNode : Node {
    Has<TargetMarkerComponent> IsTarget;
    Has<BodyCollidersComponent> Colliders;
  };
  struct ExclusionNode : Node {
    Has<TargetExclusions> Excluded;
  };
  struct SideNode : Node {
    Has<TeamGroupComponent> Side;
  };
  ConeTargetingSystem() {
    On<&ConeTargetingSystem::CollectSectors>();
    On<&ConeTargetingSystem::FanThroughAll>();
  }

  void CollectSectors(ConeSectorRequest& request, WeaponNode& weapon, Self<Optional<ExclusionNode>> exclusions,
                      Self<Optional<SideNode>> side, All<NodeList<TargetNode>> targets) {
    const ConeTargeting::Frame gun(BarrelPose(*weapon.Muzzles, *weapon.Barrel));
    for (TargetNode& target : targets) {
      if (exclusions && exclusions->Excluded->Contains(*target.Entity)) continue;
      if (side) {
        auto* other = target.Entity->TryGetComponentOf<TeamGroupComponent>();
        // A weapon with a side skips targets that have none; a weapon without a side accepts them
        // all.
        if (!other || other->Key == side->Side->Key) continue;
      }
      const Ref<BoxCollider>& box = target.Colliders->BoundsCollider;
      if (!box) continue;
      // Half the diagonal reaches every corner however the box is turned: 3 x 4 x 12 gives a
      // radius of 6.5.
      const Vector3 size = box->Size;
      ConeTargeting::SectorOf(gun, {box->Bounds().Center, size.Magnitude() / 2}, request.Settings, request.Sectors,
                              request.ElevationMargin, request.SideMargin);
    }
  }

  void FanThroughAll(ConeFanEvent& event, FanNode& weapon) {
    TargetingData& data = *event.Data;
    // Cast before the check for sectors, so the pass has a central ray even without targets.
    CastRay(data.Origin, data.Direction, 0, data);
    if (event.Sectors.empty()) return;
    weapon.Fan->Mend();
    const float density = weapon.Fan->RaysPerDegree;
    // A positive turn around the left axis raises the ray.
    const Vector3 axis = BarrelPose(*weapon.Muzzles, *weapon.Barrel).Left();
    ConeTargeting::MergeSectors(event.Sectors, 1 / density);
    for (const ConeSector& sector : event.Sectors) {
      const int rays = TruncToInt32(std::floor(sector.Width() * density));
      // Rounds up to an odd number, so 8 becomes 9 and 9 stays. A sector too narrow for one ray
      // still gets its middle ray.
      ConeTargeting::FanThroughSectors(data, axis, sector, rays / 2 * 2 + 1);
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ConeTargetingSystem);

}  // namespace game
