/*
 * Registers small entity templates and checks what entities, lookups and errors come out of them.
 * A template lists its components as Declares fields and carries a TemplateId; a derived template
 * inherits the declarations of its base, and a part adds declarations to a template that is
 * already registered. Entities take their components from the template and the field values from a
 * document found by configuration path. The tests share the ids 10 to 12, so the order of
 * registrations within a test matters.
 */
#include "framework/template.h"

#include "framework/entities/entity_builder.h"
#include "framework/entities/template_registry.h"
#include "framework/exceptions.h"
#include "framework/framework_test.h"

using namespace game;

namespace {

struct Hull : PlainComponent {
  int Armor = 1;
  FIELDS(PlainComponent, Armor)
};
struct Crew : PlainComponent {};
struct Flag : PlainComponent {
  int Height = 3;
  FIELDS(PlainComponent, Height)
};
struct Mast : PlainComponent {};
class CampGroup : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};
REGISTER(CampGroup);

struct VehicleTemplate : IEntityTemplate {
  TemplateId Id{10};
  // Hull is added to each new entity and reads its values from the node "hull".
  Declares<Hull> Armor{"hull", DeclareOptions::AutoAdd};
  // Declared without AutoAdd, so an entity may have a Crew but does not get one by itself.
  Declares<Crew> Men;
};
struct TankTemplate : VehicleTemplate {
  // Append puts "x" behind the path given at creation: "p" becomes "px".
  TemplateId Id{11, "x", Append};
  Declares<CampGroup> Camp{DeclareOptions::AutoAdd};
  // Optional means that the node "flag" may be missing from the document. Height then keeps its
  // default of 3.
  Declares<Flag> Banner{"flag", DeclareOptions::OptionalAutoAdd};
  Declares<Crew> Men{DeclareOptions::AutoAdd};  // not added automatically, because the base template takes precedence
};
// A part derives from the template that it extends, and the marker tells it from a template of its
// own.
struct MastPart : TankTemplate, TemplatePartMarker {
  Declares<Mast> Pole{DeclareOptions::AutoAdd};
};
struct PlaceTemplate : IEntityTemplate {
  TemplateId Id{12, "places/one"};
};

std::string Names(const std::vector<const ClassInfo*>& types) {
  std::string names;
  for (const ClassInfo* type : types) names += (names.empty() ? "" : " ") + std::string(type->Name);
  return names;
}

using TemplateTest = FrameworkTest;

}  // namespace

TEST_F(TemplateTest, CreatesAndCopiesAConfiguredEntity) {
  engine.Templates().Register<TankTemplate>();
  Start();
  auto document = std::make_shared<HandMadeNode>();
  document->Nodes.Add("hull", HandMadeNode::Of({{"armor", "5"}}));
  // The entity is created with the path "p", but TankTemplate looks under "px".
  config->Documents.Add("px", document);

  IEntity& tank = world.CreateEntityWithTemplateType<TankTemplate>("p");
  // The name is that of the template class without the ending "Template".
  EXPECT_EQ(tank.Name(), "Tank");
  EXPECT_GE(tank.Id(), EntityId{1} << 32);
  EXPECT_EQ(tank.GetComponentOf<Hull>().Armor, 5);
  EXPECT_EQ(tank.GetComponentOf<Flag>().Height, 3);
  EXPECT_FALSE(tank.HasComponentOf<Crew>());
  CampGroup& camp = tank.GetComponentOf<CampGroup>();
  // The entity is the head of its own group, so the group's key is the entity's id.
  EXPECT_EQ(camp.Key, tank.Id());

  IEntity& copy = world.CopyEntity("copy", tank);
  EXPECT_EQ(copy.Id(), tank.Id() + 1);
  // A copy shares the component objects of its source, so a change to this Hull shows in both
  // entities. The registration component is the exception, as each entity is registered for
  // itself.
  EXPECT_EQ(&copy.GetComponentOf<Hull>(), &tank.GetComponentOf<Hull>());
  EXPECT_EQ(&copy.GetComponentOf<CampGroup>(), &camp);
  EXPECT_NE(&copy.GetComponentOf<EntityRegisteredComponent>(), &tank.GetComponentOf<EntityRegisteredComponent>());
  // The copy has joined the group too, which makes two members of one shared object.
  EXPECT_EQ(camp.Members.size(), 2u);
  EXPECT_EQ(Internal(copy).Config()->Path(), "px");
  // A newly created component is filled from the document again: 5, not the default 1.
  EXPECT_EQ(static_cast<Hull&>(*copy.CreateNewComponent(ClassOf<Hull>())).Armor, 5);
}

