/*
 * Checks how a vehicle model is put together from separately loaded parts, and how a selected item
 * is previewed as a model or a picture. The fixture creates the scene and the entities that tie
 * its behaviours to the engine; a part counts as loaded when its entity receives a
 * PrefabAssetComponent. Test doubles and a listening system append to one shared list of calls,
 * which shows the order in which effects are initialised and signals sent.
 */
#include "model/vehicle/shown_vehicle.h"

#include <gtest/gtest.h>

#include "battle/world/objects/prefab_instance.h"
#include "framework/system.h"
#include "fx/vehicle_model/materials/vehicle_paint.h"
#include "fx/vehicle_model/part_effects.h"
#include "model/items/item_events.h"
#include "platform/animation/animator.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/sprite.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"
#include "ui/looks/icon_slot.h"
#include "ui/menu/screen_state_manager.h"

using namespace game;
using test::BattleWorld;

namespace {

// Outlives a single test, so the fixture's constructor clears it.
std::vector<std::string> calls;

// Records the call instead of fading. The fixture sets UseLightFade, so the longer text proves
// that the settings reached the effect.
struct TestHullFade : AttachedPrefabFadeEffect {
  FIELDS(AttachedPrefabFadeEffect)
  void Init(const FadeSettings& settings) override { calls.push_back(settings.UseLightFade ? "hull, light" : "hull"); }
};
struct TestTurretFade : MaterialFadeEffect {
  FIELDS(MaterialFadeEffect)
  void Init(const FadeSettings&) override { calls.push_back("turret"); }
};
struct TestSounds : PairedPartSettings {
  FIELDS(PairedPartSettings)
  void ApplyToBoth() override { calls.push_back("sounds"); }
};

// Each handler runs only for an event whose entity has the component named in its node, so an
// entry in the list also proves that the signal went to the vehicle root or to the preview slot.
struct SignalSystem : EntityLookup {
  struct RootNode : Node {
    Has<VehicleModelRoot> Root;
  };
  struct SlotNode : Node {
    Has<PreviewSlot> Slot;
  };
  SignalSystem() {
    On<&SignalSystem::NoteModel>();
    On<&SignalSystem::NotePreview>();
  }
  void NoteModel(ModelReadySignal&, RootNode&) { calls.push_back("ready"); }
  void NotePreview(PreviewReadyEvent&, SlotNode&) { calls.push_back("preview"); }
};

const std::string PartShader = Shader::Define({.Name = "TestPart"});
const std::string PictureShader =
    Shader::Define({.Name = "TestPicture", .Properties = {{"_MainTex", PropertyKind::Texture}}});

void AddLook(GameObject& object, std::string_view path) {
  object.Child(std::string(path), [](GameObject& look) {
    // Both materials share a shader and differ in name only, so the paint has to be found by its
    // name, and Steel must stay unpainted.
    Ref<Material> steel = New<Material>(Shader::Find(PartShader)), paint = New<Material>(Shader::Find(PartShader));
    steel->SetName("Steel");
    paint->SetName("Hull PAINT");
    look.AddComponent<MeshRenderer>()->SetSharedMaterials({steel, paint});
  });
}

Ref<GameObject> Hull() {
  return GameObject::Prefab("Hull", [](GameObject& hull) {
    hull.AddComponent<HullPartMarker>();
    hull.AddComponent<TestHullFade>();
    AddLook(hull, VehiclePartRenderers::HullPath);
    hull.AddComponent<HullParts>()->TurretMount = hull.Child("Mount")->GetTransform();
    // The turret has to take over this offset; the test reads it back as the turret's local
    // position.
    hull.GetTransform()->Find("Mount")->SetLocalPosition({0, 1.5f, 0.25f});
  });
}
Ref<GameObject> Turret() {
  return GameObject::Prefab("Turret", [](GameObject& turret) {
    turret.AddComponent<TurretPartMarker>();
    turret.AddComponent<TestTurretFade>();
    turret.AddComponent<TestSounds>();
    AddLook(turret, VehiclePartRenderers::TurretPath);
  });
}
Ref<GameObject> Paint(const char* name, float value, bool isShared) {
  return GameObject::Prefab(name, [=](GameObject& paint) {
    paint.AddComponent<VehiclePaint>()->Float = value;
    if (isShared) paint.AddComponent<SharedPaintMarker>();
  });
}

class VehicleModelTest : public testing::Test {
 protected:
  VehicleModelTest() {
    calls.clear();
    root = AddBehaviour<VehicleModelRoot>("Vehicle root")->GetTransform();
    // Away from the origin, so that a hull placed without regard to the root would be noticed.
    root->SetPosition({10, 0, 0});
    registry = AddBehaviour<RendererRegistryHolder>("Registry")->GetGameObject()->AddComponent<RendererRegistry>();
    slot = AddBehaviour<PreviewSlot>("Preview");
    Ref<GameObject> screens = GameObject::Create("Screens");
    screens->AddComponent<Animator>();
    screens->AddComponent<ScreenStateManager>();
    world.Engine().CreateEntity("Fades").AddComponentOf<FadeSettings>([](auto& fade) { fade.UseLightFade = true; });
  }

