/*
 * Checks how a camera maps between world, viewport and screen, in which order it calls listeners
 * and image effects, and what its command buffers draw. The geometry tests compare a mapping with
 * its inverse or with values worked out by hand. The rendering tests run a frame or render one
 * camera, then read the calls noted by a witness component or the records in the draw log. Several
 * of them also check that no temporary texture stays open. The list of calls is global, and the
 * fixture empties it after each test.
 */
#include <gtest/gtest.h>

#include "platform/graphics/graphics.h"
#include "platform/graphics/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

std::vector<std::string> calls;

// Takes all three roles, so it can sit on a camera or on a rendered object, and the list shows
// which calls reach it there.
struct Witness : Behaviour, CameraListener, ImageEffect {
  void OnPreCull() override { Note("PreCull"); }
  void OnPreRender() override { Note("PreRender"); }
  void OnPostRender() override { Note("PostRender"); }
  void OnWillRenderObject() override { Note("WillRender"); }
  // A failing effect throws before the blit and so leaves the destination unwritten. One that
  // switches a behaviour off, even itself, still passes the picture on.
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override {
    Note("Image");
    if (Fails) throw FormatError("torn");
    if (SwitchesOff) SwitchesOff->SetEnabled(false);
    Graphics::Blit(source, destination);
  }
  // Works only while a camera renders, because Camera::Current() is empty outside of that.
  void Note(const std::string& what) { calls.push_back(Camera::Current()->Name() + ": " + Name() + "." + what); }
  bool Fails = false;
  Ref<Behaviour> SwitchesOff;
};

class CameraTest : public testing::Test {
 protected:
  ~CameraTest() override { calls.clear(); }
  static Ref<Camera> NewCamera(const std::string& name = "camera") {
    return GameObject::Create(name)->AddComponent<Camera>();
  }
  Runtime runtime;
};

// The tolerance applies to the distance between the points, not to each coordinate.
void ExpectNear(const Vector3& a, const Vector3& b, float tolerance, const char* what) {
  EXPECT_LE(Vector3::Distance(a, b), tolerance) << what << ": " << a.ToText("F5") << " and " << b.ToText("F5");
}

}  // namespace

TEST_F(CameraTest, ScreenPointsAndRaysAreInverses) {
  auto camera = NewCamera();
  for (int i = 0; i < 1000; ++i) {
    camera->GetTransform()->SetPose(Random::InsideUnitSphere() * 1000,
                                    Quaternion::AngleAxis(Random::Range(0.f, 360.f), Random::OnUnitSphere()));
    camera->FieldOfView = Random::Range(10.f, 120.f);
    // The remainders by 4 and by 3 give all four combinations: both at 0, neither at 1, only the
    // smaller rectangle at 3, only orthographic at 4.
    camera->Orthographic = i % 4 == 0;
    camera->Rect = i % 3 == 0 ? Rect(0.25f, 0.5f, 0.5f, 0.5f) : Rect(0, 0, 1, 1);
    // X and Y cover the whole screen even if the camera fills only a part of it, so points outside
    // its rectangle are tested too. Z is the distance in front of the camera.
    Vector3 screen(Random::Range(0.f, 1920.f), Random::Range(0.f, 1080.f), Random::Range(5.f, 500.f));

    Vector3 world = camera->ScreenToWorldPoint(screen);
    ExpectNear(camera->WorldToScreenPoint(world), screen, 0.05f, "there and back");
    Ray ray = camera->ScreenPointToRay(screen);
    // Projects the point onto the ray, which needs a direction of length 1. If the ray passes
    // through the point, the point at this distance is the point itself.
    float along = Vector3::Dot(world - ray.Origin, ray.Direction);
    ExpectNear(ray.GetPoint(along), world, 0.01f, "the ray meets the point");
    Vector3 seen = camera->WorldToScreenPoint(ray.GetPoint(100));
    // Leaves out the depth, which differs along the ray.
    ExpectNear({seen.X, seen.Y}, {screen.X, screen.Y}, 0.05f, "the ray is one pixel");
    // In the space of the camera the ray must start on the near plane, not at the position of the
    // camera.
    Vector3 start = camera->GetTransform()->InverseTransformPoint(ray.Origin);
    EXPECT_NEAR(start.Z, camera->NearClipPlane, 0.001f);
    // Stops at the first bad pose instead of reporting up to a thousand.
    if (HasFailure()) FAIL() << "pose " << i;
  }
}

