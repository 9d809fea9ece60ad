/*
 * Switches between two cameras and checks that the picture comes from the one shown, with its own
 * shader, while the other object is inactive.
 */
#include "extras/render/postfx/standalone/shader_pass.h"

#include "extras/fx/object_toggles.h"
#include "render/postfx/fx_scene.h"

using namespace test;
using ShaderPassTest = FxScene;

TEST_F(ShaderPassTest, APairToggleShowsOnlyOneCameraWithItsShader) {
  Ref<GameObject> other = GameObject::Create("Other view", [](GameObject& object) {
    object.AddComponent<Camera>();
    object.AddComponent<MaterialPassEffect>()->Shader = FxShader("Sepia");
  });
  const ObjectPairToggle views{camera, other};
  views.ShowSecond();
  Frame();
  EXPECT_EQ(Story(), "Sepia screen");
  EXPECT_FALSE(view->ActiveSelf());
  views.ShowFirst();
  EXPECT_TRUE(view->ActiveSelf() && !other->ActiveSelf());
}
