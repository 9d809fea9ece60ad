/*
 * Checks what `Object::Instantiate` copies. Fields listed in `FIELDS` are copied, references into
 * the copied tree are turned to the copy, and references to other objects and assets stay shared.
 * The fixture builds a blind with two slats and refers to them in several ways, and the tests
 * clone the blind, a slat, a prefab or an asset.
 */
#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

struct IShutter {  // a plain interface
  virtual ~IShutter() = default;
  virtual int Width() const = 0;
};

struct Slat : Behaviour, IShutter {
  int Size = 3;
  Ref<GameObject> Wall;
  FIELDS(Behaviour, Size, Wall)
  int Width() const override { return Size; }
  // Not in `FIELDS`, so a copy counts from 0.
  int Opened = 0;
  void Open() { ++Opened; }
  void OpenBy(int steps) { Opened += steps; }
};

struct Paint : DataAsset {
  int Tone = 1;
  Ref<Paint> Primer;
  FIELDS(DataAsset, Tone, Primer)
};

// Refers to slats directly, in a list, through a transform in a map, through an interface and
// through an event. Each of these must be redirected when the tree is copied.
struct Blind : Behaviour {
  Ref<Slat> First;
  std::vector<Ref<Slat>> All;
  std::map<std::string, Ref<Transform>> Places;
  Ref<IShutter> Shutter;
  Ref<GameObject> Outside;
  Ref<Paint> Color;
  EngineEvent<int> OnPull;
  FIELDS(Behaviour, First, All, Places, Shutter, Outside, Color, OnPull)

  int RunTime = 0;  // not in FIELDS, therefore not copied
  // Stays -1 until `Awake` runs, and then holds the length of the list at that moment. This shows
  // both whether and with which fields an object woke.
  int WokeWith = -1;
  void Awake() override { WokeWith = static_cast<int>(All.size()); }
};

class CloningTest : public testing::Test {
 protected:
  CloningTest() {
    // Must exist before the blind is built, as the callback below stores it.
    outside = GameObject::Create("Outside");
    source = GameObject::Create("Blind", [&](GameObject& o) {
      auto blind = o.AddComponent<Blind>();
      o.Child("Slats", [&](GameObject& slats) {
        for (int i = 0; i < 2; ++i) {
          slats.Child("Slat", [&](GameObject& slat) {
            slat.GetTransform()->SetLocalPosition({0, static_cast<float>(i), 0});
            blind->All.push_back(slat.AddComponent<Slat>());
          });
        }
        // The scale puts the second slat at height 2 in the world, while its local height stays 1.
        // The pose test depends on this difference.
        slats.GetTransform()->SetLocalScale({2, 2, 2});
      });
      blind->First = blind->All[0];
      blind->Shutter = Ref<IShutter>(&*blind->All[1]);
      blind->Places["second"] = blind->All[1]->GetTransform();
      blind->Outside = outside;
      blind->Color = New<Paint>();
      // Listener 0 takes no argument, and listener 1 gets the constant 10 whatever the event is
      // invoked with.
      blind->OnPull.Wire(blind->First, &Slat::Open);
      blind->OnPull.Wire(blind->First, &Slat::OpenBy, 10);
    });
  }
  Runtime runtime;
  Ref<GameObject> outside, source;
};

}  // namespace

TEST_F(CloningTest, ReferencesPointIntoTheCopy) {
  auto original = source->GetComponent<Blind>();
  original->RunTime = 5;
  // Cloning a component clones its whole object with the children and returns the matching
  // component.
  auto copy = Object::Instantiate(original);
  ASSERT_NE(copy, original);
  EXPECT_EQ(copy->WokeWith, 2) << "the copy wakes after its fields were copied";
  EXPECT_EQ(copy->RunTime, 0);
  EXPECT_EQ(copy->Name(), "Blind (copy)");

  auto slats = copy->GetComponentsInChildren<Slat>();
  EXPECT_EQ(copy->All, slats);
  EXPECT_EQ(copy->First, slats[0]);
  EXPECT_EQ(copy->Shutter, Ref<IShutter>(&*slats[1]));
  EXPECT_EQ(copy->Shutter->Width(), 3);
  EXPECT_EQ(copy->Places["second"], slats[1]->GetTransform());
  EXPECT_EQ(copy->Outside, outside) << "objects outside of the copied tree are shared";
  EXPECT_EQ(copy->Color, original->Color) << "assets are shared";
}

TEST_F(CloningTest, WiredListenersCallTheCopy) {
  auto original = source->GetComponent<Blind>();
  int heard = 0;
  original->OnPull.AddListener([&](int) { ++heard; });
  original->OnPull.AddListener(original->First, &Slat::OpenBy);
  original->OnPull.SetWired(0, false);
  auto copy = Object::Instantiate(original);
  // Removes the listeners added at run time, while wired ones stay.
  copy->OnPull.RemoveAllListeners();
  copy->OnPull.Invoke(100);
  EXPECT_EQ(copy->First->Opened, 10)
      << "the wired constant replaces the argument, and the disabled listener stays disabled";
  EXPECT_EQ(original->First->Opened, 0);
  EXPECT_EQ(heard, 0);
  original->OnPull.Invoke(100);
  // Listener 0 is off, the wired `OpenBy` adds 10 and the one added at run time adds the argument:
  // 10 + 100 = 110.
  EXPECT_EQ(original->First->Opened, 110);
  EXPECT_EQ(heard, 1);
}

