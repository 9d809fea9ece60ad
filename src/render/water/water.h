#pragma once

#include "platform/graphics/camera_listener.h"
#include "platform/graphics/renderer.h"
#include "render/water/planar_reflection.h"

namespace game {

/// What the shaders of water know.
struct WaterShaderIds {
  static inline const PropertyId Reflection = "_Reflection", Refraction = "_Refraction";
  static inline const PropertyId ReflectionColor = "_ReflectionColor", SunDirection = "_SunDirection";
  static inline const PropertyId TerrainDepth = "_TerrainDepth", TerrainScale = "_TerrainScale";
  static inline const PropertyId WaveSpeed = "_WaveSpeed", WaveScale = "_WaveScale";
  static inline const PropertyId WaveOffset = "_WaveOffset", WaveScales = "_WaveScales";
  static inline const std::string ModeTag = "WaterMode";  // "Reflective" or "Refractive"
};

/// The global keywords of these shaders.
struct WaterKeywords {
  enum : int { Simple, Reflective, Refractive };
  static inline const std::array<std::string, 3> Modes{"WATER_SIMPLE", "WATER_REFLECTIVE", "WATER_REFRACTIVE"};
  static inline const std::string Depth = "WATER_DEPTH_ON", NoDepth = "WATER_DEPTH_OFF";
  static inline const std::string First = "WATER_FLAT", Second = "WATER_DISPLACED";

  static void Choose(const std::string& on, const std::string& off);
  static void UseMode(int mode);
  static void UseFirst() { Choose(First, Second); }
  static void UseSecond() { Choose(Second, First); }
  static void ApplyForBehaviour(const Behaviour& behaviour) { behaviour.Enabled() ? UseSecond() : UseFirst(); }
};

/// The water of maps, which stays below the camera. By its quality it knows its depth from the terrain, or mirrors.
class ReflectiveWater : public Behaviour, public CameraListener {
 public:
  static constexpr std::string_view QualityKey = "Water", BlackReflectionKey = "WaterBlackReflection";
  static inline PerRun<Ref<ReflectiveWater>> Instance;  // the one enabled last

  int Quality = 3;  // 0 to 4
  int HighLayers = -1, MediumLayers = -1;
  bool FollowCamera = true;
  bool UseStoredQuality = true;
  FIELDS(Behaviour, Quality, HighLayers, MediumLayers, FollowCamera, UseStoredQuality)
  Color ReflectionColor = Color32(147, 147, 147);
  Vector4 ReflectionPlane;

  static int StoredQuality();
  static void SetQualityForAll(int quality);  // and stores it
  int ReflectionLayers() const { return Quality == 2 ? MediumLayers : Quality == 3 || Quality == 4 ? HighLayers : 0; }
  int ReflectionSize() const { return Quality == 2 || Quality == 3 ? 512 : Quality == 4 ? 1024 : 0; }
  bool HasReflection() const { return Quality > 0; }

  void Awake() override;
  void OnEnable() override;
  void Update() override;
  void OnWillRenderObject() override;
  void OnDisable() override;

 private:
  void ShowTerrainDepth(Material& material);
  void RenderReflection(const Ref<Camera>& viewer, Material& material);

  WaterView reflection{"Water reflection"};
  bool depthTexturesSupported = false, blackReflection = false;
  Ref<Texture2D> terrainDepth;
};

/// Water that mirrors and lets its ground shine through, as far as its shader can.
class ReflectRefractWater : public Behaviour, public CameraListener {
 public:
  int DesiredMode = WaterKeywords::Refractive;
  bool DisablePixelLights = true;  // in its own views
  int TextureSize = 256;
  float ClipPlaneOffset = 0.07f;
  int ReflectLayers = -1, RefractLayers = -1;
  FIELDS(Behaviour, DesiredMode, DisablePixelLights, TextureSize, ClipPlaneOffset, ReflectLayers, RefractLayers)
  int SupportedMode = WaterKeywords::Refractive;

  static int SupportedModeOf(const GameObject& object);
  int CurrentMode() const { return std::min(SupportedMode, DesiredMode); }
  static void UpdateCameraModes(const Camera& source, const Ref<Camera>& destination);

  void Update() override;
  void OnWillRenderObject() override;
  void OnDisable() override;

 private:
  std::pair<Ref<Camera>, Ref<Camera>> CreateWaterObjects(const Ref<Camera>& viewer);
  void RenderReflection(const Camera& viewer, Camera& mirror) const;
  void RenderRefraction(const Camera& viewer, Camera& below) const;

  WaterView reflection{"Water reflection"}, refraction{"Water refraction"};
};

/// Chooses how much detail the shader of a water uses, and whether it reads the depth.
class WaterDepthQuality : public Behaviour {
 public:
  Ref<platform::Material> Material;
  int Quality = 2;
  bool UseDepth = true;
  Ref<platform::Camera> Camera;  // none: the main one
  FIELDS(Behaviour, Material, Quality, UseDepth, Camera)

  void Start() override;
  void ApplyQuality();
  void OnCameraWillRender(const Ref<platform::Camera>& camera) const;
};

/// Mirrors with one camera of half the size, at most once in a frame for each camera that sees the surface.
class ReflectionSurface : public Behaviour {
 public:
  int ReflectLayers = 0;
  bool ReflectSkybox = false;
  Color ClearColor = Color::Gray;
  std::string TexturePropertyName = "_Reflection";
  float ClipPlaneOffset = 0.07f;
  FIELDS(Behaviour, ReflectLayers, ReflectSkybox, ClearColor, TexturePropertyName, ClipPlaneOffset)
  Vector3 LastCameraPosition;
  Ref<Camera> MirrorCamera;
  Ref<Material> TargetMaterial;

  static void SetupMirrorCamera(Camera& camera, int layers);
  static void SetupFlatCamera(Camera& camera);
  static Ref<RenderTexture> CreateHalfSizeTexture(const Camera& camera);
  static void UseReflectiveKeywords();
  static void UseSimpleKeywords();

  void Awake() override;
  void LateUpdate() override { renderedThisFrame.clear(); }
  bool RenderFor(const Ref<Camera>& camera);
  void OnSurfaceWillRender(const Ref<Transform>& surface, const Ref<Camera>& camera);

 private:
  Ref<Camera> CreateMirrorCamera(const Camera& camera) const;
  void RenderReflection(const Camera& camera, Camera& mirror);

  OrderedSet<Ref<Camera>> renderedThisFrame;
};

/// Moves the waves of a surface, and tells the two behaviours beside it when a camera is about to show it.
class WaterSurfaceDriver : public Behaviour, public CameraListener {
 public:
  Ref<ReflectionSurface> Reflection;
  Ref<WaterDepthQuality> DepthQuality;
  FIELDS(Behaviour, Reflection, DepthQuality)

  void CacheComponents();
  void Awake() override { CacheComponents(); }
  void Update() override;
  void OnWillRenderObject() override;
};

/// Tells the water beside it where the sun shines.
class WaterSunDirection : public Behaviour {
 public:
  Ref<Transform> Sun;
  FIELDS(Behaviour, Sun)
  Ref<WaterDepthQuality> QualityComponent;

  void Update() override;
};

/// The shape of a mesh before something bends it.
struct MeshSnapshot {
  Ref<platform::Mesh> Mesh;
  std::vector<Vector3> Vertices, Normals;

  explicit MeshSnapshot(const Ref<platform::Mesh>& mesh)
      : Mesh(mesh), Vertices(mesh->Vertices()), Normals(mesh->Normals()) {}
  void Restore() const;
};

}  // namespace game
