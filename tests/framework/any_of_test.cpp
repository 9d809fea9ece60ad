// Handlers that several events or nodes start.

#include "framework/any_of.h"

#include <gtest/gtest.h>

#include "framework/engine_world.h"

using namespace game;

namespace {

struct Bell : PlainComponent {};
struct Whistle : PlainComponent {};
struct BellNode : Node {
  Has<Bell> Tone;
};
struct WhistleNode : Node {
  Has<Whistle> Tone;
};
struct RingEvent : EcsEvent {
  int Times = 2;
};
struct BlowEvent : EcsEvent {};

std::string trace;
// Empties the trace while returning it, so each expectation sees just what was recorded since the
// previous call.
std::string Taken() { return std::exchange(trace, {}); }

class NoiseSystem : public EntityLookup {
 public:
  NoiseSystem() {
    On<&NoiseSystem::Hear>();
    On<&NoiseSystem::Notice>();
    // The two After constraints fix the order Hear, Compare, Answer, which the expected strings
    // depend on.
    On<&NoiseSystem::Compare>().After<&NoiseSystem::Hear>();
    On<&NoiseSystem::Answer>().After<&NoiseSystem::Compare>();
  }
  void Hear(AnyOf<RingEvent, BlowEvent> noise, BellNode&) { trace += noise.Is<BlowEvent>() ? "blown " : "rung "; }
  // Runs for whichever of the two nodes the new component completes. The list counts bells only,
  // so adding the whistle to the kettle still reports 1, the bell of the door.
  void Notice(ComponentAddedEvent&, AnyOf<BellNode, WhistleNode> added, All<NodeList<BellNode>> bells) {
    added.Visit([]<class N>(N&) { trace += std::is_same_v<N, BellNode> ? "bell " : "whistle "; });
    trace += "of " + added.Entity->Name() + " with " + std::to_string(bells.size()) + " ";
  }
  void Compare(AnyOf<RingEvent, BlowEvent>, AnyOf<WhistleNode, BellNode> own) {
    trace += own.Is<BellNode>() ? "compared bell " : "compared whistle ";
  }
  // Each event is tied to the node it needs: a ring is answered at a whistle and a blow at a bell.
  // A ring at the door fits neither pair, so its trace ends after the comparison.
  void Answer(AnyOf<When<RingEvent, WhistleNode>, When<BlowEvent, BellNode>> cause) {
    cause.Visit([](auto& when) { Name(when.Event, when.Target); });
    trace += (cause.Is<BellNode>() ? "at bell " : "at ") + cause.Entity->Name() + " ";
  }

 private:
  // The generic lambda in Answer picks one of these overloads by type, so a further pair in its
  // AnyOf needs its own overload to compile.
  static void Name(RingEvent& ring, WhistleNode&) { trace += "answered " + std::to_string(ring.Times) + " "; }
  static void Name(BlowEvent&, BellNode&) { trace += "answered blow "; }
};

}  // namespace

TEST(AnyOf, EachCauseCallsTheHandlerOnce) {
  EngineWorld world = EngineWorld::With<NoiseSystem>();
  IEntity& door = world.Make<Bell>("door");
  EXPECT_EQ(Taken(), "bell of door with 1 ");
  IEntity& kettle = world.Make<Whistle>("kettle");
  EXPECT_EQ(Taken(), "whistle of kettle with 1 ");

  world.Send(RingEvent(), {&door});
  EXPECT_EQ(Taken(), "rung compared bell ");
  // The kettle has no bell, so Hear is skipped, while Compare and Answer accept its whistle. The 2
  // is the default of Times.
  world.Send(RingEvent(), {&kettle});
  EXPECT_EQ(Taken(), "compared whistle answered 2 at kettle ");
  world.Send(BlowEvent(), {&door});
  EXPECT_EQ(Taken(), "blown compared bell answered blow at bell door ");
}