  // Puts the behaviour on a new object and registers it with an entity of the same name, since the
  // systems find components through entities.
  template <class T>
  Ref<T> AddBehaviour(const char* name) {
    Ref<T> made = GameObject::Create(name)->template AddComponent<T>();
    world.Engine().CreateEntity(name).AddComponent(made);
    return made;
  }
  IEntity& AddItem(const Ref<GameObject>& prefab) {
    IEntity& item = world.Engine().CreateEntity("Item");
    item.AddComponentOf<PreviewItemComponent>();
    item.AddComponentOf<PrefabAssetComponent>([&](auto& asset) {
      asset.Key = prefab->Name();
      asset.Asset = prefab;
    });
    return item;
  }
  IEntity& Mount(ShownPart part, const Ref<GameObject>& prefab) {
    IEntity& item = world.Engine().CreateEntity("Mounted");
    item.AddComponentOf<ShownPartComponent>([&](auto& shown) { shown.Part = part; });
    Load(item, prefab);
    return item;
  }
  static void Load(IEntity& item, const Ref<GameObject>& prefab) {
    item.AddComponentOf<PrefabAssetComponent>([&](auto& asset) { asset.Asset = prefab; });
  }

  // Declared before the references and built before the constructor's body, which already creates
  // entities in it.
  BattleWorld world{[](IEngineService& engine) {
    test::InstallChosen(engine, {"VehicleModelSystem", "ItemPreviewSystem"});
    engine.RegisterSystem<SignalSystem>();
  }};
  Ref<Transform> root;
  Ref<RendererRegistry> registry;
  Ref<PreviewSlot> slot;
};

float PaintValue(const Ref<Renderer>& renderer) {
  return VehiclePaintUtil::FindPaintMaterial(renderer)->GetFloat("_PaintFloat");
}

}  // namespace

TEST_F(VehicleModelTest, TheVehicleAppearsWhenAllItsPartsAreLoaded) {
  IEntity& hull = Mount(ShownPart::Hull, Hull());
  Mount(ShownPart::HullPaint, Paint("Sand", 3, false));
  Mount(ShownPart::TurretPaint, Paint("Steel", 5, false));
  // Three of the four parts are not enough: the root stays empty until the turret comes, and the
  // ready signal follows only after the effects of hull and turret are initialised.
  EXPECT_EQ(root->ChildCount(), 0);
  IEntity& turret = Mount(ShownPart::Turret, Turret());
  EXPECT_EQ(calls, (std::vector<std::string>{"hull, light", "turret", "sounds", "ready"}));
  EXPECT_FALSE(hull.HasComponentOf<PrefabInstanceComponent>()) << "it is no object of the battle";

  Ref<GameObject> body = hull.GetComponentOf<ShownPartComponent>().Instance;
  Ref<GameObject> gun = turret.GetComponentOf<ShownPartComponent>().Instance;
  EXPECT_EQ(body->GetTransform()->Position(), Vector3(10, 0, 0));
  EXPECT_EQ(gun->GetTransform()->LocalPosition(), Vector3(0, 1.5f, 0.25f));
  ASSERT_EQ(registry->Renderers.size(), 2);
  EXPECT_EQ(registry->Renderers[0]->GetGameObject()->Tag, ModelTags::Turret);
  EXPECT_EQ(registry->Renderers[1]->GetGameObject()->Tag, ModelTags::Hull);
  EXPECT_EQ(registry->Renderers[0]->GetGameObject()->Layer, 11);
  EXPECT_EQ(registry->Renderers[1]->LightProbeUsage, 0);
  // The turret is registered before the hull, so index 0 has paint 5 and index 1 paint 3.
  EXPECT_EQ(PaintValue(registry->Renderers[0]), 5);
  EXPECT_EQ(PaintValue(registry->Renderers[1]), 3);
  EXPECT_EQ(registry->Renderers[1]->SharedMaterials()[0]->GetFloat("_PaintFloat"), 0) << "steel is not painted";

  IEntity& next = Mount(ShownPart::Hull, Hull());  // a new part replaces the shown vehicle
  // The old hull's entity goes after its replacement has come, and its removal must not take the
  // new vehicle away.
  world.Engine().DeleteEntity(hull);
  world.Frame();
  ASSERT_EQ(root->ChildCount(), 1);
  EXPECT_EQ(root->GetChild(0)->GetGameObject(), next.GetComponentOf<ShownPartComponent>().Instance);

  // Slow is declared before the latest hull but loaded after it; the order of declaration decides,
  // so the later load changes nothing.
  IEntity& slow = world.Engine().CreateEntity("Slow");
  slow.AddComponentOf<ShownPartComponent>();
  const IEntity& latest = Mount(ShownPart::Hull, Hull());
  Load(slow, Hull());
  world.Frame();
  EXPECT_EQ(root->GetChild(0)->GetGameObject(), latest.GetComponentOf<ShownPartComponent>().Instance)
      << "an older part that loads later does not replace the latest part";
}

