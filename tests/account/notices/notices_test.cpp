#include "account/notices/level_up_animator.h"
#include "account/notices/notice_cards.h"
#include "account/notices/notice_panel.h"
#include "account/notices/request_notices.h"
#include "content/bundles/load_progress.h"
#include "framework/scene/entity_behaviour.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "model/battle/battle_presence.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "model/scenes/loading_status.h"
#include "platform/graphics/texture.h"
#include "platform/machine/input.h"
#include "platform/ui/scroll_rect.h"
#include "support/screen_test.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/growing_scroll.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"

using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Notices : public test::ScreenTest {
 protected:
  Notices()
      : ScreenTest({"RequestNoticeSystem", "InvitationSystem", "NoticeCardSystem", "DownloadProgressSystem",
                    "ChatInputSystem", "LevelUpSystem"}) {}

  void Invite(EntityId asker) { Send<InviteEvent>(User, std::vector<EntityId>{asker, 99}, "Otto"); }
  static std::vector<float> Heights() {
    std::vector<float> heights;
    for (const auto& popup : platform::Object::FindObjectsOfType<TimedQuestionPopup>()) {
      if (popup->Open) heights.push_back(popup->GetComponent<RectTransform>()->AnchoredPosition().Y - 28);
    }
    return heights;
  }

  IEntity& User = SignIn();
};

}  // namespace

TEST_F(Notices, RequestsStackAndAreDeclinedAfterTheirTime) {
  Invite(1);  // there is no menu yet
  Add(&NoticeTexts::Build);
  Invite(2);
  Invite(3);
  EXPECT_THAT(Heights(), ElementsAre(0, 224, 288));
  Send<RequestWithdrawnEvent>(User, 2);
  TakeSent();
  const auto answer = [] { platform::Click(platform::Object::FindObjectOfType<TimedQuestionPopup>()->AcceptButton); };
  World.Run(0.4f);
  answer();
  EXPECT_THAT(TakeNames(), IsEmpty()) << "an early click is ignored";
  World.Run(0.4f);
  const auto first = platform::Object::FindObjectOfType<TimedQuestionPopup>();
  EXPECT_EQ(first->Text->Content(), "<b>Otto</b>\ninvites you to a party");
  platform::Click(first->AcceptButton);
  World.Frame();
  EXPECT_EQ(std::pair(Last<RequestAnswerEvent>().Ids[0], Last<RequestAnswerEvent>().Accepted),
            std::pair(EntityId(1), true));

  World.Run(20);
  EXPECT_EQ(std::pair(Last<RequestAnswerEvent>().Ids[0], Last<RequestAnswerEvent>().Accepted),
            std::pair(EntityId(3), false));
  EXPECT_EQ(TakeSent().size(), 2u) << "a withdrawn request gets no answer";
  World.Run(10);
  Invite(4);
  EXPECT_THAT(Heights(), ElementsAre(0));
  World.Run(18);
  Invite(5);
  EXPECT_THAT(Heights(), ElementsAre(0, 224)) << "the previous request is still open";
}

TEST_F(Notices, OpenRequestAppearsAgainInTheNextMenu) {
  const Ref<NoticeTexts> slot = Add(&NoticeTexts::Build);
  Invite(1);
  platform::Object::DestroyImmediate(slot->GetGameObject());
  Add(&NoticeTexts::Build);
  EXPECT_EQ(Heights().size(), 1u);
  Send<PartyJoinedEvent>(User);
  EXPECT_THAT(Heights(), IsEmpty());
}

TEST_F(Notices, KeysAnswerAQuestionUnlessThePlayerTypes) {
  const auto input = Add([](GameObject& screen) { return Ui::Input(screen, "Input"); });
  const auto question = Add([](GameObject& screen) { return TimedQuestionPopup::Build(screen, "Question"); });
  auto isOpenAfterY = [&](bool answerable) {
    question->Show("Well?", answerable);
    Tap(KeyCode::Y);
    World.Run(0.1f);
    return question->Open;
  };
  EXPECT_TRUE(isOpenAfterY(false));
  input->ActivateInputField();
  EXPECT_TRUE(isOpenAfterY(true));
  input->DeactivateInputField();
  EXPECT_FALSE(isOpenAfterY(true));
  question->Decline();
  EXPECT_EQ(std::pair(World.Count("RequestAcceptedEvent"), World.Count("RequestDeclinedEvent")), std::pair(1, 0));
  World.Run(3.1f);
  EXPECT_FALSE(question);
}

