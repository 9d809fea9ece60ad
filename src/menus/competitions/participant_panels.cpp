/*
 * Keeps the competition panel and the owner panels of a menu in step with the user's competitions,
 * prizes and participant. One system rewrites the affected blocks when components come or go; a
 * second one stores the last contribution on the competition's entity and decides whether the
 * score parts are visible. If there are several competitions, the latest one is shown. Choosing a
 * prize takes two steps: the button in a row opens a question window that remembers the prize's
 * id, and the confirmation sends the choice to the prize's entity. The rest builds the row prefab,
 * the window and the panel.
 */
#include "menus/competitions/participant_panels.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/latest_node.h"
#include "framework/system.h"
#include "menus/competitions/score_rows.h"
#include "menus/navigation/menu_nodes.h"
#include "menus/players/entry_list_panel.h"
#include "model/items/entity_looks.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_area.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/lists/growing_scroll.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/number_labels.h"
#include "ui/popups/popup_window.h"
#include "ui/text/localization.h"

namespace game {

REGISTER(MembershipComponent);
REGISTER(CompetitionBarredMarker);
REGISTER(CompetitionPrizeComponent);
REGISTER(ContributionEvent);
REGISTER(ParticipantChoiceRequest);
REGISTER(CompetitionNewsSeenEvent);
REGISTER(PrizeChosenEvent);

namespace {

using PanelNode = NodeWith<MemberPanel>;
using ThePanel = All<PanelNode>;
using CompetitionNode = NodeWith<MembershipComponent>;
using Competitions = All<NodeList<CompetitionNode>>;  // the panel shows the latest competition
using PrizeNode = NodeWith<CompetitionPrizeComponent>;
using Prizes = All<NodeList<PrizeNode>>;

// The link holds just an id, and the info is looked up on the participant's own entity. Callers
// must check for null, which is the result for an entity without a link.
const ParticipantInfoComponent* LinkedInfo(const IEntity& entity) {
  const auto* link = entity.TryGetComponentOf<OwnParticipantLink>();
  return link ? EntityLooks::Find<ParticipantInfoComponent>(link->Participant) : nullptr;
}

/// A competition in which the user has joined a participant, perhaps while the panel is visible.
struct JoinedNode : CompetitionNode {
  Has<OwnParticipantLink> Participant;
};

struct BarredUserNode : UserEntity {
  Has<CompetitionBarredMarker> Barred;
};

// Stays within the game: the question's button sends it, and ChoosePrize answers with the
// PrizeChosenEvent that goes to the prize.
struct PrizeConfirmedEvent : EcsEvent {};

/// Asks the player to confirm the choice of a prize, because the other prizes are lost.
class PrizeQuestion : public EntryListPanel {
 public:
  FIELDS(EntryListPanel)
  EntityId Prize = 0;
};

// The panel and the entities it shows can arrive in either order. The handlers for additions
// therefore accept either one as the trigger and read the whole current state, not just the
// change.
class MemberPanelSystem : public EntityLookup {
 public:
  MemberPanelSystem() {
    On<&MemberPanelSystem::NotifyIfSet>();
    On<&MemberPanelSystem::ShowMember>();
    On<&MemberPanelSystem::RequestChoice>();
    On<&MemberPanelSystem::SwapObjects>();
    On<&MemberPanelSystem::FillEntityRows>();
    On<&MemberPanelSystem::ShowAlternative>();
    On<&MemberPanelSystem::RemovePrize>();
    On<&MemberPanelSystem::ShowRemaining>();
    On<&MemberPanelSystem::HideMembership>();
    On<&MemberPanelSystem::FollowBar>();
    On<&MemberPanelSystem::AskForPrize>();
    On<&MemberPanelSystem::ChoosePrize>();
    // Runs late because PanelStateSystem::CopyValues handles the same event, and must have stored
    // the amount before ShowAmount reads it.
    OnLate<&MemberPanelSystem::ShowAmount>();
    On<&MemberPanelSystem::ShowOwner>();
    On<&MemberPanelSystem::ShowOwnerOfUser>();
    On<&MemberPanelSystem::HideOwnerOfUser>();
  }

