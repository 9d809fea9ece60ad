/*
 * Builds a test grid of eleven marker pairs when an entity has both the test component and a
 * player group. The viewer gets a team, the first pair shares the viewer's group key, and the
 * other pairs get random keys. Each marker's object and picture are made at once, while a
 * coroutine gives its entity the key and the team later.
 */
#include "extras/menus/results/marker_grid.h"

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/results/team_colours.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/entities/popup_builder.h"

namespace game {

REGISTER(MarkerGridTestComponent);

namespace {

class MarkerGridTestSystem : public EntityLookup {
 public:
  struct MarkerGroupNode : Node {
    Has<MarkerGridTestComponent> IsTest;
    Has<PlayerGroupComponent> Group;
  };

  MarkerGridTestSystem() { On<&MarkerGridTestSystem::Build>(); }

  void Build(ComponentAddedEvent&, MarkerGroupNode& viewer) {
    // Without the parent object in the scene, the viewer's entity stays unchanged too.
    if (!GameObject::Find(MarkerGridTestComponent::ParentName)) return;
    viewer.Entity->AddComponentOf<ViewerMarker>();
    viewer.Entity->AddComponentOf<TeamComponent>([](auto& side) { side.Team = 2; });
    AddPair(viewer.Group->Key, -6, 2);
    // The columns run from -5 to 4, next to the viewer's pair at -6. Pairs 0 to 3 get team 2, the
    // same as the viewer, and pairs 4 to 9 get team 1.
    for (int i = 0; i < 10; ++i) AddPair(TruncToInt64(Random::Range(0.0f, 12512351232.0f)), i - 5, i < 4 ? 2 : 1);
  }

 private:
  static void AddPair(EntityId key, int column, std::uint8_t team) {
    for (int row : {-2, -3}) AddMarker(key, column, row, team);
  }
  static void AddMarker(EntityId key, int column, int row, std::uint8_t team) {
    auto marker = GameObject::Find(MarkerGridTestComponent::ParentName)
                      ->Child(FormatText("Marker {0}", key), [&](GameObject& object) {
                        auto picture = object.AddComponent<TeamMarkerView>()->Picture =
                            Ui::Add<Image>(object, "Picture");
                        // Columns and rows are steps of 30: column -6 and row -2 give the position
                        // (-180, -60).
                        Ui::Place(*picture->GetGameObject(), {0.5f, 0.5f},
                                  Vector2{static_cast<float>(column), static_cast<float>(row)} * 30, {20, 20});
                        Ui::OwnEntity(object);
                      });
    auto binding = marker->GetComponent<EntityBehaviour>();
    binding->StartCoroutine(MarkerSetupRoutine(binding, key, team));
  }
  // The parameters are passed by value because the coroutine goes on after AddMarker has returned,
  // when references to its locals would dangle.
  static Routine MarkerSetupRoutine(Ref<EntityBehaviour> marker, EntityId key, std::uint8_t team) {
    co_await Seconds(1);
    // The entity is read only after the wait and has to exist by then.
    IEntity& entity = *marker->Entity;
    entity.AddOwnGroup<PopupSubjectGroupComponent>();
    entity.JoinGroup<MarkerKeyComponent>(key);
    entity.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = team; });
  }
};
INSTALL("MenuScreensInstaller.Install", 500, MarkerGridTestSystem);

}  // namespace

}  // namespace game
