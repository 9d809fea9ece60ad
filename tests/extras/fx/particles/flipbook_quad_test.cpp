/*
 * Sets the clock to chosen moments after the quad's start and checks which cell of a texture sheet
 * the material shows. The cell follows from elapsed time, frame rate, grid size, frame count and
 * looping.
 */
#include "extras/fx/particles/flipbook_quad.h"

#include <gtest/gtest.h>

#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"
#include "services/loop/game_time.h"

using namespace game;

static const std::string SheetShader = Shader::Define({.Name = "FlipbookTest"});

TEST(Flipbook, ShowsTheFramesOfItsSheetInOrder) {
  Runtime runtime;
  ServiceRegistry::Instance().Register<ITimeSource>(std::make_shared<EngineTimeSource>());
  auto quad = GameObject::Create("Quad", [](GameObject& object) {
                auto flipbook = object.AddComponent<FlipbookQuad>();
                flipbook->DrawMaterial = New<Material>(Shader::Find(SheetShader));
                flipbook->Columns = 4;
                flipbook->Rows = 2;
                flipbook->FramesPerSecond = 1;
              })->GetComponent<FlipbookQuad>();
  auto offsetAt = [&](double seconds) {
    // Time is counted from the quad's own start, so the clock is set relative to it.
    Clocks().Real = quad->StartTime + seconds;
    quad->UpdateFrame();
    return quad->DrawMaterial->MainTextureOffset();
  };
  // Frame 0 is the top left cell; texture offsets count from the bottom, hence 0.5 for the upper
  // of two rows.
  EXPECT_EQ(offsetAt(0), Vector2(0, 0.5f));
  // Frame 5 of a sheet with 4 columns is column 1 in the lower row.
  EXPECT_EQ(offsetAt(5.5), Vector2(0.25f, 0));
  EXPECT_EQ(quad->DrawMaterial->MainTextureScale(), Vector2(0.25f, 0.5f));
  // Frame 9 wraps round the 8 cells to frame 1.
  EXPECT_EQ(offsetAt(9.5), Vector2(0.25f, 0.5f));
  quad->Loop = false;
  // Without looping, the time stops at the last cell, frame 7.
  EXPECT_EQ(offsetAt(99), Vector2(0.75f, 0));
  quad->Columns = 0;
  EXPECT_THROW(offsetAt(1), DivideByZeroError);
  quad->Columns = 4;
  quad->FrameCount = 3;
  quad->Loop = true;
  // A frame count of 3 shortens the loop: 5 modulo 3 is frame 2, still in the upper row.
  EXPECT_EQ(offsetAt(5.5), Vector2(0.5f, 0.5f));
  ServiceRegistry::Reset();
}
