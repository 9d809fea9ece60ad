#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// A box is a supply crate that is dropped into the battle. It descends under a canopy, lands, and tilts onto the slope.
// Its position is calculated from the time, so that all clients see the same descent. The server shares the settings,
// the position, the times and the names of the assets.

struct BoxDropSettings : PlainComponent, SharedMarker {
  float FallSpeed = 0;       // m/s
  float SpinRate = 0;        // degrees/s around the vertical axis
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
  Vector3 Position;  // where the box is dropped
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
  float Duration = 0;  // seconds until the box has its full size
  FIELDS(PlainComponent, StartTime, Duration)
};

/// Names an asset whose behaviours become components of the box. The visible model comes from ModelKeyComponent.
struct BoxKindKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
// On the asset that BoxKindKeyComponent names.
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
  float HangDistance = 0;  // metres from the box to the point around which it swings
  Vector3 LandingPoint, LandingNormal;
  Vector3 RestPosition;                      // position of the landed box on the slope
  Vector3 TiltAxis;                          // zero on level ground
  float FallDuration = 0, TiltDuration = 0;  // seconds
  FIELDS(PlainComponent, BoxHeight, CanopyHalfHeight, HangDistance, LandingPoint, LandingNormal, RestPosition, TiltAxis,
         FallDuration, TiltDuration)
  double StartedAt = std::numeric_limits<double>::quiet_NaN();  // time of the drop, on the frame clock
};
struct CanopyComponent : PlainComponent {
  Ref<GameObject> Canopy;
  FIELDS(PlainComponent, Canopy)
};

// The progress of the descent.
struct DescentStartedMarker : PlainComponent {};
struct DescentSkippedMarker : PlainComponent {};  // the box was placed on the ground without a descent
struct FallDoneMarker : PlainComponent {};
struct LandedMarker : PlainComponent {};
struct TiltDoneMarker : PlainComponent {};
struct ScaleInDoneMarker : PlainComponent {};
struct BoxWaitingMarker : PlainComponent {};  // a vehicle can pick the box up

/// On the battle's entity: boxes will be dropped, so their template is needed.
struct BoxesAnnouncedComponent : PlainComponent, SharedMarker {};

/// To the box: its position or its remaining time has changed.
struct BoxPoseSignal : EcsEvent {};

/// An effect that returns to its pool when its entity is removed.
struct BoxEffectComponent : PlainComponent {
  Ref<GameObject> Effect;
  bool Detached = false;  // the effect now belongs to another entity
  FIELDS(PlainComponent, Effect, Detached)
};
struct DetachedEffectMarker : PlainComponent {};  // on the entity of a detached effect
/// On the effect's object: links the effect to its box.
struct EffectEntityLink : Behaviour {
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
};

}  // namespace game