// Dividing by a negative depth flips the offset from the centre of the picture in both directions,
// and the way back has to undo this.
TEST_F(CameraTest, PointsBehindAreMirrored) {
  auto camera = NewCamera();
  camera->TargetTexture = New<RenderTexture>(200, 100, 0);
  EXPECT_EQ(camera->Aspect(), 2);
  Vector3 ahead = camera->WorldToScreenPoint({1, 2, 10}), behind = camera->WorldToScreenPoint({1, 2, -10});
  // Half the height is 50 pixels, and 1 / tan(30°) is the root of 3. At depth 10 a step of 1 to
  // the right is thus 50 * 1.732 / 10 = 8.66 pixels, which gives 108.66. The point behind lands at
  // 200 - 108.66 = 91.34.
  EXPECT_NEAR(ahead.X, 100 + 50 * std::sqrt(3.f) / 10, 1e-3f);
  EXPECT_EQ(ahead.Z, 10);
  ExpectNear(behind, {200 - ahead.X, 100 - ahead.Y, -10}, 1e-3f, "mirrored");
  ExpectNear(camera->ScreenToWorldPoint(behind), {1, 2, -10}, 1e-3f, "and back");
  // At depth 0 there is nothing to divide by, and the centre is the agreed result.
  EXPECT_EQ(camera->WorldToViewportPoint({1, 2, 0}), Vector3(0.5f, 0.5f, 0));
}

TEST_F(CameraTest, MatricesThatWereSetAreKept) {
  auto camera = NewCamera();
  camera->GetTransform()->SetPosition({0, 0, -10});
  EXPECT_EQ(camera->WorldToCameraMatrix().MultiplyPoint({0, 0, 0}), Vector3(0, 0, -10))
      << "camera space looks along -z";
  EXPECT_NEAR(camera->ProjectionMatrix().MultiplyPoint({0, 0, -camera->NearClipPlane}).Z, -1, 1e-5f);

  Matrix4x4 steady = camera->ProjectionMatrix();
  // Setting the matrix to its own value freezes the view at z = -10, so the later move to {50, 50,
  // 50} has no effect until the reset.
  camera->SetWorldToCameraMatrix(camera->WorldToCameraMatrix());
  camera->SetNonJitteredProjectionMatrix(steady);
  camera->SetProjectionMatrix(Matrix4x4::Ortho(0, 1, 0, 1, 0, 100));
  camera->GetTransform()->SetPosition({50, 50, 50});
  // The set projection spans 0 to 1 in both directions, so x and y are viewport coordinates
  // already. The depth is 10 because the frozen view still counts.
  EXPECT_EQ(camera->WorldToViewportPoint({1, 0.5f, 0}), Vector3(1, 0.5f, 10));
  ExpectNear(camera->ViewportToWorldPoint({1, 0.5f, 10}), {1, 0.5f, 0}, 1e-5f, "and back");
  ExpectNear(camera->ViewportPointToRay({0, 0}).Direction, Vector3::Forward, 1e-6f, "parallel rays");
  EXPECT_EQ(camera->NonJitteredProjectionMatrix(), steady);
  camera->ResetWorldToCameraMatrix();
  camera->ResetProjectionMatrix();
  camera->FieldOfView = 30;
  // The reset also drops the non-jittered matrix that was set; both follow the new field of view
  // again.
  EXPECT_EQ(camera->NonJitteredProjectionMatrix(), camera->ProjectionMatrix());
  EXPECT_EQ(camera->WorldToViewportPoint({50, 50, 60}), Vector3(0.5f, 0.5f, 10));
}

