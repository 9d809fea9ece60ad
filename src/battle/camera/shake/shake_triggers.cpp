/*
 * Turns events of vehicles and weapons into camera shakes. The handlers of the system below
 * combine the preset on the event's entity with the player's setting and hand both to
 * CameraShakeTarget, which passes them on to its ShakeDriver; several handlers then repeat the
 * shake on an optional ShakeRelay. Shakes without a fixed length are kept as impulse pointers in
 * components, until End gives them back to the driver. A watched vehicle that the player doesn't
 * drive takes another path: its events put a CameraShakeRequest on the camera, and the frame
 * handler plays and removes it.
 */
#include "battle/camera/shake/shake_triggers.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/hits/impact_event.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(CameraShakeSetting);
REGISTER(ShakePreset);
REGISTER(ShakeRelay);
REGISTER(ShakeDirectionEvent);
REGISTER(ShakeDurationComponent);

static bool IsOn(const CameraShakeSetting& setting, const ShakePreset& preset) {
  return ShakeRelay::BothEnabled(setting, preset);
}
static ShakeDriver::Influences InfluencesOf(const ShakePreset& preset) {
  return {preset.PositionInfluence, preset.RotationInfluence};
}
// DirectionalInfluence can't build axes from a vector this short, so directional shakes are
// skipped for it.
static bool HasDirection(const Vector3& direction) { return direction.Magnitude() >= 0.005f; }

void ShakeRelay::Play(const CameraShakeSetting& setting, const ShakePreset& preset) {
  if (!IsOn(setting, preset)) return;
  Driver->Shake(preset.Magnitude, preset.Roughness, preset.FadeInTime, preset.FadeOutTime, InfluencesOf(preset));
}

// The scale goes on the impulse that the driver returns, so the shared preset stays unchanged for
// the next event.
void CameraShakeTarget::PlayScaled(const CameraShakeSetting& setting, const ShakePreset& preset, float scale) {
  if (!IsOn(setting, preset)) return;
  Driver->Shake(preset.Magnitude, preset.Roughness, preset.FadeInTime, preset.FadeOutTime, InfluencesOf(preset))
      ->MagnitudeScale = scale;
}

// Shortens the fades to fit the given time. With fades of 0.2 and 0.5 seconds, a time of 0.1 gives
// no fade-in and a fade-out of 0.1, a time of 0.4 gives 0.2 and 0.2, and a time of 1 keeps both
// fades of the preset.
void CameraShakeTarget::PlayForDuration(const CameraShakeSetting& setting, const ShakePreset& preset, float seconds) {
  if (!IsOn(setting, preset)) return;
  float in = preset.FadeInTime, out = preset.FadeOutTime;
  if (seconds < in) {
    in = 0;
    out = seconds;
  } else if (seconds < in + out) {
    out = seconds - in;
  }
  Driver->Shake(preset.Magnitude, preset.Roughness, in, out, InfluencesOf(preset));
}

void CameraShakeTarget::PlayDirectional(const CameraShakeSetting& setting, const ShakePreset& preset,
                                        const Vector3& direction, float scale) {
  if (!IsOn(setting, preset) || !HasDirection(direction)) return;
  Driver
      ->Shake(preset.Magnitude, preset.Roughness, preset.FadeInTime, preset.FadeOutTime,
              DirectionalInfluence(direction, preset))
      ->MagnitudeScale = scale;
}

// Passes no fade-out time, because the end isn't known yet; End supplies it later. The result is
// null while the setting or the preset is disabled, so callers must check it.
ShakeImpulsePointer CameraShakeTarget::StartSustained(const CameraShakeSetting& setting, const ShakePreset& preset) {
  if (!IsOn(setting, preset)) return nullptr;
  ShakeImpulsePointer impulse =
      Driver->StartShake(preset.Magnitude, preset.Roughness, preset.FadeInTime, InfluencesOf(preset));
  // The caller keeps the pointer, so the driver must not remove the impulse on its own. End sets
  // this back to true.
  impulse->RemoveWhenInactive = false;
  return impulse;
}

