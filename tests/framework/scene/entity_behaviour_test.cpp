/*
 * Checks how objects of a scene are tied to entities of the engine. An EntityBehaviour adds the
 * components of its object to an entity, which is either attached by the test or, with
 * EnableScoped, created and deleted along with the enabled state. The fixture puts engine and
 * templates into the global ServiceRegistry, and WatchSystem notes the names of new entities in a
 * shared list, which reveals the order of creation. SceneBinding leaves starting the engine to the
 * test, because some steps have to happen before it; Nesting starts it at once.
 */
#include "framework/scene/entity_behaviour.h"

#include <gtest/gtest.h>

#include "framework/engine/engine.h"
#include "framework/engine/entity.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"
#include "framework/framework_test.h"
#include "framework/injected.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

struct Horn : Behaviour, IComponent {};
struct Lamp : Behaviour, IComponent {};
struct Wheel : Behaviour, IComponent {
  int Size = 1;
  FIELDS(Behaviour, Size)
};
struct CartTemplate : IEntityTemplate {
  TemplateId Id{51};
  // The name is also the key of the node in the configuration document that holds the values for
  // this component.
  Declares<Wheel> Round{"wheel"};
};
class YardGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

using Names = std::vector<std::string>;
// Shared between the system, which has no link to the fixture, and the tests. The fixture clears
// it for each test.
Names made;

struct WatchSystem : EntityLookup {
  struct AnyNode : Node {
    Has<EntityRegisteredComponent> Registered;
  };
  WatchSystem() { On<&WatchSystem::Appear>(); }
  void Appear(ComponentAddedEvent&, AnyNode& node) { made.push_back(node.Entity->Name()); }
};

class SceneBinding : public testing::Test {
 protected:
  SceneBinding() {
    engine->RegisterSystem<WatchSystem>();
    ServiceRegistry::Instance().Register<IEngineService>(engine);
    ServiceRegistry::Instance().Register<IEngineInternal>(engine);
    ServiceRegistry::Instance().Register<ITemplateRegistry>(templates);
    made.clear();
  }
  // The registry is global; without the reset the next test would still find this engine.
  ~SceneBinding() override { ServiceRegistry::Reset(); }

  // Serves as the set-up function of GameObject::Create and Child. The entity is created only
  // after set-up has returned, so the flag and any template set there still count.
  static void Scoped(GameObject& object) { object.AddComponent<EntityBehaviour>()->EnableScoped = true; }

  // Declared first and so destroyed last, after the engine and the templates.
  Runtime runtime;
  std::shared_ptr<TemplateRegistry> templates = std::make_shared<TemplateRegistry>();
  std::shared_ptr<Engine> engine = std::make_shared<Engine>(templates, std::make_shared<GroupRegistry>());
};

/// Is placed before the entity behaviour of its object, so that it enables the inner behaviours first.
struct Waker : Behaviour {
  std::vector<Ref<EntityBehaviour>> Inner;
  // Runs when the inner behaviours are enabled but the outer one is not yet, the moment in which
  // the tests interfere.
  std::function<void()> Then;
  void OnEnable() override {
    for (auto& behaviour : Inner) behaviour->SetEnabled(true);
    if (Then) Then();
  }
};

// Builds an outer object with two children and brings about the awkward order: the inner
// behaviours are enabled while the outer one has no entity yet. They have to wait for it, but must
// not wait forever if it is disabled or fails.
class Nesting : public SceneBinding {
 protected:
  // No template is registered under this number, so creating the entity fails.
  static constexpr std::int64_t UnknownTemplate = 404;

  Nesting() {
    engine->Start();
    GameObject::Create("outer", [&](GameObject& o) {
      // Keeps everything asleep until Wake, so a test can still change the behaviours and the
      // waker.
      o.SetActive(false);
      waker = o.AddComponent<Waker>();
      Scoped(o);
      outer = o.GetComponent<EntityBehaviour>();
      for (const char* name : {"first", "second"}) {
        o.Child(name, [&](GameObject& child) {
          Scoped(child);
          waker->Inner.push_back(child.GetComponent<EntityBehaviour>());
          // Disabled, so that the waker enables it and not the activation of the outer object.
          waker->Inner.back()->SetEnabled(false);
        });
      }
    });
  }
  Names Wake() {
    Guarded(outer, [&] { outer->GetGameObject()->SetActive(true); });
    // Lets time pass before the names are read, so that behaviours which start later are in the
    // list too.
    runtime.Advance(0.3f, 0.1f);
    return made;
  }

  Ref<Waker> waker;
  Ref<EntityBehaviour> outer;
};

// Receives the behaviours that are enabled before the engine runs. It merely keeps them, so the
// test decides when each one creates its entity.
struct Starter : Behaviour, IEntityStarter {
  std::vector<Ref<EntityBehaviour>> Pending;
  void Add(const Ref<EntityBehaviour>& behaviour) override { Pending.push_back(behaviour); }
};

}  // namespace

