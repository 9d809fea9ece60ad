/*
 * Builds one list of players for each of two sides and connects them to the battle. The lists
 * start without width and invisible; Connect opens the ones that the battle needs and gives them a
 * group, a team and a capacity, from which the pooled list systems create the rows. When a row is
 * bound to a member, handlers here write the name and the points into its labels. The panel around
 * the lists is shown only while the player holds the key, but its rows are kept up to date all the
 * time.
 */
#include "battle/hud/score/player_list.h"

#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/messages/name_format.h"
#include "battle/hud/score/list_members.h"
#include "battle/hud/score/side_colours.h"
#include "battle/input/action_names.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/battle/battle_presence.h"
#include "model/battle/mode_rules.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/user/user_components.h"
#include "platform/ui/canvas_group.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/entities/popup_builder.h"
#include "ui/lists/pooled_list.h"
#include "ui/lists/prefab_strip.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

// The points take 80 of the 344, which leaves 264 for the name before the insets are taken off.
constexpr float ListWidth = 344, RowHeight = 28, PointsWidth = 80;

/// Shows who is in the battle, ordered by points, while the player holds a key.
class PlayerListSystem : public EntityLookup {
 public:
  struct BattleNode : Node {
    Has<BattleComponent> IsBattle;
    Has<BattleInfoComponent> Info;
  };
  using ListNode = NodeWith<PlayerListSide>;
  // Complete only while the marker is present, so its arrival and removal are the moments when the
  // key goes down and up.
  struct OpenNode : NodeWith<PlayerListPanel> {
    Has<HeldOpenMarker> IsHeld;
  };
  template <class Label>
  struct RowNode : NodeWith<Label> {
    Has<PopupSubjectComponent> Member;
  };

  PlayerListSystem() {
    OnArrival<&PlayerListSystem::Connect>(*this);
    On<&PlayerListSystem::Show>();
    On<&PlayerListSystem::Hide>();
    On<&PlayerListSystem::ShowName>();
    On<&PlayerListSystem::ShowPoints>();
    On<&PlayerListSystem::ShowNewPoints>();
  }

  /// Lets the lists show the members of the battle's group.
  void Connect(EcsEvent&, BattleNode& battle, All<NodeList<ListNode>> lists) {
    const bool hasSides = ModeRules::HasSides(battle.Info->Mode);
    for (ListNode& list : lists) {
      const std::uint8_t side = list.Its->Side;
      // A list that is already in a group is skipped, so a repeated arrival does not add its
      // components twice. Without sides, list 2 is skipped too and keeps its width of 0.
      if (list.Entity->HasComponentOf<PooledListGroupComponent>() || (side != 1 && !hasSides)) continue;
      // Must come before the list can get members, since the team is read as each row is acquired.
      // Without sides no team is set, and list 1 takes the players of all teams.
      if (hasSides) list.Entity->AddComponentOf<TeamComponent>([=](auto& team) { team.Team = side; });
      list.Its->GetComponent<CanvasGroup>()->Alpha = 1;
      BoxLayout::KeepWidth(*list.Its->GetGameObject(), ListWidth);
      list.Entity->JoinGroup<PooledListGroupComponent>(*battle.Entity);
      // The capacity comes last because it starts the prewarming, after which rows are acquired.
      // By then the list needs its team and its group.
      list.Entity->AddComponentOf<ListCapacityComponent>([&](auto& rows) { rows.Count = battle.Info->Size; });
    }
  }

  // Only the transparency changes. The objects stay active, so the lists need no rebuilding when
  // the key is pressed.
  void Show(ComponentAddedEvent&, OpenNode& panel) { panel.Its->GetComponent<CanvasGroup>()->Alpha = 1; }
  void Hide(ComponentRemovedEvent&, OpenNode& panel) { panel.Its->GetComponent<CanvasGroup>()->Alpha = 0; }

  void ShowName(ComponentAddedEvent&, RowNode<PlayerNameLabel>& row) {
    const auto* name = GetEntityById(row.Member->SubjectId).TryGetComponentOf<NameComponent>();
    // An empty name is written as well, because a pooled row can still hold the text of an earlier
    // member.
    row.Its->Text->SetContent(name ? HudNameFormat::PlainName(name->Name) : "");
  }
  void ShowPoints(ComponentAddedEvent&, RowNode<PlayerPointsLabel>& row) { WritePoints(row); }
  // Follows the change of index and not a change of the points themselves. The rows come from the
  // whole group, so they are filtered by the id of the member.
  void ShowNewPoints(ListIndexChangedEvent&, OfList<PointsComponent>& member,
                     InList<NodeList<RowNode<PlayerPointsLabel>>> rows) {
    for (auto& row : rows) {
      if (row.Member->SubjectId == member.Entity->Id()) WritePoints(row);
    }
  }