ShakeImpulsePointer CameraShakeTarget::UpdateDirectionalSustained(const CameraShakeSetting& setting,
                                                                  ShakeImpulsePointer impulse,
                                                                  const ShakePreset& preset, const Vector3& direction,
                                                                  float scale) {
  // Hands back the same pointer, so a caller that assigns the result keeps hold of a shake that is
  // already running.
  if (!IsOn(setting, preset) || !HasDirection(direction)) return impulse;
  // This can't give null, as both switches were checked above. The new impulse starts with the
  // influences of the preset as they are, and the lines below replace them with the turned ones.
  if (!impulse) impulse = StartSustained(setting, preset);
  auto [position, rotation] = DirectionalInfluence(direction, preset);
  impulse->PositionInfluence = position;
  impulse->RotationInfluence = rotation;
  impulse->MagnitudeScale = scale;
  return impulse;
}

// Turns the influences from the axes of the push into the local axes of the driver's transform.
// The direction must have length 1, or the projection below goes wrong. For an unrotated camera
// and a push along X, the up axis is (0, 1, 0) and the side axis (0, 0, -1), so an influence of
// (0.05, 0.1, 0.2) becomes (0.2, 0.1, -0.05): the largest part now lies along X.
ShakeDriver::Influences CameraShakeTarget::DirectionalInfluence(const Vector3& direction,
                                                                const ShakePreset& preset) const {
  const Transform& place = *Driver->GetTransform();
  Vector3 reference = place.Up();
  // A push along the up axis would leave nothing after the projection, and no vector to normalize.
  // For unit vectors the length of the cross product is the sine of the angle between them, so
  // this covers about 0.6 degrees around the axis, in both directions.
  if (Vector3::Cross(reference, direction).Magnitude() <= 0.01f) reference = place.Right();
  // Takes away the part of the reference that lies along the direction, which leaves a vector at
  // right angles to it.
  Vector3 up = (reference - direction * Vector3::Dot(reference, direction)).Normalized();
  Matrix4x4 frame(Vector3::Cross(up, direction), up, direction, {0, 0, 0, 1});
  Matrix4x4 turn = place.WorldToLocalMatrix() * frame;
  return {turn.MultiplyVector(preset.PositionInfluence), turn.MultiplyVector(preset.RotationInfluence)};
}

namespace {

/// Shakes the camera when something happens to the player's own vehicle.
class CameraShakeTriggerSystem : public EntityLookup {
 public:
  // Joined to a weapon through the vehicle group, this limits the weapon's events to the vehicle
  // that the player drives.
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct PresetNode : Node {
    Has<ShakePreset> Preset;
  };
  struct NewVehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<DriveInputComponent> Driver;
    Lacks<ShakePreset> HasNone;
  };
  struct NewWeaponNode : Node {
    Has<WeaponKindComponent> Kind;
    Lacks<ShakePreset> HasNone;
  };
  struct OwnPresetNode : PresetNode {
    Has<DriveInputComponent> Driver;
  };
  struct TimedNode : PresetNode {
    Has<ShakeDurationComponent> Duration;
  };
  struct HeldNode : PresetNode {
    Has<FirePressedState> IsHeld;
  };
  struct LinkNode : Node {
    Has<CameraShakeImpulseLink> Link;
  };
  struct DirectedNode : PresetNode {
    Has<DirectionalShakeState> State;
  };
  struct CameraNode : Node {
    Has<CameraShakeTarget> Shake;
  };
  struct SettingNode : Node {
    Has<CameraShakeSetting> Setting;
  };
  // Excludes what OwnPresetNode requires, so one impact can't shake the camera both by preset and
  // by request.
  struct WatchedNode : Node {
    Has<CameraTargetMarker> IsWatched;
    Lacks<DriveInputComponent> IsDrivenByOthers;
  };
  struct SourceNode : CameraNode {
    Has<CameraShakeSource> Source;
  };
  struct RequestNode : CameraNode {
    Has<CameraShakeRequest> Request;
  };
  struct RelayNode : Node {
    Has<ShakeRelay> Relay;
  };

