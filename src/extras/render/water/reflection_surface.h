/*
 * Keeps one mirror camera and the set of cameras served since the last LateUpdate. Together they
 * let several calls for the same camera share one rendering.
 */
#pragma once

#include "render/water/planar_reflection.h"

namespace game {

/// Renders a reflection at half the size, at most once per frame for each camera that sees the surface.
class ReflectionSurface : public Behaviour {
 public:
  // A layer mask; 0 reflects no objects, only the background.
  int ReflectLayers = 0;
  bool ReflectSkybox = false;
  Color ClearColor = Color::Gray;
  std::string TexturePropertyName = "_Reflection";
  float ClipPlaneOffset = 0.07f;
  FIELDS(Behaviour, ReflectLayers, ReflectSkybox, ClearColor, TexturePropertyName, ClipPlaneOffset)
  Vector3 LastCameraPosition;
  // Null until the first RenderFor; its target texture holds the reflection.
  Ref<Camera> MirrorCamera;
  // May be null, in which case the reflection is not assigned to a material.
  Ref<Material> TargetMaterial;

  static void SetupMirrorCamera(Camera& camera, int layers);
  static void SetupFlatCamera(Camera& camera);
  static Ref<RenderTexture> CreateHalfSizeTexture(const Camera& camera);
  static void UseReflectiveKeywords();
  static void UseSimpleKeywords();

  void Awake() override;
  // Without this, each camera would get only a single reflection and keep it for good.
  void LateUpdate() override { renderedThisFrame.clear(); }
  bool RenderFor(const Ref<Camera>& camera);
  void OnSurfaceWillRender(const Ref<Transform>& surface, const Ref<Camera>& camera);

 private:
  Ref<Camera> CreateMirrorCamera(const Camera& camera) const;
  void RenderReflection(const Camera& camera, Camera& mirror);

  OrderedSet<Ref<Camera>> renderedThisFrame;
};

}  // namespace game
