/*
 * Writes the values of a paint into the materials of vehicle parts, and later changes the effect
 * and fade values in those materials. A renderer is first looked up below a hull or turret; its
 * paint material is then picked by name, and the paint's fields become shader properties. Nothing
 * is kept between calls: the state lives in the materials, so a renderer that gets other materials
 * shows the paint only after it is applied again.
 */
#include "fx/vehicle_model/materials/vehicle_paint.h"

#include "fx/vehicle_model/materials/hue_cycle.h"
#include "fx/vehicle_model/materials/renderer_materials.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "render/materials/paint_shader.h"

namespace game {

REGISTER(VehiclePaint);

// A rigid MeshRenderer wins if the object has one; otherwise the result is its
// SkinnedMeshRenderer. There must be an object at `path`.
static Ref<Renderer> RendererAt(const Ref<Transform>& model, std::string_view path) {
  Ref<Transform> part = model->Find(path);
  if (Ref<MeshRenderer> rigid = part->GetComponent<MeshRenderer>()) return rigid;
  return part->GetComponent<SkinnedMeshRenderer>();
}
Ref<Renderer> VehiclePartRenderers::FindByPath(const Ref<GameObject>& model) {
  return RendererAt(model->GetTransform(), Path);
}
Ref<Renderer> VehiclePartRenderers::FindInPartA(const Ref<GameObject>& hull) {
  return RendererAt(hull->GetComponentInChildren<HullPartMarker>(true)->GetTransform(), HullPath);
}
Ref<Renderer> VehiclePartRenderers::FindInPartB(const Ref<GameObject>& turret) {
  return RendererAt(turret->GetComponentInChildren<TurretPartMarker>(true)->GetTransform(), TurretPath);
}

void VehiclePaintUtil::ApplyPaintToParts(const Ref<Renderer>& hull, const Ref<Renderer>& turret,
                                         const Ref<VehiclePaint>& hullPaint, const Ref<VehiclePaint>& turretPaint) {
  ApplyPaint(hull, *hullPaint);
  ApplyPaint(turret, turretPaint->GetComponent<SharedPaintMarker>() ? *hullPaint : *turretPaint);
}

void VehiclePaintUtil::ApplyPaint(const Ref<Renderer>& renderer, const VehiclePaint& paint) {
  using Ids = PaintShaderIds;
  Ref<Material> material = FindPaintMaterial(renderer);
  if (!material) return;
  if (Ref<HueCycleMaterials> cycle = paint.GetComponent<HueCycleMaterials>()) cycle->AddMaterial(material);
  material->EnableKeyword(Ids::PaintKeyword);
  material->SetColor(Ids::PaintColor, paint.Color);
  material->SetTexture(Ids::PatternTexture, paint.PatternTexture);
  material->SetFloat(Ids::PaintFloat, paint.Float);
  material->SetFloat(Ids::PaintIntValue, static_cast<float>(paint.IntValue));
  bool hasSecond = static_cast<bool>(paint.SecondTexture);
  material->SetTexture(Ids::SecondTexture, paint.SecondTexture);
  // Without a second texture this value is fixed at 1 and the switch below at 0, whatever
  // SecondTextureFloat holds. Writing them also replaces the values of an earlier paint.
  material->SetFloat(Ids::SecondTextureFloat, hasSecond ? paint.SecondTextureFloat : 1);
  material->SetFloat(Ids::SecondTextureOn, hasSecond ? 1 : 0);
  // -1 stands for a value that the paint does not have, so a real 0 stays distinct from an absent
  // one.
  material->SetFloat(Ids::OptionalFloatA, paint.HasOptionalFloatA ? paint.OptionalFloatA : -1);
  material->SetFloat(Ids::OptionalFloatB, paint.HasOptionalFloatB ? paint.OptionalFloatB : -1);
  // Without extras the material keeps the extra values that it already has.
  if (!paint.HasExtra) return;
  material->SetFloat(Ids::ExtraFloat, paint.ExtraFloat);
  material->SetColor(Ids::ExtraColor, paint.ExtraColor);
}

Ref<Material> VehiclePaintUtil::FindByFragment(const Ref<Renderer>& renderer, std::string_view fragment) {
  for (const Ref<Material>& material : renderer->Materials()) {
    if (material && NameContains(material, fragment)) return material;
  }
  return {};
}
Ref<Material> VehiclePaintUtil::FindPaintMaterial(const Ref<Renderer>& renderer) {
  Ref<Material> painted = FindByFragment(renderer, PaintFragment);
  return painted ? painted : renderer->Material();
}
bool VehiclePaintUtil::NameContains(const Ref<Material>& material, std::string_view text) {
  // Only the name is put in lower case, so `text` must be in lower case already: "Hull_Paint"
  // matches "paint", but "Paint" matches nothing.
  return ToLower(material->Name()).find(text) != std::string::npos;
}

float VehiclePaintUtil::GetEffectFloat(const Ref<Renderer>& renderer) {
  return renderer->Material()->GetFloat(PaintShaderIds::EffectFloat);
}
void VehiclePaintUtil::SetEffectFloat(const Ref<Material>& material, float value) {
  material->SetFloat(PaintShaderIds::EffectFloat, value);
}
void VehiclePaintUtil::SetEffectFloatOnAll(const std::vector<Ref<Material>>& materials, float value) {
  // SetEffectFloat writes the value as it is, so the limit is applied here: 1.5 becomes 1 and -0.2
  // becomes 0.
  for (const Ref<Material>& material : materials) SetEffectFloat(material, Mathf::Clamp01(value));
}
void VehiclePaintUtil::SetEffectFloatOnRenderer(const Ref<Renderer>& renderer, float value) {
  SetEffectFloatOnAll(renderer->Materials(), value);
}

void VehiclePaintUtil::SetFadeOnSharedMaterials(const Ref<Renderer>& renderer, float value) {
  for (const Ref<Material>& material : renderer->SharedMaterials()) {
    if (!IsPaintMaterial(material) && !IsTrackMaterial(material)) continue;
    // The property of this name can be a colour in some materials, and a float must not be written
    // to those.
    if (!material->HasProperty(PaintShaderIds::FadeProgress) || IsFadePropertyColour(material)) continue;
    material->SetFloat(PaintShaderIds::FadeProgress, value);
  }
}
bool VehiclePaintUtil::IsFadePropertyColour(const Ref<Material>& material) {
  return MaterialHelpers::HasPropertyOfKind(material, PaintShaderIds::FadeProgress, true);
}

}  // namespace game
