#include "battle/hud/gauges/weapon_gauges.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_popup.h"
#include "battle/hud/messages/message_presenter.h"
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
#include "ui/building/ui_tree.h"

namespace game {
namespace {

Controller MessageClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f).When(ShownFlag).Write(&CanvasGroup::Alpha, 0, 1);
  clips.State("Closing", 0.2f).From("Open").Unless(ShownFlag).Write(&CanvasGroup::Alpha, 1, 0);
  return clips;
}

/// Shows for some seconds, unless it is closed before.
Controller PopupClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f)
      .On(ShowTrigger)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&HudMessagePopup::SpawnExtra)
      .Then("Rest");
  clips.State("Closed", 0.1f).On(HideTrigger).Write(&CanvasGroup::Alpha, 0, 0).AtEnd(&HudMessagePopup::DestroyExtra);
  clips.State("Rest", 3).Then("Fading");
  clips.State("Fading", 0.5f).Write(&CanvasGroup::Alpha, 1, 0).AtEnd(&HudMessagePopup::DestroyExtra);
  return clips;
}

Controller FeedLineClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.2f)
      .On(ShowTrigger)
      .Write(&CanvasGroup::Alpha, 0, 1)
      .AtEnd(&HudMessageFeedLine::ReportHeight)
      .Then("Rest");
  clips.State("Closing", 0.3f)
      .On(HideTrigger)
      .From("Rest")
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&HudMessageFeedLine::NotifyHidden);
  clips.State("Rest");
  return clips;
}

Ref<Text> PlainText(GameObject& object) {  // names of players are no markup
  auto label = object.AddComponent<Text>();
  label->SetAlignment(TextAnchor::MiddleLeft);
  label->SetRichText(false);
  return label;
}

/// What the lines of a feed are made of. They read from the feed's edge of the screen: 0 left, 1 right.
class FeedParts {
 public:
  explicit FeedParts(float edge) : edge(edge) {}

  Ref<GameObject> Line() const {
    return Part("FeedLine", [this](GameObject& object) {
      Ref<HudMessageFeedLine> line;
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
      line->SegmentParent = line->Root;
    });
  }
  Ref<GameObject> TextSegment() const {
    return Part("FeedText", [this](GameObject& object) {
      auto segment = object.AddComponent<FeedTextSegment>();
      segment->Label = PlainText(object);
      segment->Root = PlaceSegment(object);
    });
  }
  Ref<GameObject> NameSegment() const {
    constexpr int playerIcons = 20;
    return Part("FeedName", [this](GameObject& object) {
      auto segment = object.AddComponent<FeedIconSegment>();
      object.AddComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      segment->Icon = Ui::Add<SpriteByKeyImage>(object, "Icon", [](SpriteByKeyImage& icon) {
        icon.GetGameObject()->AddComponent<Image>();
        icon.GetGameObject()->AddComponent<LayoutElement>()->SetPreferredWidth(Height);
        for (int i = 1; i <= playerIcons; ++i) {
          icon.Names.push_back(ToText(i));
          icon.Keys.push_back("player" + ToText(i));
        }
      });
      segment->Label = PlainText(*Ui::Child(object, "Name"));
      segment->Root = PlaceSegment(object);
    });
  }
  Ref<GameObject> SpriteSegment() const {
    return Part("FeedSprite", [this](GameObject& object) {
      auto segment = object.AddComponent<FeedSpriteSegment>();
      object.AddComponent<LayoutElement>()->SetPreferredWidth(Height);
      segment->Sprite = HudPrefabs::AddIcon(object);
      segment->Root = PlaceSegment(object);
    });
  }

 private:
  static constexpr float Height = 20;

  Ref<GameObject> Part(const std::string& name, const GameObject::Build& build) const {
    return GameObject::Prefab(name + (edge == 0 ? "Left" : "Right"), build);
  }
  Ref<RectTransform> PlaceSegment(GameObject& segment) const {
    segment.AddComponent<ContentSizeFitter>()->SetHorizontalFit(FitMode::PreferredSize);
    auto rectangle = Ui::Place(segment, {edge, 0.5f}, {0, 0}, {0, Height});
    rectangle->SetPivot({edge, 0.5f});
    return rectangle;
  }
  float edge;
};

/// Darkens the battle behind the display.
Ref<GameObject> PopupShadePrefab() {
  return GameObject::Prefab("PopupShade", [](GameObject& object) {
    object.AddComponent<Canvas>()->SortingOrder = -1;
    Ui::Add<Image>(object, "Shade")->SetColor({0, 0, 0, 0.3f});
  });
}

Ref<Animator> AddBonusSign(GameObject& parent) {
  Controller clips;
  clips.State("Off").Unless(ScoreBonusView::BonusFlag).Write(&CanvasGroup::Alpha, 0, 0);
  clips.State("On").When(ScoreBonusView::BonusFlag).Write(&CanvasGroup::Alpha, 1, 1);
  GameObject& sign = *Ui::Label(parent, "Bonus", "hudScoreBonus")->GetGameObject();
  Ui::Place(sign, {0.75f, 1}, {0, 15}, {200, 30});
  sign.AddComponent<CanvasGroup>()->Alpha = 0;
  auto animator = sign.AddComponent<Animator>();
  animator->Controller = clips;
  return animator;
}