TEST_F(CameraTest, TheNearPlaneCanBeOblique) {
  auto camera = NewCamera();
  Vector4 water(0, 1, 0, 2);  // in camera space: keeps everything above y = -2
  Matrix4x4 oblique = camera->CalculateObliqueMatrix(water);
  // The plane gives y + 2, which is 0 at y = -2, so the point lies on the new near plane. At -1 it
  // gives 1 and the point is kept, at -3 it gives -1 and the point is cut off.
  EXPECT_NEAR(oblique.MultiplyPoint({3, -2, -20}).Z, -1, 1e-4f) << "the plane replaces the near plane";
  EXPECT_GT(oblique.MultiplyPoint({3, -1, -20}).Z, -1);
  EXPECT_LT(oblique.MultiplyPoint({3, -3, -20}).Z, -1);

  auto corners = camera->CalculateFrustumCorners({0, 0, 1, 1}, 10);
  // Half the height at distance 10 is 10 * tan(30°) = 5.77, and half the width at 16:9 is 10.26.
  float height = 10 / std::sqrt(3.f), width = height * 16 / 9;
  // The corners have a positive z ahead of the camera, while the matrices above look along -z.
  ExpectNear(corners[0], {-width, -height, 10}, 1e-4f, "bottom left");
  ExpectNear(corners[1], {-width, height, 10}, 1e-4f, "top left");
  ExpectNear(corners[3], {width, -height, 10}, 1e-4f, "bottom right");

  Matrix4x4 card = Graphics::GetGPUProjectionMatrix(camera->ProjectionMatrix(), true);
  // For the graphics card depth runs backwards, from 1 at the near plane to 0 at the far one, and
  // y is flipped.
  EXPECT_NEAR(card.MultiplyPoint({0, 0, -0.3f}).Z, 1, 1e-5f);
  EXPECT_NEAR(card.MultiplyPoint({0, 1, -1000}).Z, 0, 1e-5f);
  EXPECT_LT(card.MultiplyPoint({0, 1, -10}).Y, 0);
}

TEST_F(CameraTest, CallsListenersInOrder) {
  auto tree = GameObject::Create("tree", [](GameObject& o) {
    o.Layer = 3;
    o.AddComponent<MeshRenderer>();
    o.AddComponent<Witness>();
  });
  auto second = NewCamera("second"), first = NewCamera("first");
  // Leaves out layer 3, the layer of the tree, so this camera causes no WillRender.
  second->CullingMask = ~(1 << 3);
  // The lower depth renders first, although this camera was created second.
  first->Depth = -1;
  second->GetGameObject()->AddComponent<Witness>();
  runtime.Frame(0.1f);
  EXPECT_EQ(std::exchange(calls, {}),
            (std::vector<std::string>{"first: tree.WillRender", "second: second.PreCull", "second: second.PreRender",
                                      "second: second.Image", "second: second.PostRender"}));
  EXPECT_FALSE(Camera::Current());

  first->SetEnabled(false);
  second->SetEnabled(false);
  tree->GetComponent<MeshRenderer>()->Enabled = false;
  runtime.Frame(0.1f);
  // Rendered by hand, but the renderer is still off, so the tree gets no call.
  first->Render();
  EXPECT_EQ(calls, std::vector<std::string>());
  tree->GetComponent<MeshRenderer>()->Enabled = true;
  first->Render();
  EXPECT_EQ(calls, std::vector<std::string>{"first: tree.WillRender"}) << "a disabled camera can render, too";
}

TEST_F(CameraTest, ThePictureIsDrawnEvenIfAnEffectFails) {
  auto camera = NewCamera();
  camera->TargetTexture = New<RenderTexture>(32, 16, 0);
  camera->TargetTexture->SetName("end");
  std::vector<Ref<Witness>> effects;
  for (int i = 0; i < 3; ++i) effects.push_back(camera->GetGameObject()->AddComponent<Witness>());
  effects[0]->SwitchesOff = effects[0];
  effects[1]->SwitchesOff = effects[2];
  runtime.Frame(0.1f);
  // Three blits although two effects were switched off: the first had already begun, and the last
  // still runs because the effects of a frame are fixed before the first one starts.
  ASSERT_EQ(DrawLog::Count(DrawKind::Blit), 3);
  const DrawRecord& last = DrawLog::Records().back();
  EXPECT_EQ(last.Targets.front()->Name(), "end");
  EXPECT_EQ(last.Source->Width(), 32);

  // Only this effect is still enabled, so its error leaves the frame without a blit.
  effects[1]->Fails = true;
  runtime.Frame(0.1f);
  EXPECT_EQ(DrawLog::Count(DrawKind::Blit), 0);
  test::ExpectErrors(1);
  // The textures between the effects must be released even when an effect throws.
  EXPECT_EQ(OpenTemporaries(), 0);
}

