/*
 * Builds the message objects of the battle display: the news feed, the score feed, the key hints
 * and the popups, along with the animations that run them. The animations do more than fade.
 * FeedLineClips reports a line's height and end to its feed, and PopupClips creates and destroys
 * the popup's flash, so their callbacks must stay in step with HudMessageFeedLine and
 * HudMessagePopup. Both feeds come from BuildFeed, where `edge` decides about the side, the boxes
 * and the kind of line. AddPopups builds the popups first and then the components that refer to
 * them.
 */
#include "battle/hud/gauges/weapon_gauges.h"
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/markers/edge_marker.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/hud/messages/own_keys_text.h"
#include "battle/hud/messages/player_news.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/hud/mode_toggle.h"
#include "battle/hud/score/score_feed.h"
#include "content/pictures/sprite_set.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"
#include "platform/ui/mesh_text.h"
#include "ui/animation/clips.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/popups/popup_window.h"

namespace game {
namespace {

// Follows a flag instead of triggers: Open has no successor and lasts as long as the flag is set.
// Closing may start only from Open, because it begins at alpha 1 and would flash a message that
// was never shown.
Controller MessageClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

/// Shows the popup for some seconds, unless it is closed earlier.
Controller PopupClips() {
  Controller clips;
  clips.State("Hidden");
  // An undisturbed popup takes 0.2 + 3 + 0.5 = 3.7 seconds. The extra object appears when the
  // popup is fully visible.
  clips.State("Open", 0.2f)
      .On(ShowTrigger)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&HudMessagePopup::SpawnExtra)
      .Then("Rest");
  // Has no From, so it can cut in at any stage. Alpha is 0 at once, and the extra object goes 0.1
  // seconds later.
  clips.State("Closed", 0.1f).On(HideTrigger).Write(&CanvasGroup::Alpha, 0, 0).AtEnd(&HudMessagePopup::DestroyExtra);
  clips.State("Rest", 3).Then("Fading");
  clips.State("Fading", 0.5f).Write(&CanvasGroup::Alpha, 1, 0).AtEnd(&HudMessagePopup::DestroyExtra);
  return clips;
}

// A line passes through Open, which reports the height at its start, before Closing can report the
// end. The feed relies on this order: on removal it takes off the height that it added on showing.
Controller FeedLineClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f)
      .On(ShowTrigger)
      .At(0, &HudMessageFeedLine::ReportHeight)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .Then("Rest");
  clips.State("Closing", 0.3f)
      .On(HideTrigger)
      .From("Rest")
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&HudMessageFeedLine::NotifyHidden);
  clips.State("Rest");
  return clips;
}

/// Shows the score for some seconds after each award.
Controller ScoreClips() {
  // The animator sits on the object above the CanvasGroup, so the group is found through the
  // child's name, which must stay "Content" as in BuildScoreFeed.
  const auto show = [](float from, float to) {
    return [=](GameObject& score, float t) {
      score.GetTransform()->Find("Content")->GetComponent<CanvasGroup>()->Alpha = Mathf::Lerp(from, to, t);
    };
  };
  Controller clips;
  clips.State(HudScoreFeed::HiddenState).Write(show(0, 0));
  // Needs the trigger and the flag together, and can also interrupt Fading because it names no
  // earlier state.
  clips.State("Shown", 5).On(ShowTrigger).When(ShownFlag).Write(show(1, 1)).Then("Fading");
  clips.State("Fading", 0.5f).Write(show(1, 0)).Then(HudScoreFeed::HiddenState);
  return clips;
}

/// Shows a line only while all of it is inside the feed.
class WholeLine : public Behaviour {
 public:
  using Requires = Needs<CanvasGroup>;
  FIELDS(Behaviour)