TEST_F(Notices, BackKeyClosesTheWindowInFrontOfTheQuestion) {
  const auto question = Add([](GameObject& screen) { return TimedQuestionPopup::Build(screen, "Question"); });
  question->Show("Well?", true);
  BackOverride::Take(World.Canvas->GetTransform(), [this] { BackOverride::Leave(*World.Canvas->GetTransform()); });
  World.Frame();
  for (bool staysOpen : {true, false}) {
    PressButton("Cancel");
    BackOverride::Run();
    World.Frame();
    EXPECT_EQ(question->Open, staysOpen);
  }
}

TEST_F(Notices, BackActionIsLockedUntilTheLastQuestionCloses) {
  const auto build = [](GameObject& screen) { return TimedQuestionPopup::Build(screen, "Question"); };
  const auto first = Add(build), second = Add(build);
  World.Menu->GoHome();
  World.Menu->GoToState(ScreenState::RoomList, true);
  first->Show("One?", true);
  second->Show("Two?", true);
  for (auto [ended, state] : {std::pair{first, ScreenState::RoomList}, {second, ScreenState::Home}}) {
    ended->Decline();
    World.Menu->Back();
    EXPECT_EQ(World.Menu->State(), state);
  }
}

TEST_F(Notices, CaptionShowsAnInvalidFormatUnchanged) {
  for (const auto& [format, text] : {std::pair{"{0} asks {1}: {2}", "Otto asks Bo: True"}, {"{7", "{7"}}) {
    IEntity& notice = World.Entity("notice");
    Give<NoticeCaptionComponent>(notice, format, "Otto", "Bo", true);
    EXPECT_EQ(notice.GetComponentOf<TextComponent>().Text, text);
  }
}

TEST_F(Notices, OnlyOtherPlayersInTheUsersRoomAreAnnounced) {
  Add(&NoticeTexts::Build);
  auto join = [&](EntityId room, const IEntity& player) {
    IEntity& member = World.Entity("member");
    member.JoinGroup<RoomGroupComponent>(room);
    Give<RoomMemberComponent>(member, player.Id());
  };
  IEntity &stranger = World.Entity("stranger"), &otto = World.Entity("otto");
  Give<NameTextComponent>(stranger, "Stranger");
  join(5, User);
  join(6, stranger);
  join(5, otto);
  EXPECT_FALSE(platform::Object::FindObjectOfType<FadingPopup>());
  Give<NameTextComponent>(otto, "Otto");
  EXPECT_EQ(platform::Object::FindObjectOfType<FadingPopup>()->Text->Content(), "Otto has joined");

  const auto shown = [] { return platform::Object::FindObjectsOfType<FadingPopup>().size(); };
  for (int i = 0; i < 5; ++i) join(5, otto);
  EXPECT_EQ(shown(), 4u) << "more notices would cover the screen";
  World.Run(9);
  EXPECT_EQ(shown(), 0u);
  join(5, otto);
  EXPECT_EQ(shown(), 1u);
  World.Run(9);
  Invite(8);
  for (int i = 0; i < 2; ++i) join(5, otto);
  EXPECT_EQ(shown(), 3u) << "notices appear above a question, too";

  World.Run(30);
  const FloatingTextSpawner& stack = *platform::Object::FindObjectOfType<FloatingTextSpawner>();
  for (int i = 0; i < 12; ++i) {
    join(5, otto);
    World.Run(1.4f);
    EXPECT_LE(stack.Offset, 3 * stack.Step) << "notices must not leave the screen";
  }
}

