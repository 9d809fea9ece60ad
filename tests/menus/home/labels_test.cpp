/*
 * Exercises small text, icon, badge and popup views by changing the data behind them and reading
 * back what the canvas shows. The tests that need a running menu share one fixture, which starts
 * the systems that carry component changes into the views; two others call plain functions without
 * a world. Most tests build one widget, change a component or send an event, and then look texts
 * up by object name.
 */
#include "content/pictures/sprite_by_key_image.h"
#include "menus/home/level_progress_view.h"
#include "menus/home/rotating_tip_label.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/list_entry_state.h"
#include "menus/items/status_badge_view.h"
#include "menus/navigation/menu_widgets.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "model/user/level_progress_request.h"
#include "platform/core/testing.h"
#include "ui/animation/animated_group_view.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/entity_looks.h"
#include "ui/looks/icon_views.h"
#include "ui/numbers/prices.h"
#include "ui/popups/popup_builder.h"
#include "ui/popups/text_popup.h"
#include "ui/popups/value_notices.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

class Labels : public testing::Test, protected NavigationWorld {
 protected:
  Labels()
      : NavigationWorld({"EntityViewStyleSystem", "EntityTextLabelSystem", "LevelProgressViewSystem",
                         "ColouredValueNoticeSystem", "AmountLabelRefreshSystem", "PopupSubjectGroupSystem"}) {}
};

TEST_F(Labels, PricesTakeTheColourOfWhatCanBePaid) {
  Give(User, Of<PrimaryBalanceComponent>(500), Of<SecondaryBalanceComponent>(10));
  auto label = Make<AmountLabel>([](auto&, GameObject& object) { object.AddComponent<Text>(); });
  // The colour depends on the amount and not on the total: 500 of 800 is white with a balance of
  // 500, while 11 is red with a balance of 10. The total is printed where it exceeds the amount,
  // so 500 beside 1,800 is left out.
  const struct {
    AmountLabel::Currencies Currency;
    int Total, Amount;
    const char* Text;
    Color Colour;
  } cases[] = {{AmountLabel::Primary, 800, 500, "500 / 800", Color::White},
               {AmountLabel::Secondary, 0, 11, "11", Color::Red},
               {AmountLabel::NoCurrency, 0, 0, "0", Color::Red},
               {AmountLabel::Primary, 500, 1800, "1,800", Color::Red}};
  for (auto [currency, total, amount, text, colour] : cases) {
    label->CompareWith(currency);
    label->Set(total, amount);
    EXPECT_EQ(label->Text->Content(), text);
    EXPECT_EQ(label->Text->Color(), colour) << text;
  }
  // The label still holds the 1,800 of the last case. A balance of exactly that much is enough,
  // and the event recolours the label without another Set.
  User.GetComponentOf<PrimaryBalanceComponent>().Amount = 1800;
  Send(BalanceChangedEvent(), User);
  EXPECT_EQ(label->Text->Color(), Color::White);
}

TEST_F(Labels, LevelProgressFollowsTheUser) {
  auto fill = Make<ProgressFillView>([](auto& view, GameObject& object) {
    Ui::OwnEntity(object);
    object.AddComponent<Image>();
    view.Bar = object.AddComponent<FillBar>();
    object.AddComponent<ProgressTextView>()->Label = Ui::Label(object, "Points");
  });
  Give(User, PointsComponent(), Of<LevelComponent>(1), Of<LevelTableComponent>(std::vector<int>{50, 200, 600}));
  // Level 1 is measured from zero, so 50 points of 200 fill 0.25. Level 2 is measured from its own
  // threshold: (300 - 200) / (600 - 200) is 0.25 again. Points outside that range clamp the bar to
  // 0 or 1 but stay unclamped in the text, and level 4, beyond the table, shows the bare points
  // with a full bar.
  const struct {
    int Level, Points;
    const char* Text;
    float Fill;
  } cases[] = {{1, 50, "50 / 200", 0.25f},
               {2, 300, "300 / 600", 0.25f},
               {2, 100, "100 / 600", 0},
               {2, 700, "700 / 600", 1},
               {4, 9000, "9,000", 1}};
  for (auto [level, points, text, share] : cases) {
    User.GetComponentOf<LevelComponent>().Level = level;
    User.GetComponentOf<PointsComponent>().Points = points;
    Send(LevelChangedEvent(), User);
    EXPECT_EQ(TextOf("Points"), text);
    EXPECT_FLOAT_EQ(fill->Bar->Fill(), share) << text;
  }
  EXPECT_EQ(CurrentUser::Progress().Total, 9000);
  User.GetComponentOf<LevelComponent>().Level = 3;
  EXPECT_THROW(Send(LevelChangedEvent(), User), IndexError);
}

TEST(EntryListStats, TheLastOfTheHighestWins) {
  using Pairs = std::vector<std::pair<EntityId, int>>;
  // 9 and 4 share the highest value, 8, and the later pair decides. An empty list has no highest
  // and throws.
  EXPECT_EQ(EntryListStats::Aggregate(Pairs{{7, 5}, {9, 8}, {4, 8}, {1, 2}}), 4);
  EXPECT_THROW(EntryListStats::Aggregate(Pairs()), InvalidOperationError);
}

