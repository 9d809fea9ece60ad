/*
 * Writes fixed shader settings and the bounds of each model into the materials of the outgoing and
 * the incoming model, on top of what the base sweep sets up.
 */
#include "extras/fx/vehicle_model/model_swap.h"

namespace game {

ModelSwapMaterialSetup::ModelSwapMaterialSetup() {
  DefaultDuration = DurationOverride = LoopDelay = 2;
  CycleTime = 1;
}

void ModelSwapMaterialSetup::Init(const SweepTarget& outgoing, const SweepTarget& incoming,
                                  const Ref<Transform>& soundParent) {
  MaterialSweep::Init(outgoing, incoming, soundParent);
  for (const Ref<Renderer>& renderer : {outgoing.Renderer, incoming.Renderer}) {
    // Local bounds do not change when the model moves, so they can be written once. The materials
    // of one renderer share the same bounds.
    Bounds bounds = renderer->LocalBounds();
    for (const Ref<Material>& material : renderer->Materials()) {
      ClearAngle(material);
      ApplySettings(material);
      ApplyBounds(material, bounds.Extents, bounds.Center);
    }
  }
}

void ModelSwapMaterialSetup::ApplySettings(const Ref<Material>& material) {
  static const std::pair<PropertyId, float> settings[] = {{"_SwapSize", 1.0f},    {"_SwapWidth", 1.0f},
                                                          {"_SwapStart", 0.0f},   {"_SwapEdge", 0.69f},
                                                          {"_SwapNoise", 0.125f}, {"_SwapStrength", 1.0f}};
  for (auto& [property, value] : settings) material->SetFloat(property, value);
}
void ModelSwapMaterialSetup::ApplyBounds(const Ref<Material>& material, const Vector3& extents, const Vector3& centre) {
  // The vectors travel as colours, with X, Y and Z in the red, green and blue channels: extents of
  // (2, 1, 3) become (2, 1, 3, 0).
  material->SetColor("_SwapExtents", Color(extents.X, extents.Y, extents.Z, 0));
  material->SetColor("_SwapCentre", Color(centre.X, centre.Y, centre.Z, 0));
}

}  // namespace game
