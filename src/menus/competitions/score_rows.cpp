/*
 * Fills ranked score lists from the latest competition and tints graphics in the colour of the
 * user's participant. When scores, participants or lists change, a system first drops the rows
 * that no longer apply and then sets the remaining ones one by one. Setting a row sorts the whole
 * list again and scales the bars to the highest value, so rows left from another competition would
 * distort both order and scale. Without a competition, the lists are emptied.
 */
#include "menus/competitions/score_rows.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/entities/entity_checks.h"
#include "framework/nodes/latest_node.h"
#include "framework/nodes/part_of.h"
#include "framework/system.h"
#include "menus/navigation/menu_nodes.h"
#include "model/items/entity_looks.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/number_labels.h"
#include "ui/numbers/number_text.h"

namespace game {

REGISTER(ParticipantInfoComponent);
REGISTER(ScoresComponent);
REGISTER(ScoresChangedEvent);
REGISTER(OwnParticipantLink);

// The fallback applies whenever ColourHtml cannot be read as a colour.
Color ParticipantInfoComponent::Colour(const Color& fallback) const {
  Color parsed;
  return ColorUtility::TryParseHtmlString(ColourHtml, parsed) ? parsed : fallback;
}

// The number is kept beside its text because SetRow sorts and scales by it.
void RankedRow::SetValue(std::int64_t value) {
  ValueLabel->SetContent(DecimalText(value));
  Value = value;
}

void RankedRowList::SetHeadline(std::int64_t total) { Headline->SetContent(NumberText::FormatLong(total)); }

// Creates the row when a key first appears and reuses it afterwards. One changed value can move
// other rows and alter the highest score, so places and bars are updated for all rows.
void RankedRowList::SetRow(EntityId key, const ParticipantInfoComponent& info, std::int64_t value) {
  if (!Rows.Contains(key)) Rows.Add(key, Instantiate(RowPrefab, Container->GetTransform())->GetComponent<RankedRow>());
  const Ref<RankedRow> changed = Rows.At(key);
  changed->NameLabel->SetContent(info.Name);  // the next competition can use the same ids for other participants
  changed->NameLabel->SetColor(info.Colour());
  changed->Bar->SetColor(info.Colour());
  changed->Icon->SetKey(info.IconKey);
  changed->SetValue(value);
  auto rows = Rows.Values();
  std::ranges::stable_sort(rows, std::greater(), [](const Ref<RankedRow>& row) { return row->Value; });
  // The row that was just set guarantees a first element. The lower limit of 1 prevents a division
  // by zero if all scores are 0. Scores of 200, 50 and 0 fill the bars to 1, 0.25 and 0; the clamp
  // turns a negative score into an empty bar.
  const auto highest = static_cast<float>(std::max<std::int64_t>(rows[0]->Value, 1));
  for (int place = 0; const auto& row : rows) {
    row->GetTransform()->SetSiblingIndex(place++);
    row->Bar->SetFillAmount(Mathf::Clamp01(static_cast<float>(row->Value) / highest));
  }
}

void RankedRowList::KeepOnly(const OrderedMap<EntityId, std::int64_t>& scores) {
  for (EntityId key : Rows.Keys()) {
    if (scores.Contains(key)) continue;
    // The object goes first, because it is reached through the entry that the next line removes.
    SceneObjectUtil::Discard(Rows.At(key)->GetGameObject());
    Rows.Remove(key);
  }
}

void RankedRowList::Clear() {
  Headline->SetContent("");
  // No key is in an empty map, so this discards all rows.
  KeepOnly({});
}

// Goes through all rows, so that the row highlighted before is switched off.
void RankedRowList::Highlight(EntityId key) {
  for (const auto& [id, row] : Rows) row->Highlight->SetActive(id == key);
}

Ref<RankedRowList> RankedRowList::Build(GameObject& object) {
  auto list = object.AddComponent<RankedRowList>();
  object.AddComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  Ui::Row(object, "Total", [&](GameObject& total) {
    total.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandHeight(false);
    Ui::Label(total, "Caption", "competitionTotal")->SetColor(UiSurface::QuietText);
    list->Headline = Ui::Label(total, "Points");
    list->Headline->SetAlignment(TextAnchor::MiddleRight);
    Ui::Inset(*list->Headline->GetGameObject(), 0, Gap::Small);
  });
  constexpr float height = 56;
  constexpr float mostHeight = 3.5f * height;  // half of the fourth row shows that the list scrolls
  const Ref<GameObject> scores = Ui::Child(object, "Rows");
  list->Container = Ref(&GrowingScroll::BuildColumn(*scores, mostHeight));
  scores->GetComponent<Image>()->SetColor(Color::Clear);
  list->RowPrefab =
      Ui::Prefab<RankedRow>("RankedRow", [](RankedRow& row, GameObject& line) {
        constexpr float barPlace = 16;
        line.AddComponent<LayoutElement>()->SetPreferredHeight(height);
        // Hidden until Highlight picks this row. It is created before the other children, so that
        // it is drawn behind them.
        row.Highlight = Ui::Hidden(line, "Own", &UiSurface::Control);
        row.Icon = Ui::Icon(line, "Icon");
        Ui::Place(*row.Icon->GetGameObject(), {0, 0.5f}, {20, 0}, {24, 24});
        const Ref<GameObject> bar = Ui::Child(line, "Share");
        row.Bar = FillBar::AddThinBar(*bar, "Bar");
        Ui::Inset(*bar, 40, Gap::Small);
        bar->GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Bottom, 0, barPlace);
        row.NameLabel = Ui::Label(line, "Name");
        Ui::Inset(*row.NameLabel->GetGameObject(), 40, 120);
        row.ValueLabel = Ui::Label(line, "Score");
        row.ValueLabel->SetAlignment(TextAnchor::MiddleRight);
        Ui::Inset(*row.ValueLabel->GetGameObject(), 120, Gap::Small);
      })->GetGameObject();
  // Comes last, because the entity lets the system find the list, and filling it uses the
  // headline, container and prefab without a check.
  Ui::OwnEntity(object);
  return list;
}

