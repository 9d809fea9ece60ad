#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/vehicle/model_part_context.h"
#include "net/protocol/shared_marker.h"
#include "render/sweeps/material_sweep.h"

namespace game {

/// The vehicle that a part with a sweep belongs to.
struct PartOwner {
  std::shared_ptr<IEntity> Entity;
  Ref<Object> Extra;  // can be null
};

/// Next to a MaterialSweep: prepares the sweep for a vehicle and one of its parts. The part's `Extra` is a renderer.
class SweepBuilder : public Behaviour {
 public:
  virtual void Build(const PartOwner& owner, const ModelPartContext& part, const Ref<Texture>& texture,
                     const Ref<AudioSource>& sound);
};

/// On the prefab of a hull: one for each kind of sweep that it can show.
struct SweepKit : Behaviour {
  Ref<SweepBuilder> Builder;
  Ref<MaterialSweep> Sweep;
  Ref<platform::Texture> Texture;
  Ref<AudioSource> Sound;
  FIELDS(Behaviour, Builder, Sweep, Texture, Sound)
};
/// Runs when SweepWantedMarker is added, and at each respawn while the marker exists.
struct MarkedSweepKit : SweepKit, IComponent {
  FIELDS(SweepKit)
};
/// Runs for the duration in SweepLengthComponent.
struct TimedSweepKit : SweepKit, IComponent {
  FIELDS(SweepKit)
};
template <class Kit>
struct SweepBuilt : PlainComponent {};

/// On the prefab of a turret: sweeps of the vehicle also move over the turret.
struct SweptPartComponent : Behaviour, IComponent {
  FIELDS(Behaviour)
};

/// On the prefab of a hull: the shaders of its sweeps, for own, allied and enemy vehicles. Null keeps the materials'
/// shaders.
struct SweepShaders : Behaviour, IComponent {
  Ref<Shader> Own, Ally, Enemy;
  FIELDS(Behaviour, Own, Ally, Enemy)
};

struct SweepWantedMarker : PlainComponent, SharedMarker {};
/// On any entity of the vehicle's group: starts the timed sweep. Removing it ends the sweep early.
struct SweepLengthComponent : PlainComponent, SharedMarker {
  int Milliseconds = 0;
  FIELDS(PlainComponent, Milliseconds)
};

// To the vehicle:
struct SweepStartEvent : EcsEvent {};
struct SweepDurationEvent : EcsEvent {
  float Duration = 0;  // seconds
  FIELDS(EcsEvent, Duration)
};

// From a stopped sweep to the vehicle and its part:
template <class Kit>
struct SweepStoppedEvent : EcsEvent {};
template <class Kit>
struct SweepFinishedEvent : SweepStoppedEvent<Kit> {};  // the sweep has reached its end
template <class Kit>
struct SweepInterruptedEvent : SweepStoppedEvent<Kit> {};  // the vehicle was destroyed or has returned
template <class Kit>
struct SweepRemovedEvent : SweepStoppedEvent<Kit> {};

}  // namespace game
