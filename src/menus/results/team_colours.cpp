/*
 * Gives the players of a party a thin marker in a shared colour. Join puts a player into the group
 * of its party, and once an entity has a key, a view and a team, the system asks the registry for
 * the key's colour and sets the picture. The palette depends on whether the marker's team is the
 * viewer's, so painting needs both a marker and a viewer, which can arrive in either order. The
 * registry keeps the colour of a key until the last marker with that key goes.
 */
#include "menus/results/team_colours.h"

#include <algorithm>

#include "framework/nodes/latest_node.h"
#include "framework/system.h"
#include "model/battle/team.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout_element.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/menu_scene.h"

namespace game {

REGISTER(MarkerKeyComponent);
REGISTER(ColourOverrideComponent);

// A stored colour comes before the palette, so a key keeps its colour even when it is asked for
// with the other palette. If a palette's three colours are taken, a further key gets white;
// because white is not stored, a later call tries again and can find a freed colour.
Color TeamColourRegistry::ColourFor(EntityId key, const std::vector<Color>& palette) {
  if (const Color* known = Colours.Find(key)) return *known;
  const auto free = std::ranges::find_if(palette, [&](const Color& colour) { return IsColourFree(colour); });
  return free == palette.end() ? Color::White : Colours.Add(key, *free);
}

// Compares with the colours of all keys, including overrides, so an override that equals a palette
// colour takes that colour out of use.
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
  struct ViewerTeamNode : NodeWith<ViewerMarker> {
    Has<TeamComponent> Team;
  };
  // Several, because the result can appear while the room is still shown.
  using Viewers = All<NodeList<ViewerTeamNode>>;
  using TeamColourRegistryNode = NodeWith<TeamColourRegistry>;
  using TeamPaletteNode = NodeWith<TeamPaletteComponent>;

  TeamColourSystem() {
    On<&TeamColourSystem::SetColour>();
    On<&TeamColourSystem::Paint>();
    On<&TeamColourSystem::PaintForViewer>();
    On<&TeamColourSystem::Release>();
  }

  // Replaces a colour the key may already have. ColourFor then finds this entry before it looks at
  // a palette.
  void SetColour(ComponentAddedEvent&, OverrideNode& node, All<TeamColourRegistryNode> registry) {
    registry->Its->Colours[node.Key->Key] = node.Override->Colour;
  }
  void Paint(ComponentAddedEvent&, MarkerNode& marker, Viewers viewers, All<TeamColourRegistryNode> registry,
             All<TeamPaletteNode> palette) {
    if (const ViewerTeamNode* viewer = LatestOf(viewers)) ShowColour(marker, *viewer, *registry->Its, *palette->Its);
  }
  // Covers markers that were complete before the viewer was known; Paint did nothing for them.
  void PaintForViewer(ComponentAddedEvent&, ViewerTeamNode& viewer, Each<All<MarkerNode>> marker,
                      All<TeamColourRegistryNode> registry, All<TeamPaletteNode> palette) {
    ShowColour(*marker, viewer, *registry->Its, *palette->Its);
  }
  void Release(ComponentRemovedEvent&, MarkerNode& marker, Joined<MarkerKeyComponent, NodeList<MarkerNode>> ofKey,
               All<TeamColourRegistryNode> registry) {
    // The view can outlive its key, for example when Join takes a player out of a party, so the
    // marker has to become transparent again.
    if (marker.View->Picture) marker.View->Picture->SetColor({0, 0, 0, 0});
    if (ofKey.size() <= 1) registry->Its->Colours.Remove(marker.Key->Key);
  }

 private:
  static void ShowColour(const MarkerNode& marker, const ViewerTeamNode& viewer, TeamColourRegistry& registry,
                         const TeamPaletteComponent& palette) {
    const auto& colours = marker.Team->Team == viewer.Team->Team ? palette.SameTeamColours : palette.OtherTeamColours;
    marker.View->Picture->SetColor(registry.ColourFor(marker.Key->Key, colours));
  }
};
INSTALL("MenuScreensInstaller.Install", 500, TeamColourSystem);

void AddPartyColours(MenuScene& scene) {
  Ui::Add<TeamColourRegistry>(*scene.Panels, "PartyColours", [](TeamColourRegistry& registry) {
    GameObject& object = *registry.GetGameObject();
    // None of these colours has another meaning in the menu.
    const auto palette = object.AddComponent<TeamPaletteComponent>();
    palette->SameTeamColours = {Color32(0xB9, 0x8C, 0xFF), Color32(0x8F, 0xF0, 0xD0), Color32(0xF5, 0xF0, 0xA0)};
    palette->OtherTeamColours = {Color32(0xFF, 0x9E, 0xD2), Color32(0xC9, 0xA2, 0x7C), Color32(0xE0, 0x7B, 0xFF)};
    Ui::OwnEntity(object);
  });
}
MENU_PART(500, AddPartyColours);

}  // namespace

Ref<TeamMarkerView> TeamMarkerView::Add(GameObject& row, float inset) {
  constexpr float width = 6;
  return Ui::Add<TeamMarkerView>(row, "Party", [=](TeamMarkerView& marker) {
    GameObject& object = *marker.GetGameObject();
    object.AddComponent<LayoutElement>()->SetIgnoreLayout(true);
    marker.Picture = Ui::Picture(object, "Colour");
    marker.Picture->SetColor(Color::Clear);
    object.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Left, inset, width);
  });
}

// The old key goes first, so that a player who changes party leaves the old group before joining
// the new one. With a `party` of 0 no key is added, and the marker stays invisible.
void TeamMarkerView::Join(IEntity& member, EntityId party, bool isViewer) {
  if (isViewer) member.AddComponentIfAbsent<ViewerMarker>();
  member.RemoveComponentIfPresent<MarkerKeyComponent>();
  if (party != 0) member.JoinGroup<MarkerKeyComponent>(party);
}

}  // namespace game
