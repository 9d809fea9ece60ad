/*
 * Keeps each node's local place as the source, and its world matrix and rotation as a cache.
 * Setters of position, rotation and scale write local values, converting world values through the
 * parent first, and end in MarkChanged, which makes the whole subtree stale. Getters of world
 * values call Update, which rebuilds the cache through the parents when needed. SetParent moves a
 * node between lists of children and scene roots with the help of ObjectAccess. Code that writes a
 * local field directly must see to it that MarkChanged follows, or readers get the old place.
 */
#include "platform/core/transform.h"

#include <algorithm>
#include <limits>

#include "platform/core/debug.h"
#include "platform/core/object_access.h"

namespace platform {

void Transform::Update() const {
  // A fresh node has fresh ancestors, because MarkChanged reaches all descendants. So this exit
  // needs no look at the parent.
  if (!isStale) return;
  isStale = false;
  if (placesItself) PlaceLocally();
  world = Matrix4x4::TRS(localPosition, localRotation, localScale);
  worldRotation = localRotation;
  if (parent) {
    parent->Update();
    world = parent->world * world;
    // Kept apart from the matrix, where scale and skew would mix into it.
    worldRotation = parent->worldRotation * localRotation;
  }
}

void Transform::MarkChanged() {
  // Does not stop at a node that is already stale, since HasChanged, the version and the move
  // message must follow each change. Being stale first, the node shows its new place to components
  // that ask in Moved.
  isStale = true;
  HasChanged = true;
  ++version;
  rectangleChanges += placesItself;
  if (tellsMoves) ObjectAccess::TellMove(*this);
  for (Transform* child : children) child->MarkChanged();
}

void ObjectAccess::TellMove(Transform& transform) {
  for (Component* component : Owner(transform).Components()) component->Moved();
}

Quaternion Transform::ParentRotation() const {
  if (!parent) return Quaternion::Identity;
  parent->Update();
  return parent->worldRotation;
}

const Matrix4x4& Transform::LocalToWorldMatrix() const {
  RequireAlive();
  Update();
  return world;
}

Matrix4x4 Transform::WorldToLocalMatrix() const { return LocalToWorldMatrix().Inverse(); }

Vector3 Transform::Position() const {
  const Matrix4x4& m = LocalToWorldMatrix();
  return {m.M03, m.M13, m.M23};
}

void Transform::SetPosition(const Vector3& value) {
  RequireAlive();
  SetLocalPosition(parent ? parent->InverseTransformPoint(value) : value);
}

Quaternion Transform::Rotation() const {
  RequireAlive();
  Update();
  return worldRotation;
}

void Transform::SetRotation(const Quaternion& value) {
  RequireAlive();
  SetLocalRotation(parent ? Quaternion::Inverse(ParentRotation()) * value : value);
}

void Transform::SetPose(const Vector3& position, const Quaternion& rotation) {
  RequireAlive();
  // Written without MarkChanged because SetPosition ends with it, so the subtree is marked once.
  // SetPosition converts through the parent alone, so the new rotation does not disturb it.
  localRotation = parent ? Quaternion::Inverse(ParentRotation()) * rotation : rotation;
  SetPosition(position);
}

Vector3 Transform::LocalPosition() const {
  RequireAlive();
  if (placesItself) PlaceLocally();
  return localPosition;
}

void Transform::SetLocalPosition(const Vector3& value) {
  RequireAlive();
  localPosition = value;
  if (placesItself) LocallyPlaced();
  MarkChanged();
}

void Transform::SetLocalRotation(const Quaternion& value) {
  RequireAlive();
  localRotation = value;
  MarkChanged();
}

void Transform::SetLocalScale(const Vector3& value) {
  RequireAlive();
  localScale = value;
  MarkChanged();
}

Vector3 Transform::LossyScale() const {
  // The world matrix without its rotation. Its diagonal is the scale, approximately if the matrix is skewed.
  Quaternion back = Quaternion::Inverse(Rotation());
  const Matrix4x4& m = world;
  return {(back * Vector3{m.M00, m.M10, m.M20}).X, (back * Vector3{m.M01, m.M11, m.M21}).Y,
          (back * Vector3{m.M02, m.M12, m.M22}).Z};
}

Vector3 Transform::TransformPoint(const Vector3& local) const { return LocalToWorldMatrix().MultiplyPoint3x4(local); }
Vector3 Transform::TransformDirection(const Vector3& local) const { return Rotation() * local; }
Vector3 Transform::TransformVector(const Vector3& local) const { return LocalToWorldMatrix().MultiplyVector(local); }
Vector3 Transform::InverseTransformPoint(const Vector3& point) const {
  return WorldToLocalMatrix().MultiplyPoint3x4(point);
}
Vector3 Transform::InverseTransformDirection(const Vector3& way) const { return Quaternion::Inverse(Rotation()) * way; }
Vector3 Transform::InverseTransformVector(const Vector3& way) const { return WorldToLocalMatrix().MultiplyVector(way); }

void Transform::Translate(const Vector3& way, Space space) {
  // TransformDirection turns without scaling, so a step of 1 stays 1 under a scale of 2.
  SetPosition(Position() + (space == Space::Self ? TransformDirection(way) : way));
}

void Transform::Rotate(const Vector3& euler, Space space) {
  Quaternion turn = Quaternion::Euler(euler);
  if (space == Space::Self) {
    // A turn multiplied on the right goes about the node's own axes, one on the left about the
    // world's.
    SetLocalRotation(localRotation * turn);
  } else {
    SetRotation(turn * Rotation());
  }
}

void Transform::Rotate(const Vector3& axis, float degrees, Space space) {
  SetRotation(Quaternion::AngleAxis(degrees, space == Space::Self ? TransformDirection(axis) : axis) * Rotation());
}

void Transform::RotateAround(const Vector3& point, const Vector3& axis, float degrees) {
  if (axis.Normalized().SqrMagnitude() == 0) return;
  Quaternion turn = Quaternion::AngleAxis(degrees, axis);
  // Turns the offset from `point`: with the point at x = 1 and the position at x = 2, half a turn
  // about Y makes the offset 1 into -1 and the position 0.
  SetPose(point + turn * (Position() - point), turn * Rotation());
}

void Transform::LookAt(const Vector3& point, const Vector3& up) {
  SetRotation(Quaternion::LookRotation(point - Position(), up));
}

void Transform::CopyPlaceFrom(const Transform& source) {
  localPosition = source.LocalPosition();
  localRotation = source.localRotation;
  localScale = source.localScale;
  MarkChanged();
}

Ref<Transform> Transform::Parent() const {
  RequireAlive();
  return parent;
}

Ref<Transform> Transform::Root() const {
  RequireAlive();
  const Transform* top = this;
  while (top->parent) top = top->parent;
  return const_cast<Transform*>(top);
}

Ref<Transform> Transform::GetChild(int index) const {
  RequireAlive();
  return At(children, index);
}

std::vector<Ref<Transform>> Transform::Children() const {
  RequireAlive();
  return {children.begin(), children.end()};
}

Ref<Transform> Transform::Find(std::string_view path) const {
  RequireAlive();
  std::size_t slash = path.find('/');
  for (Transform* child : children) {
    if (ObjectAccess::Owner(*child).Name() != path.substr(0, slash)) continue;
    if (slash == path.npos) return child;
    // If the rest of the path fails under this child, the search goes on with later children of
    // the same name.
    if (auto found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

bool Transform::IsChildOf(const Ref<Transform>& other) const {
  // Starts with the node itself, which thus counts as its own child. SetParent relies on this to
  // refuse a node as its own parent.
  for (const Transform* t = this; t; t = t->parent) {
    if (other == t) return true;
  }
  return false;
}

void Transform::SetParent(const Ref<Transform>& value, bool keepWorldPose) {
  RequireAlive();
  Transform* target = value.Pointer();
  GameObject& object = ObjectAccess::Owner(*this);
  if (target == parent || ObjectAccess::IsDying(object)) return;
  ObjectAccess::RequireOwnGame(object);
  if (target) ObjectAccess::RequireOwnGame(*target);
  if (value && value->IsChildOf(this)) {
    Debug::LogError("An object cannot be its own parent: " + object.Name(), this);
    return;
  }
  ObjectAccess::TellParentChange(object, &Behaviour::OnBeforeTransformParentChanged);
  // `target` was taken before the callbacks, so it may be used only if `value` still holds.
  bool isImpossible = ObjectAccess::IsDying(object) || (target && (!value || value->IsChildOf(this)));
  if (isImpossible) return;  // the callbacks above can make the change impossible

  // The world values and the scene must be read before Detach, which cuts the link to the old
  // parent they depend on.
  Vector3 position = Position();
  Quaternion rotation = Rotation();
  Vector3 scale = LossyScale();
  int scene = object.Scene().Id();
  ObjectAccess::Detach(object);
  parent = target;
  if (parent) {
    parent->children.push_back(this);
    parent->ChildrenChanged();
  } else {
    ObjectAccess::EnterScene(object, scene);
  }
  if (keepWorldPose) {
    Vector3 outer = parent ? parent->LossyScale() : Vector3::One;
    auto ratio = [](float a, float b) { return b == 0 ? 0 : a / b; };
    // World scale 6 under an outer scale of 2 gives 3, and an outer scale of 0 gives 0 instead of
    // a division by zero. SetPose then marks the change, scale included.
    localScale = {ratio(scale.X, outer.X), ratio(scale.Y, outer.Y), ratio(scale.Z, outer.Z)};
    SetPose(position, rotation);
  } else {
    MarkChanged();
  }
  ParentChanged();
  ObjectAccess::ActivityChanged(object);
  ObjectAccess::TellParentChange(object, &Behaviour::OnTransformParentChanged);
}

void ObjectAccess::Detach(GameObject& object) {
  Transform& transform = TransformOf(object);
  if (transform.parent) {
    // Both sides of the link are cleared before ChildrenChanged runs, so it finds the child gone.
    // The object is then in neither list until SetParent adds it to one.
    Transform* old = std::exchange(transform.parent, nullptr);
    std::erase(old->children, &transform);
    old->ChildrenChanged();
  } else {
    LeaveScene(object);
  }
}

int Transform::GetSiblingIndex() const {
  RequireAlive();
  if (!parent) return ObjectAccess::RootIndex(ObjectAccess::Owner(*this));
  return static_cast<int>(std::find(parent->children.begin(), parent->children.end(), this) - parent->children.begin());
}

void Transform::SetSiblingIndex(int index) {
  RequireAlive();
  if (!parent) return ObjectAccess::SetRootIndex(ObjectAccess::Owner(*this), index);
  auto& list = parent->children;
  int last = static_cast<int>(list.size()) - 1;
  int from = GetSiblingIndex(), to = std::clamp(index, 0, last);
  if (from == to) return;
  list.erase(list.begin() + from);
  // After the erase, `to` is the final index: moving a in [a, b, c] to 2 leaves [b, c] and puts a
  // at the end.
  list.insert(list.begin() + to, this);
  parent->ChildrenChanged();
}

// With a parent, the clamp in SetSiblingIndex turns this into the last index.
void Transform::SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

}  // namespace platform