TEST_F(CloningTest, ACopyIsPlacedAtTheGivenPose) {
  auto slat = source->GetComponentsInChildren<Slat>()[1];
  auto parent = GameObject::Create("Parent");
  parent->GetTransform()->SetPosition({10, 0, 0});

  EXPECT_EQ(Object::Instantiate(slat)->GetTransform()->Position(), Vector3(0, 1, 0)) << "the copy keeps the local pose";
  auto below = Object::Instantiate(slat, parent->GetTransform());
  // Under a parent the local pose is kept too: 10 from the parent plus the slat's own height of 1.
  EXPECT_EQ(below->GetTransform()->Position(), Vector3(10, 1, 0));
  EXPECT_EQ(below->GetTransform()->Parent(), parent->GetTransform());
  auto placed = Object::Instantiate(slat, {1, 2, 3}, Quaternion(), parent->GetTransform());
  // A given position counts in the world, so the parent at 10 does not shift it.
  EXPECT_EQ(placed->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(placed->GetTransform()->Rotation(), Quaternion::Identity) << "an unset rotation counts as no rotation";
  EXPECT_THROW(Object::Instantiate(Ref<Slat>()), ArgumentError);
}

TEST_F(CloningTest, ACopyKeepsFlagsAndStaysInactive) {
  source->Layer = 11;
  source->Tag = "Window";
  source->GetComponentsInChildren<Slat>()[0]->SetEnabled(false);
  source->SetActive(false);
  auto copy = Object::Instantiate(source);
  EXPECT_EQ(copy->Layer, 11);
  EXPECT_TRUE(copy->CompareTag("Window"));
  // The source is inactive, so its copy is as well and has not woken.
  EXPECT_EQ(copy->GetComponent<Blind>()->WokeWith, -1);
  copy->GetComponent<Blind>()->All.clear();
  copy->SetActive(true);
  EXPECT_EQ(copy->GetComponent<Blind>()->WokeWith, 0) << "the copy wakes later, with the changed list";
  EXPECT_FALSE(copy->GetComponentsInChildren<Slat>()[0]->Enabled());
}

TEST_F(CloningTest, PrefabsAreTreesThatNeverWake) {
  int builds = 0;
  auto make = [&] {
    return GameObject::Prefab("Row", [&](GameObject& row) {
      ++builds;
      row.AddComponent<Blind>();
      row.Child("Part", [](GameObject& part) { part.AddComponent<Slat>(); });
    });
  };
  auto prefab = make();
  // The second call finds the prefab by its name and does not run the builder again.
  EXPECT_EQ(make(), prefab);
  EXPECT_EQ(builds, 1);
  EXPECT_EQ(prefab->GetComponent<Blind>()->WokeWith, -1);
  EXPECT_FALSE(prefab->ActiveInHierarchy());
  EXPECT_FALSE(GameObject::Find("Row"));
  EXPECT_FALSE(prefab->Scene().IsValid());
  // The one found is the blind of the fixture; `FindLoaded` counts the prefab as well.
  EXPECT_EQ(Object::FindObjectsOfType<Blind>(true).size(), 1u) << "searches do not find prefabs";
  EXPECT_EQ(Object::FindLoaded<Blind>().size(), 2u);
  // Objects in a prefab count as inactive, so the search needs `true` to reach them.
  EXPECT_FALSE(prefab->GetComponentInChildren<Slat>());
  ASSERT_TRUE(prefab->GetComponentInChildren<Slat>(true));

  prefab->GetComponentInChildren<Slat>(true)->Size = 8;
  auto row = Object::Instantiate(prefab);
  EXPECT_EQ(row->GetComponentInChildren<Slat>()->Size, 8) << "the copy has the current values of the prefab";
  // The row wakes, unlike its prefab, and finds an empty list.
  EXPECT_EQ(row->GetComponent<Blind>()->WokeWith, 0);
  EXPECT_EQ(row->Scene(), SceneManager::GetActiveScene());
}

TEST_F(CloningTest, AssetsAreCopiedByTheirFields) {
  auto paint = New<Paint>();
  paint->SetName("Red");
  paint->Tone = 7;
  paint->Primer = New<Paint>();
  auto copy = Object::Instantiate(paint);
  EXPECT_EQ(copy->Name(), "Red (copy)");
  EXPECT_EQ(copy->Tone, 7);
  EXPECT_EQ(copy->Primer, paint->Primer) << "other assets are shared";
}
