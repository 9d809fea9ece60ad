/*
 * Computes points on a weapon's barrel in world space and switches between its muzzles. BarrelPose
 * converts with the transform of the barrel it is given, IndexedTransformList with the parent of
 * the current muzzle. Both depend on CurrentIndex, which MuzzleCycleSystem changes and keeps
 * within the list of points.
 */
#include "battle/weapons/barrels/barrel_pose.h"

#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

namespace {

// Scales only Z, the length along the barrel: a muzzle at (0.5, 0, 4) with fraction 0.5 gives
// (0.5, 0, 2).
Vector3 OnBarrel(const Vector3& muzzle, float fraction) { return {muzzle.X, muzzle.Y, muzzle.Z * fraction}; }

template <class PointOf>
Vector3 MeanOf(const MuzzlePoints& muzzles, PointOf pointOf) {
  // Without this check, an empty list would lead to a division by 0 below.
  if (muzzles.Points.empty()) ThrowNullReference("muzzle points");
  Vector3 sum;
  for (const Ref<Transform>& muzzle : muzzles.Points) sum += pointOf(*muzzle);
  return sum / static_cast<float>(muzzles.Points.size());
}

}  // namespace

BarrelPose::BarrelPose(const game::MuzzlePoints& muzzles, const SceneObjectComponent& barrel)
    : MuzzlePoints(muzzles), BarrelTransform(barrel.GameObject->GetTransform()) {}

Vector3 BarrelPose::PointAlongBarrel(float fraction) const {
  return BarrelTransform->TransformPoint(OnBarrel(MuzzlePoints.Current()->LocalPosition(), fraction));
}
Vector3 BarrelPose::MuzzleCentre() const {
  return BarrelTransform->TransformPoint(MeanOf(MuzzlePoints, [](const Transform& t) { return t.LocalPosition(); }));
}

Vector3 IndexedTransformList::PointAlongBarrel(float fraction) const {
  const Transform& muzzle = *MuzzlePoints.Current();
  return muzzle.Parent()->TransformPoint(OnBarrel(muzzle.LocalPosition(), fraction));
}
Vector3 IndexedTransformList::Centre() const {
  return MeanOf(MuzzlePoints, [](const Transform& t) { return t.Position(); });
}

namespace {

/// Lets the barrels of a weapon fire in turn.
class MuzzleCycleSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<MuzzlePoints> Muzzles;
  };
  MuzzleCycleSystem() {
    On<&MuzzleCycleSystem::Advance>();
    On<&MuzzleCycleSystem::SetIndex>();
  }

  void Advance(MuzzleAdvanceEvent&, WeaponNode& weapon) {
    int& index = weapon.Muzzles->CurrentIndex;
    index = Folded(WrapAdd(index, 1), weapon);
    MuzzleIndexEvent next;
    next.Index = index;
    // SetIndex also handles this event on the same weapon. The index is already folded, so folding
    // it again changes nothing.
    ScheduleEventOnNode(next, weapon);
  }
  void SetIndex(MuzzleIndexEvent& event, WeaponNode& weapon) {
    weapon.Muzzles->CurrentIndex = Folded(event.Index, weapon);
  }

 private:
  // Brings any index into 0 to count - 1. With 3 muzzles, 3 becomes 0 and -1 becomes 2.
  static int Folded(int index, const WeaponNode& weapon) {
    const int count = static_cast<int>(weapon.Muzzles->Points.size());
    const int rest = index - Divide(index, count) * count;
    return rest < 0 ? rest + count : rest;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, MuzzleCycleSystem);

}  // namespace game