/// In an upper corner of the screen; new lines come in from below.
Ref<HudMessageFeed> BuildFeed(GameObject& object, Vector2 corner, Vector2 position) {
  Ui::Place(object, corner, position, {400, 120})->SetPivot(corner);
  auto view = object.AddComponent<HudMessageFeedView>();
  const FeedParts parts(corner.X);
  view->LinePrefab = parts.Line()->GetComponent<HudMessageFeedLine>();
  view->TextSegmentPrefab = parts.TextSegment()->GetComponent<FeedTextSegment>();
  view->IconSegmentPrefab = parts.NameSegment()->GetComponent<FeedIconSegment>();
  view->SpriteSegmentPrefab = parts.SpriteSegment()->GetComponent<FeedSpriteSegment>();
  object.Child("Column", [&](GameObject& column) {
    view->Layout = column.AddComponent<VerticalLayoutGroup>();
    view->Layout->SetSpacing(4);
    view->Layout->SetChildForceExpandHeight(false);
    column.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    view->Content = Ui::Fill(column);
    view->Content->SetAnchorMax({1, 0});
    view->Content->SetPivot({0.5f, 1});
    view->ContentParent = view->Content;
  });
  auto feed = object.AddComponent<HudMessageFeed>();
  feed->View = view;
  return feed;
}

}  // namespace

void HudPrefabs::BuildNewsFeed(GameObject& object) {
  auto feed = BuildFeed(object, {1, 1}, {-20, -20});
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
  events->WordTeam1 = {"hudTeam1"};
  events->WordTeam2 = {"hudTeam2"};
  events->WordFirst = {"hudOurs"};
  events->WordSecond = {"hudTheirs"};
  AddBattleMessageTemplates(object);
  Ui::OwnEntity(object);
}

void HudPrefabs::BuildScoreFeed(GameObject& object) {
  auto feed = BuildFeed(object, {0, 1}, {20, -50});
  auto score = object.AddComponent<HudScoreFeed>();
  score->Feed = feed;
  score->Animator = object.AddComponent<Animator>();
  score->Counter = Ui::Add<AnimatedCounterText>(object, "Total", [](AnimatedCounterText& counter) {
    Ui::Place(*counter.GetGameObject(), {0.25f, 1}, {0, 15}, {200, 30});
    counter.Text = counter.GetGameObject()->AddComponent<Text>();
  });
  object.AddComponent<ScoreBonusView>()->Animator = AddBonusSign(object);
  score->Template1 = {"hudHitScore"};
  score->Template2 = {"hudAssistScore"};
  score->Template5 = {"hudObjectiveScore"};
  score->Template6 = {"hudSurvivalScore"};
  score->TemplateNamed = {"hudDestructionScore"};
  score->TemplateValued = {"hudStreakScore"};
  Ui::OwnEntity(object);
}

void HudPrefabs::BuildPresenter(GameObject& object) {
  Ui::Place(object, {0.5f, 0.5f}, {0, 200}, {500, 60});
  object.AddComponent<HudMessagePresenter>();
  object.GetComponent<Animator>()->Controller = MessageClips();
  object.AddComponent<HintDurationComponent>();
  object.AddComponent<HintShownComponent>();
  auto toggle = object.AddComponent<HudModeToggle>();
  toggle->First = Ui::Child(object, "Hint", [](GameObject& hint) {
    hint.AddComponent<MeshText>()->RaycastTarget = false;
    hint.AddComponent<LinkText>()->Key = "hudHint";
  });
  toggle->Second = Ui::HiddenLabel(object, "FlyingHint", "hudFlyKeys")->GetGameObject();
  toggle->OffObject = Ui::Label(object, "NotBegun", "hudBattleNotBegun")->GetGameObject();
  Ui::Place(*toggle->OffObject, {0.5f, 0}, {0, -15}, {500, 30});
  CentreTexts(object);
  Ui::OwnEntity(object);
}

void HudPrefabs::AddPopups(GameObject& canvas) {
  auto shown = canvas.Child("Popup", [](GameObject& object) {
    Ui::Place(object, {0.5f, 0.5f}, {0, 120}, {400, 80});
    object.AddComponent<VerticalLayoutGroup>();
    object.AddComponent<CanvasGroup>()->Alpha = 0;
    auto popup = object.AddComponent<HudMessagePopup>();
    popup->Animator = object.AddComponent<Animator>();
    popup->Animator->Controller = PopupClips();
    popup->TitleKey = {"hudPopupTitle"};
    popup->DetailKey = {"hudPopupDetail"};
    popup->TitleText = Ui::Add<Text>(object, "Title");
    popup->DetailText = Ui::Add<Text>(object, "Detail");
    popup->Counter = Ui::Add<AnimatedCounterText>(object, "Number", [](AnimatedCounterText& counter) {
      counter.Text = counter.GetGameObject()->AddComponent<Text>();
    });
    CentreTexts(object);
    object.AddComponent<PopupSuppression>();
    object.AddComponent<HudTagSource>()->Tag = "Popup";
    object.AddComponent<PopupExtraPrefab>()->Prefab = PopupShadePrefab();
    Ui::OwnEntity(object);
  });
  canvas.Child("Popups", [&](GameObject& object) {
    object.AddComponent<PopupTableComponent>();
    object.AddComponent<DefaultPopupComponent>()->Popup = shown;
    object.AddComponent<TextPopupComponent>()->Popup = shown;
  });
}

}  // namespace game