TEST_F(VehicleModelTest, APreviewIsBuiltOncePerItemAndAgainAfterItWasCleared) {
  Ref<GameObject> model =
      GameObject::Prefab("Crate", [](GameObject& crate) { AddLook(crate, VehiclePartRenderers::Path); });
  auto select = [](IEntity& item) {
    ItemSelectedEvent selected;
    item.ScheduleEvent(selected);
  };
  IEntity& item = AddItem(model);
  select(item);
  // Kept to tell whether the model was rebuilt: it would no longer be valid if the second
  // selection had destroyed the object. The preview signal is sent for both selections all the
  // same.
  Ref<Transform> shown = slot->GetTransform()->GetChild(0);
  EXPECT_EQ(shown->GetGameObject()->Layer, 30);
  EXPECT_EQ(registry->Renderers.size(), 1);
  select(item);
  world.Frame();
  EXPECT_TRUE(shown) << "it is shown already";
  EXPECT_EQ(calls, (std::vector<std::string>{"preview", "preview"}));

  world.Engine().DeleteEntity(item);
  world.Frame();
  EXPECT_EQ(slot->GetTransform()->ChildCount(), 0);
  // A new item with the same prefab has the same key. A key left over from the deleted item would
  // make the slot look filled, and nothing would be built.
  select(AddItem(model));
  world.Frame();
  EXPECT_EQ(slot->GetTransform()->ChildCount(), 1);
  select(world.Engine().CreateEntity("Hull"));
  world.Frame();
  EXPECT_EQ(slot->GetTransform()->ChildCount(), 0) << "its place is the vehicle's again";
  EXPECT_EQ(slot->ShownKey, "");
}

TEST_F(VehicleModelTest, AnItemWithoutAModelShowsItsPicture) {
  Ref<ItemIconSlot> place = AddBehaviour<ItemIconSlot>("Picture");
  Ref<IconSlot> icon = place->GetGameObject()->AddComponent<IconSlot>();
  icon->Image = place->GetGameObject()->Child("Image")->AddComponent<Image>();
  // Starts hidden, so that its being active later can only come from the selection.
  icon->Hide();
  IEntity& item = world.Engine().CreateEntity("Spray");
  item.AddComponentOf<ItemIconPrefab>([](auto& asset) {
    asset.Asset = GameObject::Prefab("SprayIcon", [](GameObject& object) {
      Ref<Material> look = New<Material>(Shader::Find(PictureShader));
      look->SetMainTexture(New<Texture2D>(8, 4));
      object.AddComponent<IconSource>()->IconMaterial = look;
    });
  });
  ItemSelectedEvent selected;
  item.ScheduleEvent(selected);
  EXPECT_TRUE(icon->Image->GetGameObject()->ActiveSelf());
  // A width of 8 shows that the sprite covers the full width of the 8 by 4 texture.
  EXPECT_EQ(icon->Image->Sprite()->Rect().Width, 8);
  // This entity has no icon prefab, so the picture of the last item must not stay.
  world.Engine().CreateEntity("Hull").ScheduleEvent(selected);
  EXPECT_FALSE(icon->Image->GetGameObject()->ActiveSelf());
}
