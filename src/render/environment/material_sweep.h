/*
 * Holds the timings, targets and sound of a sweep and prepares them for use. Init stores both
 * targets, switches looping off and hangs the sound below the given parent.
 */
#pragma once

#include "framework/entity.h"
#include "platform/audio/audio_source.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// What a sweep changes.
struct SweepTarget {
  std::shared_ptr<IEntity> Entity;
  Ref<platform::Renderer> Renderer;
  // Stays null for a target that is given only an entity and a renderer, as SweepBuilder does for
  // the vehicle.
  Ref<Transform> Pivot = {};
};

/// Takes an effect across the materials of two parts of a model.
class MaterialSweep : public Behaviour {
 public:
  float DefaultDuration = 0, DurationOverride = 0, LoopDelay = 0, CycleTime = 1;  // seconds
  Ref<AudioSource> Sound;
  FIELDS(Behaviour, DefaultDuration, DurationOverride, LoopDelay, CycleTime, Sound)

  static inline const PropertyId AngleId = "_SweepAngle";

  SweepTarget TargetA, TargetB;
  bool Looping = false;

  virtual void Init(const SweepTarget& a, const SweepTarget& b, const Ref<Transform>& soundParent) {
    Looping = false;
    TargetA = a;
    TargetB = b;
    AttachSound(soundParent);
  }
  void AttachSound(const Ref<Transform>& parent) {
    if (!Sound) return;
    Ref<Transform> place = Sound->GetTransform();
    // The parent comes first, because the values set next are relative to it: the sound ends up
    // exactly at the parent's origin.
    place->SetParent(parent);
    place->SetLocalPosition(Vector3::Zero);
    place->SetLocalRotation(Quaternion::Identity);
    place->SetLocalScale(Vector3::One);
  }
  static void ClearAngle(const Ref<Material>& material) { material->SetFloat(AngleId, 0); }
};

}  // namespace game
