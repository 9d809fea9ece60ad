#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"

namespace game {

/// Circles round its target: by the mouse, or by itself. Angles are degrees.
class OrbitCamera : public Behaviour {
 public:
  Ref<Transform> Target;
  float Distance = 10;
  float YawSpeed = 250, PitchSpeed = 120;
  float PitchMin = -20, PitchMax = 80;
  float AutoRotateSpeed = 1;  // per second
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

/// Shows a camera with this colour behind everything.
struct CameraBackgroundSetter {
  Ref<platform::Camera> Camera;
  Color Background;

  void Run() const;
};

/// Switches from one way of looking at the vehicle to the next: the usual camera, a plain camera before each of some
/// colours, a further camera with its scenery.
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

/// Carries the cameras, and says which of two controls moves them.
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
