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

/// A surface that its owner puts down ahead of his vehicle.
struct DeployedObjectComponent : PlainComponent, SharedMarker {};
/// Where something is put on the ground. The machine that drives the owner tells the others.
struct PlacementPoseComponent : PlainComponent, SharedMarker {
  MovementState Pose;  // does not move
  FIELDS(PlainComponent, Pose)
};

/// Shows up to five ripples at a time in a surface: each runs outward from where it was hit.
class ImpactRipple : public Behaviour {
 public:
  static constexpr int SlotCount = 5;

  float RippleExtent = 1, RippleSteps = 30;  // how far a ripple runs, and in how many frames
  Ref<platform::Renderer> Renderer;
  FIELDS(Behaviour, RippleExtent, RippleSteps, Renderer)

  Ref<Material> RippleMaterial;
  int NextSlot = 0;
  std::array<Coroutine, SlotCount> Slots;

  void AddImpact(const Vector3& position);
  void ResetSlots();
  void StopAll() { StopAllCoroutines(); }

  // Of the slots, by their numbers.
  static PropertyId RippleProperty(int slot);
  static PropertyId CentreProperty(int slot);
  static PropertyId StrengthProperty(int slot);

 private:
  Routine Ripple(int slot, Vector3 position);
};

/// A surface that was put on the battlefield and stops shots.
class GroundObject : public Behaviour {
 public:
  float MaterialValue = 0;
  Ref<Collider> ColliderA, ColliderB;
  Ref<Renderer> SurfaceRenderer;
  Ref<ImpactRipple> Ripple;
  Ref<Material> AlternateMaterial;  // as others see it
  Ref<AudioSource> SoundPrefab;
  std::vector<Ref<AudioClip>> HitClips;
  FIELDS(Behaviour, MaterialValue, ColliderA, ColliderB, SurfaceRenderer, Ripple, AlternateMaterial, SoundPrefab,
         HitClips)

  Ref<Camera> CachedCamera;
  Ref<platform::Animator> Animator;

  void Awake() override;
  void Activate();
  void Deactivate();
  void PlayEffectAt(const Vector3& position, bool playSound);
  void PlaySoundAt(const Vector3& position);
  void SwapToAlternateMaterial();
  void ApplyMaterialValue();
  void SetLayer(int layer);  // without its children
  void DestroySelf();
  Ref<Camera> MainCamera();

  static PropertyId ValueProperty();
  static constexpr std::string_view ShowTrigger = "Show", HideTrigger = "Hide";
};

/// On a surface that belongs to no player: how it looks.
struct DeployedSideComponent : PlainComponent, SharedMarker {
  std::uint8_t Side = 0;
  FIELDS(PlainComponent, Side)
};

/// To a body that lies on the ground.
struct GroundContactEvent : EcsEvent {};
/// On bodies that want to know.
struct GroundContactWatch : PlainComponent, SharedMarker {};

}  // namespace game
