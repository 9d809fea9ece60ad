/*
 * Checks the transform hierarchy: how world poses follow from local ones, what a change of parent
 * keeps, the order of siblings, and the callbacks around a new parent. Expected positions are
 * worked out by hand from scale, then rotation, then translation of the parent. The last test
 * changes the hierarchy from inside a callback, so SetParent has to cope with objects that vanish
 * while it runs.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

void ExpectNear(const Vector3& a, const Vector3& b, float tolerance = 1e-4f) {
  EXPECT_LE((a - b).Magnitude(), tolerance) << a.ToText("0.#####") << " is not " << b.ToText("0.#####");
}

struct TransformTest : testing::Test {
  Ref<Transform> Make(const char* name, const Ref<Transform>& parent = {}) {
    auto made = GameObject::Create(name)->GetTransform();
    // Passes false, so the child keeps its local pose and takes its place relative to the parent.
    if (parent) made->SetParent(parent, false);
    return made;
  }
  // Joins the names of the children, so that an order reads as one short string.
  static std::string Order(const Ref<Transform>& parent) {
    std::string names;
    for (auto& child : parent->Children()) names += child->Name();
    return names;
  }
  Runtime runtime;
};

std::vector<std::string> told;
struct Moved : Behaviour {
  // Runs once, in the first callback that finds it. It is cleared before the call, so neither a
  // nested callback nor a later test can run it again with captured variables that are gone.
  static inline std::function<void()> Before;
  void OnBeforeTransformParentChanged() override {
    told.push_back(Name() + " leaves");
    if (Before) std::exchange(Before, nullptr)();
  }
  void OnTransformParentChanged() override { told.push_back(Name() + " came"); }
  void OnDisable() override { told.push_back(Name() + " off"); }
};

}  // namespace

TEST_F(TransformTest, PosesFollowTheirParents) {
  auto parent = Make("parent");
  auto child = Make("child", parent);
  parent->SetPosition({10, 0, 0});
  parent->SetLocalScale({2, 2, 2});
  parent->SetEulerAngles({0, 90, 0});  // forward is now +X
  child->SetLocalPosition({0, 1, 3});

  // The local (0, 1, 3) is scaled to (0, 2, 6), turned to (6, 2, 0) and moved by 10 along X.
  ExpectNear(child->Position(), {16, 2, 0});
  ExpectNear(child->Forward(), {1, 0, 0});
  ExpectNear(child->LossyScale(), {2, 2, 2});
  ExpectNear(child->TransformPoint({1, 0, 0}), {16, 2, -2});
  // A direction is just rotated, a vector is scaled as well, and a point is also moved.
  ExpectNear(child->TransformDirection({0, 0, 1}), {1, 0, 0});
  ExpectNear(child->TransformVector({0, 0, 1}), {2, 0, 0});
  ExpectNear(child->InverseTransformPoint({16, 2, -2}), {1, 0, 0});
  ExpectNear(child->InverseTransformVector({2, 0, 0}), {0, 0, 1});

  child->SetPosition({10, 0, -4});
  // The offset (0, 0, -4) lies along the right axis of the parent, and its scale of 2 halves it to
  // 2.
  ExpectNear(child->LocalPosition(), {2, 0, 0});
  child->SetRotation(Quaternion::Identity);
  // Cancels the 90 degrees of the parent: -90 is reported as 270.
  ExpectNear(child->LocalEulerAngles(), {0, 270, 0}, 1e-3f);
  auto version = child->Version();
  child->HasChanged = false;
  parent->Translate({0, 0, 1});  // along the forward axis of the parent
  ExpectNear(child->Position(), {11, 0, -4});
  // Moving the parent marks the child as changed, although its local pose is the same.
  EXPECT_TRUE(child->HasChanged);
  EXPECT_NE(child->Version(), version);
}

TEST_F(TransformTest, RotatesInLocalAndWorldSpace) {
  auto t = Make("t");
  t->SetPosition({1, 0, 0});
  t->RotateAround({0, 0, 0}, Vector3::Up, 90);
  ExpectNear(t->Position(), {0, 0, -1});
  ExpectNear(t->Forward(), {1, 0, 0});
  // Without an axis there is no rotation, and the position stays as well.
  t->RotateAround({5, 5, 5}, Vector3::Zero, 90);
  ExpectNear(t->Position(), {0, 0, -1});
  t->LookAt({0, 0, 9});
  ExpectNear(t->Forward(), {0, 0, 1});
  t->Rotate({0, 90, 0});
  t->Rotate({90, 0, 0}, Space::World);  // +X keeps its direction, forward now points up
  ExpectNear(t->Forward(), {1, 0, 0});
  ExpectNear(t->Up(), {0, 0, 1});
  t->SetRotation(Quaternion::Euler(0, 90, 0));
  t->Rotate(Vector3::Right, 90);  // around its own right axis, which is −Z: forward now points down
  ExpectNear(t->Forward(), {0, -1, 0});
  // Up was already +X here, yet forward changes from down to +Z: SetUp starts from the unrotated
  // axes and drops the former rotation.
  t->SetUp({1, 0, 0});
  ExpectNear(t->Up(), {1, 0, 0});
  ExpectNear(t->Forward(), {0, 0, 1});
}

TEST_F(TransformTest, ANewParentKeepsTheWorldPoseOrTheLocalOne) {
  auto parent = Make("parent");
  parent->SetPosition({0, 5, 0});
  parent->SetLocalScale({1, 4, 2});
  parent->SetEulerAngles({0, 90, 0});
  auto child = Make("child");
  child->SetPosition({1, 1, 1});
  child->SetLocalScale({2, 2, 2});

  // By default the world pose is kept, and the local one is recalculated.
  child->SetParent(parent);
  ExpectNear(child->Position(), {1, 1, 1});
  ExpectNear(child->EulerAngles(), {0, 0, 0}, 1e-3f);
  child->SetParent(nullptr);
  ExpectNear(child->LocalPosition(), {1, 1, 1});
  child->SetParent(parent, false);
  ExpectNear(child->LocalPosition(), {1, 1, 1});
  // (1, 1, 1) is scaled to (1, 4, 2), turned to (2, 4, -1) and raised by 5.
  ExpectNear(child->Position(), {2, 9, -1});

  auto flat = Make("flat");
  // Keeping the world scale would mean dividing by this 0.
  flat->SetLocalScale({0, 1, 1});
  child->SetParent(flat);
  EXPECT_EQ(child->LocalScale().X, 0) << "the scale must not become infinite";
  EXPECT_FALSE(std::isnan(child->Position().X));

  test::ExpectErrors(1);
  parent->SetParent(nullptr);
  auto below = Make("below", parent);
  // The one expected error: "below" is a child of "parent", so this would close a circle. The call
  // is refused and "parent" stays a root.
  parent->SetParent(below);
  EXPECT_FALSE(parent->Parent()) << "an object cannot be below itself";
}

TEST_F(TransformTest, ChildrenKeepTheirOrder) {
  auto parent = Make("parent");
  auto a = Make("a", parent), b = Make("b", parent), c = Make("c", parent);
  c->SetAsFirstSibling();
  EXPECT_EQ(Order(parent), "cab");
  c->SetSiblingIndex(1);
  EXPECT_EQ(Order(parent), "acb");
  // Indices out of range are moved to the nearest end: 99 means last, and -5 below means first.
  a->SetSiblingIndex(99);
  EXPECT_EQ(Order(parent), "cba");
  b->SetSiblingIndex(-5);
  EXPECT_EQ(Order(parent), "bca");
  Object::DestroyImmediate(c->GetGameObject());
  // "a" moves up from 2 to 1 when "c" is gone.
  EXPECT_EQ(a->GetSiblingIndex(), 1);
  EXPECT_THROW(parent->GetChild(2), IndexError);
  b->SetParent(nullptr);
  // The root "parent" was there first and has index 0.
  EXPECT_EQ(b->GetSiblingIndex(), 1) << "roots have an order too";
  b->SetAsFirstSibling();
  EXPECT_EQ(SceneManager::GetActiveScene().GetRootGameObjects()[0], b->GetGameObject());
}

TEST_F(TransformTest, BehavioursAreNotifiedOfNewParents) {
  told.clear();
  using Told = std::vector<std::string>;
  auto take = [] { return std::exchange(told, {}); };
  auto on = Make("on"), off = Make("off");
  off->GetGameObject()->SetActive(false);
  auto a = Make("a");
  auto b = Make("b", a);
  a->GetGameObject()->AddComponent<Moved>();
  b->GetGameObject()->AddComponent<Moved>();

  a->SetParent(on);
  // The whole subtree is told before the change, then the whole subtree after it.
  EXPECT_EQ(take(), (Told{"a leaves", "b leaves", "a came", "b came"}));
  a->SetParent(on);
  EXPECT_EQ(take(), Told()) << "the parent is the same as before";
  a->SetParent(off);
  // Below an inactive parent the behaviours are disabled after the move has begun but before they
  // hear of the new parent.
  EXPECT_EQ(take(), (Told{"a leaves", "b leaves", "a off", "b off", "a came", "b came"}));

  a->SetParent(nullptr);
  // Drops the events of the way back to the root.
  take();
  // Runs inside SetParent, between the request and the change, so the new parent must be checked
  // again after the callbacks.
  Moved::Before = [&] { Object::DestroyImmediate(on->GetGameObject()); };
  a->SetParent(on);
  EXPECT_FALSE(a->Parent()) << "a callback has destroyed the new parent";
  Moved::Before = [&] { Object::DestroyImmediate(a->GetGameObject()); };
  auto other = Make("other");
  a->SetParent(other);
  EXPECT_FALSE(a);
  // "a" was destroyed on its way, and "other" must not keep an entry for it.
  EXPECT_EQ(other->ChildCount(), 0);
}
