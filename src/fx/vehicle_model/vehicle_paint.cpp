/*
 * Finds the renderers of hull and turret and copies a VehiclePaint to one material of each.
 * ApplyPaintToParts decides whose paint the turret gets, and ApplyPaint then writes to the
 * material that FindPaintMaterial picks. Markers, paths and paints have to exist; only a missing
 * material is passed over.
 */
#include "fx/vehicle_model/vehicle_paint.h"

namespace game {

static Ref<Renderer> RendererAt(const Ref<Transform>& model, std::string_view path) {
  return model->Find(path)->GetComponent<Renderer>();
}
Ref<Renderer> VehiclePartRenderers::FindByPath(const Ref<GameObject>& model) {
  return RendererAt(model->GetTransform(), Path);
}
Ref<Renderer> VehiclePartRenderers::FindInPartA(const Ref<GameObject>& hull) {
  return RendererAt(hull->GetComponentInChildren<HullPartMarker>()->GetTransform(), HullPath);
}
Ref<Renderer> VehiclePartRenderers::FindInPartB(const Ref<GameObject>& turret) {
  return RendererAt(turret->GetComponentInChildren<TurretPartMarker>()->GetTransform(), TurretPath);
}

void VehiclePaintUtil::ApplyPaintToParts(const Ref<Renderer>& hull, const Ref<Renderer>& turret,
                                         const Ref<VehiclePaint>& hullPaint, const Ref<VehiclePaint>& turretPaint) {
  ApplyPaint(hull, *hullPaint);
  // With the marker, the values in the turret's own paint are ignored.
  ApplyPaint(turret, turretPaint->GetComponent<SharedPaintMarker>() ? *hullPaint : *turretPaint);
}

Ref<Material> VehiclePaintUtil::FindPaintMaterial(const Ref<Renderer>& renderer) {
  // Names are lowered before the search, so PaintFragment has to be in lower case. Empty slots are
  // skipped, the first match wins, and without one the renderer's main material is used.
  for (const Ref<Material>& material : renderer->Materials()) {
    if (material && ToLower(material->Name()).find(PaintFragment) != std::string::npos) return material;
  }
  return renderer->Material();
}

void VehiclePaintUtil::ApplyPaint(const Ref<Renderer>& renderer, const VehiclePaint& paint) {
  Ref<Material> material = FindPaintMaterial(renderer);
  if (!material) return;
  material->EnableKeyword("PAINT");
  material->SetColor("_PaintColor", paint.Color);
  material->SetTexture("_PaintPattern", paint.PatternTexture);
  material->SetFloat("_PaintFloat", paint.Float);
  material->SetFloat("_PaintInt", static_cast<float>(paint.IntValue));
  bool hasSecond = static_cast<bool>(paint.SecondTexture);
  material->SetTexture("_PaintSecond", paint.SecondTexture);
  material->SetFloat("_PaintSecondFloat", hasSecond ? paint.SecondTextureFloat : 1);
  material->SetFloat("_PaintSecondOn", hasSecond ? 1 : 0);
  // An optional value that is not set is written as -1, so one from an earlier paint does not
  // remain.
  material->SetFloat("_PaintOptionalA", paint.HasOptionalFloatA ? paint.OptionalFloatA : -1);
  material->SetFloat("_PaintOptionalB", paint.HasOptionalFloatB ? paint.OptionalFloatB : -1);
  if (!paint.HasExtra) return;
  material->SetFloat("_PaintExtra", paint.ExtraFloat);
  material->SetColor("_PaintExtraColor", paint.ExtraColor);
}

}  // namespace game
