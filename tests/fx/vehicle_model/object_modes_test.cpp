// Objects that appear in another way for a while, and values that their looks follow.

#include "battle/camera/camera_component.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/muzzle_points.h"
#include "devtools/scene/effect_trials.h"
#include "fx/hits/hit_flash.h"
#include "fx/quality_effects.h"
#include "fx/screen/damage_screen.h"
#include "fx/vehicle_model/hub/value_fan_out.h"
#include "fx/vehicle_model/materials/appearance_mode.h"
#include "fx/vehicle_model/materials/shader_overrides.h"
#include "fx/vehicle_model/materials/transparency_fade.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/model_world.h"
#include "model/options/game_settings.h"
#include "model/vehicle/model_objects.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "render/camera/appearance_camera_hook.h"
#include "render/camera/render_scale_camera.h"
#include "render/materials/material_events.h"
#include "render/materials/paint_shader.h"
#include "render/postfx/post_fx_driver.h"

using namespace test;

namespace {

// The unnamed namespace keeps this fixture local to the file. object_modes.h has a class of the
// same name in the namespace test; including it here would make the name ambiguous.
class ObjectModesTest : public ModelTest {
 protected:
  ObjectModesTest()
      : ModelTest({"AppearanceModeSystem", "TransparencyFadeSystem", "DamageScreenSystem", "ValueFanOutSystem",
                   "ShaderOverrideCountSystem", "HitFadeSystem"}) {}
};

}  // namespace

// Two routes lead to a material: a tracked renderer, where the material must have the normal
// shader, and a TransparentAppearanceMaterial, whose material is taken although its shader is
// another one.
TEST_F(ObjectModesTest, HiddenThingsAppearAroundTheMuzzleThatLooksForThem) {
  Ref<AppearanceCameraHook> camera = MainCamera()->GetGameObject()->AddComponent<AppearanceCameraHook>();
  Ref<Shader> normal = NewShader("Normal"), special = NewShader("Special");
  Ref<Renderer> wall = NewRenderer("Wall", 2);
  wall->Materials()[0]->SetShader(normal);
  Ref<Material> first = wall->Materials()[0], other = wall->Materials()[1], smoke = NewMaterial();
  world.Engine().CreateEntity("Wall").AddComponentOf<TrackedObjectsComponent>([&](auto& map) { map.Objects = {wall}; });
  world.Engine().CreateEntity("Smoke").AddComponent(
      Make<TransparentAppearanceMaterial>("Smoke", [&](auto& look) { look.Material = smoke; }));

  IEntity& weapon = world.Engine().CreateEntity("Weapon");
  weapon.AddComponent(Make<AppearanceModeSettings>("Settings", [&](auto& settings) {
    settings.StartValue = 2;
    settings.ValueScale = 1.5f;
    settings.NormalShaderA = normal;
    settings.SpecialShaderA = special;
  }));
  weapon.AddComponent(Make<MuzzlePoints>("Muzzles", [](auto& muzzles) {
    muzzles.Points = {muzzles.GetTransform()};
    muzzles.GetTransform()->SetPosition({1, 2, 3});
  }));
  weapon.AddComponentOf<AppearanceParameter>();
  weapon.AddComponentOf<AppearanceProgress>([](auto& progress) { progress.Range = 20, progress.Progress = 5; });
  // The mode is switched on last: settings, muzzle, parameter and progress are on the weapon by
  // now, and the results are read with no frame between.
  weapon.AddComponentOf<AppearanceModeOn>();
  EXPECT_EQ(first->Shader(), special);
  EXPECT_EQ(first->RenderQueue(), 3500);
  EXPECT_EQ(first->GetColor("_RevealCentre"), Color(1, 2, 3, 0));
  // The range is 20 * 1.5 = 30. The radius grows from StartValue to that range, and 5 of 20 is a
  // quarter of the way, so it is 2 + (30 - 2) * 0.25 = 9.
  EXPECT_EQ(first->GetFloat("_RevealRange"), 30);
  EXPECT_EQ(first->GetFloat("_RevealRadius"), 2 + 28 * 0.25f);
  EXPECT_EQ(other->GetFloat("_RevealRange"), 0) << "neither of the two shaders";
  EXPECT_EQ(smoke->GetFloat("_RevealRange"), 30);
  EXPECT_EQ(camera->Weight, 0);

  // Leaving the mode has to undo the shader and the queue, and the camera's weight goes from 0 to
  // 1.
  weapon.RemoveComponentOf<AppearanceModeOn>();
  EXPECT_EQ(first->Shader(), normal);
  EXPECT_EQ(first->RenderQueue(), 2000);
  EXPECT_EQ(smoke->RenderQueue(), 3100);
  EXPECT_EQ(camera->Weight, 1);
}

