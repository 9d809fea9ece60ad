/*
 * Advances a tracer by frames of known length and checks its reach and the picture shown.
 */
#include "extras/fx/beams/line_tracer.h"

#include <gtest/gtest.h>

#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

static const std::string TracerShader = Shader::Define({.Name = "LineTracerTest"});

TEST(LineTracer, TheLineGrowsWhileItsPicturesPlay) {
  Runtime runtime;
  auto tracer = GameObject::Create("Tracer", [](GameObject& object) {
                  auto line = object.AddComponent<LineRenderer>();
                  line->SetPositionCount(2);
                  line->SetMaterial(New<Material>(Shader::Find(TracerShader)));
                  object.AddComponent<LineTracerAnimation>()->Line = line;
                })->GetComponent<LineTracerAnimation>();
  runtime.Frame(0.125f);
  // The line grows by 10 per second, so 0.125 s gives 1.25. After 0.625 s it would be 6.25, but it
  // stops at 3.
  EXPECT_EQ(tracer->Line->GetPosition(0), Vector3(0, 0, -1.25f));
  runtime.Frame(0.5f);
  EXPECT_EQ(tracer->Line->GetPosition(0), Vector3(0, 0, -3));
  // Four pictures per second, with the fraction dropped.
  EXPECT_EQ(tracer->LastFrame, 2);  // after 2.5 pictures
  EXPECT_EQ(tracer->Line->Material()->MainTextureOffset(), Vector2(0, 0.5f));
  runtime.Frame(0.25f);
  EXPECT_EQ(tracer->LastFrame, 0);  // after 3.5 pictures, the first one is shown again
  // Wrapping the picture number divides by this count, so zero ends in an exception.
  tracer->FrameCount = 0;
  EXPECT_THROW(tracer->Update(), DivideByZeroError);
}
