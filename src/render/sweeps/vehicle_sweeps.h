#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "model/vehicle/model_part_context.h"
#include "net/protocol/shared_marker.h"
#include "render/sweeps/material_sweep.h"

namespace game {

/// The vehicle that a swept part belongs to.
struct PartOwner {
  std::shared_ptr<IEntity> Entity;
  Ref<Object> Extra;  // may be none
};

/// Beside a sweep: makes it ready for a vehicle and one of its parts, whose extras are their renderers.
class SweepBuilder : public Behaviour {
 public:
  virtual void Build(const PartOwner& owner, const ModelPartContext& part, const Ref<Texture>& texture,
                     const Ref<AudioSource>& sound);
};

/// On the prefab of a hull, one for each kind of sweep that it can show.
struct SweepKit : Behaviour {
  Ref<SweepBuilder> Builder;
  Ref<MaterialSweep> Sweep;
  Ref<platform::Texture> Texture;
  Ref<AudioSource> Sound;
  FIELDS(Behaviour, Builder, Sweep, Texture, Sound)
};
/// Runs when SweepWantedMarker comes, and at each respawn while it is there.
struct MarkedSweepKit : SweepKit, IComponent {
  FIELDS(SweepKit)
};
/// Runs for the time that a SweepLengthComponent names.
struct TimedSweepKit : SweepKit, IComponent {
  FIELDS(SweepKit)
};
/// Its builder starts it; it ends when SweepWantedMarker goes.
struct SelfStartedSweepKit : SweepKit, IComponent {
  FIELDS(SweepKit)
};
template <class Kit>
struct SweepBuilt : PlainComponent {};

/// On the prefab of a turret: sweeps take it in.
struct SweptPartComponent : Behaviour, IComponent {
  FIELDS(Behaviour)
};

/// On the prefab of a hull: the shaders of its sweeps, by whose vehicle it is. Without one the materials keep theirs.
struct SweepShaders : Behaviour, IComponent {
  Ref<Shader> Own, Ally, Enemy;
  FIELDS(Behaviour, Own, Ally, Enemy)
};

struct SweepWantedMarker : PlainComponent, SharedMarker {};
/// On any entity of the vehicle's group: starts its timed sweep, and ends it early by going.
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
struct SweepEndEvent : EcsEvent {};  // of one that started itself

// From a sweep that has stopped, to the vehicle and its part:
template <class Kit>
struct SweepStoppedEvent : EcsEvent {};
template <class Kit>
struct SweepFinishedEvent : SweepStoppedEvent<Kit> {};  // as it was meant to
template <class Kit>
struct SweepInterruptedEvent : SweepStoppedEvent<Kit> {};  // the vehicle died or came back
template <class Kit>
struct SweepRemovedEvent : SweepStoppedEvent<Kit> {};

}  // namespace game