TEST_F(Notices, PinnedCardsAreFirstAndTheLevelDecidesWhichAppear) {
  auto& level = Give<LevelComponent>(User, 3);
  const Ref<NoticeCardList> list = Add(&NoticeCardList::Build);
  auto notice = [&](const char* title, int key, bool isPinned, int minimum) -> IEntity& {
    IEntity& entity = World.Entity(title);
    Give<NameTextComponent>(entity, title);
    Give<NoticeSeenMarker>(entity);
    Give<NoticeRewardComponent>(entity, 1, false);
    Give<NoticeOrderComponent>(entity, key, isPinned);
    Give<NoticeRange>(entity, minimum, 9);
    return entity;
  };
  auto titles = [&] {
    World.Run(0.1f);
    std::string all;
    for (const auto& card : list->GetComponentsInChildren<NoticeCard>())
      all += card->Label->Content() + (card->MarkerA->ActiveSelf() ? "* " : " ");
    return all;
  };
  notice("d", 2, false, 0);
  notice("b", 9, true, 0);
  notice("c", 1, false, 4);
  Give<NoticeThresholdComponent>(notice("a", 5, true, 0), 4);
  EXPECT_EQ(titles(), "From level 4 b* d* ");
  level.Level = 4;
  Send<LevelChangedEvent>(User);
  EXPECT_EQ(titles(), "a* b* c* d* ");

  const auto isOpen = [&](IEntity& entity) { return entity.GetComponentOf<NoticeCard>().IsOpened(); };
  IEntity& read = notice("e", 3, false, 0);
  titles();
  read.GetComponentOf<NoticeCard>().Select();
  IEntity& unread = notice("f", 4, false, 0);
  titles();
  EXPECT_TRUE(isOpen(read) && !isOpen(unread)) << "the player may be reading the open notice";
  for (IEntity* entity : {&read, &unread}) World.Engine().DeleteEntity(*entity);

  IEntity& twin = notice("twin", 9, true, 0);
  EXPECT_EQ(titles(), "a* twin* b* c* d* ") << "pinned notices are above all others";
  twin.RemoveComponentOf<NameTextComponent>();
  Give<NameTextComponent>(twin, "renamed");
  EXPECT_EQ(titles(), "a* renamed* b* c* d* ");
}

TEST_F(Notices, ManyNoticesScrollAndRebuildTheListOnce) {
  Give<LevelComponent>(User, 3);
  const Ref<NoticeCardList> list = Add(&NoticeCardList::Build);
  World.Run(0.1f);
  World.Events.clear();
  for (int i = 0; i < 70; ++i) {
    IEntity& notice = World.Entity("notice");
    Give<NameTextComponent>(notice, FormatText("{0}", i));
    Give<NoticeOrderComponent>(notice, i);
    Give<NoticeRange>(notice, 0, 9);
  }
  World.Run(0.1f);
  EXPECT_EQ(World.Count("NoticeListRefreshEvent"), 1);
  const Ref<RectTransform> view = list->View,
                           first = list->GetComponentInChildren<NoticeCard>()->GetComponent<RectTransform>();
  EXPECT_GT(view->GetComponent<ScrollRect>()->Content->Rect().Height, 2 * view->Rect().Height);
  EXPECT_GT(first->Rect().Height, 40) << "cards keep their height";
  const float place = first->GetWorldCorners()[1].Y;
  MovePointer(first->Position().X, first->Position().Y);
  World.Frame();
  Scroll(-1);
  World.Frame();
  EXPECT_GT(first->GetWorldCorners()[1].Y, place + 20);
}

TEST_F(Notices, CardsAppearIfTheNoticesArriveBeforeTheUsersLevel) {
  const Ref<NoticeCardList> list = Add(&NoticeCardList::Build);
  IEntity& notice = World.Entity("notice");
  Give<NameTextComponent>(notice, "early");
  Give<NoticeOrderComponent>(notice, 1);
  Give<NoticeRange>(notice, 0, 9);
  World.Run(0.1f);
  Give<LevelComponent>(User, 3);
  Send<LobbyReadyEvent>(User);
  World.Run(0.1f);
  EXPECT_TRUE(list->GetComponentInChildren<NoticeCard>());
}

TEST_F(Notices, LongTextScrollsBelowItsTitle) {
  const Ref<NoticePanel> panel = Add(&NoticePanel::Build);
  IEntity &notice = World.Entity("notice"), &battle = World.Entity("battle");
  Give<NameTextComponent>(notice, "Long");
  for (const bool isLong : {false, true}) {
    notice.RemoveComponentIfPresent<NoticeLinesComponent>();
    Give<NoticeLinesComponent>(notice,
                               std::vector{ReplaceAll(std::string(isLong ? 2000 : 1, 'x'), "x", "Many words. ")});
    panel->ShowNotice(battle, std::make_shared<EntityCardModel>(notice));
    World.Run(0.1f);
    const Rect text = panel->BodyText->GetRectTransform()->Rect(),
               view = panel->Body->GetComponent<RectTransform>()->Rect();
    EXPECT_GE(panel->TitleText->GetRectTransform()->Rect().Height, 20);
    EXPECT_EQ(text.Height > view.Height + 100, isLong) << text.Height << " in " << view.Height;
    EXPECT_GE(panel->Body->GetComponent<RectTransform>()->GetWorldCorners()[0].Y,
              panel->GetComponent<RectTransform>()->GetWorldCorners()[0].Y - 0.5f);
  }
}

