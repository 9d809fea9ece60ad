#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"

namespace game {

/// A square that faces the camera. Drawn in each frame while the behaviour is enabled.
class CameraFacingQuad : public Behaviour {
 public:
  Ref<Material> DrawMaterial;
  float WidthPercent = 100, HeightPercent = 100;  // percent of the size
  float Size = 1;                                 // in hundreds of metres
  float PivotX = 0.5f, PivotY = 0.5f;
  bool ReceiveShadows = true, CastShadows = true;
  bool UseOwnRotation = false;  // uses the object's rotation instead of facing the camera
  bool UseInstance = false;     // draws with a copy of the material
  // In metres: how far the square moves towards the camera, and how near to the camera it can get.
  float MaxCameraPull = 0, CameraPullMargin = 0;
  FIELDS(Behaviour, DrawMaterial, WidthPercent, HeightPercent, Size, PivotX, PivotY, ReceiveShadows, CastShadows,
         UseOwnRotation, UseInstance, MaxCameraPull, CameraPullMargin)
  bool AppliedUseInstance = false;
  Ref<Material> SourceMaterial, InstanceMaterial;
  Ref<Camera> CachedCamera;

  static const Ref<Mesh>& QuadMesh();  // 100 x 100, in the xy plane

  void Awake() override;
  void Update() override;
  void OnDestroy() override;
  void ApplyMaterialMode();
  void RefreshMaterialMode();
  const Ref<Camera>& MainCamera();
};

}  // namespace game
