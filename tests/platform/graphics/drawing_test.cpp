/*
 * Checks that direct draws and compute dispatches leave the right records in the draw log, that
 * buffers keep to their size, and that a screenshot can be read back as a picture. The tests call
 * the static graphics functions and then read the records in the order of the draws. The runtime
 * in the fixture provides the frame that clears the log.
 */
#include <gtest/gtest.h>

#include "platform/graphics/graphics.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

class DrawingTest : public testing::Test {
 protected:
  Ref<Material> NewMaterial() { return New<Material>(Shader::Find(Shader::Define({.Name = "Plain"}))); }
  Runtime runtime;
};

}  // namespace

TEST_F(DrawingTest, DrawsAreRecordedWithTheirTargets) {
  auto material = NewMaterial();
  auto a = New<RenderTexture>(4, 4, 24), b = New<RenderTexture>(4, 4, 0);
  material->SetFloat("_Step", 1);
  material->EnableKeyword("SOFT");
  Graphics::SetRenderTarget({a->ColorBuffer(), b->ColorBuffer()}, a->DepthBuffer());
  Graphics::DrawShape(material, 2, {.Topology = Topology::TriangleStrip, .Vertices = {{{0, 0, 0.1f}, {1, 0}}}});
  // Changed after the first draw, whose record must keep the value 1 and the keyword.
  material->SetFloat("_Step", 2);
  material->ClearKeywords();
  RenderTexture::SetActive({});
  Graphics::DrawMeshNow(New<Mesh>(), Matrix4x4::Translate({1, 2, 3}), material);
  Graphics::BlitMultiTap(a, a, material, {{1, 1}, {-1, -1}});
  Gizmos::DrawLine({0, 0, 0}, {1, 1, 1}, Color::Red);

  auto& drawn = DrawLog::Records();
  ASSERT_EQ(drawn.size(), 4u);
  EXPECT_EQ(drawn[0].Targets, (std::vector{a, b}));
  EXPECT_TRUE(b->IsCreated());
  EXPECT_EQ(drawn[0].Pass, 2);
  EXPECT_EQ(drawn[0].Values.GetFloat("_Step"), 1) << "the record has the values at the time of the draw";
  EXPECT_TRUE(drawn[0].Keywords.contains("SOFT"));
  // Positions from 0 to 1 become -1 to 1, so x = 1 stays 1 and y = 0 becomes -1.
  EXPECT_EQ(drawn[0].Shape.Projection.MultiplyPoint({1, 0, 0}), Vector3(1, -1, -0.980198f))
      << "positions go from 0 to 1 across the target";
  EXPECT_TRUE(drawn[1].Targets.empty()) << "no target means the screen";
  EXPECT_EQ(drawn[1].Values.GetFloat("_Step"), 2);
  // One point for each offset of the blit.
  EXPECT_EQ(drawn[2].Points.size(), 2u);
  EXPECT_EQ(DrawLog::Count(DrawKind::Gizmo), 1);

  runtime.Frame(0.1f);
  EXPECT_TRUE(DrawLog::Records().empty()) << "the log is cleared in each frame";
  DrawLog::Recording = false;
  Graphics::Blit(a, b);
  EXPECT_TRUE(DrawLog::Records().empty());
}

TEST_F(DrawingTest, ComputeShadersRunWithTheirBuffers) {
  auto points = New<ComputeBuffer>(10, 28, ComputeBufferType::Append);
  auto arguments = New<ComputeBuffer>(1, 16, ComputeBufferType::IndirectArguments);
  // Four values of 4 bytes fill the 16 bytes exactly.
  arguments->SetData(std::vector<std::uint32_t>{9, 1, 0, 0});
  // Writes the number of appended elements over the first value, so 9 becomes 0 and the 1 at byte
  // 4 stays.
  ComputeBuffer::CopyCount(points, arguments, 0);
  EXPECT_EQ(arguments->Bytes()[0], std::byte{0}) << "no shader appended anything";
  EXPECT_EQ(arguments->Bytes()[4], std::byte{1});
  // The count takes 4 bytes and would need bytes 13 to 16, but the last one is byte 15.
  EXPECT_THROW(ComputeBuffer::CopyCount(points, arguments, 13), ArgumentError);
  // Five values need 20 bytes, more than the buffer holds.
  EXPECT_THROW(arguments->SetData(std::vector<int>(5)), ArgumentError);

  auto histogram = New<ComputeShader>(std::vector<std::string>{"Clear", "Count"});
  int kernel = histogram->FindKernel("Count");
  EXPECT_THROW(histogram->FindKernel("Draw"), ArgumentError);
  histogram->SetBuffer(kernel, "_Points", points);
  Graphics::SetRandomWriteTarget(1, points);
  histogram->Dispatch(kernel, 60, 34, 1);
  // The record keeps its own list of targets, so clearing them here does not change what is
  // checked below.
  Graphics::ClearRandomWriteTargets();
  const DrawRecord& drawn = DrawLog::Records().back();
  EXPECT_EQ(drawn.Label, "Count");
  // The record holds the group counts of the dispatch as a point.
  EXPECT_EQ(drawn.Points.front(), Vector3(60, 34, 1));
  EXPECT_EQ(drawn.Values.GetBuffer("_Points"), points);
  EXPECT_EQ(drawn.RandomWriteTargets.at(1), points);
}

TEST_F(DrawingTest, ScreenshotsArePngsOfTheScreensSize) {
  auto file = std::filesystem::temp_directory_path() / "graphics_screenshot_test.png";
  Graphics::Clear(true, true, Color::Blue);
  ScreenCapture::CaptureScreenshot(file, 1);
  // The initial size does not matter, because loading replaces it with the size of the picture.
  auto picture = New<Texture2D>(1, 1);
  ASSERT_TRUE(picture->LoadImage(File::ReadAllBytes(file)));
  std::filesystem::remove(file);
  EXPECT_EQ(picture->Width(), 1920);
  EXPECT_EQ(picture->GetPixel(5, 5), Color::Blue);
}
