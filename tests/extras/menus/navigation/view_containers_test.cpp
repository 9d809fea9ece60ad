#include "extras/menus/navigation/view_containers.h"

#include "extras/services/scene/scene_routines.h"
#include "menus/navigation/navigation_world.h"
#include "ui/layout/visibility.h"

namespace game {
namespace {

class ViewContainers : public testing::Test, protected NavigationWorld {
 protected:
  ViewContainers() : NavigationWorld({"ViewContainerSystem"}) {}
};

class CancelCounter : public Behaviour, public ICancelHandler {
 public:
  int Cancels = 0;
  void OnCancel(BaseEventData*) override { ++Cancels; }
};

TEST_F(ViewContainers, ContainersMergeAndForwardCancelKey) {
  auto main =
      View<ViewContainerComponent>("Main", [](auto&, GameObject& object) { object.AddComponent<MainContainerTag>(); });
  auto merged = View<ViewContainerComponent>("Other", [](auto&, GameObject& object) {
    object.AddComponent<MergingContainerTag>();
    object.Child("Child")->AddComponent<CancelCounter>();
  });
  Frame();
  EXPECT_FALSE(merged);
  main->OnCancel(nullptr);
  EXPECT_EQ(Shown("Main/Child")->GetComponent<CancelCounter>()->Cancels, 1);
  main->GetComponent<CallbackBridge>()->Callback(3);
  EXPECT_EQ(Count("ContainerCallbackEvent"), 1);
}

TEST_F(ViewContainers, ClearedContainerStartsWithHiddenChildren) {
  const auto cleared = View<ClearedContainer>("Cleared", [](ClearedContainer& container, GameObject& object) {
    container.Switcher = object.AddComponent<ChildSwitcher>();
    for (const char* name : {"", "Page", "Header"}) object.Child(name);
    container.Switcher->Keep = {object.GetTransform()->GetChild(2)};
  });
  Frame();
  std::vector<bool> areShown;
  for (const Ref<Transform>& child : cleared->GetTransform()->Children())
    areShown.push_back(child->GetGameObject()->ActiveSelf());
  EXPECT_THAT(areShown, ElementsAre(false, false, true));
}

TEST_F(ViewContainers, ObjectIsDeactivatedAtEndOfFrame) {
  static bool wasActive = false;
  struct Hider : Behaviour {
    void Update() override { GetComponent<DeactivateAtEndOfFrame>()->Run(); }
    void LateUpdate() override { wasActive = GetGameObject()->ActiveSelf(); }
  };
  const Ref<GameObject> object = Add("Hider", [](GameObject& made) {
    made.AddComponent<DeactivateAtEndOfFrame>();
    made.AddComponent<Hider>();
  });
  Frame();
  EXPECT_TRUE(wasActive && !object->ActiveSelf());
}

TEST_F(ViewContainers, ObjectOfOtherSceneIsLoadedOnlyOnce) {
  int loads = 0;
  SceneManager::Define("Annex", [&] {
    ++loads;
    GameObject::Create("Hall", [](GameObject& hall) { hall.Child("Lamp"); });
  });
  const Ref<GameObject> object = Add("Here", [](GameObject&) {});
  const auto trigger = object->AddComponent<SceneLoadTrigger>();
  trigger->SceneName = "Annex";
  trigger->TargetName = "Hall/Lamp";
  for (int i = 0; i < 2; ++i) trigger->Load();
  Frames(3);
  EXPECT_EQ(loads, 1);
  ASSERT_EQ(object->GetTransform()->ChildCount(), 1);
  EXPECT_EQ(object->GetTransform()->GetChild(0)->Name(), "Lamp");
  EXPECT_FALSE(SceneManager::GetSceneByName("Annex").IsLoaded()) << "nobody needs the rest";
}

}  // namespace
}  // namespace game