TEST_F(Notices, LoadingPanelShowsTheNextPageAndALatePicture) {
  const Ref<NoticePanel> panel = Add(&NoticePanel::Build);
  IEntity &notice = World.Entity("notice"), &battle = World.Entity("battle");
  Give<NameTextComponent>(notice, "Dünen");
  Give<NoticeLinesComponent>(notice, std::vector<std::string>{"one", "two", "three"});
  Give<BattleInfoComponent>(battle, BattleModeKind::Flags);
  for (const char* page : {"one", "two", "three", "one"}) {
    panel->ShowNotice(battle, std::make_shared<EntityCardModel>(notice));
    EXPECT_EQ(TextOf("Loading/Body"), page);
  }
  EXPECT_EQ(TextOf("Loading/Title") + TextOf("Loading/Status"), "DÜNENFree for all · Bring their flag home");
  for (const BattleModeKind mode : AllOf<BattleModeKind>()) {
    battle.GetComponentOf<BattleInfoComponent>().Mode = mode;
    panel->ShowNotice(battle, std::make_shared<EntityCardModel>(notice));
    EXPECT_THAT(TextOf("Loading/Status"), testing::ContainsRegex("^Free for all · [A-Z]")) << NameOf(mode);
  }
  EXPECT_FALSE(Shown("Loading/Picture"));
  notice.AddComponentOf<NoticeTextureComponent>().Asset = New<Texture2D>(4, 2);
  World.Frame();
  EXPECT_TRUE(Shown("Loading/Picture"));
}

TEST_F(Notices, LoadingBarMovesByTimeAndByBytes) {
  const Ref<NoticePanel> panel = Add(&NoticePanel::Build);
  IEntity &loading = *panel->GetComponent<EntityBehaviour>()->Entity, &other = World.Entity("another asset");
  auto& status = loading.AddComponentOf<LoadingStatusComponent>();
  auto& share = Give<LoadingPercentComponent>(loading);
  other.AddComponentOf<LoadingStatusComponent>().Value = 1 << 20;
  Give<LoadingPercentComponent>(other, 100);
  World.Run(2);
  Send<LoadingChangedEvent>(other);
  EXPECT_EQ(panel->Progress(), 0);
  auto report = [&](int mebibytes, double percent) {
    status.Value = mebibytes << 20;
    share.Percent = percent;
    Send<LoadingChangedEvent>(loading);
    return TextOf("Progress/Percent") + " " + TextOf("Loading/Size") + (Shown("NearlyDone") ? " !" : "");
  };
  EXPECT_EQ(report(2, 25), "32% Downloaded 2 / 8 MB");  // 3 of 9, times 0.95
  EXPECT_EQ(report(1, 20), "32% (not shown) !") << "the bar never moves back";
  EXPECT_EQ(report(8, 100), "100% Everything is there !");
}

TEST_F(Notices, LevelBarFillsOnceForEachLevel) {
  const auto bar = Add([](GameObject& screen) { return LevelUpAnimator::Build(screen, "Level"); });
  bar->Setup("", 5, 10, 8);
  EXPECT_EQ(bar->Gained, 7);
  EXPECT_THROW(bar->Setup("", 5, 0, 8), DivideByZeroError);
  bar->Setup("", 5, 10, 8);
  bar->Gained = 15;
  bar->LevelsToGo = 2;
  bar->Step();
  EXPECT_THAT(bar->Animator->Writes(), IsEmpty());
  World.Run(0.4f);
  EXPECT_EQ(bar->Animator->Writes().size(), 1u);
  EXPECT_FALSE(Shown("Level/Progress"));
  World.Run(0.3f);
  EXPECT_EQ(TextOf("Level/Progress"), "3 / 10");
}

