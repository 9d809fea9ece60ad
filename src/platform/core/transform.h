#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "platform/core/component.h"
#include "platform/core/matrix.h"

namespace platform {

enum class Space { World, Self };

/// The pose of a game object, and its place in the tree.
class Transform : public Component {
 public:
  Vector3 Position() const;
  void SetPosition(const Vector3& value);
  Quaternion Rotation() const;
  void SetRotation(const Quaternion& value);
  Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
  void SetEulerAngles(const Vector3& degrees) { SetRotation(Quaternion::Euler(degrees)); }
  void SetPose(const Vector3& position, const Quaternion& rotation);  // faster than setting both one after the other

  Vector3 LocalPosition() const;
  void SetLocalPosition(const Vector3& value);
  Quaternion LocalRotation() const { return localRotation; }
  void SetLocalRotation(const Quaternion& value);
  Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
  void SetLocalEulerAngles(const Vector3& degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
  Vector3 LocalScale() const { return localScale; }
  void SetLocalScale(const Vector3& value);
  Vector3 LossyScale() const;

  Vector3 Forward() const { return Rotation() * Vector3::Forward; }
  Vector3 Right() const { return Rotation() * Vector3::Right; }
  Vector3 Up() const { return Rotation() * Vector3::Up; }
  void SetForward(const Vector3& value) { SetRotation(Quaternion::LookRotation(value)); }
  void SetRight(const Vector3& value) { SetRotation(Quaternion::FromToRotation(Vector3::Right, value)); }
  void SetUp(const Vector3& value) {  // does not keep the heading
    SetRotation(Quaternion::FromToRotation(Vector3::Up, value));
  }

  Ref<Transform> Parent() const;
  void SetParent(const Ref<Transform>& value, bool keepWorldPose = true);  // appends as last child
  Ref<Transform> Root() const;
  int ChildCount() const { return static_cast<int>(children.size()); }
  Ref<Transform> GetChild(int index) const;
  std::vector<Ref<Transform>> Children() const;       // a copy of the list
  Ref<Transform> Find(std::string_view path) const;   // "a/b"; also finds inactive objects
  bool IsChildOf(const Ref<Transform>& other) const;  // true for itself
  int GetSiblingIndex() const;
  void SetSiblingIndex(int index);  // clamps
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling();

  Vector3 TransformPoint(const Vector3& local) const;
  Vector3 TransformDirection(const Vector3& local) const;  // ignores scale
  Vector3 TransformVector(const Vector3& local) const;
  Vector3 InverseTransformPoint(const Vector3& world) const;
  Vector3 InverseTransformDirection(const Vector3& world) const;
  Vector3 InverseTransformVector(const Vector3& world) const;
  const Matrix4x4& LocalToWorldMatrix() const;
  Matrix4x4 WorldToLocalMatrix() const;

  void Translate(const Vector3& way, Space space = Space::Self);
  void Rotate(const Vector3& euler, Space space = Space::Self);
  void Rotate(const Vector3& axis, float degrees, Space space = Space::Self);
  void RotateAround(const Vector3& point, const Vector3& axis, float degrees);  // a zero axis changes nothing
  void LookAt(const Vector3& point, const Vector3& up = Vector3::Up);

  bool HasChanged = true;                            // set by every change of the world pose; the reader clears it
  std::uint32_t Version() const { return version; }  // changes with every change of the world pose

  void VisitFields(FieldVisitor&) override {}  // none: cloning copies the local pose separately

 protected:
  friend struct ObjectAccess;

  /// For rectangles, whose position depends on the parent's rectangle. `PlaceLocally` is called before the local
  /// position is read, `LocallyPlaced` after it was written.
  virtual void PlaceLocally() const {}
  virtual void LocallyPlaced() {}
  // Called for a new parent, or if the parent became a rectangle, before behaviours are informed.
  virtual void ParentChanged() {}
  // Called when children are added, removed or reordered; plain transforms pass it to their parent.
  virtual void ChildrenChanged() {
    if (parent) parent->ChildrenChanged();
  }
  virtual void CopyPlaceFrom(const Transform& source);
  bool placesItself = false;  // true for rectangles: PlaceLocally must be called
  static bool PlacesItself(const Transform* other) { return other && other->placesItself; }
  // Counts the changes of all rectangles. If the number is the same as before, no rectangle has moved.
  static inline std::uint32_t rectangleChanges = 0;
  void MarkChanged();  // marks this transform and everything below it

  mutable Vector3 localPosition = {};
  Quaternion localRotation = Quaternion::Identity;
  Vector3 localScale = Vector3::One;

  Transform* parent = nullptr;
  std::vector<Transform*> children;

 private:
  void Update() const;  // calculates the world pose from the local one
  Quaternion ParentRotation() const;

  mutable Matrix4x4 world;
  mutable Quaternion worldRotation;
  mutable bool isStale = true;
  bool tellsMoves = false;  // whether a component of the object follows its moves
  std::uint32_t version = 1;
};

}  // namespace platform