  void Start() override {
    // The nearest Mask above the line is the one that BuildFeed adds, and its rectangle is the
    // visible area.
    feed = GetComponentInParent<Mask>()->GetComponent<RectTransform>();
    GetComponent<CanvasGroup>()->Alpha = 0;
  }
  // Runs after Update, in which the feed moves the column, so the corners are those of the current
  // frame.
  void LateUpdate() override {
    constexpr float perSecond = 8, roundedOff = 1;
    const auto line = GetComponent<RectTransform>()->GetWorldCorners(), area = feed->GetWorldCorners();
    // Corner 0 is the bottom left and corner 2 the top right. If the area spans 100 to 196, a line
    // from 99.5 to 123.5 still counts as whole, but one from 98 to 122 does not.
    const bool isWhole = line[0].Y + roundedOff >= area[0].Y && line[2].Y - roundedOff <= area[2].Y;
    float& alpha = GetComponent<CanvasGroup>()->Alpha;
    // At 8 per second, a full change takes 0.125 seconds.
    alpha = Mathf::Clamp01(alpha + (isWhole ? perSecond : -perSecond) * Time::DeltaTime());
  }

 private:
  Ref<RectTransform> feed;
};

/// Builds the parts of a feed's lines. `edge` is the side of the screen where the lines start: 0 is left, 1 is right.
/// On the right, each line has a box that is as long as its text.
class FeedParts {
 public:
  explicit FeedParts(float edge) : edge(edge) {}

  Ref<GameObject> Line() const {
    return Part("FeedLine", [this](GameObject& object) {
      Ref<HudMessageFeedLine> line;
      // A chain hangs to the left of its newest segment. On the right edge that already fits; on
      // the left the newest segment has to move over by the width of the others, which
      // ShiftingFeedLine does.
      if (edge == 0) {
        line = object.AddComponent<ShiftingFeedLine>();
      } else {
        line = object.AddComponent<HudMessageFeedLine>();
      }
      line->Root = Ui::Place(object, {0, 1}, {0, 0}, {400, Height});
      line->HeightSource = object.AddComponent<LayoutElement>();
      line->HeightSource->SetPreferredHeight(Height);
      object.AddComponent<CanvasGroup>()->Alpha = 0;
      line->Animator = object.AddComponent<Animator>();
      line->Animator->Controller = FeedLineClips();
      // The segments go into a child with a CanvasGroup of its own, because FeedLineClips and
      // WholeLine each write an alpha. The words are visible only as far as both allow.
      line->SegmentParent = Ui::Add<WholeLine>(object, "Words")->GetTransform();
      if (edge == 1) line->SegmentParent->GetGameObject()->AddComponent<MarkerBarrier>();
    });
  }
  Ref<GameObject> TextSegment() const {
    return Part("FeedText", [this](GameObject& object) {
      auto segment = object.AddComponent<FeedTextSegment>();
      segment->Root = MakeSegment(object);
      segment->Label = PlainText(object);
    });
  }
  Ref<GameObject> NameSegment() const {
    return Part("FeedName", [this](GameObject& object) {
      auto segment = object.AddComponent<FeedIconSegment>();
      segment->Root = MakeSegment(object);
      segment->Icon = Ui::Icon(object, "Icon");
      segment->Icon->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(16);
      // Names and keys are filled in step: index 3 of a token selects the name "3", which stands
      // for the key "player3".
      for (int i = 1; i <= HudNameFormat::IconCount; ++i) {
        segment->Icon->Names.push_back(ToText(i));
        segment->Icon->Keys.push_back("player" + ToText(i));
      }
      segment->Label = PlainText(object);
    });
  }
  Ref<GameObject> SpriteSegment() const {
    return Part("FeedSprite", [this](GameObject& object) {
      auto segment = object.AddComponent<FeedSpriteSegment>();
      segment->Root = MakeSegment(object);
      segment->Sprite = HudPrefabs::AddIcon(object);
      segment->Sprite->GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(16);
    });
  }

 private:
  static constexpr float Height = 24;

