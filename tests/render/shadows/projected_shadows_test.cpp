/*
 * Checks the path of a projected shadow: visible casters get tiles in a shared atlas, are drawn
 * there from the light's direction, blurred, and projected back into the scene from their tile.
 * The first tests feed a ProjectedShadowRenderer directly, while the last one builds the same from
 * entities and lets the systems connect model, mount, camera and atlas. A projection can be read
 * only after a frame has run, because the frame creates it.
 */
#include "render/shadows/projected_shadows.h"

#include "battle/camera/camera_component.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/testing.h"
#include "render/scenery.h"
#include "support/battle_world.h"
#include "support/chosen_systems.h"
#include "support/expected_errors.h"

using namespace test;

namespace {

/// The light comes from above. The camera is at the origin and looks along the z axis.
class ProjectedShadows : public testing::Test {
 protected:
  ProjectedShadows() {
    Ref<Transform> light = GameObject::Create("Sun")->GetTransform();
    light->SetEulerAngles({90, 0, 0});
    // The atlas is added while the object is being created, with the light that fixes the
    // direction of the shadows.
    GameObject::Create("Shadows", [&](GameObject& object) { atlas = ShadowAtlas::AddTo(object, light); });
  }

  /// Creates a caster that is 4 m wide and 2 m long.
  static Ref<ShadowCasterSettings> Caster(const Vector3& position) {
    Ref<GameObject> object = Shown(Grid(1, 2), position)->GetGameObject();
    object->GetTransform()->SetLocalScale({2, 1, 1});
    object->AddComponent<ShadowCaster>();
    return object->AddComponent<ShadowCasterSettings>();
  }
  // Runs one frame before returning, so changes that the first frame must see, such as the atlas
  // size, belong before this call.
  std::vector<Ref<ShadowCasterSettings>> Show(const std::vector<Vector3>& positions) {
    Ref<ProjectedShadowRenderer> renderer = atlas->GetGameObject()->AddComponent<ProjectedShadowRenderer>();
    renderer->ViewCamera = camera;
    for (const Vector3& position : positions) renderer->Casters.push_back(Caster(position));
    world.Frame();
    return renderer->Casters;
  }
  static ShadowProjection& ProjectionOf(const Ref<ShadowCasterSettings>& caster) {
    return *caster->GetComponent<ShadowProjectorComponent>();
  }

  // Declared first, because the camera and the objects made in the constructor need a running
  // world.
  BattleWorld world{
      [](IEngineService& engine) { InstallChosen(engine, {"ProjectedShadowSystem", "ShadowCasterSetupSystem"}); }};
  Ref<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  Ref<ShadowAtlas> atlas;
};

}  // namespace

