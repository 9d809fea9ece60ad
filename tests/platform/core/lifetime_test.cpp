/*
 * Checks when objects stop existing for the program and when their memory is freed, which are two
 * separate moments. A destroyed object makes its references test false, but its own fields can
 * stay readable until a later scene load. LiveObjects counts what is still in memory, so the tests
 * use it to see the second moment. Frames and scene loads are run by hand, because deferred
 * destruction and freeing happen in them.
 */
#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

struct Note : Behaviour {
  std::string Text = "kept";
  Ref<DataAsset> Attachment;
};
// Sheet is an asset, not a component: it belongs to no scene and lives by its references.
struct Sheet : DataAsset {};
REGISTER(Sheet);

class LifetimeTest : public testing::Test {
 protected:
  LifetimeTest() {
    SceneManager::Define("Empty", [] {});
    note = GameObject::Create("Note")->AddComponent<Note>();
    object = note->GetGameObject();
  }
  // A frame follows the request, so the load has taken effect when this returns.
  void LoadScene() {
    SceneManager::LoadScene("Empty");
    runtime.Frame(0.1f);
  }
  Runtime runtime;
  Ref<Note> note;
  Ref<GameObject> object;
};

}  // namespace

TEST_F(LifetimeTest, DestroyWaitsForTheEndOfTheFrame) {
  Object::Destroy(note);
  // Destroying an object twice in one frame is allowed and has no further effect.
  Object::Destroy(note);
  // The frames last 0.1 s, so the object is still there after 0.2 s and gone after the third
  // frame, at 0.3 s.
  Object::Destroy(object, 0.25f);
  EXPECT_TRUE(note);
  EXPECT_EQ(object->GetComponent<Note>(), note) << "the component exists until the end of the frame";
  runtime.Frame(0.1f);
  EXPECT_FALSE(note);
  EXPECT_EQ(note, nullptr);
  EXPECT_FALSE(object->GetComponent<Note>());
  runtime.Frame(0.1f);
  EXPECT_TRUE(object);
  runtime.Frame(0.1f);
  EXPECT_FALSE(object);
  // A reference to a destroyed object is accepted here and does nothing.
  Object::Destroy(object);
  Object::DestroyImmediate(object);
}

TEST_F(LifetimeTest, FieldsOfDestroyedObjectsStayReadable) {
  Object::DestroyImmediate(object);
  runtime.Frame(0.1f);
  EXPECT_EQ(note->Text, "kept");
  // Members that need the engine throw, unlike the plain field Text above. IsActiveAndEnabled is
  // an exception and simply answers false.
  EXPECT_THROW(note->GetGameObject(), NullReferenceError);
  EXPECT_THROW(note->Name(), NullReferenceError);
  EXPECT_THROW(note->InvokeAfter(1, &Note::Start), NullReferenceError);
  EXPECT_FALSE(note->IsActiveAndEnabled());
  EXPECT_THROW(void(object->Layer), NullReferenceError) << "members of engine classes throw at once";
  // The destroyed GameObject still counts while `object` refers to it, and is freed in the frame
  // after that reference is dropped.
  EXPECT_EQ(LiveObjects<GameObject>(), 1u);
  object = nullptr;
  runtime.Frame(0.1f);
  EXPECT_EQ(LiveObjects<GameObject>(), 0u);
  EXPECT_EQ(note->Text, "kept");

  LoadScene();
  EXPECT_EQ(LiveObjects<Note>(), 0u) << "a scene load frees destroyed objects";
  // The reference did not keep the note in memory: after the load, even its plain fields throw.
  EXPECT_THROW(void(note->Text), NullReferenceError);
}

TEST_F(LifetimeTest, ObjectsDestroyedByALoadAreFreedAtTheNextLoad) {
  LoadScene();
  EXPECT_FALSE(note);
  EXPECT_EQ(note->Text, "kept");
  // This load destroyed the note and the next one would free it. The Hold prevents that, so the
  // memory goes with the first load after the Hold is emptied.
  Hold<Note> held(note);
  LoadScene();
  EXPECT_EQ(note->Text, "kept") << "a `Hold` keeps the memory";
  held = {};
  LoadScene();
  EXPECT_THROW(void(note->Text), NullReferenceError);
}

