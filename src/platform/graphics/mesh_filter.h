#pragma once

#include "platform/core/component.h"
#include "platform/graphics/mesh.h"

namespace platform {

/// The mesh that a MeshRenderer shows.
class MeshFilter final : public Component {
 public:
  /// The filter's own: one that it shares is replaced by a copy first.
  Ref<platform::Mesh> Mesh();
  void SetMesh(const Ref<platform::Mesh>& value) { SetSharedMesh(value); }
  Ref<platform::Mesh> SharedMesh() const { return mesh; }
  void SetSharedMesh(const Ref<platform::Mesh>& value);  // made at run time, it becomes the filter's own

  void VisitFields(FieldVisitor& visitor) override {
    Component::VisitFields(visitor);
    visitor.Each("SharedMesh", mesh);
  }

 private:
  Ref<platform::Mesh> mesh;
  bool isOwn = false;
};

}  // namespace platform