TEST_F(TemplateTest, ErrorsNameTheComponentAndTheEntity) {
  engine.Templates().Register<VehicleTemplate>();
  Start();
  auto document = std::make_shared<HandMadeNode>();
  // The text "much" cannot be read as the integer Armor.
  document->Nodes.Add("hull", HandMadeNode::Of({{"armor", "much"}}));
  config->Documents.Add("tanks/old", document);
  try {
    world.CreateEntityWithTemplateType<VehicleTemplate>("tanks/old");
    FAIL();
  } catch (const Error& error) {
    for (auto part : {"Hull", "Vehicle", "\"hull\"", "tanks/old"}) {
      EXPECT_NE(error.Message().find(part), std::string::npos) << part << " in " << error.Message();
    }
    // The outer error adds the context, and the original cause stays available as the inner one.
    EXPECT_THROW(std::rethrow_exception(error.Inner()), FormatError);
  }
}

TEST_F(TemplateTest, ParentsAreRegisteredFirstAndTakePrecedence) {
  ITemplateRegistry& templates = engine.Templates();
  templates.Register<TankTemplate>();
  // Registering TankTemplate has already registered its base, so this lookup works. Registering
  // the base again afterwards keeps the same object.
  auto vehicle = templates.GetTemplate(ClassOf<VehicleTemplate>());
  templates.Register<VehicleTemplate>();
  EXPECT_EQ(templates.TemplateFor(10), vehicle);
  EXPECT_EQ(vehicle->Name(), "Vehicle");
  EXPECT_FALSE(vehicle->DeclaresComponent(ClassOf<Flag>()));

  auto tank = templates.FindByName("TankTemplate");
  EXPECT_EQ(tank->Id(), 11);
  // Hull, Crew, CampGroup and Flag. Crew is declared in both classes but counts once.
  EXPECT_EQ(tank->Declarations().size(), 4u);
  EXPECT_FALSE(tank->ComponentDeclarationOf(ClassOf<Crew>()).AutoAdd);
  EXPECT_EQ(Names(tank->AutoAddedComponents()), "CampGroup Flag Hull");
  EXPECT_THROW(tank->ComponentDeclarationOf(ClassOf<Mast>()), ComponentDeclarationNotFoundException);

  templates.RegisterPart<MastPart>();
  EXPECT_TRUE(tank->DeclaresComponent(ClassOf<Mast>()));
  // The part extends the template it derives from and leaves the base of that template alone.
  EXPECT_FALSE(vehicle->DeclaresComponent(ClassOf<Mast>()));
  EXPECT_EQ(Names(tank->AutoAddedComponents()), "CampGroup Flag Hull");  // the list does not change after its first use
}

TEST_F(TemplateTest, TheTopmostDeclarationOfAComponentIsUsed) {
  struct BaseTemplate : IEntityTemplate {
    TemplateId Id{30};
    Declares<Hull> Armor{"base"};
  };
  struct MidTemplate : BaseTemplate {
    TemplateId Id{31};
    Declares<Hull> Armor{"mid"};
  };
  // Declares no Hull itself and still gets the one from BaseTemplate, past the nearer one in
  // MidTemplate.
  struct LeafTemplate : MidTemplate {
    TemplateId Id{32};
  };
  engine.Templates().Register<LeafTemplate>();
  for (int id : {30, 31, 32}) {
    EXPECT_EQ(engine.Templates().TemplateFor(id)->ComponentDeclarationOf(ClassOf<Hull>()).ConfigKey, "base") << id;
  }
}

TEST_F(TemplateTest, APartAlsoExtendsDerivedTemplates) {
  struct VehiclePart : VehicleTemplate, TemplatePartMarker {
    Declares<Mast> Pole;
  };
  engine.Templates().Register<TankTemplate>();
  auto tank = engine.Templates().TemplateFor(11);
  EXPECT_FALSE(tank->DeclaresComponent(ClassOf<Mast>()));
  // The tank was registered before the part, so the new declaration must reach templates that
  // already exist.
  engine.Templates().RegisterPart<VehiclePart>();
  EXPECT_TRUE(tank->DeclaresComponent(ClassOf<Mast>()));
}

