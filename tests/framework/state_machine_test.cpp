/*
 * Checks how an entity's state machine keeps its components in line with the current state. Each
 * state is a node type whose Has fields name the components it needs: a change adds the missing
 * ones and removes those that belong to other states. Since adding and removing raise events, the
 * tests also let handlers throw or change the state again in the middle of a change.
 */
#include "framework/entities/state_machine.h"

#include "framework/exceptions.h"
#include "framework/framework_test.h"

using namespace game;

namespace {

struct Idle : PlainComponent {};
struct Motor : PlainComponent {};
struct Moving : PlainComponent {};
struct Broken : PlainComponent {};
REGISTER(Idle);
REGISTER(Motor);
REGISTER(Moving);
REGISTER(Broken);

struct IdleState : Node {
  Has<Idle> Rest;
  Has<Motor> Drive;
};
struct MovingState : Node {
  Has<Motor> Drive;
  Has<Moving> Move;
};
struct BrokenState : Node {
  Has<Broken> Fault;
};

class StateMachineTest : public FrameworkTest {
 protected:
  IEntity& Make() {
    // One state is added before the machine has an entity and one after, so both orders are
    // covered. The pointer in machine stays valid while the entity keeps the component.
    auto driver = std::make_shared<StateMachineComponent>();
    driver->Machine.AddState<IdleState>();
    machine = &driver->Machine;
    IEntity& entity = world.CreateEntity("driven");
    entity.AddComponent(driver);
    machine->AddState<MovingState>();
    return entity;
  }
  EntityStateMachine* machine = nullptr;
};

}  // namespace

TEST_F(StateMachineTest, SwitchesTheComponentsOfTheEntity) {
  Start();
  IEntity& entity = Make();
  IdleState& idle = machine->ChangeState<IdleState>();
  EXPECT_EQ(idle.Entity, &entity);
  EXPECT_EQ(&*idle.Rest, &entity.GetComponentOf<Idle>());
  Motor* motor = &*idle.Drive;

  MovingState& moving = machine->ChangeState<MovingState>();
  EXPECT_FALSE(entity.HasComponentOf<Idle>());
  // Both states need Motor, so the change keeps the same object.
  EXPECT_EQ(&*moving.Drive, motor);
  EXPECT_EQ(&*moving.Move, &entity.GetComponentOf<Moving>());

  entity.RemoveComponentOf<Moving>();
  Frame::Ended().Invoke();
  // The component is neither created again nor read after it was freed.
  EXPECT_THROW(*machine->ChangeState<MovingState>().Move, NullReferenceError);
  EXPECT_FALSE(entity.HasComponentOf<Moving>());
}

TEST_F(StateMachineTest, RemovesComponentsLeftByAFailedChange) {
  class Stubborn : public EntityLookup {
   public:
    Stubborn() { On<&Stubborn::Hold>(); }
    void Hold(ComponentRemovedEvent&, MovingState&) {
      // Throws once, so the first change fails halfway and the repeated one gets through.
      if (std::exchange(Holds, false)) throw InvalidOperationError("not yet");
    }
    bool Holds = true;
  };
  engine.RegisterSystem<Stubborn>();
  Start();
  IEntity& entity = Make();
  machine->AddState<BrokenState>();
  machine->ChangeState<MovingState>();
  // Idle belongs to neither MovingState nor BrokenState. The change still removes it, because
  // IdleState is known to the machine.
  entity.AddComponentOf<Idle>();
  EXPECT_THROW(machine->ChangeState<BrokenState>(), InvalidOperationError);
  EXPECT_FALSE(entity.HasComponentOf<Idle>());  // removed before the exception
  entity.AddComponentOf<Idle>();
  machine->ChangeState<BrokenState>();
  EXPECT_FALSE(entity.HasComponentOf<Idle>());
  EXPECT_FALSE(entity.HasComponentOf<Moving>());
}

TEST_F(StateMachineTest, AHandlerCanChangeTheStateAgain) {
  class Restless : public EntityLookup {
   public:
    Restless() { On<&Restless::Leave>(); }
    void Leave(ComponentAddedEvent&, NodeWith<Moving>& moving) {
      // Runs while the change to MovingState is still adding Moving, so the inner change finishes
      // first and must win.
      moving.Entity->GetComponentOf<StateMachineComponent>().Machine.ChangeState<IdleState>();
    }
  };
  engine.RegisterSystem<Restless>();
  Start();
  IEntity& entity = Make();
  machine->ChangeState<MovingState>();
  EXPECT_TRUE(entity.HasComponentOf<Idle>());
  EXPECT_FALSE(entity.HasComponentOf<Moving>());
  entity.RemoveComponentOf<Idle>();
  machine->ChangeState<IdleState>();
  EXPECT_FALSE(entity.HasComponentOf<Idle>()) << "it is in that state already";
}

TEST_F(StateMachineTest, RefusesUnknownAndRepeatedStates) {
  Start();
  IEntity& entity = Make();
  EXPECT_THROW(machine->AddState<IdleState>(), DuplicateStateException);
  EXPECT_THROW(machine->ChangeState<BrokenState>(), UnknownStateException);
  // The refused change added nothing to the entity.
  EXPECT_FALSE(entity.HasComponentOf<Motor>());
  // This machine belongs to no entity, so it knows the state but has nothing to change.
  EntityStateMachine unbound;
  unbound.AddState<IdleState>();
  EXPECT_THROW(unbound.ChangeState<IdleState>(), NullReferenceError);
}
