/*
 * Gives screen tests a shared shader with two passes and a helper that finds it by name; both are
 * inline, so several source files can include them.
 */
#pragma once

#include <gtest/gtest.h>

#include "fx/effect_world.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/testing.h"
#include "platform/machine/quality.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

namespace test {

using namespace game;

inline const std::string ScreenShader = Shader::Define({.Name = "ScreenTest", .Passes = 2});
inline Ref<Shader> ScreenTestShader() { return Shader::Find(ScreenShader); }

}  // namespace test
