/*
 * Checks the temporal method, from the jitter of the projection to the history textures passed
 * from frame to frame, and the presets of the edge method. The jitter exists only while the camera
 * renders, so a listener on the camera has to record the matrix during the frame.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using AntiAliasingTest = StackScene;

namespace {

/// Records the projection matrix that the camera uses for rendering.
struct ProjectionWatch : Behaviour, CameraListener {
  // After the frame the plain matrix is back, so this is the moment to see the shifted one.
  void OnPreRender() override { Seen = GetComponent<Camera>()->ProjectionMatrix(); }
  Matrix4x4 Seen;
};

}  // namespace

TEST_F(AntiAliasingTest, JittersInACycleOfEight) {
  // 72 is 8 * 9, which turns the fractions of the sequence into whole numbers: (1/2, 1/3) becomes
  // (36, 24), and (3/4, 1/9) becomes (54, 8).
  On<AntiAliasFxModel>().Settings = {.Method = AntiAliasFxSettings::Temporal, .JitterSpread = 72};
  std::vector<Vector2> jitters;
  driver->JitteredProjection = [&](Vector2 jitter) { return jitters.push_back(jitter), Matrix4x4::Identity; };
  // The ninth frame shows that the cycle begins again at zero.
  Frame(9);
  const Vector2 wanted[] = {{0, 0}, {36, 24}, {18, 48}, {54, 8}, {9, 32}, {45, 56}, {27, 16}, {63, 40}, {0, 0}};
  for (int i = 0; i < 9; ++i) EXPECT_THAT(Vector3(At(jitters, i)), IsAbout(wanted[i].X, wanted[i].Y)) << i;
}

TEST_F(AntiAliasingTest, ShiftsTheViewByTheJitterAndRestoresIt) {
  On<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  auto watch = view->AddComponent<ProjectionWatch>();
  for (bool isOrthographic : {false, true}) {
    camera->Orthographic = isOrthographic;
    const Matrix4x4 plain = camera->ProjectionMatrix();
    // The first jitter of the cycle is zero, so a second frame is needed to see a shift.
    Frame(2);
    const Vector3 shift = watch->Seen.MultiplyPoint({1, 1, -10}) - plain.MultiplyPoint({1, 1, -10});
    const Vector4 jitter = Draw("TemporalAa").Values.GetVector("_Jitter");
    // Clip space is 2 wide and texture space 1, so the shift is -2 times the jitter. The factors
    // -500 and 1000 make both sides equal and large enough for the tolerance.
    EXPECT_THAT(Vector4(shift * -500), IsWithin(jitter * 1000, 0.001f));
    EXPECT_GT(jitter.X, 0);
    EXPECT_EQ(camera->ProjectionMatrix(), plain);
    EXPECT_EQ(Passes("TemporalAa"), Ints{isOrthographic});
  }
  // A debug view must be steady, so the camera renders with its plain matrix.
  Show(DebugViewFxSettings::Depth);
  Frame();
  EXPECT_EQ(watch->Seen, camera->ProjectionMatrix());
}

TEST_F(AntiAliasingTest, ReusesItsHistoryWhileTheSizeStaysTheSame) {
  On<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  Frame();
  EXPECT_EQ(Story(), "TemporalPrepass:0 1920x1080, TemporalAa:2 1920x1080, TemporalAa:0 1920x1080, copy screen");
  // Pass 0 writes two targets; the second is the history that the next frame reads.
  const Ref<RenderTexture> written = At(Draw("TemporalAa", 1).Targets, 1);
  Frame();
  EXPECT_EQ(Draw("TemporalAa").Values.GetTexture("_History"), written);
  EXPECT_THAT(Draw("TemporalAa").Values.GetVector("_FinalBlend"), IsAbout(0.95f, 0.85f, 6000));
  // A history of another size is useless, so pass 2 fills a new one.
  ScreenData().Width = 1280;
  Frame();
  EXPECT_EQ(Passes("TemporalAa"), (Ints{2, 0}));
  // With a single render target the history cannot be written beside the picture, and the effect
  // is left out.
  SystemInfo::SupportedRenderTargetCount = 1;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}

TEST_F(AntiAliasingTest, RejectsAnUnknownEdgePreset) {
  // 4 is the last valid preset; 5 is reported as an error.
  On<AntiAliasFxModel>().Settings.EdgePreset = 4;
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_QualitySettings"), IsAbout(1, 0.063f, 0.0312f));
  On<AntiAliasFxModel>().Settings.EdgePreset = 5;
  ExpectErrors(1);
  Frame();
}
