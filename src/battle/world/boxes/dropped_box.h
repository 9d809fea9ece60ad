#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// A box that is dropped into the battle: it sinks under a canopy, swinging and spinning, lands, and tilts onto the
// slope. Where it is follows from the time alone, so that it is the same on every machine. The server shares its
// settings, place and times, and the names of what it is made of.

struct BoxDropSettings : PlainComponent, SharedMarker {
  float FallSpeed = 0;       // m/s
  float SpinRate = 0;        // degrees/s about the vertical
  float SwingFrequency = 0;  // radians/s
  float SwingAmplitude = 0;  // degrees
  float AlignSpeed = 0;      // degrees/s, after landing
  FIELDS(PlainComponent, FallSpeed, SpinRate, SwingFrequency, SwingAmplitude, AlignSpeed)
  void Mend();
};
struct BoxDropTimeComponent : PlainComponent, SharedMarker {
  GameTime StartTime;
  FIELDS(PlainComponent, StartTime)
};
struct BoxPositionComponent : PlainComponent, SharedMarker {
  Vector3 Position;  // from which it is dropped
  FIELDS(PlainComponent, Position)
};
struct BoxRotationComponent : PlainComponent, SharedMarker {
  Vector3 Angles;  // degrees
  FIELDS(PlainComponent, Angles)
};
struct BoxLifetimeComponent : PlainComponent, SharedMarker {
  float Lifetime = 0;  // seconds
  FIELDS(PlainComponent, Lifetime)
};
struct BoxAppearTimeComponent : PlainComponent, SharedMarker {
  GameTime StartTime;
  float Duration = 0;  // seconds in which it grows to its full size
  FIELDS(PlainComponent, StartTime, Duration)
};

/// Names the asset of an object whose behaviours become components of the box. Its look is its ModelKeyComponent.
struct BoxKindKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
// On that object.
struct BoxCanopySource : Behaviour, IComponent {
  Ref<GameObject> Canopy;
  FIELDS(Behaviour, Canopy)
};
struct BoxEffectSource : Behaviour, IComponent {
  Ref<Object> Effect;
  FIELDS(Behaviour, Effect)
};

/// The plan of a descent.
struct BoxFallState : PlainComponent {
  float BoxHeight = 0, CanopyHalfHeight = 0;
  float HangDistance = 0;  // between box and the point that it swings about
  Vector3 LandingPoint, LandingNormal;
  Vector3 RestPosition;                      // of the box on the slope
  Vector3 TiltAxis;                          // zero on level ground
  float FallDuration = 0, TiltDuration = 0;  // seconds
  FIELDS(PlainComponent, BoxHeight, CanopyHalfHeight, HangDistance, LandingPoint, LandingNormal, RestPosition, TiltAxis,
         FallDuration, TiltDuration)
  double StartedAt = std::numeric_limits<double>::quiet_NaN();  // on the clock of the frames
};
struct CanopyComponent : PlainComponent {
  Ref<GameObject> Canopy;
  FIELDS(PlainComponent, Canopy)
};

// How far it is.
struct DescentStartedMarker : PlainComponent {};
struct DescentSkippedMarker : PlainComponent {};  // it was put straight on the ground
struct FallDoneMarker : PlainComponent {};
struct LandedMarker : PlainComponent {};
struct TiltDoneMarker : PlainComponent {};
struct ScaleInDoneMarker : PlainComponent {};
struct BoxWaitingMarker : PlainComponent {};  // to be taken

/// On the battle: boxes will fall, and need their template.
struct BoxesAnnouncedComponent : PlainComponent, SharedMarker {};

/// The box's place, or the time that it has left, has changed.
struct BoxPoseSignal : EcsEvent {};

/// An effect that goes back to its pool with its entity.
struct BoxEffectComponent : PlainComponent {
  Ref<GameObject> Effect;
  bool Detached = false;  // it belongs to another entity by now
  FIELDS(PlainComponent, Effect, Detached)
};
struct DetachedEffectMarker : PlainComponent {};  // on that entity
/// On the effect's object.
struct EffectEntityLink : Behaviour {
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
};

}  // namespace game
