/*
 * Puts two markers on the HUD canvas of a duel: a label at the opponent's place and an arrow at
 * the opponent's vehicle. Both are built hidden when the battle has the duel marker. Late in each
 * frame, one handler per marker picks the opponent by comparing team group keys with the local
 * player's and moves the marker through the battle camera. The component type given to each marker
 * decides which handler drives it.
 */
#include "extras/battle/hud/markers/duel_markers.h"

#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "framework/system.h"
#include "model/vehicle/model_parts.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/text/caption.h"

namespace game {

REGISTER(DuelBattleMarker);

namespace {

class DuelMarkerSystem : public EntityLookup {
 public:
  struct PointNode : Node {
    Has<MarkerPointComponent> Point;
    Has<TeamGroupComponent> Side;
  };
  // Only vehicles whose parts are shown count as targets, so the arrow has no target before the
  // opponent's model is there.
  struct TargetNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<BodyCollidersComponent> Colliders;
    Has<TeamGroupComponent> Side;
  };
  // `Kind` separates the two markers, which share the same view type.
  template <class Kind>
  struct MarkerNode : Node {
    Has<EdgeMarkerView> View;
    Has<Kind> IsMarker;
  };

  DuelMarkerSystem() {
    OnArrival<&DuelMarkerSystem::AddDuelMarkers>(*this);
    // Late frame events let the markers follow positions that were already updated in this frame.
    OnLate<&DuelMarkerSystem::UpdateOpponentLabel>();
    OnLate<&DuelMarkerSystem::UpdateOpponentArrow>();
  }

  void AddDuelMarkers(EcsEvent&, NodeWith<DuelBattleMarker>&, All<NodeWith<EdgeMarkerCanvas>> canvas) {
    AddDuelMarker<OpponentLabelComponent>(*canvas->Its->GetGameObject(), "Opponent's place", false);
    AddDuelMarker<OpponentArrowComponent>(*canvas->Its->GetGameObject(), "Opponent", true);
  }

  void UpdateOpponentLabel(LateFrameEvent&, MarkerNode<OpponentLabelComponent>& marker,
                           All<HudNodes::LocalPlayer> player, All<NodeList<PointNode>> participants,
                           All<HudNodes::BattleCamera> camera) {
    // With fewer than two points the label stays as it is, which means hidden if it was never
    // shown.
    if (participants.size() < 2) return;
    marker.View->Show();
    const MarkerPointComponent& place = *FindOtherGroupOrFirst(participants, *player).Point;
    marker.View->PositionLabel({place.X, place.Y, place.Z}, *camera->View->Camera);
  }
  void UpdateOpponentArrow(LateFrameEvent&, MarkerNode<OpponentArrowComponent>& marker,
                           All<HudNodes::LocalPlayer> player, All<NodeList<TargetNode>> participants,
                           All<HudNodes::BattleCamera> camera) {
    // A lone participant cannot be an opponent, so the search is skipped and the arrow is hidden
    // below.
    const TargetNode* other = participants.size() < 2 ? nullptr : FindOtherGroup(participants, *player);
    // The null test must come first, because the second test dereferences `other`.
    if (!other || VanishingComponent::HasVanished(*other->Entity)) return marker.View->Hide();
    marker.View->PositionArrowMarker(other->Colliders->BoundsCentre(), *camera->View->Camera);
  }

 private:
  // Returns the first participant of another group, or null if all share the player's group. The
  // pointer refers into `participants` and is valid only as long as that list is.
  template <class N>
  static const N* FindOtherGroup(const NodeList<N>& participants, const HudNodes::LocalPlayer& player) {
    for (const N& participant : participants) {
      if (participant.Side->Key != player.Side->Key) return &participant;
    }
    return nullptr;
  }
  // Needs a list that is not empty, because it falls back to element 0. The caller ensures this by
  // requiring two points.
  static const PointNode& FindOtherGroupOrFirst(const NodeList<PointNode>& participants,
                                                const HudNodes::LocalPlayer& player) {
    const PointNode* other = FindOtherGroup(participants, player);
    return other ? *other : participants[0];
  }

  template <class Kind>
  static void AddDuelMarker(GameObject& canvas, std::string_view name, bool hasArrow) {
    Ui::Child(canvas, name, [&](GameObject& object) {
      EdgeMarkerView::Build(object, "enemy", UiSurface::Foe, hasArrow)->Hide();  // hidden until there is an opponent
      // The search includes inactive objects, since the marker has just been hidden.
      const Ref<Text> words = object.GetComponentInChildren<Text>(true);
      words->SetColor(UiSurface::Text);
      words->GetGameObject()->AddComponent<Caption>()->Key = {"hudMarkerEnemy"};
      // This component makes the object match the MarkerNode of its update handler.
      object.AddComponent<Kind>();
      Ui::OwnEntity(object);
    });
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, DuelMarkerSystem);

}  // namespace
}  // namespace game
