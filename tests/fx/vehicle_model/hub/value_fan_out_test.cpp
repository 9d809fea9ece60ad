/*
 * One value travels from an entity's input through a curve to the fan-out component, which passes
 * it to the listeners on its object. Here the listener is an effect that picks one of two particle
 * prefabs by the sign of the value. The same component is driven directly, by the entity and by a
 * key.
 */
#include "fx/vehicle_model/hub/value_fan_out.h"

#include "extras/devtools/scene/effect_trials.h"
#include "fx/vehicle_model/object_modes.h"
#include "platform/machine/testing.h"

using namespace test;
using ValueFanOutTest = ObjectModesTest;

TEST_F(ValueFanOutTest, ValueIsPassedToMaterialsAndEffects) {
  auto colours = [](const char* name, const Color& color) {
    return GameObject::Prefab(name, [&](GameObject& object) {
      object.AddComponent<ParticleSystem>();
      object.AddComponent<GradientParticleColour>()->Gradient = {{{Color::Black, 0}, {color, 1}}, {{1, 0}}};
    });
  };
  Ref<SignedGradientEffect> effect = Make<SignedGradientEffect>("Model", [&](SignedGradientEffect& made) {
    made.GetGameObject()->AddComponent<ValueFanOut>();
    made.PositivePrefab = colours("Hot", Color::Red);
    made.NegativePrefab = colours("Cold", Color::Blue);
    made.EffectParent = made.GetTransform();
  });
  world.Frame();
  Ref<ValueFanOut> model = effect->GetComponent<ValueFanOut>();
  model->SetValue(-0.5f);
  EXPECT_TRUE(effect->NegativeEffect->GetGameObject()->ActiveSelf());
  EXPECT_FALSE(effect->PositiveEffect->GetGameObject()->ActiveSelf());
  // Half way from black to blue, as the size of the value is the place in the gradient.
  EXPECT_EQ(effect->NegativeEffect->Particles->Main.StartColor.Color, Color(0, 0, 0.5f));
  // Differs by only 0.00005, so the old value is kept.
  model->SetValue(-0.50005f);
  EXPECT_EQ(model->Value, -0.5f) << "no change worth telling";

  IEntity& entity = world.Engine().CreateEntity("Model");
  entity.AddComponent(Make<FanOutHolder>("Holder", [&](auto& holder) { holder.FanOut = model; }));
  entity.AddComponent(
      Make<CurveHolder>("Curve", [](auto& holder) { holder.Curve = AnimationCurve::Linear(0, 0, 10, 1); }));
  // The curve maps 0 to 10 onto 0 to 1, so 8 becomes 0.8.
  entity.AddComponentOf<FanOutInput>([](auto& input) { input.Value = 8; });
  EXPECT_FLOAT_EQ(model->Value, 0.8f);
  // Removing the input sets the value to 0 and tells the listeners, one of which no longer exists.
  Object::DestroyImmediate(effect);
  entity.RemoveComponentOf<FanOutInput>();
  EXPECT_EQ(model->Value, 0) << "a listener that has gone does no harm";

  Make<FanOutTestInput>("Keys", [&](auto& keys) { keys.Targets = {model}; });
  Press(KeyCode::KeypadPlus);
  for (int frame = 0; frame < 100; ++frame) world.Frame();
  EXPECT_NEAR(model->Value, 0.3f, 1e-4f);
}
