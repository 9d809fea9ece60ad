#include "extras/services/scene/scene_routines.h"

#include <gmock/gmock.h>

#include "platform/core/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;
using testing::HasSubstr;

TEST(SceneRoutines, AnObjectIsMovedOutOfAnotherScene) {
  Runtime runtime;
  SceneManager::Define("Shelf", [] {
    GameObject::Create("Board", [](GameObject& board) {
      board.Child("Box", [](GameObject& box) {
        box.Child("Lamp", [](GameObject& lamp) { lamp.GetTransform()->SetLocalPosition({1, 2, 3}); });
      });
    });
  });
  auto borrow = [&](const char* path) {
    auto owner = GameObject::Create("Owner", [&](GameObject& object) {
      auto borrower = object.AddComponent<SceneObjectBorrower>();
      borrower->SceneName = "Shelf";
      borrower->ObjectPath = path;
    });
    owner->GetTransform()->SetPosition({10, 0, 0});
    for (int i = 0; i < 3; ++i) runtime.Frame(0.1f);
    return owner->GetTransform();
  };
  auto owner = borrow("Board/Box/Lamp");
  EXPECT_EQ(owner->GetChild(0)->Name(), "Lamp");
  EXPECT_EQ(owner->GetChild(0)->Position(), Vector3(11, 2, 3));
  EXPECT_FALSE(SceneManager::GetSceneByName("Shelf").IsLoaded());
  EXPECT_EQ(borrow("Board")->GetChild(0)->Name(), "Board");

  EXPECT_EQ(borrow("Board/Cup")->ChildCount(), 0);
  EXPECT_THAT(LogLines().back().Text, HasSubstr("Board/Cup"));
  EXPECT_TRUE(SceneManager::GetSceneByName("Shelf").IsLoaded());
}

TEST(SceneRoutines, ObjectsHideAtTheEndOfTheFrame) {
  Runtime runtime;
  auto object = GameObject::Create("Flash", [](GameObject& o) { o.AddComponent<HideAtEndOfFrame>(); });
  EXPECT_TRUE(object->ActiveSelf());
  runtime.Frame(0.1f);
  EXPECT_FALSE(object->ActiveSelf());
}
