/*
 * Builds small scenes in code, renders them with ScreenPicture and checks single pixels against
 * what the scene should show. The fixture supplies a running runtime and a camera with a black
 * background; Paint and AddSheet put coloured squares in front of it, and Seen renders the scene
 * and returns one pixel. Changes to materials, layers and settings show in the next call of Seen.
 * Time, particles and meshes drawn for one frame need a call of runtime.Frame first.
 */
#include "platform/graphics/graphics.h"
#include "platform/graphics/image_file.h"
#include "platform/graphics/light.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/screen_grade.h"
#include "platform/machine/files.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "platform/physics/collider.h"
#include "platform/picture/screen_picture.h"
#include "platform/picture/texture_picture.h"
#include "platform/runtime/runtime.h"

namespace platform {
namespace {

// The defaults are neutral: with a clear extra colour, an effect value of 1 and no fade, a sheet
// shows just its paint colour. Tests return to these values between two effects.
const std::string PaintShader = Shader::Define({.Name = "PictureTestPaint",
                                                .Properties = {{"_PaintColor", PropertyKind::Color, Color::White},
                                                               {"_PaintExtraColor", PropertyKind::Color, Color::Clear},
                                                               {"_EffectFloat", PropertyKind::Range, 1},
                                                               {"_FadeProgress", PropertyKind::Range, 0}}});
const std::string MarkShader = Shader::Define({.Name = "PictureTestMark", .Queue = 2450});
// With this tag the alpha of a vertex holds the time at which the mark ends, not its opacity.
const std::string EndingShader =
    Shader::Define({.Name = "PictureTestEnding", .Queue = 2200, .Tags = {{"Alpha", "End"}}});
const std::string GlowShader = Shader::Define({.Name = "PictureTestGlow", .Queue = 3000, .Tags = {{"Blend", "Added"}}});

/// Creates a camera at the origin that looks along +z, in a square window.
class ScenePictureTest : public testing::Test {
 protected:
  ScenePictureTest() {
    Resize(64, 64);
    runtime.Frame(0.01f);
    camera = GameObject::Create("eye")->AddComponent<Camera>();
    camera->ClearFlags = CameraClear::Color;
    // Pixels that nothing covers are exactly black, so tests can compare them without a tolerance.
    camera->BackgroundColor = Color::Black;
  }
  static Ref<Material> Paint(const Color& color) {
    auto material = New<Material>(Shader::Find(PaintShader));
    material->SetColor("_PaintColor", color);
    return material;
  }
  // The size is half the length of an edge. The mesh has no texture coordinates; tests that need
  // them set four, in the order of these vertices.
  static Ref<Mesh> Sheet(float size) {  // faces the camera
    auto mesh = New<Mesh>();
    mesh->SetVertices({{-size, -size, 0}, {-size, size, 0}, {size, size, 0}, {size, -size, 0}});
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
  }
  // A sheet of size 1 at distance 5 covers about the pixels 21 to 42 in both directions, and at
  // distance 4 about 18 to 45.
  static Ref<MeshRenderer> AddSheet(const Vector3& place, const Ref<Material>& material, float size = 1) {
    auto object = GameObject::Create("sheet");
    object->GetTransform()->SetPosition(place);
    object->AddComponent<MeshFilter>()->SetMesh(Sheet(size));
    auto renderer = object->AddComponent<MeshRenderer>();
    renderer->SetMaterial(material);
    return renderer;
  }
  // Each call renders the whole picture again, so two calls may see different scenes. Row 0 is at
  // the bottom.
  static Color32 Seen(int x, int y) { return ScreenPicture(64, 64).Pixels.at(static_cast<std::size_t>(64 * y + x)); }

