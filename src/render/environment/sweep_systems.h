#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "render/environment/material_sweep.h"
#include "services/util/model_part_context.h"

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

/// On a vehicle, one for each kind of sweep that it can show.
struct SweepKit : PlainComponent {
  Ref<SweepBuilder> Builder;
  Ref<MaterialSweep> Sweep;
  Ref<Object> Extra;
  Ref<platform::Texture> Texture;
  Ref<AudioSource> Sound;
  FIELDS(PlainComponent, Builder, Sweep, Extra, Texture, Sound)
};
struct MarkedSweepKit : SweepKit {};       // runs when SweepWantedMarker comes, and at each respawn while it is there
struct TimedSweepKit : SweepKit {};        // runs for the time that a SweepLengthComponent names
struct SelfStartedSweepKit : SweepKit {};  // its builder starts it; it ends when SweepWantedMarker goes
template <class Kit>
struct SweepBuilt : PlainComponent {};

/// On the part of the vehicle, beside its object.
struct SweptPartComponent : PlainComponent {
  Ref<Object> Extra;
  FIELDS(PlainComponent, Extra)
};

/// On the vehicle: the shader of its sweeps, by whose it is. Without a shader the materials keep theirs.
struct SweepShaderComponent : PlainComponent {
  Ref<platform::Shader> Shader;
  FIELDS(PlainComponent, Shader)
};
struct OwnSweepShader : SweepShaderComponent {};
struct AllySweepShader : SweepShaderComponent {};
struct EnemySweepShader : SweepShaderComponent {};

struct SweepWantedMarker : PlainComponent {};
/// On any entity of the vehicle's group: starts its timed sweep, and ends it early by going.
struct SweepLengthComponent : PlainComponent {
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