  CameraShakeTriggerSystem() {
    On<&CameraShakeTriggerSystem::AddVehiclePreset>();
    On<&CameraShakeTriggerSystem::AddWeaponPreset>();
    On<&CameraShakeTriggerSystem::OnPreset>();
    On<&CameraShakeTriggerSystem::OnDirectional>();
    On<&CameraShakeTriggerSystem::OnValue>();
    On<&CameraShakeTriggerSystem::OnTimed>();
    On<&CameraShakeTriggerSystem::OnHoldStart>();
    On<&CameraShakeTriggerSystem::OnHoldEnd>();
    On<&CameraShakeTriggerSystem::OnFireStopped>();
    On<&CameraShakeTriggerSystem::MergeDirection>();
    On<&CameraShakeTriggerSystem::ApplyDirection>();
    On<&CameraShakeTriggerSystem::EndDirection>();
    On<&CameraShakeTriggerSystem::AddDirection>();
    On<&CameraShakeTriggerSystem::RemoveDirection>();
    On<&CameraShakeTriggerSystem::LinkWatched>();
    On<&CameraShakeTriggerSystem::LinkNewCamera>();
    On<&CameraShakeTriggerSystem::UnlinkWatched>();
    On<&CameraShakeTriggerSystem::AddRequest>();
    On<&CameraShakeTriggerSystem::AddOrRefreshRequest>();
    On<&CameraShakeTriggerSystem::PlayRequest>();
  }

  // The next two functions add default presets to vehicles and weapons that have none.
  void AddVehiclePreset(ComponentAddedEvent&, NewVehicleNode& vehicle) {
    vehicle.Entity->AddComponentOf<ShakePreset>([](ShakePreset& hit) {
      hit.Enabled = true;
      hit.Magnitude = 2;
      hit.Roughness = 8;
      hit.FadeInTime = 0.05f;
      hit.FadeOutTime = 0.8f;
      hit.PositionInfluence = {0.05f, 0.1f, 0.2f};
      hit.RotationInfluence = {1, 1, 0.5f};
      hit.ScaleMin = 9;  // squares of 3 and 12 m/s
      hit.ScaleMax = 144;
      // The square of 6 m/s: the camera already shakes from 3 m/s, the relay only from here.
      hit.RelayThreshold = 36;
    });
  }
  void AddWeaponPreset(ComponentAddedEvent&, NewWeaponNode& weapon) {
    weapon.Entity->AddComponentOf<ShakePreset>([](ShakePreset& shot) {
      shot.Enabled = true;
      shot.Magnitude = 1.5f;
      shot.Roughness = 10;
      // The fade-in time stays 0, so a shot has no gradual rise. The scale range and the relay
      // threshold stay 0 as well; they matter to OnValue, which works with the preset of a
      // vehicle.
      shot.FadeOutTime = 0.4f;
      shot.PositionInfluence = {0.02f, 0.05f, 0.1f};
      shot.RotationInfluence = {0.6f, 0.3f, 0.2f};
    });
  }

  void OnPreset(BarrelDirectionEvent&, PresetNode& weapon, Joined<VehicleGroupComponent, OwnNode>,
                All<CameraNode> camera, All<SettingNode> options, All<Optional<RelayNode>> relay) {
    camera->Shake->Play(*options->Setting, *weapon.Preset);
    Relay(relay, *options, *weapon.Preset);
  }
  void OnDirectional(ImpactEvent& event, OwnPresetNode& vehicle, All<CameraNode> camera, All<SettingNode> options,
                     All<Optional<RelayNode>> relay) {
    // The force supplies only the direction. Its size is lost in the normalization, and the
    // strength comes from the factor of the event.
    camera->Shake->PlayDirectional(*options->Setting, *vehicle.Preset, event.Force().Normalized(), event.Factor());
    Relay(relay, *options, *vehicle.Preset);
  }
  void OnValue(ImpactReportEvent& event, OwnPresetNode& vehicle, All<CameraNode> camera, All<SettingNode> options,
               All<Optional<RelayNode>> relay) {
    const ShakePreset& preset = *vehicle.Preset;
    float value = event.NormalSpeedSquared, range = preset.ScaleMax - preset.ScaleMin;
    // Maps the value to 0 to 1. With the default vehicle preset, 36 gives (36 - 9) / (144 - 9) =
    // 0.2, and 200 is clamped to 1. If both limits are equal, the division is avoided and the
    // scale jumps from 0 to 1 at the limit.
    float scale = range != 0 ? Mathf::Clamp01((value - preset.ScaleMin) / range) : value >= preset.ScaleMin ? 1 : 0;
    camera->Shake->PlayScaled(*options->Setting, preset, scale);
    // The relay gets no scale: from the threshold on, it plays the preset at full magnitude.
    if (value >= preset.RelayThreshold) Relay(relay, *options, preset);
  }
  void OnTimed(ComponentAddedEvent&, TimedNode& source, All<CameraNode> camera, All<SettingNode> options,
               All<Optional<RelayNode>> relay) {
    // PlayForDuration checks no range, and would turn a time of -1 into a fade-out of -1 seconds,
    // so the number is mended first.
    MendNumber("the duration of a camera shake", source.Duration->Seconds, 0, 60, 0);
    camera->Shake->PlayForDuration(*options->Setting, *source.Preset, source.Duration->Seconds);
    Relay(relay, *options, *source.Preset);
  }

