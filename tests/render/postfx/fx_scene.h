/*
 * Gives the post-processing tests one scene to render and a way to read back what was drawn. A
 * test advances the runtime with Frame and then reads the draw log, either as one text from Story
 * or as single records from Draw and LastDraw, which filter through Draws. The log is shared state
 * outside the fixture, so the helpers are static and describe what it holds at the moment of the
 * call. The destructor closes a test by destroying the camera object and counting the temporary
 * textures.
 */
#pragma once

#include <gmock/gmock.h>

#include "platform/core/testing.h"
#include "platform/graphics/graphics.h"
#include "platform/graphics/testing.h"
#include "platform/machine/quality.h"
#include "platform/machine/system_info.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "render/postfx/fx_graphics.h"
#include "support/expected_errors.h"

namespace test {

using namespace game;
using Ints = std::vector<int>;

// Both sides are widened to Vector4, and the tolerance bounds the length of their difference, not
// each component.
MATCHER_P2(IsWithin, wanted, tolerance, "is " + Vector4(wanted).ToText("F5")) {
  *result_listener << "it is " << Vector4(arg).ToText("F5");
  return Vector4::Distance(Vector4(arg), Vector4(wanted)) <= tolerance;
}
// Components left out are expected to be 0; they are not ignored.
inline auto IsAbout(float x, float y, float z = 0, float w = 0) { return IsWithin(Vector4(x, y, z, w), 2e-4f); }

/// A main camera with 1920 x 1080 pixels, and the draws of its last frame. After the test, no temporary texture may be
/// left.
class FxScene : public testing::Test {
 protected:
  // The body runs before the members are destroyed, so the runtime still exists while the view is
  // taken down.
  ~FxScene() override {
    Object::DestroyImmediate(view);
    EXPECT_EQ(OpenTemporaries(), 0);
  }

  void Frame(int count = 1) {
    for (int i = 0; i < count; ++i) runtime.Frame(1 / 30.0f);
  }
  static void Lacks(RenderTextureFormat format) {
    SystemInfo::MissingRenderTextureFormats->insert(static_cast<int>(format));
  }
  static Ref<Texture2D> Picture(int width, int height) { return New<Texture2D>(width, height); }

  // The name of an empty effect is just the common prefix, so cutting off its length leaves the
  // short name, such as "Glow".
  static std::string ShaderOf(const DrawRecord& record) {
    return record.Shader ? record.Shader->Name().substr(FxShaderName("").size()) : "copy";
  }
  /// Returns the draws with a shader. Draws without a shader are called "copy".
  static std::vector<DrawRecord> Draws(std::string_view shader = {}) {
    std::vector<DrawRecord> draws;
    for (const DrawRecord& record : DrawLog::Records()) {
      // A blit counts even without a material; records of other kinds need one.
      const bool isDraw = record.Material || record.Kind == DrawKind::Blit;
      if (isDraw && (shader.empty() || ShaderOf(record) == shader)) draws.push_back(record);
    }
    return draws;
  }
  static DrawRecord Draw(std::string_view shader, int index = 0) { return At(Draws(shader), index); }
  static DrawRecord LastDraw() { return At(Draws(), std::ssize(Draws()) - 1); }
  static Ints Passes(std::string_view shader) {
    Ints passes;
    for (const DrawRecord& record : Draws(shader)) passes.push_back(record.Pass);
    return passes;
  }
  /// Describes the draws as "Glow:0 960x540, copy screen": shader, pass (omitted for all passes) and target.
  static std::string Story(std::string_view shader = {}) {
    std::string story;
    for (const DrawRecord& record : Draws(shader)) {
      story += (story.empty() ? "" : ", ") + ShaderOf(record) +
               (record.Pass == AllPasses ? "" : FormatText(":{0}", record.Pass));
      // With several targets only the first is named. No target, or an empty one, means the
      // screen.
      const Ref<RenderTexture> target = record.Targets.empty() ? nullptr : record.Targets.front();
      story += target ? FormatText(" {0}x{1}", target->Width(), target->Height()) : " screen";
    }
    return story;
  }
  static std::vector<DrawRecord> Records(DrawKind kind) {
    std::vector<DrawRecord> records = DrawLog::Records();
    std::erase_if(records, [&](const DrawRecord& record) { return record.Kind != kind; });
    return records;
  }
  static int Warnings() { return static_cast<int>(std::ranges::count(LogLines(), LogType::Warning, &LogLine::Type)); }

  // Members are built in this order: the runtime must exist before the view, and the view before
  // its camera is fetched.
  Runtime runtime;
  Ref<GameObject> view = GameObject::Create("View", [](GameObject& object) {
    object.Tag = "MainCamera";
    object.AddComponent<Camera>();
  });
  Ref<Camera> camera = view->GetComponent<Camera>();
};

}  // namespace test