TEST_F(TemplateTest, AConfigurationPathIsAppendedOrReplaced) {
  ITemplateRegistry& templates = engine.Templates();
  templates.Register<TankTemplate>();
  templates.Register<PlaceTemplate>();
  EXPECT_FALSE(templates.TemplateFor(10)->HasConfigPath());
  // Without a path of its own a template uses the given one unchanged; 11 appends to it and 12
  // ignores it.
  EXPECT_EQ(templates.TemplateFor(10)->ResolveConfigPath("p"), "p");
  EXPECT_EQ(templates.TemplateFor(11)->ResolveConfigPath("p"), "px");
  EXPECT_EQ(templates.TemplateFor(12)->ResolveConfigPath("p"), "places/one");
}

TEST_F(TemplateTest, InvalidTemplatesAreRefused) {
  struct TwiceTemplate : IEntityTemplate {
    TemplateId Id{20};
    // Two declarations of one component clash within a single class, whereas a base and a derived
    // class may both have one.
    Declares<Crew> A, B;
  };
  struct SameIdTemplate : IEntityTemplate {
    // Takes the id of VehicleTemplate, which therefore has to be registered first.
    TemplateId Id{10};
  };
  // Has no TemplateId of its own, and the inherited one does not count.
  struct NamelessTemplate : VehicleTemplate {};
  // Derives from no template that it could extend, while DoublePart derives from two.
  struct RootPart : IEntityTemplate, TemplatePartMarker {};
  struct DoublePart : VehicleTemplate, PlaceTemplate, TemplatePartMarker {};
  struct EarlyPart : PlaceTemplate, TemplatePartMarker {};
  ITemplateRegistry& templates = engine.Templates();
  templates.Register<VehicleTemplate>();
  EXPECT_THROW(templates.Register<TwiceTemplate>(), DuplicateComponentDeclarationException);
  EXPECT_THROW(templates.Register<SameIdTemplate>(), DuplicateTypeIdException);
  EXPECT_THROW(templates.Register<NamelessTemplate>(), InvalidOperationError);
  EXPECT_THROW(templates.Register<EarlyPart>(), TemplatePartRegistrationException);
  EXPECT_THROW(templates.RegisterPart<VehicleTemplate>(), MissingTemplatePartMarkerException);
  EXPECT_THROW(templates.RegisterPart<RootPart>(), TemplatePartException);
  EXPECT_THROW(templates.RegisterPart<DoublePart>(), TemplatePartException);
  // PlaceTemplate is not registered in this test, and the refused attempt above to register
  // EarlyPart as a template did not register it either.
  EXPECT_THROW(templates.RegisterPart<EarlyPart>(), TemplateNotFoundException);
  EXPECT_THROW(templates.TemplateFor(99), TemplateNotFoundException);
}

TEST_F(TemplateTest, DocumentsNameTemplatesByTheirIds) {
  engine.Templates().Register<VehicleTemplate>();
  // A document refers to a template by the number of its id, written as text. Text that is no
  // number and values that are no text fail with different errors.
  EXPECT_EQ(documents->Read<std::shared_ptr<ITemplate>>(std::string("10")), engine.Templates().TemplateFor(10));
  EXPECT_THROW(documents->Read<std::shared_ptr<ITemplate>>(std::string("ten")), FormatError);
  EXPECT_THROW(documents->Read<std::shared_ptr<ITemplate>>(std::make_shared<ConfigList>()), InvalidCastError);
}

TEST_F(TemplateTest, TheBuilderUsesDefaultsForMissingValues) {
  Start();
  // Build(false) leaves the entity out of the registry, so it has an id but cannot be found by it.
  // Its name falls back to the id as text.
  std::shared_ptr<IEntity> plain = engine.NewEntityBuilder().Build(false);
  EXPECT_EQ(plain->Name(), std::to_string(plain->Id()));
  EXPECT_FALSE(plain->HasComponentOf<EntityRegisteredComponent>());
  EXPECT_FALSE(EntityLookup::HasEntity(plain->Id()));

  IEntity& named = *engine.NewEntityBuilder().SetId(-7).SetName("").Build(true);
  EXPECT_EQ(named.Name(), "");
  EXPECT_EQ(&EntityLookup::GetEntityById(-7), &named);
  // The id is still taken by the entity built above.
  EXPECT_THROW(engine.NewEntityBuilder().SetId(-7).Build(true), EntityAlreadyRegisteredException);
  EXPECT_THROW(EntityConfig().Path(), ConfigPathMissingException);
}