  void OnHoldStart(ComponentAddedEvent&, HeldNode& weapon, Joined<VehicleGroupComponent, OwnNode>,
                   All<CameraNode> camera, All<SettingNode> options) {
    ShakeImpulsePointer impulse = camera->Shake->StartSustained(*options->Setting, *weapon.Preset);
    if (!impulse) return;
    weapon.Entity->AddComponentIfAbsent<CameraShakeImpulseLink>();
    auto& link = weapon.Entity->GetComponentOf<CameraShakeImpulseLink>();
    // An impulse from an earlier hold may still be in the link. Overwriting it without this call
    // would lose the only pointer kept here to a shake that doesn't remove itself.
    End(link.Impulse, link.FadeOutTime);
    link.Impulse = impulse;
    // Copied from the preset, so that the handlers that end the shake need only the link.
    link.FadeOutTime = weapon.Preset->FadeOutTime;
  }
  void OnHoldEnd(ComponentRemovedEvent&, HeldNode&, Self<LinkNode> weapon) {
    End(weapon->Link->Impulse, weapon->Link->FadeOutTime);
  }
  // May follow OnHoldEnd for the same shake, or come before it. Whichever runs second finds a null
  // impulse, and End does nothing.
  void OnFireStopped(FireStoppedEvent&, LinkNode& weapon) { End(weapon.Link->Impulse, weapon.Link->FadeOutTime); }

  // The state belongs to a vehicle that has both a preset and the player's input. MergeDirection
  // and ApplyDirection work only through it, and its removal is what EndDirection reacts to.
  void AddDirection(ComponentAddedEvent&, OwnPresetNode& vehicle) {
    vehicle.Entity->AddComponentIfAbsent<DirectionalShakeState>();
  }
  void RemoveDirection(ComponentRemovedEvent&, OwnPresetNode& vehicle) {
    vehicle.Entity->RemoveComponentIfPresent<DirectionalShakeState>();
  }
  // Only stores the values. If several events arrive before the next frame event, ApplyDirection
  // sees just the last direction and scale.
  void MergeDirection(ShakeDirectionEvent& event, DirectedNode& vehicle) {
    MendNumber("the strength of a camera shake", event.Scale, 0, 10, 0);
    DirectionalShakeState& state = *vehicle.State;
    // Uses |= so that a repeated event can't clear a change that is still waiting to be applied.
    state.Dirty |= event.Direction != state.Direction || event.Scale != state.Scale;
    state.Direction = event.Direction;
    state.Scale = event.Scale;
  }
  void ApplyDirection(FrameEvent&, DirectedNode& vehicle, All<CameraNode> camera, All<SettingNode> options) {
    DirectionalShakeState& state = *vehicle.State;
    if (!std::exchange(state.Dirty, false)) return;
    // End clears the impulse in the state, so the next scale other than 0 starts a new shake.
    if (state.Scale == 0) return End(state.Impulse, vehicle.Preset->FadeOutTime);
    state.Impulse = camera->Shake->UpdateDirectionalSustained(*options->Setting, state.Impulse, *vehicle.Preset,
                                                              state.Direction.Normalized(), state.Scale);
  }
  void EndDirection(ComponentRemovedEvent&, DirectedNode& vehicle) {
    End(vehicle.State->Impulse, vehicle.Preset->FadeOutTime);
  }