// The fade components go on the hull but the checks look at the turret, which follows because it
// joined the hull's group.
TEST_F(ObjectModesTest, AFadedObjectComesBackWithItsOldQueues) {
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  // A queue of its own shows that the old value is remembered and not replaced by a common
  // default.
  MaterialOf(turret).SetRenderQueue(2100);
  VehiclePaintUtil::SetEffectFloat(Ref<Material>(&MaterialOf(hull)), 0.8f);
  auto effect = [&] { return MaterialOf(turret).GetFloat(PaintShaderIds::EffectFloat); };
  auto isShown = [&] { return turret.GetComponentOf<PartRendererComponent>().Renderer->Enabled; };
  hull.AddComponentOf<FadeRenderQueue>();
  hull.AddComponentOf<FadeRange>([](auto& range) { range.Full = 4; });
  hull.AddComponentOf<FadeInSpeed>();
  auto& progress = hull.AddComponentOf<FadeOutProgress>();
  EXPECT_EQ(MaterialOf(turret).RenderQueue(), 3000);
  progress.Amount = 2;
  world.Frame();
  // The hull's 0.8 is the starting value and 2 of 4 is half way, so 0.8 * (1 - 2 / 4) = 0.4.
  EXPECT_FLOAT_EQ(effect(), 0.4f);
  progress.Amount = 4;
  world.Frame();
  // At the full amount the renderer is switched off.
  EXPECT_FALSE(isShown());

  hull.RemoveComponentOf<FadeOutProgress>();
  // 16 steps make exactly 0.25 s, and 0.4 + 2 * 0.25 = 0.9.
  Run(0.25f);
  EXPECT_TRUE(isShown());
  EXPECT_NEAR(effect(), 0.9f, 0.05f) << "2 per second, from the 0.4 that was written last";
  // Another 0.3 s would lead to about 1.5, so this shows that the value stops at 1. The queue from
  // before the fade must be back by then.
  Run(0.3f);
  EXPECT_EQ(effect(), 1);
  EXPECT_EQ(MaterialOf(turret).RenderQueue(), 2100);

  hull.AddComponentOf<FadeOutProgress>().Amount = 2;
  world.Frame();
  hull.RemoveComponentOf<FadeOutProgress>();
  world.Frame();
  hull.AddComponentOf<FadeOutProgress>().Amount = 4;
  // 0.6 s at 2 per second is enough for a full return, so a fade-in that was still running would
  // have shown the turret again.
  Run(0.6f);
  EXPECT_FALSE(isShown()) << "it turned round on its way back";
  EXPECT_EQ(MaterialOf(turret).RenderQueue(), 3000);
}

TEST_F(ObjectModesTest, TheScreenShowsNoDamageThatIsUnknownOrUnwanted) {
  IEntity& options = world.Options();
  auto& wish = options.AddComponentOf<ScreenEffectOptions>();
  auto addCamera = [&]() -> IEntity& {
    IEntity& camera = world.Engine().CreateEntity("Camera");
    camera.AddComponentOf<CameraComponent>([&](auto& view) { view.Camera = MainCamera(); });
    camera.AddComponent(
        Make<DamageScreenSettings>("Damage", [&](auto& look) { look.MaterialTemplate = NewMaterial(); }));
    return camera;
  };
  IEntity& camera = addCamera();
  IEntity& tank = world.Engine().CreateEntity("Tank");
  tank.AddComponentOf<HealthRangeComponent>();
  tank.AddComponentOf<HealthComponent>();
  tank.AddComponentOf<DriveInputComponent>();
  // HealthRangeComponent is left as it was created, so the event comes before the range has been
  // filled in.
  HealthChangedEvent event;
  tank.ScheduleEvent(event);
  EXPECT_EQ(camera.GetComponentOf<DamageScreenComponent>().Target, 0) << "the full health is not known yet";
  // The changed wish is checked on a new camera, which must not get the component at all.
  wish.ScreenEffectEnabled = false;
  EXPECT_FALSE(addCamera().HasComponentOf<DamageScreenComponent>());
}

