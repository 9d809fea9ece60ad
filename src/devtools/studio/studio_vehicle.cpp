/*
 * Builds the shown vehicle from two prefabs and a paint, and steps through the catalogue to
 * replace them. VehicleSelector keeps the indices and passes the chosen item to StudioVehicle,
 * which spawns the part, puts the mounted part at the base's marker and paints both.
 */
#include "devtools/studio/studio_vehicle.h"

#include "model/vehicle/model_objects.h"

namespace game {

// Both parts must exist before they are mounted and painted. Build does not destroy earlier parts;
// that is done by the Replace methods.
void StudioVehicle::Build(const Ref<GameObject>& base, const Ref<GameObject>& mounted, const Ref<VehiclePaint>& paint) {
  SpawnBase(base);
  SpawnMounted(mounted);
  MountParts();
  ApplyPaint(paint);
}

void StudioVehicle::ReplaceBase(const Ref<GameObject>& prefab) {
  Destroy(BasePart);
  SpawnBase(prefab);
  // The new base can have its marker elsewhere, and its renderers do not have the current paint
  // yet.
  MountParts();
  ApplyPaint(Paint);
}

void StudioVehicle::ReplaceMounted(const Ref<GameObject>& prefab) {
  Destroy(MountedPart);
  SpawnMounted(prefab);
  MountParts();
  ApplyPaint(Paint);
}

void StudioVehicle::ApplyPaint(const Ref<VehiclePaint>& paint) {
  Paint = paint;
  // A null paint is remembered too, but the parts keep their present look.
  if (!Paint) return;
  VehiclePaintUtil::ApplyPaint(VehiclePartRenderers::FindInPartA(BasePart), *Paint);
  VehiclePaintUtil::ApplyPaint(VehiclePartRenderers::FindInPartB(MountedPart), *Paint);
}

Ref<GameObject> StudioVehicle::Spawn(const Ref<GameObject>& prefab) const {
  Ref<GameObject> part = Instantiate(prefab, GetTransform());
  part->GetTransform()->SetLocalPosition(Vector3::Zero);
  part->GetTransform()->SetLocalRotation(Quaternion::Identity);
  return part;
}

void StudioVehicle::MountParts() const {
  // The argument true includes inactive objects, so the marker is also found while the base part
  // is hidden.
  const Ref<MountPointMarker> mount = BasePart->GetComponentInChildren<MountPointMarker>(true);
  MountedPart->GetTransform()->SetPosition(mount->GetTransform()->Position());
}

void VehicleSelector::Apply() { Vehicle->Build(CurrentBase(), CurrentMounted(), CurrentPaint()); }

void VehicleSelector::StepBase(Step step) {
  // Both steps wrap around: with 3 parts, next goes from 2 to 0 and previous from 0 to 2.
  BaseIndex = step(BaseIndex, static_cast<int>(Catalogue->BaseParts.size()));
  Vehicle->ReplaceBase(CurrentBase());
}

void VehicleSelector::StepMounted(Step step) {
  MountedIndex = step(MountedIndex, static_cast<int>(Catalogue->MountedParts.size()));
  Vehicle->ReplaceMounted(CurrentMounted());
}

void VehicleSelector::StepPaint(Step step) {
  PaintIndex = step(PaintIndex, static_cast<int>(Catalogue->PaintList.size()));
  Vehicle->ApplyPaint(CurrentPaint());
}

// If both parts are hidden, as SelectView does for another object, no branch applies and they stay
// hidden.
void VehicleSelector::CyclePartVisibility() {
  if (BaseVisible() && MountedVisible()) {
    Vehicle->BasePart->SetActive(false);
  } else if (MountedVisible()) {
    Vehicle->BasePart->SetActive(true);
    Vehicle->MountedPart->SetActive(false);
  } else if (BaseVisible()) {
    SetPartsVisible(true);
  }
}

void VehicleSelector::SetPartsVisible(bool visible) {
  Vehicle->BasePart->SetActive(visible);
  Vehicle->MountedPart->SetActive(visible);
}

}  // namespace game
