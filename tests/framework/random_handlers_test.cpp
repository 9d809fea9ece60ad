// Lets handlers change entities at random, also inside other handlers.

#include <gtest/gtest.h>

#include <random>

#include "framework/engine/invocation_cache.h"
#include "framework/engine_world.h"

using namespace game;

namespace {

struct Gear : PlainComponent {
  int Turns = 0;
};
struct Rust : PlainComponent {};
class ShaftGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
struct GearNode : Node {
  Has<Gear> Part;
};
struct CleanNode : Node {
  Has<Gear> Part;
  Lacks<Rust> Clean;
};
struct KnockEvent : EcsEvent {};

// Makes every random choice with one seeded generator, inside handlers too, so two runs stay alike
// as long as the handlers get the same calls. A call that differs shifts the later choices and
// shows up in Trace.
class DiceSystem : public EntityLookup {
 public:
  using Mates = Joined<ShaftGroup, NodeList<CleanNode>>;

  explicit DiceSystem(unsigned seed) : dice(seed) {
    Listen<FrameEvent>(), Listen<KnockEvent>(), Listen<ComponentAddedEvent>(), Listen<ComponentRemovedEvent>();
  }

  // Starts from any gear and lists the clean ones of its group; InWorld does the reverse, so rust
  // affects the first node in one handler and the list in the other.
  template <class Event>
  void InGroup(Event& event, Each<GearNode> gear, Mates mates) {
    Answer(event, *gear, mates);
  }
  template <class Event>
  void InWorld(Event& event, Each<CleanNode> gear, All<NodeList<GearNode>> all) {
    Answer(event, *gear, all);
  }

  void Act() {
    std::shared_ptr<IEntity>& place = entities[dice() % entities.size()];
    // Fills an empty slot or replaces a deleted entity. The slot shares ownership, so a deleted
    // entity can still be asked whether it is alive.
    if (!place || !place->IsAlive()) place = CreateEntity(std::to_string(++made)).Share();
    IEntity& entity = *place;
    // Values 6 to 8 fall to the default, so about a third of the actions send a nested event.
    switch (dice() % 9) {
      case 0:
        return DeleteEntity(entity);
      case 1:
        return Toggle<Rust>(entity);
      case 2:
      case 3:
        return Toggle<Gear>(entity);
      case 4:
        if (entity.HasComponentOf<ShaftGroup>()) return entity.RemoveComponentOf<ShaftGroup>();
        // Just two keys, 0 and 1, for six slots, so that entities often share a group.
        return void(entity.JoinGroup<ShaftGroup>(dice() % 2));
      case 5:
        // Leaves through all the running handlers up to Play, in about one of 72 actions.
        if (dice() % 8 == 0) throw FormatError("bad luck");
        return;
      default:
        return Knock(entity);
    }
  }

  std::string Trace;
  int Budget = 0;  // number of actions that handlers may still take

 private:
  template <class Event>
  void Listen() {
    On<&DiceSystem::InGroup<Event>>();
    On<&DiceSystem::InWorld<Event>>();
  }
  // Acts first and records afterwards, so the trace shows the given nodes as they are after the
  // changes. Budget is lowered before Act, so nested handlers draw on the same rest and the
  // recursion ends.
  template <class Event, class N, class List>
  void Answer(Event& event, N& gear, const List& others) {
    ASSERT_EQ(&ClassOf(event), &ClassOf<Event>());
    // Has to come before the actions, since they may delete this very entity.
    ASSERT_TRUE(gear.Entity->IsAlive());
    while (Budget > 0 && dice() % 3 == 0) --Budget, Act();
    // The count lives in the component, so a replaced Gear, which starts at 0 again, is visible in
    // the trace.
    Trace += gear.Entity->Name() + ":" + std::to_string(++gear.Part->Turns);
    for (auto& other : others) Trace += " " + other.Entity->Name() + ":" + std::to_string(other.Part->Turns);
    Trace += "\n";
  }
  template <class T>
  static void Toggle(IEntity& entity) {
    entity.HasComponentOf<T>() ? entity.RemoveComponentOf<T>() : void(entity.AddComponentOf<T>());
  }
  // The further targets may be deleted entities or repeat the first one; only empty slots are
  // skipped.
  void Knock(IEntity& first) {
    KnockEvent knock;
    EventBuilder builder(knock);
    builder.Attach(first);
    for (auto more = dice() % 3; more > 0; --more) {
      if (auto& other = entities[dice() % entities.size()]) builder.Attach(other);
    }
    builder.Schedule();
  }

  std::mt19937 dice;
  std::array<std::shared_ptr<IEntity>, 6> entities;
  int made = 0;
};

/// Runs some hundred frames and returns what the handlers have recorded.
std::string Play(unsigned seed, bool withoutCache) {
  // The switch is global, so it is put back even if the run ends by an exception.
  const bool before = std::exchange(InvocationCache::IsSwitchedOff, withoutCache);
  ScopeExit restore([=] { InvocationCache::IsSwitchedOff = before; });
  Engine engine(nullptr, std::make_shared<GroupRegistry>());
  auto& system = engine.RegisterSystem<DiceSystem>(seed);
  engine.Start();
  for (int frame = 0; frame < 300; ++frame) {
    system.Budget = 20;
    try {
      system.Act();
      engine.Root().Dispatch<FrameFirstHandler>(FrameEvent::Instance());
    } catch (const FormatError&) {
    }
    // Holds after a FormatError as well: the exception must not leave a send open, or the next
    // frame would start inside it.
    EXPECT_FALSE(engine.Root().IsSending());
    engine.EndFrame();
  }
  return system.Trace;
}

}  // namespace

TEST(RandomHandlers, GetTheSameNodesWithAndWithoutTheCache) {
  for (unsigned seed = 1; seed <= 30; ++seed) {
    const std::string trace = Play(seed, false);
    // A short trace would mean that the handlers hardly ran and that the comparison proves little.
    ASSERT_GT(trace.size(), 1000u) << seed;
    ASSERT_TRUE(trace == Play(seed, true)) << seed;
  }
}
