#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "framework/group.h"
#include "services/loop/game_time.h"

namespace game {

// A box that is dropped into the battle: it sinks under a canopy, swinging and spinning, lands, and tilts onto the
// slope. Where it is follows from the time alone, so that it is the same on every machine.

struct BoxDropSettings : PlainComponent {
  float FallSpeed = 0;       // m/s
  float SpinRate = 0;        // degrees/s about the vertical
  float SwingFrequency = 0;  // radians/s
  float SwingAmplitude = 0;  // degrees
  float AlignSpeed = 0;      // degrees/s, after landing
  FIELDS(PlainComponent, FallSpeed, SpinRate, SwingFrequency, SwingAmplitude, AlignSpeed)
};
struct BoxDropTimeComponent : PlainComponent {
  GameTime StartTime;
  FIELDS(PlainComponent, StartTime)
};
struct BoxPositionComponent : PlainComponent {
  Vector3 Position;  // from which it is dropped
  FIELDS(PlainComponent, Position)
};
struct BoxRotationComponent : PlainComponent {
  Vector3 Angles;  // degrees
  FIELDS(PlainComponent, Angles)
};
struct BoxLifetimeComponent : PlainComponent {
  float Lifetime = 0;  // seconds
  FIELDS(PlainComponent, Lifetime)
};
struct BoxAppearTimeComponent : PlainComponent {
  GameTime StartTime;
  float Duration = 0;  // seconds in which it grows to its full size
  FIELDS(PlainComponent, StartTime, Duration)
};

// Names of the assets that it needs: its model, and an object whose behaviours become components of the box.
struct BoxModelKeyComponent : PlainComponent {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
struct BoxKindKeyComponent : PlainComponent {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
/// On that object.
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
struct BoxTouchedMarker : PlainComponent {};

/// On the battle: boxes will fall, and need their template.
struct BoxesAnnouncedComponent : PlainComponent {};

/// The box's place, or the time that it has left, has changed.
struct BoxPoseSignal : EcsEvent {};

/// Joins a box with the entity that loads its kind.
class BoxGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

/// Loads an asset; it arrives on the entity.
void RequestAsset(IEntity& entity, const std::string& key);

/// An effect that goes back to its pool with its entity.
struct BoxEffectComponent : PlainComponent {
  Ref<GameObject> Effect;
  bool Detached = false;  // it belongs to another entity by now
  FIELDS(PlainComponent, Effect, Detached)
};
struct DetachedEffectMarker : PlainComponent {};  // on that entity
/// On the effect's object.
struct EffectEntityLink : Behaviour {
  std::shared_ptr<IEntity> Entity;
};

}  // namespace game