  // Reports the news as seen once a panel and a competition with news are both there. Older
  // competitions are ignored, and the flag itself is just read here.
  void NotifyIfSet(ComponentAddedEvent&, AnyOf<PanelNode, CompetitionNode>, ThePanel, Competitions competitions) {
    const CompetitionNode* latest = LatestOf(competitions);
    if (latest && latest->Its->HasNews) ScheduleEventOfTypeOnNode<CompetitionNewsSeenEvent>(*latest);
  }

  // The link to the participant and the participant's info can arrive after the competition. Each
  // arrival redraws the whole membership, so the member block appears as soon as the last missing
  // piece is there.
  void ShowMember(ComponentAddedEvent&,
                  AnyOf<PanelNode, CompetitionNode, JoinedNode, NodeWith<ParticipantInfoComponent>>, ThePanel panel,
                  Competitions competitions) {
    if (const CompetitionNode* latest = LatestOf(competitions)) ShowMembership(*panel->Its, *latest);
  }
  void RequestChoice(ComponentAddedEvent&, AnyOf<PanelNode, CompetitionNode>, ThePanel, Competitions competitions,
                     TheUser user) {
    const CompetitionNode* latest = LatestOf(competitions);
    // Kind starts as Choosing, so a competition that the user has neither joined nor been invited
    // to leads to a request. A barred user sends none.
    if (!latest || latest->Its->Kind != MembershipComponent::Choosing ||
        user->Entity->HasComponentOf<CompetitionBarredMarker>())
      return;
    ParticipantChoiceRequest request;
    NewEvent(request).AttachNode(*latest).AttachNode(*user).Schedule();
  }
  void SwapObjects(ComponentAddedEvent&, AnyOf<PanelNode, CompetitionNode>, ThePanel panel, Competitions competitions) {
    SetRunning(*panel->Its, !competitions.empty());
  }
  // The leaving competition is still in the list while its removal is handled, so LatestOf is told
  // to skip it. If another competition remains, the panel falls back to that one; if not, the
  // result is null, which counts as false and brings back the waiting text.
  void ShowRemaining(ComponentRemovedEvent&, CompetitionNode& leaving, ThePanel panel, Competitions competitions) {
    const CompetitionNode* latest = LatestOf(competitions, &leaving);
    SetRunning(*panel->Its, latest);
    if (latest) ShowMembership(*panel->Its, *latest);
  }

  void FillEntityRows(ComponentAddedEvent&, AnyOf<PanelNode, PrizeNode>, ThePanel panel, Prizes prizes) {
    FillPrizes(*panel->Its, prizes);
  }
  void RemovePrize(ComponentRemovedEvent&, PrizeNode& leaving, ThePanel panel, Prizes prizes, TheUser user) {
    FillPrizes(*panel->Its, prizes, leaving.Entity);
    // The leaving prize still counts in the list: a size of 2 means that one prize remains and the
    // list stays open, a size of 1 means that the last one goes and the list closes.
    SetOpen(*panel->Its, prizes.size() > 1, *user->Entity);
  }
  void HideMembership(ComponentRemovedEvent&, JoinedNode& left, ThePanel panel, Competitions competitions) {
    // A link that an older competition loses does not touch the block, which belongs to the latest
    // one.
    if (LatestOf(competitions)->Entity == left.Entity) panel->Its->MemberBlock->SetActive(false);
  }
  void FollowBar(AnyOf<ComponentAddedEvent, ComponentRemovedEvent> change, BarredUserNode&, ThePanel panel,
                 Prizes prizes) {
    // The kind of change decides here, not the marker: while its removal is handled, the marker is
    // still on the user, so the overload that looks for it would keep the list closed.
    SetOpen(*panel->Its, !prizes.empty() && change.Is<ComponentRemovedEvent>());
  }

