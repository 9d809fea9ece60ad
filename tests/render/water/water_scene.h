#pragma once

#include "render/postfx/fx_scene.h"
#include "render/water/water_material.h"

namespace test {

/// A surface 1 m high that is not in the water's layer, and a camera 4 m above it that looks slightly downwards.
class WaterScene : public FxScene {
 protected:
  WaterScene() { view->GetTransform()->SetPose({3, 5, -7}, Quaternion::Euler(20, 0, 0)); }

  template <class T>
  Ref<T> Add(const std::function<void(GameObject&)>& more = [](GameObject&) {}) {
    surface = GameObject::Create("Lake", [&](GameObject& object) {
      object.GetTransform()->SetPosition({0, 1, 0});
      object.AddComponent<MeshRenderer>()->SetSharedMaterial(material);
      object.AddComponent<T>();
      more(object);
    });
    return surface->GetComponent<T>();
  }
  static std::vector<DrawRecord> HiddenViews() {
    std::vector<DrawRecord> views = Records(DrawKind::Camera);
    std::erase_if(views, [](const DrawRecord& record) { return record.Camera->Enabled(); });
    return views;
  }
  /// Returns the depth of a point, from -1 on the near plane to 1 on the far plane.
  static float DepthOf(const Camera& camera, const Vector3& point) {
    return (camera.ProjectionMatrix() * camera.WorldToCameraMatrix()).MultiplyPoint(point).Z;
  }

  Ref<Material> material =
      New<Material>(Shader::Find(Shader::Define({.Name = "Lake",
                                                 .Tags = {{WaterShaderIds::ModeTag, "Refractive"}},
                                                 .Properties = {{"_Reflection", PropertyKind::Texture}}})));
  Ref<GameObject> surface;
};

}  // namespace test
