#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"

namespace game {

/// Moves around its target, by the mouse or automatically. Angles are in degrees.
class OrbitCamera : public Behaviour {
 public:
  Ref<Transform> Target;
  float Distance = 10;
  float YawSpeed = 250, PitchSpeed = 120;
  float PitchMin = -20, PitchMax = 80;
  float AutoRotateSpeed = 1;  // in degrees per second
  Ref<Transform> Home;        // the pose that ResetView returns to
  FIELDS(Behaviour, Target, Distance, YawSpeed, PitchSpeed, PitchMin, PitchMax, AutoRotateSpeed, Home)

  float Yaw = 0, Pitch = 0;
  bool AutoRotate = false;

  void Start() override { ResetView(); }
  void Update() override;
  void ResetView();
  void SetAutoRotate(bool value) { AutoRotate = value; }

 private:
  void FollowMouse();
  void ReadAngles();
};

/// Activates a camera with this background colour.
struct CameraBackgroundSetter {
  Ref<platform::Camera> Camera;
  Color Background;

  void Run() const;
};

/// Switches between views of the vehicle: the usual camera, a plain camera with each of the colours as background, and
/// another camera with its scenery.
class ViewModeCycler : public Behaviour {
 public:
  struct Mode {
    std::function<void()> Activate, Deactivate;
  };

  Ref<Component> PrimaryObject;
  Ref<Camera> SharedObject;
  std::vector<Color> Entries;
  Ref<GameObject> LastA, LastB;
  FIELDS(Behaviour, PrimaryObject, SharedObject, Entries, LastA, LastB)

  std::vector<Mode> Modes;
  int Current = 0;

  void Start() override;
  void Next();
};

/// Holds the cameras, and switches between two ways to control them.
class StudioCameraRig : public Behaviour {
 public:
  Ref<ViewModeCycler> ModeCycler;
  Ref<OrbitCamera> Orbit;
  Ref<Behaviour> AltControl;
  FIELDS(Behaviour, ModeCycler, Orbit, AltControl)

  void UseOrbit() { SetOrbiting(true); }
  void ToggleCameraControl() { SetOrbiting(!Orbit->Enabled()); }
  void NextViewMode() { ModeCycler->Next(); }

 private:
  void SetOrbiting(bool orbits);
};

}  // namespace game