TEST_F(Notices, CountsUseTheRightPluralAndRanksTheirSign) {
  const auto label = Add([](GameObject& screen) { return Ui::Add<PluralCountLabel>(screen, "Count"); });
  World.SetText("one", "{0} battle");
  World.SetText("many", "{0} battles");
  std::tie(label->OneText.Key, label->ManyText.Key) = std::pair("one", "many");
  EXPECT_EQ(label->FormatCount(1) + ", " + label->FormatCount(11), "1 battle, 11 battles");

  const RankBadge badge{label->GetGameObject(), Ui::Icon(*World.Canvas, "Frame"), Ui::Icon(*World.Canvas, "Sign")};
  badge.Frame->Keys = badge.Frame->Names = badge.Sign->Keys = badge.Sign->Names = {"1", "2", "3"};
  RankBadge::Show(badge, 7);
  EXPECT_EQ(badge.Sign->Key, "3");
  RankBadge::Show(badge, 0);
  EXPECT_FALSE(Shown("Count"));
}

TEST_F(Notices, LevelFromABattleIsShownOnceInTheNextMenu) {
  auto& points = Give<PointsComponent>(User, 100);
  Give<LevelTableComponent>(User, std::vector<std::int32_t>{0, 200, 500, 1000});
  auto& level = Give<LevelComponent>(User, 1);
  points.Points = 620;
  level.Level = 3;
  Send<LevelChangedEvent>(User);
  Add(&LevelUpNotice::Build);
  World.Run(1);
  EXPECT_EQ(TextOf("Gain/Level") + ": " + TextOf("Gain/Progress"), "Level 3: 120 / 500");
  World.Run(3.1f);
  Send<LevelChangedEvent>(User);
  EXPECT_FALSE(Shown("LevelUp/Gain"));

  points.Points = 1200;
  level.Level = 4;
  Send<LevelChangedEvent>(User);
  World.Run(1);
  EXPECT_EQ(TextOf("Gain/Level"), "Level 4");
  EXPECT_FALSE(Shown("Gain/Progress")) << "there is no further level";
}

TEST_F(Notices, DownloadSizeExcludesCachedBundles) {
  const Ref<NoticePanel> panel = Add(&NoticePanel::Build);
  const auto first = std::make_shared<BundleEntry>(), second = std::make_shared<BundleEntry>();
  BundleEntry &cached = *first, &missing = *second;
  cached.Self = first, missing.Self = second;
  cached.Name = "cached";
  cached.Size = 20 << 20, cached.IsCached = true;
  missing.Size = 8 << 20;
  OrderedSet<BundleRef> wanted;
  for (BundleEntry* bundle : {&cached, &missing}) wanted.Add(*bundle);
  BundleLoadProgress progress(wanted);
  progress.MarkLoaded(cached);
  progress.SetFraction(missing, 0.25f);
  World.Run(2);
  panel->GetComponent<DownloadProgressSource>()->Report(progress);
  EXPECT_EQ(TextOf("Progress/Percent") + " " + TextOf("Loading/Size"), "76% Downloaded 2 / 8 MB");  // 23 of 29
}

TEST_F(Notices, PopupOfAFormerFriendHidesItsSixthAction) {
  IEntity &lost = World.Entity("lost"), &other = World.Entity("other");
  const auto popup = Add([](GameObject& screen) {
    return Ui::Add<EntryActionPopup>(screen, "Popup", [](EntryActionPopup& popup) {
      GameObject& object = *popup.GetGameObject();
      for (auto* action : {&popup.Action1, &popup.Action2, &popup.Action3, &popup.Action4, &popup.Action5})
        *action = Ui::AddButton(object, "Other");
      popup.Action6 = Ui::AddButton(object, "End");
      popup.ConfirmObject = Ui::Hidden(object, "Confirm");
      popup.MainPanel = Ui::Hidden(object, "Main");
      popup.SetEnabled(false);  // otherwise, the popup follows the pointer
    });
  });
  popup->Entity = lost.Share();
  Send<AcceptedIdRemovedEvent>(User, other.Id());
  EXPECT_TRUE(Shown("Popup/End"));
  Send<AcceptedIdRemovedEvent>(User, lost.Id());
  EXPECT_TRUE(Shown("Popup/Main") && !Shown("Popup/End"));
}