  Ref<GameObject> Part(const std::string& name, const GameObject::Build& build) const {
    // The suffix keeps the prefabs of the two sides apart, such as "FeedLineLeft" and
    // "FeedLineRight".
    return GameObject::Prefab(name + (edge == 0 ? "Left" : "Right"), build);
  }
  Ref<Text> PlainText(GameObject& segment) const {
    auto label = edge == 0 ? Ui::Label(segment, "Text") : Ui::Note(segment, "Text");
    label->SetColor(UiSurface::Text);
    label->SetRichText(false);  // players' names can look like markup
    return label;
  }
  Ref<RectTransform> MakeSegment(GameObject& segment) const {
    if (edge == 1) HudPrefabs::MakeBox(segment);
    auto row = segment.AddComponent<HorizontalLayoutGroup>();
    // The segment is as wide as its content and no wider. ShiftingFeedLine adds up these widths,
    // so spare room here would show as gaps in the line.
    row->SetChildForceExpandWidth(false);
    row->SetSpacing(4);
    row->SetPadding({2, 2, 0, 0});
    segment.AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
    return HudPrefabs::Place(segment, {edge, 0.5f}, {0, 0}, {0, Height});
  }
  float edge;
};

/// Builds a flash that brightens the battle for a moment when a popup appears.
Ref<GameObject> PopupFlashPrefab() {
  return GameObject::Prefab("PopupFlash", [](GameObject& object) {
    Controller clips;
    // Starts by itself, as there is no other state and no trigger: from a weak 0.15 to nothing in
    // 0.6 seconds.
    clips.State("Flash", 0.6f).Write(&CanvasGroup::Alpha, 0.15f, 0);
    // SpawnExtra creates the flash without a parent, so it needs a canvas of its own. Order -1
    // draws it beneath canvases of order 0 and above.
    object.AddComponent<Canvas>()->SortingOrder = -1;
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>()->Controller = clips;
    Ui::Add<Image>(object, "Light")->SetColor(UiSurface::Main);
  });
}

Ref<Animator> AddBonusSign(GameObject& parent, const UiArea& area) {
  Controller clips;
  // Both states hold one alpha, so the sign switches without a fade.
  clips.State("Off").Unless(ScoreBonusView::BonusFlag).Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("On").When(ScoreBonusView::BonusFlag).Write(&CanvasGroup::Alpha, 1, 1);
  const Ref<Text> words = Ui::Note(parent, "Bonus", "hudScoreBonus");
  words->SetColor(UiSurface::Main);
  GameObject& sign = *words->GetGameObject();
  area.Place(sign);
  sign.AddComponent<CanvasGroup>()->Alpha = 0;
  auto animator = sign.AddComponent<Animator>();
  animator->Controller = clips;
  return animator;
}

/// Builds a feed in which new lines appear at the bottom. `edge` is the side where the lines start: 0 is left, 1 is
/// right.
Ref<HudMessageFeed> BuildFeed(GameObject& object, float edge) {
  object.AddComponent<Mask>();  // hides the parts of lines that are outside the feed
  auto view = object.AddComponent<HudMessageFeedView>();
  const FeedParts parts(edge);
  view->LinePrefab = parts.Line()->GetComponent<HudMessageFeedLine>();
  view->TextSegmentPrefab = parts.TextSegment()->GetComponent<FeedTextSegment>();
  view->IconSegmentPrefab = parts.NameSegment()->GetComponent<FeedIconSegment>();
  view->SpriteSegmentPrefab = parts.SpriteSegment()->GetComponent<FeedSpriteSegment>();
  object.Child("Column", [&](GameObject& column) {
    view->Layout = column.AddComponent<VerticalLayoutGroup>();
    view->Layout->SetChildForceExpandHeight(false);
    column.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    view->Content = Ui::Fill(column);
    // The top of the column is tied to the bottom of the feed. At position 0 the lines lie just
    // below the visible area, and raising the column by 24 brings in a first line of height 24.
    view->Content->SetAnchorMax({1, 0});
    view->Content->SetPivot({0.5f, 1});
    view->ContentParent = view->Content;
  });
  auto feed = object.AddComponent<HudMessageFeed>();
  feed->View = view;
  return feed;
}

// The size of 0 is left to the fitter, which follows the text in both directions. A `top` of -24
// puts the box 24 units below one with 0.
void BuildHint(GameObject& hint, float top) {
  HudPrefabs::Place(hint, {0, 1}, {0, top}, {0, 0});
  HudPrefabs::MakeBox(hint);
  auto row = hint.AddComponent<HorizontalLayoutGroup>();
  constexpr int inside = static_cast<int>(Gap::Inside);
  row->SetPadding({inside, inside, 1, 1});
  const auto size = hint.AddComponent<ContentSizeFitter>();
  size->SetHorizontalFit(FitMode::PreferredSize);
  size->SetVerticalFit(FitMode::PreferredSize);
}

}  // namespace