  void AskForPrize(PrizeWantedEvent&, PrizeNode& prize, TheMenu menu) {
    const Ref<PrizeQuestion> question = menu->Find<PrizeQuestion>();
    // The window keeps the id instead of the entity, because the prize can disappear while the
    // question is open.
    question->Prize = prize.Entity->Id();
    const bool isOwned = !prize.Its->Price.empty();  // the player owns the prize, and gets coins instead
    question->TitleKey = {isOwned ? "competitionCoinsQuestion" : "competitionChooseQuestion"};
    // The question names what the player will get: the price for a prize that is already owned,
    // the title for a new one.
    question->SetTitleAndShow(isOwned ? prize.Its->Price : prize.Its->Title, menu->Background());
  }
  void ChoosePrize(PrizeConfirmedEvent&, NodeWith<PrizeQuestion>& question) {
    if (!question.Its->IsOpen) return;  // the window is already fading out
    question.Its->Close();
    // If the prize was removed in the meantime, the window just closes and no choice is sent.
    if (HasEntity(question.Its->Prize)) ScheduleEventOfType<PrizeChosenEvent>(GetEntityById(question.Its->Prize));
  }
  // Shows the stored amount of the latest competition, not the amount in the event, so that a
  // contribution to an older competition does not put its number on the panel.
  void ShowAmount(ContributionEvent&, CompetitionNode&, ThePanel panel, Competitions competitions) {
    ShowContribution(*panel->Its, *LatestOf(competitions)->Entity);
  }
  void ShowAlternative(ComponentAddedEvent&, AnyOf<PanelNode, PrizeNode>, ThePanel panel, TheUser user, Prizes prizes) {
    SetOpen(*panel->Its, !prizes.empty(), *user->Entity);
  }

  /// Updates the panels about the user's participant, which can arrive after the panels.
  void ShowOwnerOfUser(ComponentAddedEvent& event,
                       AnyOf<NodeWith<OwnParticipantLink>, NodeWith<ParticipantInfoComponent>>,
                       Each<All<NodeWith<OwnerPanel>>> panel, TheUser user) {
    // The info of any participant triggers this, not just that of the user's own. ShowOwner looks
    // up the user's link itself, so an unrelated participant merely causes the same content to be
    // written again.
    if (panel->Its->Kind == OwnerPanel::OfUser) ShowOwner(event, *panel, user);
  }
  void HideOwnerOfUser(ComponentRemovedEvent&,
                       AnyOf<NodeWith<OwnParticipantLink>, NodeWith<ParticipantInfoComponent>> leaving,
                       Each<All<NodeWith<OwnerPanel>>> panel, TheUser user) {
    const auto* link = user->Entity->TryGetComponentOf<OwnParticipantLink>();
    // Two removals matter: that of the link, which is on the user's entity, and that of the info,
    // which is on the linked participant. With a link to participant 7, the panel fades if entity
    // 7 loses its info, but not if entity 8 does.
    const bool isOfUser = leaving.Entity == user->Entity || (link && link->Participant == leaving.Entity->Id());
    if (isOfUser && panel->Its->Kind == OwnerPanel::OfUser) panel->Its->Group->Alpha = 0;
  }
  void ShowOwner(ComponentAddedEvent&, NodeWith<OwnerPanel>& node, TheUser user) {
    const OwnerPanel& panel = *node.Its;
    // The two known kinds are 0 and 1, so a value from 2 upwards throws before the panel is
    // changed.
    if (panel.Kind > OwnerPanel::OfUser)
      throw ArgumentRangeError(FormatText("unknown kind of owner panel: {0}", int{panel.Kind}));
    const bool isOfUser = panel.Kind == OwnerPanel::OfUser;
    const auto* info =
        isOfUser ? LinkedInfo(*user->Entity) : node.Entity->TryGetComponentOf<ParticipantInfoComponent>();
    // The panel is hidden by its transparency and its object stays active; a later call with an
    // info makes it visible again.
    panel.Group->Alpha = info ? 1 : 0;
    if (!info) return;
    // A panel of kind OfOwnEntity keeps the name text that it has and takes just the colour and
    // the icon from the info.
    if (isOfUser) panel.NameText->SetContent(info->Name);
    panel.Icon->SetKey(info->IconKey);
    panel.NameText->SetColor(info->Colour());
  }