TEST_F(CameraTest, BuffersTakeMaterialsWhenRecordedAndGlobalsWhenRun) {
  auto camera = NewCamera();
  auto material = New<Material>(Shader::Find(Shader::Define({.Name = "Plain"})));
  auto early = New<CommandBuffer>(), late = New<CommandBuffer>();
  material->SetFloat("_Radius", 1);
  late->GetTemporaryRT("_Half", 10, 5);
  late->Blit(RenderTarget::GBuffer(0), PropertyId("_Half"), material, 4);
  // Comes after the first blit was recorded, so that blit keeps 1 and the mesh below gets 2.
  material->SetFloat("_Radius", 2);
  late->SetRenderTarget({RenderTarget::GBuffer(0), RenderTarget::Camera()}, RenderTarget::Camera());
  late->DrawMesh(New<Mesh>(), Matrix4x4::Identity, material);
  late->ReleaseTemporaryRT("_Half");
  // A size of -1 takes the size of the camera, here 1920 pixels wide.
  early->GetTemporaryRT("_Full", -1, -1);
  early->SetGlobalFloat("_Scale", 5);
  camera->AddCommandBuffer(CameraEvent::BeforeImageEffects, late);
  // Added second but run first, because its event comes earlier in the frame. The other buffer
  // relies on this when it reads "_Full".
  camera->AddCommandBuffer(CameraEvent::AfterDepthTexture, early);
  // A buffer can still be extended after it was added to a camera.
  late->Blit(PropertyId("_Full"), {}, material);
  EXPECT_EQ(Shader::GetGlobalFloat("_Scale"), 0);

  runtime.Frame(0.1f);
  EXPECT_EQ(Shader::GetGlobalFloat("_Scale"), 5);
  auto& drawn = DrawLog::Records();
  // Three records come from the late buffer: two blits and a mesh. The other belongs to the frame
  // itself and is the one that remains after the buffer is removed.
  ASSERT_EQ(drawn.size(), 4u);
  EXPECT_EQ(drawn[1].Source->Name(), "GBuffer0");
  EXPECT_EQ(drawn[1].Targets[0]->Width(), 10);
  EXPECT_EQ(drawn[1].Values.GetFloat("_Radius"), 1);
  EXPECT_EQ(drawn[2].Targets[0], drawn[1].Source);
  EXPECT_EQ(drawn[2].Values.GetFloat("_Radius"), 2);
  EXPECT_EQ(drawn[3].Source->Width(), 1920) << "buffers of one camera share their temporary textures";
  // No buffer releases "_Full", so the camera has to do it after rendering.
  EXPECT_EQ(OpenTemporaries(), 0);

  camera->RemoveCommandBuffer(CameraEvent::BeforeImageEffects, late);
  runtime.Frame(0.1f);
  EXPECT_EQ(DrawLog::Records().size(), 1u);
}

TEST_F(CameraTest, MainIsTheFirstEnabledOneWithItsTag) {
  EXPECT_FALSE(Camera::Main());
  auto plain = NewCamera(), first = NewCamera(), second = NewCamera();
  first->GetGameObject()->Tag = second->GetGameObject()->Tag = "MainCamera";
  EXPECT_EQ(Camera::Main(), first);
  first->SetEnabled(false);
  EXPECT_EQ(Camera::Main(), second);
  // The remaining tagged camera is disabled and the enabled one has no tag, so there is no main
  // camera.
  Object::DestroyImmediate(second);
  EXPECT_FALSE(Camera::Main());
}

TEST_F(CameraTest, TemporaryTexturesOfBuffersLastUntilTheLastEffect) {
  struct Reader : Behaviour, ImageEffect {
    // Finds the temporary texture through the global property of the same name. HasRead also stays
    // false if the effect is not called at all, so the test notices that too.
    void OnRenderImage(const Ref<RenderTexture>&, const Ref<RenderTexture>&) override {
      HasRead = Cast<RenderTexture>(*Shader::GetGlobalTexture("_Mask")).IsCreated();
    }
    bool HasRead = false;
  };
  auto camera = NewCamera();
  auto reader = camera->GetGameObject()->AddComponent<Reader>();
  auto buffer = New<CommandBuffer>();
  // Not released by the buffer on purpose: the texture must survive until the effect has read it
  // and be gone after the frame.
  buffer->GetTemporaryRT("_Mask", -1, -1);
  buffer->Blit(RenderTarget::Camera(), PropertyId("_Mask"));
  camera->AddCommandBuffer(CameraEvent::BeforeImageEffects, buffer);
  runtime.Frame(0.1f);
  EXPECT_TRUE(reader->HasRead);
  EXPECT_EQ(OpenTemporaries(), 0);
}