TEST_F(SceneBinding, ComponentsOfTheObjectAreAddedAndRemoved) {
  engine->Start();
  Ref<EntityBehaviour> own;
  auto truck = GameObject::Create("truck", [&](GameObject& o) {
    o.AddComponent<EntityBehaviour>();
    o.AddComponent<Horn>();
    o.Child("roof", [](GameObject& roof) { roof.AddComponent<Lamp>(); });
    o.Child("trailer", [&](GameObject& trailer) {
      own = trailer.AddComponent<EntityBehaviour>();
      trailer.AddComponent<Wheel>();
    });
  });
  auto behaviour = truck->GetComponent<EntityBehaviour>();
  IEntity& entity = engine->GetEngine().CreateEntity("truck");
  // Takes the components of the truck and of the roof below it, but stops at the trailer, which
  // has an EntityBehaviour.
  behaviour->AttachEntity(entity);
  EXPECT_TRUE(entity.HasComponentOf<Horn>());
  EXPECT_TRUE(entity.HasComponentOf<Lamp>());
  EXPECT_FALSE(entity.HasComponentOf<Wheel>()) << "the trailer has an entity of its own";
  EXPECT_THROW(behaviour->AttachEntity(engine->GetEngine().CreateEntity("other")), EntityAlreadyAttachedException);
  // The refused second attachment must leave the first one in place.
  EXPECT_EQ(behaviour->Entity.get(), &entity);

  // Swaps the truck's Horn for one of another object. DetachEntity has to go by the instance and
  // not by the class: it removes the Lamp but leaves this Horn.
  auto spare = GameObject::Create("spare")->AddComponent<Horn>();
  entity.RemoveComponentOf<Horn>();
  entity.AddComponent(spare);
  behaviour->DetachEntity();
  EXPECT_TRUE(entity.HasComponentOf<Horn>()) << "that one belongs to another object";
  EXPECT_FALSE(entity.HasComponentOf<Lamp>());
  EXPECT_EQ(behaviour->Entity, nullptr);
}

TEST_F(SceneBinding, DestroyingAnObjectRemovesItsComponents) {
  engine->Start();
  IEntity& entity = engine->GetEngine().CreateEntity("truck");
  auto truck = GameObject::Create("truck", [](GameObject& o) {
    o.AddComponent<EntityBehaviour>();
    o.AddComponent<Horn>();
  });
  truck->GetComponent<EntityBehaviour>()->AttachEntity(entity);
  Object::Destroy(truck);
  runtime.Frame(0.1f);
  // The test created this entity itself and the behaviour is not scoped, so the entity outlives
  // the object and just loses the Horn.
  EXPECT_TRUE(entity.IsAlive());
  EXPECT_FALSE(entity.HasComponentOf<Horn>());
}

TEST_F(SceneBinding, ATemplateNameConfiguresTheComponents) {
  auto document = std::make_shared<HandMadeNode>();
  // The text "5" under "wheel" and "size" has to arrive in Wheel::Size, whose default is 1.
  document->Nodes.Add("wheel", HandMadeNode::Of({{"size", "5"}}));
  auto config = std::make_shared<HandMadeConfig>();
  config->Documents.Add("carts/one", document);
  ServiceRegistry::Instance().Register<IConfigProvider>(config);
  templates->Register<CartTemplate>();
  engine->Start();
  auto cart = GameObject::Create("cart", [](GameObject& o) {
    Scoped(o);
    o.GetComponent<EntityBehaviour>()->TemplateTypeName = "CartTemplate";
    o.GetComponent<EntityBehaviour>()->ConfigPath = "carts/one";
    o.AddComponent<Wheel>();
  });
  IEntity& entity = *cart->GetComponent<EntityBehaviour>()->Entity;
  // The name comes from the template class without its ending, not from the object, which is
  // called "cart".
  EXPECT_EQ(entity.Name(), "Cart");
  EXPECT_EQ(entity.GetComponentOf<Wheel>().Size, 5);
}

TEST_F(SceneBinding, ABehaviourWithoutAnEntityCannotJoinAGroup) {
  engine->Start();
  auto truck = GameObject::Create("truck", [](GameObject& o) {
    Scoped(o);
    o.Child("sleeper", [](GameObject& child) {
      // An inactive child gets no entity, yet the walk through the subtree reaches its behaviour,
      // and joining has to fail there.
      child.SetActive(false);
      Scoped(child);
    });
  });
  auto behaviour = truck->GetComponent<EntityBehaviour>();
  EXPECT_THROW(behaviour->JoinGroupInSubtree<YardGroup>(*behaviour->Entity), NullReferenceError);
}