 private:
  // Builds all rows anew, so that they are in the right order whichever prize arrived last.
  // `leaving` is a prize that is being removed but is still in the list; null skips none. The
  // sorted pointers refer to nodes in `prizes` and must not outlive the call.
  static void FillPrizes(const MemberPanel& panel, const Prizes& prizes, const IEntity* leaving = nullptr) {
    std::vector<const PrizeNode*> sorted;
    for (const PrizeNode& prize : prizes) {
      if (prize.Entity != leaving) sorted.push_back(&prize);
    }
    // Ascending, so prizes with the orders 3, 1 and 2 are listed as 1, 2, 3. Prizes with the same
    // order keep their sequence from the list.
    std::ranges::stable_sort(sorted, {}, [](const PrizeNode* prize) { return prize->Its->Order; });
    SceneObjectUtil::DestroyChildren(panel.Prizes);
    for (const PrizeNode* prize : sorted) {
      auto row = Object::Instantiate(panel.PrizePrefab, panel.Prizes);
      row->Title->SetContent(prize->Its->Title);
      row->Description->SetContent(prize->Its->Description);
      row->Price->SetContent(prize->Its->Price);
      row->Coin->SetActive(!prize->Its->Price.empty());
      row->Icon->SetKey(prize->Its->IconKey);
      // Ties the button to this row's prize, so that PrizeWantedEvent reaches the right entity.
      for (const auto& control : row->Controls) control->Entity = prize->Entity->Share();
      // The prefab is inactive, so a copy stays hidden until its texts and its entity are set.
      row->GetGameObject()->SetActive(true);
    }
  }
  // Combines both conditions: the list is open if there is a prize and the user is not barred. The
  // overload below takes the finished result.
  static void SetOpen(const MemberPanel& panel, bool hasPrizes, const IEntity& user) {
    SetOpen(panel, hasPrizes && !user.HasComponentOf<CompetitionBarredMarker>());
  }
  static void SetOpen(const MemberPanel& panel, bool isOpen) {
    panel.Open->SetActive(isOpen);
    panel.Closed->SetActive(!isOpen);
  }
  static void SetRunning(const MemberPanel& panel, bool isRunning) {
    panel.Waiting->SetActive(!isRunning);
    panel.Running->SetActive(isRunning);
  }
  // Choosing shows neither block, Invited shows the invitation, and Member shows the member block,
  // provided that the participant's info has arrived.
  static void ShowMembership(const MemberPanel& panel, const CompetitionNode& competition) {
    const std::uint8_t kind = competition.Its->Kind;
    panel.Invitation->SetActive(kind == MembershipComponent::Invited);
    const auto* info = kind == MembershipComponent::Member ? LinkedInfo(*competition.Entity) : nullptr;
    panel.MemberBlock->SetActive(info != nullptr);
    if (info) ShowTexts(panel, *info);
    // Also runs while the member block, which contains these labels, is hidden. Otherwise the
    // amount of a former competition could reappear with the block.
    ShowContribution(panel, *competition.Entity);
  }
  static void ShowContribution(const MemberPanel& panel, const IEntity& competition) {
    // Null until the competition's first contribution; the panel then shows 0 and no source.
    const auto* last = competition.TryGetComponentOf<LastContributionComponent>();
    panel.Contribution->SetValue(last ? last->Amount : 0);
    panel.SourceText->SetContent(last ? last->Source : "");
  }
  static void ShowTexts(const MemberPanel& panel, const ParticipantInfoComponent& info) {
    panel.NameText->SetContent(info.Name);
    panel.NameText->SetColor(info.Colour());
    panel.CaptionText->SetContent(FormatText(Localization::Get("competitionMemberOf"), info.Name));
    panel.Icon->SetKey(info.IconKey);
  }
};
INSTALL("MenuPanelsInstaller.Install", 27, MemberPanelSystem);

class PanelStateSystem : public EntityLookup {
 public:
  PanelStateSystem() {
    On<&PanelStateSystem::CopyValues>();
    On<&PanelStateSystem::ShowParts>();
  }

