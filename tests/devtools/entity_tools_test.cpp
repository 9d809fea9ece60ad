/*
 * Collects short tests of systems and components that mostly have little to do with each other.
 * Most make a world with just the system under test, build entities and objects by hand, send
 * events and compare the components or the watched events. Where a system joins two things, the
 * tests vary which of them comes first.
 */
#include <gmock/gmock.h>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/weapons/barrels/named_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/scattered_shots.h"
#include "battle/weapons/targeting/targeting_data.h"
#include "battle/world/entity_link.h"
#include "devtools/entities/entity_reference.h"
#include "devtools/entities/entity_rows.h"
#include "devtools/entities/query_gate.h"
#include "devtools/entities/scene_entity_starter.h"
#include "devtools/entities/session_refresh.h"
#include "devtools/tools_world.h"
#include "fx/timed_objects.h"
#include "model/session.h"
#include "model/vehicle/model_objects.h"
#include "support/menu_world.h"
#include "ui/building/ui_tree.h"
#include "ui/text/state_captions.h"
#include "ui/text/text_lines.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

// Answers each gate query with the value that the test has set. The value is static because the
// engine makes the system and the test holds no instance of it.
class VetoSystem : public EntityLookup {
 public:
  VetoSystem() { On<&VetoSystem::Answer>(); }
  void Answer(GateQueryEvent& query, Node&) { query.Denied = Denies; }
  static inline bool Denies = false;
};

TEST(QueryGate, NeedsTheConsentOfAllHandlersAndOfTheObject) {
  test::BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<VetoSystem>(); });
  const auto gate = GameObject::Create("Gate")->AddComponent<GateSwitch>();
  // Open with no veto is the one case that is allowed; a veto or a closed switch is enough to
  // refuse.
  for (auto [denies, isOpen] : {std::pair(false, true), {true, true}, {false, false}}) {
    VetoSystem::Denies = denies;
    gate->IsOpen = isOpen;
    EXPECT_EQ(QueryGate::IsAllowed(gate->GetGameObject()), isOpen && !denies);
  }
}

TEST(PendingRequest, IsSentOnceHoweverOftenItWasMade) {
  test::ToolsWorld world{"PendingRequest"};
  const auto& sent = world.Watch("SessionRefreshEvent");
  world.Entity().AddComponentOf<SessionComponent>();
  // Both requests fall before the next frame, so they are merged into a single event.
  PendingRequest::Request();
  PendingRequest::Request();
  world.Run(0.1f);
  EXPECT_EQ(sent.size(), 1u);
}

TEST(EntityLabelBridge, ReachesTheRowsWithTheKey) {
  test::MenuWorld world(test::Tools({"EntityLabelBridgeSystem"}));
  test::EventWatch events;
  const auto& announced = events.Watch("KeyEvent");
  // Makes a row with two keys, the second 10 above the first: 1 and 11, then 2 and 12. The object
  // stays inactive throughout, and its label must be filled all the same.
  const auto addRow = [&](EntityId key) {
    const auto object = GameObject::Create("Row");
    object->SetActive(false);
    const auto keys = object->AddComponent<EntityKeys>();
    keys->Key = key, keys->SecondKey = key + 10;
    const auto label = object->AddComponent<LocalizedStateLabel>();
    label->Label = Ui::Label(*object, "Text");
    IEntity& row = world.Entity("row");
    row.AddComponent(keys), row.AddComponent(label);
    return &row;
  };
  IEntity *first = addRow(1), *second = addRow(2), &source = world.Entity("source");
  source.AddComponentOf<KeyedValueComponent>().Value = "4";

  // Key 2 is the first key of the second row. Its text joins the value of the source, 4, with the
  // text of the event, 8.
  KeyedLabelEvent label;
  label.Source = source.Share(), label.Key = 2, label.Text = "8";
  source.ScheduleEvent(label);
  EXPECT_EQ(first->GetComponentOf<LocalizedStateLabel>().Label->Content(), "");
  EXPECT_THAT(second->GetComponentOf<LocalizedStateLabel>().Label->Content(), EndsWith("(4 / 8)"));

  KeyedAttachEvent attach;
  // 11 is the second key of the first row. Data sent again for the same row replaces the old data.
  attach.Source = source.Share(), attach.Key = 11;
  for (const char* data : {"old", "new"}) attach.Data = data, source.ScheduleEvent(attach);
  EXPECT_EQ(first->GetComponentOf<KeyedDataComponent>().Data, "new");
  EXPECT_EQ(first->GetComponentOf<KeyedValueComponent>().Value, "4");
  EXPECT_FALSE(second->HasComponentOf<KeyedDataComponent>());

  world.Engine().DeleteEntity(*second);
  // The second keys of the rows are told first; the last event carries the first key of the row
  // that was deleted.
  EXPECT_THAT(announced, ElementsAre("KeyEvent(Key=11)", "KeyEvent(Key=12)", "KeyEvent(Key=2)"));
}

