/*
 * Carries an input value through a model's curve to its paint fade and its listeners, and fills
 * the material lists of the hue cycles. The system sets the curve's result at once when an entity
 * has the holder, the input and the curve, then blends toward it in each frame. ValueFanOut drops
 * tiny changes and spreads the others to the renderer and the listeners, where
 * SignedGradientEffect picks an effect by sign.
 */
#include "fx/vehicle_model/hub/value_fan_out.h"

#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/groups.h"
#include "platform/machine/input.h"

namespace game {

REGISTER(FanOutHolder);
REGISTER(FanOutInput);
REGISTER(HueCycleHolder);
REGISTER(MaterialHolder);
REGISTER(CurveHolder);

void ValueFanOut::SetValue(float value) {
  // This also brings the per-frame blend to rest: at 0.02 s a frame, a gap below 0.005 gives a
  // step below 0.0001, which is dropped.
  if (!(std::fabs(Value - value) < 0.0001f)) Spread(value);
}
void ValueFanOut::Spread(float value) {
  Value = value;
  if (FadeRenderer) VehiclePaintUtil::SetFadeOnSharedMaterials(FadeRenderer, value);
  // Loops over a copy, so that a listener may change the list from within OnValue.
  for (const Ref<IValueListener>& listener : std::vector(Listeners)) {
    if (listener) listener->OnValue(value);
  }
}

void GradientParticleColour::SetColourByValue(float value) {
  // The sign only selects the effect, so -0.4 takes the same gradient position as 0.4.
  Particles->Main.StartColor.Color = Gradient.Evaluate(std::fabs(value));
}

void SignedGradientEffect::Start() {
  PositiveEffect = Spawn(PositivePrefab);
  NegativeEffect = Spawn(NegativePrefab);
  GetComponent<ValueFanOut>()->Listeners.push_back(Ref<IValueListener>(this));
}
Ref<GradientParticleColour> SignedGradientEffect::Spawn(const Ref<GameObject>& prefab) const {
  Ref<GameObject> effect = Object::Instantiate(prefab, EffectParent);
  effect->SetActive(false);
  return effect->GetComponent<GradientParticleColour>();
}
// Both comparisons are strict, so a value of 0 hides both effects.
void SignedGradientEffect::OnValue(float value) {
  ShowPositive(value);
  ShowNegative(value);
}
void SignedGradientEffect::Show(const Ref<GradientParticleColour>& effect, bool on, float value) {
  effect->GetGameObject()->SetActive(on);
  if (on) effect->SetColourByValue(value);
}

namespace {

/// Shows a value of an entity on its model.
class ValueFanOutSystem : public EntityLookup {
 public:
  struct CycleNode : Node {
    Has<HueCycleHolder> Holder;
  };
  struct MaterialNode : Node {
    Has<MaterialHolder> Holder;
  };
  struct HolderNode : Node {
    Has<FanOutHolder> Model;
  };
  struct ModelNode : HolderNode {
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
    On<&ValueFanOutSystem::WriteAgain>();
  }

  // Material and cycle belong to the same vehicle, and can be added in any order.
  void AddToHueCycle(ComponentAddedEvent&, MaterialNode& material,
                     Joined<VehicleGroupComponent, NodeList<CycleNode>> cycles) {
    for (CycleNode& cycle : cycles) cycle.Holder->Cycle->AddMaterial(material.Holder->Material);
  }
  // Covers materials that were there before the cycle; AddToHueCycle covers those that come after
  // it.
  void AddAllToHueCycle(ComponentAddedEvent&, CycleNode& cycle,
                        Joined<VehicleGroupComponent, NodeList<MaterialNode>> materials) {
    for (MaterialNode& node : materials) cycle.Holder->Cycle->AddMaterial(node.Holder->Material);
  }
  // Takes out one entry for each joined material and leaves other entries of the list alone.
  void RemoveFromHueCycle(ComponentRemovedEvent&, CycleNode& cycle,
                          Joined<VehicleGroupComponent, NodeList<MaterialNode>> materials) {
    auto& list = cycle.Holder->Cycle->Materials;
    for (MaterialNode& node : materials) {
      auto found = std::find(list.begin(), list.end(), node.Holder->Material);
      if (found != list.end()) list.erase(found);
    }
  }

  void SetFromCurve(ComponentAddedEvent&, ModelNode& node) { node.Model->FanOut->SetValue(node.Wanted()); }
  void BlendTowardCurve(FrameEvent& event, ModelNode& node) {
    ValueFanOut& shown = *node.Model->FanOut;
    // The frame time is the blend share: a frame of 0.02 s closes 2% of the remaining gap, so the
    // value slows down as it nears the target.
    shown.SetValue(Mathf::Lerp(shown.Value, node.Wanted(), event.DeltaTime));
  }
  void Reset(ComponentRemovedEvent&, ModelNode& node) {
    if (!node.Model->FanOut) return;
    node.Model->FanOut->SetValue(0);
    // SetValue ignores a value that is already within 0.0001 of 0. ResetValue skips that check, so
    // exactly 0 is written.
    node.Model->FanOut->ResetValue();
  }
  /// Writes the value again, because restored materials have an old value.
  void WriteAgain(MaterialArrayChangedEvent&, HolderNode& node) {
    // SetValue would drop the unchanged value, so this writes to the renderer directly. Listeners
    // are not called.
    const ValueFanOut& shown = *node.Model->FanOut;
    if (shown.FadeRenderer) VehiclePaintUtil::SetFadeOnSharedMaterials(shown.FadeRenderer, shown.Value);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, ValueFanOutSystem);

}  // namespace game
