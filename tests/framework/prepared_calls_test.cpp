// Tests prepared calls for an entity that changes or is deleted during the calls.

#include <gtest/gtest.h>

#include "framework/engine_world.h"

using namespace game;

namespace {

struct Fuse : PlainComponent {};
struct Bell : PlainComponent {};
struct FuseNode : Node {
  Has<Fuse> Lit;
};
struct BellNode : Node {
  Has<Bell> Hung;
};
struct SparkEvent : EcsEvent {};
struct RingEvent : EcsEvent {};

std::string trace;
std::function<void(IEntity&)> act;

void Note(std::string_view word, const EcsEvent& event, const Node& node) {
  trace += FormatText("{0}({1},{2}) ", word, ClassOf(event).Name, node.Entity->Name());
}

class FuseSystem : public EntityLookup {
 public:
  // One handler takes a single event class, so the templates are registered once for frames and
  // once for sparks.
  FuseSystem() {
    On<&FuseSystem::Burn<FrameEvent>>();
    On<&FuseSystem::Burn<SparkEvent>>();
    On<&FuseSystem::Smoke<FrameEvent>>();
    On<&FuseSystem::Smoke<SparkEvent>>();
    On<&FuseSystem::Ring>();
  }
  template <class Event>
  void Burn(Event& event, FuseNode& fuse, All<NodeList<BellNode>> bells) {
    // The exchange empties act before calling it, so a nested or later Burn cannot run it twice.
    // The bells were resolved before this point, so the loop below still covers them after act has
    // changed the fuse.
    if (act) std::exchange(act, nullptr)(*fuse.Entity);
    for (BellNode& bell : bells) Note("burn", event, bell);
  }
  // Sorts behind Burn by name, so it shows whether a fuse that Burn has just changed is still
  // called.
  template <class Event>
  void Smoke(Event& event, FuseNode& fuse, Self<Optional<BellNode>> bell) {
    Note("smoke", event, fuse);
  }
  void Ring(RingEvent& event, Each<BellNode> bell) { Note("ring", event, *bell); }
};

class PreparedCallsTest : public testing::Test {
 protected:
  // Both are globals and would otherwise leak into the next test.
  ~PreparedCallsTest() override { act = nullptr, trace.clear(); }
  std::string Frame() {
    world.Dispatch<FrameFirstHandler>(FrameEvent::Instance());
    return std::exchange(trace, {});
  }

  // Has to stay above the references, because members are initialised in order of declaration and
  // the entities are made in this world.
  EngineWorld world = EngineWorld::With<FuseSystem>();
  IEntity &fuse = world.Make<Fuse>("fuse"), &a = world.Make<Bell>("a"), &b = world.Make<Bell>("b");
};

}  // namespace

TEST_F(PreparedCallsTest, CallsOfAFrameAreNotReusedByASendInsideIt) {
  act = [&](IEntity& entity) {
    entity.RemoveComponentOf<Fuse>();
    world.Send(RingEvent(), {&b, &a, &entity});
  };
  // The nested send follows its own target order, b before a, and skips the fuse, which has no
  // Bell. Burn then goes on with its own list. Smoke is missing because the Fuse is gone.
  EXPECT_EQ(Frame(), "ring(RingEvent,b) ring(RingEvent,a) burn(FrameEvent,a) burn(FrameEvent,b) ");
  EXPECT_EQ(Frame(), "");
}

TEST_F(PreparedCallsTest, CallsOfADeletedEntityAreNotReusedWhileTheyRun) {
  act = [&](IEntity& entity) {
    world->DeleteEntity(entity);
    world.Send(RingEvent(), {&b, &a, &entity});
  };
  world.Send(SparkEvent(), {&fuse});
  EXPECT_EQ(trace, "ring(RingEvent,b) ring(RingEvent,a) burn(SparkEvent,a) burn(SparkEvent,b) ");
}

TEST_F(PreparedCallsTest, ANewEntityIsCalledInTheNextFrame) {
  world->DeleteEntity(b);
  act = [&](IEntity& entity) {
    entity.RemoveComponentOf<Fuse>();
    world.Make<Fuse>("next");
  };
  // The new fuse matches Smoke, which has not run yet, but this frame's calls were prepared
  // without it.
  EXPECT_EQ(Frame(), "burn(FrameEvent,a) ");
  EXPECT_EQ(Frame(), "burn(FrameEvent,a) smoke(FrameEvent,next) ");
}

TEST_F(PreparedCallsTest, ADeletedEntityIsNotCalledIfItGetsAComponentLater) {
  world->DeleteEntity(b);
  b.AddComponentOf<Bell>();
  // Runs with the deleted bell still in memory; its trace is dropped, and only the frame after the
  // release is compared.
  Frame();
  (*world).EndFrame();  // frees the deleted entity
  EXPECT_EQ(Frame(), "burn(FrameEvent,a) smoke(FrameEvent,fuse) ");
}