TEST(EntityLabelBridge, APairViewShowsThePartnerFirst) {
  test::ToolsWorld world{"EntityLabelBridgeSystem"};
  const auto root = GameObject::Create("Pair");
  const auto view = root->AddComponent<InfoPairView>();
  // Starts hidden, so that the check of IsShown proves that the event has opened it.
  view->Panel = Ui::Hidden(*root, "Panel");
  view->FirstLine = Ui::Label(*root, "First")->GetGameObject();
  view->SecondLine = Ui::Label(*root, "Second")->GetGameObject();
  IEntity &viewer = world.Entity(), &partner = world.Entity();
  const auto pair = root->AddComponent<PairViewComponent>();
  pair->View = view;
  viewer.AddComponent(pair);
  viewer.AddComponentOf<KeyedValueComponent>().Value = "mine";
  partner.AddComponentOf<KeyedValueComponent>().Value = "his";
  // Both entities are attached to one event. The one that has the view counts as the viewer, and
  // its value goes to the second line.
  world.Engine().NewEventOfType<ShowPairEvent>().Attach(viewer).Attach(partner).Schedule();
  EXPECT_EQ(std::tuple(view->First(), view->Second(), view->IsShown()), std::tuple("his", "mine", true));
}

TEST(EntityLinks, AreResolvedWhicheverEndComesLast) {
  test::ToolsWorld world{"EntityLinkSystem"};
  // Makes an entity that refers to whatever the holder is bound to, now or later.
  const auto refer = [&](const Ref<EntityLink>& holder) {
    IEntity& entity = world.Entity();
    const auto reference = GameObject::Create("Reference")->AddComponent<EntityReferenceComponent>();
    reference->Holder = holder;
    entity.AddComponent(reference);
    return &entity;
  };
  const auto isResolved = [](IEntity* entity) { return entity->HasComponentOf<ReferenceResolvedMarker>(); };
  const auto bound = GameObject::Create("Bound")->AddComponent<EntityLink>();
  const auto boundLater = GameObject::Create("Later")->AddComponent<EntityLink>();
  IEntity& target = world.Entity();
  bound->Bind(target);
  // The three cases are a holder that is bound, one that is not bound yet, and none at all.
  IEntity *early = refer(bound), *waiting = refer(boundLater), *empty = refer(nullptr);
  EXPECT_FALSE(isResolved(early));
  // A bound holder isn't enough: its target must also be marked as referable. The marker resolves
  // references that wait, and those made later are resolved at once.
  target.AddComponentOf<ReferableMarker>();
  EXPECT_TRUE(isResolved(early) && isResolved(refer(bound)));
  EXPECT_FALSE(isResolved(waiting) || isResolved(empty));
  boundLater->Bind(target);
  // The target was marked before this holder was bound, so another change of the target is needed
  // here to have the waiting reference looked at again.
  target.AddComponentOf<PartsShownMarker>();
  EXPECT_TRUE(isResolved(waiting));
  early->RemoveComponentOf<EntityReferenceComponent>();
  // The mark must go together with the reference it belongs to.
  EXPECT_FALSE(isResolved(early));
}

TEST(FrameStamp, ShotsCarryTheFrameOfTheTrigger) {
  test::ToolsWorld world{"FrameStampSystem"};
  const auto& shots = world.Watch("StampedDirectionEvent");
  IEntity& weapon = world.Entity();
  weapon.AddComponentOf<FrameStampComponent>();
  weapon.AddComponentOf<SceneObjectComponent>([](auto& turret) { turret.GameObject = GameObject::Create("Turret"); });
  RayTargetingResult best{.Direction = Vector3::Up};
  TargetingData pass;
  // The pass holds only a pointer, so the result has to live as long as the pass is used.
  pass.Best = &best;
  const auto finishShot = [&] {
    world.Engine().ScheduleEventOfType<FireFollowEvent>(weapon);
    world.Engine().ScheduleEvent(ShotFinishedEvent(pass), weapon);
  };
  world.Run(0.1f);
  world.Engine().ScheduleEventOfType<FireEvent>(weapon);
  // Taken right after the trigger. The next line moves on by a frame, so a stamp made when the
  // shot finishes would differ.
  const std::string frame = FormatText(", Frame={0})", Time::FrameCount());
  world.Frame();
  finishShot();
  // With this marker the shot ignores the best direction, up, and follows the turret, which looks
  // along Z as it was never turned.
  weapon.AddComponentOf<StraightShotMarker>();
  finishShot();
  EXPECT_THAT(shots, ElementsAre(EndsWith("Y=1, Z=0)" + frame), EndsWith("Y=0, Z=1)" + frame)));
}