TEST_F(ObjectModesTest, AnObjectFadesWithItsDistance) {
  world.Engine().CreateEntity("Camera").AddComponentOf<CameraComponent>([](auto& view) { view.Camera = MainCamera(); });
  Ref<Renderer> look = NewRenderer("Mast");
  IEntity& mast = world.Engine().CreateEntity("Mast");
  mast.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = look->GetGameObject(); });
  mast.AddComponentOf<RendererHolder>([&](auto& holder) { holder.Renderer = look; });
  mast.AddComponent(Make<DistanceFade>("Fade", [](DistanceFade& fade) {
    fade.Start = 10;
    fade.Range = 5;
  }));
  // With the camera at the origin, the distance is z. Up to 10 the object is opaque and over the
  // next 5 it fades, so 12.5 gives 1 - 2.5 / 5 = 0.5. 20 is past the end at 15, where the renderer
  // is off as well.
  for (auto [distance, alpha] : {std::pair(9.0f, 1.0f), {12.5f, 0.5f}, {20.0f, 0.0f}}) {
    look->GetTransform()->SetPosition({0, 0, distance});
    world.Frame();
    EXPECT_NEAR(VehiclePaintUtil::GetEffectFloat(look), alpha, 1e-5f);
    EXPECT_EQ(look->Enabled, alpha > 0);
  }
}

