#pragma once

#include "battle/camera_input/camera_shake.h"
#include "framework/event.h"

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

/// Something keeps pushing in this direction.
struct ShakeDirectionEvent : EcsEvent {
  Vector3 Direction;
  float Scale = 1;
};
struct DirectionalShakeState : PlainComponent {
  ShakeImpulsePointer Impulse;
  Vector3 Direction;
  float Scale = 0;
  bool Dirty = false;
};

/// The shake ends after this time.
struct ShakeDurationComponent : PlainComponent {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};

}  // namespace game
