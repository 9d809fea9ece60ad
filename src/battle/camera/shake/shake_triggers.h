#pragma once

#include "battle/camera/shake/camera_shake.h"
#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the entity of the player's options.
struct CameraShakeSetting : PlainComponent {
  bool Enabled = false;
  FIELDS(PlainComponent, Enabled)
};

/// On a vehicle or weapon: how the events that it receives shake the camera.
struct ShakePreset : PlainComponent {
  bool Enabled = false;
  float Magnitude = 0, Roughness = 0;
  float FadeInTime = 0, FadeOutTime = 0;         // seconds
  Vector3 PositionInfluence, RotationInfluence;  // for shakes with a direction: Z is along the direction, Y is up
  float ScaleMin = 0, ScaleMax = 0;              // the shake grows while the value of the event rises from min to max
  float RelayThreshold = 0;                      // from this value, the ShakeRelay shakes, too
  FIELDS(PlainComponent, Enabled, Magnitude, Roughness, FadeInTime, FadeOutTime, PositionInfluence, RotationInfluence,
         ScaleMin, ScaleMax, RelayThreshold)
};

/// On the camera: plays shakes. Does nothing while the setting or the preset is disabled.
struct CameraShakeTarget : PlainComponent {
  Ref<ShakeDriver> Driver;
  FIELDS(PlainComponent, Driver)

  void Play(const CameraShakeSetting& setting, const ShakePreset& preset) { PlayScaled(setting, preset, 1); }
  void PlayScaled(const CameraShakeSetting& setting, const ShakePreset& preset, float scale);
  void PlayForDuration(const CameraShakeSetting& setting, const ShakePreset& preset, float seconds);
  void PlayDirectional(const CameraShakeSetting& setting, const ShakePreset& preset, const Vector3& direction,
                       float scale);
  ShakeImpulsePointer StartSustained(const CameraShakeSetting& setting, const ShakePreset& preset);
  /// Changes the direction of a sustained shake. Starts a new shake if `impulse` is null.
  ShakeImpulsePointer UpdateDirectionalSustained(const CameraShakeSetting& setting, ShakeImpulsePointer impulse,
                                                 const ShakePreset& preset, const Vector3& direction, float scale);
  ShakeDriver::Influences DirectionalInfluence(const Vector3& direction, const ShakePreset& preset) const;
};

/// Shakes another object together with the camera.
class ShakeRelay : public Behaviour, public IComponent {
 public:
  Ref<ShakeDriver> Driver;
  FIELDS(Behaviour, Driver)

  static bool BothEnabled(const CameraShakeSetting& setting, const ShakePreset& preset) {
    return setting.Enabled && preset.Enabled;
  }
  void Play(const CameraShakeSetting& setting, const ShakePreset& preset);
};

// Shakes that continue until something ends them.

struct CameraShakeImpulseLink : PlainComponent {
  ShakeImpulsePointer Impulse;  // null after the end of the shake, because the driver reuses the impulse
  float FadeOutTime = 0;
};

/// To the vehicle: something pushes it continuously in this direction. A scale of 0 ends the shake.
struct ShakeDirectionEvent : EcsEvent, SharedMarker {
  Vector3 Direction;
  float Scale = 1;
  FIELDS(EcsEvent, Direction, Scale)
};
/// On the player's own vehicle.
struct DirectionalShakeState : PlainComponent {
  ShakeImpulsePointer Impulse;
  Vector3 Direction;
  float Scale = 0;
  bool Dirty = false;
};

/// Shakes the camera for this time, with the preset on the same entity.
struct ShakeDurationComponent : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};

// If the player only watches a vehicle, its events shake the camera less, with one shake at a time.

/// On the camera: the watched vehicle, if another player drives it.
struct CameraShakeSource : PlainComponent {
  std::shared_ptr<IEntity> Vehicle;
  float Strength = 0.5f;
};
/// On the camera until the shake is over.
struct CameraShakeRequest : PlainComponent {
  float Strength = 0;
  Vector3 Offset;
  float StartTime = -1;  // seconds; -1: not started
  float Elapsed = 0;

  void Reset(float strength) {
    Strength = strength;
    Offset = {};
    StartTime = -1;
    Elapsed = 0;
  }
};

}  // namespace game
