#pragma once

#include "platform/core/component.h"
#include "platform/graphics/mesh.h"

namespace platform {

/// The mesh that a MeshRenderer shows.
class MeshFilter final : public Component {
 public:
  /// Returns a mesh that only this filter uses. A shared mesh is replaced by a copy first.
  Ref<platform::Mesh> Mesh();
  void SetMesh(const Ref<platform::Mesh>& value) { SetSharedMesh(value); }
  Ref<platform::Mesh> SharedMesh() const { return mesh; }
  void SetSharedMesh(const Ref<platform::Mesh>& value);  // a mesh created at run time belongs to this filter alone

  void VisitFields(FieldVisitor& visitor) override {
    Component::VisitFields(visitor);
    visitor.Each("SharedMesh", mesh);
  }

 private:
  Ref<platform::Mesh> mesh;
  bool isOwn = false;
};

}  // namespace platform