TEST_F(Labels, APopupShowsWhatItsEntitySays) {
  auto popup = Object::Instantiate(SubjectPopupPrefab(), Canvas->GetTransform());
  PopupBuilder::Init(5, popup, "", false).EnsureComponentsB().Show();
  IEntity& entity = EntityOf(popup);
  EXPECT_EQ(entity.GetComponentOf<PopupSubjectGroupComponent>().Key, 5);
  auto icon = popup->GetComponentInChildren<StateIconView>();
  icon->ColourMarked = Color::Green;
  // The marker picks the second of the two colours, so the name turns blue and not red.
  Give(entity, Of<TextComponent>("Bob"), SecondLookMarker(), Of<TextColoursComponent>(Color::Red, Color::Blue),
       Of<IconKeyComponent>("face"));
  EXPECT_EQ(TextOf("Name"), "Bob");
  EXPECT_EQ(Shown("Name/Label")->GetComponent<Text>()->Color(), Color::Blue);
  EXPECT_EQ(icon->Icon->Key, "face");
  Give(entity, MarkedIconMarker());
  EXPECT_EQ(icon->GetComponent<Image>()->Color(), Color::Green);
  entity.RemoveComponentOf<IconKeyComponent>();
  entity.RemoveComponentOf<MarkedIconMarker>();
  EXPECT_EQ(icon->GetComponent<Image>()->Color(), Color::White);
  // The icon still has the key "face", although its component was removed. With ShowIcon set, a
  // new key component no longer replaces it.
  icon->ShowIcon = true;
  Give(entity, Of<IconKeyComponent>("other"));
  EXPECT_EQ(icon->Icon->Key, "face") << "whoever opened the popup has chosen it";
}

TEST_F(Labels, NoticesShowTheirValueInGreen) {
  Make<ColouredValueNotice>([](auto& notice, GameObject& object) {
    Ui::OwnEntity(object);
    notice.Label = Ui::Label(object, "Notice");
    // The placeholder stands here twice because each occurrence has to be replaced and coloured,
    // not just the first.
    notice.Template = "{value}, {value}";
  });
  With(Of<NoticeValueComponent>("a@b"));
  EXPECT_EQ(TextOf("Notice"), "<color=#00FF00>a@b</color>, <color=#00FF00>a@b</color>");
}

TEST_F(Labels, ATextPopupClosesByButtonAndKey) {
  auto popup = Spawn(TextPopupPrefab())->GetComponent<TextPopupView>();
  Ui::OwnEntity(*popup->GetGameObject());
  // The same popup is used for both rounds, so closing it must leave it ready to be shown again,
  // and each way of closing must send one event.
  for (bool byKey : {false, true}) {
    popup->ShowText("Sold out");
    Pass(0.5f);
    EXPECT_EQ(TextOf("TextPopup/Text"), "Sold out");
    byKey ? TapKey(KeyCode::Escape) : Push("Close");
    Pass(0.5f);
    EXPECT_FALSE(IsShown(popup));
  }
  EXPECT_EQ(Count("TextPopupClosedEvent"), 2);
}

TEST_F(Labels, OnlyTheNamedGroupsAreShown) {
  auto view = Make<AnimatedGroupView>();
  auto first = Make<Animator>(), second = Make<Animator>();
  second->GetGameObject()->SetActive(false);
  view->Groups = {{"first", first}, {"none", nullptr}, {"second", second}};
  view->SaveEntries();
  view->RestoreEntries();
  view->ShowGroup("first");
  // The unknown name "third" throws only after the earlier names were handled: "none" is passed
  // over for want of an animator, and "second" is switched on although its object began inactive.
  // "first" is switched off, as it is not in the list.
  EXPECT_THROW(view->ResetAll({"none", "second", "third"}), ArgumentError);
  EXPECT_TRUE(!first->GetBool("Shown") && second->GetBool("Shown") && IsShown(second));
}

TEST_F(Labels, AMarkerPanelMarksTheEntityThatItShows) {
  auto panel = Make<EntityMarkerView>([](auto& view, GameObject& object) {
    Ui::OwnEntity(object);
    object.AddComponent<Animator>();
    view.SecondaryButton = Ui::AddButton(object, "Second");
    view.PrimaryButton = Ui::AddButton(object, "First");
    view.LabelB = Ui::Label(object, "Text");
  });
  IEntity &first = Entity("First"), &second = Entity("Second");
  for (IEntity* shown : {&first, &second, &second}) panel->Show(shown->Share());
  // Starts as true so that the test fails if the event does not arrive. The watcher reads the mark
  // at the moment of the event, not after the push has finished.
  bool wasMarked = true;
  Watch<MarkerPrimaryActionEvent>([&](auto&, IEntity&) { wasMarked = second.HasComponentOf<MarkedComponent>(); });
  Push("First");
  EXPECT_FALSE(wasMarked);
  EXPECT_TRUE(first.HasComponentOf<MarkedComponent>());
  panel->SetTextOrHide("");
  EXPECT_FALSE(Shown("Text"));
}

