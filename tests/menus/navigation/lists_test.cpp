/*
 * Tests lists, tabs, badges and account linking in one shared menu world. Most tests build a small
 * view, change entities or send events, let frames pass where the view works with a delay, and
 * then read the texts on the screen or the events that were sent. The notice filter at the end is
 * plain logic and needs no world.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "menus/account/external_link.h"
#include "menus/competitions/notice_filter.h"
#include "menus/home/attention_badges.h"
#include "menus/navigation/link_kind.h"
#include "menus/navigation/link_navigation.h"
#include "menus/navigation/navigation_world.h"
#include "menus/navigation/tab_bar.h"
#include "menus/players/searchable_entry_list.h"
#include "menus/upgrades/module_components.h"
#include "model/items/item_components.h"
#include "ui/building/ui_tree.h"
#include "ui/input/tab_buttons.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/entity_looks.h"
#include "ui/menu/info_line_view.h"
#include "ui/popups/toast_panel.h"

namespace game {
namespace {

class Lists : public testing::Test, protected NavigationWorld {
 protected:
  Lists() : NavigationWorld({"BadgeQuerySystem", "MenuBadgeFlowSystem", "ExternalLinkSystem"}) {}

  Ref<SearchableEntryList> MakeList() {
    return Make({400, 300}, [](GameObject& parent) { return SearchableEntryList::Build(parent, "List"); });
  }
  // Walks the cells from index 0 until one is missing, so the ids come in display order and a gap
  // would end the list early.
  std::vector<EntityId> ShownIds(SearchableEntryList& list) {
    std::vector<EntityId> ids;
    for (int i = 0; auto cell = list.FindCell(i); ++i) ids.push_back(Cast<SearchableEntryCell>(*cell).Id());
    return ids;
  }
};

TEST_F(Lists, TheFilterFindsNamesInAnyCase) {
  auto list = MakeList();
  // The search has to fold case beyond ASCII and match inside a name: "äNN" finds "Änne" and
  // "Marjänn", while "än" is too short.
  list->Entries = {{1, "Änne"}, {2, "Bob"}, {3, "Marjänn"}, {4, "än"}};
  list->ApplyFilter("äNN");
  Frames(2);
  EXPECT_THAT(ShownIds(*list), ElementsAre(1, 3));
  // Bob is hidden by the filter at this point, yet he must be gone when the filter is cleared.
  list->RemoveEntry(2, false);
  list->RemoveEntry(1, true);
  // An unknown id is ignored.
  list->RemoveEntry(9, true);
  Pass(1);
  EXPECT_THAT(ShownIds(*list), ElementsAre(3));
  list->ApplyFilter("");
  Frames(2);
  EXPECT_THAT(ShownIds(*list), ElementsAre(3, 4));
  list->SetEnabled(false);
  EXPECT_EQ(list->ItemCount(), 0);
}

TEST_F(Lists, CellsOfALongListOpenLater) {
  // The limit lies between 50 and 51 entries. It counts the whole list, not the matches, because
  // "49" leaves a single cell in both cases.
  for (int count : {50, 51}) {
    auto list = MakeList();
    for (int id = 0; id < count; ++id) list->Entries.push_back({id, ToText(id)});
    list->ApplyFilter("49");
    Frames(2);
    const ToastPanel& content = *Cast<SearchableEntryCell>(*list->FindCell(0)).Content;
    EXPECT_EQ(content.IsOpen, count == 50);
    // In the longer list the cell exists after two frames but its content opens only during this
    // wait.
    Pass(0.25f);
    EXPECT_TRUE(content.IsOpen);
  }
}

TEST_F(Lists, OnlyAClickOnATabCallsItsAction) {
  auto bar = Make<TabBar>([](TabBar& made, GameObject& object) {
    object.AddComponent<HorizontalLayoutGroup>();
    for (auto* tab : {&made.FirstTab, &made.SecondTab}) {
      *tab = Ui::AddButton(object, "Tab")->GetGameObject();
      (*tab)->AddComponent<TabButton>()->Indicator = Ui::Hidden(**tab, "Mark");
    }
  });
  std::vector<bool> markedAtCall;
  // Records whether the mark was already visible when the action ran, so the test also fixes the
  // order: mark first, then action.
  bar->SecondAction = [&] { markedAtCall.push_back(IsShown(bar->SecondTab->GetComponent<TabButton>()->Indicator)); };
  // Activating the tab from code must not call the action; only the later push on tab 1 adds an
  // entry.
  bar->ActivateSecond();
  Push("Tab", 0);
  Push("Tab", 1);
  EXPECT_THAT(markedAtCall, ElementsAre(true));
}

// Writes down the badge messages in order, which shows repeated ones that the final state would
// hide.
class BadgeRow : public Behaviour, public Receives<AttentionShown>, public Receives<AttentionHidden> {
 public:
  std::string Heard;
  void On(const AttentionShown&) override { Heard += "+"; }
  void On(const AttentionHidden&) override { Heard += "-"; }
};

TEST_F(Lists, ANumberBadgeAsksTheItemsOfItsOwner) {
  const EntityId owner = Entity("Hull").Id();
  auto row = Make<BadgeRow>([](auto&, GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    object.AddComponent<NumberBadgeView>()->Label = Ui::HiddenLabel(object, "Number");
  });
  IEntity& badge = With(Of<BadgeThresholdComponent>(0, 4), Of<OwnerLinkComponent>(owner));
  row->GetComponent<EntityBehaviour>()->AttachEntity(badge);
  EXPECT_EQ(TextOf("Number"), "4") << "the owner has no item";

  badge.GetComponentOf<BadgeThresholdComponent>().Threshold = 5;
  IEntity& item = With(Of<LevelComponent>(3), Of<OwnerLinkComponent>(owner));
  // This item already exceeds the threshold of 5, so it cannot be what keeps the badge visible;
  // the item at level 3 is.
  With(Of<LevelComponent>(9), Of<OwnerLinkComponent>(owner));
  Send(ItemLevelChangedEvent(), item);
  EXPECT_EQ(TextOf("Number"), "5");
  // Reaching the threshold is enough: 5 is no longer below 5.
  item.GetComponentOf<LevelComponent>().Level = 5;
  for (int i = 0; i < 2; ++i) Send(ItemLevelChangedEvent(), item);
  EXPECT_FALSE(Shown("Number"));
  // The last event was sent twice, but hiding is announced once.
  EXPECT_EQ(row->Heard, "++-");
}

TEST_F(Lists, WhatWasSelectedIsNoLongerUnseen) {
  Send(LobbyReadyEvent(), User);
  IEntity &seen = With(Of<NumberComponent>(1)), &unseen = With(Of<NumberComponent>(2));
  // Each entity carries its own id as the seen id, which is what the query reports below.
  for (IEntity* entity : {&seen, &unseen}) Give(*entity, Of<SeenIdComponent>(entity->Id()));
  Send(RowSelectedEvent(), seen);
  UnseenQuery query;
  // The query is an event that its handler fills in, so the same object holds the answer after
  // sending.
  Send(query, User);
  EXPECT_THAT(query.Unseen.Keys(), ElementsAre(unseen.Id()));
}

TEST_F(Lists, TheMenuCountsWhatWaits) {
  // A count of 3 takes the word from the "many" text and gives "3 notices".
  SetText("count", "{count} {word}");
  SetText("many", "notices");
  Menu->CounterBadge = Make<InfoLineView>([](auto&, GameObject& object) { Ui::Label(object, "Waiting"); });
  Menu->CounterBadgeKey = {"count"};
  Menu->PluralKeyMany = {"many"};
  Give(User, Of<NoticeListComponent>(std::vector<EntityId>{1, 2, 3}));
  EXPECT_EQ(TextOf("Waiting"), "3 notices");
  Send(NoticeListEvent(), User);
  EXPECT_FALSE(Shown("Waiting"));
}

TEST_F(Lists, AnAccountIsLinkedThroughAWebPage) {
  // These texts equal their keys, so the checks below can name the key that was chosen.
  for (const char* key : {"linkNone", "linkWaiting", "linkFailed", "linkUnavailable"}) SetText(key, key);
  SetText("linkDone", "With {name}");
  SetText("linkEndQuestion", "Leave {name}?");
  Make({1920, 1080}, &BuildExternalLink);
  Spawn(ExternalLinkPrefab());
  EXPECT_EQ(TextOf("Account/Name"), "linkNone");
  Push("Account/Link");
  // Asking again before an address has arrived must not send a second request.
  Push("Popup/Again");
  EXPECT_EQ(Count("LinkRequestEvent"), 1);
  Send(Of<LinkArrivedEvent>("file:///bin/sh"), User);
  Send(Of<LinkArrivedEvent>("https://example.com/link"), User);
  Push("Popup/Again");
  // The file address is never opened. The https address is opened once on arrival and once more by
  // the button.
  EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.com/link", "https://example.com/link"));
  for (auto [code, text] : {std::pair{6, "linkUnavailable"}, {4, "linkFailed"}}) {
    Send(Of<LinkStatusEvent>(code), User);
    EXPECT_EQ(TextOf("Status"), text);
  }

  Give(User, LinkedNameComponent());
  EXPECT_EQ(TextOf("Status"), "With <color=#FFFFFF>?</color>");
  Push("Popup/Close");
  // Gives the popup time to close before the button on the account view is pushed.
  Pass(0.5f);
  Push("Account/Unlink");
  EXPECT_EQ(TextOf("Dialog/Message"), "Leave ??");
  Push("Dialog/Confirm");
  EXPECT_EQ(Count("UnlinkRequestEvent"), 1);
}

TEST_F(Lists, ShortcutsLeadToTheirKinds) {
  const auto texts = std::make_shared<HandMadeNode>();
  texts->Nodes.Add("shortcutPanel", std::make_shared<HandMadeNode>());
  Config().Documents.Add("texts/shortcutpanel", texts);
  const auto build = [](ShortcutPanel& panel, GameObject& root) {
    GameObject& row = *Ui::Row(root, "Shortcuts");
    for (Ref<Button>* button : {&panel.FirstButton, &panel.SecondButton, &panel.ThirdButton, &panel.FourthButton})
      *button = Ui::AddButton(row, "Shortcut");
  };
  const Ref<GameObject> panel = Spawn(Ui::Prefab<ShortcutPanel>("Panel", build)->GetGameObject());
  // The target is set after spawning and before the first push.
  panel->GetComponent<ShortcutPanel>()->Target = User.Share();

  std::vector<std::string_view> kinds;
  // The views point into the names of the kinds, so those names must outlive the events.
  Watch<OpenLinkEvent>([&](OpenLinkEvent& event, IEntity&) { kinds.push_back(event.Kind->Name); });
  for (int button : {0, 1, 2}) Push("Shortcut", button);
  EXPECT_THAT(kinds, ElementsAre("hull", "weapon", "module"));
}

TEST(NoticeFilter, ALimitOfNothingAllowsEveryLevel) {
  NoticeFilter notice;
  // Zero and negative limits mean no limit; a positive limit includes its own level, so 10 passes
  // and 11 does not.
  for (auto [limit, level, isAllowed] : {std::tuple{0, 99, true}, {-5, 99, true}, {10, 10, true}, {10, 11, false}}) {
    notice.RankLimit = limit;
    EXPECT_EQ(notice.AllowsLevel(level), isAllowed);
  }
}

}  // namespace
}  // namespace game