void HudPrefabs::BuildNewsFeed(GameObject& object) {
  HudAreas().News.Place(object);
  auto feed = BuildFeed(object, 1);
  object.AddComponent<HudMessageSinkComponent>()->Sink = feed;
  object.AddComponent<TeamColourSet>();
  object.AddComponent<HudChargedText>()->Text = {"hudCharged"};
  auto texts = object.AddComponent<HudMessageTemplates>();
  texts->InBattle = {"hudInBattle"};
  texts->Joined = {"hudJoined"};
  texts->Left = {"hudLeft"};
  texts->Away = {"hudAway"};
  texts->Streak = {"hudStreak"};
  texts->NoLeader = {"hudNoLeader"};
  texts->Leader = {"hudLeader"};
  texts->Destroyed = {"hudPlayerDestroyed"};
  auto events = object.AddComponent<TeamEventTexts>();
  events->TemplateKindA = {"hudObjectiveTaken"};
  events->TemplateKindB = {"hudObjectiveDelivered"};
  events->PointTaken = {"hudPointTaken"};
  events->WordTeam1 = {"hudTeam1"};
  events->WordTeam2 = {"hudTeam2"};
  events->WordFirst = {"hudOurs"};
  events->WordSecond = {"hudTheirs"};
  AddBattleMessageTemplates(object);
  Ui::OwnEntity(object);
}

void HudPrefabs::BuildScoreFeed(GameObject& object) {
  HudAreas().ScoreFeed.Place(object);
  auto score = object.AddComponent<HudScoreFeed>();
  score->Animator = object.AddComponent<Animator>();
  score->Animator->Controller = ScoreClips();
  Ui::Child(object, "Content", [&](GameObject& content) {
    content.AddComponent<CanvasGroup>()->Alpha = 0;
    MakePanel(content);
    // `total` gets the left 136 units and `awards` keeps the rest. The next line cuts a margin off
    // `total` and drops it.
    UiArea awards, total = awards.CutLeft(136, Gap::Small);
    total.CutLeft(Gap::Inside);
    score->Counter = Ui::Add<AnimatedCounterText>(content, "Total", [&](AnimatedCounterText& counter) {
      counter.Text = Ui::Title(*counter.GetGameObject(), "Number");
      counter.Text->SetColor(UiSurface::Main);
      counter.Text->SetFontStyle(FontStyle::Bold);
      counter.Text->SetFontSize(28);  // leaves room for "+9,999"
      // 1250 is shown as "+1,250", -50 as "-50" and 0 as "+0".
      counter.Format = "{0:+#,0;-#,0}";
      total.CutTop(32).Place(*counter.GetGameObject());
    });
    // Must follow the counter, which cuts its 32 units off the top of `total`; the sign gets what
    // is left.
    object.AddComponent<ScoreBonusView>()->Animator = AddBonusSign(content, total);
    Ui::Child(content, "Lines", [&](GameObject& lines) {
      awards.Place(lines);
      score->Feed = BuildFeed(lines, 0);
    });
  });
  score->Template1 = {"hudHitScore"};
  score->Template2 = {"hudAssistScore"};
  score->Template5 = {"hudObjectiveScore"};
  score->Template6 = {"hudSurvivalScore"};
  score->TemplateNamed = {"hudDestructionScore"};
  score->TemplateValued = {"hudStreakScore"};
  Ui::OwnEntity(object);
}

