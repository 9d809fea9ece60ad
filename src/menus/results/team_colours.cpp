#include "menus/results/team_colours.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "ui/building/ui_tree.h"
#include "ui/popups/popup_builder.h"

namespace game {

REGISTER(MarkerKeyComponent);
REGISTER(ColourOverrideComponent);
REGISTER(MarkerGridTestComponent);

Color TeamColourRegistry::ColourFor(EntityId key, const std::vector<Color>& palette) {
  if (const Color* known = Colours.Find(key)) return *known;
  const auto free = std::ranges::find_if(palette, [&](const Color& colour) { return IsColourFree(colour); });
  return free == palette.end() ? Color::White : Colours.Add(key, *free);
}

bool TeamColourRegistry::IsColourFree(const Color& colour) const {
  return std::ranges::none_of(Colours.Values(), [&](const Color& used) { return used.Equals(colour); });
}

namespace {

class TeamColourSystem : public EntityLookup {
 public:
  struct MarkerNode : Node {
    Has<MarkerKeyComponent> Key;
    Has<TeamMarkerView> View;
    Has<TeamComponent> Team;
  };
  struct OverrideNode : Node {
    Has<MarkerKeyComponent> Key;
    Has<ColourOverrideComponent> Override;
  };
  struct ViewerTeamNode : UserEntity {
    Has<TeamComponent> Team;
  };
  using TeamColourRegistryNode = NodeWith<TeamColourRegistry>;
  using TeamPaletteNode = NodeWith<TeamPaletteComponent>;

  TeamColourSystem() {
    On<&TeamColourSystem::SetColour>();
    On<&TeamColourSystem::Paint>();
    On<&TeamColourSystem::Release>();
  }

  void SetColour(ComponentAddedEvent&, OverrideNode& node, All<TeamColourRegistryNode> registry) {
    registry->Its->Colours[node.Key->Key] = node.Override->Colour;
  }
  void Paint(ComponentAddedEvent&, MarkerNode& marker, All<ViewerTeamNode> viewer, All<TeamColourRegistryNode> registry,
             All<TeamPaletteNode> palette) {
    const auto& colours =
        marker.Team->Team == viewer->Team->Team ? palette->Its->SameTeamColours : palette->Its->OtherTeamColours;
    marker.View->Picture->SetColor(registry->Its->ColourFor(marker.Key->Key, colours));
  }
  void Release(ComponentRemovedEvent&, MarkerNode& marker, Joined<MarkerKeyComponent, NodeList<MarkerNode>> ofKey,
               All<TeamColourRegistryNode> registry) {
    if (marker.View->Picture) marker.View->Picture->SetColor({0, 0, 0, 0});
    if (ofKey.size() <= 1) registry->Its->Colours.Remove(marker.Key->Key);
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TeamColourSystem);

class MarkerGridTestSystem : public EntityLookup {
 public:
  struct MarkerGroupNode : Node {
    Has<MarkerGridTestComponent> IsTest;
    Has<PlayerGroupComponent> Group;
  };

  MarkerGridTestSystem() { On<&MarkerGridTestSystem::Build>(); }

  void Build(ComponentAddedEvent&, MarkerGroupNode& viewer) {
    if (!GameObject::Find(MarkerGridTestComponent::ParentName)) return;
    viewer.Entity->AddComponentOf<TeamComponent>([](auto& side) { side.Team = 2; });
    AddPair(viewer.Group->Key, -6, 2);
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
                        Ui::Place(*picture->GetGameObject(), {0.5f, 0.5f},
                                  Vector2{static_cast<float>(column), static_cast<float>(row)} * 30, {20, 20});
                        Ui::OwnEntity(object);
                      });
    auto binding = marker->GetComponent<EntityBehaviour>();
    binding->StartCoroutine(MarkerSetupRoutine(binding, key, team));
  }
  static Routine MarkerSetupRoutine(Ref<EntityBehaviour> marker, EntityId key, std::uint8_t team) {
    co_await Seconds(1);
    IEntity& entity = *marker->Entity;
    entity.AddOwnGroup<PopupSubjectGroupComponent>();
    entity.JoinGroup<MarkerKeyComponent>(key);
    entity.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = team; });
  }
};
INSTALL("MenuScreensInstaller.Install", 500, MarkerGridTestSystem);

}  // namespace
}  // namespace game