  // Needs no panel, so a contribution that arrives before the panel is kept on the competition and
  // shown later by ShowMember. A new event replaces the old values: 50 followed by 20 shows 20,
  // not 70.
  void CopyValues(ContributionEvent& event, CompetitionNode& competition) {
    competition.Entity->AddComponentIfAbsent<LastContributionComponent>();
    auto& last = competition.Entity->GetComponentOf<LastContributionComponent>();
    last.Amount = event.Amount;
    last.Source = event.Source;
  }

  using PartsChange = AnyOf<When<ComponentAddedEvent, PanelNode>, When<ComponentAddedEvent, JoinedNode>,
                            When<ComponentAddedEvent, CompetitionNode>, When<ComponentAddedEvent, PrizeNode>,
                            When<ComponentRemovedEvent, CompetitionNode>, When<ComponentRemovedEvent, PrizeNode>>;
  void ShowParts(PartsChange changed, ThePanel panel, Competitions competitions, Prizes prizes) {
    // On a removal, the changed node is the competition or prize that is leaving. Both lists can
    // still contain it, so both lookups skip it.
    const Node* leaving = changed.Is<ComponentRemovedEvent>() ? &changed : nullptr;
    const CompetitionNode* latest = LatestOf(competitions, leaving);
    // The lookup among the prizes just tests whether one remains. When the last prize goes, the
    // parts stay visible if the user has joined a participant, and disappear if not.
    const bool isShown = latest && (LatestOf(prizes, leaving) || latest->Entity->HasComponentOf<OwnParticipantLink>());
    for (const auto& part : panel->Its->Parts) part->SetActive(isShown);
  }
};
INSTALL("MenuPanelsInstaller.Install", 26, PanelStateSystem);

// Each cut takes a strip from the area and leaves the remainder, so the order of the cuts makes
// the layout: the icon's column first, then 40 at the bottom for price and button, then 24 at the
// top for the title. The description gets what is left of the 112.
Ref<PrizeRow> PrizeRowPrefab() {
  return Ui::Prefab<PrizeRow>("PrizeRow", [](PrizeRow& row, GameObject& line) {
    constexpr float iconSize = 32, beside = 12;
    UiArea rest = UiArea().Inset(beside, Gap::Small);
    const UiArea icon = rest.CutLeft(iconSize, beside);
    UiArea bottom = rest.CutBottom(40, Gap::Small);
    line.SetActive(false);
    UiSurface::Control(line);
    line.AddComponent<LayoutElement>()->SetPreferredHeight(112);
    row.Icon = Ui::Icon(line, "Icon");
    UiArea(icon).CutTop(48).Inset(0, Gap::Small).Place(*row.Icon->GetGameObject());
    row.Title = Ui::Label(line, "Title");
    rest.CutTop(24).Place(*row.Title->GetGameObject());
    row.Description = Ui::Note(line, "Description");
    rest.Place(*row.Description->GetGameObject());
    const Ref<SpriteByKeyImage> coin = WidgetTree::Sign(line, "Coin", "coin", UiSurface::Coins);
    row.Coin = coin->GetGameObject();
    const UiArea choice = bottom.CutRight(128);
    bottom.CutLeft(24, Gap::Small).Inset(0, Gap::Small).Place(*coin->GetGameObject());
    row.Price = Ui::Heading(line, "Price");
    bottom.Place(*row.Price->GetGameObject());
    auto choose = EntityEvents::AddButton<PrizeWantedEvent>(line, "Choose", "competitionChoose");
    choose->GetComponent<Image>()->SetColor(UiSurface::Hovered);  // lighter than the card around the button
    choice.Place(*choose->GetGameObject());
    // FillPrizes sets the prize on the triggers in this list. A further control in the row must be
    // added here to reach its prize.
    row.Controls = {choose->GetComponent<EntityEventTrigger<PrizeWantedEvent>>()};
  });
}

// The title stays open here, because AskForPrize sets it for each question. Cancel closes the
// window directly, while Take sends an event, and ChoosePrize then closes the window.
void BuildPrizeQuestion(MenuScene& scene) {
  AddPopupWindow<PrizeQuestion>(
      *scene.Popups, "PrizeQuestion", {600, 240}, [](PrizeQuestion& question, GameObject& window) {
        question.TitleLabel = Ui::Label(window, "Title");
        EntityEvents::AddButton<PrizeConfirmedEvent>(window, "Take", "competitionChoose");
        Ui::Action(window, "Cancel", "store.cancel", Ref<PopupBase>(&question), &PopupBase::Close);
      });
}
MENU_PART(510, BuildPrizeQuestion);

}  // namespace

// Makes two siblings that take turns, the waiting text and the running column. Everything about a
// competition is inside the column, so SetRunning hides it all at once.
Ref<MemberPanel> MemberPanel::Build(GameObject& object) {
  auto panel = object.AddComponent<MemberPanel>();
  const Ref<Text> waiting = Ui::HiddenLabel(object, "Waiting", "competitionNone");
  waiting->SetColor(UiSurface::QuietText);
  waiting->SetAlignment(TextAnchor::MiddleCenter);
  panel->Waiting = waiting->GetGameObject();
  panel->Running = Ui::Column(object, "Running", [&](GameObject& column) {
    constexpr int inside = static_cast<int>(Gap::Inside);
    const auto layout = column.GetComponent<VerticalLayoutGroup>();
    layout->SetPadding({inside, inside, inside, inside});
    layout->SetSpacing(Gap::Groups);
    layout->SetChildForceExpandHeight(false);
    Ui::Heading(column, "Title", "competitionTitle");
    panel->Invitation = Ui::HiddenLabel(column, "Invitation", "competitionInvited")->GetGameObject();
    panel->MemberBlock = Ui::Child(column, "Member", [&](GameObject& member) {
      // Three lines of 28 make 84, which fits into the preferred height of 88: the name, the
      // caption, and a line that source and amount share. The icon stands beside the first two.
      constexpr float lineHeight = 28;
      UiArea rest;
      const UiArea icon = rest.CutLeft(48, Gap::Inside).CutTop(2 * lineHeight).Inset(0, 4);
      member.AddComponent<LayoutElement>()->SetPreferredHeight(88);
      panel->Icon = Ui::Icon(member, "Icon");
      icon.Place(*panel->Icon->GetGameObject());
      panel->NameText = Ui::Heading(member, "Name");
      panel->CaptionText = Ui::Label(member, "Caption");
      panel->SourceText = Ui::Label(member, "Source");
      for (const auto& text : {panel->NameText, panel->CaptionText})
        rest.CutTop(lineHeight).Place(*text->GetGameObject());
      panel->SourceText->SetColor(UiSurface::QuietText);
      const Ref<Text> amount = Ui::Label(member, "Contribution");
      amount->SetAlignment(TextAnchor::MiddleRight);
      // From here on, `rest` is just the third line. The amount covers all of it, aligned to the
      // right; then 88 are cut off at the right, so that the source ends before the number.
      rest = rest.CutTop(lineHeight);
      rest.Place(*amount->GetGameObject());
      rest.CutRight(88);
      rest.Place(*panel->SourceText->GetGameObject());
      panel->Contribution = amount->GetGameObject()->AddComponent<ValueLabel>();
      panel->Contribution->Text = amount;
    });
    // The score list gets an entity of its own in its Build, and its own system fills it. This
    // panel just shows or hides it.
    panel->Parts = {Ui::Child(column, "Scores", &RankedRowList::Build)};
    panel->Open = Ui::Child(column, "Prizes", [&](GameObject& prizes) {
      panel->Prizes = GrowingScroll::BuildRows(prizes).GetTransform();
      prizes.GetComponent<Image>()->SetColor(Color::Clear);
      prizes.AddComponent<LayoutElement>()->SetFlexibleHeight(1);  // takes the height that the lines above leave free
    });
    panel->Closed = Ui::HiddenLabel(column, "NoPrizes", "competitionNoPrizes")->GetGameObject();
  });
  panel->PrizePrefab = PrizeRowPrefab();
  // Comes last, because the entity lets the systems find the panel, and their handlers use the
  // references set above without a check.
  Ui::OwnEntity(object);
  return panel;
}

}  // namespace game
