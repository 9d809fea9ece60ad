#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// On the prefab of a paint: how it changes the material of a vehicle part. With HueCycleMaterials, its colour changes
/// continuously.
class VehiclePaint : public Behaviour, public IComponent {
 public:
  Color32 Color;
  Ref<Texture> PatternTexture;
  int IntValue = 0;
  Ref<Texture> SecondTexture;
  float SecondTextureFloat = 0, Float = 0;
  bool HasOptionalFloatA = false;
  float OptionalFloatA = 0;
  bool HasOptionalFloatB = false;
  float OptionalFloatB = 0;
  bool HasExtra = false;
  platform::Color ExtraColor;
  float ExtraFloat = 0;
  FIELDS(Behaviour, Color, PatternTexture, IntValue, SecondTexture, SecondTextureFloat, Float, HasOptionalFloatA,
         OptionalFloatA, HasOptionalFloatB, OptionalFloatB, HasExtra, ExtraColor, ExtraFloat)
};
/// On the paint of a turret: the turret uses the hull's paint.
struct SharedPaintMarker : Behaviour {};

// Components on the models of hulls and turrets.
struct HullPartMarker : Behaviour {};
struct TurretPartMarker : Behaviour {};

/// Finds the renderers of vehicle parts by the paths of their objects.
struct VehiclePartRenderers {
  static constexpr std::string_view Path = "Model", HullPath = "Hull", TurretPath = "Turret";
  static Ref<Renderer> FindByPath(const Ref<GameObject>& model);
  static Ref<Renderer> FindInPartA(const Ref<GameObject>& hull);
  static Ref<Renderer> FindInPartB(const Ref<GameObject>& turret);
};

/// Paints vehicle parts. Finds their materials by parts of their names, ignoring case.
struct VehiclePaintUtil {
  static constexpr std::string_view PaintFragment = "paint";  // part of the name of the painted material
  static constexpr std::string_view AttachedFadeFragment = "hullfade", PartFadeFragment = "turretfade";
  static constexpr std::string_view TrackFragment = "track", SideFragment = "side";

  static void ApplyPaintToParts(const Ref<Renderer>& hull, const Ref<Renderer>& turret,
                                const Ref<VehiclePaint>& hullPaint, const Ref<VehiclePaint>& turretPaint);
  static void ApplyPaint(const Ref<Renderer>& renderer, const VehiclePaint& paint);

  // Returns the first material if no name contains `PaintFragment`.
  static Ref<Material> FindPaintMaterial(const Ref<Renderer>& renderer);
  static Ref<Material> FindPartFadeMaterial(const Ref<Renderer>& renderer) {
    return FindByFragment(renderer, PartFadeFragment);
  }
  static Ref<Material> FindAttachedFadeMaterial(const Ref<Renderer>& renderer) {
    return FindByFragment(renderer, AttachedFadeFragment);
  }
  static Ref<Material> FindMaterialByFragment3(const Ref<Renderer>& renderer) {
    return FindByFragment(renderer, TrackFragment);
  }
  // Returns the material with the colour of the vehicle's side.
  static Ref<Material> FindSideMaterial(const Ref<Renderer>& renderer) {
    return FindByFragment(renderer, SideFragment);
  }
  static bool IsPaintMaterial(const Ref<Material>& material) { return NameContains(material, PaintFragment); }
  static bool IsTrackMaterial(const Ref<Material>& material) { return NameContains(material, TrackFragment); }
  static bool NameContains(const Ref<Material>& material, std::string_view text);

  // Read and change the strength of the effect that the materials show.
  static float GetEffectFloat(const Ref<Renderer>& renderer);
  static void SetEffectFloat(const Ref<Material>& material, float value);
  static void SetEffectFloatOnAll(const std::vector<Ref<Material>>& materials, float value);  // clamps to 0..1
  static void SetEffectFloatOnRenderer(const Ref<Renderer>& renderer, float value);           // clamps to 0..1

  /// Changes paint and tracks on all objects that share the renderer's materials.
  static void SetFadeOnSharedMaterials(const Ref<Renderer>& renderer, float value);
  static bool IsFadePropertyColour(const Ref<Material>& material);

 private:
  static Ref<Material> FindByFragment(const Ref<Renderer>& renderer, std::string_view fragment);
};

}  // namespace game