TEST(NamedPoints, TakeTurns) {
  test::ToolsWorld world{"NamedPointCycler"};
  const auto& told = world.Watch("MuzzleIndexEvent");
  const auto model = GameObject::Create("Muzzle");
  // The name also occurs further down, but only three objects become points, and the root itself
  // is the first of them.
  for (const char* name : {"Muzzle", "Barrel", "Muzzle"}) model->Child(name)->Child("Muzzle");
  IEntity &weapon = world.Entity(), &bare = world.Entity();
  weapon.AddComponent(model->AddComponent<NamedPointRoot>());
  bare.AddComponent(GameObject::Create("Bare")->AddComponent<NamedPointRoot>());
  const NamedPoints& named = weapon.GetComponentOf<NamedPoints>();
  ASSERT_EQ(named.Points.size(), 3u);
  EXPECT_EQ(named.Points[0], model->GetTransform());

  // The index starts at 0 and wraps after the third point: 1, 2, 0. The entity without points has
  // nothing to advance and tells nothing.
  for (IEntity* entity : {&weapon, &weapon, &bare, &weapon}) {
    world.Engine().ScheduleEventOfType<MuzzleAdvanceEvent>(*entity);
  }
  EXPECT_THAT(told, ElementsAre(EndsWith("=1)"), EndsWith("=2)"), EndsWith("=0)")));
  // Any number is brought into the range of the three points: 7 leaves 1, and -1 counts from the
  // end and gives 2. The plain remainder in C++ would be -1. The bare entity gets the same events
  // and must survive having no points.
  for (auto [number, index] : {std::pair(7, 1), {-1, 2}}) {
    MuzzleIndexEvent select;
    select.Index = number;
    weapon.ScheduleEvent(select), bare.ScheduleEvent(select);
    EXPECT_EQ(named.Index, index);
  }
}

TEST(SceneEntityStarter, MakesTheEntitiesOfActiveObjectsOnceTheEngineRuns) {
  {
    // There is no engine here, so starting has to throw. The block ends this runtime before the
    // world is made.
    Runtime runtime;
    EXPECT_THROW(GameObject::Create("Early")->AddComponent<SceneEntityStarter>()->StartEntities(),
                 InvalidOperationError);
  }
  test::BattleWorld world;
  const auto starter = GameObject::Create("Starter")->AddComponent<SceneEntityStarter>();
  const auto shown = GameObject::Create("Shown")->AddComponent<EntityBehaviour>();
  const auto hidden = GameObject::Create("Parent")->Child("Hidden")->AddComponent<EntityBehaviour>();
  // The object itself stays active; it is the inactive parent that keeps it from getting an
  // entity.
  hidden->GetTransform()->Parent()->GetGameObject()->SetActive(false);
  // One behaviour is listed twice, which must do no harm.
  starter->Behaviours = {hidden, shown, shown};
  world.Frame();
  EXPECT_TRUE(shown->Entity);
  EXPECT_FALSE(hidden->Entity);
  // The list is emptied completely, including the behaviour that was skipped.
  EXPECT_TRUE(starter->Behaviours.empty());
}

TEST(DestroyAtTime, WaitsUntilTheTimeHasPassed) {
  Runtime runtime;
  const auto object = GameObject::Create("Brief");
  object->AddComponent<DestroyAtTime>()->DestroyTime = 0.5f;
  // Reaches the time exactly, which is not yet enough; the short frame below passes it. The
  // reference then turns false, as its object is destroyed.
  runtime.Frame(0.5f);
  EXPECT_TRUE(object);
  runtime.Frame(0.01f);
  EXPECT_FALSE(object);
}

}  // namespace
}  // namespace game
