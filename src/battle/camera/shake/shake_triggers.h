#pragma once

#include "battle/camera/shake/camera_shake.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Of the person's options.
struct CameraShakeSetting : PlainComponent {
  bool Enabled = false;
  FIELDS(PlainComponent, Enabled)
};

/// How something shakes the camera: on the entity that it happens to.
struct ShakePreset : PlainComponent {
  bool Enabled = false;
  float Magnitude = 0, Roughness = 0;
  float FadeInTime = 0, FadeOutTime = 0;         // seconds
  Vector3 PositionInfluence, RotationInfluence;  // of directed shakes: z along the direction, y upwards across it
  float ScaleMin = 0, ScaleMax = 0;              // values that shake not at all, and fully
  float RelayThreshold = 0;                      // from this value on the second driver shakes too
  FIELDS(PlainComponent, Enabled, Magnitude, Roughness, FadeInTime, FadeOutTime, PositionInfluence, RotationInfluence,
         ScaleMin, ScaleMax, RelayThreshold)
};

/// The camera that shakes. Nothing does while the setting or the preset is off.
struct CameraShakeTarget : PlainComponent {
  Ref<ShakeDriver> Driver;
  FIELDS(PlainComponent, Driver)

  void Play(const CameraShakeSetting& setting, const ShakePreset& preset) { PlayScaled(setting, preset, 1); }
  void PlayScaled(const CameraShakeSetting& setting, const ShakePreset& preset, float scale);
  void PlayForDuration(const CameraShakeSetting& setting, const ShakePreset& preset, float seconds);
  void PlayDirectional(const CameraShakeSetting& setting, const ShakePreset& preset, const Vector3& direction,
                       float scale);
  ShakeImpulsePointer StartSustained(const CameraShakeSetting& setting, const ShakePreset& preset);
  /// Aims a held shake anew; starts one when there is none.
  ShakeImpulsePointer UpdateDirectionalSustained(const CameraShakeSetting& setting, ShakeImpulsePointer impulse,
                                                 const ShakePreset& preset, const Vector3& direction, float scale);
  ShakeDriver::Influences DirectionalInfluence(const Vector3& direction, const ShakePreset& preset) const;
};

/// Shakes something else along with the camera.
class ShakeRelay : public Behaviour, public IComponent {
 public:
  Ref<ShakeDriver> Driver;
  FIELDS(Behaviour, Driver)

  static bool BothEnabled(const CameraShakeSetting& setting, const ShakePreset& preset) {
    return setting.Enabled && preset.Enabled;
  }
  void Play(const CameraShakeSetting& setting, const ShakePreset& preset);
};

// Shakes that last as long as something does.

struct CameraShakeImpulseLink : PlainComponent {
  ShakeImpulsePointer Impulse;  // none after its end: the driver uses it for others
  float FadeOutTime = 0;
};

/// Something keeps pushing the vehicle in this direction. A scale of 0 ends it.
struct ShakeDirectionEvent : EcsEvent, SharedMarker {
  Vector3 Direction;
  float Scale = 1;
  FIELDS(EcsEvent, Direction, Scale)
};
/// On the person's own vehicle.
struct DirectionalShakeState : PlainComponent {
  ShakeImpulsePointer Impulse;
  Vector3 Direction;
  float Scale = 0;
  bool Dirty = false;
};

/// Shakes as the entity's preset says, and ends after this time.
struct ShakeDurationComponent : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};

// What happens to a vehicle that is only watched shakes the camera less, and not twice at a time.

/// On the camera: the vehicle that it watches while others drive it.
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
