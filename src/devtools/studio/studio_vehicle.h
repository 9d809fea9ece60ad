#pragma once

#include "fx/vehicle_model/materials/vehicle_paint.h"

namespace game {

/// Lists the parts and paints that the studio can show.
class StudioCatalogue : public Behaviour {
 public:
  std::vector<Ref<GameObject>> MountedParts, BaseParts;  // prefabs
  std::vector<Ref<VehiclePaint>> PaintList;
  FIELDS(Behaviour, MountedParts, BaseParts, PaintList)
};

/// Shows a base part with another part mounted on it, both in one paint. Owns the parts, but not the paint.
class StudioVehicle : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<GameObject> BasePart, MountedPart;
  Ref<VehiclePaint> Paint;

  void Build(const Ref<GameObject>& base, const Ref<GameObject>& mounted, const Ref<VehiclePaint>& paint);
  void ReplaceBase(const Ref<GameObject>& prefab);
  void ReplaceMounted(const Ref<GameObject>& prefab);
  void ApplyPaint(const Ref<VehiclePaint>& paint);
  void SetPaint(const Ref<VehiclePaint>& paint) { ApplyPaint(paint); }

 private:
  void SpawnBase(const Ref<GameObject>& prefab) { BasePart = Spawn(prefab); }
  void SpawnMounted(const Ref<GameObject>& prefab) { MountedPart = Spawn(prefab); }
  Ref<GameObject> Spawn(const Ref<GameObject>& prefab) const;
  void MountParts() const;
};

/// Steps through the lists of the catalogue, and shows the selected parts and paint on the vehicle.
class VehicleSelector : public Behaviour {
 public:
  int MountedIndex = 0, BaseIndex = 0, PaintIndex = 0;
  Ref<StudioCatalogue> Catalogue;
  Ref<StudioVehicle> Vehicle;
  FIELDS(Behaviour, MountedIndex, BaseIndex, PaintIndex, Catalogue, Vehicle)

  void Apply();
  void NextBase() { StepBase(&NextIndex); }
  void PreviousBase() { StepBase(&PreviousIndex); }
  void NextMounted() { StepMounted(&NextIndex); }
  void PreviousMounted() { StepMounted(&PreviousIndex); }
  void NextPaint() { StepPaint(&NextIndex); }
  void PreviousPaint() { StepPaint(&PreviousIndex); }

  std::string BaseName() const { return CurrentBase()->Name(); }
  std::string MountedName() const { return CurrentMounted()->Name(); }
  const Ref<VehiclePaint>& CurrentPaint() const { return At(Catalogue->PaintList, PaintIndex); }

  void CyclePartVisibility();  // shows both parts, then only the mounted part, then only the base part
  void SetPartsVisible(bool visible);
  bool BaseVisible() const { return Vehicle->BasePart->ActiveSelf(); }
  bool MountedVisible() const { return Vehicle->MountedPart->ActiveSelf(); }

  static int NextIndex(int index, int count) { return index < count - 1 ? index + 1 : 0; }
  static int PreviousIndex(int index, int count) { return index <= 0 ? count - 1 : index - 1; }

 private:
  using Step = int (*)(int index, int count);

  const Ref<GameObject>& CurrentBase() const { return At(Catalogue->BaseParts, BaseIndex); }
  const Ref<GameObject>& CurrentMounted() const { return At(Catalogue->MountedParts, MountedIndex); }
  void StepBase(Step step);
  void StepMounted(Step step);
  void StepPaint(Step step);
};

}  // namespace game
