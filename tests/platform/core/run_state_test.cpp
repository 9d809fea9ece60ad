/*
 * Runs several Runtime objects in one process and checks that each keeps its own game objects,
 * clock and PerRun values. Static calls such as GameObject::Find or Time::Now refer to the current
 * game, so the order of calls matters: constructing a Runtime, Enter and Frame each make their
 * game current. Counted supplies the evidence for lifetimes, because its counter is shared by all
 * games.
 */
#include "platform/core/run_state.h"

#include <gtest/gtest.h>

#include "platform/core/time.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

struct Counted {
  Counted() { ++Alive; }
  ~Counted() { --Alive; }
  static inline int Alive = 0;
};
struct CountedAsset : DataAsset, Counted {
  FIELDS(DataAsset)
};

// Each game starts from 7: after first has set 1, second still reads 7.
PerRun<int> score = 7;
PerRun<Counted> ofRun;
PerRunState<Counted> ofState;

}  // namespace

TEST(RunState, GamesShareNoObjectsClocksOrValues) {
  Runtime first;
  GameObject::Create("first");
  score = 1;
  Runtime second;
  EXPECT_EQ(score, 7);
  EXPECT_FALSE(GameObject::Find("first"));
  GameObject::Create("second");
  score = 2;
  // The clocks reach 3 * 0.5 = 1.5 and 3 * 0.1 = 0.3. second runs last in each round and so stays
  // current for the checks below.
  for (int i = 0; i < 3; ++i) first.Frame(0.5f), second.Frame(0.1f);
  EXPECT_FLOAT_EQ(Time::Now(), 0.3f);
  EXPECT_TRUE(GameObject::Find("second"));
  first.Enter();
  EXPECT_EQ(score, 1);
  EXPECT_FLOAT_EQ(Time::Now(), 1.5f);
  EXPECT_TRUE(GameObject::Find("first"));
  EXPECT_FALSE(GameObject::Find("second"));
}

TEST(RunState, ObjectsDieInTheirOwnGame) {
  Runtime first, second;
  Ref<GameObject> object = GameObject::Create("second");
  Ref<CountedAsset> asset = New<CountedAsset>();
  first.Enter();
  EXPECT_THROW(Object::DestroyImmediate(object), InvalidOperationError);
  // Unlike DestroyImmediate, a delayed Destroy is accepted from another game. The object dies in
  // the next frame of second, its owner.
  Object::Destroy(object);
  asset = nullptr;
  // Read after the last Ref is gone, yet the asset still counts: it is freed during second.Frame,
  // which gives before - 1.
  const int before = Counted::Alive;
  first.Frame(0.1f);
  EXPECT_TRUE(object);
  EXPECT_EQ(Counted::Alive, before);
  second.Frame(0.1f);
  EXPECT_FALSE(object);
  EXPECT_EQ(Counted::Alive, before - 1);
}

TEST(RunState, ObjectsOfAnotherGameCannotBeChanged) {
  Runtime first;
  const Ref<GameObject> object = GameObject::Create("first");
  const Ref<Behaviour> behaviour = object->AddComponent<Behaviour>();
  Runtime second;
  const Ref<GameObject> other = GameObject::Create("second");
  EXPECT_THROW(object->SetActive(false), InvalidOperationError);
  EXPECT_THROW(behaviour->SetEnabled(false), InvalidOperationError);
  EXPECT_THROW(object->AddComponent<Behaviour>(), InvalidOperationError);
  EXPECT_THROW(object->GetTransform()->SetParent(other->GetTransform()), InvalidOperationError);
  EXPECT_THROW(other->GetTransform()->SetParent(object->GetTransform()), InvalidOperationError);
  first.Enter();
  EXPECT_TRUE(behaviour->IsActiveAndEnabled());
  // The transform and the one behaviour: the rejected AddComponent has left nothing behind.
  EXPECT_EQ(object->Components().size(), 2u);
}

TEST(RunState, GamesCanEndInAnyOrder) {
  auto first = std::make_unique<Runtime>(), second = std::make_unique<Runtime>();
  const Ref<GameObject> object = GameObject::Create("second");
  first.reset();
  auto third = std::make_unique<Runtime>();  // uses the RunState of the first game
  EXPECT_FALSE(GameObject::Find("second"));
  second->Frame(0.1f);
  EXPECT_EQ(GameObject::Find("second"), object);
  second.reset();
  EXPECT_FALSE(object);
  third->Frame(0.1f);
}

TEST(RunState, EndOfTheSecondGameFreesOnlyItsValues) {
  Runtime first;
  *ofRun, *ofState;
  // Taken once the values of first exist, so they cancel out in the differences below.
  const int before = Counted::Alive;
  Ref<CountedAsset> kept;
  {
    Runtime second;
    *ofRun, *ofState;
    kept = New<CountedAsset>();
    // The three are ofRun and ofState of second, and the asset.
    EXPECT_EQ(Counted::Alive, before + 3);
  }
  EXPECT_EQ(Counted::Alive, before + 1);
  EXPECT_TRUE(kept) << "assets live as long as a Ref";
  kept = nullptr;
  EXPECT_EQ(Counted::Alive, before);
  first.Frame(0.1f);
}
