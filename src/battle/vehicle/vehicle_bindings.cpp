/*
 * Builds the prefab that ties keys and mouse axes to the actions for driving, turret, weapon and
 * abilities. The lambda adds one BindingSet to the object and fills it. Keys listed together are
 * alternatives for the same action, so W and the up arrow both drive forward.
 */
#include "battle/input/action_names.h"
#include "battle/input/input_start.h"

namespace game {

Ref<GameObject> VehicleBindings() {
  using enum KeyCode;
  return GameObject::Prefab("VehicleBindings", [](GameObject& object) {
    BindingSet& bindings = *object.AddComponent<BindingSet>();
    bindings.Add("Drive", DriveActions::Forward, {W, UpArrow});
    bindings.Add("Drive", DriveActions::Backward, {S, DownArrow});
    bindings.Add("Drive", DriveActions::TurnLeft, {A, LeftArrow});
    bindings.Add("Drive", DriveActions::TurnRight, {D, RightArrow});
    bindings.Add("Turret", TurretActions::Left, {Z, Comma});  // two keys, because Z is far from X on a German keyboard
    bindings.Add("Turret", TurretActions::Right, {X, Period});
    bindings.Add("Turret", TurretActions::Centre, {C});
    bindings.Add("Turret", TurretActions::AlternateCentre, {V});
    // Also a key, because the right mouse button can be used for aiming.
    bindings.Add("Turret", TurretActions::Hold, {Mouse2, N});
    bindings.Add("Turret", TurretActions::GunUp, {R});
    bindings.Add("Turret", TurretActions::GunDown, {B});
    // The pointer actions have an empty key list: they read a mouse axis, in the MouseLook
    // context. PitchPointer and ElevationPointer share MouseY, so a change to that axis concerns
    // both.
    bindings.Add("Turret", TurretActions::Pointer, {}, {InputAxisId::MouseX}, InputContexts::MouseLook);
    bindings.Add("Turret", TurretActions::PitchPointer, {}, {InputAxisId::MouseY}, InputContexts::MouseLook);
    bindings.Add("Turret", TurretActions::ElevationPointer, {}, {InputAxisId::MouseY}, InputContexts::MouseLook);
    bindings.Add("Weapon", WeaponActions::Fire, {Space, Mouse0});
    bindings.Add("Ability", ModuleActions::Blast, {F});
    bindings.Add("Ability", ModuleActions::Mark, {G});
    bindings.Add("Weapon", WeaponActions::Sight, {LeftShift});
  });
}

}  // namespace game
