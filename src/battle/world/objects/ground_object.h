#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/movement/movement_packet.h"
#include "net/protocol/shared_marker.h"
#include "platform/animation/animator.h"
#include "platform/audio/audio_source.h"
#include "platform/core/behaviour.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/renderer.h"
#include "platform/physics/physics.h"

namespace game {

/// On a surface that its owner places in front of the vehicle.
struct DeployedObjectComponent : PlainComponent, SharedMarker {};
/// The place of an object on the ground. The client that controls the owner shares it with the others.
struct PlacementPoseComponent : PlainComponent, SharedMarker {
  MovementState Pose;  // without a velocity
  FIELDS(PlainComponent, Pose)
};

/// Shows up to five ripples on a surface at the same time. Each ripple spreads from the point of a hit.
class ImpactRipple : public Behaviour {
 public:
  static constexpr int SlotCount = 5;

  float RippleExtent = 1, RippleSteps = 30;  // final extent of a ripple, and the frames until then
  Ref<platform::Renderer> Renderer;
  FIELDS(Behaviour, RippleExtent, RippleSteps, Renderer)

  Ref<Material> RippleMaterial;
  int NextSlot = 0;
  std::array<Coroutine, SlotCount> Slots;

  void AddImpact(const Vector3& position);
  void ResetSlots();
  void StopAll() { StopAllCoroutines(); }

  // The shader properties of a slot.
  static PropertyId RippleProperty(int slot);
  static PropertyId CentreProperty(int slot);
  static PropertyId StrengthProperty(int slot);

 private:
  Routine Ripple(int slot, Vector3 position);
};

/// A surface on the battlefield that stops shots.
class GroundObject : public Behaviour {
 public:
  float MaterialValue = 0;
  Ref<Collider> ColliderA, ColliderB;
  Ref<Renderer> SurfaceRenderer;
  Ref<ImpactRipple> Ripple;
  Ref<Material> AlternateMaterial;  // shown to players of other sides
  Ref<AudioSource> SoundPrefab;
  std::vector<Ref<AudioClip>> HitClips;
  FIELDS(Behaviour, MaterialValue, ColliderA, ColliderB, SurfaceRenderer, Ripple, AlternateMaterial, SoundPrefab,
         HitClips)

  Ref<Camera> CachedCamera;
  Ref<platform::Animator> Animator;
  Ref<Material> OwnMaterial;  // shown to players of the own side

  void Awake() override;
  void Activate();
  void Deactivate();
  void PlayEffectAt(const Vector3& position, bool playSound);
  void PlaySoundAt(const Vector3& position);
  void SwapToAlternateMaterial();
  void SwapToOwnMaterial();
  void ApplyMaterialValue();
  void SetLayer(int layer);  // does not change the children
  void DestroySelf();
  Ref<Camera> MainCamera();

  static PropertyId ValueProperty();
  static constexpr std::string_view ShowTrigger = "Show", HideTrigger = "Hide";
};

/// On a surface without an owner: the side that decides its colour.
struct DeployedSideComponent : PlainComponent, SharedMarker {
  std::uint8_t Side = 0;
  FIELDS(PlainComponent, Side)
};

}  // namespace game