TEST_F(LifetimeTest, AssetsLiveWithTheirLastReference) {
  note->Attachment = New<Sheet>();
  Ref<DataAsset> kept = New<Sheet>();
  Ref<DataAsset> destroyed = New<Sheet>();
  // Nothing refers to this fourth sheet, so the frame frees it and three remain.
  New<Sheet>();
  runtime.Frame(0.1f);
  EXPECT_EQ(LiveObjects<Sheet>(), 3u);
  Object::Destroy(destroyed);
  Object::Destroy(object);
  // With this reference gone the destroyed note can be freed, and its Attachment releases the
  // first sheet. The explicitly destroyed sheet goes once its own reference is dropped, which
  // leaves `kept`.
  note = nullptr;
  runtime.Frame(0.1f);
  EXPECT_FALSE(destroyed);
  destroyed = nullptr;
  runtime.Frame(0.1f);
  EXPECT_EQ(LiveObjects<Sheet>(), 1u) << "the sheet was freed with its note";
  LoadScene();
  EXPECT_TRUE(kept) << "assets survive scenes";
}

TEST_F(LifetimeTest, DestroyedKeysStillFindTheirEntry) {
  std::unordered_map<Ref<Note>, int> table{{note, 1}};
  auto other = GameObject::Create("Other")->AddComponent<Note>();
  table[other] = 2;
  Object::DestroyImmediate(object);
  Object::DestroyImmediate(other);
  // Both keys now compare equal to nullptr, yet hash and equality must still tell them apart and
  // match what was stored.
  EXPECT_EQ(table.at(note), 1);
  EXPECT_EQ(table.at(other), 2);
}

TEST_F(LifetimeTest, TheTransformCannotBeDestroyed) {
  test::ExpectErrors(1);
  Object::DestroyImmediate(object->GetTransform());
  EXPECT_TRUE(object->GetTransform());
}

TEST(Lifetime, OnlyReferencedAssetsOutliveTheRuntime) {
  // Declared outside the inner block, and without the fixture, so that the references outlive the
  // Runtime.
  Ref<Note> survivor;
  Ref<Sheet> sheet;
  {
    Runtime runtime;
    survivor = GameObject::Create("Note")->AddComponent<Note>();
    survivor->Attachment = sheet = New<Sheet>();
    GameObject::Prefab("Prefab", [](GameObject& o) { o.AddComponent<Note>(); });
  }
  EXPECT_FALSE(survivor);
  EXPECT_EQ(LiveObjects<Note>(), 0u);
  EXPECT_TRUE(sheet) << "an asset exists as long as a Ref points to it";
  sheet = nullptr;
  // Counting Object also covers the prefab, which must be gone with the runtime.
  EXPECT_EQ(LiveObjects<Object>(), 0u);
}

namespace {

struct Sill : Behaviour {};
struct Window : Behaviour {
  using Requires = Needs<Sill, Note>;
  // A GameObject accepts one Window at a time; a second AddComponent logs an error and gives an
  // empty reference.
  bool IsSingle() const override { return true; }
};

}  // namespace

TEST_F(LifetimeTest, RequiredComponentsAreAddedAndDuplicatesRefused) {
  auto window = object->AddComponent<Window>();
  EXPECT_TRUE(object->GetComponent<Sill>());
  EXPECT_EQ(object->GetComponents<Note>().size(), 1u) << "the object already had a note";
  Object::Destroy(window);
  test::ExpectErrors(1);
  EXPECT_FALSE(object->AddComponent<Window>()) << "the first window exists until the end of the frame";
  Object::DestroyImmediate(window);
  EXPECT_TRUE(object->AddComponent(ClassOf<Window>()));
  // Sheet is a registered class but not a component, so it is refused with an exception.
  EXPECT_THROW(object->AddComponent(ClassOf<Sheet>()), ArgumentError);
}