TEST_F(ObjectModesTest, OneValueReachesMaterialsAndSignedEffects) {
  auto colours = [](const char* name, const Color& color) {
    return GameObject::Prefab(name, [&](GameObject& object) {
      object.AddComponent<ParticleSystem>();
      // The gradient runs from black at 0 to the colour at 1, so the colour that is shown tells
      // how large the value is.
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
  // The sign chooses the effect and the size chooses the place on the gradient: half way from
  // black to blue is a blue of 0.5.
  EXPECT_EQ(effect->NegativeEffect->Particles->Main.StartColor.Color, Color(0, 0, 0.5f));
  // A step of 0.00005 is too small to be passed on, and the old value is kept.
  model->SetValue(-0.50005f);
  EXPECT_EQ(model->Value, -0.5f) << "no change worth telling";

  IEntity& entity = world.Engine().CreateEntity("Model");
  entity.AddComponent(Make<FanOutHolder>("Holder", [&](auto& holder) { holder.FanOut = model; }));
  entity.AddComponent(
      Make<CurveHolder>("Curve", [](auto& holder) { holder.Curve = AnimationCurve::Linear(0, 0, 10, 1); }));
  // The curve leads from 0 at 0 to 1 at 10, so an input of 8 becomes 0.8.
  entity.AddComponentOf<FanOutInput>([](auto& input) { input.Value = 8; });
  EXPECT_FLOAT_EQ(model->Value, 0.8f);
  // Only the component is destroyed. Its object and the fan-out on it stay, so the next change
  // meets a listener that is gone.
  Object::DestroyImmediate(effect);
  entity.RemoveComponentOf<FanOutInput>();
  EXPECT_EQ(model->Value, 0) << "a listener that has gone does no harm";

  Make<FanOutTestInput>("Keys", [&](auto& keys) { keys.Targets = {model}; });
  Press(KeyCode::KeypadPlus);
  for (int frame = 0; frame < 100; ++frame) world.Frame();
  EXPECT_NEAR(model->Value, 0.3f, 1e-4f);
}

TEST_F(ObjectModesTest, TheBaseShaderReturnsAfterTheLastOverride) {
  IEntity& hull = AddPart("Hull");
  IEntity& turret = AddPart("Turret", &hull);
  hull.AddComponentOf<ShaderOverrideSet>();
  hull.AddComponentOf<BaseShader>([&](auto& base) { base.Shader = NewShader("Base"); });
  // A named parameter is an lvalue, so send can take a temporary event and still hand
  // ScheduleEvent an object it may refer to.
  auto send = [&](EcsEvent&& event) { hull.ScheduleEvent(event); };
  send(KeyedFlagEvent("ice"));
  send(KeyedFlagEvent("fire"));
  // The key is in the set already and the second argument is true, so this throws. It must leave
  // no second entry behind: one removal for each key is enough to bring the base back below.
  EXPECT_THROW(send(KeyedFlagEvent("ice", true)), Error);
  send(KeyedFlagEventVariant("ice"));
  EXPECT_NE(MaterialOf(turret).Shader(), NewShader("Base"));
  send(KeyedFlagEventVariant("fire"));
  // NewShader finds a known shader by its name, so this compares with the very one that BaseShader
  // holds.
  EXPECT_EQ(MaterialOf(turret).Shader(), NewShader("Base"));
  EXPECT_THROW(send(KeyedFlagEventVariant("fire", true)), Error);
}

TEST_F(ObjectModesTest, TheCamerasEffectsFollowTheQuality) {
  struct Case {
    int Level;
    std::vector<int> Models;
    int Method;
  };
  Ref<Camera> camera = MainCamera();
  // Level 0 comes first, so the next round also shows that the main camera does not keep the
  // RenderScaleCamera of that level.
  for (const Case& each : {Case{0, {}, 0}, Case{3, {3, 10, 11, 12, 14}, 0}, Case{5, {3, 4, 10, 11, 12, 14}, 1}}) {
    QualitySettings::SetQualityLevel(each.Level);
    // The effects have to work on a profile of their own: the shared one is checked in each round
    // and must keep its models off.
    Ref<PostFxProfile> shared = New<PostFxProfile>();
    Ref<QualityCameraEffects> effects = Make<QualityCameraEffects>("View", [&](QualityCameraEffects& made) {
      made.GetGameObject()->AddComponent<Camera>();
      made.GetGameObject()->AddComponent<PostFxDriver>()->Profile = shared;
      for (auto extra :
           {&QualityCameraEffects::BehaviourA, &QualityCameraEffects::BehaviourB, &QualityCameraEffects::BehaviourC}) {
        made.*extra = made.GetGameObject()->AddComponent<AppearanceCameraHook>();
      }
    });
    world.Frame();
    std::vector<int> on;
    for (int model = 1; model <= PostFxProfile::Count; ++model) {
      if (effects->Profile->Model(model).Enabled()) on.push_back(model);
      EXPECT_FALSE(shared->Model(model).Enabled());
    }
    EXPECT_EQ(on, each.Models) << "level " << each.Level;
    EXPECT_EQ(static_cast<AntiAliasFxModel&>(effects->Profile->Model(3)).Settings.Method, each.Method);
    EXPECT_EQ(static_cast<bool>(camera->GetComponent<RenderScaleCamera>()), each.Level == 0);
    // Destroyed at once, so that the effects of two levels do not run side by side.
    Object::DestroyImmediate(effects->GetGameObject());
  }

  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings::Instance.Get()->ParticleQuality = 1;
  // A ParticleQuality of 1 picks the second scale, 0.5.
  Ref<ParticleQualityScaler> scaler = Make<ParticleQualityScaler>("Smoke", [](ParticleQualityScaler& made) {
    made.Scales = {0.25f, 0.5f};
    ParticleEmission& emission = made.GetGameObject()->AddComponent<ParticleSystem>()->Emission;
    emission.RateOverTimeMultiplier = 13;
    emission.RateOverDistanceMultiplier = 0.5f;
    emission.Bursts = {{0, 1, 9}};
  });
  world.Frame();
  const ParticleEmission& emission = scaler->GetComponent<ParticleSystem>()->Emission;
  // 13 * 0.5 = 6.5 becomes 6 and 9 * 0.5 = 4.5 becomes 4. What would shrink to nothing keeps its
  // old value: the distance rate stays 0.5 and the smallest burst stays 1.
  EXPECT_EQ(emission.RateOverTimeMultiplier, 6);
  EXPECT_EQ(emission.RateOverDistanceMultiplier, 0.5f);
  EXPECT_EQ(emission.Bursts[0].MinCount, 1);
  EXPECT_EQ(emission.Bursts[0].MaxCount, 4);
}
