/*
 * Runs a textured line for two frames and checks its end, texture scale and offset.
 */
#include "extras/fx/beams/line_texture_scroller.h"

#include <gtest/gtest.h>

#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

static const std::string ScrolledShader = Shader::Define({.Name = "ScrollerTest"});

TEST(LineTextureScroller, TheLineFollowsItsEndPoint) {
  Runtime runtime;
  Ref<LineTextureScroller> scroller = GameObject::Create("Line", [](GameObject& object) {
                                        auto line = object.AddComponent<LineRenderer>();
                                        line->SetPositionCount(2);
                                        line->SetSharedMaterial(New<Material>(Shader::Find(ScrolledShader)));
                                        object.AddComponent<LineTextureScroller>()->ScrollRate = 3;
                                      })->GetComponent<LineTextureScroller>();
  scroller->EndPoint = {0, 45, 60};
  runtime.Frame(0.25f);
  runtime.Frame(0.25f);
  // The test does not set Line; the scroller has taken the renderer from its own object.
  EXPECT_EQ(scroller->Line->GetPosition(1), Vector3(0, 45, 60));
  // The line is 75 long, as 45² + 60² = 75², and the texture repeats once per 30 units.
  EXPECT_EQ(scroller->Line->SharedMaterial()->MainTextureScale().X, 2.5f);
  // 3 per second for 0.5 s makes 1.5, of which the fraction remains.
  EXPECT_EQ(scroller->Line->SharedMaterial()->MainTextureOffset().X, 0.5f);
}
