/*
 * Gives UI graphics their own material copies and drives one shader value on each, from an
 * animated number or from the alpha of the canvas groups above.
 */
#include "extras/fx/vehicle_model/materials/image_material.h"

#include "platform/graphics/material.h"

namespace game {

void ImageMaterialSync::Start() {
  SyncImage();
  // A copy, because writing to the shared material would change other graphics that use it.
  MaterialInstance = New<Material>(TargetImage->Material());
  TargetImage->SetMaterial(MaterialInstance);
  Animating = true;
  TargetImage->SetPreserveAspect(true);
}
void ImageMaterialSync::Update() {
  SyncImage();
  if (!Animating) return;
  // Written before the check, so the final 1 still reaches the material. Afterwards the animation
  // stays off, even if Value drops again.
  MaterialInstance->SetFloat(ValueName, std::min(Value, 1.0f));
  Animating = Value < 1;
}
void ImageMaterialSync::SyncImage() {
  if (TargetImage->Sprite() != SourceImage->Sprite()) TargetImage->SetSprite(SourceImage->Sprite());
  if (TargetImage->OverrideSprite() != SourceImage->OverrideSprite()) {
    TargetImage->SetOverrideSprite(SourceImage->OverrideSprite());
  }
  if (TargetImage->Type() != SourceImage->Type()) TargetImage->SetType(SourceImage->Type());
}

void CanvasAlphaMaterial::Awake() {
  CanvasGroups = GetComponentsInParent<CanvasGroup>();
  Ref<Graphic> graphic = GetComponent<Graphic>();
  Material = New<platform::Material>(graphic->Material());
  graphic->SetMaterial(Material);
}
void CanvasAlphaMaterial::Apply() {
  float alpha = 1;
  // Nested groups multiply: two alphas of 0.5 give 0.25 and write 0.75. The groups are collected
  // once in Awake, so later changes of parent go unnoticed.
  for (const Ref<CanvasGroup>& group : CanvasGroups) alpha *= group->Alpha;
  Material->SetFloat(ValueName, 1 - alpha);
}

}  // namespace game
