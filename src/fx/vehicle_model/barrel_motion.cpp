/*
 * Animates gun barrels in two stages. The Add methods build an animator controller for one kind of
 * gun, whose states write Recoil and Turn into the turret's BarrelMotion. In each late frame
 * BarrelMotionSystem combines these two values with the gun's elevation and moves the barrel bone
 * of the visible mesh.
 */
#include "fx/vehicle_model/barrel_motion.h"

#include "battle/weapons/barrels/gun_elevation.h"
#include "framework/system.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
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
  // A turn takes 0.8 seconds at speed 1 and 1.6 seconds at speed 0.5. The loop from 360 back to 0
  // shows no jump, because both are the same angle.
  clips.State("Spin", turn).Loop().SpeedBy(speed).Write(&BarrelMotion::Turn, 0, 360);
  clips.Declare(AnimatorParamNames[3], AnimatorParameterType::Trigger);
  clips.Declare(AnimatorParamNames[4], AnimatorParameterType::Float);
  turret.GetComponent<Animator>()->Controller = clips;
}

// Names the trigger and the speed in the driver first, because the states below read them from it.
// DrawBack ends at a Recoil of 0.5 metres and Shot starts there, so the barrel does not jump
// between them.
void BarrelMotion::AddDrawBack(GameObject& turret, TwoClipFitDriver& driver) {
  constexpr float way = 0.5f;  // metres
  driver.BeginTrigger = "DrawBack";
  driver.SpeedParameter = "DrawSpeed";
  Controller clips;
  clips.State("Ready").Write(&BarrelMotion::Recoil, 0, 0);
  clips.State("DrawBack", driver.FirstClip->Length)
      .On(driver.BeginTrigger)
      .SpeedBy(driver.SpeedParameter)
      .Write(&BarrelMotion::Recoil, 0, way)
      .At(0.02f, &FitEventRelay::Began)
      .Then("Shot");
  // The trigger of the shot starts this clip, or the end of the clip before it.
  clips.State("Shot", driver.SecondClip->Length)
      .On(AnimatorParamNames[3])
      .Write(&BarrelMotion::Recoil, way, 0)
      .At(driver.SecondClip->Length / 2, &FitEventRelay::Turned)
      .AtEnd(&FitEventRelay::Ended)
      .Then("Ready");
  clips.Declare(AnimatorParamNames[4], AnimatorParameterType::Float);
  turret.GetComponent<Animator>()->Controller = clips;
}

void BarrelMotion::AddMagazine(GameObject& turret, const TwoPhaseClipDriver& driver) {
  constexpr float recoil = 0.3f, loading = 0.5f;  // metres
  const float first = driver.FirstClip->Length, second = driver.SecondClip->Length;
  using Driver = TwoPhaseClipDriver;
  Controller clips;
  // Sets exact zeros, because Loading ends at a Turn of 360 and Move drops the bones only at 0.
  // TriggerC leads here as well, so loading that is cut short does not leave the barrel halfway.
  clips.State("Ready").On(driver.TriggerC).Write(&BarrelMotion::Recoil, 0, 0).Write(&BarrelMotion::Turn, 0, 0);
  // Has the same trigger as Shot, and BoolB decides between them: if set, Loading follows the
  // shot, otherwise Ready.
  clips.State("LastShot", first)
      .On(driver.TriggerA)
      .When(driver.BoolB)
      .SpeedBy(driver.FirstSpeedName)
      .Write(&BarrelMotion::Recoil, recoil, 0)
      .At(0.02f, &Driver::TellShot)
      .Then("Loading");
  clips.State("Shot", first)
      .On(driver.TriggerA)
      .Unless(driver.BoolB)
      .SpeedBy(driver.FirstSpeedName)
      .Write(&BarrelMotion::Recoil, recoil, 0)
      .At(0.02f, &Driver::TellShot)
      .Then("Ready");
  // Most moments are shares of the clip and move with its length. In a clip of 2 seconds, ejected
  // is told at 0.4, loaded at 1, closed at 1.6 and locked at 1.8.
  clips.State("Loading", second)
      .SpeedBy(driver.SecondSpeedName)
      .Write([](GameObject& object, float t) {
        BarrelMotion& barrel = *object.GetComponent<BarrelMotion>();
        // Halfway, at t = 0.5, the barrel is furthest back, 0.5 * sin(pi / 2) = 0.5 metres, and
        // has turned by 180 degrees. At t = 1 it is in front again.
        barrel.Recoil = loading * std::sin(t * Mathf::Pi);
        barrel.Turn = 360 * t;
      })
      .At(0.02f, &Driver::TellOpened)
      .At(second * 0.2f, &Driver::TellEjected)
      .At(second * 0.5f, &Driver::TellLoaded)
      .At(second * 0.8f, &Driver::TellClosed)
      .At(second * 0.9f, &Driver::TellLocked)
      .AtEnd(&Driver::TellEnded)
      .Then("Ready");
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
    // If the bone is not found, the list holds one null. It is then no longer empty, so the search
    // is not repeated in every frame of the movement.
    if (look->Bones.empty()) look->Bones = {look->GetTransform()->Find(BarrelMotion::BoneName)};
    if (!look->Bones[0]) return;
    Transform& barrel = *look->Bones[0];
    const Vector3 place = barrel.LocalPosition();
    // Recoil replaces Z instead of adding to it, so frames do not pile up. X and Y stay as the
    // model has them.
    barrel.SetLocalPosition({place.X, place.Y, -gun.Barrel->Recoil});
    barrel.SetLocalRotation(Quaternion::Euler(-tilt, 0, gun.Barrel->Turn));
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, BarrelMotionSystem);

}  // namespace game