  // Together with LinkNewCamera this covers both orders: the camera may exist before the watched
  // vehicle, or come after it.
  void LinkWatched(ComponentAddedEvent&, WatchedNode& vehicle, All<CameraNode> camera) { Link(*camera, vehicle); }
  void LinkNewCamera(ComponentAddedEvent&, CameraNode& camera, All<WatchedNode> vehicle) { Link(camera, *vehicle); }
  // Without a source the camera no longer matches SourceNode, so no new requests arise. One that
  // is already running plays to its end, because RequestNode doesn't need the source.
  void UnlinkWatched(ComponentRemovedEvent&, WatchedNode&, All<CameraNode> camera) {
    camera->Entity->RemoveComponentIfPresent<CameraShakeSource>();
  }
  // Leaves a running request alone, while AddOrRefreshRequest resets it, so that PlayRequest
  // starts another shake.
  void AddRequest(ImpactReportEvent&, WatchedNode&, All<SourceNode> camera, All<SettingNode> options) {
    if (CanRequest(*camera, *options) && !camera->Entity->HasComponentOf<CameraShakeRequest>()) Request(*camera);
  }
  void AddOrRefreshRequest(ImpactEvent&, WatchedNode&, All<SourceNode> camera, All<SettingNode> options) {
    if (CanRequest(*camera, *options)) Request(*camera);
  }
  // This path uses no preset, so the setting alone switches it. The vehicle is checked again
  // because the source may hold none, or one that has lost its marker.
  static bool CanRequest(const SourceNode& camera, const SettingNode& options) {
    const auto& vehicle = camera.Source->Vehicle;
    return options.Setting->Enabled && vehicle && vehicle->HasComponentOf<CameraTargetMarker>();
  }
  void PlayRequest(FrameEvent& event, RequestNode& camera) {
    constexpr float roughness = 8, fadeIn = 0.05f, fadeOut = 0.5f;  // the fades are in seconds
    CameraShakeRequest& request = *camera.Request;
    // Negative after each Reset, so the shake starts once per reset and not in every frame.
    if (request.StartTime < 0) {
      request.StartTime = Time::Now();
      camera.Shake->Driver->Shake(request.Strength, roughness, fadeIn, fadeOut);
    }
    request.Elapsed += event.DeltaTime;
    // With frames of 0.02 seconds the request goes in the 28th frame, the first to reach 0.55.
    // From then on AddRequest can add a new one.
    if (request.Elapsed >= fadeIn + fadeOut) camera.Entity->RemoveComponentOf<CameraShakeRequest>();
  }

 private:
  // Reuses a source that is already there, so a change of vehicle replaces the pointer and keeps
  // the strength.
  static void Link(CameraNode& camera, const WatchedNode& vehicle) {
    camera.Entity->AddComponentIfAbsent<CameraShakeSource>();
    camera.Entity->GetComponentOf<CameraShakeSource>().Vehicle = vehicle.Entity->Share();
  }
  static void Request(SourceNode& camera) {
    camera.Entity->AddComponentIfAbsent<CameraShakeRequest>();
    camera.Entity->GetComponentOf<CameraShakeRequest>().Reset(camera.Source->Strength);
  }
  static void Relay(const Optional<RelayNode>& relay, const SettingNode& options, const ShakePreset& preset) {
    if (relay) relay->Relay->Play(*options.Setting, preset);
  }
  /// Fades the impulse out, and returns it to its driver.
  static void End(ShakeImpulsePointer& impulse, float fadeOutTime) {
    if (!impulse) return;
    // Has to happen before the pointer is dropped, since nobody could allow the removal
    // afterwards.
    impulse->RemoveWhenInactive = true;
    impulse->StartFadeOut(fadeOutTime);
    // Clears the caller's own field through the reference, so the component can't touch the
    // impulse again.
    impulse = nullptr;
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, CameraShakeTriggerSystem);

}  // namespace game
