#include "fx/vehicle_model/barrel_motion.h"

#include "battle/weapons/barrels/gun_elevation.h"
#include "framework/system.h"
#include "model/vehicle/animator_param_names.h"
#include "model/vehicle/model_parts.h"
#include "platform/animation/animator.h"
#include "platform/graphics/skinned_mesh_renderer.h"

namespace game {

REGISTER(BarrelMotion);

void BarrelMotion::AddSpin(GameObject& turret, const std::string& speed) {
  constexpr float turn = 0.8f;  // seconds
  Controller clips;
  clips.State("Still");
  clips.State("Stopped").On("StopSpin");  // keeps the current angle
  clips.State("Spin", turn).Loop().SpeedBy(speed).Write(&BarrelMotion::Turn, 0, 360);
  clips.Declare(AnimatorParamNames[3], AnimatorParameterType::Trigger);
  clips.Declare(AnimatorParamNames[4], AnimatorParameterType::Float);
  turret.GetComponent<Animator>()->Controller = clips;
}

namespace {

/// Moves the visible barrels.
class BarrelMotionSystem : public EntityLookup {
 public:
  struct GunNode : Node {
    Has<BarrelMotion> Barrel;
    Has<PartRendererComponent> Look;
  };
  BarrelMotionSystem() { On<&BarrelMotionSystem::Move>(); }

  void Move(LateFrameEvent&, GunNode& gun) {
    auto* look = gun.Look->Renderer ? dynamic_cast<SkinnedMeshRenderer*>(gun.Look->Renderer.Pointer()) : nullptr;
    if (!look) return;
    const float tilt = GunElevationState::TiltOf(*gun.Entity);
    if (gun.Barrel->Recoil == 0 && gun.Barrel->Turn == 0 && tilt == 0)
      return look->Bones.clear();  // no bones while nothing moves, because deformed meshes are slow
    if (look->Bones.empty()) look->Bones = {look->GetTransform()->Find(BarrelMotion::BoneName)};
    if (!look->Bones[0]) return;
    Transform& barrel = *look->Bones[0];
    const Vector3 place = barrel.LocalPosition();
    barrel.SetLocalPosition({place.X, place.Y, -gun.Barrel->Recoil});
    barrel.SetLocalRotation(Quaternion::Euler(-tilt, 0, gun.Barrel->Turn));
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BarrelMotionSystem);

}  // namespace game