TEST_F(SceneBinding, AScopedEntityExistsWhileItsBehaviourIsEnabled) {
  engine->Start();
  auto panel = GameObject::Create("panel", Scoped);
  auto behaviour = panel->GetComponent<EntityBehaviour>();
  // A shared pointer, so the deleted entity can still be asked below whether it is alive.
  auto first = behaviour->Entity;
  ASSERT_TRUE(first);
  // A scoped entity belongs to the enabled state of its behaviour and cannot be detached by hand.
  EXPECT_THROW(behaviour->DetachEntity(), InvalidOperationError);
  panel->SetActive(false);
  EXPECT_FALSE(first->IsAlive());
  panel->SetActive(true);
  EXPECT_NE(behaviour->Entity, first);

  // Disabling must cope with an entity that is dead already, and enabling must make a new one
  // instead of keeping the dead one.
  engine->GetEngine().DeleteEntity(*behaviour->Entity);  // by other code
  panel->SetActive(false);
  panel->SetActive(true);
  EXPECT_TRUE(behaviour->Entity->IsAlive());

  // Activates the panel again from inside the deletion of its entity, while SetActive(false) is
  // still running. The entity created in between must survive when the interrupted deactivation
  // goes on.
  struct Reopener : IEntityListener {
    void OnNodeAdded(IEntity&, const NodeDescription&) override {}
    void OnNodeRemoved(IEntity&, const NodeDescription&) override {}
    void OnEntityDeleted(IEntity&) override { Panel->SetActive(true); }
    Ref<GameObject> Panel;
  } reopener;
  reopener.Panel = panel;
  const std::shared_ptr<IEntity> old = behaviour->Entity;
  dynamic_cast<Entity&>(*old).AddListener(reopener);
  panel->SetActive(false);
  EXPECT_NE(behaviour->Entity, old);
  EXPECT_TRUE(behaviour->Entity && behaviour->Entity->IsAlive());
}

TEST_F(SceneBinding, BehavioursDoNotWaitForADisabledAncestor) {
  engine->Start();
  GameObject::Create("outer", [&](GameObject& o) {
    Scoped(o);
    o.GetComponent<EntityBehaviour>()->SetEnabled(false);
    o.Child("middle", [&](GameObject& m) {
      Scoped(m);
      m.Child("inner", Scoped);
    });
  });
  // The disabled outer behaviour gets no entity and holds nobody up; the middle one still comes
  // before the inner one.
  EXPECT_EQ(made, (Names{"middle", "inner"}));
}

TEST_F(Nesting, InnerBehavioursStartAfterTheOuterOne) { EXPECT_EQ(Wake(), (Names{"outer", "first", "second"})); }

TEST_F(Nesting, InnerBehavioursStartIfTheOuterOneIsDisabled) {
  // Disables the outer behaviour after the inner ones were enabled below it, so the entity they
  // would follow never comes.
  waker->Then = [&] { outer->SetEnabled(false); };
  EXPECT_EQ(Wake(), (Names{"first", "second"}));
}

TEST_F(Nesting, InnerBehavioursStartIfTheOuterOneFails) {
  outer->TemplateNumber = UnknownTemplate;
  // The failure is reported as an error and does not reach the inner behaviours.
  test::ExpectErrors(1);
  EXPECT_EQ(Wake(), (Names{"first", "second"}));
}

TEST_F(Nesting, AFailingInnerBehaviourDoesNotStopTheOthers) {
  waker->Inner[0]->TemplateNumber = UnknownTemplate;
  test::ExpectErrors(1);
  EXPECT_EQ(Wake(), (Names{"outer", "second"}));
}

TEST_F(Nesting, ADisabledInnerBehaviourGetsNoEntity) {
  // The first child is enabled and disabled again before the outer entity exists, so its pending
  // start has to be dropped.
  waker->Then = [&] { waker->Inner[0]->SetEnabled(false); };
  EXPECT_EQ(Wake(), (Names{"outer", "second"}));
}

TEST_F(SceneBinding, BehavioursWaitUntilTheEngineRuns) {
  auto starter = GameObject::Create("starter")->AddComponent<Starter>();
  auto panel = GameObject::Create("panel", Scoped)->GetComponent<EntityBehaviour>();
  // The panel is enabled but the engine is not running, so the behaviour went to the starter
  // instead of creating an entity.
  EXPECT_EQ(panel->Entity, nullptr);
  ASSERT_EQ(starter->Pending.size(), 1u);
  engine->Start();
  starter->Pending.front()->CreateEntity();
  EXPECT_EQ(panel->Entity->Name(), "panel");
}

TEST_F(SceneBinding, RefusesASecondBehaviourAndReportsUnknownTemplates) {
  engine->Start();
  EXPECT_THROW(GameObject::Create("twice",
                                  [](GameObject& o) {
                                    o.AddComponent<EntityBehaviour>();
                                    o.AddComponent<EntityBehaviour>();
                                  }),
               DuplicateEntityBehaviourException);
  test::ExpectErrors(2);  // one for the second of the two behaviours, one for the unknown template
  auto object = GameObject::Create("object", [](GameObject& o) {
    Scoped(o);
    o.GetComponent<EntityBehaviour>()->TemplateTypeName = "NobodyTemplate";
  });
  // An unknown template name is reported, but the entity is still created and named after the
  // object. An unknown TemplateNumber, as in the Nesting tests, leaves the behaviour without one.
  EXPECT_EQ(object->GetComponent<EntityBehaviour>()->Entity->Name(), "object");
}
