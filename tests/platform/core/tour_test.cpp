#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

struct Opened {  // any type can be a message
  std::string Prize;
};

/// Opens one second after a knock, and sends a message to its parents. It is destroyed one second later.
struct Chest : Behaviour {
  std::string Prize;  // set in the prefab and copied by Instantiate
  Ref<Transform> Lid;
  EngineEvent<> Knocked;
  FIELDS(Behaviour, Prize, Lid, Knocked)

  void Open() { StartCoroutine(Swing()); }

 private:
  Routine Swing() {
    co_await Seconds(1);
    Lid->Rotate(Vector3::Right, -90);
    SendUpwards(Opened{Prize});
    Destroy(GetGameObject(), 1);
  }
};

struct Cellar : Behaviour, Receives<Opened> {
  std::vector<std::string> Found;
  void On(const Opened& opened) override { Found.push_back(opened.Prize); }
};

/// Returns a prefab. Prefabs never wake.
Ref<GameObject> ChestPrefab() {
  return GameObject::Prefab("Chest", [](GameObject& object) {
    auto chest = object.AddComponent<Chest>();
    chest->Prize = "Coins";
    chest->Lid = object.Child("Lid")->GetTransform();
    chest->Knocked.Wire(chest, &Chest::Open);
  });
}

}  // namespace

/// Shows how scenes, prefabs, references, events, routines and messages work together.
TEST(CoreTour, AChestOpensAndIsDestroyed) {
  SceneManager::Define("Cellar", [] { GameObject::Create("Cellar")->AddComponent<Cellar>(); });
  Runtime runtime({.FirstScene = "Cellar"});
  auto cellar = Object::FindObjectOfType<Cellar>();

  auto chest = Object::Instantiate(ChestPrefab()->GetComponent<Chest>(), cellar->GetTransform());
  EXPECT_EQ(chest->Name(), "Chest (copy)");
  EXPECT_EQ(chest->Lid->Parent(), chest->GetTransform()) << "references point into the copy";
  chest->Prize = "A horn";

  chest->Knocked.Invoke();  // calls the listener of the copy
  runtime.Advance(0.75f, 0.25f);
  EXPECT_TRUE(cellar->Found.empty());
  runtime.Frame(0.25f);
  EXPECT_EQ(cellar->Found, std::vector<std::string>{"A horn"});
  EXPECT_LT(Vector3::Distance(chest->Lid->Forward(), Vector3::Up), 1e-5f);

  runtime.Advance(1, 0.25f);
  EXPECT_FALSE(chest) << "every Ref to a destroyed object is false";
  EXPECT_EQ(chest->Prize, "A horn") << "plain fields stay readable";
  EXPECT_THROW(chest->GetTransform(), NullReferenceError);

  SceneManager::LoadScene("Cellar");
  EXPECT_TRUE(cellar) << "scenes change at the end of the frame";
  runtime.Frame(0.25f);
  EXPECT_FALSE(cellar);
  EXPECT_TRUE(Object::FindObjectOfType<Cellar>()->Found.empty());
}