 private:
  static void WritePoints(const RowNode<PlayerPointsLabel>& row) {
    const auto* points = GetEntityById(row.Member->SubjectId).TryGetComponentOf<PointsComponent>();
    // A member without points is shown with 0.
    row.Its->Text->SetContent(FormatText("{0:N0}", points ? points->Points : 0));
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, PlayerListSystem);

/// Builds a part of each row. `place` is the part's place in the row, from left to right.
template <class Label>
Ref<GameObject> RowPart(std::string_view name, int place) {
  return Ui::Prefab(name, [&](GameObject& part) {
    Ui::Fill(part);
    part.AddComponent<PooledSubView>()->Place = place;
    const auto label = part.AddComponent<Label>();
    label->Text = Ui::Label(part, "Text");
    // AcquireEntityView attaches the row's entity through this behaviour. Without it, the label
    // would never meet its member, and its text would stay unset.
    part.AddComponent<EntityBehaviour>();
    // The first part takes the width that the others leave. Each other part has a fixed width and
    // is aligned to the right, so that the digits line up.
    if (place == 0) return BoxLayout::TakeRest(part);
    BoxLayout::KeepWidth(part, PointsWidth);
    label->Text->SetAlignment(TextAnchor::MiddleRight);
  });
}

Ref<GameObject> Heading(std::string_view name, std::string_view key, bool isFirst) {
  return Ui::Prefab(name, [&](GameObject& heading) {
    Ui::Fill(heading);
    const Ref<Text> text = Ui::Note(heading, "Text", key);
    // Follows the same width rule as RowPart, which keeps the headings above their columns. A
    // change of widths must be made in both.
    if (isFirst) return BoxLayout::TakeRest(heading);
    BoxLayout::KeepWidth(heading, PointsWidth);
    text->SetAlignment(TextAnchor::MiddleRight);
  });
}

Ref<PooledItemView> RowPrefab() {
  return Ui::Prefab<PooledItemView>("PlayerRow", [](PooledItemView& view, GameObject& row) {
    Ui::Fill(row);
    UiArea().CutTop(RowHeight).Place(row);
    // The pivot at the top centre makes the position of a row refer to its upper edge.
    row.GetComponent<RectTransform>()->SetPivot({0.5f, 1});
    view.TintGraphic = row.AddComponent<Image>();
    view.TintGraphic->RaycastTarget = false;
    const auto colours = row.AddComponent<RowColours>();
    colours->Other = UiSurface::Surface;
    colours->Own = UiSurface::Hovered;
    view.IndexText = Ui::Label(row, "Index");
    view.Container = Ui::Child(row, "Parts", [](GameObject& parts) {
                       Ui::Inset(parts, Gap::Small, Gap::Small);
                       BoxLayout::Line(parts);
                     })->GetTransform();
    // Each row needs an entity for its subject; AcquireEntityView throws if there is none.
    Ui::OwnEntity(row);
  });
}

void BuildList(GameObject& lists, std::uint8_t side) {
  Ui::Child(lists, "Side" + std::to_string(side), [&](GameObject& object) {
    Ui::Fill(object)->SetPivot({0.5f, 1});
    // Takes no space until the battle has players for this list.
    BoxLayout::KeepWidth(object, 0);
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    object.AddComponent<PlayerListSide>()->Side = side;
    auto list = object.AddComponent<PooledChildList>();
    list->RowHeight = RowHeight;
    list->Spacing = 2;
    list->ItemPrefab = RowPrefab();
    // The order of the parts must match the order of the headings below.
    object.AddComponent<PrefabList>()->Prefabs = {RowPart<PlayerNameLabel>("PlayerRowName", 0),
                                                  RowPart<PlayerPointsLabel>("PlayerRowPoints", 1)};
    auto headings = object.AddComponent<PrefabStrip>();
    headings->Prefabs = {Heading("PlayerListNames", "hudPlayers", true),
                         Heading("PlayerListPoints", "hudPoints", false)};
    Ui::Child(object, "Headings", [&](GameObject& row) {
      UiArea().CutTop(RowHeight).Place(row);
      // The headings share their parent with the rows, so the list is told which child is not a
      // row.
      list->KeepChild = row.GetTransform();
      HudPrefabs::MakeBox(row);
      Ui::Child(row, "Side", [&](GameObject& line) {
        UiArea().CutBottom(2).Place(line);
        line.AddComponent<Image>()->SetColor(side == 1 ? UiSurface::Friend : UiSurface::Foe);
        line.AddComponent<SideColour>()->Side = side;
      });
      headings->Container = Ui::Child(row, "Texts", [](GameObject& texts) {
                              Ui::Inset(texts, Gap::Small, Gap::Small);
                              BoxLayout::Line(texts);
                            })->GetComponent<RectTransform>();
    });
    // Each list has its own entity, because Connect gives each a different team. On a shared
    // entity the two sides could not be told apart.
    Ui::OwnEntity(object);
  });
}

void BuildPlayerLists(GameObject& screen) {
  Ui::Child(screen, "Players", [](GameObject& panel) {
    HudAreas().Players.Place(panel);
    const auto group = panel.AddComponent<CanvasGroup>();
    group->Alpha = 0;
    // The panel lies over the screen even while invisible, so it must not catch the pointer.
    group->BlocksRaycasts = false;
    panel.AddComponent<PlayerListPanel>();
    // Sits on the same object as `PlayerListPanel`, so that the marker it causes lands on the
    // entity that `OpenNode` watches.
    panel.AddComponent<HeldActionListener>()->Action = InputActionNames::Players;
    Ui::OwnEntity(panel);
    const Ref<HorizontalLayoutGroup> lists = BoxLayout::Line(panel);
    lists->SetChildAlignment(TextAnchor::UpperCenter);
    // Both lists are built before the mode is known; Connect decides later which of them are used.
    for (const std::uint8_t side : {1, 2}) BuildList(panel, side);
  });
}
const bool isPart = HudCanvases::OnScreen(&BuildPlayerLists, 95);

}  // namespace
}  // namespace game
