/*
 * Holds the settings of lights, projectors, reflection probes and skyboxes as public fields with
 * defaults; each component lists its fields in FIELDS after its base class, so a new field has to
 * be added there as well.
 */
#pragma once

#include "platform/core/behaviour.h"
#include "platform/core/color.h"

namespace platform {

class Material;

// The enum is unscoped, so its values convert to the int in Light::Shadows without a cast.
struct LightShadows {
  enum : int { None, Hard, Soft };
};

class Light final : public EngineBehaviour {
 public:
  float Intensity = 1;
  platform::Color Color = platform::Color::White;
  float Range = 10;
  int Shadows = LightShadows::None;
  // -1 has all bits set, so the default mask leaves nothing out.
  int CullingMask = -1;
  FIELDS(EngineBehaviour, Intensity, Color, Range, Shadows, CullingMask)
};

/// Projects a material onto the objects in front of it. It never copies the material.
class Projector final : public EngineBehaviour {
 public:
  Ref<platform::Material> Material;
  bool Orthographic = false;
  float OrthographicSize = 10, AspectRatio = 1, NearClipPlane = 0.1f, FarClipPlane = 100, FieldOfView = 60;
  int IgnoreLayers = 0;
  FIELDS(EngineBehaviour, Material, Orthographic, OrthographicSize, AspectRatio, NearClipPlane, FarClipPlane,
         FieldOfView, IgnoreLayers)
};

class ReflectionProbe final : public EngineBehaviour {
 public:
  float Intensity = 1;
  FIELDS(EngineBehaviour, Intensity)
};

/// The sky of one camera.
class Skybox final : public EngineBehaviour {
 public:
  Ref<platform::Material> Material;
  FIELDS(EngineBehaviour, Material)
};

}  // namespace platform