TEST_F(ProjectedShadows, EachVisibleCasterIsDrawnIntoItsTileAndProjectedFromIt) {
  const auto casters = Show({{0, 0, 20}, {0, 0, -20}, {5, 1, 20}, {-5, 0, 30}});
  // Three visible casters need two tiles per side: 2 * 128 = 256. The caster behind the camera
  // uses no tile, so the third one gets the second tile.
  ASSERT_EQ(atlas->Atlas->Width(), 256);
  EXPECT_FALSE(ProjectionOf(casters[1]).Projector->Enabled());
  for (auto [index, tile] : {std::pair(0, Vector2(0, 0)), {2, {0.5f, 0}}, {3, {0, 0.5f}}}) {
    const ShadowProjection& shadow = ProjectionOf(casters[index]);
    const Vector3 centre = casters[index]->GetTransform()->Position();
    EXPECT_EQ(shadow.Projector->Material->MainTexture(), atlas->Atlas);
    EXPECT_EQ(shadow.Projector->Material->MainTextureOffset(), tile);
    EXPECT_CLOSE(shadow.Projector->GetTransform()->Position(), centre);
    // The half width of 2 m must fill 116 of the 128 pixels, which leaves a border of 6 pixels on
    // each side for the blur. The projector covers the whole tile and is larger by the same ratio.
    EXPECT_NEAR(shadow.Projector->OrthographicSize, 2 * 128 / 116.0, 1e-4);
    EXPECT_NEAR(shadow.Projector->FarClipPlane, 5, 1e-4);

    // The picture in the atlas is upside down.
    const Matrix4x4 toAtlas =
        shadow.CasterMaterial->GetMatrix(ShadowAtlas::TileMatrixId) * atlas->ShadowCamera->WorldToCameraMatrix();
    const Vector3 edge = toAtlas.MultiplyPoint3x4(centre + Vector3(2, 0, 0));
    // Converts from -1..1 to pixels of the 256 wide atlas, with y reversed. The caster's edge is
    // 58 pixels right of the tile's middle: 64 + 58 = 122.
    EXPECT_CLOSE(Vector2(edge.X + 1, 1 - edge.Y) * 128, tile * 256 + Vector2(122, 64));
  }
  std::vector<int> blurPasses;
  for (const DrawRecord& draw : DrawLog::Records()) {
    if (draw.Kind == DrawKind::Blit) blurPasses.push_back(draw.Pass);
  }
  // The blur runs twice for the atlas as a whole, not once for each caster.
  EXPECT_EQ(blurPasses, (std::vector{5, 5}));
  EXPECT_EQ(DrawLog::Count(DrawKind::Renderer), 3);
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(ProjectedShadows, AtlasGrowsImmediatelyAndHasAMaximumOfTiles) {
  // 640 / 128 = 5 tiles per side, so 25 casters at most. The texture itself takes the next power
  // of two, 1024.
  atlas->AtlasSize = 640;
  const auto casters = Show(std::vector(26, Vector3(0, 0, -20)));
  EXPECT_FALSE(atlas->Atlas);
  // The width follows the tiles per side, rounded up to a power of two: 5 casters need 3 and get
  // 4, or 512 pixels. Going back to one visible caster keeps 1024, as the hidden ones still exist.
  for (auto [visible, width] : {std::pair(1, 128), {2, 256}, {5, 512}, {17, 1024}, {1, 1024}, {26, 1024}}) {
    for (int i = 0; i < 26; ++i) casters[i]->GetTransform()->SetPosition({0, 0, i < visible ? 20.0f : -20});
    world.Frame();
    EXPECT_EQ(atlas->Atlas->Width(), width) << visible;
  }
  EXPECT_TRUE(ProjectionOf(casters[24]).Projector->Enabled());
  EXPECT_FALSE(ProjectionOf(casters[25]).Projector->Enabled());

  // Once the other casters are destroyed, the atlas shrinks to a single tile in the next frame.
  for (int i = 1; i < 26; ++i) Object::DestroyImmediate(casters[i]->GetGameObject());
  world.Frame();
  EXPECT_EQ(atlas->Atlas->Width(), 128);
}

TEST_F(ProjectedShadows, CasterAboveTheViewCastsItsShadowIntoIt) {
  const Ref<ShadowCasterSettings> caster = Show({{0, 15, 20}}).at(0);
  EXPECT_TRUE(ProjectionOf(caster).Projector->Enabled());
  // The caster itself is above the picture. With the short distance its shadow ends before it
  // reaches the view, so the projector is switched off.
  caster->Distance = 1;
  world.Frame();
  EXPECT_FALSE(ProjectionOf(caster).Projector->Enabled());

  const Bounds box = atlas->ComputeLightBox({{0, 10, 0}, {4, 3, 2}}, 1);
  EXPECT_CLOSE(box.Center, Vector3(0, 0, -9.5f));
  // The border is 2 * 12 / 116 = 0.2069 m, derived from the longer half side and added to both: 2
  // and 1 become 2.2069 and 1.2069. In depth the box ends at -8.5, the underside of the caster at
  // a height of 10 - 1.5.
  EXPECT_CLOSE(box.Extents, Vector3(2.2069f, 1.2069f, 1));
}

TEST_F(ProjectedShadows, EntitiesCastShadowsOnceTheirModelIsMounted) {
  world.Engine().CreateEntity("Camera").AddComponentOf<CameraComponent>([&](auto& view) { view.Camera = camera; });
  IEntity& entity = world.Engine().CreateEntity("Caster");
  const Ref<ShadowCasterSettings> settings = Caster({0, 0, 20});
  const Ref<GameObject> root = settings->GetGameObject();
  // Starts at an unrelated position, so that the check below proves the move to the mount: the
  // root at z = 20 plus 2 m upwards.
  const Ref<Transform> model = Shown(Grid(1, 1), {9, 9, 9})->GetTransform();
  Ref<ShadowCasterMount> mount = root->AddComponent<ShadowCasterMount>();
  mount->Reference = root->Child("Mount")->GetTransform();
  mount->Reference->SetLocalPosition({0, 2, 0});
  Ref<ShadowAttachment> attachment = GameObject::Create("Attachment")->AddComponent<ShadowAttachment>();
  attachment->Parent = root;
  entity.AddComponent(settings);
  entity.AddComponent(mount);
  entity.AddComponent(attachment);
  Ref<ShadowModelComponent> mounted = root->AddComponent<ShadowModelComponent>();
  mounted->Model = model;
  entity.AddComponent(mounted);
  entity.AddComponentOf<ShadowStrengthComponent>().Value = 0.8f;
  entity.AddComponentOf<RendererFadeComponent>().Value = 0.5f;
  world.Engine().CreateEntity("Shadows").AddComponent(atlas);
  world.Run(0.4f);

  EXPECT_CLOSE(model->Position(), Vector3(0, 2, 20));
  EXPECT_EQ(entity.GetComponentOf<ShadowPivotLink>().Pivot, model->Parent());
  EXPECT_EQ(attachment->GetTransform()->Parent(), root->GetTransform());
  const Ref<Projector> projector = entity.GetComponentOf<ShadowProjectorRecord>().Projector;
  // The factors multiply: strength 0.8 * fade 0.5 = 0.4, and later 0.4 * 0.25 = 0.1 for the
  // vanishing entity.
  EXPECT_FLOAT_EQ(projector->Material->Color().A, 0.4f);
  entity.AddComponentOf<VanishingComponent>().Seen = 0.25f;
  world.Frame();
  EXPECT_FLOAT_EQ(projector->Material->Color().A, 0.1f);
  EXPECT_NEAR(projector->NearClipPlane, -1, 1e-4);
  // Without its model the entity loses the projector object as well; the reference held here
  // becomes empty.
  entity.RemoveComponentOf<ShadowModelComponent>();
  world.Frame();
  EXPECT_FALSE(projector);

  IEntity& empty = world.Engine().CreateEntity("Nothing");
  // This caster has nothing to draw. It is reported once and gets no projector record.
  empty.AddComponent(GameObject::Create("Nothing")->AddComponent<ShadowCasterSettings>());
  ExpectErrors(1);
  empty.AddComponentOf<ShadowCasterGroup>();
  EXPECT_FALSE(empty.HasComponentOf<ShadowProjectorRecord>());
}