  Runtime runtime;
  Ref<Camera> camera;
};

TEST_F(ScenePictureTest, AVehicleIsDrawnWithItsPaint) {
  auto renderer = AddSheet({0, 0, 5}, Paint(Color::Red));
  Color32 middle = Seen(32, 32);
  EXPECT_GT(middle.R, 100);
  EXPECT_EQ(middle.G, 0);
  EXPECT_EQ(Seen(5, 32), Color32(0, 0, 0));

  renderer->Material()->SetColor("_PaintExtraColor", Color::Green);
  EXPECT_GT(Seen(32, 32).G, 100) << "the colour of an effect";
  renderer->Material()->SetColor("_PaintExtraColor", Color::Clear);
  renderer->Material()->SetFloat("_FadeProgress", -1);
  EXPECT_GT(Seen(32, 32).B, 100) << "frost";
  renderer->Material()->SetFloat("_FadeProgress", 1);
  EXPECT_GT(Seen(32, 32).R, 100) << "heat";
  renderer->Material()->SetFloat("_FadeProgress", 0);
  renderer->Material()->SetFloat("_EffectFloat", 0.5f);
  // The background is black, so a half faded vehicle has half of its red left.
  EXPECT_NEAR(Seen(32, 32).R, middle.R / 2, 1);
  renderer->GetGameObject()->Layer = 5;
  camera->CullingMask = ~(1 << 5);
  EXPECT_EQ(Seen(32, 32), Color32(0, 0, 0));

  // -1 has all bits set, so the camera sees layer 5 again and only the Hidden list can remove the
  // vehicle.
  camera->CullingMask = -1;
  camera->Hidden = {renderer->GetTransform()};
  EXPECT_EQ(Seen(32, 32), Color32(0, 0, 0));

  camera->Hidden.clear();
  // The effect value is still 0.5, which keeps the vehicle see-through. Wall and mark share the
  // distance 6, so the mark must win against the wall at equal depth.
  AddSheet({0, 0, 6}, Paint(Color::Black), 2);
  const Ref<Material> mark = New<Material>(Shader::Find(MarkShader));
  mark->SetColor(Color::Blue);
  AddSheet({0, 0, 6}, mark, 2);
  EXPECT_GT(Seen(32, 32).B, 100) << "the mark on the wall is visible through the fading vehicle";
}

TEST_F(ScenePictureTest, ACameraCanDrawFewerPixels) {
  AddSheet({0, 0, 5}, Paint(Color::Red));
  const auto colours = [] {
    const std::vector<Color32> pixels = ScreenPicture(64, 64).Pixels;
    // Counts the pixels that look exactly like the corner and those that look exactly like the
    // middle. At full resolution there are no other colours, so both counts add up to 4096.
    return std::pair(std::ranges::count(pixels, pixels[0]), std::ranges::count(pixels, pixels[64 * 32 + 32]));
  };
  const auto [around, middle] = colours();
  EXPECT_EQ(around + middle, 64 * 64);
  camera->ResolutionScale = 0.7f;
  const auto [coarseAround, coarseMiddle] = colours();
  EXPECT_LT(coarseAround + coarseMiddle, 64 * 64) << "pixels at the edge have mixed colours";
  EXPECT_NEAR(static_cast<double>(coarseMiddle), static_cast<double>(middle), 0.2 * static_cast<double>(middle));
}

TEST_F(ScenePictureTest, AMarkFadesAtTheEndOfItsTime) {
  auto renderer = AddSheet({0, 0, 5}, New<Material>(Shader::Find(EndingShader)));
  const Ref<Mesh> mark = renderer->GetComponent<MeshFilter>()->Mesh();
  // The factor 0.0001 brings the end time into the range of a colour. The mark ends 3 seconds from
  // now: it is whole at first, half visible one second after its end and gone after two and a
  // half.
  mark->SetColors(std::vector<Color>(4, {1, 0, 0, (Time::TimeSinceLevelLoad() + 3) * 0.0001f}));
  EXPECT_EQ(Seen(32, 32), Color32(255, 0, 0));
  runtime.Frame(4);
  EXPECT_NEAR(Seen(32, 32).R, 128, 3);
  runtime.Frame(1.5f);
  EXPECT_EQ(Seen(32, 32), Color32(0, 0, 0));
}

// A white sun must leave the paint as it is without any sun. A red sun takes away green but no
// red, and an object outside the sun's mask loses more than half of its light.
TEST_F(ScenePictureTest, TheSunLightsOnlyLayersOfItsMask) {
  auto renderer = AddSheet({0, 0, 5}, Paint(Color::White));
  const Color32 plain = Seen(32, 32);
  auto sun = GameObject::Create("sun")->AddComponent<Light>();
  sun->Shadows = LightShadows::Soft;
  sun->GetTransform()->SetRotation(Quaternion::Euler(50, -30, 0));
  EXPECT_EQ(Seen(32, 32), plain);
  sun->Color = Color::Red;
  EXPECT_EQ(Seen(32, 32).R, plain.R);
  EXPECT_LT(Seen(32, 32).G, plain.G / 2);
  sun->CullingMask = 1 << 7;
  EXPECT_LT(Seen(32, 32).R, plain.R / 2);
  renderer->GetGameObject()->Layer = 7;
  EXPECT_EQ(Seen(32, 32).R, plain.R);
}

TEST_F(ScenePictureTest, PaintsHaveAPatternAndAMovingHighlight) {
  auto renderer = AddSheet({0, 0, 5}, Paint(Color::Red));
  renderer->GetComponent<MeshFilter>()->Mesh()->SetUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  const Color32 plain = Seen(32, 32);
  const Ref<Material> paint = renderer->Material();
  paint->SetTexture("_PaintPattern", Texture2D::Black());
  paint->SetFloat("_PaintFloat", 0.5f);
  EXPECT_EQ(Seen(32, 32), plain) << "the pattern has no mode yet";
  paint->SetInt("_PaintInt", 1);
  // The black pattern is mixed in by one half, which halves the red.
  EXPECT_NEAR(Seen(32, 32).R, plain.R / 2, 2);

  const Ref<Mesh> box = renderer->GetComponent<MeshFilter>()->Mesh();
  // The texture coordinates stay, but the bounds must be computed again because the sheet now
  // reaches from z = -1 to 1.
  box->SetVertices({{-1, -1, -1}, {-1, 1, -1}, {1, 1, 1}, {1, -1, 1}});  // the right side is farther away than the left
  box->RecalculateBounds();
  auto light = New<Texture2D>(1, 4);
  light->SetPixels(std::vector<Color>{Color::Clear, Color::Blue, Color::Blue, Color::Clear});
  paint->SetTexture("_SweepTex", light);
  auto shines = [&](float progress) {
    paint->SetFloat("_SweepProgress", progress);
    // The three pixels hit the slanted sheet at about 27, 52 and 78 percent of its width, counted
    // from the left. The highlight passes the first at 0.33 and the second at 0.5.
    return std::array{Seen(26, 32).B > 100, Seen(32, 32).B > 100, Seen(37, 32).B > 100};
  };
  EXPECT_EQ(shines(0), (std::array{false, false, false}));
  EXPECT_EQ(shines(0.33f), (std::array{true, false, false}));
  EXPECT_EQ(shines(0.5f), (std::array{false, true, false}));
}

TEST_F(ScenePictureTest, WithoutAFilterFineTexturesAreBlurred) {
  auto lines = New<Texture2D>(16, 16);
  std::vector<Color> pixels(256, Color::White);
  // The width is even, so every second pixel in the list gives upright black and white stripes. A
  // stripe is less than two screen pixels wide at distance 4.
  for (std::size_t i = 0; i < pixels.size(); i += 2) pixels[i] = Color::Black;
  lines->SetPixels(pixels);
  auto renderer = AddSheet({0, 0, 4}, Paint(Color::White));
  renderer->GetComponent<MeshFilter>()->Mesh()->SetUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
  renderer->Material()->SetMainTexture(lines);
  const auto contrast = [] {
    int least = 255, most = 0;
    // These columns lie well inside the sheet, so its edges cannot add contrast.
    for (int x = 26; x < 38; ++x)
      least = std::min<int>(least, Seen(x, 32).R), most = std::max<int>(most, Seen(x, 32).R);
    return most - least;
  };
  EXPECT_GT(contrast(), 100);
  QualitySettings::AnisotropicFiltering = 0;
  EXPECT_LT(contrast(), 10);
}

// The first sheet fills the whole picture, so the corner has paint to darken. Most effects are
// switched off before the next one is checked, but the vignette stays on and must leave the middle
// nearly unchanged.
TEST_F(ScenePictureTest, ACameraChangesThePictureOfItsScene) {
  AddSheet({0, 0, 5}, Paint(Color::Red), 9);
  const Color32 middle = Seen(32, 32), corner = Seen(1, 1);
  auto grade = camera->GetGameObject()->AddComponent<ScreenGrade>();
  grade->HasOcclusion = true;
  EXPECT_LT(Seen(32, 32).R, middle.R * 0.95f) << "the ground would hide half of the sky";
  grade->HasOcclusion = false;
  grade->Vignette = 0.5f;
  EXPECT_NEAR(Seen(32, 32).R, middle.R, 1);
  EXPECT_LT(Seen(1, 1).R, corner.R * 2 / 3);
  grade->HasGrain = true;
  const std::vector<Color32> before = ScreenPicture(64, 64).Pixels;
  EXPECT_NEAR(Seen(32, 32).R, middle.R, 16);
  // The grain changes with time, so the same scene gives another picture in the next frame.
  runtime.Frame(0.01f);
  EXPECT_NE(ScreenPicture(64, 64).Pixels, before);
  grade->HasGrain = false;

  AddSheet({0, 0, 4.5f}, Paint(Color::Black), 9);
  AddSheet({0, 0, 4}, Paint(Color::White));  // covers the pixels 18 to 45
  EXPECT_EQ(Seen(17, 32), Color32(0, 0, 0));
  grade->HasFringes = true;
  // Pixel 17 is just outside the white sheet and 45 just inside. Red without blue at both means
  // that red reaches further out from the centre than blue.
  for (int edge : {17, 45}) {
    EXPECT_GT(Seen(edge, 32).R, 100);
    EXPECT_EQ(Seen(edge, 32).B, 0);
  }
  EXPECT_EQ(Seen(32, 32).R, Seen(32, 32).B);
  grade->HasFringes = false;
  grade->HasSmoothEdges = true;
  for (int x : {17, 45}) {
    EXPECT_GT(Seen(x, 32).R, 40);
    EXPECT_LT(Seen(x, 32).R, 200);
  }
  EXPECT_EQ(Seen(16, 32).R, 0);
  grade->Saturation = 0;
  const Color32 plain = Seen(32, 32);
  EXPECT_EQ(plain.R, plain.B);
  EXPECT_GT(plain.B, 20);
  grade->Exposure = -1;
  // Pixels store gamma-encoded light, so half of the light gives 0.5 ^ (1 / 2.2) = 0.73 of the
  // value.
  EXPECT_NEAR(Seen(32, 32).G, 0.73f * plain.G, 2) << "half of the light";
}

TEST_F(ScenePictureTest, GlowIsAddedToItsBackground) {
  AddSheet({0, 0, 5}, Paint(Color::Red), 2);
  Color32 before = Seen(32, 32);
  auto glow = New<Material>(Shader::Find(GlowShader));
  glow->SetColor(Color::Green * 0.5f + Color(0, 0, 0, 0.5f));
  AddSheet({0, 0, 4}, glow);
  Color32 after = Seen(32, 32);
  // Added light leaves the red untouched, while blending would have reduced it.
  EXPECT_EQ(after.R, before.R);
  EXPECT_GT(after.G, 100);
}

TEST_F(ScenePictureTest, FogHidesDistantObjectsButNoEffects) {
  const auto wall = AddSheet({}, Paint(Color::Black), 2000);
  const auto seenAt = [&](float distance, int x) {
    wall->GetTransform()->SetPosition({0, 0, distance});
    return Seen(x, 32).B;
  };
  EXPECT_EQ(seenAt(900, 32), 0);
  const auto grade = camera->GetGameObject()->AddComponent<ScreenGrade>();
  // The expected values follow x / (1 + x) with x = (distance - Start) * Density. At 35 m x is
  // 0.5, which gives a third of 255, or 85. At 900 m the result would be 0.95, so the limit of 0.9
  // applies and gives 230. Nothing happens before Start.
  grade->Fog = {.Color = Color::Blue, .Start = 10, .Density = 0.02f, .HighestOpacity = 0.9f};
  EXPECT_EQ(seenAt(9, 32), 0);
  EXPECT_NEAR(seenAt(35, 32), 85, 2) << "x = 0.5";
  EXPECT_NEAR(seenAt(35, 63), 96, 2) << "the edge of the picture is 40 m away";
  EXPECT_NEAR(seenAt(900, 32), 230, 2);
  const Picture odd = ScreenPicture(63, 64);
  EXPECT_EQ(odd.Pixels[62], odd.Pixels[0]) << "the width is not a multiple of 4";

  const auto glow = New<Material>(Shader::Find(GlowShader));
  glow->SetColor(Color::Green);
  // The wall still stands at 900 m from the last call of seenAt. The glow in front of it keeps its
  // full green, although fog would cover most of a solid object there.
  AddSheet({0, 0, 800}, glow, 100);
  EXPECT_EQ(Seen(32, 32).G, 255);
}

TEST_F(ScenePictureTest, TheSkyIsDarkAtNightAndTheSameInAMirror) {
  camera->ClearFlags = CameraClear::Skybox;
  camera->BackgroundColor = Color::White;
  EXPECT_EQ(Seen(32, 32), Color32(255, 255, 255));
  auto moon = GameObject::Create("moon")->AddComponent<Light>();
  moon->Shadows = LightShadows::Soft;
  moon->Intensity = 0.2f;
  EXPECT_LT(Seen(32, 32).G, 128) << "the sky is dark even without a skybox";

  RenderSettings::Skybox = Paint(Color::White);
  camera->GetTransform()->SetLocalEulerAngles({-20, 0, 0});
  const std::vector<Color32> sky = ScreenPicture(64, 64).Pixels;
  const Matrix4x4 toCamera = camera->WorldToCameraMatrix();
  // The clip plane needs a normal and a point in camera space. The normal is turned only, while
  // the point is also moved. The fourth component is the negative product of both, so the plane
  // passes through the height 0.5.
  const Vector3 up = toCamera.MultiplyVector(Vector3::Up), water = toCamera.MultiplyPoint3x4({0, 0.5f, 0});
  camera->SetProjectionMatrix(camera->CalculateObliqueMatrix(Vector4(up, -Vector3::Dot(up, water))));
  EXPECT_EQ(ScreenPicture(64, 64).Pixels, sky) << "objects under water are cut off";
}

TEST_F(ScenePictureTest, AFireBehindAWallDoesNotShineThroughIt) {
  camera->GetGameObject()->AddComponent<ScreenGrade>()->Glow = 1;
  auto fire = GameObject::Create("fire", [](GameObject& object) {
    object.AddComponent<ParticleSystem>();
    object.AddComponent<ParticleSystemRenderer>()->SetMaterial(New<Material>(Shader::Find(GlowShader)));
  });
  fire->GetComponent<ParticleSystem>()->Emit({.Position = Vector3(0, 0, 20), .Velocity = Vector3::Zero}, 1);
  runtime.Frame(0.01f);
  // Pixel 35 is beside the fire, which is in the middle, so this red comes from the spreading
  // glow.
  EXPECT_GT(Seen(35, 32).R, 0);
  // The wall is black and nearer than the fire. Any red left here would be glow from hidden light.
  AddSheet({0, 0, 17}, Paint(Color::Black), 9);
  EXPECT_EQ(Seen(35, 32).R, 0);
}

TEST_F(ScenePictureTest, AProjectorShadesOnlyTheFirstStaticObject) {
  AddSheet({0, 0, 5}, Paint(Color::Red), 2);
  const Color32 middle = Seen(32, 32), edge = Seen(18, 32);
  auto addBox = [](float place, bool isStatic) {
    auto box = GameObject::Create("box");
    box->IsStatic = isStatic;
    // The offset of half a box puts the front face at the given place, so the static box begins
    // exactly at the sheet. The boxes have colliders but no renderers and do not appear in the
    // picture.
    box->GetTransform()->SetPosition({0, 0, place + 0.5f});
    box->AddComponent<BoxCollider>();
  };
  addBox(5, true);
  addBox(2, false);  // vehicles do not block their own shadow
  auto projector = GameObject::Create("sun")->AddComponent<Projector>();
  projector->Orthographic = true;
  // The shadow reaches 1 m to each side. At distance 5 pixel 39 is about 0.7 m from the centre and
  // inside it, and pixel 18 is about 1.2 m away and outside.
  projector->OrthographicSize = 1;
  projector->Material = Paint(Color::White);
  projector->Material->SetColor(Color::Black);
  EXPECT_LT(Seen(32, 32).R, middle.R / 4);
  EXPECT_LT(Seen(39, 32).R, middle.R / 2) << "a vehicle hides the middle of its shadow";
  EXPECT_EQ(Seen(18, 32), edge);
  QualitySettings::Shadows = 0;
  EXPECT_EQ(Seen(32, 32), middle);
  QualitySettings::Shadows = 2;
  // The sheet is 5 m away, so a shadow distance of 4 drops the shadow and one of 6 keeps it.
  QualitySettings::ShadowDistance = 4;
  EXPECT_EQ(Seen(32, 32), middle) << "too far away";
  QualitySettings::ShadowDistance = 6;
  EXPECT_LT(Seen(32, 32).R, middle.R / 4);
  projector->SetEnabled(false);
  EXPECT_EQ(Seen(32, 32), middle);
}

TEST_F(ScenePictureTest, LinesParticlesAndTemporaryMeshesAreDrawn) {
  auto line = GameObject::Create("line")->AddComponent<LineRenderer>();
  line->SetPositionCount(2);
  line->SetPositions({{-1, 2, 5}, {1, 2, 5}});
  line->StartWidth = line->EndWidth = 0.6f;
  line->SetMaterial(Paint(Color::Blue));
  auto sparks = GameObject::Create("sparks")->AddComponent<ParticleSystem>();
  sparks->Emit({.Position = Vector3(0, -2, 5), .Velocity = Vector3::Zero, .StartColor = Color32(0, 255, 0)}, 1);
  // This mesh is drawn for one frame only: it appears after the first Frame and is gone after the
  // second. The line and the particle belong to objects and need no new call.
  Graphics::DrawMesh(Sheet(0.5f), Matrix4x4::Translate({0, 0, 5}), Paint(Color::Red), 0);
  runtime.Frame(0.01f);

  EXPECT_GT(Seen(32, 54).B, 100);
  EXPECT_GT(Seen(32, 10).G, 100);
  EXPECT_GT(Seen(32, 32).R, 100);
  runtime.Frame(0.01f);
  EXPECT_EQ(Seen(32, 32).R, 0);
}

TEST_F(ScenePictureTest, AParticleCloseToTheCameraDoesNotFlash) {
  const auto sparks = GameObject::Create("sparks")->AddComponent<ParticleSystem>();
  const auto seenAt = [&](float distance) {
    sparks->Clear();
    sparks->Emit({.Position = Vector3(0, 0, distance), .Velocity = Vector3::Zero, .StartColor = Color32(0, 255, 0)}, 1);
    runtime.Frame(0.01f);
    return Seen(32, 32).G;
  };
  // A particle behind the camera surely cannot be seen, so it serves as the measure for an
  // invisible one.
  EXPECT_EQ(seenAt(0.9f), seenAt(-1)) << "a particle closer than 1 m is invisible";
  EXPECT_GT(seenAt(3), 150);
}

TEST_F(ScenePictureTest, SmokeIsDarkAtNightAndEndsSoftlyInAWall) {
  auto smoke = GameObject::Create("smoke")->AddComponent<ParticleSystem>();
  smoke->Emit({.Position = Vector3(0, 0, 5), .Velocity = Vector3::Zero, .StartColor = Color32(0, 255, 0)}, 1);
  runtime.Frame(0.01f);
  const auto behind = [&](float wall) {
    const auto sheet = AddSheet({0, 0, wall}, Paint(Color::Black));
    const int green = Seen(32, 32).G;
    // The wall must be gone at once, because the next call renders without a frame in between and
    // would otherwise see two walls.
    Object::DestroyImmediate(sheet->GetGameObject());
    return green;
  };
  // The particle is at 5 m. A wall just behind it hides nothing, one 7 cm in front hides about
  // half and one 20 cm in front hides all, so the smoke has no hard edge where it meets a wall.
  const int whole = behind(5.01f);
  EXPECT_GT(whole, 150);
  EXPECT_NEAR(behind(4.93f), whole / 2, whole / 4);
  EXPECT_EQ(behind(4.8f), 0);

  auto moon = GameObject::Create("moon")->AddComponent<Light>();
  moon->Shadows = LightShadows::Soft;
  moon->Intensity = 0.2f;
  EXPECT_LT(behind(6), whole / 2);
}

TEST_F(ScenePictureTest, ACameraWithATargetDrawsOnlyThere) {
  AddSheet({0, 0, 5}, Paint(Color::Red));
  auto target = New<RenderTexture>(32, 32, 24);
  camera->TargetTexture = target;
  camera->Render();
  // The camera leaves the target and looks elsewhere, so the red can only come from the picture
  // that was stored in the target.
  camera->TargetTexture = {};
  camera->GetTransform()->SetPosition({100, 0, 0});

  RenderTexture::SetActive(target);
  auto picture = New<Texture2D>(8, 8);
  // ReadPixels reads from the active target. Pixel (4, 4) of the copy is (16, 16) of the target
  // here, its centre, and (4, 4) in the second copy, which is background.
  picture->ReadPixels({12, 12, 8, 8}, 0, 0);
  EXPECT_GT(picture->GetPixel(4, 4).R, 0.4f);
  picture->ReadPixels({0, 0, 8, 8}, 0, 0);
  EXPECT_EQ(picture->GetPixel(4, 4).R, 0);
}

// The sheet shows the same texture that the camera draws into. The camera must still finish its
// picture.
TEST_F(ScenePictureTest, AMirrorDoesNotShowItself) {
  const auto target = New<RenderTexture>(32, 32, 24);
  const auto mirror = Paint(Color::White);
  mirror->SetMainTexture(target);
  AddSheet({0, 0, 5}, mirror);
  camera->TargetTexture = target;
  camera->Render();
  EXPECT_TRUE(PictureOf(target));
}

TEST_F(ScenePictureTest, AScreenshotShowsTheScreen) {
  AddSheet({0, 0, 5}, Paint(Color::Red));
  auto file = std::filesystem::temp_directory_path() / "picture_test.png";
  ScreenCapture::CaptureScreenshot(file, 2);
  auto image = ReadImage(File::ReadAllBytes(file));
  // The image is already in memory, so the file is removed before a failed check can end the test.
  std::filesystem::remove(file);
  ASSERT_TRUE(image);
  EXPECT_EQ(image->Width, 128);
  // The factor 2 doubles both sides of the 64 x 64 screen, which moves the middle to (64, 64).
  EXPECT_GT(image->Pixels[64 * 128 + 64].R, 100);
  EXPECT_EQ(image->Pixels[0], Color32(0, 0, 0));
}

}  // namespace
}  // namespace platform