TEST(ListEntryState, TheFirstThingThatItHasIsItsStatus) {
  // The order is Code, RefA (8), RefB (16), CountA (1), CountB (2), CountC (4). So Code 1 beats a
  // RefA, and a RefB beats CountA and gives 16. A reference counts by being present, even with a
  // default value, while a count must be above zero.
  const struct {
    ListEntryState State;
    int Status;
    bool IsNotable;
  } cases[] = {{{.Code = 1, .RefA = IdAmount()}, 1, false},
               {{.Code = 4}, 4, true},
               {{.Code = 3}, 3, false},
               {{.CountA = 1, .RefA = IdAmount(), .RefB = IdAmount()}, 8, true},
               {{.CountA = 1, .RefB = IdAmount()}, 16, true},
               {{.CountA = 1, .CountB = 3}, 1, false},
               {{.CountB = 3, .CountC = 1}, 2, true},
               {{.CountC = 1}, 4, true},
               {{.CountA = -1, .CountB = -1, .CountC = -1}, 0, false}};
  for (auto& [state, status, isNotable] : cases) {
    EXPECT_EQ(state.StatusCode(), status);
    EXPECT_EQ(state.IsNotable(), isNotable) << status;
  }
}

TEST_F(Labels, AStatusBadgeShowsOnePartAndExplainsIt) {
  ServiceRegistry::Instance().Register(std::make_shared<ItemModelProvider>());
  // The odd capitals show that the badge makes its own sentence case, which must also work for a
  // first letter outside ASCII.
  SetText("statusGems", "édelSTEINE");
  SetText("statusCredits", "credits");
  SetText("statusEmpty", "Empty");
  const IdAmount item{With(Of<ItemTextComponent>("big CRATE")).Id(), 1};
  auto view = Spawn(StatusBadgePrefab())->GetComponent<StatusBadgeView>();
  const struct {
    std::optional<ListEntryState> State;
    int Mode;
    const char *Part, *Text;
  } cases[] = {{{}, 0, "Plain", "Empty"},
               {ListEntryState{.CountB = 1200}, 1, "NotableChoice", "Édelsteine: 1200"},
               {ListEntryState{.CountA = 2}, 2, "Quiet", "Credits: 2"},
               {ListEntryState{.RefA = item}, 2, "Notable", "Big crate"},
               {ListEntryState{.RefB = item}, 5, "", "big CRATE"}};
  for (auto& [state, mode, part, text] : cases) {
    view->Show(state, mode);
    for (auto& child : view->GetTransform()->Children()) EXPECT_EQ(IsShown(child), child->Name() == part) << text;
    EXPECT_EQ(view->GetComponent<TooltipSource>()->Text, text);
  }
  // A missing state is accepted in mode 0, as the first case shows, but not in mode 1.
  EXPECT_THROW(view->Show({}, 1), NullReferenceError);

  std::vector<bool> told;
  view->Mode = StatusBadgeView::Plain;
  view->BindToggles([&](auto&, bool isOn) { told.push_back(isOn); });
  view->ToggleB->SetIsOn(true);
  // Showing the same state twice may report the toggle going off only once.
  for (int i = 0; i < 2; ++i) view->Show(cases[1].State, 1);
  EXPECT_THAT(told, ElementsAre(true, false));
}

struct TipsNode : HandMadeNode {
  // The cast ignores the name and kind of the field, so this node may only be read into a type
  // whose fields are all string vectors.
  void ReadField(std::string_view, const FieldKind&, void* field) override {
    *static_cast<std::vector<std::string>*>(field) = {"\nA\n\n", "B"};
  }
};

TEST_F(Labels, TipsChangeByTheirIntervalAndAfterALongLook) {
  auto tips = std::make_shared<TipsNode>();
  tips->Texts.Add("seconds", "5");
  Config().Documents.Add("tips", std::make_shared<HandMadeNode>());
  Config().Documents.At("tips")->Nodes.Add("tips", tips);
  // With two tips, 0.1 picks the first and 0.9 the second. A look of 1.5 seconds is too short to
  // change the tip on hiding, and 2.5 is long enough. During the last 5.5 seconds the interval of
  // 5 draws the third number, and the half second left over is too short for another change.
  Random::Script({0.1f, 0.9f, 0.1f});
  auto label = Make<RotatingTipLabel>([](auto&, GameObject& object) { object.AddComponent<Text>(); });
  auto afterShowing = [&](float seconds) {
    Pass(seconds);
    label->GetGameObject()->SetActive(false);
    label->GetGameObject()->SetActive(true);
    return TextOf("Widget");
  };
  EXPECT_EQ(afterShowing(1.5f), "\nA");
  EXPECT_EQ(afterShowing(2.5f), "B");
  EXPECT_EQ(afterShowing(5.5f), "\nA");
}

}  // namespace
}  // namespace game