void HudPrefabs::BuildPresenter(GameObject& object) {
  HudAreas().Hint.Place(object);
  object.AddComponent<HudMessagePresenter>();
  // The animator exists already once the presenter has been added, so it is fetched and not added
  // a second time.
  object.GetComponent<Animator>()->Controller = MessageClips();
  object.AddComponent<HintDurationComponent>();
  object.AddComponent<HintShownComponent>();
  auto toggle = object.AddComponent<HudModeToggle>();
  toggle->First = Ui::Child(object, "Hint", [](GameObject& hint) {
    BuildHint(hint, 0);
    Ui::Add<MeshText>(hint, "Text", [](MeshText& text) {
      text.RaycastTarget = false;
      text.SetFontSize(TextSize::Plain);
      text.SetColor(UiSurface::Text);
      text.SetAlignment(TextAnchor::MiddleLeft);
      text.GetGameObject()->AddComponent<LinkText>()->Key = "hudHint";
      text.GetGameObject()->AddComponent<OwnKeysText>();
    });
  });
  toggle->Second = Ui::Hidden(object, "FlyingHint", [](GameObject& hint) {
    BuildHint(hint, 0);
    Ui::Note(hint, "Text", "hudFlyKeys")->GetGameObject()->AddComponent<OwnKeysText>();
  });
  toggle->OffObject = Ui::Child(object, "NotBegun", [](GameObject& hint) {
    BuildHint(hint, -24);
    Ui::Note(hint, "Text", "hudBattleNotBegun");
  });
  Ui::OwnEntity(object);
}

/// Builds a popup whose title comes from `title`. `detail` is the text below the title; it can contain a number or a
/// text.
static Ref<GameObject> AddPopup(GameObject& canvas, const std::string& name, const char* title, const char* detail,
                                const std::function<void(HudMessagePopup& popup, GameObject& object)>& addTexts) {
  return canvas.Child(name, [&](GameObject& object) {
    Ui::Fill(object)->SetPivot({0.5f, 1});
    HudAreas().Popup.Place(object);
    HudPrefabs::MakePanel(object);
    object.AddComponent<VerticalLayoutGroup>()->SetPadding({16, 16, 4, 4});
    FitHeight(object);  // the height grows downwards with the text
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    auto popup = object.AddComponent<HudMessagePopup>();
    popup->Animator = object.AddComponent<Animator>();
    popup->Animator->Controller = PopupClips();
    popup->TitleKey = {title};
    popup->DetailKey = {detail};
    popup->TitleText = Ui::Label(object, "Title");
    popup->TitleText->SetColor(UiSurface::Main);
    // Must set Counter, which the next line uses, and DetailText, which Show uses.
    addTexts(*popup, object);
    popup->Counter->Text = popup->Counter->GetComponent<Text>();
    // ShowMessage asks for this component on the popup itself, so a popup without it would show
    // nothing.
    object.AddComponent<PopupSuppression>();
    object.AddComponent<HudTagSource>()->Tag = name;
    // SetExtraPrefab hands this prefab to the popup, whose own ExtraPrefab is not set here.
    object.AddComponent<PopupExtraPrefab>()->Prefab = PopupFlashPrefab();
    Ui::OwnEntity(object);
  });
}

void HudPrefabs::AddPopups(GameObject& canvas) {
  const auto addNumber = [](GameObject& object) {
    return Ui::Label(object, "Number")->GetGameObject()->AddComponent<AnimatedCounterText>();
  };
  const auto shown = AddPopup(canvas, "Popup", "hudPopupTitle", "hudPopupDetail", [&](auto& popup, GameObject& object) {
    popup.DetailText = Ui::Label(object, "Detail");
    popup.Counter = addNumber(object);
  });
  // The number counts up in front of the detail: "50 of 100".
  const auto half = AddPopup(canvas, "HalfPopup", "hudPopupHalf", "hudPopupOf", [&](auto& popup, GameObject& object) {
    Ui::Child(object, "Points", [&](GameObject& line) {
      BoxLayout::Line(line);
      popup.Counter = addNumber(line);
      popup.DetailText = Ui::Label(line, "Detail");
    });
  });
  canvas.Child("Popups", [&](GameObject& object) {
    constexpr int pointsToWin = 100;  // the code is also the number in the text
    // Code 100 opens the half popup. Codes up to 40 are dropped, as the table has no entry for
    // them, and other codes above 40 go to `shown`.
    object.AddComponent<PopupTableComponent>()->Entries = {{pointsToWin, half}};
    object.AddComponent<DefaultPopupComponent>()->Popup = shown;
    object.AddComponent<TextPopupComponent>()->Popup = shown;
  });
}

}  // namespace game
