/*
 * Drives two displays of a model from its entity. The input value passes through the model's curve
 * to the value fan-out: at once when the model appears, then gradually on each frame. Separately,
 * materials and hue cycles of the same vehicle group are brought together, whichever is added
 * first, and the materials are taken out again when the cycle's node goes.
 */
#include "framework/system.h"
#include "fx/vehicle_model/hub/fan_out_holders.h"
#include "model/groups.h"

namespace game {

REGISTER(FanOutHolder);
REGISTER(FanOutInput);
REGISTER(HueCycleHolder);
REGISTER(MaterialHolder);
REGISTER(CurveHolder);

namespace {

/// Lets models show a value of their entity.
class ValueFanOutSystem : public EntityLookup {
 public:
  struct CycleNode : Node {
    Has<HueCycleHolder> Holder;
  };
  struct MaterialNode : Node {
    Has<MaterialHolder> Holder;
  };
  struct ModelNode : Node {
    Has<FanOutHolder> Model;
    Has<FanOutInput> Input;
    Has<CurveHolder> Curve;

    float Wanted() const { return Curve->Evaluate(Input->Value); }
  };

  ValueFanOutSystem() {
    On<&ValueFanOutSystem::AddAllToHueCycle>();
    On<&ValueFanOutSystem::AddToHueCycle>();
    On<&ValueFanOutSystem::RemoveFromHueCycle>();
    On<&ValueFanOutSystem::SetFromCurve>();
    On<&ValueFanOutSystem::BlendTowardCurve>();
    On<&ValueFanOutSystem::Reset>();
  }

  // Both are parts of one vehicle, and either can come first.
  void AddToHueCycle(ComponentAddedEvent&, MaterialNode& material,
                     Joined<VehicleGroupComponent, NodeList<CycleNode>> cycles) {
    for (CycleNode& cycle : cycles) cycle.Holder->Cycle->AddMaterial(material.Holder->Material);
  }
  void AddAllToHueCycle(ComponentAddedEvent&, CycleNode& cycle,
                        Joined<VehicleGroupComponent, NodeList<MaterialNode>> materials) {
    for (MaterialNode& node : materials) cycle.Holder->Cycle->AddMaterial(node.Holder->Material);
  }
  void RemoveFromHueCycle(ComponentRemovedEvent&, CycleNode& cycle,
                          Joined<VehicleGroupComponent, NodeList<MaterialNode>> materials) {
    // A reference, so that erasing changes the cycle's own list.
    auto& list = cycle.Holder->Cycle->Materials;
    for (MaterialNode& node : materials) {
      auto found = std::find(list.begin(), list.end(), node.Holder->Material);
      // A material that is not in the list is skipped, since erasing at end() is undefined.
      if (found != list.end()) list.erase(found);
    }
  }

  // Sets the value without blending, so a new model does not start with a visible sweep from its
  // old value.
  void SetFromCurve(ComponentAddedEvent&, ModelNode& node) { node.Model->FanOut->SetValue(node.Wanted()); }
  void BlendTowardCurve(FrameEvent& event, ModelNode& node) {
    ValueFanOut& shown = *node.Model->FanOut;
    // Closes a share of the gap equal to the frame time, so the value slows down as it gets near.
    // With a frame of 0.02 s, a shown value of 0 and a wanted value of 10, the next value is 0.2.
    shown.SetValue(Mathf::Lerp(shown.Value, node.Wanted(), event.DeltaTime));
  }
  void Reset(ComponentRemovedEvent&, ModelNode& node) {
    // The fan-out can be gone before the entity's node is removed.
    if (!node.Model->FanOut) return;
    node.Model->FanOut->SetValue(0);
    node.Model->FanOut->ResetValue();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, ValueFanOutSystem);

}  // namespace game