namespace {

// Does two separate jobs: FillLists serves the score lists, and the handlers for tints serve the
// ColourTargets.
class ScoreRowsSystem : public EntityLookup {
 public:
  using ListNode = NodeWith<RankedRowList>;
  using ScoresNode = NodeWith<ScoresComponent>;
  struct JoinedNode : ScoresNode {
    Has<OwnParticipantLink> Own;
  };
  using TargetsNode = NodeWith<ColourTargets>;
  struct MemberNode : UserEntity {
    Has<OwnParticipantLink> Link;
  };

  ScoreRowsSystem() {
    On<&ScoreRowsSystem::FillLists>();
    On<&ScoreRowsSystem::TintFromEntity>();
    On<&ScoreRowsSystem::TintFromParticipant>();
    On<&ScoreRowsSystem::TintDefault>();
    On<&ScoreRowsSystem::TintOptional>();
  }

  using ListChange =
      AnyOf<When<ComponentAddedEvent, ListNode>, When<ComponentAddedEvent, NodeWith<ParticipantInfoComponent>>,
            When<ComponentAddedEvent, ScoresNode>, When<ComponentAddedEvent, JoinedNode>,
            When<ScoresChangedEvent, ScoresNode>, When<ComponentRemovedEvent, ScoresNode>>;
  /// Fills the lists with the scores of the latest competition.
  void FillLists(ListChange changed, All<NodeList<ScoresNode>> competitions, Each<All<ListNode>> list) {
    // A competition that is being removed is still in the list and must be skipped. The lists then
    // show the next latest one or are cleared.
    const Node* leaving = changed.Is<ComponentRemovedEvent>() ? &changed : nullptr;
    const ScoresNode* latest = LatestOf(competitions, leaving);
    latest ? Fill(*list->Its, *latest) : list->Its->Clear();
  }

  // The tint needs both the user's link and the participant's info, which can arrive in either
  // order. This handler covers the link, the next one the info.
  void TintFromEntity(ComponentAddedEvent&, MemberNode& user, Each<All<TargetsNode>> targets) {
    ApplyColour(*targets->Its, user);
  }
  void TintFromParticipant(ComponentAddedEvent&, NodeWith<ParticipantInfoComponent>&, All<MemberNode> user,
                           Each<All<TargetsNode>> targets) {
    ApplyColour(*targets->Its, *user);
  }
  // Sets the default directly: the link is still there during its removal, so ApplyColour would
  // find the old participant's colour again.
  void TintDefault(ComponentRemovedEvent&, MemberNode&, Each<All<TargetsNode>> targets) {
    SetColour(*targets->Its, targets->Its->DefaultColour);
  }
  // The user is optional, so that targets created before the user joins a participant still get
  // their default colour.
  void TintOptional(ComponentAddedEvent&, TargetsNode& targets, All<Optional<MemberNode>> user) {
    user ? ApplyColour(*targets.Its, *user) : SetColour(*targets.Its, targets.Its->DefaultColour);
  }

 private:
  // With scores for participants 5 and 9 but an info just for 5, the list gets one row, while the
  // headline still shows the full total. The arrival of the other info triggers FillLists again,
  // which adds the second row.
  static void Fill(RankedRowList& list, const ScoresNode& scores) {
    list.SetHeadline(scores.Its->Total);
    OrderedMap<EntityId, std::int64_t> present;  // other participants get a row when the server shares them
    for (const auto& [id, score] : scores.Its->Scores) {
      if (EntityChecks::HasAll<ParticipantInfoComponent>(id)) present.Add(id, score);
    }
    list.KeepOnly(present);
    for (const auto& [id, score] : present) list.SetRow(id, PartOf<ParticipantInfoComponent>(GetEntityById(id)), score);
    // Follows the loop, because rows that SetRow has just created need their highlight set as
    // well.
    HighlightOwn(*scores.Entity, list);
  }
  static void HighlightOwn(const IEntity& competition, RankedRowList& list) {
    const auto* link = competition.TryGetComponentOf<OwnParticipantLink>();
    list.Highlight(link ? link->Participant : 0);
  }
  // The default colour covers two cases: the participant's info is not found, or its colour text
  // cannot be read.
  static void ApplyColour(const ColourTargets& targets, const MemberNode& user) {
    const auto* participant = EntityLooks::Find<ParticipantInfoComponent>(user.Link->Participant);
    SetColour(targets, participant ? participant->Colour(targets.DefaultColour) : targets.DefaultColour);
  }
  static void SetColour(const ColourTargets& targets, const Color& colour) {
    for (const auto& graphic : targets.Graphics) graphic->SetColor(colour);
  }
};
INSTALL("MenuPanelsInstaller.Install", 22, ScoreRowsSystem);

}  // namespace
}  // namespace game
